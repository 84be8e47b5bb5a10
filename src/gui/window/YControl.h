#pragma once

#include "core/YColor.h"
#include "core/containers/TaggedTable.h"
#include "core/containers/YList.h"
#include "core/threads/YERWLock.h"
#include "core/threads/YEvent.h"
#include "gui/window/ControlTypes.h"
#include "gui/window/YControlWatch.h"
#include "gui/window/YOnKeyboardShortcut.h"
#include "presets/YControlLink.h"
#include "values/YContentData.h"

#include <memory>
#include <optional>

class YBitmap;
class YCaptionButton;
class YCursor;
class YDrawer;
class YEditorLink;
class YFont;
class YLayout;
class YStringList;
class YStyle;
class YXMLItem;
struct YWindowFrame;

// A node of the tree that every window is made of. The control at the top is the window itself.
//
// Only the GUI thread touches controls. Rectangles include their right column and bottom row. A "window
// point" counts from the window's top left corner, as in events; a "point" from the control's own.
//
// The code stands in one file for each of the topics below, such as ControlGeometry.cpp.
class YControl : public YEventTarget, public YControlLink {
public:
    // ---- Life and tree

    // The parent owns the control from now on, yet it may be deleted directly at any time. A control without
    // a name gets a number.
    explicit YControl(YControl* parent, const YString& name = {});
    ~YControl() override;

    // The one way to make a child: panel.Add<YButton>("ok", content).
    template <typename Control, typename... Arguments> Control& Add(Arguments&&... arguments)
    {
        return *new Control(this, std::forward<Arguments>(arguments)...);
    }

    // The one way to make a layout. Each takes its share of what those before it have left.
    template <typename Layout, typename... Arguments> Layout& AddLayout(Arguments&&... arguments)
    {
        return static_cast<Layout&>(
            *layouts.Add(std::make_unique<Layout>(*this, std::forward<Arguments>(arguments)...)));
    }

    void MoveLastLayoutTo(int32_t index); // at 0 it takes its share first
    void SetClientControl(YControl* child); // it fills what the layouts leave

    // Deletes all layouts, and the children from this index on. Tells whether the focus was among them.
    bool DeleteChildren(int32_t start = 0);
    void DeleteLayouts();

    bool IsWindow() const { return root == this; }
    YControl* FindChildAt(YPoint windowPoint) const; // the first visible one, or null
    YControl& FindControlAt(YPoint windowPoint); // the deepest one, at least this
    bool ContainsPoint(YPoint windowPoint) const;
    bool IsInCaption(YPoint point) const;

    // ---- Properties

    const YString& GetName() const { return name; }
    void SetVisible(bool isVisible);
    bool IsShown() const; // visible like all its ancestors, and not empty
    void SetEnabled(bool isEnabled);
    bool IsEnabled() const; // like all its ancestors, whose content is enabled too

    void SetCaption(const YString& text, YCaptionType type = YCaptionType::Normal);
    const YString& GetCaption() const { return caption; }
    void SetCaptionContent(YContentRef content); // shown in place of the text; repaints nothing
    YContentRef GetCaptionContent() const; // that one, or else the text
    void SetCaptionType(YCaptionType type);
    void SetCaptionFlags(YCaptionFlags flags);
    YCaptionButton& AddCaptionButton(std::unique_ptr<YCaptionButton> button);
    YCaptionButton& InsertCaptionButton(int32_t index, std::unique_ptr<YCaptionButton> button);
    void DeleteCaptionButtons();

    void SetControlType(YControlType type);
    void SetPanelBackground(bool hasBackground);
    void SetFont(YStdFont newFont);
    void SetHelp(const YString& text);

    virtual void Actualise(); // brings the control up to date with its data
    virtual void PostChange();
    virtual void NotifyChange();

    void SetTimer(int32_t milliseconds); // starts it, or starts it anew
    void StopTimer();
    virtual void OnTimer();

