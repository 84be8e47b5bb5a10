#include "gui/generators/YSignalGeneratorEditorHarmonicsGenerator.h"

#include "core/Globals.h"
#include "core/YException.h"
#include "core/text/Translation.h"
#include "dsp/generator/YSignalGenerator.h"
#include "dsp/samples/AudioFiles.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/generators/AudioFileChoice.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YPanel.h"
#include "values/UnitValues.h"

#include <cstring>

namespace {

using Harmonics = YSignalGenerator::HarmonicsPart;

constexpr YSize kLeastGraphSize{330, 150};

void Describe(
    YControl& control, const char* caption, const char* help, YCaptionType type = YCaptionType::Normal)
{
    control.SetCaption(TranslateText(caption), type);
    control.SetHelp(TranslateText(help));
}

YButton& AddButton(YControl& panel, const char* name, const char* text, const char* help)
{
    auto& button = panel.AddLayout<YLayoutTop>().Add<YButton>(name, TranslateText(text));
    button.SetHelp(TranslateText(help));
    return button;
}

bool AreAlike(const YSampleBuffer& a, const YSampleBuffer& b)
{
    return a.GetLength() == b.GetLength()
        && (a.GetLength() == 0
            || std::memcmp(a.GetChannel(0), b.GetChannel(0), a.GetLength() * sizeof(float)) == 0);
}

} // namespace

struct YSignalGeneratorEditorHarmonicsGenerator::Row {
    const char* name;
    const char* label;
    YSharedValue<double> Harmonics::*setting;
    double lowest;
    const char* help;
};

YSignalGeneratorEditorHarmonicsGenerator::YSignalGeneratorEditorHarmonicsGenerator(
    YSignalGenerator& generator, YEditorMode kind)
    : YWindow("YSignalGeneratorHarmonicsGenerator")
    , generator(generator)
    , kind(kind)
{
    saveSubControlState = false;
    Describe(*this, "Harmonics generator",
        "<name>Harmonics generator</name> is a powerful tool, that can generate various harmonics-based "
        "timbres and even analyze a sample file and extract harmonics from it.");
    CreateCloseButtonRow(*this);

    YLayout& row = AddLayout<YLayoutTop>();
    AddGeneratorPanel(row);
    AddPostProcessorPanel(row);
    AddAnalyzerPanel();
    YSignalGeneratorEditorHarmonicsGenerator::Actualise();
}

YSignalGeneratorEditorHarmonicsGenerator::~YSignalGeneratorEditorHarmonicsGenerator() { DeleteChildren(); }

void YSignalGeneratorEditorHarmonicsGenerator::AddGeneratorPanel(YLayout& row)
{
    static constexpr Row kRows[] = {
        {"Harmonicity", "Harmonicity", &Harmonics::harmonicity, -1,
            "<name>Harmonicity</name> controls the ratio between natural harmonics and those, which sound "
            "disharmonically (despite the title \"harmonics\"). Assuming 1st harmonic is the fundamental, "
            "2nd harmonic is 1 octave above, 4th is 2 octaves above, both can be considered very natural. "
            "3rd harmonic is a 1 octave and 5th above the fundamental, and is still pretty harmonic, but "
            "less than octaves. 5th harmonic is 2 octaves and major 3rd above the fundamental. Such a tone "
            "may sound very disharmonic in minor scales for example. Higher harmonics are often very "
            "disharmonic and create a typical ringing timbres. <p>When harmonicity parameter is set to 100%, "
            "only octaves are allowed. By lowering the value more and more disharmonic harmonics are created "
            "and with 0% all frequencies are allowed. For values below 0% disharmonics are preferred, hence "
            "you can expect more ringing timbres."},
        {"Slope", "Slope", &Harmonics::slope, -1,
            "<name>Slope</name> defines the amount of higher harmonics compared to lower ones. When 0%, the "
            "higher harmonics have the same levels as lower ones. Typically you use values below 0%, which "
            "attenuates the higher harmonics making the resulting sound darker. Similarly values above 0% "
            "make the sound brighter."},
        {"Fullness", "Fullness", &Harmonics::fullness, 0,
            "<name>Fullness</name> controls the number of generated harmonics. With values around 0% the "
            "resulting timbers will contain only a few harmonics making the sound clear. Higher values "
            "increase number of harmonics making the timbre rich."},
        {"FundamentalMinimum", "Fundamental minimum", &Harmonics::fundamentalMinimum, 0,
            "<name>Fundamental minimum</name> controls the minimum level of the fundamental (1st harmonic). "
            "Most sounds have the fundamental very strong as it carries the pitch."},
    };
    auto& panel = row.Add<YPanel>("Generator");
    Describe(panel, "Generator",
        "<name>Generator panel</name> contains parameters of the harmonics generator. By touching any of the "
        "parameters, the harmonics are changed, however only <reference>Random seed</reference> button "
        "changes the structure completely. Other parameters can be used to tweak the results.");
    for (const Row& described : kRows) {
        AddValueControl(panel, described);
    }
    AddButton(panel, "NewSeed", "Random seed",
        "<name>Random seed button</name> generates a new series of harmonics. Pressing this button will "
        "create a whole new timbre.")
        .OnClick.AddHandler<&YSignalGeneratorEditorHarmonicsGenerator::OnNewSeed>(this);
}

