/*
 * Finds the id that an item carries, whatever its kind calls that field, by trying the kinds that
 * have one. Products match none of the casts, so even a pass gives the empty id here.
 */
#include "game/data/item_id.h"

#include "game/data/item.h"

namespace Orvane {

const std::string& IDOf(const Item& item)
{
    // Static, because the result is a reference and has to outlive the call. The other results
    // point into the item itself and last no longer than it does.
    static const std::string none;
    if (const auto* one = dynamic_cast<const CharacterItem*>(&item)) return one->CharacterID;
    if (const auto* one = dynamic_cast<const MaterialItem*>(&item)) return one->MaterialID;
    if (const auto* one = dynamic_cast<const GachaTicketItem*>(&item)) return one->GachaTicketID;
    if (const auto* one = dynamic_cast<const ScoutTicketItem*>(&item)) return one->ScoutTicketID;
    if (const auto* one = dynamic_cast<const TreHunItem*>(&item)) return one->TreHunID;
    if (const auto* one = dynamic_cast<const LimitPointItem*>(&item)) return one->GachaID;
    return none;
}

}
