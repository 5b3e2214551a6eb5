#include "game/ingame/coin_flight.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/render/painter.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "engine/ui/display.h"
#include "engine/ui/rectangle.h"

namespace Orvane {

FIELDS(CoinFlight, BASE(Graphic), CoinIcon, RedCoinIcon)

namespace {

constexpr float FlightTime = 0.5f;
constexpr float Apart = 0.05f;  // seconds
constexpr int Most = 3;         // pieces, however much they are worth

}

void CoinFlight::Add(const Vector3& from, int count, bool areRed)
{
    const auto eye = CameraBrain::Main();
    if (!eye || count < 1) return;
    const Vector3 at = eye->ToScreen(from);
    const int pieces = std::min(count, Most);
    for (int i = 0; i < pieces; ++i) {
        const int worth = count / pieces + (i < count % pieces ? 1 : 0);
        _coins.push_back({{at.x, at.y}, worth, areRed, -Apart * static_cast<float>(i)});
    }
    _missing[areRed].Set(_missing[areRed].Value() + count);
}

void CoinFlight::OnUpdate()
{
    for (auto& coin : _coins) coin.age += Time().delta;
    std::erase_if(_coins, [this](const Coin& coin) {
        if (coin.age < FlightTime) return false;
        _missing[coin.isRed].Set(_missing[coin.isRed].Value() - coin.worth);
        return true;
    });
}

void CoinFlight::Draw(Painter& painter, const Rect& area)
{
    const float scale = Display::Current().PixelsPerUnit();
    for (const auto& coin : _coins) {
        if (coin.age < 0) continue;
        const float share = coin.age / FlightTime, way = share * share * (3 - 2 * share), left = 1 - way;
        const Vector2 to = (coin.isRed ? RedCoinIcon : CoinIcon)->ToScreen({});
        const float middle = area.width * scale / 2;
        const Vector2 by{middle + (coin.from.x < middle ? -0.95f : 0.95f) * middle,
                         LerpUnclamped(coin.from.y, to.y, 0.7f)};
        const Vector2 at = (coin.from * (left * left) + by * (2 * left * way) + to * (way * way)) / scale;
        const auto scope = painter.Keep();
        painter.Move({area.x + at.x, area.YMax() - at.y});
        painter.Scale({std::cos(14 * coin.age), 1});
        constexpr float size = 46;
        painter.Picture(coin.isRed ? "run/coin_red.svg" : "run/coin.svg", {-size / 2, -size / 2, size, size});
    }
}

}
