#include "windows/user/x11/X11ClipboardFile.h"

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <locale>

#include <sys/stat.h>
#include <unistd.h>

// The first line tells the owner and the hash of the last text. Each entry follows as a line with its target,
// one with the number of its bytes, and the bytes. Numbers have no separators, whatever locale a host has set
// for all its streams.

namespace {

std::string GetPath()
{
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    return folder && folder[0] == '/' ? folder + std::string("/corvelle-clipboard") : "";
}

// A link or a pipe of this name, or a file of another user, counts as none.
std::ifstream Open()
{
    const std::string path = GetPath();
    struct stat found;
    std::ifstream file;
    file.imbue(std::locale::classic());
    if (lstat(path.c_str(), &found) == 0 && S_ISREG(found.st_mode) && found.st_uid == geteuid()) {
        file.open(path, std::ios::binary);
    }
    return file;
}

} // namespace

void X11ClipboardFile::Write(const Origin& origin, const Entries& entries)
{
    const std::string path = GetPath();
    std::string unfinished = path + ".XXXXXX";
    const int descriptor = path.empty() ? -1 : mkstemp(unfinished.data()); // for the user alone
    if (descriptor < 0) {
        return Delete();
    }
    close(descriptor);
    std::ofstream file(unfinished, std::ios::binary);
    file.imbue(std::locale::classic());
    file << origin.owner << ' ' << origin.lastText << '\n';
    for (const auto& [target, bytes] : entries) {
        file << target << '\n' << bytes->size() << '\n' << *bytes;
    }
    file.close();
    if (!file || rename(unfinished.c_str(), path.c_str()) != 0) {
        unlink(unfinished.c_str());
        Delete();
    }
}

void X11ClipboardFile::Delete() { unlink(GetPath().c_str()); }

std::optional<X11ClipboardFile::Origin> X11ClipboardFile::FindOrigin()
{
    std::ifstream file = Open();
    Origin origin;
    return file >> origin.owner >> origin.lastText ? std::optional(origin) : std::nullopt;
}

std::optional<std::string> X11ClipboardFile::Read(const std::string& wanted)
{
    std::ifstream file = Open();
    std::string target;
    std::getline(file, target); // the first line
    for (size_t size = 0; std::getline(file, target) && file >> size && file.get() == '\n';
         file.ignore(static_cast<std::streamsize>(size))) {
        if (target == wanted) {
            std::string bytes(std::istreambuf_iterator<char>(file), {});
            return bytes.size() < size ? std::nullopt : std::optional(bytes.substr(0, size));
        }
    }
    return std::nullopt;
}

int X11ClipboardFile::MakeTextHash(std::string_view text)
{
    uint32_t hash = 2166136261; // FNV-1a, the same in every build
    for (const char byte : text) {
        hash = (hash ^ static_cast<uint8_t>(byte)) * 16777619;
    }
    return static_cast<int>(hash % 255) + 1;
}
