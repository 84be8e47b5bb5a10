#include "values/ValueText.h"
#include "tests/TextPrinting.h"

#include <clocale>

namespace {

struct Case {
    YString (*format)(double);
    double value;
    const char* text;
};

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
    {FormatFrequency, 0.000001, "0 Hz"},
    {FormatFrequency, 0.5, "0.5000 Hz"},
    {FormatFrequency, 5, "5.00 Hz"},
    {FormatFrequency, 50, "50.0 Hz"},
    {FormatFrequency, 440.4, "440 Hz"},
    {FormatFrequency, 9999.6, "10000 Hz"},
    {FormatFrequency, 20000, "20.0 kHz"},
    {FormatFrequencyLog, 3, "1000 Hz"},
    {FormatPan, 0, "center"},
    {FormatPan, -0.25, "25% left"},
    {FormatPan, 0.004, "0% right"},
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
    const std::string before = std::setlocale(LC_NUMERIC, nullptr);
    const char* commaLocale = nullptr;
    for (const char* name : {"de_DE.UTF-8", "cs_CZ.UTF-8", "fr_FR.UTF-8"}) {
        if (!commaLocale) {
            commaLocale = std::setlocale(LC_NUMERIC, name);
        }
    }
    if (!commaLocale) {
        GTEST_SKIP() << "no locale with a decimal comma is installed";
    }
    ExpectAllCases();
    std::setlocale(LC_NUMERIC, before.c_str());
}

TEST(ValueText, SeparatesFrequencyAndUnitAsAsked)
{
    EXPECT_EQ(FormatFrequencySeparated(0, "_"), "0_Hz");
    EXPECT_EQ(FormatFrequencySeparated(440, "_"), "440_Hz");
    EXPECT_EQ(FormatFrequencyLogSeparated(4, ""), "10.0kHz");
}

TEST(ValueText, LabelsTheAxesOfGraphs)
{
    EXPECT_EQ(DecibelAxisText(nullptr, 3), "+3.00 dB");
    EXPECT_EQ(DecibelAxisText(nullptr, 0), "0.00 dB");
    EXPECT_EQ(DecibelAxisText(nullptr, -6), "-6.00 dB");
    EXPECT_EQ(PercentsAxisText(nullptr, 0.5), "50.0%");
    EXPECT_EQ(FrequencyLogAxisText(nullptr, 2), "100 Hz");
}
