#include "engine/render/drawings_ahead.h"

#include <chrono>

#include "engine/app/engine.h"
#include "engine/render/figure.h"
#include "engine/render/painter.h"
#include "engine/render/pictures.h"

namespace engine {

DrawingsAhead& DrawingsAhead::Current() { return Own<DrawingsAhead>(); }

void DrawingsAhead::Add(const std::string& key, Function<void(Painter&)> draw)
{
    if (_known.insert(key).second) _waiting.push_back(std::move(draw));
}

void DrawingsAhead::Picture(const std::string& address)
{
    if (address.empty()) return;
    Add(address, [address](Painter& painter) {
        const Vector2 size = PictureSize(address);
        painter.Picture(address, {0, 0, size.x, size.y});
    });
}

void DrawingsAhead::Figure(const std::string& name, float height)
{
    if (name.empty()) return;
    Add(name + "/" + std::to_string(height),
        [name, height](Painter& painter) { painter.Figure(FigurePose(name, "idle", 0), {}, height); });
}

void DrawingsAhead::MakeSome(Painter& painter, double seconds)
{
    const auto start = std::chrono::steady_clock::now();
    while (!_waiting.empty()) {
        const auto& draw = _waiting.front();
        if (!painter.Prepare([&] { draw(painter); })) {
            _waiting.pop_front();
        } else if (std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() > seconds) {
            return;
        }
    }
}

}
