/*
 * Gives the course's hazards their behaviour. The still ones hang under the stage root and have no
 * movement of their own until the floor falls: the floor looks for players itself at each step,
 * while the panel and the jaw wait for trigger touches. Their _isEnd flag lets the reaction happen
 * once. Among the still ones, the floor alone shares its state over netplay. The ball does not use
 * that base: it builds up its speed step by step and hands it to the common movement.
 */
#include "engine/animation/animator.h"
#include "engine/core/numbers.h"
#include "engine/physics/physics.h"
#include "engine/rx/time.h"
#include "game/enemies/ai/common_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

// Dangers of the course that have the body of an enemy but no mind. What touching them does stands in their templates.

namespace Orvane {

// Stays where it was put, and rides along with the course.
class StillHazard : public CommonBehaviour {
public:
    DamageSourceType GetDamageSourceType() const override { return DamageSourceType::Trap; }
    void Initialize(Orvane::EnemyController& controller) override
    {
        CommonBehaviour::Initialize(controller);
        // Being a child of the stage root is what carries it along, which is why Step can stay
        // empty.
        Self().SetParent(&RunCoordinator::Instance().StageRoot());
    }
    void Step() override {}

protected:
    // Empty because a plain still hazard has no state to share; the floor overrides it for its
    // collapse.
    void OnNetplayStream(net::NetplayStream&) override {}
    static bool IsPlayer(const Touch& touch) { return touch.other->Self().layer == Layer::Player; }
};

// A floor that gives way under whoever stands on it.
class CollapsableFloorBehavior final : public StillHazard {
public:
    void Initialize(Orvane::EnemyController& controller) override;
    void Step() override;

private:
    void OnNetplayStream(net::NetplayStream& stream) override;
    void Collapse();
    bool IsTrodden() const;

    float CollapseTime = 0;  // seconds until nothing holds any more
    float AnimationSpeed = 1;
    Ref<Animator> CollapseAnimator;
    bool _isEnd = false;
};

// Burns, and is heard as long as it stands.
class GushBehavior final : public StillHazard {
public:
    bool IsHarmfulGimmick() const override { return true; }
    void Initialize(Orvane::EnemyController& controller) override
    {
        SoundPlayer::Instance().PlayLoopSFX(Sound);
        // Remembered so that OnDestroy stops the loop only if it was started here, also when the
        // object goes before Initialize has run.
        _isHeard = true;
        StillHazard::Initialize(controller);
    }

private:
    void OnDestroy() override
    {
        // The sound player may already be gone when the scene is torn down, so this asks for it
        // without insisting.
        const auto sounds = SoundPlayer::TryInstance();
        if (_isHeard && sounds) sounds->StopLoopSFX(Sound);
        StillHazard::OnDestroy();
    }

    static constexpr auto Sound = "se_stage_gimic_blue_fire_loop";
    bool _isHeard = false;
};

// Stands under current.
class PanelBehaviour final : public StillHazard {
public:
    bool IsHarmfulGimmick() const override { return true; }

private:
    void OnTriggerStay(const Touch& touch) override;

    bool _isEnd = false;  // somebody has felt it
};

// A trap's jaw. It snaps once.
class TorabasamiBehaviour final : public StillHazard {
public:
    bool IsHarmfulGimmick() const override { return true; }

private:
    void OnTriggerStay(const Touch& touch) override;

