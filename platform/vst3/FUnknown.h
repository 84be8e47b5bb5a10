#pragma once

#include <cstdint>
#include <cstring>

// The binary interface between a VST 3 host and a plug-in: hosts call the virtual functions by their slot, so
// their order is fixed, and no interface may declare a destructor, which would take slots too.
namespace Steinberg {

enum class Result : int32_t {
    NoInterface = -1,
    Success = 0,
    False = 1,
    InvalidArgument = 2,
    NotImplemented = 3,
};

// Names an interface or a class.
struct Identifier {
    char bytes[16];
};

// Takes the identifier as it is printed, in four words.
constexpr Identifier MakeIdentifier(uint32_t first, uint32_t second, uint32_t third, uint32_t fourth)
{
    Identifier identifier{};
    const uint32_t words[] = {first, second, third, fourth};
    for (int i = 0; i < 16; ++i)
        identifier.bytes[i] = static_cast<char>(words[i / 4] >> (24 - i % 4 * 8));
    return identifier;
}

// Compares with the 16 bytes that a caller passed.
inline bool operator==(const Identifier& identifier, const char* bytes)
{
    return std::memcmp(identifier.bytes, bytes, sizeof identifier.bytes) == 0;
}

// Counts the references to an object and leads from each of its interfaces to the others.
class FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x00000000, 0x00000000, 0xC0000000, 0x00000046);

    // Hands out a counted reference, or null and NoInterface.
    virtual Result queryInterface(const char* interfaceId, void** object) = 0;
    // Both answer the new count. The object deletes itself at 0.
    virtual uint32_t addRef() = 0;
    virtual uint32_t release() = 0;
};

class IPluginBase : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x22888DDB, 0x156E45AE, 0x8358B348, 0x08190625);

    virtual Result initialize(FUnknown* context) = 0;
    virtual Result terminate() = 0;
};

// A host's stream of bytes. The counts that it reports back may be asked for with null.
class IBStream : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0xC3BF6EA2, 0x30994752, 0x9B6BF990, 0x1EE33E9B);

    virtual Result read(void* buffer, int32_t byteCount, int32_t* bytesRead) = 0;
    virtual Result write(void* buffer, int32_t byteCount, int32_t* bytesWritten) = 0;
    virtual Result seek(int64_t position, int32_t mode, int64_t* newPosition) = 0;
    virtual Result tell(int64_t* position) = 0;
};

} // namespace Steinberg
