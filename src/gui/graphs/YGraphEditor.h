#pragma once

#include "gui/graphs/YAxisRenderer.h"
#include "gui/window/YControlInvalidator.h"
#include "values/ValueText.h"

class YZoomer;

// One side of a graph editor, and what stands along it.
struct YGraphAxis {
    const YAxisRendererList* GetRenderer() const { return layerRenderer ? layerRenderer : renderer; }

    bool hasLabels = true; // and room for them; a change needs Invalidate

    // Both are borrowed. Without one, and in a deep zoom, labels and grid are evenly spaced.
    const YAxisRendererList* renderer = nullptr;
    const YAxisRendererList* layerRenderer = nullptr; // a layer's, set while it maps; it goes first

    YGraphRange range; // the numbers of those even labels and of the read-out, nothing else
    YAxisText formatter = PercentsAxisText; // its context is the editor
    int32_t labelSpacing = 30;
    int32_t gridSubdivisions = 4;

    std::vector<double> gridValues; // 0 to 1: of the lines that a renderer gave in the last paint, unordered
};

// Shows a stack of layers over axes and a grid, and lets the user zoom and scroll. The first layer is asked
// first and painted last. It owns no layer: an owner whose members they are deletes the editor first.
class YGraphEditor : public YControl {
public:
    enum class Ranges { Keep, Take }; // whether a first layer gives the axes their numbers

    YGraphEditor(YControl* parent, const YString& name);
    ~YGraphEditor() override;

    void AddGraph(YGraph& layer, Ranges ranges = Ranges::Keep);

    // Any thread may call these two. They neither wait nor allocate.
    void InvalidateGraphArea() { invalidator.InvalidateAll(); }
    void InvalidateGraph(const YGraph& layer);

    // ---- Geometry

    const YRect& GetGraphArea() const { return graphArea; }
    YRect GetFrameRect() const { return graphArea.ShrunkBy({-1, -1}); }
    bool HasGraphArea() const { return graphArea.right > graphArea.left && graphArea.bottom > graphArea.top; }
    YPoint GetPoint(const YSystemEvent& event) const { return YPoint{event.x, event.y} - windowPosition; }

    // ---- The view: the fractions of the full ranges that are shown

    const YGraphRanges& GetView() const { return view; }
    void SetView(const YGraphRanges& fractions);
    YVector2DT<double> GetViewFraction(YPoint point) const;
    void SetZoomable(bool alongX, bool alongY); // at first both are
    void ZoomInAt(YPoint point);
    void ZoomOutAt(YPoint point);
    void OnZoomChange(); // also maps the layers anew

    // ---- Texts

    YString FormatX(double value) { return xAxis.formatter(this, value); }
    YString FormatY(double value) { return yAxis.formatter(this, value); }
    YString FormatRightY(double value) { return rightAxis.formatter(this, value); }
    YString FormatPoint(double x, double y) { return pointFormatter(*this, x, y); }
    void SetXValueFormatter(YAxisText formatter); // null: percents
    void SetYValueFormatter(YAxisText formatter);
    static YString DefaultPointLabel(YGraphEditor& editor, double x, double y);

    // For a layer's Paint: a box beside the pointer. An alpha of 0 gives the usual colour.
    void SetHoverText(const YString& text, YColor color = {});

    YSize GetMinimalContentSize() override;
    YSize GetDefaultContentSize() override;
    YPlasticity GetPlasticity() override { return {.horizontal = true, .vertical = true}; }
    void UpdateWindowRect() override;
    void Actualise() override { Invalidate(); }
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YGraphAxis xAxis, yAxis, rightAxis; // the last has no grid, and at first no labels
    YString (*pointFormatter)(YGraphEditor& editor, double x, double y) = DefaultPointLabel;
    bool axisLines = true;
    bool cursorReadOut = false; // shows the values under the pointer

private:
    friend class YOverlayPainter;

    enum class Drag { None, ZoomRectangle, Pan };

    YRect GetMargins() const; // the four thicknesses
    void MapLayers();
    void ZoomAt(YPoint point, bool isIn);

    bool HandleGesture(const YSystemEvent& event);
    bool ContinueGesture(const YSystemEvent& event);
    bool OfferToLayers(const YSystemEvent& event);
    bool HandleKey(const YSystemEvent& event);
    bool ZoomByDigit(char16_t character);

    void PaintLayers(YDrawer& drawer);
    void ReadOutCursor();
    void PaintHoverText(YDrawer& drawer);

    std::vector<YGraph*> layers;
    YRect graphArea;
    YGraphRanges view;
    YZoomer* xZoomer = nullptr;
    YZoomer* yZoomer = nullptr; // it counts from the top

    Drag drag = Drag::None;
    YVector2DT<double> dragStart, dragEnd; // fractions of the full ranges

    YString hoverText;
    YColor hoverColor;
    YControlInvalidator invalidator{this};
};

// A translucent rectangle with a dark outline; its corners may come in any order.
void DrawSelectionRectangle(YDrawer& drawer, YRect rectangle, YStdColor color);

// A text in an opaque box.
void DrawLabelBox(
    YDrawer& drawer, const YString& text, YColor textColor, YColor boxColor, YFont& font, const YRect& box);
