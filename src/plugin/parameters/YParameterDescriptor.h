#pragma once

#include "core/text/YString.h"
#include "core/threads/YSharedFlags.h"
#include "core/threads/YSharedValue.h"
#include "plugin/YPluginPresets.h"

class ParameterBaseCustom;

// One parameter of an effect or of what surrounds it: its names, its range, how it is shown, and its value,
// which lives here alone. Host, editor and modulators write the value while the audio thread reads it.
//
//     descriptor.InitFloat("Dry/wet", "DryWet", help, 0, 1, 0.5, {}, PercentsParameterText);
//     const double wet = descriptor.GetFloat();
class YParameterDescriptor {
public:
    enum class Kind : int32_t { None, Float, Integer, Enumeration, Switch, GroupSwitch, Action, Text };

    // How positions from 0 to 1 spread over the range: the higher the power, the finer the lower end.
    enum class Curve : int32_t { Linear, Square, FourthPower };

    enum Flag : uint32_t {
        HostParameter = 1 << 0,
        Hidden = 1 << 2, // not in the parameter panel
        CanInterpolate = 1 << 3,
        Interpolating = 1 << 4,
        UpdatesAll = 1 << 5, // a change makes the effect look at all its parameters anew
        Randomizable = 1 << 6,
        NewContainer0 = 1 << 7, // a group that starts a new column or page, for each layout of the panel
        GroupBackground = 1 << 8,
        LabelFont = 1 << 9,
        Enabled = 1 << 10, // its control can be used
        EndsGroup = 1 << 11,
        CollapsableGroup = 1 << 12,
        RandomizesToWhole = 1 << 14,
        NewContainer1 = 1 << 15,
        NewContainer2 = 1 << 16,
        OutputGain = 1 << 17, // takes the automatic correction of the gain
        InOrdinaryPanel = 1 << 18,
        InAdvancedPanel = 1 << 19,
        Moved = 1 << 20, // by something else than the user, as YMoveMarks has it
    };
    static constexpr uint32_t kNewContainer = NewContainer0 | NewContainer1 | NewContainer2;
    static constexpr uint32_t kStandardFlags =
        HostParameter | UpdatesAll | Randomizable | GroupBackground | Enabled | InOrdinaryPanel;

    // Without a text it answers the one of the descriptor's `value`; else it sets `value` from the text and
    // answers nothing.
    using Converter = YString (*)(YParameterDescriptor& descriptor, const YString& text);
    using Action = void (*)(YParameterDescriptor& descriptor, int32_t index);

    // Each makes the descriptor one of its kind; flags, curve and layout stay as they are.
    void InitFloat(const YString& displayName, const YString& key, const YString& help, double min,
        double max, double defaultValue, const YString& units = {}, Converter converter = nullptr);
    void InitInteger(const YString& displayName, const YString& key, const YString& help, int32_t min,
        int32_t max, int32_t defaultValue, const YString& units = {}, Converter converter = nullptr);
    void InitEnum(const YString& displayName, const YString& key, const YString& help,
        const char* const* names, int32_t count, int32_t defaultIndex, Converter converter = nullptr);
    void InitSwitch(const YString& displayName, const YString& key, const YString& help, bool defaultValue);
    void InitGroup(const YString& displayName, const YString& help, bool newContainer,
        const YString& key = {}, YSharedValue<bool>* enabled = nullptr);

    // What counts now: `target` while the host leads the parameter to a new value, else `value`.
    double GetFloat() const { return GetCurrent(asFloat); }
    int32_t GetInteger() const { return GetCurrent(asInteger); }
    void SetFloat(double value) { SetCurrent(asFloat, value); }
    void SetInteger(int32_t value) { SetCurrent(asInteger, value); }
    void SetInterpolating(bool on);

    // Where in the range a value lies, 0 to 1 along the curve, and back.
    double FloatToPosition(double value) const;
    double PositionToFloat(double position) const;

    YString GetEnumName(int32_t index) const; // empty outside the table
    YString GetValueText();

    // Kind, names, texts and value; everything else stays.
    void CopyValue(const YParameterDescriptor& from);
    void ClampValue();

    // 1 draws any value, less moves the present one by at most that part of the range. Switches change from
    // 0.5 on.
    void Randomize(double amount, bool force = false);

    YSharedFlags flags{kStandardFlags};
    Kind kind = Kind::None;
    YString displayName;
    YString key; // under which the value is stored
    YString help;
    YString nameItem; // GetParameterDisplayName
    YString nameGroup;
    void* userData = nullptr; // for the converter
    Converter converter = nullptr;
    Action action = nullptr; // of the button that an action is
    YString units; // a pattern for the value, such as "{+0.2} semitones"
    int32_t orderKey = 0; // parameters of later versions have higher ones, so that hosts find the older ones

    // The value of each kind.
    template <typename T> struct Number {
        // What is no number counts as the maximum.
        T Limit(T number) const { return number < min ? min : number <= max ? number : max; }

        T min{};
        T max{};
        T defaultValue{};
        YSharedValue<T> value;
        YSharedValue<T> target;
    };
    struct Float : Number<double> {
        YSharedValue<double> blockStartValue; // where the effect's ramp over the next block starts
        Curve curve = Curve::Linear;
    } asFloat;
    struct Integer : Number<int32_t> {
        bool switcher = false; // shown as one
    } asInteger;
    struct Enumeration {
        const char* const* names = nullptr;
        int32_t count = 0;
        int32_t defaultValue = 0;
        YSharedValue<int32_t> value;
        YSharedValue<bool> loadedByName = false;
        bool selector = false;
    } asEnum;
    struct Switch {
        bool defaultValue = false;
        YSharedValue<bool> value;
        bool headerCheckBox = false; // shown in the header of its group
        bool pushButton = false;
    } asSwitch;
    struct GroupSwitch {
        YSharedValue<bool>* enabled = nullptr; // none: the group is always on
        bool initialValue = false;
        int32_t iconIndex = 0;
        YPluginPresetsLink presets;
    } asGroup;
    YString textValue;

    // For each layout of the parameter panel: how many controls stand side by side from here on (0: as
    // before), and by how many places the control moves.
    int32_t columns[3] = {};
    int32_t shift[3] = {};

    ParameterBaseCustom* customParameter = nullptr;

private:
    void Init(Kind kind, const YString& displayName, const YString& key, const YString& help,
        const YString& units = {}, Converter converter = nullptr);
    template <typename T> T GetCurrent(const Number<T>& number) const
    {
        return flags.Has(Interpolating) ? number.target : number.value;
    }
    template <typename T> void SetCurrent(Number<T>& number, T value)
    {
        (flags.Has(Interpolating) ? number.target : number.value) = value;
    }
};

// " - " stands between two names.
YString JoinParameterName(const YString& first, const YString& second);
YString GetParameterDisplayName(const YParameterDescriptor& descriptor);
