/*
 * Builds the motions for two results of a tower run, its score and its rush damage. Both switch
 * their views at once, append counts for the values that apply, and close with the rank, which is
 * appended even when the counts are left out. The sequence is returned to the caller and isn't
 * empty in either case.
 */
#include "game/result/trial_tower_results.h"

#include "engine/core/text.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(TrialTowerScoreResult, ScoreView, TokenNotEnough, EventBonusCell, MultiBonusCell, BaseScore, TimeBonus,
       EventBonus, MultiBonus, GetScore, TotalScore, ScoreRanking)
FIELDS(TrialTowerDamageResult, HighScore, TotalHighScore, DamageRanking, NewRecordIcon, RankingView, NoRankingCalcView,
       NoCalcReason)

namespace {

constexpr float seconds = 0.5f;

void CountUp(Sequence& sequence, const Ref<ScoreTextAnimator>& view, std::int64_t score)
{
    // Blank until its turn, since the sequence may have other counts to play first.
    view->SetText("");
    sequence.Append(view->GetScoreUpAnimation(0, score, "{0:#,0}", seconds));
}

void ShowRank(Sequence& sequence, const Ref<ScoreTextAnimator>& view, int rank)
{
    view->SetText("");
    // The text waits in a callback so that the rank isn't given away before the counts have ended.
    // Rank 0 is written as a dash, and 1234 as 1,234.
    sequence.AppendCallback([view, rank] {
        view->SetText((rank == 0 ? "-" : FormatNumber(rank, "#,0")) + "<size=40>位</size>");
        SoundPlayer::Instance().PlaySFX("se_ui_rank_up");
    });
    sequence.Append(view->GetScaleAnimation());
}

}

Ptr<Sequence> TrialTowerScoreResult::ShowResult(const Server::TowerEventResult& result, bool isTokenEnough)
{
    const auto& score = result.Score;
    ScoreView->SetActive(isTokenEnough);
    TokenNotEnough->SetActive(!isTokenEnough);
    // A bonus of zero hides its cell, and the same test below leaves out its count, so that no
    // time passes on a hidden cell.
    EventBonusCell->SetActive(score.EventBonus > 0);
    MultiBonusCell->SetActive(score.MultiBonus > 0);
    const auto sequence = Sequence::Make(this);
    // Four counts of half a second come before the rank, 2 seconds in all, or 3 with both bonuses.
    if (isTokenEnough) {
        CountUp(*sequence, BaseScore, score.BaseScore);
        CountUp(*sequence, TimeBonus, score.ClearTimeBonus);
        if (score.EventBonus > 0) CountUp(*sequence, EventBonus, score.EventBonus);
        if (score.MultiBonus > 0) CountUp(*sequence, MultiBonus, score.MultiBonus);
        CountUp(*sequence, GetScore, score.AddScore);
        CountUp(*sequence, TotalScore, score.TotalScore);
    }
    ShowRank(*sequence, ScoreRanking, result.TotalScoreRanking.Rank);
    return sequence;
}

std::string TrialTowerDamageResult::NoCalcReasonOf(bool isTeamPlay, bool isTokenEnough)
{
    // Team play is tested first, so a team's run without enough tokens gives the team as its
    // reason.
    if (isTeamPlay) return "協力プレイで出したラッシュダメージは、\nラッシュダメージランキングの対象外です";
    return isTokenEnough ? "" : "トークンが不足していた為、\nラッシュダメージランキングの対象外です";
}

Ptr<Sequence> TrialTowerDamageResult::ShowResult(const TowerResultData& result, bool isTeamPlay, bool isTokenEnough)
{
    const auto& ranking = result.Result.BestRushDamageRanking;
    const auto reason = NoCalcReasonOf(isTeamPlay, isTokenEnough);
    // The empty reason is the sign that the run counts. It chooses the view here and whether the
    // counts are appended below.
    RankingView->SetActive(reason.empty());
    NoRankingCalcView->SetActive(!reason.empty());
    NoCalcReason->SetText(reason);
    // Has to be reset here, as an earlier call may have left it on; the callback below switches it
    // on once both counts have ended.
    NewRecordIcon->SetActive(false);
    const auto sequence = Sequence::Make(this);
    if (reason.empty()) {
        CountUp(*sequence, HighScore, result.RushDamage);
        CountUp(*sequence, TotalHighScore, ranking.Score);
        // A tie is no record: 500 after 500 shows no icon, 501 does.
        if (ranking.Score > ranking.BeforeScore) {
            sequence->AppendCallback([this] {
                NewRecordIcon->SetActive(true);
                SoundPlayer::Instance().PlaySFX("se_ui_rank_up");
            });
        }
    }
    ShowRank(*sequence, DamageRanking, ranking.Rank);
    return sequence;
}

}
