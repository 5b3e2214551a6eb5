/*
 * Gathers what a runner can see of the running world, as things and grounds with positions and
 * speeds counted from the pace maker. Look sets _base and _height first, since all the others
 * measure from them, then fills _things from colliders, dropping enemies, hidden traps and marks,
 * and at last _grounds. _things and _grounds are made anew in each look, while _watched and _marks
 * last from one to the next: speeds come from the first, and the second remembers blows that are
 * still to fall.
 */
#include "tools/runner/eyes.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/object/world.h"
#include "engine/physics/physics.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/great_wave.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/hyakusoku/skipping_rope.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/attacks/tracking_debuff_object.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/enemies/skill_area.h"
#include "game/player/player_controller.h"
#include "game/run/ground.h"
#include "game/run/layer.h"
#include "game/run/objects/gimmick.h"
#include "game/run/objects/harmful_touch.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace tools {

using namespace engine;
using namespace Orvane;
namespace Layer = Orvane::Layer;  // an animator has some, too
using Kind = KnownCourse::Thing::Kind;

namespace {

constexpr float Behind = -5, Width = 8, Height = 12;
constexpr std::string_view Treat = "Treat";  // what an enemy throws to do one good

}

// An attack hurts only if it belongs to a SkillArea and isn't a treat; on other layers a
// HarmfulTouch decides.
bool IsHarmful(const Collider& collider)
{
    const auto& self = collider.Self();
    if (self.layer == Layer::EnemyAttack || self.layer == Layer::BossAttack) {
        return self.tag != Treat && collider.GetInParent<SkillArea>();
    }
    return self.Get<HarmfulTouch>().IsSet();
}

void Eyes::Look(float far, bool readsOmens)
{
    const auto& run = RunCoordinator::Instance();
    const auto party = run.MyPlayer();
    // The player's lead is taken off his place, which leaves the pace maker's: at z 102, with a
    // position of 52 against a base of 50, it is 100.
    _base = party->Place().WorldPosition().z - (party->LaneMovement().Position() - run.BasePosition());
    _height = party->LaneMovement().AbsoluteHeight();
    _things.clear();
    constexpr auto layers = LayerBit(Layer::EnemyAttack) | LayerBit(Layer::BossAttack) | LayerBit(Layer::Obstacle) |
                            LayerBit(Layer::Item) | LayerBit(Layer::Enemy);
    const float middle = _base + (far + Behind) / 2;
    // The box reaches from 5 behind the pace maker to far before it, and from 4 below the feet to
    // 12 above them.
    const auto before =
        Shape::Of({0, _height + Height / 2 - 2, middle}, {Width / 2, Height / 2 + 2, (far - Behind) / 2});
    for (const auto& collider : Physics::Instance().Overlap(before, layers)) See(*collider);
    // This has to come after the colliders: whatever they showed has been stamped with the present
    // time, and only what is missing counts as dropping.
    SeeWhoDrops();
    SeeHoles(far);
    SeeMarks(readsOmens);
    // With the id as second key, the order doesn't depend on how the physics or the maps list
    // things.
    std::ranges::sort(_things, {}, [](const Sight& one) { return std::pair(one.thing.near, one.who); });
    SeeGround(far);
    // What hasn't been seen for a second is forgotten, its speed and its hanging included.
    std::erase_if(_watched, [](const auto& one) { return Time().game - one.second.at > 1; });
}

