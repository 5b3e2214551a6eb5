#include <algorithm>
#include <cmath>

#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/perform.h"
#include "game/data/helpers/texts.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// A children's game. He counts with his eyes covered, then he looks up. Whoever swipes while he looks is seen, and it
// gets hot there and on both sides. Whoever hasn't moved at all is somebody to whom one gives something. The game
// changes each time that he plays it, and each member plays it for himself.
class PeekAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData&) override { return Play(NextGame()); }
    std::vector<std::string> NextGame();
    Flow<bool> Play(std::vector<std::string> motions);
    Flow<bool> Look();  // whether he has seen somebody

    // Each a row of motions, with commas between. The last one is played from then on.
    std::vector<std::string> Games;
    std::string PeekActionName, SeenActionName;  // of them the one in which he looks, and what follows
    std::string CalmActionName;                  // nobody has moved
    Ref<LaneAttackAction> Blow;
    Ref<EnemySkillAction> Thanks;
    SFXParam PeekSFXParam, SeenSFXParam;
    float GraceTime = 0.45f;  // in which a last step still counts as before
    float PeekTime = 1.5f;
    std::size_t _played = 0;
};

FIELDS(PeekAction, BASE(AttackAction), Games, PeekActionName, SeenActionName, CalmActionName, Blow, Thanks,
       PeekSFXParam, SeenSFXParam, GraceTime, PeekTime)

std::vector<std::string> PeekAction::NextGame()
{
    if (Games.empty()) return {};
    return Split(Games[std::min(_played++, Games.size() - 1)], ",");
}

Flow<bool> PeekAction::Play(std::vector<std::string> motions)
{
    for (const auto& motion : motions) {
        if (motion != PeekActionName) {
            co_await PlayAndWait(motion, 1);
            continue;
        }
        if (!co_await Look()) continue;
        const auto party = RunCoordinator::Instance().MyPlayer();
        if (!party) co_return true;
        PlayAttackSFX(SeenSFXParam);
        View()->PlayAction(SeenActionName, 1);
        const int lane = static_cast<int>(std::floor(party->LaneMovement().CurrentCoord().x / LaneWidth)) + 2;
        co_await Blow->StrikeLanes({lane - 1, lane, lane + 1});
        co_return true;
    }
    View()->PlayAction(CalmActionName, 1);
    co_await Perform(*Thanks);
    co_return true;
}

Flow<bool> PeekAction::Look()
{
    PlayAttackSFX(PeekSFXParam);
    View()->PlayAction(PeekActionName, 1);
    co_await Timer(GraceTime);

    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) co_return false;
    const auto target = [&party] { return party->LaneMovement().CurrentCoord().x; };  // a step itself takes a moment
    const float before = target();
    bool wasGrounded = party->IsGrounded();
    for (float since = GraceTime; since < PeekTime; since += Time().delta) {
        co_await NextFrame();
        if (!party) co_return false;  // who leaves meanwhile is out of the game
        const bool jumps = wasGrounded && !party->IsGrounded();
        wasGrounded = party->IsGrounded();
        if (jumps || std::abs(target() - before) > LaneWidth / 2) co_return true;
    }
    co_return false;
}

}
