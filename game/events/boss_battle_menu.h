#pragma once

#include "engine/ui/paper_figure.h"
#include "game/events/event_base.h"

namespace Orvane {

class CommonItemIcon;
class LeaderboardWindow;

namespace Models {
class HighestScoreRewardDialog;
class TotalScoreDialog;
}

using MissionList = std::vector<std::shared_ptr<const MissionData>>;

// The goals of a boss battle are missions: for the best score of a quest, and for the sum of the whole event. Those
// that are open now, the nearest first.
MissionList HighestScoreMissions(const std::string& questID);
MissionList TotalScoreMissions(const Models::GameEvent& event);

// A boss battle's top screen: the player's scores, what the next ones bring, and who stands before him.
class BossBattleMenu : public EventBase {
public:
    BossBattleMenu() : EventBase(Models::GameEventType::BossBattle, Models::TipsSceneID::BossBattleEvent) {}

protected:
    void OnShow() override;
    void OnBegin() override;

private:
    void UpdateHighestScore();
    void UpdateTotalScore();

    Ref<PaperFigure> Boss;
    Ref<Label> MyBigScore, TotalScoreText, NextTargetScore;
    Ref<Entity> NoRank;
    Ref<Image> RankImage;
    Ref<CommonItemIcon> RankReward;  // the next one, or the last if all are taken
    Ref<Entity> RankRewardClearImage;
    Ref<Button> TotalScoreButton, RankRewardButton, LeaderboardButton;
    Ref<Models::TotalScoreDialog> TotalScoreRewardDialog;
    Ref<Models::HighestScoreRewardDialog> RankRewardDialog;
    Ref<Orvane::LeaderboardWindow> LeaderboardWindow;
};

}
