/*
 * Turns the parameters of a plugin into controls and passes changes both ways. SetPlugin clears
 * what was there, builds the new controls and, in ordinary mode, registers the panel with the
 * host, which stores a bare pointer to it under a tag. Changes from the host arrive in static
 * callbacks that find the panel through this tag and post an event, so the controls are touched
 * later, on the GUI side. Edits go through ReportEdit, which tells the plugin, the listeners and
 * the twin panel, ordinary or advanced. Clear undoes all this and has to run while the plugin
 * still exists.
 */
#include "editor/panels/YPluginParameters.h"

#include "gui/layout/YLayoutSwitch.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YScroller.h"
#include "gui/window/YCaptionButton.h"
#include "plugin/YPluginHost.h"
#include "plugin/YWindowSystemLink.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "presets/YPresetManager.h"

namespace {

using Kind = YParameterDescriptor::Kind;

constexpr int32_t kPanelTag = MakeTag("EdPt");

// The caller holds the event lock for as long as it uses the panel.
YPluginParameters* FindPanel(const YPluginHost& host)
{
    const AttachmentSlot* const slot = host.attachments.Find(kPanelTag);
    return slot ? reinterpret_cast<YPluginParameters*>(slot->GetNumber()) : nullptr;
}

template <typename Argument> void Send(YPluginHost& host, uint64_t opcode, Argument argument)
{
    YPluginCallArgs arguments(argument);
    host.SendOpcode(opcode, arguments);
}

} // namespace

YPluginParameters::YPluginParameters(
    YControl* parent, const YString& name, YBackground background, Scrolling scrolling)
    : YPanel(parent, name, background)
{
    auto& pages = AddLayout<YLayoutSwitch>();
    if (scrolling == Scrolling::With) {
        scroller = &pages.Add<YScroller>("container", YScrollBars{.vertical = true});
        scroller->useParentHelp = true;
    }
    fillContainer = &pages.Add<YContainer>("fillcontainer");
    parameterChanged.AddHandler<&YPluginParameters::OnPluginParameterChanged>(this);
    parametersChanged.AddHandler<&YPluginParameters::RefreshAll>(this);
}

// Without this the host's callbacks could still find the deleted panel.
YPluginParameters::~YPluginParameters() { Clear(); }

void YPluginParameters::SetPlugin(YPluginHost* shown, Mode newMode)
{
    const YWindowLock lock(*this);
    // Setting the same plugin again does nothing, even with another mode; to rebuild its controls,
    // set null first.
    if (shown == plugin) {
        return;
    }
    const bool hadFocus = Clear();
    {
        const YSuspendedUpdates suspended(*this);
        plugin = shown;
        mode = newMode;
        if (plugin) {
            BuildControls();
        }
        if (plugin && mode == Mode::Ordinary) {
            {
                // The slot and the callbacks change under one lock, since the callbacks read the
                // slot under it.
                const YEventLockGuard guard;
                plugin->attachments.Attach(kPanelTag, AttachmentSlot(reinterpret_cast<int64_t>(this)));
                plugin->SetCallback(YHostOpcode::ParametersChanged, PanelParametersChangedCallback);
                plugin->SetCallback(YHostOpcode::ParameterChanged, PanelParameterChangedCallback);
            }
            // Sent when the panel's own controls stand, as the effect's contents go into the
            // areas, and after the event lock is released.
            Send(*plugin, YPluginOpcode::CreateEditorContents, &areas);
        }
        // Without a scroller, GetHolder returns fillContainer, so the branch below that uses the
        // scroller unchecked is reached only when there is one.
        const bool fills = &GetHolder() == fillContainer;
        fillContainer->SetVisible(fills);
        if (scroller) {
            scroller->SetVisible(!fills);
        }
        if (fills) {
            fillContainer->UpdateMinimalSize();
        } else {
            scroller->Actualise();
        }
    }
    Invalidate();
    // The focused control was deleted in Clear, so the focus moves on to a tab stop in the present
    // holder.
    if (hadFocus) {
        GetHolder().FindNextTabStop().SetFocus();
    }
}

bool YPluginParameters::Clear()
{
    const YWindowLock lock(*this);
    advancedPanel.reset();
    // Emptied before the controls are deleted, as the entries point at them and the loops
    // elsewhere run over this list.
    entries.clear();
    if (!plugin) {
        return false;
    }
    if (mode == Mode::Ordinary) {
        // The effect removes its contents while the areas still exist.
        Send(*plugin, YPluginOpcode::DestroyEditorContents, &areas);
        const YEventLockGuard guard;
        // Another panel may have registered with this host since; its slot and callbacks are then
        // left alone.
        if (FindPanel(*plugin) == this) {
            plugin->SetCallback(YHostOpcode::ParametersChanged, nullptr);
            plugin->SetCallback(YHostOpcode::ParameterChanged, nullptr);
            plugin->attachments.Detach(kPanelTag);
        }
        parameterChanged.CancelQueued(); // its indexes would mean the next effect's parameters
    }
    OnPluginParameterChange.CancelQueued();
    // Has to be asked while the plugin is still set: with null, GetHolder returns fillContainer,
    // and controls in the scroller would stay.
    YControl& holder = GetHolder();
    plugin = nullptr;
    areas = {};
    return holder.DeleteChildren();
}

void YPluginParameters::RefreshParameter(int32_t index)
{
    ShowValue(index);
    if (advancedPanel) {
        advancedPanel->ShowValue(index);
    }
}

