#include <algorithm>
#include <utility>

#include "engine/rx/time.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

// What a boss carries burns, and the skill of a hero of water puts it out. As soon as he has ended what he does, he
// sees it, and has nothing else in mind until it burns again.
class Candle final : public BrindleBehaviour {
private:
    void OnUpdate() override
    {
        const bool rainedBefore = std::exchange(_rains, Rains());
        if (_rains && !rainedBefore && !_isOut) _seeing = GoOut().Subscribe([](Unit) {});
    }

    static bool Rains()
    {
        return std::ranges::any_of(RunCoordinator::Instance().Players(), [](const auto& party) {
            return party && party->CurrentCharacter().IsActivatingSkill().Value() &&
                   party->CurrentCharaAttribute().Value() == Models::Attributes::Water;
        });
    }

    Flow<Unit> GoOut()
    {
        const auto boss = GetInParent<CustomizableBehaviour>();
        _isOut = true;
        boss->Distract(true);
        const Scoped end(Subscription::Of([this, boss] {
            if (boss) boss->Distract(false);
            _isOut = false;
        }));
        const auto minds = [boss] { return boss->IsInterruptableState() && !boss->EnemyController().IsDead(); };
        co_await Timer(FallTime);
        while (minds() && boss->IsBusy()) co_await NextFrame();
        const auto figure = boss->MotionController();
        if (!minds() || !figure->PlayAction(Motion, 1)) co_return;
        PlaySFX(OutSFXParam, life);
        co_await Timer(figure->GetActionDuration(Motion));
    }

    std::string Motion;
    SFXParam OutSFXParam;
    float FallTime = 0.5f;  // from a skill's beginning until its rain is there
    bool _rains = false, _isOut = false;
    SerialSubscription _seeing;
};

FIELDS(Candle, Motion, OutSFXParam, FallTime)

}
