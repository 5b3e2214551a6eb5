#include "game/enemies/struck_figure.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/world_figure.h"
#include "game/combat/damage_info.h"
#include "game/ingame/effect_manager.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"

namespace Orvane {

FIELDS(StruckFigure, Row, Twinkle)

namespace {

constexpr float BurstOut = 2 / 60.0f;                // seconds until it is beside the hero
constexpr float BackHome = 0.3f;                     // to its lane
constexpr float FlightTime = 0.62f;                  // out of sight
constexpr float HeroWidth = 0.9f, HeroHides = 5.5f;  // what is nearer than that behind him can't be seen
constexpr float ArmsLength = 3.2f;                   // what is farther is met by magic

// How many the own party has struck, one soon after the other.
struct Streak {
    double last = -10;
    int count = 0;

    int Next()
    {
        constexpr double soon = 2.6;
        const double now = Time().game;
        if (now - last > soon) count = 0;
        if (now > last) ++count;  // one stroke may hit two
        last = now;
        return std::min(count, 6);
    }
};

float ForceOf(const std::vector<DamageInfo>& damages)
{
    float force = 0;
    for (const auto& one : damages) {
        const float own = one.DamageType == DamageType::Weak ? 1.2f : one.DamageType == DamageType::Resist ? 0.8f : 1;
        force = std::max(force, one.IsCritical ? own + 0.3f : own);
    }
    return force;
}

}

void StruckFigure::Take(const std::vector<DamageInfo>& damages, const PlayerController& striker)
{
    auto& hero = striker.CurrentCharacter();
    const Vector3 at = ShownPlace(striker.Self());
    _from = Get<WorldFigure>()->ShownAt();
    const Vector3 way = _from - at;
    const bool isFar = hero.IsActivatingSkill().Value();  // and sweeps all of them away
    const bool isHidden = !isFar && std::abs(way.x) < HeroWidth && way.z < HeroHides;
    _side = (isHidden ? at.x : isFar ? _from.x : way.x) < 0 ? -1.0f : 1.0f;
    _beside = !isHidden            ? _from + Vector3{0, 0.35f, 0}
              : way.z < ArmsLength ? at + Vector3{_side * 1.4f, 0.75f, 0.1f}
                                   : at + Vector3{_side * 1.15f, 1.1f, way.z};
    _look = hero.Attacks().Look();
    _force = ForceOf(damages);

    const int row = striker.IsRemote() ? 1 : Own<Streak>().Next();
    const float size = _force * (1 + 0.1f * static_cast<float>(row - 1));
    _held = 0.066f * _force * _force + (isFar ? 0.014f * std::max(way.z, 0.0f) : 0);
    _age = 0;
    if (!isFar) hero.Weight().Stop(BurstOut + _held);

    auto& effects = EffectManager::Instance();
    const bool isBeyond = isFar || way.z > ArmsLength;  // else it is met between both
    const Vector3 met =
        isBeyond ? _beside + Vector3{0, 0.7f, -0.5f} : at + (_beside - at) * 0.55f + Vector3{0, 0.5f, -0.9f};
    effects.PlayEffect(met, hero.Attacks().Burst(), 1, {}, size);
    if (row >= 3) effects.PlayEffect(met, Row, 1, {}, size);
    if (_force > 1.1f && !striker.IsRemote()) Get<ImpulseSource>()->Fire({0.05f * _side, -0.09f, 0});
}

Vector3 StruckFigure::NumberFrom(const PlayerController& striker) const
{
    constexpr float edge = 3.3f;  // beyond it the screen ends
    const Vector3 at = ShownPlace(striker.Self());
    const Vector3 number = _beside + Vector3{0.2f * _side, _beside.z < at.z + HeroHides ? -0.95f : 0.1f, -0.4f};
    return Vector3{std::clamp(number.x, -edge, edge), number.y, number.z} - at;
}

Stream<Unit> StruckFigure::FlyOff()
{
    _isFelled = true;
    return _gone;
}

// ---- Its way ----

StruckFigure::Stand StruckFigure::Now(const Vector3& home)
{
    const float out = Clamp01(_age / BurstOut), flown = _age - BurstOut - _held;
    if (flown <= 0) {
        const Vector2 whole{1, 1};
        return {LerpUnclamped(_from, _beside, out), whole + (_look.Squash - whole) * out, 12 * _side * out};
    }
    if (!_isFelled) {
        const float back = std::min(flown / BackHome, 1.0f);
        return {LerpUnclamped(_beside, home, back * back), {1, 1}, 360 * _side * back};
    }
    const float share = std::min(flown / FlightTime, 1.0f), small = Clamp01(5 * (1 - share));
    const Vector3 sky{_side * _look.Sky.x, _look.Sky.y, _look.Sky.z};
    const Vector3 up{0, 4 * _look.Arc * _force * share * (1 - share), 0};
    const float twirl = std::cos(_look.Twirl * DegreesToRadians * flown);
    const float spring = 0.3f * std::exp(-9 * flown) * std::cos(34 * flown);  // back into shape
    return {LerpUnclamped(_beside, sky, share) + up,
            {small * twirl * (1 - spring), small * (1 + spring)},
            12 * _side + _look.Spin * _side * flown};
}

void StruckFigure::OnLateUpdate()
{
    if (_age < 0) return;
    _age += Time().delta;
    const auto figure = Get<WorldFigure>();
    const Vector3 home = ShownPlace(Self());
    const bool isOver = _age >= BurstOut + _held + (_isFelled ? FlightTime : BackHome);
    const auto stand = isOver && !_isFelled ? Stand{home} : Now(home);
    // A wheel turns around its middle, not around its foot.
    const float half = figure->Height * 0.5f, angle = stand.turn * DegreesToRadians;
    figure->Shift = stand.at + Vector3{-half * std::sin(angle), half * (1 - std::cos(angle)), 0} - home;
    figure->Stretch = stand.stretch;
    figure->Turn = stand.turn;
    figure->OwnLight = !isOver;  // it is seen at night as well
    if (!isOver) return;
    _age = -1;
    if (!_isFelled) return;
    EffectManager::Instance().PlayEffect(figure->ShownAt() + Vector3{0, half, 0}, Twinkle, 1);
    _gone.OnNext();
}

}
