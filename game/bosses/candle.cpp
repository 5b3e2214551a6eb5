#include <algorithm>
#include <utility>

#include "game/bosses/interlude.h"
#include "game/enemies/ai/customizable_behaviour.h"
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
        _isOut = true;
        const Scoped end(Subscription::Of([this] { _isOut = false; }));
        co_await PlayInterlude(GetInParent<CustomizableBehaviour>(), FallTime, Motion,
                               [this] { PlaySFX(OutSFXParam, life); });
    }

    std::string Motion;
    SFXParam OutSFXParam;
    float FallTime = 0.5f;  // from a skill's beginning until its rain is there
    bool _rains = false, _isOut = false;
    SerialSubscription _seeing;
};

FIELDS(Candle, Motion, OutSFXParam, FallTime)

}
