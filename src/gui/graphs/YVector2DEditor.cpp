#include "gui/graphs/YVector2DEditor.h"

#include "core/text/YTextScanner.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/help/HelpTexts.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YStyle.h"
#include "gui/window/YSystemEvent.h"

#include <cmath>

namespace {

using Vector = YVector2DEditor::Vector;

constexpr int32_t kLeastExtent = 64;
constexpr int32_t kDotRadius = 3;
constexpr uint8_t kCircleAlpha = 120;

Vector Normalize(Vector vector)
{
    const double length = std::hypot(vector.x, vector.y);
    return length > 0 && std::isfinite(length) ? Vector{vector.x / length, vector.y / length} : Vector{};
}

// "3,4" or "3;4".
Vector ParseVector2D(const YString& text)
{
    Vector vector;
    for (const char* pattern : {"{0},{1}", "{0};{1}"}) {
        YTextScanner scanner = ScanFormattedText(pattern, text);
        scanner.ReadArgument(vector.x);
        scanner.ReadArgument(vector.y);
        if (scanner.GetFieldCount() == 2) {
            break;
        }
    }
    return vector;
}

} // namespace

YVector2DEditor::YVector2DEditor(YControl* parent, const YString& name, Vector* variable)
    : YControl(parent, name)
    , target(variable ? variable : &own)
{
    paintsWhole = true;
    layoutRatio = {0, 0};
    layoutPlacement = YAlignment::Center;
}

void YVector2DEditor::SetVector(Vector vector)
{
    const YWindowLock lock(*this);
    if (vector != *target) {
        *target = Normalize(vector);
        Repaint();
    }
}

void YVector2DEditor::SetStorage(Vector* variable)
{
    const YWindowLock lock(*this);
    if (Vector* const wanted = variable ? variable : &own; wanted != target) {
        target = wanted;
        *target = Normalize(*target);
        Repaint();
    }
}

YSize YVector2DEditor::GetMinimalContentSize()
{
    return {GetStyle().ScaleX(kLeastExtent), GetStyle().ScaleY(kLeastExtent)};
}

YPoint YVector2DEditor::GetCenter() const
{
    return {(clientRect.left + clientRect.right) / 2, (clientRect.top + clientRect.bottom) / 2};
}

void YVector2DEditor::Paint(YDrawer& drawer)
{
    const YColor color = drawer.GetColor(YStdColor::Shape);
    const YColor faint = ScaleAlpha(color, kCircleAlpha);
    const YPoint center = GetCenter();
    const int32_t radius = std::max(0, std::min(clientRect.GetWidth(), clientRect.GetHeight()) / 2 - 2);
    drawer.FillCircle(center, drawer.ScaleX(kDotRadius), faint, YColorOp::Alphablend);
    drawer.Circle(center, radius, faint, YColorOp::Alphablend);

    const Vector direction = Normalize(*target); // its owner may have written anything
    drawer.MoveTo(center);
    drawer.LineTo({static_cast<int32_t>(center.x + radius * direction.x),
                      static_cast<int32_t>(center.y + radius * (yAxisUpwards ? -direction.y : direction.y))},
        color, YColorOp::Alphablend);
}

bool YVector2DEditor::HandleEvent(const YSystemEvent& event)
{
    if (event.type != YEventType::LeftDown && event.type != YEventType::MouseMove) {
        return YControl::HandleEvent(event);
    }
    if (leftPressed && event.IsHeld(YMouseButton::Left)) {
        SetFromPoint(YPoint{event.x, event.y} - windowPosition);
    }
    return true;
}

void YVector2DEditor::SetFromPoint(YPoint point)
{
    const YPoint way = point - GetCenter();
    SetVector({static_cast<double>(way.x), static_cast<double>(yAxisUpwards ? -way.y : way.y)});
    PostChange();
}

void YVector2DEditor::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    if (const YString* text = item.FindAttribute("value")) {
        SetVector(ParseVector2D(*text));
    }
}

bool YVector2DEditor::StoreState(YXMLItem& item)
{
    YControl::StoreState(item);
    item.SetDoubleAttribute("x", target->x);
    item.SetDoubleAttribute("y", target->y);
    return true;
}

void YVector2DEditor::LoadState(YXMLItem& item)
{
    YControl::LoadState(item);
    Vector vector = *target;
    ReadAttribute(item, "x", vector.x);
    ReadAttribute(item, "y", vector.y);
    SetVector(vector);
}

void YVector2DEditor::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::VectorEditor);
}