void Eyes::See(const Collider& collider)
{
    const auto& self = collider.Self();
    const auto box = collider.Bounds();
    const Vector3 half = box.Extents();
    // Low and high count from the feet and near and far from the pace maker, but left and right
    // stay places in the world.
    Thing thing{.left = box.center.x - half.x,
                .right = box.center.x + half.x,
                .low = box.center.y - half.y - _height,
                .high = box.center.y + half.y - _height,
                .near = box.center.z - half.z - _base,
                .far = box.center.z + half.z - _base};
    const auto enemy = collider.GetInParent<EnemyController>();
    switch (self.layer) {
        case Layer::EnemyAttack:
        case Layer::BossAttack: {
            if (self.tag == Treat) {
                thing.kind = Kind::Gift;
                thing.worth = 3;
                return Add(self.InstanceID(), thing, 1);
            }
            if (!IsHarmful(collider) || self.Get<GreatWave>()) return;  // of a wave the ground tells
            const bool isFoe =
                enemy && !enemy->IsBoss() && enemy->Self().layer == Layer::Enemy && self.Name() == "Contact";
            if (isFoe && enemy->IsDead()) return;
            // Who hangs in the air comes down on whoever passes below.
            if (isFoe && (_watched[self.InstanceID()].hangs |= thing.low > 1.2f)) {
                thing.low = 0;
            } else if (isFoe) {
                thing.kind = Kind::Foe;
            }
            return Add(self.InstanceID(), thing, isFoe ? 0.5f : 1);
        }
        case Layer::Obstacle:
            if (IsHarmful(collider)) return Add(self.InstanceID(), thing, 1);
            // Of harmless obstacles, only the untagged and the liftable ones are worth running
            // through; others are passed over.
            if (self.tag.empty() || self.tag == "Liftable") {
                thing.kind = Kind::Gift;
                thing.worth = 3;
                Add(self.InstanceID(), thing, 0.5f);
            }
            return;
        case Layer::Item:
            thing.kind = Kind::Gift;
            thing.worth = self.Name().starts_with("GMK100") ? 1 : 3;
            // It is taken to be as tall as it is wide: 0.8 wide with its top at 1.5, it begins at
            // 0.7.
            thing.low = thing.high - 2 * half.x;  // it reaches further down than one sees
            return Add(self.InstanceID(), thing, 0);
        case Layer::Enemy: {
            const auto shield = self.Get<WeaknessPoint>();
            if (!shield || !shield->IsShown() || shield->IsBroken()) return;
            const auto boss = self.GetInParent<BossCustomizableBehaviour>();
            // A shield without such a boss still counts; one whose boss has no blows left is no
            // target.
            if (boss && boss->Shields().BlowsCount() <= 0) return;  // one hears that it is in vain
            thing.kind = Kind::Target;
            thing.worth = 0.4f;  // for each moment
            return Add(self.InstanceID(), thing, 1);
        }
        default:
            return;
    }
}

// In its fall nothing touches it, but one sees where it will land.
void Eyes::SeeWhoDrops()
{
    const double now = Time().game;
    for (const auto& [who, one] : _watched) {
        if (!one.hangs || one.at >= now) continue;
        Thing thing = one.before;
        // It goes on at its last known speed: 12 ahead at -10 a second and unseen for 0.3 s, it is
        // now 9 ahead. Both ends move alike, so its length stays.
        const float moved = thing.nearWay * static_cast<float>(now - one.at);
        thing.near += moved;
        thing.far += moved;
        // It doesn't go through Add, for Watch would stamp it as seen, and then it would never be
        // forgotten.
        _things.push_back({who, thing, 0, false});
    }
}

// What comes out of the ground and goes again leaves a mark there, by which one knows it.
void Eyes::SeeHoles(float far)
{
    for (const auto& trap : World::Current().FindAll<Gimmick>()) {
        const float ahead = trap->Place().WorldPosition().z - _base;
        if (ahead < Behind || ahead > far || !trap->Self().GetInChildren<Animator>()) continue;
        for (const auto& collider : trap->Self().GetAllInChildren<Collider>()) {
            // Only the inactive ones are taken here; active colliders are the business of the
            // search in Look.
            if (!collider->Self().IsActive() && IsHarmful(*collider)) See(*collider);
        }
    }
}

// Red ground is struck soon. How soon, nobody knows exactly; what is on its way there is seen itself.
void Eyes::SeeMarks(bool readsOmens)
{
    constexpr double blow = 0.7;  // seconds
    const double now = Time().game;
    // The mark's place is its near end, and the sides are drawn in by 0.1. It reaches too high to
    // be leapt over, costs nothing for the first 0.3 s, and has no speed, so it keeps its distance
    // from the pace maker.
    const auto area = [&](const Component& mark, float width, float length) {
        const Vector3 at = mark.Place().WorldPosition();
        return Thing{.left = at.x - width / 2 + 0.1f,
                     .right = at.x + width / 2 - 0.1f,
                     .low = -1,
                     .high = 9,
                     .near = at.z - _base,
                     .far = at.z - _base + length,
                     .from = 0.3f};
    };
    for (const auto& mark : World::Current().FindAll<WarningArea>(false)) {
        if (mark->IsStruck || !mark->IsActiveAndEnabled()) continue;
        if (mark->Blinks && mark->Width > 5) {
            constexpr float fast = 40;
            const double seconds = mark->ShownSince() + mark->StrikesAfter - 0.05 - now;
            const auto wave = mark->Self().Parent()->GetInChildren<GreatWave>();
            SeeWave(mark->Self().InstanceID(), static_cast<float>(seconds), fast, wave ? wave->SoftLane : -1);
            continue;
        }
        // Each look renews the time, so the mark counts for 0.7 s after the red ground was last
        // seen.
        _marks[mark->Self().InstanceID()] = {area(*mark, mark->Width, mark->Length), now + blow};
    }
    for (const auto& rope : World::Current().FindAll<SkippingRope>(false)) {
        constexpr float slow = 14;
        const auto& news = rope->HasWaited() ? *rope->Self().Parent() : rope->Self();  // by then nobody counts on it
        SeeWave(news.InstanceID(), rope->UntilFeet() - 0.05f, slow, -1, rope->Lasts());
    }
    // Smoke gathers before it hurts, and then comes after one.
    for (const auto& mist : World::Current().FindAll<TrackingDebuffObject>(false)) {
        // Through Add, Watch measures how it moves, which a mark kept in _marks would not tell.
        Add(mist->Self().InstanceID(), area(*mist, 1.5f, 1.2f), 1);
    }
    // What lies there until it turns red.
    for (const auto& omen : readsOmens ? World::Current().FindByTag("Omen") : std::vector<Ref<Entity>>()) {
        const auto mark = omen->Parent()->GetInChildren<WarningArea>();
        // It is kept under the id of its WarningArea, as red ground is, so the same area isn't
        // counted twice once it turns red.
        if (mark) _marks[mark->Self().InstanceID()] = {area(*mark, mark->Width, mark->Length), now + blow};
    }
    std::erase_if(_marks, [now](const auto& one) { return one.second.until < now; });
    for (const auto& [who, mark] : _marks) _things.push_back({who, mark.thing, 1, true});
}