void YSignalGeneratorEditorHarmonicsGenerator::AddPostProcessorPanel(YLayout& row)
{
    static constexpr Row kRows[] = {
        {"Sharpen", "Sharpen", &Harmonics::sharpen, -1,
            "<name>Sharpen</name> is a sort of soft compression/expanding unit. Values below 0% increase the "
            "level of silent harmonics, while values above 0% increase their level."},
        {"Noise", "Noise", &Harmonics::noise, 0,
            "<name>Noise</name> defines amount of noise added to the timbre. Noise can make the results "
            "dirty providing much richer timbres."},
        {"Clean", "Clean", &Harmonics::clean, 0,
            "<name>Clean</name> controls the threshold of a gate. It basically attenuates or removes "
            "harmonics below this level making the output cleaner."},
        {"Compress", "Compress", &Harmonics::compress, 0,
            "<name>Compress</name> smallers dynamic range of the harmonics by increasing levels of the "
            "silent ones, but keeping levels of the loud ones."},
        {"Harmonize", "Harmonize", &Harmonics::harmonize, 0,
            "<name>Harmonize</name> creates additional higher harmonics from existing ones. This is "
            "especially useful to transform rich dirty disharmonic timbres into similarly rich but more "
            "harmonic timbres."},
    };
    auto& panel = row.Add<YPanel>("PostProcessor");
    Describe(panel, "Post-processor",
        "<name>Post-processor panel</name> contains parameters of the harmonics post-processor. The "
        "generator and sample analyzer first create a series of harmonics, the timbre. These harmonics are "
        "mixed depending on the <reference>Sample ratio</reference> parameter. After that the post-processor "
        "is engaged, which can further transform the harmonics in several ways.");
    for (const Row& described : kRows) {
        AddValueControl(panel, described);
    }
}

void YSignalGeneratorEditorHarmonicsGenerator::AddAnalyzerPanel()
{
    auto& panel = Add<YPanel>("SampleAnalyzer");
    SetClientControl(&panel);
    Describe(panel, "Sample analyzer",
        "<name>Sample analyzer panel</name> contains paramters of the sample analyzer. If there is no sample "
        "loaded, the sample analyzer is turned off. Note that the samples are not stored with the plugin "
        "settings, only path to the target sample file is stored, so it can be used only on the same "
        "computer. However generated harmonics are not destroyed until you modify the settings somehow.");
    AddValueControl(panel,
        {"SampleRatio", "Sample ratio", &Harmonics::sampleRatio, 0,
            "<name>Sample ratio</name> controls the ratio between the harmonics generator and the sample "
            "analyzer. When this is 0% the sample analyzer is disabled. When this is 100% the harmonics "
            "generator is disabled."});
    AddButton(panel, "File", "Load file",
        "<name>Load file button</name> lets you select a sample file to analyzer.")
        .OnClick.AddHandler<&YSignalGeneratorEditorHarmonicsGenerator::OnLoadFile>(this);

    log = &panel.AddLayout<YLayoutBottom>().Add<YMultiLineEdit>("Log", YString(), YKeyboardButton::No);
    log->SetReadOnly(true);
    log->layoutRatio.y = 0;
    log->minClientSize.y = 36; // two lines

    mark.value = &samplePosition.shown;
    mark.colorSetting = {YStdColor::Red};
    mark.OnChange.AddHandler<&YSignalGeneratorEditorHarmonicsGenerator::OnMarkChange>(this);
    valueAxis.SetRange(-100, 100, 50);

    YLayout& graphs = panel.AddLayout<YLayoutHorizontal>();
    sampleEditor = &AddGraphEditor(graphs, "Sample", "Sample",
        "<name>Sample graph</name> shows the analyzed sample and contains a position mark which shows the "
        "position in the sample which is analyzed and the harmonics are extracted from. You can drag this "
        "vertical line to specify this position.");
    sampleEditor->AddGraph(mark);
    sampleEditor->AddGraph(sampleImage);
    periodEditor = &AddGraphEditor(graphs, "SamplePeriod", "Period",
        "<name>Period graph</name> shows the image of one period of the analyzed signal.");
    periodEditor->AddGraph(periodImage);
}

