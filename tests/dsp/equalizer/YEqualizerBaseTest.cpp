/*
 * Checks the equalizer's default bands, its XML form and the texts for Q and filter types. The
 * Store and Load helpers both call the settings' own Store method, with the document's mode
 * telling the direction, and serve equalizers and frequency areas alike. Many checks compare
 * compact XML texts, so the order of attributes and the number of digits are part of the expected
 * result.
 */
#include "dsp/equalizer/YEqualizerBase.h"

#include "tests/TextPrinting.h"

#include "core/Globals.h"
#include "dsp/equalizer/BandTexts.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"

#include <cmath>

using YAudioFilters::FilterType;
using BandPoint = YEqualizerBase::BandPoint;

namespace {

struct Equalizer : YEqualizerBase {
    void UpdateFilters() override { }
};

// Without the declaration and line ends.
std::string ToText(const YXMLItem& item)
{
    YMemoryStream stream;
    WriteXMLDocument(item, stream, YXMLForm::Compact);
    std::string text(
        reinterpret_cast<const char*>(stream.GetBuffer().GetBytes()), static_cast<size_t>(stream.GetSize()));
    // Cuts up to the first line end, which closes the declaration; the next statement removes that
    // line end and the others. A text without line ends would be erased entirely.
    text.erase(0, text.find('\n'));
    std::erase(text, '\n');
    return text;
}

template <typename Settings> std::string Store(Settings& settings)
{
    YStoreDocument document(YStoreMode::Store, "Eq");
    settings.Store(document);
    return ToText(document.root);
}

template <typename Settings> void Load(Settings& settings, const std::string& text)
{
    YMemoryStream stream;
    stream.Attach(text.data(), static_cast<int32_t>(text.size()));
    YStoreDocument document(YStoreMode::Load, "Eq");
    // ASSERT_TRUE returns from this function alone, which is why it has to be void. After a parse
    // error the calling test runs on with settings that were not loaded.
    ASSERT_TRUE(ReadXMLFromStream(document.root, stream));
    settings.Store(document);
}

// Takes the band by value, so that bands of a const equalizer can be passed too.
std::string StoreBand(BandPoint band)
{
    YStoreDocument document(YStoreMode::Store, "band");
    StoreBandPoint(band, document);
    return ToText(document.root);
}

} // namespace

TEST(YEqualizerBase, StartsWithOneBandOnAtNoGain)
{
    // The bands sit at equal steps, a seventh of the logarithmic axis from 20 Hz to 20 kHz: the
    // first at 20 * 1000^(1/7) = 53.65 Hz, which is x = log10(20) + 3/7 = 1.7296.
    const double frequencies[] = {53.65, 143.94, 386.14, 1035.89, 2778.99, 7455.19};
    const Equalizer equalizer;
    for (int32_t i = 0; i < 6; ++i) {
        const BandPoint& band = equalizer.bands[i];
        EXPECT_NEAR(std::pow(10, band.x), frequencies[i], 0.005);
        EXPECT_EQ(band.y, 0);
        EXPECT_EQ(band.enabled, i == 3);
        EXPECT_NEAR(WidthToQ(band.width), std::sqrt(0.5), 1e-12);
        EXPECT_EQ(band.type,
            i == 0       ? FilterType::LowShelf
                : i == 5 ? FilterType::HighShelf
                         : FilterType::Peak);
    }
}

TEST(YEqualizerBase, StoresBandsWithoutTheirDefaults)
{
    const Equalizer equalizer;
    EXPECT_EQ(StoreBand(equalizer.bands[0]),
        R"(<band enabled="0" q="0.707107" type="LowShelf" x="1.72960142424" y="0"><Harmonics/></band>)");
    EXPECT_EQ(StoreBand(equalizer.bands[3]),
        R"(<band q="0.707107" type="Peak" x="3.01531570995" y="0"><Harmonics/></band>)");

    // Moves values away from their defaults, so that attributes missing above show up. The width
    // is written as a Q, and of the harmonics just those switched off are listed; Item10 precedes
    // Item3 because the names are sorted as text.
    BandPoint band = {.x = 3.25, .y = -6.5, .width = QToWidth(2), .type = FilterType::Notch, .order = 4};
    band.left = band.right = false;
    band.harmonicsDepth = -0.25;
    band.harmonicsMaxCount = 5;
    band.harmonicsSemitones = 7;
    band.harmonicsLinear = true;
    band.harmonics[3] = band.harmonics[10] = 0;
    EXPECT_EQ(StoreBand(band),
        R"(<band Harmonics.Depth="-0.25" Harmonics.Linear="1" Harmonics.MaxCount="5" )"
        R"(Harmonics.Semitones="7" L="0" Order="4" q="2.000000" R="0" type="Notch" x="3.25" y="-6.5">)"
        R"(<Harmonics Item10="0" Item3="0"/></band>)");
}

