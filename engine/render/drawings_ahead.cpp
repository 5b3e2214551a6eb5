#include "engine/render/drawings_ahead.h"

#include <limits>
#include <utility>

#include "engine/app/engine.h"
#include "engine/core/stop_watch.h"
#include "engine/render/figure.h"
#include "engine/render/painter.h"
#include "engine/render/pictures.h"
#include "engine/rx/time.h"

namespace engine {

DrawingsAhead& DrawingsAhead::Current() { return Own<DrawingsAhead>(); }

void DrawingsAhead::Add(const std::string& key, Work work)
{
    if (_known.insert(key).second) _waiting.push_back(std::move(work));
}

void DrawingsAhead::Picture(const std::string& address)
{
    if (address.empty()) return;
    Add(address, [address](Painter& painter) {
        const Vector2 size = PictureSize(address);
        return !painter.Prepare([&] { painter.Picture(address, {0, 0, size.x, size.y}); });
    });
}

void DrawingsAhead::Figure(const std::string& name, float height)
{
    if (name.empty()) return;
    Add(name + "/" + std::to_string(height), [name, height](Painter& painter) {
        return !painter.Prepare([&] { painter.Figure(FigurePose(name, "idle", 0), {}, height); });
    });
}

bool DrawingsAhead::IsUrgent() const
{
    constexpr int seldom = 3;
    return Time().frame - _lastDrawn > seldom;
}

void DrawingsAhead::MakeAll(Painter& painter) { MakeSome(painter, std::numeric_limits<double>::max()); }

void DrawingsAhead::MakeSome(Painter& painter, double milliseconds)
{
    _lastDrawn = Time().frame;
    const StopWatch watch;
    _isPatient = milliseconds < std::numeric_limits<double>::max();
    for (std::size_t next = 0; next < _waiting.size() && watch.Milliseconds() < milliseconds;) {
        const auto work = _waiting[next];  // it may add more
        if (work(painter)) {
            _waiting.erase(_waiting.begin() + static_cast<std::ptrdiff_t>(next));
        } else {
            next += std::exchange(_isAwaiting, false);
        }
    }
    _isPatient = false;
}

}
