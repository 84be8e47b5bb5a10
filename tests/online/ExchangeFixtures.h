/*
 * Shared ground for the tests of the preset exchange: a user with a preset library on disk, and
 * helpers that write a server's reply and sum up a library in one line. Stamps reads the file
 * anew, so it shows what was stored and not what the manager holds in memory.
 */
#pragma once

#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

inline constexpr const char* kServerError = "Could not access the preset exchange server.";

// Two lower-case hexadecimal digits for each byte, high half first: "<" is 0x3C and becomes "3c".
inline std::string ToDigits(const std::string& bytes)
{
    std::string digits;
    // With a signed char, bytes from 0x80 up would give negative indexes into the digits.
    for (const unsigned char byte : bytes) {
        digits += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    }
    return digits;
}

// Names with their exchange indexes: "a:3 Folder(b)".
inline std::string ListStamps(const YXMLItem& folder)
{
    std::string text;
    for (const YXMLItem* item : folder.GetSubItems()) {
        // An item without the attribute is listed by its name alone, which tells "never stamped"
        // from a stamp of 0.
        const std::string index = ToStd(item->GetAttribute("ExchangeIndex"));
        text += (text.empty() ? "" : " ") + ToStd(item->GetAttribute("name"))
            + (index.empty() ? "" : ":" + index);
        if (item->GetName() == "Directory") {
            text += "(" + ListStamps(*item) + ")";
        }
    }
    return text;
}

// A library in a scratch folder.
struct ExchangeUser : YPresetTarget {
    bool LoadPreset(YXMLItem&, YControlLink*) override { return true; }
    bool AddPreset(YXMLItem&, int32_t, YControlLink*, bool) override { return true; }

    void Write(const std::string& library) const { files.Write("Testpresets.xml", library); }
    std::string Read() const { return files.Read("Testpresets.xml"); }
    std::string Stamps() const { return ListStamps(Parse(Read())); }

    // The order of the members matters: the manager is built last, from the index and the target,
    // and goes first, while the scratch folder still exists.
    LibraryFolder files;
    YSharedValue<int32_t> index = 0;
    YPresetManager manager{"Test", *this, index};
};
