#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/scenic.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/enemies/enemy_attackable.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/step_order.h"

namespace Orvane {

// ---- What rolls ----

// Something good that hops from lane to lane towards the party, and then stays beside it until somebody takes it.
class RollingTreat final : public EnemyAttackable {
public:
    static constexpr int executionOrder = StepOrder::Thrown;

    void Roll(std::vector<Vector3> way, float hopTime);
    void ResetAttack() { Destroy(); }
    bool IsTaken() const { return _isTaken; }
    bool HasArrived() const { return _elapsed >= _hopTime * static_cast<float>(_way.size() - 1); }
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    void OnPhysicsStep() override;

    Ref<Body> Rigidbody;
    Ref<BoxCollider> Collider;
    Ref<Entity> Shown, Thanks;  // until it is taken, and then
    std::vector<Vector3> _way{{}};
    float _hopTime = 1;
    float _elapsed = 0;
    bool _isTaken = false;
};

FIELDS(RollingTreat, BASE(EnemyAttackable), Rigidbody, Collider, Shown, Thanks)

void RollingTreat::Roll(std::vector<Vector3> way, float hopTime)
{
    _way = std::move(way);
    _hopTime = std::max(hopTime, 0.1f);
    Rigidbody->PlaceAt(_way.front());
    PlaySFX(SpawnSFXParam, life);
}

void RollingTreat::OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other)
{
    if (_isTaken) return;
    EnemyAttackable::OnHit(collider, other);
    _isTaken = true;
    constexpr float thanked = 0.9f;
    if (Shown) Shown->SetActive(false);
    if (Thanks) Thanks->SetActive(true);
    Destroy(thanked);
}

void RollingTreat::OnPhysicsStep()
{
    constexpr float high = 0.8f;
    if (_isTaken) return;
    _elapsed += Time().delta;
    const std::size_t last = _way.size() - 1, hop = std::min(static_cast<std::size_t>(_elapsed / _hopTime), last);
    if (hop == last) {
        Rigidbody->MoveTo(_way.back());
        return FollowGround(*Rigidbody, *Collider);
    }
    const float share = std::fmod(_elapsed, _hopTime) / _hopTime;
    Rigidbody->MoveTo(Lerp(_way[hop], _way[hop + 1], share) + Vector3::Up * (4 * high * share * (1 - share)));
}

// ---- How he looks at it ----

// The way of a look through the air, from both eyes to what they see. The hotter it gets, the further they look past
// it.
class Gaze final : public Scenic {
public:
    Gaze() { SortingOrder = 4; }  // before his face

    Vector3 Seen;
    float Heat = 0;  // 0 to 1

    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;

private:
    engine::Color Color{0.87f, 0.93f, 1, 1};
    float Apart = 0.8f;  // his eyes
};

FIELDS(Gaze, Color, Apart)

void Gaze::DrawMark(Scenery& scenery)
{
    const float trembling = 0.05f * Heat * std::sin(40 * static_cast<float>(std::fmod(Time().game, 100.0)));
    scenery.Ring(Seen, 0.95f + trembling, 0.12f, Color.WithAlpha(0.9f));
}

// Short strokes run along it, as one draws a look.
void Gaze::Draw(Scenery& scenery)
{
    constexpr float narrow = 0.3f, wide = 0.7f, lean = 0.3f;  // his head goes along
    constexpr int strokes = 6;
    constexpr float speed = 1.6f, length = 0.5f, thick = 0.09f;
    constexpr engine::Color dark = engine::Color::FromBytes(0x22, 0x30, 0x4F);
    const Vector3 head = ShownAt() + Vector3{lean * Seen.x, 0, 0};
    const auto run = static_cast<float>(std::fmod(speed * Time().game, 1.0));
    Ink ink;
    for (const float side : {-1.0f, 1.0f}) {
        const Vector3 eye = head + Vector3{side * Apart / 2, 0, 0};
        const Vector3 spot = Seen + Vector3{side * Lerp(narrow, LaneWidth, Heat), 0, 0};
        const Vector3 half{Lerp(narrow, wide, Heat), 0, 0};
        ink.Area({scenery.Eye()(eye).at, scenery.Eye()(spot - half).at, scenery.Eye()(spot + half).at},
                 Color.WithAlpha(Lerp(0.4f, 0.75f, Heat)));
        for (int i = 0; i < strokes; ++i) {
            const float from = (static_cast<float>(i) + run) / strokes, to = std::min(1.0f, from + length / strokes);
            const auto begin = scenery.Eye()(Lerp(eye, spot, from)), end = scenery.Eye()(Lerp(eye, spot, to));
            ink.Line({{begin.at, thick * begin.scale, dark}, {end.at, thick * end.scale, dark}});
        }
    }
    ink.DrawTo(scenery.Paper());
}

