#pragma once

#include "core/YObject.h"
#include "windows/user/User.h"

class YCursor;

// The system's form of a cursor, among whose attachments it hangs.
class YWin32Cursor final : public YObject {
public:
    static YWin32Cursor& Of(YCursor& cursor); // made at the first call

    explicit YWin32Cursor(const YCursor& cursor);
    YWin32Cursor(const YWin32Cursor&) = delete;
    YWin32Cursor& operator=(const YWin32Cursor&) = delete;
    ~YWin32Cursor() override { DestroyCursor(handle); }

    HCURSOR GetHandle() const { return handle; }

private:
    const HCURSOR handle;
};
