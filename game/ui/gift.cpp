#include "game/ui/gift.h"

#include "game/data/item_id.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/reward_nodes.h"

namespace Orvane {

FIELDS(GiftSlot, NormalIcon, CharacterIcon)

Gift Gift::Of(const Item& item)
{
    return {.Type = ItemExtensionis::GetItemType(item.Type()), .ID = IDOf(item), .Count = item.Value};
}

void GiftSlot::Show(const Gift& gift)
{
    const bool isCharacter = gift.Type == ItemType::Character;
    CharacterIcon->SetActive(isCharacter);
    NormalIcon->SetActive(!isCharacter);
    if (isCharacter) {
        CharacterIcon->Initialize(gift.ID, false);
    } else if (gift.Pass != Models::SeasonPassType::None) {
        NormalIcon->Initialize(gift.Pass, gift.Count);
    } else {
        NormalIcon->Initialize(gift.ID, gift.Type, gift.Count, true, true);
    }
}

}
