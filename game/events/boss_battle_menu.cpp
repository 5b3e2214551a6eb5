/*
 * Draws a boss battle's top screen out of the missions and scores in the shared state. OpenGoals
 * picks the open missions of one condition and sorts them by target; the two public lists rest on
 * it, and the reward dialogs read them as well. The sum of the event is drawn in OnShow, while the
 * best score follows SelectedQuest through the subscription made in OnBegin. Both drawings take
 * the first unclaimed goal as the next one, so they depend on that order.
 */
#include "game/events/boss_battle_menu.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/events/boss_battle_rewards.h"
#include "game/events/leaderboard_window.h"
#include "game/state/gv.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/common_sprite.h"

namespace Orvane {

FIELDS(BossBattleMenu, BASE(EventBase), Boss, MyBigScore, TotalScoreText, NextTargetScore, NoRank, RankImage,
       RankReward, RankRewardClearImage, TotalScoreButton, RankRewardButton, LeaderboardButton, TotalScoreRewardDialog,
       RankRewardDialog, LeaderboardWindow)

namespace {

// One moment is taken for the whole list, so no two missions are judged by different clocks.
// Targets of 3000, 1000 and 2000 come out as 1000, 2000, 3000; goals with equal targets keep the
// order they had.
template<class Test> MissionList OpenGoals(MissionCondition kind, Test test)
{
    const auto now = OrvaneDateTime::Now();
    MissionList goals;
    std::ranges::copy_if(gv::Instance().Missions, std::back_inserter(goals), [&](const auto& mission) {
        return EventBase::IsEventMission(*mission, kind, now) && test(*mission->MissionMaster);
    });
    std::ranges::stable_sort(goals, {}, [](const auto& goal) { return goal->MissionMaster->ClearConditionCount; });
    return goals;
}

bool IsClaimed(const std::shared_ptr<const MissionData>& mission)
{
    return mission->UserMission.MissionStatus() == MissionState::Claimed;
}

}

MissionList HighestScoreMissions(const std::string& questID)
{
    return OpenGoals(MissionCondition::BestScore,
                     [&](const Models::Mission& goal) { return goal.ClearConditionParam3 == questID; });
}

MissionList TotalScoreMissions(const Models::GameEvent& event)
{
    return OpenGoals(MissionCondition::TotalScore,
                     [&](const Models::Mission& goal) { return goal.EventID == event.ID; });
}

void BossBattleMenu::OnShow()
{
    Boss->SetFigure(CurrentEvent().BossBattleEvent.BossEnemyID);
    MissionOnEnable();
    UpdateTotalScore();
}

void BossBattleMenu::OnBegin()
{
    Bind(TotalScoreButton, MenuButtonType::Common, [this] { return TotalScoreRewardDialog->Open(); });
    Bind(RankRewardButton, MenuButtonType::Common, [this] { return RankRewardDialog->Open(); });
    Bind(LeaderboardButton, MenuButtonType::Common, [this] { return LeaderboardWindow->Open(CurrentEvent()); });
    SelectedQuest.Subscribe([this](const Models::EventQuest&) { UpdateHighestScore(); }).AddTo(this);
}

// The prize shown is that of the first unclaimed goal, else of the highest one, else there is
// none.
void BossBattleMenu::UpdateHighestScore()
{
    const auto& quest = SelectedQuest.Value().QuestID;
    const auto goals = HighestScoreMissions(quest);
    const auto next = std::ranges::find_if_not(goals, IsClaimed);
    RankRewardClearImage->SetActive(next == goals.end());
    const auto* shown = next != goals.end() ? next->get() : goals.empty() ? nullptr : goals.back().get();
    // The conditional makes a temporary, which this reference keeps alive to the end of the
    // method.
    const auto& reward = shown ? shown->MissionMaster->MissionReward : nullptr;
    RankReward->SetActive(reward && !reward->ItemDatas.empty());
    if (RankReward->Self().IsActiveSelf()) {
        const auto& item = reward->ItemDatas.front();
        RankReward->Initialize(item.ItemID, item.Type, item.ItemCount, true, true);
    }

    const auto& all = gv::Instance().CurrentUser.Score.HighScores;
    const auto ofEvent = all.find(CurrentEvent().ID);
    const bool hasScore = ofEvent != all.end() && ofEvent->second.Scores.contains(quest);
    NoRank->SetActive(!hasScore);
    RankImage->Self().SetActive(hasScore);
    // From here on the event's entry is known to exist, which the lookups below need.
    if (!hasScore) return MyBigScore->SetText("ー");
    MyBigScore->SetText(FormatNumber(ofEvent->second.Scores.at(quest), "000,000,000"));
    const auto claimed = static_cast<int>(std::ranges::count_if(goals, IsClaimed));
    // Pictures count from 0: three claimed goals give picture 2, and both none and one give
    // picture 0.
    RankImage->SetPicture(CommonSprite::GetEventRank(std::max(claimed - 1, 0)));
}

void BossBattleMenu::UpdateTotalScore()
{
    const auto total = TotalScoreOf(CurrentEvent());
    TotalScoreText->SetText(FormatNumber(total, "#,0"));
    const auto goals = TotalScoreMissions(CurrentEvent());
    const auto next = std::ranges::find_if_not(goals, IsClaimed);
    // With a target of 5000 and a total of 3200 this reads 1,800.
    NextTargetScore->SetText(
        next == goals.end() ? "-" : FormatNumber((*next)->MissionMaster->ClearConditionCount - total, "#,0"));
}

}
