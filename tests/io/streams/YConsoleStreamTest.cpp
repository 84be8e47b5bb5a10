/*
 * Checks line reading and UTF-8 output of the console stream, with temporary files in place of the
 * terminal.
 */
#include "io/streams/YConsoleStream.h"
#include "tests/TextPrinting.h"

TEST(YConsoleStream, ReadsLinesAndWritesUTF8)
{
    std::FILE* input = std::tmpfile();
    std::FILE* output = std::tmpfile();
    std::fputs("ab\r\n\nlast", input);
    std::rewind(input);
    {
        YConsoleStream console(input, output);
        char line[16];
        // An empty line is still a line, and the last one counts without a line end.
        for (const char* expected : {"ab", "", "last"}) {
            EXPECT_EQ(console.ReadLine(line, sizeof line), YLineResult::Line);
            EXPECT_STREQ(line, expected);
        }
        EXPECT_EQ(console.ReadLine(line, sizeof line), YLineResult::EndOfStream);
        console.WriteLine(YString(u"\u00E9"));
    }
    // The console stream is destroyed by now but left both files to their owner.
    std::rewind(output); // still open
    char written[16] = "";
    // Two bytes for the letter and one for the line end.
    EXPECT_EQ(std::fread(written, 1, sizeof written, output), 3u);
    EXPECT_STREQ(written, "\u00E9\n");
    std::fclose(input);
    std::fclose(output);
}
