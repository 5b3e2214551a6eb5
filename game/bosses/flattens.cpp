#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// What comes down on a party and is heavy: whom it hurts lies flat below it. It is there only as long as it strikes.
class Flattens final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        RunCoordinator::Instance()
            .Events.DamageEvent
            .Subscribe([this](const InGameEvents::DamageEventParam& hit) {
                if (!Self().IsActive() || hit.Damage < 1 || !hit.Sender) return;
                hit.Sender->CurrentCharacter().Weight().Flatten(FlatTime);
            })
            .AddTo(this);
    }

    float FlatTime = 0.6f;
};

FIELDS(Flattens, FlatTime)

}
