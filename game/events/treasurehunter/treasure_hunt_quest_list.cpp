/*
 * Collects the quests of treasure hunts that are open now and sends them, with the ID of the last
 * selected quest, when Initialize is called.
 */
#include "game/events/treasurehunter/treasure_hunt_quest_list.h"

#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/event.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(TreasureHuntQuestList)

AbstractQuestList::Quests TreasureHuntQuestList::GetTreasureHuntQuest()
{
    Quests quests;
    const auto now = OrvaneDateTime::Now();
    for (const auto& event : gv::Instance().CurrentEvents) {
        // Both ends count as open.
        const bool isOpen = event->StartDate <= now && now <= event->AchievableEndDate;
        if (event->EventType != Models::GameEventType::TreasureHunter || !isOpen) continue;
        for (const auto& one : event->TreasureHunterEvent.QuestData) {
            if (const auto quest = gv::Instance().GetQuestByID(one.QuestID)) quests.push_back(quest);
        }
    }
    return quests;
}

void TreasureHuntQuestList::Initialize(Orvane::ButtonBlock&)
{
    const auto& last = gv::Instance().SelectedQuest;
    // A Subject keeps nothing for latecomers, so listeners must have subscribed before this.
    _onSelectedLastQuest.OnNext({GetTreasureHuntQuest(), last ? last->ID : ""});
}

void TreasureHuntQuestList::OnEnable()
{
    auto& sound = SoundPlayer::Instance();
    // Music that is already playing isn't started again from its beginning.
    if (!sound.IsPlayingBGM("bgm_treasure_1")) sound.PlayBGM("bgm_treasure_1");
}

}
