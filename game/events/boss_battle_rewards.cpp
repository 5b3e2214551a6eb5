/*
 * Fills the two prize lists of a boss battle: one row for each open goal, cloned from a template.
 * Each dialog's Open puts its work off until someone subscribes, clears the old rows, asks the
 * menu's mission lists for the goals and fills a row from each, and then lets the base open the
 * window. Best scores are listed from the highest down. Sums are listed from the lowest up, and
 * ScrollFor turns the number of claimed ones into a scroll position.
 */
#include "game/events/boss_battle_rewards.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/data/master_loader.h"
#include "game/data/mission_data.h"
#include "game/data/models/quest.h"
#include "game/events/boss_battle_menu.h"
#include "game/events/current_event.h"
#include "game/events/quest_difficulty_appearance.h"
#include "game/state/gv.h"
#include "game/ui/common_sprite.h"

namespace Orvane {

FIELDS(BossBattleHighestScoreRewardNode, RankImage, ScoreText, ItemIcon, ClaimedBlank)
FIELDS(BossBattleTotalScoreRewardNode, RequiredScore, ItemIcons, ClaimedBlank)

namespace {

bool IsClaimed(const MissionData& mission) { return mission.UserMission.MissionStatus() == MissionState::Claimed; }

// The slots are fixed and the gifts vary: with three slots and two gifts the third slot is hidden,
// and gifts beyond the last slot aren't shown.
void ShowGifts(const std::vector<Ref<GiftSlot>>& slots, const std::vector<Gift>& gifts)
{
    for (std::size_t i = 0; i < slots.size(); ++i) {
        slots[i]->SetActive(i < gifts.size());
        if (i < gifts.size()) slots[i]->Show(gifts[i]);
    }
}

}

std::int64_t TotalScoreOf(const Models::GameEvent& event)
{
    const auto& totals = gv::Instance().CurrentUser.Score.TotalScores;
    const auto found = totals.find(event.ID);
    // A player without an entry for the event has scored nothing yet.
    return found == totals.end() ? 0 : found->second;
}

// With 3 of 10 claimed it gives 1 - 3/10 = 0.7. When all are claimed, or the list is empty, it
// returns the top before anything is divided.
float ScrollFor(int claimed, int count)
{
    const auto all = static_cast<float>(count);
    const float passed = claimed < count ? static_cast<float>(claimed) : 0;
    if (passed == 0) return 1;
    // Past the middle the way is shorter: 6 of 10 gives 1 - 6/7.5 = 0.2, and 8 of 10 would pass
    // the end, so it is cut to 0. The length stays above zero, for the shortest list that gets
    // here has three goals, two of them claimed, and leaves 0.5.
    const float length = passed > all / 2 ? all - 2.5f : all;  // the last ones stand together
    return 1 - std::min(passed / length, 1.0f);
}

void BossBattleHighestScoreRewardNode::Initialized(const MissionData& mission, int rank)
{
    RankImage->SetPicture(CommonSprite::GetEventRank(rank));
    ScoreText->SetText(mission.MissionMaster->Name);
    ShowGifts(ItemIcon, Gift::Of(*mission.MissionMaster));
    ClaimedBlank->SetActive(IsClaimed(mission));
}

void BossBattleTotalScoreRewardNode::Initialize(const MissionData& mission)
{
    RequiredScore->SetText(FormatNumber(mission.MissionMaster->ClearConditionCount, "#,0"));
    ShowGifts(ItemIcons, Gift::Of(*mission.MissionMaster));
    ClaimedBlank->SetActive(IsClaimed(mission));
}

namespace Models {

FIELDS(HighestScoreRewardDialog, BASE(DialogBase), CloseButton1, CloseButton2, QuestName, EndDate, CurrentDifficulty,
       RankRewardParent, RankRewardTemplate, BossBattle)
FIELDS(TotalScoreDialog, BASE(DialogBase), CloseButton1, CloseButton2, TotalScore, EndDate, RewardNodeParent,
       RewardNodeTemplate, ScrollStatus)

void HighestScoreRewardDialog::OnStart()
{
    BindClose(CloseButton1, MenuButtonType::CloseWindow, Cause::Complete);
    BindClose(CloseButton2, MenuButtonType::CloseWindow, Cause::Complete);
}

Stream<Unit> HighestScoreRewardDialog::Open()
{
    return Defer([this] {
        // Read at each opening, so the list belongs to the quest that is chosen at that moment.
        const auto chosen = BossBattle->SelectedQuest.Value();
        const auto quest = MasterLoader::GetMaster<QuestCatalogue>("QSTCatalogue")->GetQuest(chosen.QuestID);
        QuestName->SetText(quest ? quest->Name : "");
        EndDate->SetText(EndOf(*gv::Instance().CurrentEvent));
        QuestDifficultyAppearance::ShowSkulls(CurrentDifficulty, chosen.Difficulty);

        // The window can be opened again, and without this its rows would pile up.
        DestroyChildren(*RankRewardParent);
        auto goals = HighestScoreMissions(chosen.QuestID);
        std::ranges::reverse(goals);
        // The highest goal gets rank 6 and each one below it one less. Seven goals end at 0, which
        // agrees with the menu, where the third claimed goal shows picture 2. With fewer goals the
        // count still starts at 6.
        int rank = Boss_Battle_Highest_Rank;
        for (const auto& goal : goals) {
            TemplateFactory::Clone<BossBattleHighestScoreRewardNode>(*RankRewardTemplate,
                                                                     {.parent = RankRewardParent.Get()})
                ->Initialized(*goal, rank--);
        }
        return DialogBase::Open();
    });
}

void TotalScoreDialog::OnStart()
{
    BindClose(CloseButton1, MenuButtonType::CloseWindow, Cause::Complete);
    BindClose(CloseButton2, MenuButtonType::CloseWindow, Cause::Complete);
}

Stream<Unit> TotalScoreDialog::Open()
{
    return Defer([this] {
        const auto& event = *gv::Instance().CurrentEvent;
        EndDate->SetText(EndOf(event));
        TotalScore->SetText(FormatNumber(TotalScoreOf(event), "#,0"));

        DestroyChildren(*RewardNodeParent);
        // Left in rising order, as ScrollFor takes the claimed ones to be at the top.
        const auto goals = TotalScoreMissions(event);
        for (const auto& goal : goals) {
            TemplateFactory::Clone<BossBattleTotalScoreRewardNode>(*RewardNodeTemplate,
                                                                   {.parent = RewardNodeParent.Get()})
                ->Initialize(*goal);
        }
        const auto claimed = std::ranges::count_if(goals, [](const auto& goal) { return IsClaimed(*goal); });
        const float position = ScrollFor(static_cast<int>(claimed), static_cast<int>(goals.size()));
        // Set at once for the first sight, and again below when the rows count towards the length.
        ScrollStatus->SetVerticalPosition(position);
        Alarm::Delay(2)  // the list has its length by then
            .Subscribe([this, position](Unit) { ScrollStatus->SetVerticalPosition(position); })
            .AddTo(this);
        return DialogBase::Open();
    });
}

}

}