// ---- Who looks ----

namespace {

struct StareParam {
    std::int16_t Route = 0;
};
void Write(net::Writer& writer, const StareParam& param) { writer.Int16(param.Route); }
void Read(net::Reader& reader, StareParam& param) { param.Route = reader.Int16(); }

}

// Something good rolls over the lanes, and he can't take his eyes off it. Where it comes to rest he stares until the
// lanes beside it are hot: its own he would never burn. Whoever takes it gives him something else to think of.
class StareAction final : public AttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    Flow<bool> Stare(std::string route, Models::SkillData skill);
    std::vector<Vector3> WayOf(const std::string& route) const;

    std::vector<std::string> Routes;  // of players' lanes, each a digit; on the last it rests
    std::string LookActionName;       // to which the lane's digit is added
    std::string TakenActionName;
    std::string LostActionName;  // it has rolled away, and nobody has taken it
    Ref<Entity> SpawnPoint;
    Ref<Orvane::Gaze> Gaze;
    Ref<LaneAttackAction> Blow;
    float ServeTime = 0.4f;  // from the motion until it rolls
    float HopTime = 0.55f;   // from one lane to the next
    float HeatTime = 0.7f;   // from its rest to the blow
    SFXParam StareSFXParam;
};

FIELDS(StareAction, BASE(AttackAction), Routes, LookActionName, TakenActionName, LostActionName, SpawnPoint, Gaze, Blow,
       ServeTime, HopTime, HeatTime, StareSFXParam)

ParamCreator StareAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        const auto route = SharedRandom().Range(0, static_cast<std::int32_t>(Routes.size()));
        return ActionParam::Of(StareParam{static_cast<std::int16_t>(route)});
    };
}

Stream<bool> StareAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto route = static_cast<std::size_t>(bytes.Read<StareParam>().Route);
    if (route >= Routes.size() || Routes[route].empty()) return Return(false);
    return Stare(Routes[route], skill);
}

// From his hand over the lanes, nearer with each hop, until it lies right before the party.
std::vector<Vector3> StareAction::WayOf(const std::string& route) const
{
    constexpr float first = 6, rest = 0.5f;  // ahead of the party
    const auto& party = RunCoordinator::Instance().MyPlayer();
    const float own = party->LaneMovement().Position(), here = party->Place().WorldPosition().z;
    std::vector<Vector3> way{SpawnPoint->place.WorldPosition()};
    for (std::size_t i = 0; i < route.size(); ++i) {
        const float share = static_cast<float>(i + 1) / static_cast<float>(route.size());
        const float ahead = Lerp(first, rest, share);
        const auto offset = LaneOffsetTo(route[i] - '0', LaneMovement());
        const auto lane = offset ? MiddleOf(own + ahead, LaneIndex(LaneMovement()) + *offset, 1) : std::nullopt;
        if (lane) way.push_back({lane->x, lane->y, here + ahead});
    }
    return way;
}

Flow<bool> StareAction::Stare(std::string route, Models::SkillData skill)
{
    const Scoped end(Subscription::Of([gaze = Gaze] {
        if (gaze) gaze->Self().SetActive(false);
    }));
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    co_await Timer(ServeTime);

    auto& rolled = SpawnAttack<RollingTreat>(SpawnObject, skill, Enemy());
    EndWithFight(rolled);
    rolled.Roll(WayOf(route), HopTime);
    const Ref<RollingTreat> treat(&rolled);
    Gaze->Self().SetActive(true);

    constexpr float burning = 0.7f;  // after which it has rolled away, and he thinks better of it
    std::size_t seen = route.size();
    float rested = 0;
    SerialSubscription blow;
    const double begun = Time().game;
    while (treat && !treat->IsTaken() && rested < HeatTime + burning) {
        const auto hop = std::min(static_cast<std::size_t>((Time().game - begun) / HopTime), route.size() - 1);
        if (std::exchange(seen, hop) != hop) View()->PlayAction(LookActionName + route[hop], 1);
        if (treat->HasArrived()) {
            if (rested == 0) {
                PlayAttackSFX(StareSFXParam);
                const int lane = route.back() - '0';
                blow = Blow->StrikeLanes({lane - 1, lane + 1}).Subscribe([](bool) {});
            }
            rested += Time().delta;
        }
        Gaze->Seen = treat->Place().WorldPosition();
        Gaze->Heat = Clamp01(rested / HeatTime);
        co_await NextFrame();
    }
    const bool isTaken = treat && treat->IsTaken();
    if (treat && !isTaken) treat->Destroy();
    blow.Clear();
    Gaze->Self().SetActive(false);
    co_await PlayAndWait(isTaken ? TakenActionName : LostActionName, 1);
    co_return true;
}

}
