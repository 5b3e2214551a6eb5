#pragma once

#include <vector>

#include "framework/app/behaviour.h"
#include "game/data/item.h"
#include "game/data/master_types.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

namespace Models {
struct Mission;
}

class CommonItemIcon;
class RewardCharacterNode;

// Something that the player is given: items, a character or points for a pass.
struct Gift {
    ItemType Type = ItemType::NoneItem;
    std::string ID;
    int Count = 0;
    Models::SeasonPassType Pass = Models::SeasonPassType::None;  // whose points they are

    static Gift Of(const Item& item);
    static std::vector<Gift> Of(const Models::Mission& mission);  // as many as a row has room for
};

// One of them, in a row or pegged up.
class GiftSlot : public UIBase {
public:
    void Show(const Gift& gift);

private:
    Ref<CommonItemIcon> NormalIcon;
    Ref<RewardCharacterNode> CharacterIcon;
};

}
