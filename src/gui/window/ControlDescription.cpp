/*
 * Applies the attributes of an XML element to a control, in groups that run from identity to
 * window behaviour, and then builds its children. Values whose change has consequences go through
 * the control's setters, the others straight into its fields. The children come last, so they are
 * built under a parent whose own attributes have been read.
 */
#include "gui/layout/YXmlLoader.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YControl.h"

// The attributes that every control understands. Their order matters: the setters act on what stands by then.

namespace {

void ReadIdentity(YControl& control, const YXMLItem& item)
{
    // An empty id still replaces the name, but does not count as a name of the control's own.
    if (const YString* id = item.FindAttribute("id")) {
        control.name = *id;
        control.hasOwnName = !id->IsEmpty();
    }
    if (const auto visible = FindIntAttribute(item, "visible")) {
        control.SetVisible(*visible != 0);
    }
    if (const YString* type = item.FindAttribute("controltype")) {
        control.SetControlType(ParseControlType(*type));
    }
    if (const auto enabled = FindIntAttribute(item, "enabled")) {
        control.SetEnabled(*enabled != 0);
    }
    ReadAttribute(item, "tabstop", control.tabStop);
    if (const YString* font = item.FindAttribute("font")) {
        control.SetFont(ParseStdFont(*font));
    }
}

void ReadGeometry(YControl& control, const YXMLItem& item)
{
    ReadAttribute(item, "posx", control.position.x);
    ReadAttribute(item, "posy", control.position.y);
    ReadAttribute(item, "sizex", control.size.x);
    ReadAttribute(item, "sizey", control.size.y);
    ReadAttribute(item, "minclientsizex", control.minClientSize.x);
    ReadAttribute(item, "minclientsizey", control.minClientSize.y);
    ReadAttribute(item, "autodetectminimalsize", control.autoDetectMinimalSize);
    ReadAttribute(item, "overlaycontrol", control.overlay);
    ReadAttribute(item, "adaptsize", control.adaptSize);
    ReadAttribute(item, "plastic", control.plastic);
    ReadAttribute(item, "plasticadaptsize", control.plasticAdaptSize);
    ReadAttribute(item, "collapsable", control.collapsable);
    // Follows the sizes because SetCollapsed may lay out and resize at once, which needs the size
    // and the overlay flag read above.
    if (const auto collapsed = FindIntAttribute(item, "collapsed")) {
        control.SetCollapsed(*collapsed != 0);
    }
}

void ReadPlacement(YControl& control, const YXMLItem& item)
{
    ReadAttribute(item, "layoutratiox", control.layoutRatio.x);
    ReadAttribute(item, "layoutratioy", control.layoutRatio.y);
    ReadAttribute(item, "layoutborderx", control.layoutBorder.x);
    ReadAttribute(item, "layoutbordery", control.layoutBorder.y);
    // An absent attribute counts as 0. A 0 does not take back a client control that the parent
    // already has, and a control without a parent skips this.
    if (control.parent && FindIntAttribute(item, "clientlayout").value_or(0) != 0) {
        control.parent->SetClientControl(&control);
    }
    if (const YString* placement = item.FindAttribute("layoutplacement")) {
        control.layoutPlacement = ParseAlignment(*placement);
    }
}

void ReadCaptionAndHelp(YControl& control, const YXMLItem& item)
{
    if (const YString* caption = item.FindAttribute("caption")) {
        control.SetCaption(*caption);
    }
    if (const YString* type = item.FindAttribute("captiontype")) {
        control.SetCaptionType(ParseCaptionType(*type));
    }
    // An absent attribute counts as 1, so the help button is asked for unless the element says 0.
    // A 0 leaves the flag as it stands. UpdateHelpButton may clear it later if there is no help to
    // show.
    if (FindIntAttribute(item, "showhelp").value_or(1) != 0) {
        YCaptionFlags flags = control.captionFlags;
        flags.help = true;
        control.SetCaptionFlags(flags);
    }
    if (const YString* help = item.FindAttribute("help")) {
        control.SetHelp(*help);
    }
    // With this set, UpdateWindowRect does not call UpdateHelpButton, so the help flag stays even
    // where the control has no help.
    ReadAttribute(item, "useparenthelp", control.useParentHelp);
}

void ReadWindowBehaviour(YControl& control, const YXMLItem& item)
{
    // Escape asks only the root window for this, so on a child's element it does not affect
    // HandleNavigationKey.
    ReadAttribute(item, "closeonescape", control.closeOnEscape);
    ReadAttribute(item, "movetoscreencenter", control.moveToScreenCenter);
    ReadAttribute(item, "autosavestate", control.autoSaveState);
    ReadAttribute(item, "savewindowpos", control.saveWindowPos);
    ReadAttribute(item, "savewindowsize", control.saveWindowSize);
    ReadAttribute(item, "enablesavestate", control.enableSaveState);
    ReadAttribute(item, "savesubcontrolstate", control.saveSubControlState);
}

} // namespace

void YControl::LoadFromXml(const YXMLItem& item)
{
    ReadIdentity(*this, item);
    ReadGeometry(*this, item);
    ReadPlacement(*this, item);
    ReadCaptionAndHelp(*this, item);
    ReadWindowBehaviour(*this, item);
    YXmlLoader::BuildChildren(*this, item);
}
