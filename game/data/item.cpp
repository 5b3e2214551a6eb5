/*
 * Ties each sort of reward to the name under which it travels as data, and that name to its
 * ItemType. The field lists at the top say what is read and written for each struct, those of its
 * base included. KindsOf pairs the names with the C++ types, Type() looks an object's own type up
 * there, and GetItemType leads from the name on to the enum. A new sort of reward therefore needs
 * its fields, a place in both lists of KindsOf and a row in GetItemType.
 */
#include "game/data/item.h"

#include <typeinfo>
#include <utility>

#include "engine/core/exception.h"

namespace Orvane {

FIELDS(Item, Value)
FIELDS(CharacterItem, BASE(Item), CharacterID)
FIELDS(FreeOrbItem, BASE(Item))
FIELDS(GItem, BASE(Item))
FIELDS(MoneyItem, BASE(Item))
FIELDS(TokenRecoverItem, BASE(Item))
FIELDS(MaterialItem, BASE(Item), MaterialID, Limit)
FIELDS(LimitPointItem, BASE(Item), GachaID)
FIELDS(GachaTicketItem, BASE(Item), GachaTicketID)
FIELDS(TreHunItem, BASE(Item), TreHunID)
FIELDS(ScoutTicketItem, BASE(Item), ScoutTicketID)
FIELDS(ProductItem, BASE(Item), ProductType, ProductID)
FIELDS(PaidOrbItem, BASE(ProductItem), Paid, Bonus)
FIELDS(PassItem, BASE(ProductItem), PassID, PassType, Rank)
FIELDS(BundleItem, BASE(ProductItem))

const engine::Kinds& KindsOf(engine::Tag<Item>)
{
    // The names stand in the same order as the types after Item; whoever adds or moves one must do
    // it in both lists.
    static const auto kinds =
        engine::MakeKinds<Item, CharacterItem, FreeOrbItem, PaidOrbItem, GItem, MoneyItem, PassItem, BundleItem,
                          MaterialItem, LimitPointItem, GachaTicketItem, TreHunItem, ScoutTicketItem, TokenRecoverItem>(
            {"CharacterItem", "FreeOrbItem", "PaidOrbItem", "GItem", "MoneyItem", "PassItem", "BundleItem",
             "MaterialItem", "LimitPointItem", "GachaTicketItem", "TreHunItem", "ScoutTicketItem", "TokenRecoverItem"});
    return kinds;
}

std::string Item::Type() const
{
    for (const auto& kind : KindsOf(engine::Tag<Item>{}).all) {
        // Compares the exact type of the object, not its bases, so a PassItem is found as itself
        // and not as a ProductItem.
        if (*kind.info == typeid(*this)) return std::string(kind.name);
    }
    return "ProductItem";  // never travels by itself
}

ItemType ItemExtensionis::GetItemType(std::string_view typeName)
{
    constexpr std::pair<std::string_view, ItemType> types[] = {
        {"CharacterItem", ItemType::Character},
        {"FreeOrbItem", ItemType::FreeOrb},
        {"PaidOrbItem", ItemType::PaidOrb},
        {"GItem", ItemType::G},
        {"MoneyItem", ItemType::Money},
        {"PassItem", ItemType::Pass},
        {"BundleItem", ItemType::Bundle},
        {"MaterialItem", ItemType::MaterialItem},
        {"LimitPointItem", ItemType::LimitPoint},
        {"GachaTicketItem", ItemType::GachaTicket},
        {"TreHunItem", ItemType::TreHun},
        {"ScoutTicketItem", ItemType::ScoutTicket},
        {"TokenRecoverItem", ItemType::TokenRecoverItem},
    };
    for (const auto& [name, type] : types) {
        if (name == typeName) return type;
    }
    // Names without a row end here, "ProductItem" among them. Enum values such as NoneItem or
    // PassGold have no name in the table, so they are never returned.
    throw NotSupportedException();
}

bool IsPass(ItemType type)
{
    // The range covers 2000 to 2003 and relies on these numbers staying together; PassEventBoost =
    // 2004 lies just outside it.
    return type == ItemType::Pass || (type >= ItemType::PassGold && type <= ItemType::PassEvent);
}

}
