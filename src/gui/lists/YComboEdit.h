#pragma once

#include "gui/lists/YMenu.h"
#include "gui/widgets/YEdit.h"

// An edit with a menu of texts, which its button and the keys Up and Down open. A pick posts no OnChange.
class YComboEdit : public YEdit {
public:
    YComboEdit(YControl* parent, const YString& name, const YString& text = {},
        YKeyboardButton keyboardButton = YKeyboardButton::Yes);

    void SetItems(const YStringList& texts);
    void ShowMenu();

    bool HandleEvent(const YSystemEvent& event) override;
    void CollectHelp(YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;

private:
    void OnMenuClosed();

    YMenu menu;
};
