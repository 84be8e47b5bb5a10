/*
 * Shows a content in a control: measures it for the layout and draws it, with a YContentPainter
 * made for the single call. A null content is replaced by an empty one, so the painter can be
 * given what GetContent returns without a test.
 */
#include "gui/window/YControlContent.h"

#include "gfx/Shading.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"

namespace {

YContentRef OrEmpty(YContentRef content) { return content ? std::move(content) : YContentRef::Create(); }

} // namespace

YControlContent::YControlContent(YControl* parent, const YString& name, YContentRef shown)
    : YControl(parent, name)
    , content(OrEmpty(std::move(shown)))
{
}

// Takes the window lock before contentLock, as GetContent does; in opposite orders two threads
// could block each other.
void YControlContent::SetContent(YContentRef shown)
{
    const YWindowLock lock(*this);
    ReplaceContent(std::move(shown));
    Repaint();
}

void YControlContent::ReplaceContent(YContentRef shown)
{
    const YLockGuard guard(contentLock);
    content = OrEmpty(std::move(shown));
    PrepareContent(content);
}

YContentRef YControlContent::GetContent() const
{
    const YWindowLock lock(*this, YAccess::Read);
    const YLockGuard guard(contentLock);
    return content;
}

void YControlContent::SetStyleElementKind(bool isButton)
{
    controlType = isButton ? YControlType::Button : YControlType::NoBackground;
}

void YControlContent::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    LoadContentFromXml(content.MakeWritable(), item);
}

YSize YControlContent::GetMinimalContentSize()
{
    YDrawerUsingStyle drawer(*this);
    // Has to outlive the painter, which keeps only a reference to the content.
    const YContentRef shown = GetContent();
    const YContentPainter painter(*shown, drawer);
    // The two plastic extents need not fit together: the width is for the narrowest wrapping, the
    // height for none. ComputePlasticSize gives the height that a real width needs.
    return plastic ? YSize{painter.ComputeMinimalWidth(), painter.ComputeHeight()} : painter.ComputeSize();
}

int32_t YControlContent::ComputePlasticSize(YAxis given, int32_t extent)
{
    YDrawerUsingStyle drawer(*this);
    const YContentRef shown = GetContent();
    const YContentPainter painter(*shown, drawer);
    return given == YAxis::Vertical ? painter.ComputeWidthForHeight(extent)
                                    : painter.ComputeHeightForWidth(extent);
}

void YControlContent::DrawBackground(YDrawer& drawer)
{
    if (!parentDrawsBackground) {
        return YControl::DrawBackground(drawer);
    }
    const YSize whole = GetEffectiveSize();
    const YColor color = GetComplement(drawer.GetColor(YStdColor::Shape));
    // Both corners are included, so a size of 80 by 20 fills from (0, 0) to (79, 19).
    drawer.FillRectangle({0, 0, whole.x - 1, whole.y - 1},
        ScaleAlpha(color, static_cast<uint8_t>(drawer.GetContentAlpha())), YColorOp::Alphablend);
}

void YControlContent::Paint(YDrawer& drawer)
{
    const YContentRef shown = GetContent();
    // The offset moves the rectangle and leaves its size alone, so a press does not wrap the text
    // differently.
    YContentPainter(*shown, drawer).Draw(innerRect.MovedBy(GetStyle().GetPressedOffset(*this)));
}
