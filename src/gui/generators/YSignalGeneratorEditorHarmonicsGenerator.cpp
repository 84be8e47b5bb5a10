/*
 * Lets the user shape a generator's harmonics by values, by a random seed or by a position in a
 * sound file, and shows what the analysis made of that file. The value controls work on the
 * generator's own variables, while the mark and the pictures use copies kept in the window. An
 * edit ends in OnChange and is not computed here; the results come back through Actualise, which
 * fetches them under the generator's lock. On the way it may read the remembered sound file, so a
 * refresh is not always quick.
 */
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
#include "gui/layout/YLayoutGrid.h"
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

// Compares the lengths and then the raw bytes of the first channel. The test for length 0 comes
// first, so no channel of an empty buffer is touched. Two values that are equal but differ in
// their bits, such as 0 and -0, count as different, which costs no more than a needless copy and
// repaint.
bool AreAlike(const YSampleBuffer& a, const YSampleBuffer& b)
{
    return a.GetLength() == b.GetLength()
        && (a.GetLength() == 0
            || std::memcmp(a.GetChannel(0), b.GetChannel(0), a.GetLength() * sizeof(float)) == 0);
}

} // namespace

// Describes one value control. The setting is a pointer to a member, not to a variable, so the
// tables can be constant and shared by all windows, and the same row finds both the generator's
// value and its default. The label and the help are stored untranslated.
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
        "<name>Harmonics generator</name> generates timbres from harmonics, and can take harmonics from a "
        "sample.");
    CreateCloseButtonRow(*this);

    YLayout& row = AddLayout<YLayoutTop>();
    AddGeneratorPanel(row);
    AddPostProcessorPanel(row);
    AddAnalyzerPanel();
    // This needs the log and both graph editors, so it follows the three panels. Opening the
    // window can therefore already read a sound file.
    YSignalGeneratorEditorHarmonicsGenerator::Actualise();
}

// The graph editors refer to the mark, the images and the axis renderer, which are members of this
// class. The children are deleted here, while those members still exist.
YSignalGeneratorEditorHarmonicsGenerator::~YSignalGeneratorEditorHarmonicsGenerator() { DeleteChildren(); }

void YSignalGeneratorEditorHarmonicsGenerator::AddGeneratorPanel(YLayout& row)
{
    // The controls appear in the order of the rows. A lowest value of -1 gives a range from -100%
    // to 100%, and 0 gives one from 0% to 100%.
    static constexpr Row kRows[] = {
        {"Harmonicity", "Harmonicity", &Harmonics::harmonicity, -1,
            "<name>Harmonicity</name> controls which harmonics are preferred. With 100% octaves are the "
            "loudest and other harmonics are softer the less they fit the fundamental. With 0% all are "
            "treated alike. Below 0% those that do not fit are preferred, which gives ringing timbres."},
        {"Slope", "Slope", &Harmonics::slope, -1,
            "<name>Slope</name> defines the amount of higher harmonics compared to lower ones. With 0% they "
            "have the same levels. Values below 0% make the sound darker, values above 0% make it brighter."},
        {"Fullness", "Fullness", &Harmonics::fullness, 0,
            "<name>Fullness</name> controls the number of generated harmonics. With values around 0% there "
            "are only a few, which makes the sound clear. Higher values make the timbre rich."},
        {"FundamentalMinimum", "Fundamental minimum", &Harmonics::fundamentalMinimum, 0,
            "<name>Fundamental minimum</name> controls the minimum level of the fundamental (1st harmonic), "
            "which carries the pitch."},
    };
    auto& panel = row.Add<YPanel>("Generator");
    Describe(panel, "Generator",
        "<name>Generator panel</name> contains parameters of the harmonics generator. The <reference>Random "
        "seed</reference> button makes a new timbre, the other parameters change the present one.");
    auto& form = panel.AddLayout<YLayoutGrid>(2);
    for (const Row& described : kRows) {
        AddValueControl(form, described);
    }
    AddButton(
        panel, "NewSeed", "Random seed", "<name>Random seed button</name> generates a whole new timbre.")
        .OnClick.AddHandler<&YSignalGeneratorEditorHarmonicsGenerator::OnNewSeed>(this);
}

