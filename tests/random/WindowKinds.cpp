#include "tests/random/WindowKinds.h"

#include "core/text/YCharBuffer.h"
#include "gui/window/YWindow.h"

#include <cxxabi.h>
#include <ostream>

namespace {

constexpr const char* kAllKinds[] = {"Envelope", "QuestionWindow", "SingleRequestWindow", "YBandMenu",
    "YBandWindow", "YColorEditor", "YControllerEditor", "YDynamicsProcessorAdvancedSettings",
    "YEditTextDialog", "YEditor", "YEnvelopeEditor", "YEnvelopeGraphMenu", "YExchangeWindow", "YFileDialog",
    "YHelpWindow", "YKeyboardControl", "YLFOEditor", "YLevelingWindow", "YMeasuringWindow", "YMenu",
    "YMessageDialogWindow", "YModulatorMenu", "YMorphWindow", "YMultiParameterEditor", "YNoteWindow",
    "YPresetGainsWindow", "YPresetWindow", "YSettingsWindow", "YSignalGeneratorEditorAdvanced",
    "YSignalGeneratorEditorHarmonicsGenerator", "YStepSequencerEditor", "YStringListBoxWithTreeWindow",
    "YSurroundSettingsWindow", "YTexturedStyleConfiguration", "YWindowMenu"};

std::string GetKind(const YControl& window)
{
    if (typeid(window) == typeid(YControl) || typeid(window) == typeid(YWindow)) {
        return (window.hasOwnName ? window.name : window.caption).ToUTF8().GetChars();
    }
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(typeid(window).name(), nullptr, nullptr, nullptr), std::free);
    const std::string name = readable.get();
    const std::string plain = name.substr(0, name.find('<'));
    return plain.substr(plain.rfind(':') + 1);
}

} // namespace

void WindowKinds::Note(const std::vector<YControl*>& shownWindows)
{
    if (!shownWindows.empty()) {
        ++counts[GetKind(*shownWindows.front())];
    }
}

bool WindowKinds::Report(std::ostream& out) const
{
    for (const auto& [kind, count] : counts) {
        out << "Reached " << kind << ": " << count << '\n';
    }
    bool isComplete = true;
    for (const char* kind : kAllKinds) {
        if (!counts.contains(kind)) {
            out << "Not reached: " << kind << '\n';
            isComplete = false;
        }
    }
    return isComplete;
}
