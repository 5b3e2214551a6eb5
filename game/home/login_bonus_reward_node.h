#pragma once

#include "engine/animation/animator.h"
#include "game/ui/common_item_icon.h"

namespace Orvane {

class RewardCharacterNode;

namespace Models {
struct LoginBonusReward;
}

// One day of a login bonus.
class LoginBonusRewardNode : public BrindleBehaviour {
public:
    void Initialize(const Models::LoginBonusReward& reward, bool isClaimed, bool isToday, int dayCount);

private:
    Ref<Label> DayCount;
    Ref<Entity> ClaimedFrame;
    Ref<Animator> ClaimedString;  // the stamp, which comes down on today's reward
    Ref<CommonItemIcon> NormalIcon;
    Ref<RewardCharacterNode> CharacterIcon;
};

}
