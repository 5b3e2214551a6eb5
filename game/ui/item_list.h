/*
 * Pairs a tabbed view of the player's items with a menu class and a dialog class. The numbers of
 * ItemKindsStatus double as the keys of the tabs, so a tap turns straight back into a kind. Open
 * is the one place where the kind on show changes.
 */
#pragma once

#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/dialog_base.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class Tab;
enum class ItemType : std::int32_t;

ENUM(ItemKindsStatus, None = 0, Training = 1, Burst = 2, Ticket = 3, Consumption = 4, Token = 5)

std::string GetItemKindsName(ItemKindsStatus kinds);

// What the player has in his bags, under a tab for each kind. It begins with the first each time that it shows.
class ItemList : public ScreenPart {
protected:
    void OnCreate() override;
    void OnEnable() override { Open(ItemKindsStatus::Training); }

private:
    struct Entry {
        std::string ID;
        ItemType Type;
        int Count;
    };
    static std::vector<Entry> EntriesOf(ItemKindsStatus kinds);
    void Open(ItemKindsStatus kinds);

    // The tabs stand in this order. Consumption has a name but yields no entries, and has no tab
    // here.
    std::vector<ItemKindsStatus> ItemCategryList{ItemKindsStatus::Training, ItemKindsStatus::Burst,
                                                 ItemKindsStatus::Ticket, ItemKindsStatus::Token};
    Ref<Entity> CategoryContent;
    Ref<Entity> ItemListNodeTemplate;  // of a tab
    Ref<ListView> CharacterListParent;
    Ref<ScrollView> ListScrollRect;
    Ref<Entity> NonItemText;

    std::vector<Ref<Tab>> _tabs;
    // None until the first Open; no tab of the list above has this key.
    ItemKindsStatus itemKindsStatus = ItemKindsStatus::None;
};

class ItemListMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {};

class ItemListDialog : public DialogBase {
protected:
    void OnStart() override;

private:
    Ref<Button> CloseButton;
};

}
