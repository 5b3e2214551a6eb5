#include "game/bosses/flattens.h"

#include "engine/rx/time.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Who is struck leaves the ground, else he would never land. He hardly gets up from it.
void LieFlat(PlayerController& party, float seconds)
{
    constexpr float rise = 0.05f;
    party.CurrentCharacter().Weight().Flatten(seconds);
    Timer(rise)
        .Subscribe([struck = Ref<PlayerController>(&party)](std::int64_t) {
            if (!struck || struck->IsGrounded() || !struck->Movement().UseGravity()) return;
            struck->Movement().SetUseGravity(false);  // so a rise ends
            struck->Movement().SetUseGravity(true);
        })
        .AddTo(&party);
}

// What comes down on a party and is heavy. It is there only as long as it strikes.
class Flattens final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        RunCoordinator::Instance()
            .Events.DamageEvent
            .Subscribe([this](const InGameEvents::DamageEventParam& hit) {
                if (Self().IsActive() && hit.IsActiveKnockBack && hit.Sender) LieFlat(*hit.Sender, FlatTime);
            })
            .AddTo(this);
    }

    float FlatTime = 0.6f;
};

FIELDS(Flattens, FlatTime)

}