void YSignalGeneratorEditorHarmonicsGenerator::AddValueControl(YControl& panel, const Row& row)
{
    auto value =
        std::make_unique<YValuePercents>((generator.harmonics.*row.setting).GetVariable(), row.lowest, 1.0);
    value->SetDefault(Harmonics().*row.setting);
    YControl& control = CreateValueControl(panel, kind, MakeLabel(row.label), row.name, std::move(value));
    control.SetHelp(TranslateText(row.help));
    if (kind == YEditorMode::Knobs) {
        control.layoutRatio.x = 0; // its text stays beside it
    }
    control.OnChange.PassOnTo(OnChange);
    control.OnChange.PassOnTo(OnValueChange);
    valueControls.Add(&control);
}

YGraphEditor& YSignalGeneratorEditorHarmonicsGenerator::AddGraphEditor(
    YLayout& row, const char* key, const char* title, const char* text)
{
    auto& editor = row.Add<YGraphEditor>(key);
    Describe(editor, title, text, YCaptionType::Small);
    editor.minClientSize = kLeastGraphSize;
    editor.xAxis.hasLabels = false;
    editor.yAxis.range = {-1, 1};
    editor.yAxis.renderer = &valueAxis;
    return editor;
}

// ---- Following the generator

void YSignalGeneratorEditorHarmonicsGenerator::Actualise()
{
    RefreshControlList(valueControls);
    if (samplePosition.Follow(generator.harmonics.samplePosition)) {
        sampleEditor->Repaint();
    }
    LoadRememberedFile();
    ShowAnalysis();
}

// The path may come from anybody's preset. Only regular files open: no pipe or device keeps us waiting.
void YSignalGeneratorEditorHarmonicsGenerator::LoadRememberedFile()
{
    YString path;
    {
        const YLockGuard guard(generator.GetLock());
        path = generator.analysedSample ? YString() : generator.sampleFilePath;
    }
    if (path.IsEmpty() || path == unreadablePath) {
        return;
    }
    unreadablePath = path;
    RunGuarded("YSignalGeneratorEditorHarmonicsGenerator::LoadRememberedFile", [&] {
        const auto loaded = std::make_shared<YSampleBuffer>();
        LoadAudioFile(*loaded, path);
        unreadablePath = {};
        const YLockGuard guard(generator.GetLock());
        if (generator.sampleFilePath == path) {
            generator.analysedSample = loaded;
        }
    });
}

void YSignalGeneratorEditorHarmonicsGenerator::ShowAnalysis()
{
    std::shared_ptr<const YSampleBuffer> analysed;
    YString message;
    bool hasNewPeriod;
    {
        const YLockGuard guard(generator.GetLock());
        analysed = generator.analysedSample;
        message = generator.analysisMessage;
        hasNewPeriod = !AreAlike(period, generator.analysedPeriod);
        if (hasNewPeriod) {
            period.Assign(generator.analysedPeriod);
        }
    }
    log->SetText(message);
    if (analysed != sample) {
        sampleImage.SetSample(analysed.get());
        sample = std::move(analysed);
        sampleEditor->Repaint();
    }
    if (hasNewPeriod) {
        periodImage.SetSample(period.GetLength() > 0 ? &period : nullptr);
        periodEditor->Repaint();
    }
}

// ---- Edits

void YSignalGeneratorEditorHarmonicsGenerator::OnNewSeed()
{
    {
        const YLockGuard guard(generator.GetLock());
        generator.harmonics.seed = NextSignalGeneratorSeed();
    }
    PostChange();
}

void YSignalGeneratorEditorHarmonicsGenerator::OnLoadFile()
{
    std::optional<YChosenAudioFile> chosen = ChooseAudioFile(*this, TranslateText("Analyse audio file"));
    if (!chosen) {
        return;
    }
    {
        const YLockGuard guard(generator.GetLock());
        generator.sampleFilePath = chosen->path;
        generator.analysedSample.swap(chosen->sample); // the old one is freed outside the lock
    }
    PostChange();
}

void YSignalGeneratorEditorHarmonicsGenerator::OnMarkChange()
{
    generator.harmonics.samplePosition = samplePosition.TakeEdit();
    PostChange();
}
