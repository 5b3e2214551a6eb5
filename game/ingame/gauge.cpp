#include "game/ingame/gauge.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/render/painter.h"
#include "engine/render/theme.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(Gauge, BASE(Graphic), Fill, WarnsWhenLow, FlashesWhenFull)

namespace {

constexpr float Rim = 4;
constexpr engine::Color LostColor{1, 0.96f, 0.75f, 1};

}

Subscription Gauge::Initialize(const Stream<int>& current, const Stream<int>& max, float updateSpeed,
                               float initialValue)
{
    const auto shares = CombineLatest(current, max).Map([](const std::tuple<int, int>& values) {
        const auto [now, most] = values;
        return most > 0 ? Clamp01(static_cast<float>(now) / static_cast<float>(most)) : 1;
    });
    return Begin(shares, updateSpeed, initialValue);
}

Subscription Gauge::Initialize(const Stream<float>& current, float updateSpeed, float initialValue)
{
    return Begin(current, updateSpeed, initialValue);
}

Subscription Gauge::Begin(const Stream<float>& targets, float updateSpeed, float initialValue)
{
    _updateSpeed = updateSpeed;
    _target = _value = _lost = initialValue;
    return EndWith(life, targets).Subscribe([this](float target) { _target = target; });
}

void Gauge::OnUpdate()
{
    const float step = _updateSpeed * Time().delta;
    if (_value == _target) _lost = MoveTowards(_lost, _value, step);
    _value = MoveTowards(_value, _target, step);
    _lost = std::max(_lost, _value);
}

void Gauge::Draw(Painter& painter, const Rect& area)
{
    painter.Panel("bar", area);
    const Rect inner{area.x + Rim, area.y + Rim, area.width - 2 * Rim, area.height - 2 * Rim};
    const auto paint = [&](float from, float to, engine::Color color) {
        if (to <= from) return;
        const auto scope = painter.Keep();
        painter.Clip({inner.x + inner.width * from, inner.y, inner.width * (to - from), inner.height});
        painter.Panel("bar-fill", inner, Look::Normal, color);
    };
    const char* warning = _value < 0.25f ? "red" : "gold";
    const auto& theme = Theme::Instance();
    constexpr double flash = 0.6;
    const bool flashes = FlashesWhenFull && _value >= 1 && std::fmod(Time().real, flash) < flash / 2;
    // What is left of a life is seen to the last.
    const float stub = 0.6f * inner.height / std::max(inner.width, 1.0f);
    const float shown = _value > 0 ? std::max(_value, stub) : 0;
    paint(0, shown, flashes ? LostColor : theme.ColorOf(WarnsWhenLow && _value < 0.5f ? warning : Fill));
    paint(shown, _lost, LostColor);
}

}