    // ---- Style

    YStyle& GetStyle() const; // the window's, or else the default one
    YFont* GetFont() const;
    virtual YColor GetColor(YStdColor color) const;
    virtual YVisualState GetVisualState() const;

    void SetStyle(YStyle* newStyle);
    void AdoptOwnerStyle(const YControl* other);
    void OnStyleChanged();
    void ReleaseStyleResources(); // of the whole subtree

    // ---- Geometry

    YSize GetEffectiveSize() const; // `size`, or `collapsedSize` while that holds
    void SetSize(YSize newSize);
    void SetDefaultSize(); // the style's, without laying out
    YRect ComputeRectangle() const; // in the parent's coordinates
    YPoint GetScreenPosition() const;
    static YRect GetScreenWorkArea(const YControl* control); // of its monitor; for null of the desktop

    // Lays out anew and repaints. A window is realised again.
    void Invalidate() override;
    void Refresh(); // Actualise, then Invalidate

    virtual void UpdateWindowRect(); // computes the rectangles of this control, and places its children
    void UpdateGeometryAll(); // the same for all that is visible below
    void UpdateWindowPosition();
    void ComputeClientRects();
    void ArrangeClientArea();
    virtual void AdjustContentSize(YRect& inner, YRect& client);
    virtual void OnResize(YSize oldSize, YSize newSize); // of a window

    void SetCollapsed(bool isCollapsed);
    virtual void OnCollapsedChanged();
    void OnCollapseButton();

    // ---- Minimal sizes

    virtual YSize GetMinimalContentSize();
    virtual YSize GetDefaultContentSize();
    virtual YPlasticity GetPlasticity();

    // A plastic control, such as wrapped text, tells for the extent of its content along `given` the extent
    // along the other axis. The base throws.
    virtual int32_t ComputePlasticSize(YAxis given, int32_t extent);
    int32_t ComputePlasticExtent(YAxis given, int32_t extent); // the same with the borders
    YSize ComputeAspectSize(YSize atLeast); // a size of the content that is shaped like the screen

    virtual void ComputeMinimalSize(); // of this control, from the present sizes of its children
    void UpdateMinimalSize(); // of the whole subtree, from the minimal sizes
    void UpdateDefaultSizes();
    void AdaptSizes();
    void MeasureAnew(); // a window whose contents need other room now
    bool IsMeasured() const;

    // ---- Painting

    void Repaint();
    void RepaintRect(const YRect& rect);
    void RepaintNow();
    void UpdateWindow(); // paints at once what waits for it
    bool AreUpdatesEnabled() const; // not before the window is realised, nor under YSuspendedUpdates

    virtual void DrawBackground(YDrawer& drawer);
    virtual void Paint(YDrawer& drawer);

    bool InvalidateRendererRect(const YRect& rect);
    void InvalidateRendererAll();
    void CollectDirtyRects(); // of a window: takes the requests, and finds what else they lie under
    void RenderDirty(); // that, into the back buffer

    // ---- Input. Who answers true has handled the event.

    bool DispatchEvent(const YSystemEvent& event);
    virtual void BeforeInput(); // of a window: the user is about to do something there
    bool DispatchEventTo(YControl& target, YSystemEvent event); // moves the point into the target's window

    virtual bool PreviewEvent(YControl* child, const YSystemEvent& event); // before the child sees it
    virtual bool HandleEvent(const YSystemEvent& event); // focus, capture and clicks are done around it
    virtual bool OnWindowEvent(const YSystemEvent& event); // what nobody handled, for those who ask:
    void AddToWindowInputList();
    void RemoveFromWindowInputList();

    bool ProcessDroppedFiles(const YStringList& files); // of a window
    virtual bool OnFilesDropped(const YStringList& files, YPoint windowPoint);

    // ---- Focus. Tab follows the tree as it is now, a control before its children: no order is stored.

