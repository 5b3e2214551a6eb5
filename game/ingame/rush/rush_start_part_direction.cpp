/*
 * Shows the places of those who rush, starts their launch action and hides itself when the
 * animation has ended. A team gets a place for each member by index, a single player one for each
 * hero of his party.
 */
#include "game/ingame/rush/rush_start_part_direction.h"

#include "engine/animation/animator.h"
#include "game/ingame/rush/rush_hero.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(RushStartPartDirection, PositionList, Animator)

void RushStartPartDirection::EnableCharaCutIn()
{
    PlayToEnd(Animator, "BossRushStart").Subscribe([this](Unit) { SetActive(false); }).AddTo(this);
    ShowLeaders();
    for (const auto& hero : PositionList) hero->Play("launch_home");
}

void RushStartPartDirection::ShowLeaders() const
{
    // Show switches a place on again, so those without a player stay hidden.
    for (const auto& hero : PositionList) hero->SetActive(false);
    const auto& players = RunCoordinator::Instance().Players();
    if (players.size() == 1 && players.front()) return ShowParty(*players.front());
    for (const auto& player : players) {
        // A missing player gets an index past the end, which the next test drops.
        const auto index = player ? static_cast<std::size_t>(player->MemberIndex()) : PositionList.size();
        if (index < PositionList.size()) PositionList[index]->Show(*player);
    }
}

void RushStartPartDirection::ShowParty(const PlayerController& player) const
{
    std::size_t next = 0;
    for (const auto& hero : player.AllCharacter()) {
        if (next < PositionList.size()) PositionList[next++]->Show(player, *hero);
    }
}

}
