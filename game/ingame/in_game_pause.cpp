/*
 * Freezes and frees the run for the tutorial. A change of IsPause goes to Hold, which sets the
 * action speed of heroes and enemies to 0 or 1 and forbids or gives back control. When a pause
 * ends while CanPlayRush is set, the first rush begins with its sound and the stored callback.
 * Initialize has to come first, since Hold and TutorialRushStart use the run it stores.
 */
#include "game/ingame/in_game_pause.h"

#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

void InGamePause::Initialize(RunCoordinator& run, Function<void(const InGameEvents::AlloutParameter&)> startRush)
{
    if (_run) return;
    _run = &run;
    _startRush = std::move(startRush);
    IsPause.Changes()
        .Subscribe([this](bool isPause) {
            Hold(isPause);
            // The exchange stands last, so IsFirstRush is used up only when a pause ends with a
            // rush waiting; a pause without one leaves it for later.
            if (isPause || !CanPlayRush || !std::exchange(IsFirstRush, false)) return;
            TutorialRushStart();
        })
        .AddTo(life);
}

void InGamePause::Hold(bool isPause) const
{
    const float speed = isPause ? 0.0f : 1.0f;
    _run->IsStopMotion.Set(isPause);
    for (const auto& player : _run->Players()) {
        if (!player) continue;
        for (const auto& character : player->AllCharacter()) {
            character->Weight().SetActionSpeed(speed);
            character->FrontMotionController().SetActionSpeed(speed);
        }
    }
    _run->PlayerControlForbid(RunHolder::Lesson, isPause);
    for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
        if (const auto motions = enemy->MotionController()) motions->SetActionSpeed(speed);
    }
}

void InGamePause::TutorialRushStart() const
{
    _run->PlaySFX("se_character_common_action_beat_up_trigger");
    if (_startRush) _startRush(RushParam);
}

}
