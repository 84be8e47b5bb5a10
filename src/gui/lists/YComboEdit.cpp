#include "gui/lists/YComboEdit.h"

#include "core/text/YStringList.h"
#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YSystemEvent.h"
#include "io/xml/YXMLItem.h"

YComboEdit::YComboEdit(
    YControl* parent, const YString& name, const YString& text, YKeyboardButton keyboardButton)
    : YEdit(parent, name, text, keyboardButton)
{
    auto& button =
        AddLayout<YLayoutRight>().Add<YButton>("Menu", YContentData::CreateWithStdIcon(YStdIcon::Down));
    button.controlType = YControlType::NoBackground;
    button.tabStop = false; // the keys open the menu from the text
    button.useParentHelp = true;
    button.OnClick.AddHandler<&YComboEdit::ShowMenu>(this);
    menu.OnClose.AddHandler<&YComboEdit::OnMenuClosed>(this);
}

void YComboEdit::SetItems(const YStringList& texts)
{
    menu.Cancel();
    menu.RemoveAllItems();
    for (const YString& offered : texts) {
        menu.AddItem(YContentData::CreateWithText(offered), 0);
    }
}

void YComboEdit::ShowMenu()
{
    SetFocus(); // so that typing goes on in the text
    menu.Show(this);
}

void YComboEdit::OnMenuClosed()
{
    if (menu.chosenItem) {
        SetText(menu.chosenItem->content->GetText());
    }
}

bool YComboEdit::HandleEvent(const YSystemEvent& event)
{
    if (event.key != YKeyCode::Up && event.key != YKeyCode::Down) {
        return YEdit::HandleEvent(event);
    }
    if (event.type == YEventType::KeyDown) {
        ShowMenu();
    }
    return true;
}

void YComboEdit::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YEdit::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::ComboEdit);
}

void YComboEdit::LoadFromXml(const YXMLItem& item)
{
    YEdit::LoadFromXml(item);
    YStringList texts;
    if (const YXMLItem* const list = item.FindSubItem("items")) {
        YXMLItemIterator rows(*list, "item");
        while (const YXMLItem* row = rows.Next()) {
            texts.Add(row->GetRequiredAttribute("text"));
        }
    }
    SetItems(texts);
}
