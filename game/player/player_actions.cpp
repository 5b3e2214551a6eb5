#include "game/player/player_actions.h"

#include "game/combat/state_manager.h"
#include "game/motions/effect_manager.h"
#include "game/player/character.h"
#include "game/player/dash_and_brake.h"
#include "game/player/figure_weight.h"
#include "game/player/hindrances.h"
#include "game/player/leap_ahead.h"
#include "game/player/player_companions.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PlayerActions, BASE(PlayerPart), LaneChangeCoolTime)
CALLS(Owner, PlayerActions, ChangeLaneLeft, ChangeLaneRight, AttackLeft, AttackRight, Jump, AttackJump, AttackGround,
      ForceChangeLane)

namespace {

using Direction = InGameEvents::InputDirection;

Direction Mirrored(Direction direction)
{
    switch (direction) {
        case Direction::Left:
            return Direction::Right;
        case Direction::Right:
            return Direction::Left;
        case Direction::Up:
            return Direction::Down;
        case Direction::Down:
            return Direction::Up;
    }
    return direction;
}

}

void PlayerActions::Begin()
{
    if (IsRemote()) return;
    auto& events = Run().Events;
    events.SwipeEvent.Subscribe([this](Direction direction) { OnSwipe(direction); }).AddTo(this);
    events.JumpEvent.Subscribe([this](Unit) { OnJumpRequest(); }).AddTo(this);
    events.ResetLaneEvent.Subscribe([this](Unit) { ResetLane(); }).AddTo(this);
    events.ForceLaneChangeEvent
        .Subscribe([this](int lane) { Call<&PlayerActions::ForceChangeLane>(net::To::All, lane); })
        .AddTo(this);
}

void PlayerActions::OnUpdate()
{
    if (!Player->IsInitialized() || IsRemote()) return;
    _laneRest -= Time().delta;
    if (_laneRest <= 0 && _nextSwipe && !IsBusy()) OnSwipe(*std::exchange(_nextSwipe, std::nullopt));
    const auto& movement = Player->Movement();
    if (!IsBusy()) _jumpPatience -= Time().delta;
    if (_jumpPatience > 0 && !IsBusy() && movement.UseGravity() && movement.CanJump()) OnJumpRequest();
    AttackByItself();
}

// ---- Its own device decides ----

void PlayerActions::OnSwipe(Direction direction)
{
    const bool isSideways = direction == Direction::Left || direction == Direction::Right;
    if (isSideways && IsBusy() && !Run().IsPlayerControlForbid.Value()) {
        _nextSwipe = direction;
        return;
    }
    if (!Player->CanControl() || !Player->IsRunning() || Player->IsAllowAnimationMove()) return;
    if (IsUnableToControlByState()) return Player->CurrentCharacter().Weight().Squash(1.5f);  // it tries
    if (isSideways && _laneRest > 0) {
        _nextSwipe = direction;
        return;
    }
    const auto& states = Player->GetStateManager();
    const auto& status = *Player->CurrentStatus().Value();
    if (states.IsConfusion(status)) direction = Mirrored(direction);
    if (isSideways) return Sidestep(direction);
    if (direction == Direction::Up && MeansJump()) return OnJumpRequest();
    const auto& movement = Player->Movement();
    if ((!movement.UseGravity() && !movement.IsGrounded()) || states.IsWaterFlow(status)) return;
    direction == Direction::Up ? Player->Pace().StartDash() : Player->Pace().StartBrake();
}

// Nobody dashes into thorns: whoever swipes up just when he has to get over them wants to jump.
bool PlayerActions::MeansJump() const
{
    if (Run().Controls.HasDashButton() || !Player->Movement().IsGrounded()) return false;
    const auto leap = FindLeap(*Player);
    return leap && leap->From <= 0;
}

void PlayerActions::Sidestep(Direction direction)
{
    _laneRest = LaneChangeCoolTime;
    const bool isLeft = direction == Direction::Left;
    const int index = Player->CurrentCharacterIndex().Value();
    const auto range = isLeft ? AttackRangeType::Left : AttackRangeType::Right;
    if (CanStrike() && Player->CurrentCharacter().IsInAttackableRange(range)) {
        isLeft ? Call<&PlayerActions::AttackLeft>(net::To::All, index)
               : Call<&PlayerActions::AttackRight>(net::To::All, index);
    } else {
        isLeft ? Call<&PlayerActions::ChangeLaneLeft>(net::To::All, index)
               : Call<&PlayerActions::ChangeLaneRight>(net::To::All, index);
    }
}

void PlayerActions::OnJumpRequest()
{
    constexpr float Patience = 0.15f;
    _jumpPatience = Player->Movement().CanJump() && !IsBusy() ? 0 : Patience;
    if (!Player->CanControl() || !Run().WasRunning.Value()) return;
    if (IsUnableToControlByState() || Player->GetStateManager().IsWaterFlow(*Player->CurrentStatus().Value())) return;
    const int index = Player->CurrentCharacterIndex().Value();
    if (CanStrike() && Player->CurrentCharacter().IsInAttackableRange(AttackRangeType::Jump)) {
        Call<&PlayerActions::AttackJump>(net::To::All, index);
    } else {
        Call<&PlayerActions::Jump>(net::To::All, index);
    }
}

