#pragma once

#include "adapter/YParameterToEdit.h"
#include "core/threads/YEvent.h"
#include "core/threads/YSynchronizer.h"

#include <cmath>
#include <vector>

class YAudioEffectPluginToAudioPluginAdapter;
using YEffectAdapter = YAudioEffectPluginToAudioPluginAdapter;

enum class YLearn { KeepTargets, ClearTargets };

// The targets of a modulator or a multiparameter. There is always a first one, which stays the same object:
// host parameters are bound to its descriptors. The others can be automated through `ranges`.
//
// `lock` guards the list, for all containers of one kind in the whole process. Each operation takes it, and
// so does whoever looks at targets. Dealing with parameters may need the plug-in's `pluginMutex`, which comes
// first.
template <typename Target> class YParameterToEditContainer : public YEventTarget {
public:
    explicit YParameterToEditContainer(YLock& lock); // with one target, which is off

    virtual void CloseEditor() = 0; // the window with its settings

    // ---- The list

    YLock& GetLock() const { return lock; }
    const YList<Target>& GetTargets() const { return targets; }
    Target& GetFirstTarget() const { return first; }
    bool IsEmpty() const; // nobody has chosen a parameter yet

    Target& AppendTarget(std::unique_ptr<Target> target);
    Target& InsertTarget(int32_t position, std::unique_ptr<Target> target); // somewhere behind the first
    void RemoveTarget(int32_t index); // the only one is switched off instead
    void KeepFirstTarget(); // with its settings, but off and as if nobody had chosen its parameter

    // Finds the parameters again after the plug-in made its list anew; targets without one go.
    void ResolveTargets();

    // Storing appends an item for each target. Loading also takes the form of early versions, which had one
    // target, with its attributes on the item itself.
    void StoreTargets(const YStoreContext& context);

    // ---- What the user does with targets. An editor may still show an older list: an index that no target
    // has changes nothing, and a record may have left the list.

    void AddTarget(int32_t selected, int32_t parameterIndex); // behind the selected one
    bool DeleteTarget(int32_t index); // never the only one: false then
    void AssignTarget(int32_t index, int32_t parameterIndex); // the other settings stay
    void EnableTarget(Target& target, bool on); // the unused first one gets its name by that
    void RebuildShape(Target& target); // after an edit

    // Tells the host of an edit of `value`, `maxValue` or `range`, if it knows the target.
    void ReportTargetEdit(Target& target, YParameterDescriptor YParameterToEdit::*setting);

    // ---- Driving

    // Takes over what the host changed in `ranges` since the last time. Targets that come later take nothing
    // of it.
    void ApplyRangeValues();

    // The value for a target, by its own ranges or those of the first one.
    double MapTarget(const Target& target, double position) const;

    // ---- Learning: the parameters that the user or the host moves become targets when it ends, with the
    // ranges they went through. Until then nothing is driven.

    bool IsLearning() const { return learning; }
    void StartLearn(YLearn learn);
    void OnLearnParameterChange(int32_t parameterIndex, double value);
    void FinishLearn();
    void CancelLearn() { learning = false; } // when other settings took the place of these

    // ---- Texts

    // A position as the first target's parameter shows it; in percent when that text leads back here.
    YString FormatFirstTargetValue(double position) const;

    // The converter of the values of all targets, which have the container as their context.
    static YString FirstTargetValueTextCallback(YParameterDescriptor& descriptor, const YString& text);

    // What a host automates of targets 2 to 4.
    struct Range {
        bool IsNew() const { return std::abs(descriptor.GetFloat() - applied) >= 1e-50; }

        YParameterDescriptor descriptor;
        YSharedValue<double> applied = 0; // what ApplyRangeValues took over last
    };
    struct Ranges {
        Range value;
        Range maxValue;
        Range range;
    };
    static constexpr int32_t kRangesCount = 3;
    Ranges ranges[kRangesCount];

    YEffectAdapter* owner = nullptr; // set before anything but the constructor runs
    int32_t index = 0; // among the owner's four

protected:
    // What one target keeps in its item.
    virtual void StoreTarget(Target& target, const YStoreContext& context) = 0;

    // Before the user takes the parameter away from a target, with `pluginMutex` held and `lock` free.
    virtual void ReleaseTarget(const Target&) { }

    // Once the user has given a parameter to a target, with both held.
    virtual void TakeTarget(Target&) { }

    YLock& lock;

private:
    void StoreRangeValues(const YStoreContext& context);
    static void SaveNewRanges(Ranges& target, const YStoreContext& context);
    void BindTexts(Target& target);
    Target* FindTarget(int32_t index) const; // or null
    void RemoveAt(int32_t index);
    void RemoveOthers();
    bool DropTarget(int32_t index); // whether another one took its place in the list

    // What a parameter went through while learning.
    struct Move {
        bool IsRange() const { return highest - lowest > 1e-20; }

        int32_t parameterIndex;
        double lowest;
        double highest;
    };
    void TakeMove(const Move& move);
    bool StaysAfterLearning(const Target& target) const;

    YList<Target> targets;
    Target& first;
    YSharedValue<bool> learning = false;
    bool learnsAnew = false; // the targets from before don't count
    std::vector<Move> moves;
};
