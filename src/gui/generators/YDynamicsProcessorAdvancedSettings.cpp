/*
 * Builds a window that edits a follower's detector settings, attack and release shapes and
 * side-chain equalizer in place. Check boxes, mode switchers and the equalizer's caption button
 * work on values held in `copies`: OnSettingChange writes these to the settings under the lock,
 * and Actualise reads them back under it. The shapes bypass the copies, as their graphs edit the
 * envelopes directly with the same lock. Both ways call EnableParts, since the modes and the
 * equalizer switch decide what is enabled.
 */
#include "gui/generators/YDynamicsProcessorAdvancedSettings.h"

#include "core/text/Translation.h"
#include "dsp/filters/YSideChainFilter.h"
#include "dsp/followers/YAttackReleaseProcessor.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/generators/YEqualizerEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/window/YCaptionButton.h"
#include "values/YValueEnum.h"

using YDynamicsProcessorFollower::YAttackReleaseProcessor;

namespace {

constexpr int32_t kExplanationWidth = 480;
constexpr YSize kLeastShapeSize{200, 200};
constexpr YSize kLeastEqualizerSize{300, 300};

YString GetShapeHelp(const YString& label, const YString& stage)
{
    // The text is joined before it is translated, so attack and release each look up a text of
    // their own. The 16 in it is 400% taken as a factor of 4 and squared.
    return TranslateText("<name>" + label + "</name> controls the shape of the " + stage
        + " stage. It mainly controls the <b>ratio between pumping and distortion</b>, which cannot be "
          "avoided. The "
        + stage + " time depends on the mode, so expect differences in the actual " + stage
        + " time between the modes.<p><value>Slow</value> modes usually produce more pumping, but less "
          "distortion. <value>Fast</value> modes reduce pumping, but cause more distortion, which is "
          "different in each mode and may enhance the audio.<p>In the <value>2 custom modes</value> you draw "
          "the speed at which the envelope follows the level, from small differences between them at the "
          "left to big ones at the right. With 100% everywhere, <value>Custom</value> is the same as Fast "
          "for the attack, and as Slow for the release. The speed grows with the square: where the graph "
          "shows 400%, the envelope follows 16 times as fast, and where it shows 0%, it hardly moves.");
}

// Axis ranges are fractions, where 1 is 100%: a range from 0 to 4 gives labels from 0 to 400 in
// steps of 100. The division is one of integers, so a range must span at least 4 percent for a
// step above 0. The axis keeps a pointer, so the labels must outlive its use.
void LabelInQuarters(YGraphAxis& axis, YAxisRendererPercents& labels)
{
    const int32_t from = RoundPixel(100 * axis.range.from), to = RoundPixel(100 * axis.range.to);
    labels.SetRange(from, to, (to - from) / 4);
    axis.renderer = &labels;
}

} // namespace

YDynamicsProcessorAdvancedSettings::YDynamicsProcessorAdvancedSettings(YAttackReleaseProcessor& follower,
    YAttackReleaseSettings& settings, YSideChainFilter& sideChain, YSynchronizer* lock,
    const YString& caption, const YString& name)
    : YWindow(name, caption)
    , lock(lock)
{
    saveSubControlState = false;
    // No Cancel button, because edits reach the settings at once and no backup is kept.
    CreateOkCancelButtonRow(*this, YCancelButton::Without);

    auto& row = AddLayout<YLayoutHorizontal>();
    auto& column = row.Add<YPanel>("left", YBackground::None);
    column.layoutRatio.x = 0;
    AddLevelDetector(column, settings, sideChain);
    AddEnvelopeDetector(column, follower, settings);
    AddEqualizer(row, sideChain);
    // Must come last: it goes through the switchers, editors and the equalizer's panel and switch,
    // which are null until the three calls above have set them.
    Actualise();
}

// Members are destroyed before the base class, so the children go here, while the graphs, axis
// labels and copies that they point to still exist.
YDynamicsProcessorAdvancedSettings::~YDynamicsProcessorAdvancedSettings() { DeleteChildren(); }

void YDynamicsProcessorAdvancedSettings::Actualise()
{
    {
        const YLockGuard guard(lock);
        copies.Read();
    }
    EnableParts();
    for (YControl* part :
        {attack.switcher, release.switcher, attack.editor, release.editor, equalizerEditor}) {
        part->Actualise();
    }
    Repaint();
}

// ---- Building

void YDynamicsProcessorAdvancedSettings::AddLevelDetector(
    YControl& column, YAttackReleaseSettings& settings, YSideChainFilter& sideChain)
{
    const struct {
        const char* name;
        const char* title;
        const char* explanation;
        bool& setting;
    } rows[] = {
        {"TrueRMS", "True RMS",
            "Uses the true RMS instead of an approximation with a slightly different response.",
            settings.trueRMS},
        {"DynamicsPsychoAcousticPrefiltering", "Psycho-acoustic prefiltering",
            "Uses an approximation of the loudness that people hear as the input level.",
            sideChain.psychoAcousticPrefiltering},
        {"ThreePhaseFiltering", "Spectral smoothing",
            "Smooths the input further, which can reduce distortion, especially with low attack values.",
            sideChain.threePhaseFiltering},
    };
    auto& panel = column.AddLayout<YLayoutTop>().Add<YPanel>("RMS");
    panel.SetCaption("Signal level detector");
    panel.minClientSize.x = kExplanationWidth;
    for (const auto& row : rows) {
        auto& box = panel.AddLayout<YLayoutTop>().Add<YCheckBoxWithInfo>(
            row.name, row.title, row.explanation, copies.Add(row.setting, false));
        box.plastic = true;
        box.OnChange.AddHandler<&YDynamicsProcessorAdvancedSettings::OnSettingChange>(this);
    }
}

