#pragma once

#include "game/events/event_base.h"

namespace Orvane {

class GiftSlot;
class ReceivedDialog;

// A prize along the bar, with a tick once it is taken.
class ChallengeRewardPointIcon : public UIBase {
public:
    void Initialize(const MissionData& mission);

private:
    Ref<Entity> GetImage, LongPeg;
    Ref<GiftSlot> ItemIcon;
};

// A challenge's top screen: each mission of the running events that is done moves the bar, and what it passes is given
// at once.
class ChallengeMenu : public EventBase {
public:
    static constexpr float Lowest_Special_Reward_Y = -400;
    static constexpr float Highest_Special_Reward_Y = 280;
    static constexpr float Special_Reward_X = 119;

    ChallengeMenu() : EventBase(Models::GameEventType::Challenge, Models::TipsSceneID::ChallangeEvent) {}

protected:
    void OnShow() override;

private:
    void GetNewestMissionData();
    void SpawnSpecialRewardIcon();
    float FractionOf(int missions) const;
    Flow<Unit> ClaimReward();

    Ref<Slider> MissionProgressSlider;
    Ref<Image> LitLanterns;
    Ref<Entity> RewardPointTemplate, RewardPointParent;
    Ref<ChallengeRewardPointIcon> TopReward;
    Ref<ReceivedDialog> RewardDialog;

    int _totalMissionCount = 0;
    int _achievedMissionCount = 0;
    std::vector<MissionData> _specialMission;
};

}