TEST(YEqualizerBase, LoadsWhatItStored)
{
    Equalizer equalizer;
    BandPoint& band = equalizer.bands[2];
    band = {.x = 3.25, .y = -6.5, .width = QToWidth(2), .type = FilterType::Notch, .order = 4};
    band.left = false;
    band.harmonicsDepth = -0.25;
    band.harmonicsMaxCount = 5;
    band.harmonicsSemitones = 7;
    band.harmonicsLinear = true;
    band.harmonics[3] = 0;
    equalizer.autoListenEnabled = true;
    equalizer.highPassType = YHighPassType::HP120;
    equalizer.lowPassType = YLowPassType::LP6;
    double highPass = 2, lowPass = 4;
    // The equalizer holds pointers to its cut frequencies, so these variables have to live as long
    // as it stores or loads.
    equalizer.highPassFrequency = &highPass;
    equalizer.lowPassFrequency = &lowPass;
    YFrequencyArea& area = *equalizer.areas.areas.Add(std::make_unique<YFrequencyArea>());
    area.name = "Voice";
    area.maximum = 3.5;
    area.row = -2;
    equalizer.areas.maximizeRows = false;

    const std::string stored = Store(equalizer);
    Equalizer loaded;
    // Both start at 3, unlike the stored 2 and 4, to show that loading writes through the
    // pointers.
    double loadedHighPass = 3, loadedLowPass = 3;
    loaded.highPassFrequency = &loadedHighPass;
    loaded.lowPassFrequency = &loadedLowPass;
    Load(loaded, stored);
    EXPECT_EQ(Store(loaded), stored);
    EXPECT_EQ(loadedHighPass, 2);
    EXPECT_EQ(loadedLowPass, 4);
    EXPECT_EQ(StoreBand(loaded.bands[2]), StoreBand(band));
}

TEST(YEqualizerBase, ResetsWhatADocumentLacks)
{
    Equalizer equalizer;
    equalizer.bands[5].y = 12;
    equalizer.autoListenEnabled = true;
    // Points are matched to bands by their order, and other items are skipped. The first names no
    // type and keeps LowShelf; neither mentions enabled, which counts as on.
    Load(equalizer, R"(<Eq><Graph><point y="3" q="2"/><other/><point type="AllPass"/></Graph></Eq>)");
    EXPECT_EQ(StoreBand(equalizer.bands[0]),
        R"(<band q="2.000000" type="LowShelf" x="1.72960142424" y="3"><Harmonics/></band>)");
    EXPECT_EQ(StoreBand(equalizer.bands[1]),
        R"(<band q="0.050000" type="Peak" x="2.15817285281" y="0"><Harmonics/></band>)")
        << "the widest band, when there is no Q";
    // Bands without a point are switched off and lose their gain. This covers the fourth band,
    // which starts enabled, and the 12 dB given to the last one.
    for (int32_t i = 2; i < 6; ++i) {
        EXPECT_FALSE(equalizer.bands[i].enabled);
        EXPECT_EQ(equalizer.bands[i].y, 0);
    }
    EXPECT_FALSE(equalizer.autoListenEnabled);
}

