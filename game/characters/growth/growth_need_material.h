#pragma once

#include "engine/ui/label.h"
#include "framework/app/behaviour.h"
#include "game/data/item.h"
#include "game/data/models/growth_board.h"

namespace Orvane {

class CommonItemIcon;

// Something that has to be paid, and how much of it the player has.
class GrowthNeedMaterial : public BrindleBehaviour {
public:
    void SetData(const std::string& materialID, int need, int have, ItemType type);

private:
    Ref<Label> HaveAmount;
    Ref<CommonItemIcon> ItemIcon;
};

// A row of them, used for one price after another.
class GrowthCostList : public BrindleBehaviour {
public:
    void Clear();
    void AddOrbs(int need);
    void AddCoins(int need);
    void AddMaterial(const std::string& materialID, int need);

private:
    GrowthNeedMaterial& Next();

    Ref<Entity> MaterialTemplate;
    std::vector<Ref<GrowthNeedMaterial>> _cells;
    std::size_t _used = 0;
};

}
