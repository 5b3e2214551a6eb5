#include "game/ingame/rush/rush_start_part_direction.h"

#include "engine/animation/animator.h"
#include "game/ingame/rush/rush_hero.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(RushStartPartDirection, PositionList, Animator)

void RushStartPartDirection::EnableCharaCutIn()
{
    for (const auto& hero : PositionList) hero->SetActive(false);
    PlayToEnd(Animator, "BossRushStart").Subscribe([this](Unit) { SetActive(false); }).AddTo(this);
    for (const auto& player : RunCoordinator::Instance().Players()) {
        const auto index = player ? static_cast<std::size_t>(player->MemberIndex()) : PositionList.size();
        if (index >= PositionList.size()) continue;
        PositionList[index]->Show(*player);
        PositionList[index]->Play("launch_home");
    }
}

}
