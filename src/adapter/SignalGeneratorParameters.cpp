/*
 * Makes the settings of a signal generator available as host parameters, one object for each part
 * of the generator. The constructor looks up every setting of its part once and keeps a pointer to
 * the field and its scale, so that reading and writing need no further search. SetValue writes the
 * field and asks the generator for an update, while RandomizeObject changes a whole part and has
 * the generator compute at once. The rest of the program makes and finds these objects through the
 * two functions at the end.
 */
#include "adapter/SpecialParameters.h"

#include "core/RandomDraws.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "dsp/generator/YSignalGenerator.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "values/ValueText.h"

#include <cmath>
#include <variant>

namespace {

using Part = YSignalGeneratorPart;

// Saved automation lies along these many shapes, so later ones are for the editor alone.
constexpr double kLastAutomatedShape = 15;
constexpr int32_t kAutomatedStepTypes = 37;
// Host positions must not lead to shapes that the generator lacks, so both limits have to stay
// within what it offers.
static_assert(kLastAutomatedShape <= kLastSignalShape && kAutomatedStepTypes <= kStepShapes);

int32_t GetStepType(double value)
{
    // Negative numbers and NaN fail the comparison and give 0. The upper limit, 36, is applied
    // before the cast, so a huge value can't overflow; 3.5 is rounded to 4.
    return value > 0 ? static_cast<int32_t>(RoundHalfUp(std::min(value, kAutomatedStepTypes - 1.0))) : 0;
}

YString FormatStepType(double value) { return GetStepShapeName(GetStepType(value)); }

double ReadStepType(const YString& text)
{
    // Only the types that automation can reach are compared, without regard to case. Other text is
    // read as a number whose fraction is dropped.
    for (int32_t type = 0; type < kAutomatedStepTypes; ++type) {
        if (CompareNoCase(text, GetStepShapeName(type)) == 0) {
            return type;
        }
    }
    return std::trunc(ReadNumber(text));
}

const YUnit kShapeUnit = {FormatSignalGeneratorShape, ReadSignalGeneratorShape};
const YUnit kStepTypeUnit = {FormatStepType, ReadStepType};

class ParameterSignalGenerator final : public ParameterSpecialBase {
public:
    ParameterSignalGenerator(const YString& name, YPlugin* effect, YSignalGenerator& generator, Part part)
        : ParameterSpecialBase(name, effect, CountSettings(part))
        , generator(generator)
        , part(part)
    {
        // Needs generator and part, which are declared and thus set before settings. The pointers
        // that it collects lead into the generator, so the generator has to outlive this object.
        for (int32_t i = 0; i < count; ++i) {
            settings.push_back(FindSetting(i));
        }
    }

    YString GetParameterName(int32_t index) const override;
    YString GetParameterFullName(int32_t index) const override
    {
        return JoinParameterName(ParameterSpecialBase::GetParameterFullName(index), GetPartName());
    }
    // The same as that of the base, but a single call here: each part of a block reads all parameters.
    double GetParameter(int32_t index) const override { return GetScale(index).ToPosition(GetValue(index)); }
    // Compares the address, so an equal generator elsewhere isn't a match.
    bool IsOf(const YSignalGenerator& object, Part run) const { return &object == &generator && run == part; }

protected:
    const Scale& GetScale(int32_t index) const override { return *settings[index].scale; }
    double GetValue(int32_t index) const override
    {
        // The lambda returns double for all three field types, as std::visit needs one common
        // result type.
        return std::visit([](auto* field) -> double { return *field; }, settings[index].field);
    }
    void SetValue(int32_t index, double value) override;
    bool RandomizeObject(double amount) override;

private:
    struct Setting {
        // The fields differ in their number type, and the variant remembers which one to convert
        // from and to.
        std::variant<YSharedValue<double>*, YSharedValue<float>*, YSharedValue<int8_t>*> field;
        const Scale* scale;
    };
    struct HarmonicsSetting {
        const char* name;
        YSharedValue<double> YSignalGenerator::HarmonicsPart::*field;
        const Scale& scale;
    };

    static const Scale kShape;
    static const Scale kStepTypes;
    static constexpr int32_t kHarmonicsSettingCount = 10;
    static const HarmonicsSetting kHarmonicsSettings[kHarmonicsSettingCount];

    static int32_t CountSettings(Part part);
    const char* GetPartName() const;
    Setting FindSetting(int32_t index) const;
    void RandomizeLayers(double amount);

