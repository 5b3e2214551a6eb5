#include "game/enemies/struck_figure.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/world_figure.h"
#include "game/combat/damage_info.h"
#include "game/motions/effect_manager.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "game/player/skill_wonder.h"
#include "game/run/run_coordinator.h"

// Seconds since the blow: it comes out, both hold still, it flies. Lengths count from the hero's feet; to the side
// means towards the edge of the course that is nearer, so that it never flies over the lanes that one reads.

namespace Orvane {

FIELDS(StruckFigure, Row, Twinkle)

namespace {

constexpr float ComingOut = 2 / 60.0f;
constexpr float HoldingStill = 0.1f;  // after an ordinary blow
constexpr float HoldingLongest = 0.17f;
constexpr float WayHome = 0.3f;
constexpr float Landing = 0.25f;
constexpr float WayToTheSky = 0.62f;

constexpr float HeroWidth = 0.9f, HeroHides = 5.5f;  // what is nearer than that behind him can't be seen
constexpr float ArmsLength = 3.2f;                   // what is farther is met by magic
constexpr float ClearOfHim = 0.07f, PastAll = 3;     // then not even who passes beside him hides it
constexpr Vector2 Whole{1, 1};

// How many the own party has struck, one soon after the other.
struct Streak {
    double last = -10;
    int count = 0;

