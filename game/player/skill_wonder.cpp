#include "game/player/skill_wonder.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/object/entity.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/pictures.h"
#include "engine/rx/time.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/world_figure.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/player_controller.h"
#include "game/run/first_run.h"
#include "game/run/surface.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(SkillWonder, Picture, Light, Size, From, To, Beyond, Word, ImpactTime, LifeTime, SortingOrder)
EVENTS(SkillWonder, Begin)

namespace {

constexpr float RingSpeed = 55;  // units a second
constexpr float WaveSpeed = 70;  // along one lane
constexpr float RingReach = 22;
constexpr float LeaveTime = 0.12f;
constexpr float LeapTime = 0.5f;
constexpr Color Edge{0.13f, 0.19f, 0.31f, 1};

bool IsRedGround() { return !World::Current().FindAll<WarningArea>(false).empty(); }

}

void SkillWonder::OnShow()
{
    _age = _height = 0;
    _growth = 1;
    _hangs = false;
}

void SkillWonder::Begin()
{
    Self().SetActive(false);
    Self().SetActive(true);
}

void SkillWonder::Hang(float height, float size)
{
    _growth = size;
    _height = height;
    _hangs = true;
    _hung = 0;
}

void SkillWonder::Fall()
{
    _hangs = false;
    _age = 0;
}

void SkillWonder::OnUpdate()
{
    if (_hangs) {
        _hung += Time().delta;
        return;
    }
    const bool wasComing = _age < ImpactTime;
    _age += Time().delta;
    if (_age < LifeTime) _party = ShownAt();
    const auto shake = GetInParent<ImpulseSource>();
    if (wasComing && _age >= ImpactTime && shake) shake->Fire({0, -0.35f, 0});
    if (IsOfHero() && _age > LeavesAt() + LeapTime) Self().SetActive(false);
}

// What runs from where it comes down touches those whom it strikes, and nobody else.
void SkillWonder::DrawMark(Scenery& scenery)
{
    const float after = _age - ImpactTime, shown = (GivesWay() ? 0.4f : 1) * Left(0.15f);
    if (after > 0) KeepsToLane() ? LightLane(scenery, after, shown) : DrawRings(scenery, after, shown);
}

bool SkillWonder::KeepsToLane() const { return _breadth < LaneWidth; }
float SkillWonder::Speed() const { return KeepsToLane() ? WaveSpeed : RingSpeed; }

// Each has a dark edge, or pale ground would swallow it.
void SkillWonder::DrawRings(Scenery& scenery, float after, float shown) const
{
    constexpr float width = 0.42f;
    for (int i = 0; i < 3; ++i) {
        const float age = after - 0.07f * static_cast<float>(i), radius = age * RingSpeed;
        if (age <= 0 || radius > RingReach) continue;
        const Vector3 middle = ShownAt() + Vector3{To.x, 0, To.z};
        const float alpha = (1 - radius / RingReach) * shown;
        scenery.Ring(middle, radius + 0.55f * width, 0.25f * width, Edge.WithAlpha(0.45f * alpha));
        scenery.Ring(middle, radius, width, Lerp(Light, engine::Color::White, 0.45f).WithAlpha(0.95f * alpha));
    }
}

// A wave runs along the one lane, and for a moment leaves it lit, as the hero himself hides much of it.
void SkillWonder::LightLane(Scenery& scenery, float after, float shown) const
{
    constexpr float step = 1, edge = 0.14f;
    const Vector3 middle = ShownAt() + Vector3{To.x, 0, To.z};
    const float reach = std::min(after * Speed(), RingReach), half = _breadth / 2;
    const Color color = Lerp(Light, engine::Color::White, 0.45f).WithAlpha(shown);
    const float near = std::max(middle.z - reach, ShownAt().z);
    for (float z = near; z < middle.z + reach; z += step) {
        std::array<std::optional<View::Spot>, 4> corners;
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const bool isLeft = i == 0 || i == 3, isNear = i < 2;
            corners[i] = scenery.SpotOnGround(middle.x + (isLeft ? -half : half), isNear ? z : z + step);
        }
        if (std::ranges::any_of(corners, [](const auto& corner) { return !corner; })) continue;  // a gap
        const auto& [a, b, c, d] = corners;
        scenery.Marks().Area({a->at, b->at, c->at, d->at}, color.WithAlpha(0.6f * shown));
        for (const auto& [from, to] : {std::pair(*a, *d), std::pair(*b, *c)}) {
            scenery.Marks().Line({{from.at, edge * from.scale, color}, {to.at, edge * to.scale, color}});
        }
    }
}

bool SkillWonder::IsOfHero() const { return bool{GetInParent<PlayerController>()}; }

bool SkillWonder::IsBeforeBoss() const { return IsOfHero() && EnemyManager::Instance().Target.Value(); }

// One has seen it, and needs to see where a boss strikes. While the ground is red it never hides anything.
bool SkillWonder::GivesWay() const
{
    constexpr float seen = 0.05f;  // after it has come down
    const bool isSeen = _age > ImpactTime + seen && !IsFirstRun();
    return IsBeforeBoss() && (isSeen || IsRedGround());
}

// A hero is free again soon after it is gone, and nothing of it stays until then.
float SkillWonder::Left(float fading) const
{
    constexpr float after = 0.1f;
    return IsOfHero() ? Clamp01((LifeTime + after - _age) / fading) : 1;
}

