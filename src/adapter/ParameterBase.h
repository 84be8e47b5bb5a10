#pragma once

#include "core/containers/AttachmentSlot.h"
#include "plugin/parameters/AutomationAdapter.h"

class YParameterDescriptor;
class YPlugin;

// The controls that an editor shows for the parameters of one effect.
class YParameterPanelLink {
public:
    virtual void RefreshParameter(int32_t descriptorIndex) = 0; // on the GUI thread

protected:
    ~YParameterPanelLink() = default;
};

// The host parameter that one descriptor makes.
class ParameterMainBase : public YAudioPlugin::AutomationAdapter {
public:
    explicit ParameterMainBase(YParameterDescriptor& descriptor);

    // Outside 0 to 1 the nearest end counts; what is no number changes nothing.
    void SetParameter(int32_t index, double value, YParameterChange change) override;
    double GetParameter(int32_t index) const override;

    YString GetParameterName(int32_t) const override { return name; }
    YString GetParameterFullName(int32_t index) const override;
    YString GetParameterValueName(int32_t index) const override;
    YString GetParameterValueNameFrom01(int32_t index, double value) const override;
    double ParseParameterValueName(int32_t index, const YString& text) const override;

    bool CanInterpolate(int32_t index) const override;
    void SetInterpolation(int32_t index, bool on) override;
    YParameterType GetParameterType(int32_t index) const override;
    bool IsRandomizable(int32_t index) const override;

    YString groupName; // of the group switch before it

protected:
    virtual void OnValueSet(YParameterChange change) = 0;

    YParameterDescriptor& descriptor;

private:
    YString name;
    YString compositeName;
};

// The parameter of an effect.
class ParameterBase : public ParameterMainBase {
public:
    // The panel is null while no editor is open.
    ParameterBase(YParameterDescriptor& descriptor, int32_t descriptorIndex, YPlugin& effect,
        const YSharedValue<YParameterPanelLink*>& panel)
        : ParameterMainBase(descriptor)
        , descriptorIndex(descriptorIndex)
        , effect(effect)
        , panel(panel)
    {
    }

    bool IsOf(const YPlugin& otherEffect, int32_t otherIndex) const
    {
        return &otherEffect == &effect && otherIndex == descriptorIndex;
    }

    void UpdateGUI() override;
    void Randomize(double amount) override;

private:
    void OnValueSet(YParameterChange change) override;

    int32_t descriptorIndex; // among all of the effect, those that make no host parameter too
    YPlugin& effect;
    const YSharedValue<YParameterPanelLink*>& panel;
};

// The parameter of something that the plug-in has beside its effects.
class ParameterBaseCustom : public ParameterMainBase {
public:
    using ParameterMainBase::ParameterMainBase;

    void UpdateGUI() override { onUpdate.Fire({this}); }

    YEvent<YOnNotifyParams> onUpdate; // on the GUI thread, some time after a change
    YCallback<YOnNotifyParams> onChange; // at once, after silent changes too
    AttachmentSlot userObject; // for the handlers

private:
    void OnValueSet(YParameterChange change) override;
};