    int Next()
    {
        constexpr double soon = 2.6;
        constexpr int most = 6;
        const double now = Time().game;
        if (now - last > soon) count = 0;
        if (now > last) ++count;  // one stroke may hit two
        last = now;
        return std::min(count, most);
    }
};

// An ordinary blow has 1.
float ForceOf(const std::vector<DamageInfo>& damages)
{
    float force = 0;
    for (const auto& one : damages) {
        const float own = one.DamageType == DamageType::Weak ? 1.2f : one.DamageType == DamageType::Resist ? 0.8f : 1;
        force = std::max(force, one.IsCritical ? own + 0.5f : own);
    }
    return force;
}

// How wide paper looks that turns like a top. Seen from its edge it would be gone.
float WidthOfTop(float degrees)
{
    constexpr float thinnest = 0.4f;
    const float width = std::cos(degrees * DegreesToRadians);
    return std::copysign(std::max(std::abs(width), thinnest), width);
}

}

// ---- It is struck ----

void StruckFigure::Take(const std::vector<DamageInfo>& damages, const PlayerController& striker)
{
    const auto& character = striker.CurrentCharacter();
    const Vector3 hero = ShownPlace(striker.Self());
    const bool isSwept = character.IsActivatingSkill().Value();  // away by a skill, with all others
    Get<WorldFigure>()->Color.a = 1;
    _look = character.Attacks().Look();
    _force = ForceOf(damages);
    _age = 0;
    ComeOut(hero, isSwept, isSwept ? 0 : character.Attacks().Swings());
    _held = std::min(HoldingStill * _force * _force, HoldingLongest);
    if (isSwept) {
        const auto wonder = character.Self().GetInChildren<SkillWonder>();
        if (wonder) _held += wonder->ReachesIn(_from);
    } else {
        character.Weight().Stop(ComingOut + _held);
    }
    Burst(hero, character, isSwept, striker.IsRemote() ? 1 : Own<Streak>().Next());
    if (_force > 1.1f && !striker.IsRemote()) Get<ImpulseSource>()->Fire({0.05f * _side, -0.09f, 0});
}

void StruckFigure::ComeOut(const Vector3& hero, bool isSwept, float swings)
{
    _from = Get<WorldFigure>()->ShownAt();
    _behindHero = hero.z + 0.5f;
    const Vector3 way = ShownPlace(Self()) - hero;  // it may have looked past him already
    const bool isHidden = !isSwept && std::abs(way.x) < HeroWidth && way.z < HeroHides;
    const float outwards = isHidden ? hero.x : isSwept ? _from.x : way.x;
    _side = swings != 0 ? swings : outwards < 0 ? -1.0f : 1.0f;
    if (!isHidden) {
        _beside = _from + Vector3{0, 0.35f, 0};
    } else if (way.z < ArmsLength) {
        _beside = hero + Vector3{1.9f * _side, 0.35f, -0.2f};
    } else {
        _beside = hero + Vector3{1.15f * _side, 1.1f, way.z};
    }
}

// Between both, before the hero. What is farther has the burst behind it, so that one sees its face.
void StruckFigure::Burst(const Vector3& hero, const Character& character, bool isSwept, int row) const
{
    const bool isBeyond = isSwept || _from.z - hero.z > ArmsLength;
    const Vector3 met =
        isBeyond ? _beside + Vector3{0, 0.7f, 0.4f} : LerpUnclamped(hero, _beside, 0.6f) + Vector3{0, 0.95f, 0};
    const float size = _force * (1 + 0.1f * static_cast<float>(row - 1));
    auto& effects = EffectManager::Instance();
    effects.PlayEffect(met, character.Attacks().Burst(), 1, {}, size);
    if (row >= 3) effects.PlayEffect(met, Row, 1, {}, size);
}

Vector3 StruckFigure::NumberFrom(const PlayerController& striker) const
{
    constexpr float edge = 2.7f;  // with a word beside it, beyond that the screen ends
    const Vector3 hero = ShownPlace(striker.Self());
    const bool isNear = _beside.z < hero.z + HeroHides;
    const Vector3 number = _beside + Vector3{0.2f * _side, isNear ? -0.95f : 0.1f, -0.4f};
    const float lowest = hero.y - 0.2f;  // below it the ground would hide it
    return Vector3{std::clamp(number.x, -edge, edge), std::max(number.y, lowest), number.z} - hero;
}

Stream<Unit> StruckFigure::FlyOff()
{
    _isFelled = true;
    return _gone;
}

// ---- Its way ----

StruckFigure::Stand StruckFigure::Out(float since) const
{
    const float out = Clamp01(since / ComingOut);
    return {LerpUnclamped(_from, _beside, out), Whole + (_look.Squash - Whole) * out, 12 * _side * out};
}

// Head over heels to its lane, where it lands with its weight.
StruckFigure::Stand StruckFigure::Home(float since, const Vector3& home) const
{
    const float back = std::min(since / WayHome, 1.0f), landed = std::max(since - WayHome, 0.0f);
    const float give = landed > 0 ? 0.3f * std::exp(-9 * landed) * std::cos(24 * landed) : 0;
    return {LerpUnclamped(_beside, home, back * back), {1 + give, 1 - give}, 360 * _side * back};
}

StruckFigure::Stand StruckFigure::Sky(float since) const
{
    const float share = std::min(since / WayToTheSky, 1.0f), small = Clamp01(5 * (1 - share));
    // On the left the names of a team's members would hide it.
    const bool areNamesThere = _side < 0 && RunCoordinator::Instance().Players().size() > 1;
    const Vector3 sky{_side * _look.Sky.x * (areNamesThere ? 0.65f : 1.0f), _look.Sky.y, _look.Sky.z};
    const Vector3 arc{0, 4 * _look.Arc * _force * share * (1 - share), 0};
    const float twirl = WidthOfTop(_look.Twirl * since);
    const float spring = 0.3f * std::exp(-9 * since) * std::cos(34 * since);  // back into shape
    return {LerpUnclamped(_beside, sky, share) + arc,
            {small * twirl * (1 - spring), small * (1 + spring)},
            (12 + _look.Spin * since) * _side};
}

// Whom the hero's back would hide leaps up in alarm, so that one sees the blow come. Who comes by on the next lane
// leans away: he touches nobody. Who has passed hides the hero no more.
void StruckFigure::PeepOut()
{
    constexpr float from = 7.5f, fully = 5, high = 1.35f;
    const auto run = RunCoordinator::TryInstance();
    const auto party = run ? run->MyPlayer() : Ref<PlayerController>();
    if (!party || !party->IsInitialized()) return;
    const Vector3 hero = ShownPlace(party->Self()), way = ShownPlace(Self()) - hero;
    constexpr float beside = 0.3f, pale = 0.35f;
    const auto figure = Get<WorldFigure>();
    figure->Color.a = way.z < -beside ? pale : 1;
    const float hidden = way.z < 0 ? 0 : Clamp01(1 - std::abs(way.x) / HeroWidth);
    const float near = Clamp01((from - way.z) / (from - fully));
    constexpr float aside = 0.4f, leaning = 12, sees = 5, close = 2;
    const float neighbour = Clamp01(2 - 2 * std::abs(std::abs(way.x) / LaneWidth - 1));
    const float leans = std::copysign(neighbour * Clamp01((sees - way.z) / (sees - close)), way.x);
    figure->Shift = {aside * leans, high * hidden * near * (2 - near), 0};
    figure->Turn = leaning * leans;
}

void StruckFigure::OnLateUpdate()
{
    if (_age < 0) return PeepOut();
    _age += Time().delta;
    const Vector3 home = ShownPlace(Self());
    const float flown = _age - ComingOut - _held;
    const bool isOver = flown >= (_isFelled ? WayToTheSky : WayHome + Landing);
    if (isOver) _age = -1;
    if (isOver && !_isFelled) return Show({home}, home);
    const Stand stand = flown <= 0 ? Out(_age) : _isFelled ? Sky(flown) : Home(flown, home);
    Show(stand, home);
    if (!isOver) return;
    EffectManager::Instance().PlayEffect(stand.at + Vector3{0, Get<WorldFigure>()->Height / 2, 0}, Twinkle, 1);
    _gone.OnNext();
}

// It turns around its middle, not around its foot, and shines at night as long as it flies.
void StruckFigure::Show(const Stand& stand, const Vector3& home) const
{
    const auto figure = Get<WorldFigure>();
    const float half = figure->Height * 0.5f, angle = stand.turn * DegreesToRadians;
    figure->Shift = stand.at + Vector3{-half * std::sin(angle), half * (1 - std::cos(angle)), 0} - home;
    figure->Stretch = stand.stretch;
    figure->Turn = stand.turn;
    figure->OwnLight = IsStruck();
    const float before = _isFelled && _age > ComingOut + _held + ClearOfHim ? PastAll : 0;
    figure->SortingOrder = IsStruck() ? std::max(stand.at.z - _behindHero, 0.0f) + before : 0;
}

}
