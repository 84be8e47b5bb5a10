#pragma once

#include "core/threads/YEvent.h"
#include "gui/lists/YListBoxItem.h"
#include "gui/window/YControlWatch.h"

#include <optional>

class YMenu;

// The menu that a row or a title is given: one that it then owns, or a borrowed one, which may go first.
class YMenuHolder {
public:
    YMenuHolder(YMenu* borrowed = nullptr);
    YMenuHolder(std::unique_ptr<YMenu> given);
    YMenuHolder(YMenuHolder&&);
    YMenuHolder& operator=(YMenuHolder&&);
    ~YMenuHolder();

    YMenu* Get() const;

private:
    YControlWatch menu;
    std::unique_ptr<YMenu> owned;
};

inline constexpr std::optional<YStdIcon> kNoIcon;

// A row of a menu. Its texts are markup: names from files, hosts or users go through EscapeMarkup first, or
// into a plain content. All rows but those of a given content begin with a column for the icon.
class YMenuItem : public YListBoxItemBaseWithFeatures {
public:
    YMenuItem(YContentRef content, int64_t id);
    YMenuItem(const YString& text, std::optional<YStdIcon> icon, int64_t id);
    YMenuItem(const YString& title, const YString& description, std::optional<YStdIcon> icon, int64_t id);
    YMenuItem(const YString& text, YBitmap& picture, int64_t id); // which must outlive the row

    YContentRef GetContent() const override { return content; }
    int64_t Choose(); // posts OnClick, and gives the id

    int64_t id;
    YContentRef content; // always one
    YMenuHolder subMenu; // a row with one opens it, and is never chosen
    AttachmentSlot userData;
    YEvent<YOnNotifyParams> OnClick; // its handlers run once the menu has closed
};
