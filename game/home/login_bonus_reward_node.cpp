/*
 * Fills one cell of the login bonus row with its picture, day number and stamp, going by whether
 * the day is past, today or still to come.
 */
#include "game/home/login_bonus_reward_node.h"

#include "game/data/models/home.h"
#include "game/ui/reward_nodes.h"

namespace Orvane {

FIELDS(LoginBonusRewardNode, DayCount, ClaimedFrame, ClaimedString, NormalIcon, CharacterIcon)

void LoginBonusRewardNode::Initialize(const Models::LoginBonusReward& reward, bool isClaimed, bool isToday,
                                      int dayCount)
{
    const bool isCharacter = reward.RewardItemType == ItemType::Character;
    // A reward without an item is passed on with an empty ID.
    const std::string itemID = reward.Item ? reward.Item->ID : "";
    CharacterIcon->SetActive(isCharacter);
    NormalIcon->SetActive(!isCharacter);
    if (isCharacter) {
        CharacterIcon->Initialize(itemID, false);
    } else {
        NormalIcon->Initialize(itemID, reward.RewardItemType, reward.ItemCount, true, true);
    }
    ClaimedFrame->SetActive(isClaimed || isToday);
    // Past days have their animator off, so the stamp just lies there; today's is left to play.
    ClaimedString->SetEnabled(!isClaimed);
    ClaimedString->Self().SetActive(isClaimed || isToday);
    DayCount->SetText(dayCount);
}

}
