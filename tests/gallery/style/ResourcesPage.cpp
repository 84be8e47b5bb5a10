/*
 * Lists the icons, message pictures, pointers, fonts and colours of the style, each with its name,
 * in one captioned panel per kind. For the first four, AddSection walks the identifier table of an
 * enumeration and lets a callback turn each member into content. AddColors does its own walk,
 * because colours need a swatch instead of a text with a picture.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/style/BandColors.h"
#include "gui/widgets/YColorBox.h"
#include "gui/widgets/YPanel.h"
#include "gui/window/YCursor.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

// All that the style hands out by name.
class YResourcesWindow : public YWindow {
public:
    YResourcesWindow()
        : YWindow({}, "Pictures, fonts and colours")
        , sections(AddLayout<YLayoutVertical>())
    {
        AddSection<YStdIcon>("Icons", 7, [](YStdIcon icon, const YString& name) {
            return YContentData::CreateWithTextAndIcon(name, icon);
        });
        AddSection<YStdBitmap>("Message pictures", 7, [](YStdBitmap picture, const YString& name) {
            return YContentData::CreateWithTextAndStdBitmap(name, picture);
        });
        AddSection<YStdCursor>("Pointers", 7, [this](YStdCursor cursor, const YString& name) {
            // Pointers have no ready-made content function here, so the image is fetched from the
            // window's style, for which the lambda captures this.
            return YContentData::CreateWithTextAndBitmap(name, GetStyle().GetStdCursor(cursor).image.get());
        });
        AddSection<YStdFont>("Fonts", 2, [](YStdFont shown, const YString& name) {
            // Accented, Greek and Cyrillic letters and a symbol follow the name, to show how a
            // font copes with more than plain Latin text.
            YContentRef content =
                YContentData::CreateWithText(name + YString(u": Harmony 0.25 dB, Größe, Ωμέγα, Звук ●"));
            // Content keeps its font as a number, hence the cast.
            content.MakeWritable().font = static_cast<int32_t>(shown);
            return content;
        });
        AddColors();
    }

private:
    YLayout& AddPanel(const char* title, int32_t columns)
    {
        auto& panel = sections.Add<YPanel>(title);
        panel.SetCaption(title, YCaptionType::Small);
        // The panels do not share in spare height.
        panel.layoutRatio.y = 0;
        return panel.AddLayout<YLayoutGrid>(columns);
    }

    // Member cannot be deduced from the arguments, so callers name it. Its members must count up
    // from 0 without gaps, in the order of the table, because the loop index is cast to Member.
    template <typename Member, typename Show>
    void AddSection(const char* title, int32_t columns, const Show& show)
    {
        YLayout& grid = AddPanel(title, columns);
        // The value only selects which table is returned.
        const YIdentifierTable& names = IdentifiersOf(Member{});
        for (int32_t i = 0; i < names.GetCount(); ++i) {
            grid.Add<YStatic>({}, show(static_cast<Member>(i), names.GetName(i)), YWidth::Growing);
        }
    }

    void AddColors()
    {
        const auto addSwatch = [](YLayout& grid) -> YColorBox& {
            auto& swatch = grid.Add<YColorBox>({});
            swatch.cornerRadius = 3;
            swatch.minClientSize = {40, 20};
            return swatch;
        };
        const YIdentifierTable& names = IdentifiersOf(YStdColor{});
        // Two columns for each colour, its swatch and its name, put all of them in a single row.
        YLayout& standard = AddPanel("Standard colours", 2 * names.GetCount());
        for (int32_t i = 0; i < names.GetCount(); ++i) {
            // A standard colour is set by its enumerator, a band colour further down by its value.
            addSwatch(standard).colorSetting.standard = static_cast<YStdColor>(i);
            standard.Add<YStatic>({}, names.GetName(i));
        }
        YLayout& bands = AddPanel("Band colours", BandColors.size());
        for (const YColor color : BandColors) {
            addSwatch(bands).colorSetting.own = color;
        }
    }

    // Set in the initializer list, after the window base is constructed, because AddPanel already
    // uses it in the constructor's body.
    YLayout& sections;
};

const YGalleryPage page("style-resources", YGalleryPage::Make<YResourcesWindow>);

} // namespace