void YSignalGeneratorEditorHarmonicsGenerator::AddPostProcessorPanel(YLayout& row)
{
    // With the four rows of the generator panel and the sample ratio, these five make up the ten
    // controls that post OnValueChange. A row added here joins them without further code.
    static constexpr Row kRows[] = {
        {"Sharpen", "Sharpen", &Harmonics::sharpen, -1,
            "<name>Sharpen</name> makes soft harmonics louder with values below 0%, and softer with values "
            "above 0%."},
        {"Noise", "Noise", &Harmonics::noise, 0,
            "<name>Noise</name> changes the level of each harmonic at random, which makes the timbre richer "
            "and dirtier."},
        {"Clean", "Clean", &Harmonics::clean, 0,
            "<name>Clean</name> removes harmonics below this level, which makes the timbre cleaner."},
        {"Compress", "Compress", &Harmonics::compress, 0,
            "<name>Compress</name> increases the levels of soft harmonics and keeps those of loud ones."},
        {"Harmonize", "Harmonize", &Harmonics::harmonize, 0,
            "<name>Harmonize</name> adds the octaves of the existing harmonics, which makes rich timbres "
            "more harmonic."},
    };
    auto& panel = row.Add<YPanel>("PostProcessor");
    Describe(panel, "Post-processor",
        "<name>Post-processor panel</name> changes the harmonics that come from the generator and the sample "
        "analyzer.");
    auto& form = panel.AddLayout<YLayoutGrid>(2);
    for (const Row& described : kRows) {
        AddValueControl(form, described);
    }
}

void YSignalGeneratorEditorHarmonicsGenerator::AddAnalyzerPanel()
{
    auto& panel = Add<YPanel>("SampleAnalyzer");
    SetClientControl(&panel);
    Describe(panel, "Sample analyzer",
        "<name>Sample analyzer panel</name> takes harmonics from a sample. Only the path of the sample file "
        "is stored with the settings. Where the file is missing, the harmonics stay as they are until you "
        "change the settings.");
    AddValueControl(panel.AddLayout<YLayoutGrid>(2),
        {"SampleRatio", "Sample ratio", &Harmonics::sampleRatio, 0,
            "<name>Sample ratio</name> controls the ratio between the harmonics generator and the sample "
            "analyzer. With 0% only the generator is used, with 100% only the sample."});
    AddButton(
        panel, "File", "Load file", "<name>Load file button</name> lets you select a sample file to analyze.")
        .OnClick.AddHandler<&YSignalGeneratorEditorHarmonicsGenerator::OnLoadFile>(this);

    log = &panel.AddLayout<YLayoutBottom>().Add<YMultiLineEdit>("Log", YString(), YKeyboardButton::No);
    log->SetReadOnly(true);
    // With a ratio of 0 the log takes no share of extra height, which is left to the graphs.
    log->layoutRatio.y = 0;
    log->minClientSize.y = 36; // two lines

    // The mark moves the window's copy of the position. OnMarkChange hands the result to the
    // generator.
    mark.value = &samplePosition.shown;
    mark.colorSetting = {YStdColor::Red};
    mark.OnChange.AddHandler<&YSignalGeneratorEditorHarmonicsGenerator::OnMarkChange>(this);
    valueAxis.SetRange(-100, 100, 50);

    YLayout& graphs = panel.AddLayout<YLayoutHorizontal>();
    sampleEditor = &AddGraphEditor(graphs, "Sample", "Sample",
        "<name>Sample graph</name> shows the sample. Drag the vertical line to the position from which the "
        "harmonics are taken.");
    sampleEditor->AddGraph(mark);
    sampleEditor->AddGraph(sampleImage);
    periodEditor = &AddGraphEditor(graphs, "SamplePeriod", "Period",
        "<name>Period graph</name> shows one period of the analyzed signal.");
    periodEditor->AddGraph(periodImage);
}

