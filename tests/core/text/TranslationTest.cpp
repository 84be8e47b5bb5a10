/*
 * Checks the translation of texts and error messages, and the memory functions with their
 * replaceable table. Both rest on global state, InstalledTranslator and AllocatorTable. The tests
 * therefore change it for a few lines, keep the results in variables and put the old state back
 * before most of the checks.
 */
#include "core/text/Translation.h"
#include "core/Memory.h"
#include "core/text/YTranslator.h"
#include "tests/TextPrinting.h"
#include "windows/Windows.h"

#include <gtest/gtest.h>

TEST(Translation, LeavesTextsWithoutTranslationAsTheyAre)
{
    const YString text = YString::CopyFromChars("Gain");
    EXPECT_EQ(TranslateText(text, "knob").GetUnits(), text.GetUnits());

    YTranslator translator;
    translator.Add("Gain", "knob", "Pegel");
    // The entry with the empty context is no fallback: asked for "menu", Gain stays untranslated.
    translator.Add("Gain", "", "Gewinn");
    // The pattern is looked up with its "{0}"; the argument goes into the translation afterwards.
    translator.Add("File \"{0}\" is missing.", "", "\"{0}\" fehlt.");
    InstalledTranslator = &translator;
    const YString inContext = TranslateText(text, "knob");
    const YString inOtherContext = TranslateText(text, "menu");
    const YException failure = TranslatedError(YErrorKind::CannotOpen, "File \"{0}\" is missing.", "a.xml");
    // The translator is local, so the global pointer must not outlive it.
    InstalledTranslator = nullptr;

    EXPECT_EQ(inContext, "Pegel");
    EXPECT_EQ(inOtherContext, "Gain");
    EXPECT_EQ(failure.GetMessage(), "\"a.xml\" fehlt.");
    EXPECT_EQ(failure.GetKind(), YErrorKind::CannotOpen);
}

TEST(Translation, AppendsTheSystemsReason)
{
    // Fails on purpose, to leave an error code for the next lines to read.
    EXPECT_EQ(GetFileAttributesW(u"C:\\no such folder\\file"), INVALID_FILE_ATTRIBUTES);
    const YString reason = GetLastErrorText();
    EXPECT_EQ(reason[reason.GetLength() - 1], u'\n');
    EXPECT_EQ(SystemError("Could not read {0}.", "it").GetMessage(), "Could not read it. " + reason);

    SetLastError(0xFFFFFF);
    EXPECT_EQ(GetLastErrorText(), "No error description available.");
}

TEST(Memory, GoesThroughTheSharedTable)
{
    // Static, because lambdas without captures can still reach them.
    static int freed = 0;
    static size_t reallocated = 0;
    const YAllocatorTable own = AllocatorTable;
    EXPECT_EQ(ReallocateMemory(nullptr, 0), nullptr);
    void* block = ReallocateMemory(ReallocateMemory(nullptr, 8), 1000);
    EXPECT_NE(block, nullptr);

    AllocatorTable.free = [](void* old) {
        ++freed;
        // Does not come back through the table, or this call would have no end.
        FreeMemory(old);
    };
    // Leaves the block at its 1000 bytes; just the passed size and the returned pointer matter.
    AllocatorTable.reallocate = [](void* old, size_t size) {
        reallocated = size;
        return old;
    };
    EXPECT_EQ(ReallocateMemory(block, 2000), block);
    EXPECT_EQ(ReallocateMemory(block, 0), nullptr);
    // Puts the table back before other code allocates through the replacements.
    AllocatorTable = own;
    EXPECT_EQ(reallocated, 2000u);
    EXPECT_EQ(freed, 1);

    EXPECT_EQ(MessageOf([] { FreeMemory(nullptr); }), "NULL cannot be released.");
}
