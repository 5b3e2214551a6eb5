#include <cmath>

#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// A children's game. He counts with his eyes covered, then he looks up. Whoever swipes while he looks is seen, and the
// lane where he is then gets hot. Each member plays it for himself.
class PeekAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData&) override { return Play(); }
    Flow<bool> Play();

    std::string PeekActionName, SeenActionName;
    std::string CalmActionName;  // nobody has moved
    Ref<LaneAttackAction> Blow;
    SFXParam PeekSFXParam, SeenSFXParam;
    float GraceTime = 0.3f;  // in which a last step still counts as before
    float PeekTime = 1.5f;
};

FIELDS(PeekAction, BASE(AttackAction), PeekActionName, SeenActionName, CalmActionName, Blow, PeekSFXParam, SeenSFXParam,
       GraceTime, PeekTime)

Flow<bool> PeekAction::Play()
{
    PlayAttackSFX(ActionSFXParam);
    co_await PlayAndWait(ActionName, 1);
    PlayAttackSFX(PeekSFXParam);
    View()->PlayAction(PeekActionName, 1);
    co_await Timer(GraceTime);

    const auto party = RunCoordinator::Instance().MyPlayer();
    const auto lane = [&party] {
        const float target = party->LaneMovement().CurrentCoord().x;  // the step itself takes a moment
        return static_cast<int>(std::floor(target / LaneWidth)) + 2;
    };
    const int before = lane();
    bool wasGrounded = party->IsGrounded(), isSeen = false;
    for (float since = GraceTime; since < PeekTime && !isSeen; since += Time().delta) {
        co_await NextFrame();
        const bool jumps = wasGrounded && !party->IsGrounded();
        wasGrounded = party->IsGrounded();
        isSeen = jumps || lane() != before;
    }
    if (!isSeen) {
        co_await PlayAndWait(CalmActionName, 1);
        co_return true;
    }
    PlayAttackSFX(SeenSFXParam);
    View()->PlayAction(SeenActionName, 1);
    co_await Blow->StrikeLanes({lane()});
    co_return true;
}

}