// The row is read during the call and not kept, so a temporary will do, as the analyzer panel
// passes one.
void YSignalGeneratorEditorHarmonicsGenerator::AddValueControl(YLayout& form, const Row& row)
{
    auto value =
        std::make_unique<YValuePercents>((generator.harmonics.*row.setting).GetVariable(), row.lowest, 1.0);
    // The default is read from a freshly made harmonics part, so it follows the initial values of
    // that type and needs no column in the tables.
    value->SetDefault(Harmonics().*row.setting);
    YControl& control = CreateValueControl(form, kind, MakeLabel(row.label), row.name, std::move(value));
    control.SetHelp(TranslateText(row.help));
    if (kind == YEditorMode::Knobs) {
        control.layoutRatio.x = 0; // its text stays beside it
    }
    // OnChange is linked before OnValueChange, as listeners are promised that order.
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
    // Follow tells whether the shown position has changed, so an unmoved mark causes no repaint
    // here.
    if (samplePosition.Follow(generator.harmonics.samplePosition)) {
        sampleEditor->Repaint();
    }
    // The file is read before the analysis is shown, so that a sample found now is drawn in the
    // same refresh. Reading it posts no change, because it is not an edit: the harmonics stay as
    // they were.
    LoadRememberedFile();
    ShowAnalysis();
}

// The path may come from anybody's preset. Only regular files open: no pipe or device keeps us waiting.
void YSignalGeneratorEditorHarmonicsGenerator::LoadRememberedFile()
{
    YString path;
    {
        // The path is copied under the lock, and the slow reading of the file happens without it.
        // A generator that already has a sample yields an empty path, which ends the method below.
        const YLockGuard guard(generator.GetLock());
        path = generator.analysedSample ? YString() : generator.sampleFilePath;
    }
    if (path.IsEmpty() || path == unreadablePath) {
        return;
    }
    // The path is noted as unreadable before the attempt and cleared after a successful one. If
    // loading throws, the clearing is skipped and the note stays, so the next refresh returns
    // early for this path but still tries a different one.
    unreadablePath = path;
    RunGuarded("YSignalGeneratorEditorHarmonicsGenerator::LoadRememberedFile", [&] {
        const auto loaded = std::make_shared<YSampleBuffer>();
        LoadAudioFile(*loaded, path);
        unreadablePath = {};
        // The generator was unlocked while the file was read, and its path may have been replaced
        // meanwhile. The sample is kept only if it still belongs to the current path.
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
        // Everything needed is taken in one locked step, so the message, sample and period belong
        // together. The sample is shared, not copied, while the period is copied only when it
        // differs from the one on show.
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
        // The image gets the new buffer before `sample` lets go of the old one, so it never points
        // to freed memory. The plain pointer stays good because `sample` then holds the buffer,
        // even if the generator drops its own.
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
        // The other settings keep their values, so the new timbre is made with the same
        // harmonicity, slope and so on.
        generator.harmonics.seed = NextSignalGeneratorSeed();
    }
    PostChange();
}

void YSignalGeneratorEditorHarmonicsGenerator::OnLoadFile()
{
    // This stands outside the locked block on purpose: after the swap it holds the generator's
    // former sample, and it must outlive the guard.
    std::optional<YChosenAudioFile> chosen = ChooseAudioFile(*this, TranslateText("Analyze audio file"));
    if (!chosen) {
        return;
    }
    {
        const YLockGuard guard(generator.GetLock());
        // The path and the sample change under one lock, so a reader that takes it never meets the
        // new path with the old sample.
        generator.sampleFilePath = chosen->path;
        generator.analysedSample.swap(chosen->sample); // the old one is freed outside the lock
    }
    PostChange();
}

void YSignalGeneratorEditorHarmonicsGenerator::OnMarkChange()
{
    // Only now does the dragged position reach the generator. OnValueChange is not posted, as the
    // mark is not one of the value controls.
    generator.harmonics.samplePosition = samplePosition.TakeEdit();
    PostChange();
}
