/*
 * Reads and writes a disk file through one C stream, which both handles point to. In Create mode
 * the bytes go to a neighbouring file, and closing flushes it, commits it to disk and renames it
 * over the old one, or deletes it if any of that fails. Failures are remembered in flags as well
 * as thrown, so that CheckRead and CloseFile still know of them when a caller in between has
 * swallowed the exception.
 */
#include "io/streams/YStdFileStream.h"

#include "core/files/Paths.h"
#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"

#include "windows/Windows.h"
#include "windows/kernel/Places.h"

#include <algorithm>
#include <exception>

// CloseFile and not Close, which throws: the result is dropped here.
YStdFileStream::~YStdFileStream() { CloseFile(); }

void YStdFileStream::Open(const YString& file, YFileMode wantedMode)
{
    // The earlier file must be finished before path and mode change, since closing depends on both
    // the mode and the names.
    Close();
    if (!file.IsEmpty()) {
        path = file;
    }
    mode = wantedMode;
    readFailed = writeFailed = false;
    // Exceptions already under way do not count against this file: one opened by a destructor
    // during unwinding can still be closed normally.
    exceptionsAtOpen = std::uncaught_exceptions();

    const bool create = mode == YFileMode::Create;
    if (!path.IsEmpty()) {
        readHandle = create ? CreateNewFile()
                            : _wfsopen(path.ToWideChars().GetWideChars(),
                                mode == YFileMode::Change ? u"r+b" : u"rb", _SH_DENYNO);
    }
    if (!readHandle) {
        throw TranslatedError(YErrorKind::CannotOpen,
            create ? "File \"{0}\" could not be created. Make sure there is no write-protected file already "
                     "existing."
                   : "File \"{0}\" could not be opened. Make sure it exists.",
            ToMachinePath(path));
    }
    writeHandle = readHandle;
    sizeAtOpen = GetSize();
}

void YStdFileStream::Close()
{
    if (!CloseFile()) {
        throw WriteError();
    }
}

void YStdFileStream::CheckRead() const
{
    if (readFailed) {
        throw ReadError();
    }
}

void YStdFileStream::Write(const void* bytes, int32_t count)
{
    CheckOpen();
    const char* rest = static_cast<const char*>(bytes);
    while (count > 0) {
        const size_t written = std::fwrite(rest, 1, count, writeHandle);
        if (written == 0) {
            // Outlives the exception, so that CloseFile refuses to put an incomplete file in place
            // even if the caller carries on.
            writeFailed = true;
            throw WriteError();
        }
        rest += written;
        count -= static_cast<int32_t>(written);
    }
}

int32_t YStdFileStream::Read(void* buffer, int32_t count)
{
    CheckOpen();
    if (count <= 0) {
        return 0;
    }
    const auto got = static_cast<int32_t>(std::fread(buffer, 1, count, readHandle));
    // A short count at the end of the file is a normal result; it takes an error of the stream to
    // make it a failure.
    if (got < count && !std::feof(readHandle) && std::ferror(readHandle)) {
        readFailed = true;
        throw ReadError();
    }
    return got;
}

void YStdFileStream::Seek(int64_t offset, YSeekOrigin origin)
{
    CheckOpen();
    // The origin's number goes straight to the C library, so the enumerators must match SEEK_SET,
    // SEEK_CUR and SEEK_END.
    if (_fseeki64(readHandle, offset, static_cast<int>(origin)) != 0) {
        throw TranslatedError(YErrorKind::StreamData, "Could not perform file seek.");
    }
}

int64_t YStdFileStream::GetPosition()
{
    CheckOpen();
    return _ftelli64(readHandle);
}

void YStdFileStream::Flush()
{
    CheckOpen();
    if (std::fflush(writeHandle) != 0) {
        writeFailed = true;
        throw WriteError();
    }
}

// Compares with the size taken by Open, which saves the seeks of GetSize on each call; bytes
// written since then do not move this end.
bool YStdFileStream::IsEnd() { return GetPosition() >= sizeAtOpen; }

void YStdFileStream::Truncate()
{
    // Bytes still in the C buffer must reach the file first: written after the cut, they could
    // lengthen it again.
    Flush();
    if (_chsize_s(_fileno(writeHandle), GetPosition()) != 0) {
        writeFailed = true;
        throw WriteError();
    }
}