    void SetFocus();
    bool CanTakeFocus() const;
    bool IsFocusedControl() const;
    YControl* GetFocusedControl() const; // of the window
    bool HasFocusByKey() const; // a key gave the window its focused control, and no press has followed
    bool HasFocus() const; // itself, or something inside it
    void FocusNext(); // these two are for keys
    void FocusPrevious();
    YControl& FindNextTabStop(); // this control when there is no other
    YControl& FindPreviousTabStop();

    // ---- Mouse

    void SetCapture();
    void ReleaseCapture();
    void ReleaseParentCapture();
    bool HoldsCapture() const;
    virtual void OnCaptureLost();

    void UpdateHotChild(YPoint windowPoint, YControl* child = nullptr);
    void SetHotChild(YControl* child);
    virtual void OnMouseEnter();
    virtual void OnMouseLeave();

    YPoint GetCursorWindowPosition() const;
    YPoint GetCursorPosition() const;
    bool SetCursorPosition(YPoint point); // false when the pointer stays, as in tablet mode

    // The pointer to show. An override may give one of its own as well.
    virtual YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor);
    void SetCursorForPoint(YPoint point);
    void UpdateCursor();

    // ---- Help

    virtual void CollectHelp(YXMLItem& item);
    virtual bool HasBuiltInHelp() const;
    virtual void ShowHelp(YMissingHelp missing, YControl& control);
    void UpdateHelpButton();

    // ---- Windows

    // The size is in the style's units, the position in pixels.
    void MakeTopLevelWindow(YControl* ownerControl, const YString& title, YWindowKind kind,
        YPoint screenPosition = {}, YSize styleSize = {1, 1});
    bool HasNativeWindow() const; // false for what is no window
    void SetOwner(YControl* ownerControl);
    YControl* GetOwner() const; // of the window
    const YArray<YControl*>& GetOwnedWindows() const;
    void AttachToHostWindow(void* host); // null frees it again
    bool IsEmbedded() const; // in a host's window
    void Realize();

    // These block the owner until the window is closed; pass GetOwner() to keep the present one. ShowModal
    // answers Cancel when the window was deleted meanwhile.
    virtual void Show(YControl* ownerControl);
    virtual YModalValue ShowModal(YControl* ownerControl);
    void ShowAndActivate();
    void ShowWindow(); // blocks nothing

    // For edits by ear: the owner stays usable, and the window stays open until its opener hides.
    void ShowBeside(YControl& newOpener);
    bool IsWindowVisible() const;
    bool IsWindowShown() const; // until it is closed, also while it is hidden with its owner
    bool IsWindowFocused() const;

    void Activate(); // the window, or the one that blocks it
    YControl* GetBlockingWindow() const;
    YControl* FindOpenOwnedWindow() const;
    YControl* FindInnermostOpenWindow() const;

    virtual bool QueryClose();
    void OnCloseButton();
    void EndModal(YModalValue result);
    void EndModalOk();
    YModalValue GetModalResult() const;
    void CancelWindow();
    void Close();
    void HideWindow();
    void HideAndActivateOwner();
    virtual void NotifyClose();

    virtual const YEditorLink* FindPluginEditor() const; // to which the window belongs, if that is known

    // ---- Moving and resizing windows

    void SetScreenPosition(YPoint screenPoint); // as far as the work area allows
    void MoveToScreenCenter();
    void SetWindowRect(const YRect& screenRect);
    virtual void ApplyWindowSize(YSize newSize); // the one that the native window gets
    void ReadNativeWindowRect();

    void Maximize();
    void Restore();
    void Minimize();
    bool IsMaximized() const;
    bool CanMinimize() const;
    bool IsMovable() const;

    virtual YEdges GetResizeEdges(YPoint point) const;
    virtual void StartResize(YPoint point, YEdges edges);
    virtual void StartMove(YPoint point);
    bool IsDragging() const;

    // ---- XML descriptions and stored state

    virtual void LoadFromXml(const YXMLItem& item);
    virtual bool StoreState(YXMLItem& item); // whether it stored anything
    virtual void LoadState(YXMLItem& item);

    YString GetWindowStateFilePath() const; // empty for a window that keeps no file
    void SaveWindowState();
    void LoadWindowState();
    bool IsWindowStateLoaded() const;

    // ---- Events

    YEvent<YOnClickParams> OnLeftClick, OnRightClick, OnMiddleClick;
    YEvent<YOnClickParams> OnLeftDoubleClick, OnRightDoubleClick, OnMiddleDoubleClick;
    YEvent<YOnNotifyParams> OnChange;
    YEvent<YOnNotifyParams> OnClose; // of a window that was shown, but not modally
    YCallback<YOnNotifyParams> OnStateLoaded;
    YCallback<YOnNotifyParams> OnRendered;
    YOnKeyboardShortcut OnKeyboardShortcut;

    // ---- Fields. Writing one neither lays out nor repaints; the setters do.

    YString name;
    bool hasOwnName = false; // not just a number
    YControl* parent;
    YControl* root;
    const std::unique_ptr<YWindowFrame> ownFrame; // of a control without a parent
    YWindowFrame* const frame; // the one of its window
    YArray<YControl*> children;
    YControlWatch linkedControl; // a label, shown and enabled along with this one
    bool keepOnDeleteChildren = false;
    TaggedTable16 attachments;

    // Look
    YControlType controlType = YControlType::Control;
    YStdFont font = YStdFont::Normal;
    YString caption;
    YContentRef captionContent;
    YCaptionType captionType = YCaptionType::None;
    YCaptionFlags captionFlags{.close = true, .maximize = true, .minimize = true, .help = true};
    YList<YCaptionButton> captionButtons;
    bool visible = true;
    bool enabled = true;
    bool contentEnabled = true; // else the children count as disabled, but for those that have:
    bool ignoresParentEnabled = false; // the caption's parts, which also let presses through to the window
    bool showsPressedState = true;
    bool styleBorderMetrics = false; // takes the style's window borders
    bool parentDrawsBackground = false; // turns the inversion of the content's colours round
    bool styledContentRendering = true; // the style has it inverted

    // Place and size
    YPoint position; // in the parent's `clientRect`, unless a layout places it; of a window on the screen
    YPoint offset; // added to it by whoever scrolls
    YSize size;
    YSize minimalSize;
    YSize maximalSize{INT32_MAX, INT32_MAX};
    YSize minClientSize; // in the style's units
    YSize collapsedSize; // a side of 0 stays as it is in `size`
    bool overlay = false; // placed from the parent's corner, and not cut by its client area
    bool collapsable = false;
    bool collapsed = false;
    YControl* nextInCollapseGroup = nullptr; // a ring of controls in one window that collapse together

    // What UpdateWindowRect computes. The rectangles are in the control's own coordinates.
    YPoint windowPosition;
    YRect innerRect; // where a widget paints and clicks count
    YRect clientRect; // what the layouts have left
    YRect styleClientRect; // the same before the layouts
    YRect visibleRect; // what the ancestors let show
    bool geometryValid = false; // the style has prepared the control
    bool geometryUpdated = false; // UpdateGeometryAll has run once

    // Its own layouts, and its place in the parent's
    YList<YLayout> layouts;
    YControl* clientControl = nullptr;
    YLayout* placingLayout = nullptr;
    bool layoutPlaced = false;
    int32_t layoutParameter = 0; // what it means is up to the placing layout
    YVector2DT<int> layoutRatio{100, 100}; // its share of free room; 0 keeps the size
    YSize layoutBorder;
    YAlignment layoutPlacement = YAlignment::LeftCenter;

    // How the minimal size comes about
    bool plastic = false; // one extent follows from the other
    bool plasticAdaptSize = false; // the content is shaped like the screen
    bool adaptSize = true; // takes part in AdaptSizes
    bool autoDetectMinimalSize = true;
    bool sizeToChildren = true; // covers the children that no layout places
    bool growToMinimalSize = true;
    bool shrinkToMinimalSize = false;
    bool minimalSizeToLayoutRatio = false;

    // What waits to be painted, and what the present paint renders
    YRect dirtyRect, renderRect;
    bool paintsWhole = false; // never in parts: lines that a clip cuts leave gaps

    // Input
    bool focusable = true; // takes the mouse and the focus
    bool tabStop = true;
    bool passive = false; // a decoration: no state repaints it, and the parent chooses the pointer
    bool hotTracking = false; // looks different under the pointer
    bool inputWhileInactive = false;
    bool acceptsDroppedFiles = false;
    bool hot = false;
    bool leftPressed = false, middlePressed = false, rightPressed = false; // went down on this control
    bool timerRunning = false;
    YControl* focusedChild = nullptr; // each of the three leads one step down to its control
    YControl* hotChild = nullptr;
    YControl* captureChild = nullptr;

    // Help
    YString help;
    bool helpEnabled = true;
    bool useParentHelp = false;
    bool helpUnit = false; // is explained as a whole, with all that it holds
    bool documented = true; // stands in the manual

    // Stored state
    bool enableSaveState = true;
    bool saveSubControlState = true;

    // Of a window alone: what it is
    YStyle* style = nullptr; // null for the default one
    YBitmap* backgroundBitmap = nullptr; // shown in place of the style's background
    bool pluginEditorWindow = false;

    // Of a window alone: how it behaves
    int32_t resizeBorder = 6;
    bool resizableX = true, resizableY = true;
    bool ignoresPlasticity = false;
    bool movable = true;
    bool movableByCaption = true; // and nowhere else
    bool closeOnEscape = true;
    bool closeOnFocusLoss = true;
    bool activateOnClick = false; // any mouse input activates it and is then delivered
    bool autoSaveState = true;
    bool saveStateOnlyWhenAccepted = false;
    bool saveWindowPos = true;
    bool saveWindowSize = true;

    // Of a window alone: what Realize does once
    bool sizeAdapted = true; // false to have it done
    bool moveToScreenCenter = true;