void YDynamicsProcessorAdvancedSettings::AddEnvelopeDetector(
    YControl& column, YAttackReleaseProcessor& follower, YAttackReleaseSettings& settings)
{
    const struct {
        Stage& stage;
        YString title, word;
        YAttackReleaseMode& mode;
        YEnvelope& shape;
    } rows[] = {
        {attack, "Attack", "attack", settings.attackMode, follower.attackShape},
        {release, "Release", "release", settings.releaseMode, follower.releaseShape},
    };
    auto& panel = column.Add<YPanel>("EnvelopeDetector");
    column.SetClientControl(&panel);
    panel.SetCaption("Envelope detector");

    auto& grid = panel.AddLayout<YLayoutGrid>(2);
    for (const auto& [stage, title, word, mode, shape] : rows) {
        {
            // Clamps the setting itself, which needs the lock, so that the copy made from it holds
            // a mode between Slowest and CustomLogarithmic.
            const YLockGuard guard(lock);
            mode = std::clamp(mode, YAttackReleaseMode::Slowest, YAttackReleaseMode::CustomLogarithmic);
        }
        stage.mode = copies.Add(mode, YAttackReleaseMode::Fast);
        stage.switcher = &panel.Add<YSwitcher>(
            title + "Mode", std::make_unique<YValueEnum<YAttackReleaseMode>>(stage.mode));
        stage.switcher->SetHelp(GetShapeHelp(title + " shape", word));
        stage.switcher->OnChange.AddHandler<&YDynamicsProcessorAdvancedSettings::OnSettingChange>(this);
        AddControlWithLabel(grid, MakeLabel(title + " shape"), *stage.switcher);
    }

    // A second pass over the same rows, so that both switchers stand in the grid first and the two
    // editors then share one row below.
    auto& editors = panel.AddLayout<YLayoutHorizontal>();
    for (const auto& [stage, title, word, mode, shape] : rows) {
        auto& editor = editors.Add<YGraphEditor>(title + "Shape");
        editor.minClientSize = kLeastShapeSize;
        editor.SetCaption(TranslateText("Custom " + word + " shape"));
        stage.graph.SetEnvelope(shape, lock);
        // An edited shape does not pass through OnSettingChange, so this is how the window's
        // listeners hear of it.
        stage.graph.OnChange.PassOnTo(OnChange);
        editor.AddGraph(stage.graph, YGraphEditor::Ranges::Take);
        // Only after AddGraph, which takes over the graph's ranges, as the labels are computed
        // from the range of the axis.
        LabelInQuarters(editor.xAxis, stage.distanceAxis);
        LabelInQuarters(editor.yAxis, stage.speedAxis);
        stage.editor = &editor;
    }
}

void YDynamicsProcessorAdvancedSettings::AddEqualizer(YLayout& row, YSideChainFilter& sideChain)
{
    equalizerPanel = &row.Add<YPanel>("SideChainEq");
    equalizerPanel->SetCaption(TranslateText("Side-chain equalizer"));
    equalizerEditor = &equalizerPanel->Add<YEqualizerEditor>(sideChain.equalizer);
    equalizerEditor->minClientSize = kLeastEqualizerSize;
    equalizerPanel->SetClientControl(equalizerEditor);

    // The caption button and EnableParts share this one copy: the click changes it, then
    // OnSettingChange writes it and updates the panel.
    equalizerEnabled = copies.Add(sideChain.equalizerEnabled, false);
    YCaptionButton& button = equalizerPanel->AddCaptionButton(std::make_unique<YCaptionButton>(
        "Enabled", YContentData::CreateWithStdIcon(YStdIcon::Enable), equalizerEnabled));
    button.help = TranslateText("<name><img icon=enable> button</name> enables the side-chain equalizer.");
    button.OnClick.AddHandler<&YDynamicsProcessorAdvancedSettings::OnSettingChange>(this);
}

// ---- Changes

void YDynamicsProcessorAdvancedSettings::EnableParts()
{
    const YWindowLock windowLock(*this);
    for (const Stage* stage : {&attack, &release}) {
        // The custom modes stand at the end of the enumeration, so this covers Custom and
        // CustomLogarithmic. In the other modes the drawn shape cannot be edited.
        stage->editor->SetEnabled(*stage->mode >= YAttackReleaseMode::Custom);
    }
    // Not the panel itself, whose button could then never switch it on again.
    if (std::exchange(equalizerPanel->contentEnabled, *equalizerEnabled) != *equalizerEnabled) {
        // Reached only when the switch has changed, since std::exchange gives the old value; other
        // settings cause no redraw of the panel.
        equalizerPanel->Invalidate();
    }
}

void YDynamicsProcessorAdvancedSettings::OnSettingChange()
{
    {
        // One handler serves all these controls, because it writes all copies whichever has
        // changed. Listeners are told after the write, so they find the new values, and outside
        // the lock, so they can take it themselves.
        const YLockGuard guard(lock);
        copies.Write();
    }
    EnableParts();
    NotifyChange();
}
