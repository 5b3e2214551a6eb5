/*
 * Hands over drawing jobs, each under a key, that prepare graphics and pictures with a painter.
 */
#include "game/ui/screen_drawings.h"

#include "engine/render/drawings_ahead.h"
#include "engine/render/painter.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rectangle.h"

namespace Orvane {

void PrepareScreen(const Entity& screen)
{
    int count = 0;
    for (const auto& one : screen.GetAllInChildren<engine::Graphic>()) {
        // The running number keeps graphics of the same screen apart.
        const auto key = "screen " + screen.Name() + "/" + std::to_string(++count);
        engine::DrawingsAhead::Current().Add(key, [one](engine::Painter& painter) {
            // The graphic can be gone when the job runs; the answer is then the same as when
            // Prepare gives false.
            if (!one) return true;
            const Vector2 size = one->Frame().Size();
            return !painter.Prepare([&] { one->Draw(painter, {-size.x / 2, -size.y / 2, size.x, size.y}); });
        });
    }
}

void PreparePicture(const std::string& address, Vector2 size)
{
    engine::DrawingsAhead::Current().Add("screen " + address, [address, size](engine::Painter& painter) {
        return !painter.Prepare([&] { painter.Picture(address, {0, 0, size.x, size.y}); });
    });
}

}
