#pragma once

#include "engine/ui/image.h"
#include "game/data/event_results.h"
#include "game/data/models/event.h"
#include "game/result/score_text_animator.h"

namespace Orvane {

struct TreasureHuntItemView {
    Ref<Image> ItemIcon;
    Ref<ScoreTextAnimator> ItemCount;
};

// The treasures of a run, what they are worth, and what makes them worth more, counted up one after another.
class TreasureHuntStarResult : public BrindleBehaviour {
public:
    // The motion to play; at its end all values stand. None when nothing was earned because it wasn't paid.
    Ptr<Sequence> ShowResult(const TreasureHunterResultData& data, const Models::TreasureHunterEvent& event,
                             const Sprite& rank, bool canReceiveReward);

private:
    void ShowPictures(const Models::TreasureHunterEvent& event, const Sprite& rank);

    std::vector<TreasureHuntItemView> StageRewards, MedalRewards;  // bronze, silver, gold
    Ref<Image> RankIcon, MedalItemIcon;
    Ref<ScoreTextAnimator> RankBonus, EventBonus, MultiBonus, MedalCount, BonusMedalCount;
    Ref<Entity> EventBonusRoot, MultiBonusRoot;
    Ref<Entity> Rewards, NoRewards;
};

}