int64_t YStdFileStream::GetSize()
{
    const int64_t position = GetPosition();
    _fseeki64(readHandle, 0, SEEK_END);
    const int64_t size = _ftelli64(readHandle);
    _fseeki64(readHandle, position, SEEK_SET);
    return size;
}

bool YStdFileStream::IsOpen() { return readHandle || writeHandle; }

void YStdFileStream::CheckOpen() const
{
    if (!readHandle && !writeHandle) {
        throw TranslatedError(YErrorKind::NotOpen, "File stream is not initialized.");
    }
}

// The name hardly ever changes, so that the next writer uses up what a killed one left behind. Only writers
// that meet get different ones.
std::FILE* YStdFileStream::CreateNewFile()
{
    // Renaming onto the link itself would replace the link, so the file it leads to is the one
    // replaced.
    const std::u16string replaced = Machine::FollowLink(path.ToWideChars().GetWideChars());
    const uint32_t old = GetFileAttributesW(replaced.c_str());
    // Refused before anything is written; Open turns the null into its error.
    if (old != INVALID_FILE_ATTRIBUTES && (old & (FILE_ATTRIBUTE_READONLY | FILE_ATTRIBUTE_DIRECTORY))) {
        return nullptr;
    }
    // The longest names have no room for an ending: 255 bytes, of which a unit takes up to three.
    constexpr int kMostUnits = 80;
    replacedPath = YString(replaced.c_str());
    const int length = replacedPath.GetLength();
    const int separator =
        std::max(replacedPath.ReverseFind(u'/', length), replacedPath.ReverseFind(u'\\', length));
    // Keeps the folder and up to 80 units of the name: "C:\data\notes.xml" stays whole and becomes
    // "C:\data\notes.xml.saving1". At three bytes a unit, 240 and the 10 of ".saving100" stay
    // within 255.
    const YString start = replacedPath.SubString(0, separator + 1 + kMostUnits);

    constexpr int kMostWriters = 100;
    std::FILE* file = nullptr;
    for (int i = 1; !file && i <= kMostWriters; i++) {
        newPath = FormatText("{0}.saving{1}", start, i);
        // Denying others access is what keeps two writers apart: while one holds ".saving1",
        // opening it fails for the second, which goes on to ".saving2".
        file = _wfsopen(newPath.ToWideChars().GetWideChars(), u"w+b", _SH_DENYRW);
    }
    if (file) {
        Machine::CopyRights(replaced.c_str(), newPath.ToWideChars().GetWideChars());
    } else {
        newPath.Clear();
    }
    return file;
}

// False when something was not written that should have been.
bool YStdFileStream::CloseFile()
{
    if (!IsOpen()) {
        return true;
    }
    // More exceptions than at Open mean that the writer was interrupted, so the content may be
    // incomplete.
    const bool abandoned = std::uncaught_exceptions() > exceptionsAtOpen;
    bool written = mode == YFileMode::Read
        || (std::fflush(writeHandle) == 0 && !std::ferror(writeHandle) && !writeFailed);
    if (!newPath.IsEmpty()) {
        // Still open while it is renamed: other writers may take the name as soon as it is closed.
        const YCharBuffer newFile = newPath.ToWideChars();
        // The order matters: the flush above hands the bytes to the system, _commit brings them to
        // the disk, and then the rename gives up the old file. Renamed earlier, a crash could
        // leave the name with content that was not stored.
        written = written && !abandoned && _commit(_fileno(writeHandle)) == 0
            && MoveFileExW(
                newFile.GetWideChars(), replacedPath.ToWideChars().GetWideChars(), MOVEFILE_REPLACE_EXISTING);
        if (!written) {
            DeleteFileW(newFile.GetWideChars());
        }
        newPath.Clear();
    }
    const bool closed = std::fclose(writeHandle) == 0;
    readHandle = writeHandle = nullptr;
    // An abandoned file reports no failure, so that Close does not throw on top of the exception
    // already passing.
    return abandoned || (written && closed);
}

YException YStdFileStream::ReadError() const
{
    return TranslatedError(YErrorKind::StreamData, "Error reading from file \"{0}\".", ToMachinePath(path));
}

YException YStdFileStream::WriteError() const
{
    return TranslatedError(
        YErrorKind::StreamData, "Error writing to file \"{0}\". Probably disk full.", ToMachinePath(path));
}
