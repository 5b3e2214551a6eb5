#pragma once

#include "game/data/event_results.h"
#include "game/result/score_text_animator.h"

namespace Orvane {

// What a run up the tower has scored, and where the player stands with it.
class TrialTowerScoreResult : public BrindleBehaviour {
public:
    Ptr<Sequence> ShowResult(const Server::TowerEventResult& result, bool isTokenEnough);

private:
    Ref<Entity> ScoreView, TokenNotEnough, EventBonusCell, MultiBonusCell;
    Ref<ScoreTextAnimator> BaseScore, TimeBonus, EventBonus, MultiBonus, GetScore, TotalScore, ScoreRanking;
};

// His hardest rush. A team's blow is nobody's own, and one that wasn't paid doesn't count.
class TrialTowerDamageResult : public BrindleBehaviour {
public:
    Ptr<Sequence> ShowResult(const TowerResultData& result, bool isTeamPlay, bool isTokenEnough);

    static std::string NoCalcReasonOf(bool isTeamPlay, bool isTokenEnough);  // empty if it counts

private:
    Ref<ScoreTextAnimator> HighScore, TotalHighScore, DamageRanking;
    Ref<Entity> NewRecordIcon, RankingView, NoRankingCalcView;
    Ref<Label> NoCalcReason;
};

}