    YSignalGenerator& generator;
    const Part part;
    std::vector<Setting> settings;
};

// Ends at the last automated shape, not at kLastSignalShape, so that saved positions keep their
// meaning when shapes are added.
const ParameterSignalGenerator::Scale ParameterSignalGenerator::kShape = {0, kLastAutomatedShape, kShapeUnit};
// The scale ends at 37, one above the last type; GetStepType brings that end back to 36.
const ParameterSignalGenerator::Scale ParameterSignalGenerator::kStepTypes = {
    0, kAutomatedStepTypes, kStepTypeUnit};

// What invents harmonics. The harmonics themselves follow, levels and phases by turns.
const ParameterSignalGenerator::HarmonicsSetting ParameterSignalGenerator::kHarmonicsSettings[] = {
    {"Generator - Harmonicity", &YSignalGenerator::HarmonicsPart::harmonicity, kBipolar},
    {"Generator - Slope", &YSignalGenerator::HarmonicsPart::slope, kBipolar},
    {"Generator - Fullness", &YSignalGenerator::HarmonicsPart::fullness, kUnipolar},
    {"Generator - Fundamental minimum", &YSignalGenerator::HarmonicsPart::fundamentalMinimum, kUnipolar},
    {"Generator - Sample ratio", &YSignalGenerator::HarmonicsPart::sampleRatio, kUnipolar},
    {"Post-processor - Sharpen", &YSignalGenerator::HarmonicsPart::sharpen, kBipolar},
    {"Post-processor - Noise", &YSignalGenerator::HarmonicsPart::noise, kUnipolar},
    {"Post-processor - Clean", &YSignalGenerator::HarmonicsPart::clean, kUnipolar},
    {"Post-processor - Compress", &YSignalGenerator::HarmonicsPart::compress, kUnipolar},
    {"Post-processor - Harmonize", &YSignalGenerator::HarmonicsPart::harmonize, kUnipolar},
};

int32_t ParameterSignalGenerator::CountSettings(Part part)
{
    switch (part) {
    case Part::Layers:
    case Part::Transformations: return 4;
    case Part::StepValues:
    case Part::StepTypes: return YSignalGenerator::kMostSteps;
    // Seven harmonics with a level and a phase each.
    case Part::ShapeHarmonics: return 14;
    // The ten settings that invent harmonics, then 64 levels and 64 phases, 138 in all.
    // FindSetting and GetParameterName rely on this order.
    case Part::Harmonics: return kHarmonicsSettingCount + 2 * 64;
    }
    return 0;
}

const char* ParameterSignalGenerator::GetPartName() const
{
    switch (part) {
    case Part::StepValues:
    case Part::StepTypes: return "Step sequencer";
    case Part::Transformations: return "Transformations";
    case Part::ShapeHarmonics: return "Shape harmonics";
    // Layers and Harmonics get no part name; the names of the harmonics settings already begin
    // with a group of their own.
    default: return nullptr;
    }
}

YString ParameterSignalGenerator::GetParameterName(int32_t index) const
{
    static const char* const kLayers[] = {"Shape", "Custom morph", "Step sequencer", "Smoothness"};
    static const char* const kTransformations[] = {"Phase", "Skew", "Full skew", "Halve"};

    const auto alternate = [](const char* level, const char* phase, int32_t place) {
        // Levels stand at even places and phases at odd ones, both counted from 1: place 5 is
        // phase 5 / 2 + 1 = 3.
        return (place % 2 == 0 ? level : phase) + IntegerToString(place / 2 + 1);
    };
    switch (part) {
    case Part::Layers: return kLayers[index];
    case Part::StepValues: return "Value " + IntegerToString(index + 1);
    case Part::StepTypes: return "Shape " + IntegerToString(index + 1);
    case Part::Transformations: return kTransformations[index];
    case Part::ShapeHarmonics: return alternate("Level ", "Phase ", index);
    case Part::Harmonics: break;
    }
    // The harmonics are counted from the end of the table. Index 10 is level 1, and index 13 is
    // place 3 and so phase 2.
    return index < kHarmonicsSettingCount
        ? kHarmonicsSettings[index].name
        : alternate("Harmonics - Level ", "Harmonics - Phase ", index - kHarmonicsSettingCount);
}

ParameterSignalGenerator::Setting ParameterSignalGenerator::FindSetting(int32_t index) const
{
    YSignalGenerator::OperationsPart& operations = generator.operations;
    // Taken from the whole index, also for the harmonics behind the table. This agrees with the
    // names only because kHarmonicsSettingCount is even; with an odd count levels and phases would
    // change places.
    const bool isLevel = index % 2 == 0;
    switch (part) {
    case Part::Layers:
        switch (index) {
        case 0: return {&generator.shapePosition, &kShape};
        case 1: return {&generator.envelopeDepth, &kUnipolar};
        case 2: return {&generator.steps.depth, &kUnipolar};
        default: return {&generator.smoothness, &kUnipolar};
        }
    case Part::StepValues: return {&generator.steps.values[index], &kBipolar};
    case Part::StepTypes: return {&generator.steps.types[index], &kStepTypes};
    case Part::Transformations: {
        YSharedValue<double>* const fields[] = {
            &operations.phase, &operations.skew, &operations.fullSkew, &operations.halve};
        // The order of the fields has to match kTransformations in GetParameterName, or a name
        // would move another field.
        return {fields[index], &kBipolar};
    }
    case Part::ShapeHarmonics:
        return isLevel ? Setting{&operations.harmonicAmounts[index / 2], &kBipolar}
                       : Setting{&operations.harmonicPhases[index / 2], &kUnipolar};
    case Part::Harmonics: break;
    }
    if (index < kHarmonicsSettingCount) {
        const HarmonicsSetting& setting = kHarmonicsSettings[index];
        return {&(generator.harmonics.*setting.field), &setting.scale};
    }
    const int32_t harmonic = (index - kHarmonicsSettingCount) / 2;
    // Index 13 gives harmonic (13 - 10) / 2 = 1 and is odd, so it leads to the second phase.
    return {(isLevel ? generator.harmonics.magnitudes : generator.harmonics.phases) + harmonic, &kUnipolar};
}

template <typename T> static void Write(YSharedValue<T>& field, double value)
{
    field = static_cast<T>(value);
}

void ParameterSignalGenerator::SetValue(int32_t index, double value)
{
    if (part == Part::StepTypes) {
        // The field is an int8_t, so the value is first made a whole type from 0 to 36; the plain
        // cast in Write would cut 2.7 down to 2.
        value = GetStepType(value);
    }
    std::visit([&](auto* field) { Write(*field, value); }, settings[index].field);
    // The first ten settings steer how harmonics are invented, so the generator has to analyse
    // again. A level or phase set directly needs only an update.
    if (part == Part::Harmonics && index < kHarmonicsSettingCount) {
        generator.RequestAnalysis();
    } else {
        generator.RequestUpdate();
    }
}

bool ParameterSignalGenerator::RandomizeObject(double amount)
{
    if (part == Part::Layers) {
        RandomizeLayers(amount);
    } else if (part == Part::Harmonics) {
        // Comes before the analysis, which then works with the new settings; Compute follows as
        // the last step for both parts.
        generator.RandomizeHarmonicsGenerator(amount);
        generator.AnalyseCustomSample();
    } else {
        // Tells the caller that nothing was drawn here, and leaves before Compute since nothing
        // has changed.
        return false;
    }
    generator.Compute();
    return true;
}

void ParameterSignalGenerator::RandomizeLayers(double amount)
{
    // From 1 on, morph and step depth are drawn afresh; below that they move from where they are.
    // Smoothness isn't touched in either case.
    const bool isFull = amount >= 1;

    // Works along all shapes up to kLastSignalShape, so it may choose one beyond the automated
    // range. The move is made between 0 and 1 and limited there before it is scaled back.
    const double shape = std::clamp(generator.shapePosition / kLastSignalShape + DrawMove(amount), 0.0, 1.0);
    generator.shapePosition = shape * kLastSignalShape;

    DrawPosition(); // the number of draws is part of what a seed gives
    const double morph = isFull ? DrawPosition() : generator.envelopeDepth + DrawMove(amount);
    generator.envelopeDepth = std::clamp(morph, 0.0, 1.0);

    // The high power keeps the step sequencer faint in most full draws: 0.5 becomes about 0.000001
    // and 0.9 about 0.12. A partial draw moves the depth by only a quarter of what the morph would
    // get.
    const double depth =
        isFull ? std::pow(DrawPosition(), 20) : generator.steps.depth + DrawMove(amount) * 0.25;
    generator.steps.depth = std::clamp(depth, 0.0, 1.0);
}

} // namespace

std::unique_ptr<ParameterSpecialBase> MakeSignalGeneratorParameters(
    const YString& name, YPlugin* effect, YSignalGenerator& generator, YSignalGeneratorPart part)
{
    return std::make_unique<ParameterSignalGenerator>(name, effect, generator, part);
}

ParameterSpecialBase* FindSpecialParameters(
    YAudioPlugin& plugin, const YSignalGenerator& generator, YSignalGeneratorPart part)
{
    // Other kinds of adapters fail the cast and are passed over. The result is null if the plug-in
    // has no parameters for this generator and part, so callers have to check it.
    for (YAudioPlugin::AutomationAdapter* const adapter : plugin.GetAutomationAdapters()) {
        if (auto* const found = dynamic_cast<ParameterSignalGenerator*>(adapter);
            found && found->IsOf(generator, part)) {
            return found;
        }
    }
    return nullptr;
}
