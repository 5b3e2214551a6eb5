#include "game/ui/gift.h"

#include <algorithm>

#include "game/data/item_id.h"
#include "game/data/models/mission.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/reward_nodes.h"

namespace Orvane {

FIELDS(GiftSlot, NormalIcon, CharacterIcon)

Gift Gift::Of(const Item& item)
{
    return {.Type = ItemExtensionis::GetItemType(item.Type()), .ID = IDOf(item), .Count = item.Value};
}

std::vector<Gift> Gift::Of(const Models::Mission& mission)
{
    constexpr std::size_t most = 4;
    std::vector<Gift> gifts;
    if (mission.MissionReward) {
        for (const auto& item : mission.MissionReward->ItemDatas)
            gifts.push_back({item.Type, item.ItemID, item.ItemCount});
    }
    const bool givesPoints = mission.SeasonPassCategory != Models::SeasonPassType::None;
    gifts.resize(std::min(gifts.size(), givesPoints ? most - 1 : most));
    if (givesPoints) gifts.push_back({.Count = mission.PassPoint, .Pass = mission.SeasonPassCategory});
    return gifts;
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