TEST(YEqualizerBase, LoadsHostileSettingsInRange)
{
    // Writes one value into twelve attributes of 100 points, far more points than the six bands
    // can take, and returns a copy of the last band.
    const auto loadAll = [](const std::string& value) {
        std::string point = "<point";
        for (const char* name : {"x", "y", "enabled", "q", "type", "Order", "Harmonics.Depth",
                 "Harmonics.MaxCount", "Harmonics.Semitones", "Harmonics.Linear", "L", "R"}) {
            point += std::string(" ") + name + "=\"" + value + '"';
        }
        std::string points;
        for (int i = 0; i < 100; ++i) {
            points += point + "/>";
        }
        Equalizer equalizer;
        Load(equalizer, "<Eq><Graph>" + points + "</Graph></Eq>");
        return equalizer.bands[5];
    };
    for (const char* value : {"1e999", "-1e999", "nan", "99999999999999999999", "-5"}) {
        SCOPED_TRACE(value);
        const BandPoint band = loadAll(value);
        // These comparisons hold only inside the range, so NaN fails them as well.
        EXPECT_TRUE(band.x >= LogFrequencyMin && band.x <= LogFrequencyMax) << band.x;
        EXPECT_TRUE(band.y >= -24 && band.y <= 24) << band.y;
        EXPECT_TRUE(band.width >= 0 && band.width <= 1) << band.width;
        // The last band starts as HighShelf, so an unreadable type becomes Peak and does not keep
        // the band's default.
        EXPECT_EQ(band.type, FilterType::Peak);
        EXPECT_TRUE(band.order >= 0 && band.order <= 9) << band.order;
        EXPECT_TRUE(band.harmonicsDepth >= -1 && band.harmonicsDepth <= 1) << band.harmonicsDepth;
        EXPECT_TRUE(band.harmonicsMaxCount >= 0 && band.harmonicsMaxCount <= 16) << band.harmonicsMaxCount;
        EXPECT_TRUE(band.harmonicsSemitones >= 1 && band.harmonicsSemitones <= 48) << band.harmonicsSemitones;
    }
}

TEST(YFrequencyAreas, StoresAndLoadsAreas)
{
    YFrequencyAreas areas;
    // MaximizeRows is on by default and still written, because a document without it is read as
    // off.
    EXPECT_EQ(Store(areas), R"(<Eq MaximizeRows="1"/>)");

    areas.areas.Add(std::make_unique<YFrequencyArea>());
    EXPECT_EQ(Store(areas),
        R"(<Eq MaximizeRows="1"><Item Color="FF000064" Enabled="3" Height="1" Name="Undefined" Row="0">)"
        R"(<Min value="2"/><Max value="2"/></Item></Eq>)");

    // Loading replaces the area added above. Values out of range end at a limit: Row at 1000,
    // Height at 1, a Max of 9 at log10(20000) = 4.30103. A missing color becomes 000000FF, not the
    // FF000064 of a new area.
    Load(areas,
        R"(<Eq Alpha="nan" RowHeight="-5"><Item Name="Hiss" Row="2147483647" Height="-1"><Max value="9"/></Item>)"
        R"(<Item Enabled="7"/></Eq>)");
    EXPECT_EQ(Store(areas),
        R"(<Eq Alpha="0" RowHeight="1"><Item Color="000000FF" Enabled="1" Height="1" Name="Hiss" Row="1000">)"
        R"(<Min value="2"/><Max value="4.30102999566"/></Item>)"
        R"(<Item Color="000000FF" Enabled="3" Height="1" Name="Undefined" Row="0">)"
        R"(<Min value="2"/><Max value="2"/></Item></Eq>)");

    Load(areas, "<Eq/>");
    EXPECT_EQ(Store(areas), "<Eq/>") << "rows are not maximised in a document that does not say so";
}

TEST(BandTexts, ConvertQAndWidth)
{
    // Q falls from 20 at width 0 to 0.05 at width 1, with width = ((20 - Q) / 19.95)^4, so a Q of
    // 2 gives 0.6627. Text that is no number ends at the lowest Q.
    const struct {
        const char* typed;
        double width;
        const char* shown;
    } cases[] = {
        {"0.707107", 0.874617, "0.71"},
        {"2", std::pow(18 / 19.95, 4), "2.00"},
        {"20", 0, "20.00"},
        {"40", 0, "20.00"},
        {"0.05", 1, "0.05"},
        {"?", 1, "0.05"},
    };
    for (const auto& [typed, width, shown] : cases) {
        EXPECT_NEAR(ParseBandQ(typed), width, 1e-6) << typed;
        EXPECT_EQ(ToStd(FormatBandQ(ParseBandQ(typed))), shown);
    }
}

TEST(BandTexts, NameTheSlopeOfATypeThatHasOne)
{
    EXPECT_EQ(ToStd(GetFilterTypeLabel(FilterType::LowPass)), "Low-pass (12 dB/oct)");
    // The second argument multiplies the slope of the type, 3 * 6 = 18 dB, and the third replaces
    // the space before the bracket.
    EXPECT_EQ(ToStd(GetFilterTypeLabel(FilterType::HighPass6, 3, "<br>")), "High-pass<br>(18 dB/oct)");
    EXPECT_EQ(ToStd(GetFilterTypeLabel(FilterType::Notch, 3)), "Notch");
}