void YPluginParameters::RefreshAll()
{
    const YWindowLock lock(*this);
    for (int32_t index = 0; index < GetEntryCount(); ++index) {
        const bool usable = GetDescriptor(index).flags.Has(YParameterDescriptor::Enabled);
        if (const Entry& entry = entries[index]; entry.control) {
            entry.control->SetEnabled(usable);
        } else if (entry.captionButton) {
            entry.captionButton->enabled = usable;
        }
        ShowValue(index);
    }
    if (&GetHolder() != fillContainer) {
        scroller->Actualise();
    }
    if (advancedPanel) {
        advancedPanel->RefreshAll();
    }
}

void YPluginParameters::CloseWindows()
{
    for (int32_t index = 0; index < GetEntryCount(); ++index) {
        // Preset windows are deleted, while the advanced one below is only hidden and keeps its
        // controls.
        if (auto* const presets = dynamic_cast<YPresetManager*>(GetDescriptor(index).asGroup.presets.Get())) {
            presets->presetWindow.reset();
        }
    }
    if (advancedPanel) {
        advancedPanel->HideWindow();
    }
}

void YPluginParameters::UpdateWindowRect()
{
    YPanel::UpdateWindowRect();
    for (int32_t index = 0; index < GetEntryCount(); ++index) {
        FollowGroupSwitch(index);
    }
}

void YPluginParameters::PanelParametersChangedCallback(YPluginHost& host, int32_t, YPluginCallArgs&)
{
    // Held until the event is posted, so that Clear on another thread cannot take the panel away
    // in between.
    const YEventLockGuard guard;
    if (YPluginParameters* const panel = FindPanel(host)) {
        PostToGUI(panel->parametersChanged, {});
    }
}

void YPluginParameters::PanelParameterChangedCallback(YPluginHost& host, int32_t index, YPluginCallArgs&)
{
    const YEventLockGuard guard;
    if (YPluginParameters* const panel = FindPanel(host)) {
        PostToGUI(panel->parameterChanged, {.item = index});
    }
}

YControl& YPluginParameters::GetHolder() const
{
    const bool scrolls =
        scroller && plugin && !plugin->GetInfo()->flags.Has(YPluginInfo::PanelWithoutScrolling);
    return scrolls ? scroller->container : *fillContainer;
}

// Needs a plugin. The loops over entries meet this by themselves, because the list is empty
// whenever plugin is null.
YParameterDescriptor& YPluginParameters::GetDescriptor(int32_t index) const
{
    return plugin->GetInfo()->descriptors[index];
}

void YPluginParameters::ShowValue(int32_t index)
{
    // The index can come from the host or from the other panel, so one without an entry is
    // ignored.
    if (index < 0 || index >= GetEntryCount()) {
        return;
    }
    const YWindowLock lock(*this);
    const Entry& entry = entries[index];
    if (entry.captionButton) {
        FollowGroupSwitch(index);
        entry.captionOwner->Invalidate();
    } else if (auto* const edit = dynamic_cast<YEdit*>(entry.control)) {
        edit->SetText(GetDescriptor(index).textValue);
    } else if (entry.control) {
        entry.control->Actualise();
        entry.control->Repaint();
    }
}

void YPluginParameters::FollowGroupSwitch(int32_t index)
{
    if (const Entry& entry = entries[index]; entry.control && entry.captionButton) {
        // The contents of a group can be used only while its caption switch is on.
        entry.control->contentEnabled = entry.captionButton->state.Get();
    }
}

void YPluginParameters::ReportEdit(int32_t index)
{
    Send(*plugin, YPluginOpcode::ParameterChanged, index);
    const Entry& entry = entries[index];
    PostToGUI(OnPluginParameterChange, {this, entry.control ? entry.control : entry.captionOwner, index});
    // ShowValue is used, not RefreshParameter, which on the ordinary panel would pass the value
    // back to the advanced one.
    if (YPluginParameters* const other = ordinaryPanel ? ordinaryPanel : advancedPanel.get()) {
        other->ShowValue(index);
    }
    // The advanced window is a plain panel: its edits reach the host through the one that made it.
    (ordinaryPanel ? ordinaryPanel : this)->OnParameterEdited(index);
}

void YPluginParameters::OnControlChange(YOnNotifyParams& change)
{
    for (int32_t index = 0; index < GetEntryCount(); ++index) {
        if (entries[index].control == change.sender) {
            if (YParameterDescriptor& descriptor = GetDescriptor(index); descriptor.kind == Kind::Text) {
                auto* const effect = reinterpret_cast<YPlugin*>(plugin->SendOpcode(YPluginOpcode::GetPlugin));
                // The lock covers the text alone and is released before ReportEdit calls the
                // plugin.
                const YLockGuard guard(*effect->lock);
                descriptor.textValue = static_cast<YEdit*>(entries[index].control)->GetText();
            }
            ReportEdit(index);
            return;
        }
    }
}

void YPluginParameters::OnCaptionButtonClick(YOnItemParams<YCaptionButton*>& click)
{
    for (int32_t index = 0; index < GetEntryCount(); ++index) {
        if (entries[index].captionButton == click.item) {
            FollowGroupSwitch(index);
            entries[index].captionOwner->Repaint();
            ReportEdit(index);
            return;
        }
    }
}

void YPluginParameters::OnActionButtonClick(YOnClickParams& click)
{
    for (int32_t index = 0; index < GetEntryCount(); ++index) {
        if (YParameterDescriptor& descriptor = GetDescriptor(index);
            entries[index].control == click.sender && descriptor.action) {
            descriptor.action(descriptor, index);
            return;
        }
    }
}

void YPluginParameters::OnAdvancedButtonClick() { advancedPanel->ShowWindow(); }

void YPluginParameters::OnPluginParameterChanged(YOnItemParams<int32_t>& change)
{
    // A negative index means all parameters: they are shown anew, but OnParameterEdited is not
    // called.
    if (change.item < 0) {
        RefreshAll();
    } else {
        RefreshParameter(change.item);
        OnParameterEdited(change.item);
    }
}
