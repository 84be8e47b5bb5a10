/*
 * Keeps what the user changed in a window, such as place, size, collapsed parts and switched
 * buttons, in an XML file named after the window. StoreState and LoadState go through the controls
 * recursively, with one item per child found by its name. SaveWindowState writes the whole tree,
 * whereas SaveWindowPlace reads the old file first and replaces only the place. A YException in
 * reading or writing goes to the log and does not reach the caller.
 */
#include "core/YException.h"
#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "gui/window/ControlParts.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"
#include "io/streams/YStdFileStream.h"
#include "io/xml/XMLDocuments.h"

// What the user changed in a window and expects to find again, and the file that keeps it.

namespace {

void StoreWindowPlace(const YControl& window, YXMLItem& item)
{
    const auto [corner, size] = GetHome(window);
    if (window.saveWindowPos) {
        item.SetIntAttribute("windowposx", corner.x);
        item.SetIntAttribute("windowposy", corner.y);
    }
    if (!window.saveWindowSize) {
        return;
    }
    // A maximized window writes no size, so one that SaveWindowPlace read from the old file
    // remains there.
    if (window.IsMaximized()) {
        item.SetIntAttribute("maximized", 1);
    } else {
        // The item may come from the old file, where the window was still maximized.
        item.RemoveAttribute("maximized");
        item.SetIntAttribute("windowsizex", size.x);
        item.SetIntAttribute("windowsizey", size.y);
        // The size means little without its zoom, by which FollowZoom converts it on loading.
        const YSize zoom = GetZoom(window);
        item.SetIntAttribute("zoomx", zoom.x);
        item.SetIntAttribute("zoomy", zoom.y);
    }
}

// Moves and cuts a stored place so that it lies in the work area. False for one that is too far from it to be
// believed.
bool FitToWorkArea(YPoint& position, YSize& size, const YRect& workArea)
{
    for (const YAxis axis : kAxes) {
        // Reckoned in 64 bits, since the stored numbers can be anything and their sums could
        // overflow.
        const int64_t room = LengthOf(workArea, axis);
        const int64_t length = Along(size, axis);
        int64_t start = Along(position, axis);
        const int64_t inside = start - StartOf(workArea, axis);
        // With a room of 1920, a window may start up to 1920 before the area and must end before
        // 3840 from its start. Lengths below 1 are refused.
        if (length < 1 || inside < -room || inside + length - 1 >= 2 * room) {
            // The first axis may have been adjusted by now, so the caller must not use position
            // and size after a refusal.
            return false;
        }
        // In an area from 0 to 1919, a window 800 long that starts at 1500 is moved back to 1120,
        // where its last pixel is 1919.
        start = std::min(start, EndOf(workArea, axis) - length + 1);
        Along(position, axis) = static_cast<int32_t>(std::max<int64_t>({start, StartOf(workArea, axis), 0}));
        Along(size, axis) = static_cast<int32_t>(std::min(length, room));
    }
    return true;
}

void LoadWindowPlace(YControl& window, const YXMLItem& item)
{
    const std::optional<int32_t> x = FindIntAttribute(item, "windowposx");
    YPoint position{x.value_or(0), FindIntAttribute(item, "windowposy").value_or(window.position.y)};
    // The stored size is not read for a maximized window. It is measured and centred first, so
    // that it has a place to return to, on the stored monitor or else on the owner's.
    if (FindIntAttribute(item, "maximized").value_or(0) != 0) {
        window.UpdateMinimalSize();
        CenterWindow(window, // where it returns to
            x ? WindowSystem().GetWorkArea(position) : YControl::GetScreenWorkArea(window.frame->owner));
        window.Maximize();
        window.frame->positionRestored = true;
        return;
    }
    if (!x) {
        return;
    }
    // minimalSize is the lower bound further down and has to be known by then.
    if (!window.frame->minimalSizeComputed) {
        window.UpdateMinimalSize();
    }
    YSize size = window.size;
    if (window.resizableX) {
        ReadAttribute(item, "windowsizex", size.x);
    }
    if (window.resizableY) { // else what it holds decides
        ReadAttribute(item, "windowsizey", size.y);
    }
    // Converted before the comparison with minimalSize, which is in the present zoom. A missing
    // zoom is passed as 0.
    size = FollowZoom(window, size,
        {FindIntAttribute(item, "zoomx").value_or(0), FindIntAttribute(item, "zoomy").value_or(0)});
    // A size below 1 is not raised to the minimum, so that FitToWorkArea refuses it and the window
    // stays as it was.
    if (size.x >= 1 && size.y >= 1) {
        size = {std::max(size.x, window.minimalSize.x), std::max(size.y, window.minimalSize.y)};
    }
    if (!FitToWorkArea(position, size, WindowSystem().GetWorkArea(position))) {
        return;
    }

    window.position = position;
    window.size = size;
    if (window.collapsed) {
        window.collapsedSize = window.GetStyle().GetCaptionSize(window);
    }
    // A collapsed window keeps its full size in the size field, while the rectangle on the screen
    // follows the effective size.
    const YSize shown = window.GetEffectiveSize();
    window.SetWindowRect(YRect{0, 0, shown.x - 1, shown.y - 1}.MovedTo(position));
    window.frame->positionRestored = true;
}

bool StoreChildren(const YControl& control, YXMLItem& item)
{
    bool stored = false;
    for (YControl* child : control.children) {
        if (!child->enableSaveState) {
            continue;
        }
        YXMLItem& childItem = item.GetOrAddSubItem(ToXMLName(child->name));
        if (child->StoreState(childItem)) {
            stored = true;
        } else {
            // The item had to exist before the child could fill it, and goes again if the child
            // had nothing to keep.
            YXMLItem::Delete(&childItem);
        }
    }
    return stored;
}

void LoadChildren(const YControl& control, YXMLItem& item)
{
    // By index: a child that collapses has the style rebuild the captions, which are children too.
    for (int32_t index = 0; index < control.children.GetCount(); ++index) {
        YControl& child = *control.children[index];
        YXMLItem* childItem = child.enableSaveState ? item.FindSubItem(ToXMLName(child.name)) : nullptr;
        // A child without an item, for instance one added since the file was written, keeps the
        // state it was built with.
        if (childItem) {
            child.LoadState(*childItem);
        }
    }
}

bool IsPlainFileName(const YString& name)
{
    // The name becomes part of a path, and separators, a colon or two dots could lead out of the
    // user's data folder.
    return name.Find(u'/') < 0 && name.Find(u'\\') < 0 && name.Find(u':') < 0 && name.FindNoCase("..") < 0;
}

template <typename Fill> void WriteStateFile(const YControl& window, const Fill& fill)
{
    try {
        const YString path = window.GetWindowStateFilePath();
        if (path.IsEmpty()) {
            return;
        }
        YXMLItem state("ControlState");
        // The state is complete before the file is created: SaveWindowPlace still reads the old
        // file in this call, and a failure here leaves that file untouched.
        fill(state, path);
        YStdFileStream file(path, YFileMode::Create);
        WriteXMLDocument(state, file, YXMLForm::Compact);
        file.Close();
    } catch (const YException& failure) { // the window closes all the same, and the old file stays
        WriteToLog("WriteStateFile", failure.GetMessage());
    }
}

} // namespace