// All of the ground blinks, and a wave comes that is to be leapt over: one knows its time by heart. Of a rope one sees
// it.
void Eyes::SeeWave(std::int32_t who, float seconds, float speed, int softLane, float longer)
{
    constexpr float half = 3;
    const float lasts = 0.15f + longer;
    const float feet = RunCoordinator::Instance().MyPlayer()->Place().WorldPosition().z - _base;
    // The front is put where it must be now to reach the feet in time: 0.5 s at 40 a second is 20
    // ahead. Lasting 0.15 s, it is 6 deep.
    const float away = feet + seconds * speed, soft = LaneWidth * static_cast<float>(softLane) - half;
    const auto see = [&](float left, float right) {
        const Thing part{.left = left,
                         .right = right,
                         .low = -1,
                         .high = 1,
                         .near = away,
                         .far = away + lasts * speed,
                         .nearWay = -speed,
                         .farWay = -speed};
        // If the soft lane lies at the edge, one part has no width and is left out.
        if (left < right) _things.push_back({who, part, 0.2f, true});
    };
    if (softLane < 0) return see(-half, half);
    see(-half, soft);
    // With lanes 1.5 wide, soft lane 1 leaves a gap from -1.5 to 0, between parts from -3 to -1.5
    // and from 0 to 3.
    see(soft + LaneWidth, half);
}

void Eyes::SeeGround(float far)
{
    _grounds.clear();
    for (const auto& ground : World::Current().FindAll<Ground>(false)) {
        const auto box = ground->Get<Collider>()->Bounds();
        const Vector3 half = box.Extents();
        const KnownCourse::Ground land{.left = box.center.x - half.x,
                                       .right = box.center.x + half.x,
                                       .near = box.center.z - half.z - _base,
                                       .far = box.center.z + half.z - _base,
                                       .height = box.center.y + half.y - _height};
        // Ground is kept up to 20 beyond the sight of things.
        if (land.far > Behind && land.near < far + 20) _grounds.push_back({ground->Self().InstanceID(), land});
    }
    std::ranges::sort(_grounds, {}, [](const Land& one) { return std::pair(one.ground.near, one.who); });
}

void Eyes::Add(std::int32_t who, Thing thing, float effort)
{
    // Watch comes first, since it writes the speeds into this copy before it is stored.
    Watch(who, thing);
    _things.push_back({who, thing, effort, false});
}

void Eyes::Watch(std::int32_t who, Thing& thing)
{
    auto& known = _watched[who];
    const double now = Time().game;
    const auto passed = static_cast<float>(now - known.at);
    const bool isNew = known.at == 0;
    // This holds for the first sight, when there is nothing to compare with, and for looks less
    // than 0.01 s apart, where dividing by the time would blow up small errors.
    thing.nearWay = thing.farWay = -RunCoordinator::Instance().BaseSpeed();  // as what stands on the course
    if (!isNew && passed > 0.01f) {
        const auto speed = [&](float is, float was, float before) {
            const float now = (is - was) / passed;
            // The first measured speed is taken whole, later ones are averaged with what was
            // known: from 10 to 9 in 0.1 s is -10, and with -12 before it gives -11.
            return known.isKnown ? (now + before) / 2 : now;
        };
        thing.nearWay = speed(thing.near, known.before.near, known.before.nearWay);
        thing.farWay = speed(thing.far, known.before.far, known.before.farWay);
        thing.side = speed(thing.left, known.before.left, known.before.side);
        thing.rise = speed(thing.high, known.before.high, known.before.rise);
        known.isKnown = true;
    }
    // Stored with its new speeds, it is what the next look measures against and what SeeWhoDrops
    // carries on.
    known.before = thing;
    known.at = now;
}

}