Vector3 SkillWonder::WhereNow() const
{
    constexpr float slidesIn = 0.22f;
    // What grows out of the ground falls on a boss, too.
    const Vector3 from{From.x, IsBeforeBoss() ? std::abs(From.y) : From.y, From.z};
    const Vector3 above = _height > 0 ? To + Vector3{0, _height, 0} : from;
    if (_hangs) return LerpUnclamped(From, above, Eased(Ease::OutBack, Clamp01(_hung / slidesIn)));
    const float coming = Clamp01(_age / ImpactTime);
    if (_age < ImpactTime) return LerpUnclamped(above, To, coming * coming);
    // Before a boss nobody runs into it, so it takes its time.
    const float over = IsBeforeBoss() ? LeavesAt() + LeapTime : LifeTime;
    return LerpUnclamped(To, Beyond, (_age - ImpactTime) / (over - ImpactTime));
}

// He has it on his head, where it hides neither red ground nor his face for long.
std::optional<Vector3> SkillWonder::HeadOfBoss() const
{
    constexpr float high = 0.6f, before = 0.5f;
    if (!IsBeforeBoss()) return {};
    const auto figure = EnemyManager::Instance().Target.Value()->GetInChildren<WorldFigure>();
    if (!figure) return {};
    return figure->ShownAt() + Vector3{0, high * figure->Height, -before};
}

// The way is free at once; from a boss's head it tumbles off the course. What flies on by itself only fades.
SkillWonder::Leap SkillWonder::LeapOff() const
{
    const float since = _age - LeavesAt();
    if (since <= 0) return {{}, 0, 1};
    if (!IsOfHero()) {
        const float leaving = Clamp01(since / LeaveTime);
        return {{0, 4 * leaving * leaving, 0}, 0, 1 - leaving};
    }
    constexpr float flying = 2;
    const float share = Clamp01(since / LeapTime), side = _party.x < 0 ? -1.0f : 1.0f;
    const float alpha = Clamp01(4 * (1 - share));
    if (Distance(To, Beyond) > flying) return {{}, 0, alpha};
    if (IsBeforeBoss()) return {{5 * side * share, 6 * share - 11 * share * share, 0}, 130 * side * share, alpha};
    return {{5 * side * share, 9 * share - 3 * share * share, 0}, 40 * side * share, alpha};
}

// On a head it stays until he has stopped reeling.
float SkillWonder::LeavesAt() const { return IsBeforeBoss() ? LifeTime + 0.1f : LifeTime - LeaveTime; }

bool SkillWonder::IsAnySeen()
{
    return std::ranges::any_of(World::Current().FindAll<SkillWonder>(false),
                               [](const auto& one) { return one->IsOfHero(); });
}

void SkillWonder::Draw(Scenery& scenery)
{
    const float after = std::max(0.0f, _age - ImpactTime);
    const float squash = 0.22f * std::exp(-9 * after) * std::cos(24 * after) * (_age < ImpactTime ? 0.0f : 1.0f);
    const auto head = HeadOfBoss();
    const Vector3 party = IsOfHero() ? Vector3{_party.x, _party.y, ShownAt().z} : ShownAt();
    const float sways = _hangs ? 4 * std::sin(16 * _hung) : 0.0f;
    const auto [way, turn, alpha] = LeapOff();
    // He stands far off, but above his head there is room for this much.
    constexpr float farOff = 1.25f, room = 4;
    const float high = PictureSize(Picture).y * Size / Scenery::PerUnit;
    const float share = head ? std::min(farOff, room / std::max(high, 0.1f)) : 1;
    scenery.Picture(Picture, (head ? *head - To : party) + WhereNow() + way,
                    {.size = share * Size * _growth,
                     .turn = sways + turn,
                     .stretch = {1 + squash, 1 - squash},
                     .alpha = alpha,
                     .glows = true});
}

// At the feet, on the side where there is more room. Where several call at once, one reads one's own word. It gives way
// to red ground, which one has to read at once. Before a boss it is small and white: golden words are his.
void SkillWonder::DrawAbove(Scenery& scenery)
{
    constexpr float shown = 0.35f;
    const float age = _age - ImpactTime;
    if (Word.empty() || age < 0 || age > shown) return;
    const auto caller = GetInParent<PlayerController>();
    if (!caller || caller->IsRemote()) return;
    if (IsRedGround()) return;
    const Vector3 party = ShownAt();
    const float side = party.x < 0 ? 1.0f : -1.0f, size = 1 + 0.25f * std::exp(-14 * age) * std::cos(30 * age);
    const bool isBeforeBoss = EnemyManager::Instance().Target.Value() && !IsFirstRun();
    scenery.Letters(Word, isBeforeBoss ? "murmur" : "shout", party + Vector3{2.1f * side, 0.2f, -0.8f},
                    {.size = (isBeforeBoss ? 0.7f : 1.35f) * size,
                     .turn = -9,
                     .alpha = std::min(1.0f, 8 * (1 - age / shown)),
                     .glows = true});
}

float SkillWonder::ReachesIn(const Vector3& place) const
{
    const float way = std::min(Distance(place, ShownAt() + Vector3{To.x, 0, To.z}), RingReach);
    return std::max(ImpactTime + way / Speed() - _age, 0.0f);
}

void SkillWonder::MakeDrawings() const { DrawingsAhead::Current().Picture(Picture); }

}
