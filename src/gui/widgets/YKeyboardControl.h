/*
 * Declares a keyboard whose keys are fixed at construction and whose clicks go to one edit. The
 * owner fills the layouts above and below the keys, as YEdit does in its window.
 */
#pragma once

#include "core/text/YCharFilter.h"
#include "gfx/YAlphaMask.h"
#include "gui/widgets/YCheckBox.h"

class YEdit;

// Keys on the screen, with which the mouse alone types into an edit. The filter decides which there are.
class YKeyboardControl : public YControl {
public:
    // The filter is read during construction only; multiLine adds Tab and Enter.
    YKeyboardControl(
        YControl* parent, const YString& name, const YCharFilter::Interface& filter, bool multiLine);

    static YKeyboardControl& CreateForEdit(YEdit& edit, YControl& parent);
    void SetTarget(YEdit& edit);

    // For what stands above and below the keys.
    YLayout& topLayout;
    YLayout& bottomLayout;

private:
    struct KeyRow {
        // One key for each character; the string also names the row.
        const char* characters;
        int32_t leftMargin = 0;
        int32_t rightMargin = 0;
    };

    YLayout& AddPane(const YString& name, int32_t shareOfWidth);
    void AddSpacer();
    void AddCapsModes(YLayout& pane);
    YLayout& AddRow(YLayout& pane, const YString& name, int32_t leftMargin, int32_t rightMargin);
    void AddKeyRows(YLayout& pane, std::initializer_list<KeyRow> rows, const YCharFilter::Interface& filter);
    YControl& AddCharacterKey(YLayout& row, const YString& name, char16_t character);
    void AddSpecialKey(YLayout& pane, const YString& name, YContentRef face, YKeyCode key);

    void OnCharacterKey(YOnClickParams& click);
    void OnSpecialKey(YOnClickParams& click);
    bool TypesCapital(const YEdit& edit) const;
    void Send(YSystemEvent event);

    YLayout& panes;
    // Empty until SetTarget, which accepts only a YEdit; the downcast in OnCharacterKey relies on
    // that.
    YControlWatch target;
    // The check boxes hold the addresses of both flags.
    bool autoCapitals = true;
    bool capsLock = false;
    YCheckBoxGroup capsModes;
    YAlphaMask backspaceIcon;
    YAlphaMask enterIcon;
};