    Ref<engine::Animator> Animator;
    bool _isEnd = false;
};

// Rolls towards the party, faster and faster.
class RollableBallBehavior final : public CommonBehaviour {
public:
    DamageSourceType GetDamageSourceType() const override { return DamageSourceType::Trap; }
    bool IsHarmfulGimmick() const override { return true; }
    void Initialize(Orvane::EnemyController& controller) override;
    void Step() override;
    // Negated because the ball comes towards the party: a _currentSpeed of 5 gives -5 along the
    // course.
    float GetTraverseSpeed() const override { return -_currentSpeed; }

private:
    float TopSpeed = 0;
    float StartSpeed = 0;
    float ToTopSpeedTime = 0;
    float MaxAnimationSpeed = 1;
    float MinAnimationSpeed = 1;
    Ref<Animator> RollAnimator;
    std::string SFXAddress;
    float _currentSpeed = 0;
};

FIELDS(StillHazard, BASE(CommonBehaviour))
FIELDS(CollapsableFloorBehavior, BASE(StillHazard), CollapseTime, AnimationSpeed, CollapseAnimator)
FIELDS(GushBehavior, BASE(StillHazard))
FIELDS(PanelBehaviour, BASE(StillHazard))
FIELDS(TorabasamiBehaviour, BASE(StillHazard), Animator)
FIELDS(RollableBallBehavior, BASE(CommonBehaviour), TopSpeed, StartSpeed, ToTopSpeedTime, MaxAnimationSpeed,
       MinAnimationSpeed, RollAnimator, SFXAddress)

// ---- The floor ----

void CollapsableFloorBehavior::Initialize(Orvane::EnemyController& controller)
{
    StillHazard::Initialize(controller);
    if (CollapseAnimator) CollapseAnimator->SetSpeed(AnimationSpeed);
}

void CollapsableFloorBehavior::Step()
{
    constexpr float fallSpeed = 9, lost = 8;
    if (!_isEnd && IsTrodden()) Collapse();
    // The collider doubles as the state: while it is on, the floor stays up, even when the
    // collapse has begun. Once the timer has turned it off, the floor sinks 9 a second and is
    // destroyed below -8; from height 0 that takes about 0.9 seconds.
    if (Collider->IsEnabled()) return;
    Place().position.y -= fallSpeed * Time().delta;
    if (Place().position.y < -lost) EnemyController().ForceDestroy();
}

// A little higher than itself, and not beside its edge.
bool CollapsableFloorBehavior::IsTrodden() const
{
    // The box is raised by 0.1 so that it reaches into whoever stands on top. Its sides shrink by
    // one percent, a half width of 1 becoming 0.99, so that a player on the neighbouring floor who
    // just touches the edge does not set it off.
    auto above = Collider->PoseAt(Place().WorldPosition() + Vector3::Up * 0.1f);
    above.half.x *= 0.99f;
    above.half.z *= 0.99f;
    return !Physics::Instance().Overlap(above, LayerBit(Layer::Player)).empty();
}

void CollapsableFloorBehavior::Collapse()
{
    // Both Step and the netplay stream can get here; the first call wins, so sound, animation and
    // timer start once.
    if (std::exchange(_isEnd, true)) return;
    SoundPlayer::Instance().PlaySFX("se_stage_gimic_floor_break");
    if (CollapseAnimator) CollapseAnimator->SetTrigger("start");
    // The floor still carries for CollapseTime seconds after the first step on it. AddTo ends the
    // timer with the floor, so the callback cannot reach a destroyed object.
    Timer(CollapseTime).Subscribe([this](std::int64_t) { DisableCollider(); }).AddTo(this);
}

// Others hear of it even if nobody stands on their copy.
void CollapsableFloorBehavior::OnNetplayStream(net::NetplayStream& stream)
{
    // The stream gets a copy, so a received false cannot undo a collapse that has already begun
    // here. A received true starts the same Collapse as a player's step, but not before this copy
    // is initialized.
    bool isEnd = _isEnd;
    stream.Exchange(isEnd);
    if (!stream.IsWriting() && isEnd && IsInitialize()) Collapse();
}

// ---- The panel, the jaw ----

void PanelBehaviour::OnTriggerStay(const Touch& touch)
{
    // Stay touches repeat as long as the player remains, so without the flag the sound would start
    // again at each of them. The collider stays on, unlike the jaw's.
    if (_isEnd || !IsPlayer(touch)) return;
    _isEnd = true;
    SoundPlayer::Instance().PlaySFX("se_character_comoon_action_damage_electric");
}

void TorabasamiBehaviour::OnTriggerStay(const Touch& touch)
{
    if (_isEnd || !IsPlayer(touch)) return;
    _isEnd = true;
    // With its collider off, the closed jaw can no longer be touched.
    DisableCollider();
    if (Animator) Animator->Play("Start");
    SoundPlayer::Instance().PlaySFX("se_stage_gimic_Bear_trap_loop");
}

// ---- The ball ----

void RollableBallBehavior::Initialize(Orvane::EnemyController& controller)
{
    CommonBehaviour::Initialize(controller);
    _currentSpeed = StartSpeed;
    if (!SFXAddress.empty()) SoundPlayer::Instance().PlaySFX(SFXAddress);
}

void RollableBallBehavior::Step()
{
    const float seconds = Time().delta;
    if (_currentSpeed < TopSpeed) {
        // Gains an equal share each second: from 2 to 10 in 4 seconds is 2 a second, so a step of
        // 0.5 adds 1. Without a ramp time it adds the whole TopSpeed, and the cap below brings a
        // ball that starts at 0 or more to top speed in one step. The test also keeps the division
        // from meeting zero.
        const float more = ToTopSpeedTime > 0 ? (TopSpeed - StartSpeed) / ToTopSpeedTime * seconds : TopSpeed;
        _currentSpeed = std::min(_currentSpeed + more, TopSpeed);
    }
    if (RollAnimator) {
        // The animation follows the speed's place between start and top: at 6 on the way from 2 to
        // 10 it plays halfway between its slowest and fastest.
        RollAnimator->SetSpeed(
            Lerp(MinAnimationSpeed, MaxAnimationSpeed, InverseLerp(StartSpeed, TopSpeed, _currentSpeed)));
    }
    // Comes last, so that GetTraverseSpeed already gives this step's speed.
    OnUpdatePosition();
}

}
