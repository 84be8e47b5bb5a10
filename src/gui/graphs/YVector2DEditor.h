#pragma once

#include "gui/window/YControl.h"

// A direction, shown as a line in a circle and turned with the mouse. Its vector has the length 1, or 0.
class YVector2DEditor : public YControl {
public:
    using Vector = YVector2DT<double>;

    YVector2DEditor(YControl* parent, const YString& name, Vector* variable = nullptr);

    Vector GetVector() const { return *target; }

    // These bring the vector to its length, and post nothing.
    void SetVector(Vector vector);
    void SetStorage(Vector* variable); // where it lives from now on; null for the editor's own

    YSize GetMinimalContentSize() override;
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    bool yAxisUpwards = false;

private:
    YPoint GetCenter() const;
    void SetFromPoint(YPoint point);

    Vector own;
    Vector* target;
};
