/*
 * Creates items of the class that fits their type, and merges lists of them. Gathered relies on
 * MakeItem for its sums: a merged entry is a new object, so the items passed in, which the result
 * may share, keep their own values.
 */
#include "game/rules/items.h"

#include <algorithm>

#include "game/data/item_id.h"

namespace Orvane::Rules {

// A character has no use for the count, and orbs, G and token items drop the id. The result is
// null for types without a case, so check it before use.
AnyItem MakeItem(ItemType type, const std::string& id, int count)
{
    switch (type) {
        case ItemType::Character:
            return std::make_shared<CharacterItem>(id);
        case ItemType::FreeOrb:
            return std::make_shared<FreeOrbItem>(count);
        case ItemType::PaidOrb:
            return std::make_shared<PaidOrbItem>("", count, count, 0);  // its value is a count here, like any other's
        case ItemType::G:
            return std::make_shared<GItem>(count);
        case ItemType::MaterialItem:
            return std::make_shared<MaterialItem>(id, count);
        case ItemType::LimitPoint:
            return std::make_shared<LimitPointItem>(id, count);
        case ItemType::GachaTicket:
            return std::make_shared<GachaTicketItem>(id, count);
        case ItemType::TreHun:
            return std::make_shared<TreHunItem>(count, id);
        case ItemType::ScoutTicket:
            return std::make_shared<ScoutTicketItem>(id, count);
        case ItemType::TokenRecoverItem:
            return std::make_shared<TokenRecoverItem>(count);
        default:
            return nullptr;
    }
}

// Entries keep the order in which their kind first appeared. Both type and id must match: 5 and 3
// of one material become 8, while two materials stay apart.
std::vector<AnyItem> Gathered(const std::vector<AnyItem>& items)
{
    std::vector<AnyItem> gathered;
    for (const auto& item : items) {
        const auto same = std::ranges::find_if(gathered, [&](const AnyItem& other) {
            return other->Type() == item->Type() && IDOf(*other) == IDOf(*item);
        });
        const auto type = ItemExtensionis::GetItemType(item->Type());
        // Characters carry no count that could be summed, so each one keeps an entry of its own,
        // even with the same id.
        if (same == gathered.end() || type == ItemType::Character) {
            gathered.push_back(item);
        } else {
            *same = MakeItem(type, IDOf(*item), (*same)->Value + item->Value);
        }
    }
    return gathered;
}

}
