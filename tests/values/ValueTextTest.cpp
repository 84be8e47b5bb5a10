/*
 * Checks the functions that turn plain numbers into texts with units, mostly through one table of
 * cases. The table runs twice, first in the locale the program starts in and then in one with a
 * decimal comma, and both runs must give the same texts. The second run also sends numbers through
 * typed texts and XML, since reading depends on the locale as much as writing does.
 */
#include "values/ValueText.h"
#include "tests/EnvironmentVariable.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

#include "io/xml/YXMLItem.h"
#include "values/UnitValues.h"

#include <clocale>
#include <fstream>

namespace {

// Hosts run in the locale of their user. This one has a decimal comma, and is made here since machines that
// build have none.
class CommaLocale {
public:
    // Writes the sources of a tiny locale into the scratch folder, lets localedef compile them
    // there and switches only the number format to it. LOCPATH has to be set before setlocale,
    // because that is where the C library looks for the result.
    CommaLocale()
        : searchPath("LOCPATH", folder.path)
    {
        std::ofstream(folder.path / "characters") << R"(
<code_set_name> ANSI_X3.4-1968
CHARMAP
<U002C> \x2c COMMA
END CHARMAP
)";
        std::ofstream(folder.path / "definition") << R"(
LC_NUMERIC
decimal_point ","
thousands_sep ""
grouping -1
END LC_NUMERIC
)";
        // The exit code of localedef is ignored on purpose by "|| true". Whether a usable locale
        // came out is decided by setlocale and the decimal point below.
        const std::string make = "cd " + folder.path.string()
            + " && localedef -c --quiet --no-archive -f ./characters -i ./definition ./comma || true";
        EXPECT_EQ(std::system(make.c_str()), 0);
        EXPECT_TRUE(std::setlocale(LC_NUMERIC, "comma"));
        EXPECT_STREQ(std::localeconv()->decimal_point, ",");
    }
    CommaLocale(const CommaLocale&) = delete;
    CommaLocale& operator=(const CommaLocale&) = delete;
    // The locale belongs to the whole process, so later tests would run with the comma if it were
    // not put back.
    ~CommaLocale() { std::setlocale(LC_NUMERIC, "C"); }

private:
    // Must stay above searchPath, whose initialiser uses folder.path. Members go in reverse order,
    // so the variable is restored before the folder goes.
    const ScratchFolder folder;
    const EnvironmentVariable searchPath;
};

struct Case {
    YString (*format)(double);
    double value;
    const char* text;
};

// Many rows sit where the number of digits or the unit changes. 9999.6 would round to 10000 Hz and
// so moves on to 10.0 kHz; 3.1622 is 9.99998 dB and must become 10.0, not 10.00; 0.9999 is
// slightly below 0 dB but shows no minus. A shape of 5.25 lies a quarter of the way from shape 5
// to shape 6, hence 75% and 25%.
const Case kCases[] = {
    {FormatTimeMS, 0, "0 ms"},
    {FormatTimeMS, 0.00005, "0.050 ms"},
    {FormatTimeMS, 0.0005, "0.50 ms"},
    {FormatTimeMS, 0.005, "5.0 ms"},
    {FormatTimeMS, 0.0125, "13 ms"},
    {FormatTimeMS, 1.5, "1500 ms"},
    {FormatTimeMS, -0.005, "-5.0 ms"},
    {FormatPercents, 0.005, "0.50%"},
    {FormatPercents, 0.01, "1.0%"},
    {FormatPercents, -0.25, "-25.0%"},
    {FormatVolumedB, 0, "silence"},
    {FormatVolumedB, 1, "0.00 dB"},
    {FormatVolumedB, 0.5, "-6.02 dB"},
    {FormatVolumedB, 0.1, "-20.0 dB"},
    {FormatVolumedB, 4, "12.0 dB"},
    {FormatVolumedB, 0.9999, "0.00 dB"},
    {FormatVolumedB, 3.1622, "10.0 dB"},
    {FormatFrequency, 0.000001, "0 Hz"},
    {FormatFrequency, 0.5, "0.5000 Hz"},
    {FormatFrequency, 5, "5.00 Hz"},
    {FormatFrequency, 50, "50.0 Hz"},
    {FormatFrequency, 440.4, "440 Hz"},
    {FormatFrequency, 9999.6, "10.0 kHz"},
    {FormatFrequency, 20000, "20.0 kHz"},
    {FormatFrequencyLog, 3, "1000 Hz"},
    {FormatPan, 0, "center"},
    {FormatPan, -0.25, "25% left"},
    {FormatPan, 0.004, "center"},
    {FormatPan, 1, "100% right"},
    {FormatDegrees, 0, "0° (0%)"},
    {FormatDegrees, 0.75, "270° (75.0%)"},
    {FormatDegrees, 0.001, "0° (0.1%)"},
    {FormatSignalGeneratorShape, 5, "Sine"},
    {FormatSignalGeneratorShape, 5.25, "75% Sine, 25% Harmonics"},
    {FormatSignalGeneratorShape, 14.999, "Mess"},
    {FormatSignalGeneratorShape, 20, "Mess"},
    {FormatSignalGeneratorShape, -1, "Exponencial"},
};

void ExpectAllCases()
{
    for (const Case& c : kCases) {
        EXPECT_EQ(ToStd(c.format(c.value)), c.text) << c.value;
    }
}

} // namespace

TEST(ValueText, ShowsEveryQuantityInItsUnit) { ExpectAllCases(); }

TEST(ValueText, DoesNotDependOnTheLocale)
{
    // Has to live until the end of the test, as its destructor brings the usual locale back.
    const CommaLocale locale;
    ExpectAllCases();

    YValueNumber<double> number(0.0);
    number.SetFormat("{0;.2} s");
    // A parser that follows the locale would stop at the point and read 1.
    EXPECT_TRUE(number.SetFromText("1.25 s"));
    EXPECT_EQ(number.Get(), 1.25);
    EXPECT_EQ(number.GetText(), "1.25 s");
    YXMLItem item;
    number.Store(item);
    EXPECT_EQ(item.GetAttribute("value"), "1.25");
    // Takes the value back to 0, so that the 1.25 below can only come from the item.
    number.ResetToDefault();
    number.Load(item);
    EXPECT_EQ(number.Get(), 1.25);

    YValuePercents fraction(0.0, 0, 1);
    EXPECT_TRUE(fraction.SetFromText("12.5%"));
    EXPECT_EQ(fraction.Get(), 0.125);
}

TEST(ValueText, SeparatesFrequencyAndUnitAsAsked)
{
    EXPECT_EQ(FormatFrequencySeparated(0, "_"), "0_Hz");
    EXPECT_EQ(FormatFrequencySeparated(440, "_"), "440_Hz");
    // Takes the logarithm, so 4 means 10000 Hz. An empty separator puts number and unit together.
    EXPECT_EQ(FormatFrequencyLogSeparated(4, ""), "10.0kHz");
}

TEST(ValueText, LabelsTheAxesOfGraphs)
{
    // Axis values are decibels already, not amplitudes, and carry a plus sign above zero, which
    // FormatVolumedB leaves out.
    EXPECT_EQ(DecibelAxisText(nullptr, 3), "+3.00 dB");
    EXPECT_EQ(DecibelAxisText(nullptr, 0), "0.00 dB");
    EXPECT_EQ(DecibelAxisText(nullptr, -6), "-6.00 dB");
    EXPECT_EQ(PercentsAxisText(nullptr, 0.5), "50.0%");
    EXPECT_EQ(FrequencyLogAxisText(nullptr, 2), "100 Hz");
}
