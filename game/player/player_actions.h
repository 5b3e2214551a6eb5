#pragma once

#include <optional>

#include "game/player/player_part.h"
#include "game/run/in_game_events.h"

namespace Orvane {

class Character;
class PlayerMovement;

// What a party does on its player's word, and the blows that it strikes by itself. Its own device decides; then all
// members do the same.
class PlayerActions : public PlayerPart {
public:
    void Begin() override;
    void ForceLaneMove(LaneGroupAnchor::Direction direction);  // a skill's will: without rest or blow
    void ForceJump();                                          // something throws it up
    void Landing() const;

    // ---- To all members. The index is the character's in the party
    void ChangeLaneLeft(std::int32_t characterIndex);
    void ChangeLaneRight(std::int32_t characterIndex);
    void AttackLeft(std::int32_t characterIndex);
    void AttackRight(std::int32_t characterIndex);
    void Jump(std::int32_t characterIndex);
    void AttackJump(std::int32_t characterIndex);
    void AttackGround(std::int32_t characterIndex);
    void ForceChangeLane(std::int32_t laneIndex);

protected:
    void OnUpdate() override;

private:
    using Direction = InGameEvents::InputDirection;

    void OnSwipe(Direction direction);
    bool MeansJump() const;  // a swipe up
    void Sidestep(Direction direction);
    void OnJumpRequest();
    bool IsBusy() const;
    bool IsUnableToControlByState() const;
    bool CanStrike() const;
    void AttackByItself();
    void ResetLane();

    void ChangeLane(LaneGroupAnchor::Direction direction);
    void JumpAction(std::int32_t characterIndex, bool isAttack);

    float LaneChangeCoolTime = 0.1f;
    float _laneRest = 0;                  // until the next change of lane
    std::optional<Direction> _nextSwipe;  // that came too early, and waits for it; also until he is no longer busy
    float _jumpPatience = 0;  // a jump asked for in a skill or just before landing still waits so long for the ground
};

}