private:
    friend class YControlWatch;

    void LeaveParent();
    void LeaveWindow();
    void EndAsWindow();
    void NotifyHidden();
    void GiveUpFocus();

    bool DispatchMouseEvent(const YSystemEvent& event, const YControlWatch& self);
    bool DispatchKeyEvent(const YSystemEvent& event, const YControlWatch& self);
    bool HandleOwnEvent(const YSystemEvent& event, const YControlWatch& self);
    bool OfferUnhandledEvent(const YSystemEvent& event, const YControlWatch& self);
    void PreHandleInput(const YSystemEvent& event);
    void PostHandleInput(const YSystemEvent& event);

    void Open(YControl* ownerControl);
    void MeasureWindow();
    bool ContinueDrag(YPoint point);
    bool EndDrag(YPoint point);
    void AbandonDrag();
    void ResizeToDragTarget();

    YControlWatch* watches = nullptr;
};

// Actualise for each of them.
void RefreshControlList(const YArray<YControl*>& controls);

// Holds the lock of a control's window for a scope, even when the window is deleted meanwhile.
class YWindowLock {
public:
    explicit YWindowLock(const YControl& control, YAccess access = YAccess::Write);

private:
    std::shared_ptr<YERWLock> lock;
    YERWLockGuard guard;
};

// While many controls change, their window neither lays out nor repaints. Afterwards all is as it was: a
// window that is still being built does not come to life.
class YSuspendedUpdates {
public:
    explicit YSuspendedUpdates(YControl& control);
    ~YSuspendedUpdates();

private:
    YControlWatch window;
    bool wereEnabled;
};
