#pragma once

#include "io/YEditorSize.h"

#include <optional>

// A key as both plug-in interfaces tell it.
struct YHostKey {
    int32_t character = 0;
    int32_t virtualKey = 0; // by their own numbers
    bool isDown = true;
};

// A plug-in's editor as the host adapters see it. They call on the host's threads, with no lock held.
class YEditorLink {
public:
    // Makes the editor when there is none yet; nothing when that fails. Later calls wait for nobody.
    virtual std::optional<YEditorSize> GetSize() = 0;
    virtual std::optional<YEditorSize> GetMinimalSize() const = 0; // nothing before it is made

    virtual bool Open(void* parentWindow) = 0;
    virtual void Close() = 0; // it stays for the next opening

    // Neither waits.
    virtual void TakeHostSize(const YEditorSize& size) = 0;
    virtual void ResizeParentWindow(const YEditorSize& size) = 0; // for a host that does not

    virtual bool HandleKey(const YHostKey& key) = 0;

protected:
    ~YEditorLink() = default;
};
