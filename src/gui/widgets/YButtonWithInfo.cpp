#include "gui/widgets/YButtonWithInfo.h"

#include "core/text/YFormatter.h"
#include "gui/window/ContentLoading.h"

// The icon's cell is there without one too, so that the titles of a column of buttons line up.
static constexpr char kFace[] = "<tr padding=0 cellspaces=0 height=100%>"
                                "<td valign=center width=MaxStdIconSizeX padding=3>{0}</td>"
                                "<td valign=center autosize=1><p><b>{1}</b><p>{2}</td></tr>";

YButtonWithInfo::YButtonWithInfo(YControl* parent, const YString& name, const YString& title,
    const YString& explanation, std::optional<YStdIcon> icon)
    : YButton(parent, name)
{
    const YString image =
        icon ? FormatText("<img icon={0} align=center valign=center>", GetStdIconName(*icon)) : YString();
    YContentData& face = content.MakeWritable();
    SetDORU(face, FormatText(kFace, image, title, explanation));
    face.alignment = YAlignment::LeftCenter;
}
