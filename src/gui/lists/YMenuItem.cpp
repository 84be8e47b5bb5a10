/*
 * Lays out menu rows as markup tables and implements the holder through which a row or title
 * refers to its menu. The constructors that take texts assemble an icon cell and a text cell, have
 * them wrapped in a document and pass the result to the constructor for a finished content. A
 * holder reaches its menu through a watch in either case, and the owning pointer is filled only
 * when the menu was handed over.
 */
#include "gui/lists/YMenuItem.h"

#include "gui/lists/YMenu.h"
#include "gui/richtext/YDORUContent.h"

namespace {

// An alignment outlives its cell, so the text names its own.
YString MakeImageTag(const YString& source)
{
    return "<center><img " + source + " align=center valign=center>";
}

// No icon gives an empty tag, yet MakeRow still writes the cell, which keeps the texts of such
// rows in line with the others.
YString MakeIconTag(std::optional<YStdIcon> icon)
{
    return icon ? MakeImageTag(YString("icon=") + GetStdIconName(*icon)) : YString();
}

YString MakeTextCell(const YString& text) { return "<td valign=center padding=4><left>" + text + "</td>"; }

YContentRef MakeRow(const YString& imageTag, const YString& textCell, YBitmap* picture = nullptr)
{
    auto document = std::make_unique<YDORUContent>();
    document->text.SetText("<tr padding=0 cellspaces=0 height=100%>"
                           "<td valign=center width=MaxStdIconSizeX fillalpha=10 padding=3>"
        + imageTag + "</td>" + textCell + "</tr>");
    if (picture) {
        // The picture is registered under 0, the number that the tag "number=0" asks for, so the
        // two have to change together.
        document->text.AddImage(0, picture);
    }
    YContentRef row = YContentData::CreateWithDocument(std::move(document));
    row.MakeWritable().SetBorder(0, 0);
    return row;
}

} // namespace

YMenuHolder::YMenuHolder(YMenu* borrowed)
    : menu(borrowed)
{
}

// The watch is declared before the owning pointer and so is initialised first, while the argument
// still holds the menu. With the members swapped it would be built from null.
YMenuHolder::YMenuHolder(std::unique_ptr<YMenu> given)
    : menu(given.get())
    , owned(std::move(given))
{
}

// These are defaulted here and not in the header, where YMenu is only declared: deleting through a
// unique_ptr needs the complete type.
YMenuHolder::YMenuHolder(YMenuHolder&&) = default;
YMenuHolder& YMenuHolder::operator=(YMenuHolder&&) = default;
YMenuHolder::~YMenuHolder() = default;

YMenu* YMenuHolder::Get() const { return static_cast<YMenu*>(menu.Get()); }

YMenuItem::YMenuItem(YContentRef content, int64_t id)
    : id(id)
    , content(std::move(content))
{
}

YMenuItem::YMenuItem(const YString& text, std::optional<YStdIcon> icon, int64_t id)
    : YMenuItem(MakeRow(MakeIconTag(icon), MakeTextCell(text)), id)
{
}

YMenuItem::YMenuItem(
    const YString& title, const YString& description, std::optional<YStdIcon> icon, int64_t id)
    : YMenuItem(
        MakeRow(MakeIconTag(icon),
            "<td valign=center padding=4 autosize=1><left><b>" + title + "</b><p>" + description + "</td>"),
        id)
{
}

YMenuItem::YMenuItem(const YString& text, YBitmap& picture, int64_t id)
    : YMenuItem(MakeRow(MakeImageTag("number=0"), MakeTextCell(text), &picture), id)
{
}

int64_t YMenuItem::Choose()
{
    OnClick.Post({this});
    return id;
}
