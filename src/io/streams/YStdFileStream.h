#pragma once

#include "core/YStream.h"

#include <cstdio>

class YException;

enum class YFileMode { Read, Change, Create };

// A file on disk. `Create` writes a new file beside an old one and puts it in its place on Close, so the old
// one stays whole until the new one is. The new one has the rights of the old, and a link stays one. Whoever
// writes calls Close; the destructor does so silently, and drops the new file after a failed write or while
// an exception passes.
class YStdFileStream : public YStream {
public:
    YStdFileStream() = default;
    YStdFileStream(const YString& file, YFileMode mode) { Open(file, mode); }
    YStdFileStream(const YStdFileStream&) = delete;
    YStdFileStream& operator=(const YStdFileStream&) = delete;
    ~YStdFileStream() override;

    void Open(const YString& file, YFileMode mode); // an empty path opens the last one again
    virtual void Close();

    // Text readers take a failed read for the end of the text: this throws it after them.
    void CheckRead() const;

    void Write(const void* bytes, int32_t count) override;
    int32_t Read(void* buffer, int32_t count) override;
    void Seek(int64_t offset, YSeekOrigin origin) override;
    int64_t GetPosition() override;
    void Flush() override;
    bool IsEnd() override;
    void Truncate() override;
    int64_t GetSize() override;
    bool IsOpen() override;

protected:
    void CheckOpen() const;

    YString path;
    std::FILE* readHandle = nullptr;
    std::FILE* writeHandle = nullptr;

private:
    std::FILE* CreateNewFile();
    bool CloseFile();
    YException ReadError() const;
    YException WriteError() const;

    YFileMode mode = YFileMode::Read;
    YString newPath; // the file that becomes `replacedPath` on Close; empty outside Create
    YString replacedPath; // `path`, or where that link leads
    int64_t sizeAtOpen = 0;
    int exceptionsAtOpen = 0;
    bool readFailed = false;
    bool writeFailed = false;
};