// With his own skill, or with a hit that throws him back.
bool PlayerActions::IsBusy() const { return Player->IsUsingSkill() || Player->Hits().IsKnockbacking(); }

bool PlayerActions::IsUnableToControlByState() const { return IsHindered(&Hindrance::Move); }

bool PlayerActions::CanStrike() const
{
    return !Player->IsLifted() && Player->CurrentCharacter().CanAttack() && !Run().IsPlayerControlForbid.Value();
}

void PlayerActions::AttackByItself()
{
    if (!Player->IsRunning() || Player->IsAllowAnimationMove() || !CanStrike()) return;
    const auto& movement = Player->Movement();
    if (!movement.UseGravity() || !movement.IsGrounded()) return;
    if (!Player->CurrentCharacter().IsInAttackableRange(AttackRangeType::Front) || IsHindered(&Hindrance::Arms)) return;
    Call<&PlayerActions::AttackGround>(net::To::All, Player->CurrentCharacterIndex().Value());
}

void PlayerActions::ForceLaneMove(LaneGroupAnchor::Direction direction)
{
    if (IsRemote() || IsUnableToControlByState() || !Player->CanControl()) return;
    const int index = Player->CurrentCharacterIndex().Value();
    if (direction == LaneGroupAnchor::Direction::Left) {
        Call<&PlayerActions::ChangeLaneLeft>(net::To::All, index);
    } else {
        Call<&PlayerActions::ChangeLaneRight>(net::To::All, index);
    }
}

void PlayerActions::ForceJump()
{
    if (IsRemote() || IsUnableToControlByState() || !Player->CanControl()) return;
    Call<&PlayerActions::Jump>(net::To::All, Player->CurrentCharacterIndex().Value());
}

void PlayerActions::ResetLane() { Call<&PlayerActions::ForceChangeLane>(net::To::All, Player->MemberIndex()); }

// ---- All members do ----

void PlayerActions::ChangeLane(LaneGroupAnchor::Direction direction)
{
    Player->Movement().ChangeLane(direction);
    Run().Events.LaneMoveStartEvent.OnNext();
    Player->TellAction(ActionType::LaneChange);
}

void PlayerActions::ChangeLaneLeft(std::int32_t characterIndex)
{
    auto& character = At(characterIndex);
    ChangeLane(LaneGroupAnchor::Direction::Left);
    character.Attacks().MoveLeft(false);
}

void PlayerActions::ChangeLaneRight(std::int32_t characterIndex)
{
    auto& character = At(characterIndex);
    ChangeLane(LaneGroupAnchor::Direction::Right);
    character.Attacks().MoveRight(false);
}

void PlayerActions::AttackLeft(std::int32_t characterIndex)
{
    auto& character = At(characterIndex);
    ChangeLane(LaneGroupAnchor::Direction::Left);
    character.Attacks().MoveLeft(true);
    Player->TellAction(ActionType::AutoAttack);
}

void PlayerActions::AttackRight(std::int32_t characterIndex)
{
    auto& character = At(characterIndex);
    ChangeLane(LaneGroupAnchor::Direction::Right);
    character.Attacks().MoveRight(true);
    Player->TellAction(ActionType::AutoAttack);
}

void PlayerActions::Jump(std::int32_t characterIndex) { JumpAction(characterIndex, false); }

void PlayerActions::AttackJump(std::int32_t characterIndex)
{
    JumpAction(characterIndex, true);
    Player->TellAction(ActionType::AutoAttack);
}

void PlayerActions::JumpAction(std::int32_t characterIndex, bool isAttack)
{
    auto& character = At(characterIndex);
    if (!Player->Movement().Jump()) return character.Weight().Squash(-1.5f);  // it tries
    Player->SetMotionVariable("is_air", true);
    character.Attacks().Jump(isAttack);
    character.Weight().Squash(-4);
    Player->TellAction(ActionType::Jump);
    Run().Events.SuccessJumpEvent.OnNext();
    Player->Movement().JumpCount() == 2 ? character.PlayDoubleJumpVoice() : character.PlayJumpVoice();
}

void PlayerActions::AttackGround(std::int32_t characterIndex)
{
    At(characterIndex).Attacks().Charge();
    Player->TellAction(ActionType::AutoAttack);
}

void PlayerActions::ForceChangeLane(std::int32_t laneIndex)
{
    if (!IsRemote()) Run().PlaySFX("se_gacha_mascot_fly_out");
    Player->Movement().ForceChangeLane(laneIndex);
}

void PlayerActions::Landing() const
{
    EffectManager::Instance().PlayLandingSEffect(Place().WorldPosition());
    Run().PlaySFX("se_character_common_action_landing");
    Player->CurrentCharacter().Weight().Squash(4.5f);
}

}
