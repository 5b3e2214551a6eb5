/*
 * Feeds the quest menu with the floors of the tower named in the transition data. Load keeps the
 * floor rows and fills the heading, SetLastQuest sends the quests out with the one selected last,
 * and Show looks up the hint. Until Load has run there are no floors, so both the quests and the
 * hint stay empty.
 */
#include "game/events/trialtower/trial_tower_quest_list.h"

#include <algorithm>

#include "framework/core/exceptions.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_helper.h"
#include "game/events/trialtower/trial_tower.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(TrialTowerQuestList, NameLabel, HintText, CompleteImage, StageClearSprite, CompleteSprite)

Stream<Unit> TrialTowerQuestList::Load(const TransitionData& data)
{
    return Defer([this, id = data.Data.at("TowerID")] {
        // Reads the table without waiting for it, so it must be loaded by now; OpenFloors in the
        // tower menu awaits it before the transition.
        const auto* row = MasterHelper::GetMaster<Models::TowerCatalogue>("TWRCatalogue")->GetTower(id);
        if (!row) throw KeyNotFoundException("there is no tower " + id);
        _floorMasters = row->GetFloors();
        // Built only for its name and status, and dropped at the end of the lambda.
        const TrialTower tower(*row, OrvaneDateTime::Now());
        NameLabel->SetText(tower.Name);
        CompleteImage->Self().SetActive(tower.CompleteStatus != TowerCompleteStatus::None);
        CompleteImage->SetPicture(tower.CompleteStatus == TowerCompleteStatus::AllComplete ? CompleteSprite
                                                                                           : StageClearSprite);
        return ReturnUnit();
    });
}

void TrialTowerQuestList::Initialize(Orvane::ButtonBlock&)
{
    TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::QuestSelect).Subscribe().AddTo(this);
    SetLastQuest();
}

void TrialTowerQuestList::OnEnable()
{
    auto& sound = SoundPlayer::Instance();
    if (!sound.IsPlayingBGM("bgm_home")) sound.PlayBGM("bgm_home");
    SetLastQuest();
}

// Called from both Initialize and OnEnable, because a Subject doesn't keep a value for those who
// subscribe later. An empty ID tells that no quest was selected before.
void TrialTowerQuestList::SetLastQuest()
{
    Quests quests;
    for (const auto& floor : _floorMasters) {
        if (const auto quest = floor.GetQuest()) quests.push_back(quest);
    }
    const auto& last = gv::Instance().SelectedQuest;
    _selectedLastQuest.OnNext({std::move(quests), last ? last->ID : ""});
}

void TrialTowerQuestList::Show(const Quest::Models::Quest& quest)
{
    const auto floor = std::ranges::find(_floorMasters, quest.Master->ID, &Models::TrialTowerFloor::QuestID);
    // A quest that belongs to none of the floors clears the hint, so that the one from the quest
    // before doesn't stay.
    HintText->SetText(floor == _floorMasters.end() ? "" : floor->Hint);
}

}