bool YControl::StoreState(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    if (collapsable) {
        item.SetIntAttribute("collapsed", collapsed);
    }
    for (const YCaptionButton* button : captionButtons) {
        if (button->switchable) {
            item.SetIntAttribute(ToXMLName(button->name), button->state.Get());
        }
    }
    if (IsWindow()) {
        StoreWindowPlace(*this, item);
    }
    // Evaluated on its own line, because inside the condition below a collapsable control would
    // skip storing its children.
    const bool childrenStored = saveSubControlState && StoreChildren(*this, item);
    // The answer tells StoreChildren whether to keep this control's item.
    return childrenStored || collapsable || (IsWindow() && saveWindowPos);
}

void YControl::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    if (collapsable) {
        // A missing attribute counts as not collapsed.
        SetCollapsed(FindIntAttribute(item, "collapsed").value_or(0) != 0);
    }
    for (YCaptionButton* button : captionButtons) {
        if (saveSubControlState && button->switchable) {
            // Starts from the present state, so a button without an attribute stays as it is.
            bool isOn = button->state.Get();
            ReadAttribute(item, ToXMLName(button->name), isOn);
            button->state.Set(isOn);
        }
    }
    if (IsWindow() && (saveWindowPos || saveWindowSize)) {
        LoadWindowPlace(*this, item);
    }
    if (saveSubControlState) {
        LoadChildren(*this, item);
    }
}

YString YControl::GetWindowStateFilePath() const
{
    // A number would name another window in the next run.
    const YModule* module = YWindows::Get().GetModule();
    // An empty path means that the window is neither saved nor loaded. That is the case without a
    // module, without a name of its own or with a name unfit for a file.
    if (!module || !hasOwnName || !IsPlainFileName(name)) {
        return {};
    }
    return JoinPath(module->GetUserDataFolder(), name + ".winstate");
}

void YControl::SaveWindowState()
{
    const YWindowLock lock(*this, YAccess::Read);
    // The result of StoreState is not needed here, as the file is written even when no child
    // stored anything.
    WriteStateFile(*this, [this](YXMLItem& state, const YString&) { StoreState(state); });
}

void SaveWindowPlace(const YControl& window)
{
    WriteStateFile(window, [&](YXMLItem& state, const YString& path) {
        // Reading the old file first keeps the children's states, which StoreWindowPlace does not
        // write.
        if (FileExists(path)) {
            ReadXMLFile(state, path);
        }
        StoreWindowPlace(window, state);
    });
}

bool YControl::IsWindowStateLoaded() const { return frame->stateLoaded; }

void YControl::LoadWindowState()
{
    const YWindowLock lock(*this);
    try {
        const YString path = GetWindowStateFilePath();
        // In the first run there is no file yet, and the window keeps the place and size it was
        // built with.
        if (path.IsEmpty() || !FileExists(path)) {
            return;
        }
        YXMLItem state;
        ReadXMLFile(state, path);
        LoadState(state);
    } catch (const YException& failure) { // the window opens as it was built
        WriteToLog("YControl::LoadWindowState", failure.GetMessage());
    }
}
