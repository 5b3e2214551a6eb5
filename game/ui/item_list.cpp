/*
 * Shows what the current user owns as rows of icons, one kind at a time. OnCreate makes a tab for
 * each kind in ItemCategryList and keys it with the number of the kind. A tap on a tab and the
 * enabling of the screen both end in Open, which marks the tab, gathers entries through EntriesOf
 * and hands them to the list view. Entries are not kept between calls, so the counts are as fresh
 * as the last Open.
 */
#include "game/ui/item_list.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/state/gv.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/tab.h"

namespace Orvane {

FIELDS(ItemList, ItemCategryList, CategoryContent, ItemListNodeTemplate, CharacterListParent, ListScrollRect,
       NonItemText)
FIELDS(ItemListMenu)
FIELDS(ItemListDialog, BASE(DialogBase), CloseButton)

std::string GetItemKindsName(ItemKindsStatus kinds)
{
    switch (kinds) {
        case ItemKindsStatus::Training:
            return "育成";
        case ItemKindsStatus::Burst:
            return "覚醒石";
        case ItemKindsStatus::Ticket:
            return "チケット";
        case ItemKindsStatus::Consumption:
            return "消費";
        case ItemKindsStatus::Token:
            return "トークン";
        case ItemKindsStatus::None:
            break;
    }
    return "";
}

void ItemList::OnCreate()
{
    for (const auto kinds : ItemCategryList) {
        const auto tab = TemplateFactory::Clone<Tab>(*ItemListNodeTemplate, {.parent = CategoryContent.Get()});
        tab->Initialize(static_cast<int>(kinds));
        tab->SetText(GetItemKindsName(kinds));
        tab->SubscribeClickButton(ScreenBlock());
        tab->OnTap()
            .Subscribe([this](int key) {
                // Without this check a tap on the tab that already shows would rebuild the list
                // and throw the player back to its top.
                if (itemKindsStatus != ItemKindsStatus{key}) Open(ItemKindsStatus{key});
            })
            .AddTo(this);
        _tabs.push_back(tab);
    }
}

// Entries are sorted by ID within one source, not over the whole: gacha tickets come before scout
// tickets whatever their IDs. None and Consumption give an empty list.
std::vector<ItemList::Entry> ItemList::EntriesOf(ItemKindsStatus kinds)
{
    const auto& player = gv::Instance().CurrentUser;
    std::vector<Entry> all;
    // Takes the items by value, so sorting leaves the player's own order alone. With the marks
    // "23" an ID "1012" passes, since its fourth character is 2, while "1014" does not. An ID of
    // three characters is dropped before the index is read. Empty marks let everything through.
    const auto add = [&all](std::vector<UserCount> items, std::string_view marks) {
        std::ranges::sort(items, {}, &UserCount::ID);
        for (const auto& item : items) {
            // The digit behind the code of the table tells the kind of a material.
            const bool isOfKind = marks.empty() || (item.ID.size() > 3 && marks.find(item.ID[3]) != marks.npos);
            if (isOfKind) all.push_back({item.ID, ItemType::MaterialItem, item.Count});
        }
    };
    switch (kinds) {
        case ItemKindsStatus::Training:
            add(player.Materials, "23");
            break;
        case ItemKindsStatus::Burst:
            add(player.Materials, "4");
            break;
        case ItemKindsStatus::Ticket:
            add(player.GachaTickets, "");
            add(player.ScoutTickets, "");
            break;
        case ItemKindsStatus::Token:
            // Tokens are a single sum without an ID. A sum of zero makes no entry, so the text for
            // an empty list appears.
            if (const int count = player.TokenRecover.Total(); count > 0)
                all.push_back({"", ItemType::TokenRecoverItem, count});
            break;
        case ItemKindsStatus::None:
        case ItemKindsStatus::Consumption:
            break;
    }
    return all;
}

void ItemList::Open(ItemKindsStatus kinds)
{
    itemKindsStatus = kinds;
    for (const auto& tab : _tabs) tab->ChangeSelected(tab->Key() == static_cast<int>(kinds));

    const auto entries = EntriesOf(kinds);
    NonItemText->SetActive(entries.empty());
    CharacterListParent->Show<CommonItemIcon>(entries, [](CommonItemIcon& icon, const Entry& entry) {
        icon.Initialize(entry.ID, entry.Type, entry.Count, true, false);
    });
    ListScrollRect->ScrollToTop();
}

void ItemListDialog::OnStart() { BindClose(CloseButton); }

}
