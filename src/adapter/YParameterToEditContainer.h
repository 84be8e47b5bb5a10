#pragma once

#include "adapter/YParameterToEdit.h"
#include "core/YEvent.h"
#include "core/YSynchronizer.h"

class YAudioEffectPluginToAudioPluginAdapter;
using YEffectAdapter = YAudioEffectPluginToAudioPluginAdapter;

enum class YLearn { KeepTargets, ClearTargets };

// The targets of a modulator or a multiparameter. There is always a first one, which stays the same object:
// host parameters are bound to its descriptors. The others can be automated through the range descriptors.
//
// `lock` guards the list, for all containers of one kind in the whole process. Take the plug-in's
// `pluginMutex` first, since setting a parameter may need it.
template <typename Target> class YParameterToEditContainer : public YEventTarget {
public:
    explicit YParameterToEditContainer(YLock& lock);

    virtual void CloseEditor() = 0; // the window with its settings

    // ---- The list. All of these take the lock themselves, but whoever looks at targets must hold it.

    const YList<Target>& GetTargets() const { return targets; }
    Target& GetFirstTarget() const { return *targets[0]; }
    bool IsEmpty() const; // drives nothing: one target, which is off

    Target& AppendTarget(std::unique_ptr<Target> target);
    Target& InsertTarget(int32_t position, std::unique_ptr<Target> target); // beyond the ends: at the end
    void RemoveTarget(int32_t index); // the only one is switched off instead
    void KeepFirstTarget(); // switched off, with all its settings

    // Finds the parameters again after the plug-in made its list anew; targets without one go.
    void ResolveTargets();

    // Storing appends an item for each target. Loading also takes the form of early versions, which had one
    // target, with its attributes on the item itself.
    void StoreTargets(const YStoreContext& context);

    // ---- Driving

    // Takes over what the host changed in the range descriptors since the last time.
    void ApplyRangeValues();

    // The value for a target, from its own ranges or those of the first one.
    double MapTarget(int32_t index, double position) const;

    // ---- Learning: the parameters that the user moves become targets, with the ranges they went through.
    // Until it ends nothing is driven.

    bool IsLearning() const { return learning; }
    void StartLearn(YLearn learn);
    void OnLearnParameterChange(int32_t parameterIndex, double value);
    void FinishLearn();
    void CancelLearn() { learning = false; } // when other settings took the place of these

    // ---- Texts

    // A position as the first target's parameter shows it; in percent when that text leads back here.
    YString FormatFirstTargetValue(double position);

    // The converter of the descriptors for values of all targets, which have the container as their context.
    static YString FirstTargetValueTextCallback(YParameterDescriptor& descriptor, const YString& text);

    // ---- An open editor points into the targets, so that those which left the list live until it has shown
    // the new ones.

    void ReleaseReplacedTargets();

    // For targets 2 to 4
    struct Ranges {
        YParameterDescriptor value;
        YParameterDescriptor maxValue;
        YParameterDescriptor range;

        double appliedValue = 0.5; // what ApplyRangeValues took over last
        double appliedMaxValue = 0.5;
        double appliedRange = 1;
    };
    static constexpr int32_t kRangesCount = 3;
    Ranges ranges[kRangesCount];

    YEffectAdapter* owner = nullptr; // set before anything but the constructor runs
    int32_t index = 0; // among the owner's four

protected:
    // What one target keeps in its item.
    virtual void StoreTarget(Target& target, const YStoreContext& context) = 0;

    YLock& lock;

private:
    void BindTexts(Target& target);
    void Remove(int32_t index);
    void TargetsReplaced(std::unique_ptr<Target> target);
    bool HasLearnt(const Target& target) const;

    YList<Target> targets;
    YList<Target> replacedTargets;
    YSharedValue<bool> learning = false;
    int32_t formatDepth = 0; // a text may ask for this one again
    int32_t parseDepth = 0;
};
