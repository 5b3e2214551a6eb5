/*
 * Fills the result pages for boss scores, score rewards, treasure hunts and the tower. Enter calls
 * these methods by status, and the part of _result that belongs to the page must hold a value by
 * then. Some pages keep NextButton blocked until their figures are complete, through HoldUntil or
 * PlayToTheEnd; those that use Play can be left at once.
 */
#include <algorithm>

#include "engine/core/text.h"
#include "framework/rx/alarm.h"
#include "game/data/master_loader.h"
#include "game/data/mission_data.h"
#include "game/data/models/mission.h"
#include "game/data/models/score.h"
#include "game/data/models/stage.h"
#include "game/result/result_menu.h"
#include "game/result/result_reward_dialog.h"
#include "game/result/treasure_hunt_star_result.h"
#include "game/result/trial_tower_results.h"
#include "game/state/gv.h"

// The pages that only events have.
namespace Orvane {

namespace {

// A whole number: "x2". The service reckons in percent, of which the table has only whole hundreds.
int DifficultyRate()
{
    const auto master = MasterLoader::GetMaster<Models::Score>("SCRCatalogue");
    const auto& stage = gv::Instance().SelectedStage;
    if (!master || master->Data.DifficultyRate.empty() || !stage) return 1;
    const auto& rates = master->Data.DifficultyRate;
    // Difficulty counts from 1 and is clamped to the table: with rates {100, 200, 300} a
    // difficulty of 5 becomes 3, reads 300 and gives 3.
    return rates[static_cast<std::size_t>(std::clamp(stage->Difficulty, 1, static_cast<int>(rates.size()))) - 1] / 100;
}

}

void ResultMenu::ShowBossScore()
{
    ShowOnly(BossPage);
    const auto& score = *_result->BossResult;
    const int rate = DifficultyRate();
    const auto total = (score.BaseScore + score.ClearTimeScore) * rate;
    const int rank = RankOf(total);
    ScoreText->SetText(FormatNumber(score.BaseScore, "#,0"));
    TimeBonusText->SetText(Format("+{0:#,0}", score.ClearTimeScore));
    DifficultyText->SetText(Format("x{0}", rate));
    TotalText->SetText(FormatNumber(total, "#,0"));
    if (rank < static_cast<int>(RankSprites.size())) RankImage->SetPicture(RankSprites[static_cast<std::size_t>(rank)]);
    NewRecordObject->SetActive(false);

    const auto& state = gv::Instance();
    const auto& all = state.CurrentUser.Score.HighScores;
    const auto ofEvent = state.CurrentEvent ? all.find(state.CurrentEvent->ID) : all.end();
    // Without a total or a stored score for this event and quest there is no record to mark. A
    // stored best equal to the total still counts as one.
    if (total == 0 || ofEvent == all.end()) return;
    const auto best = ofEvent->second.Scores.find(_result->Quest->ID);
    if (best == ofEvent->second.Scores.end() || best->second > total) return;
    const auto shown = Alarm::Timer(1).Map([this](std::int64_t) {
        NewRecordObject->SetActive(true);
        return Unit{};
    });
    HoldUntil(shown);
}

// By the last mission for this quest's score that the total goes beyond.
int ResultMenu::RankOf(std::int64_t total) const
{
    int place = 0;
    int rank = 0;
    for (const auto& mission : gv::Instance().Missions) {
        const auto& master = *mission->MissionMaster;
        if (master.ClearConditionType != MissionCondition::BestScore ||
            master.ClearConditionParam3 != _result->Quest->ID) {
            continue;
        }
        // The last mission passed wins, so the order of Missions matters. With counts 100, 500 and
        // 1000 a total of 600 gives rank 1; a total of 500 gives 0, since reaching a count isn't
        // enough. Rank 0 also stands for none passed.
        if (master.ClearConditionCount < total) rank = place;
        ++place;
    }
    return rank;
}

void ResultMenu::ShowScoreRewards(const char* title, const std::vector<AnyItem>& rewards, Status next)
{
    // With nothing to show, the status moves on at once; if both lists are empty, the player goes
    // from the score straight to the rewards.
    if (rewards.empty()) return _currentResultStatus.Set(next);
    ShowOnly(ScoreRewardPage);
    Play(ScoreRewardDialog->Show(title, {}, rewards));
}

void ResultMenu::ShowTreasures()
{
    ShowOnly(TreasurePage);
    const auto& treasures = *_result->TreasureHunterResult;
    const auto event = gv::Instance().CurrentTreHunEvent();
    // A negative rank becomes a huge number here, so the size check below turns it away too and an
    // empty Sprite is passed.
    const auto rank = static_cast<std::size_t>(treasures.Rank());
    const auto& reply = _result->Respond.QuestResult;
    if (!event) return;
    const auto sequence = TreasureHuntStarResult->ShowResult(
        treasures, event->TreasureHunterEvent, rank < ClearRankSprites.size() ? ClearRankSprites[rank] : Sprite{},
        reply.IsConsumedToken);
    if (sequence) PlayToTheEnd(sequence);
}

void ResultMenu::ShowTowerScore()
{
    ShowOnly(TowerPage);
    PlayToTheEnd(
        TrialTowerScoreResult->ShowResult(_result->TowerResult->Result, _result->Respond.QuestResult.IsConsumedToken));
}

void ResultMenu::ShowTowerDamage()
{
    ShowOnly(DamagePage);
    Play(TrialTowerDamageResult->ShowResult(*_result->TowerResult, gv::Instance().IsTeamPlay,
                                            _result->Respond.QuestResult.IsConsumedToken));
}

}
