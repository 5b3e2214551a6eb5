/*
 * Darkens the upper part of its area and tints the light of the world for as long as somebody
 * wants it. Begin and End only change a count and the settings. OnUpdate turns these into _fallen,
 * from 0 to 1, which drives both the shared Environment's Veil and the opacity in Draw. When
 * nobody wants it and it has faded out, it switches itself off.
 */
#include "game/ingame/rush/dusk_sky.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/object/entity.h"
#include "engine/render/painter.h"
#include "engine/rx/time.h"
#include "engine/scenery/environment.h"

namespace Orvane {

FIELDS(DuskSky, BASE(Graphic), Depth, LeaveTime)

void DuskSky::Begin(float seconds, Mood mood)
{
    _fallTime = seconds;
    _mood = mood;
    // A Begin on top of another still replaces mood and time for both, and the dusk goes on from
    // where it is.
    if (++_wanted > 1) return;
    Self().SetActive(true);
}

void DuskSky::End() { _wanted = std::max(_wanted - 1, 0); }

void DuskSky::OnUpdate()
{
    const float delta = Time().unscaledDelta;
    _age += delta;
    // With _fallTime 0.5 a frame of 0.1 s adds 0.2; with LeaveTime 0.25 it takes away 0.4. The
    // clamp ends at exactly 0, which the test for switching off needs.
    _fallen = _wanted > 0 ? std::min(_fallen + delta / _fallTime, 1.0f) : std::max(_fallen - delta / LeaveTime, 0.0f);
    const auto shade = [this](const engine::Color& dusk) { return Lerp(engine::Color::White, dusk, _fallen); };
    Environment::Current().Veil =
        _mood == Mood::Sad ? Environment::Shade{shade({0.66f, 0.74f, 0.86f, 1}), shade({0.62f, 0.7f, 0.82f, 1}),
                                                shade({0.7f, 0.76f, 0.88f, 1})}
                           : Environment::Shade{shade({0.72f, 0.66f, 0.86f, 1}), shade({0.62f, 0.5f, 0.8f, 1}),
                                                shade({0.9f, 0.68f, 0.86f, 1})};
    if (_wanted == 0 && _fallen == 0) Self().SetActive(false);
}

void DuskSky::OnDisable()
{
    _fallen = 0;
    Environment::Current().Veil = {};
}

void DuskSky::Draw(Painter& painter, const Rect& area)
{
    const auto scope = painter.Keep();
    painter.Fade(_fallen);
    const engine::Color night{0.17f, 0.13f, 0.42f, 0.82f}, light{1, 0.86f, 0.5f, 0.15f};
    if (_mood == Mood::Sad) {
        const engine::Color rain{0.25f, 0.33f, 0.5f, 0.75f};
        return painter.Gradient({area.x, area.y, area.width, Depth}, rain, rain.WithAlpha(0));
    }
    // Over a boss whom a skill strikes one reads what it has cost him.
    const float depth = _mood == Mood::Tense ? 0.65f * Depth : Depth;
    painter.Gradient({area.x, area.y, area.width, depth}, night, night.WithAlpha(0));
    if (_mood != Mood::Festive) return;

    constexpr int rays = 7;
    constexpr float half = 4 * DegreesToRadians, turn = 5 * DegreesToRadians;  // of a ray's width; a second
    const Vector2 from{area.Center().x, area.y + Depth * 0.8f};
    Vertex corners[3 * rays];
    for (int i = 0; i < rays; ++i) {
        // The seven rays fan from about 13 to 167 degrees, the middle one upright, and sway
        // together by up to 5 degrees either way.
        const float angle = 180 * DegreesToRadians * (static_cast<float>(i) + 0.5f) / rays + turn * std::sin(_age);
        const auto at = [&](float way) {
            return from + Vector2{std::cos(angle + way), -std::sin(angle + way)} * Depth;
        };
        corners[3 * i] = {from, light};
        corners[3 * i + 1] = {at(-half), light};
        corners[3 * i + 2] = {at(half), light};
    }
    painter.Triangles(corners);
}

}
