#include <algorithm>
#include <cmath>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/boon.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/bounce.h"
#include "game/data/models/enemy.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/step_order.h"

namespace Orvane {

// Something good that slides along a lane to whoever runs there.
class Treat final : public Boon {
public:
    static constexpr int executionOrder = StepOrder::Thrown;
    static constexpr float Flight = 0.5f;  // seconds from his hand onto the lane

    void Slide(const Vector3& from, const Vector3& lane, float seconds);

private:
    void OnPhysicsStep() override;
    void OnUpdate() override { LayWay(); }
    void LayWay();
    bool Waits(const Vector3& at) const;

    Ref<Body> Rigidbody;
    Ref<BoxCollider> Collider;
    Ref<Beam> Way;  // green, before it
    Vector3 _from, _lane;
    float _speed = 0;
    float _elapsed = 0;
    float _waited = 0;
};

FIELDS(Treat, BASE(Boon), Rigidbody, Collider, Way)

void Treat::Slide(const Vector3& from, const Vector3& lane, float seconds)
{
    _from = from;
    _lane = lane;
    _speed = std::max(1.0f, lane.z / seconds);
    Rigidbody->PlaceAt(from);
    LayWay();
    PlaySFX(SpawnSFXParam, life);
}

// Who is busy with his skill can't take anything. It isn't his fault, so it waits at his feet.
bool Treat::Waits(const Vector3& at) const
{
    constexpr float feet = 0.5f, patience = 3;
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (_waited >= patience || !party || !party->IsInvincible()) return false;
    const Vector3 way = at - party->Place().WorldPosition();
    return std::abs(way.z) < feet && std::abs(way.x) < LaneWidth / 2;
}

// It lies there until he sends it: from his hand onto the lane, then on towards the party and past it.
void Treat::OnPhysicsStep()
{
    constexpr float high = 2, behind = -4;
    if (IsTaken() || _speed <= 0) return;
    _elapsed += Time().delta;
    if (_elapsed < Flight) {
        const Vector3 top = (_from + _lane) / 2 + Vector3::Up * high;
        return Rigidbody->MoveTo(Bezier(_from, top, _lane, _elapsed / Flight));
    }
    const Vector3 at = _lane - Vector3::Forward * ((_elapsed - Flight) * _speed);
    if (Waits(at)) {
        _waited += Time().delta;
        _elapsed -= Time().delta;
    }
    Rigidbody->MoveTo(at);
    FollowGround(*Rigidbody, *Collider);
    if (at.z < behind) Destroy();
}

// While it still flies, its way lies already where it will slide.
void Treat::LayWay()
{
    if (!Way || _speed <= 0) return;
    Way->Shift = {};
    const Vector3 there = _lane + Way->Place().position - Way->ShownAt();
    Way->Shift = _elapsed < Flight ? there : Vector3(there.x, 0, 0);
}

// A boss serves something good, and minds whether it is taken. Each party has its own before it, and only who leaves it
// has to do with what he does otherwise.
class TreatAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Serve(skill); }
    Flow<bool> Serve(Models::SkillData skill);
    Flow<bool> WaitFor(Ref<Treat> treat);  // whether it was taken
    int LaneOfParty() const;

    std::string TakenActionName;
    std::string LeftActionName;  // before what he does otherwise
    Ref<EnemySkillAction> Otherwise;
    Ref<EnemySkillAction> Meanwhile;  // begins with the throw, so that one has to choose
    Ref<Entity> SpawnPoint;
    Ref<Entity> Blinds;         // he holds them before his face as long as it is there, out of reach,
    float BlindsHeight = 1.6f;  // so much higher
    float Springs = 0;          // who takes it flies up, and so much of his skills' rest is over
    float ServeTime = 0.5f;     // from the motion to the throw
    float SpawnPosition = -1;   // where it lands, ahead of him
    float SlideTime = 2;        // from there to the party
    std::int16_t Lane =
        0;  // of players' lanes: the first. -1 is each party's own, -2 one near it, -3 the nearest of the other half
    std::int16_t Width = 1;  // how many it takes
};

FIELDS(TreatAction, BASE(AttackAction), TakenActionName, LeftActionName, Otherwise, Meanwhile, SpawnPoint, Blinds,
       BlindsHeight, Springs, ServeTime, SpawnPosition, SlideTime, Lane, Width)

Flow<bool> TreatAction::Serve(Models::SkillData skill)
{
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    co_await Timer(ServeTime);
    const auto offset = LaneOffsetTo(Lane < 0 ? LaneOfParty() : Lane, LaneMovement());
    const auto lane =
        offset ? MiddleOf(LaneMovement().Position() + SpawnPosition, LaneIndex(LaneMovement()) + *offset, Width)
               : std::nullopt;
    if (!lane) co_return true;
    auto& served = SpawnAttack<Treat>(SpawnObject, skill, Enemy());
    EndWithFight(served);
    served.Slide(SpawnPoint->place.WorldPosition(), *lane, SlideTime);
    bool strikes = IsOther(Meanwhile);
    const Scoped meanwhile(strikes ? Perform(*Meanwhile).Finally([&strikes] { strikes = false; }).Subscribe([](bool) {})
                                   : Subscription());
    if (co_await WaitFor(&served)) {
        if (Springs > 0) Bounce(*this, Springs);
        while (strikes) co_await NextFrame();  // nobody is praised and struck at once
        co_await PlayAndWait(TakenActionName, 1);
    } else if (IsOther(Otherwise)) {
        co_await PlayAndWait(LeftActionName, 1);
        co_await Perform(*Otherwise);
    }
    co_return true;
}

Flow<bool> TreatAction::WaitFor(Ref<Treat> treat)
{
    const Scoped end(Subscription::Of([blinds = Blinds] {
        if (blinds) blinds->place.position.y = 0;
    }));
    constexpr float quick = 6;  // units a second
    while (treat && !treat->IsTaken()) {
        co_await NextFrame();
        if (Blinds) Blinds->place.position.y = std::min(Blinds->place.position.y + quick * Time().delta, BlindsHeight);
    }
    co_return static_cast<bool>(treat);
}

int TreatAction::LaneOfParty() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    const int own = party ? party->CurrentLaneIndex() : 0;
    if (Lane == -1) return own;
    if (Lane == -3) return own < 2 ? 2 : 1;
    const int aside = SharedRandom().Range(1, 3);
    return own < 2 ? own + aside : own - aside;
}

}
