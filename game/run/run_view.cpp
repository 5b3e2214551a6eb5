#include "game/run/run_view.h"

#include <algorithm>
#include <cmath>

#include "engine/app/content.h"
#include "engine/core/numbers.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/screen.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/scenic.h"
#include "engine/ui/camera.h"
#include "game/run/backdrop.h"
#include "game/run/ground_painter.h"
#include "game/run/terrain.h"

namespace Orvane {

FIELDS(RunView, BASE(Graphic), StageRoot, ChangeTime)

namespace {

constexpr float Behind = -6;  // the world is drawn from here,
constexpr float Ahead = 57;   // up to a bank of clouds;
constexpr float GroundBehind = -10;
constexpr float GroundAhead = 75;

}

float RunView::Travelled() const { return StageRoot ? -ShownPlace(*StageRoot).z : 0; }

void RunView::OnUpdate()
{
    const float step = Time().delta / std::max(ChangeTime, 1e-3f);
    _change = std::min(1.0f, _change + step);
    _air = Lerp(_air, Air::OfScene(), _isOpen ? 1 - std::exp2(-5 * step) : 1);

    // Air rushes by as fast as one runs.
    constexpr float fullSpeed = 10;  // units a second
    const float way = Travelled() - std::exchange(_travelled, Travelled());
    if (Time().delta > 0 && way >= 0) _wind += (Clamp01(way / Time().delta / fullSpeed) - _wind) * 0.1f;

    // The eye rises and sinks with the ground below what it follows.
    const auto brain = CameraBrain::Main();
    if (!brain || !brain->Active() || !brain->Active()->Follow) return;
    const Vector3 at = ShownPlace(*brain->Active()->Follow);
    const float travelled = Travelled();
    std::optional<float> ground;
    for (const auto& stretch : VisibleGround(travelled, at.z - 0.1f, at.z + 0.1f)) {
        const float height = stretch.HeightAt(travelled + at.z);
        if (height < at.y + 0.5f) ground = std::max(ground.value_or(height), height);
    }
    constexpr float halfWay = 0.1f;  // seconds
    if (ground) brain->GroundHeight = *ground + (brain->GroundHeight - *ground) * std::exp2(-Time().delta / halfWay);
}

// A new sky comes when it has been composed. Before the first there is only its light.
bool RunView::IsReady(Painter& painter, const Rect& area)
{
    const auto& wanted = Environment::Current().Sky;
    if (wanted.empty()) return false;
    bool hasSky = PrepareSky(wanted, area.Size());
    if (DrawingsAhead::Current().IsUrgent()) {
        DrawingsAhead::Current().MakeAll(painter);
        hasSky = true;
    }
    if (wanted != _sky && hasSky) {
        _change = _sky.empty() ? 1 : 0;
        _skyBefore = std::exchange(_sky, wanted);
    }
    _isOpen = _isOpen || (!_sky.empty() && DrawingsAhead::Current().IsEmpty());
    if (!_isOpen) {
        const auto& sky = Settings<Sky>("Skies/" + wanted);
        painter.Gradient(area, sky.Top, sky.Horizon);
    }
    return _isOpen;
}

void RunView::Draw(Painter& painter, const Rect& area)
{
    const auto brain = CameraBrain::Main();
    const auto camera = brain ? brain->Get<Camera>() : nullptr;
    if (!brain || (camera && !camera->IsEnabled()) || !IsReady(painter, area)) return;
    DrawSkies(painter, area);  // they have no up and down, and large pictures are dear to turn
    const auto scope = painter.Keep();
    if (const float roll = brain->Now().roll; roll != 0) {
        // Turned, it must still cover its corners.
        const float angle = std::abs(roll) * DegreesToRadians;
        const float larger =
            std::cos(angle) + std::sin(angle) * std::max(area.height / area.width, area.width / area.height);
        painter.Move(area.Center());
        painter.Turn(roll);
        painter.Scale({larger, larger});
        painter.Move(-area.Center());
    }
    // The world hangs on the lower edge: higher screens show more sky.
    const auto world = painter.Keep();
    painter.Move({area.x, area.YMax() - Screen::Design.y});
    DrawWorld(painter, area.width / 2);
    painter.Move({-area.x, Screen::Design.y - area.YMax()});
    DrawFrame(painter, area, Settings<Sky>("Skies/" + _sky));
}

void RunView::DrawSkies(Painter& painter, const Rect& area) const
{
    DrawSky(painter, area, _change < 1 ? _skyBefore : _sky);
    if (_change >= 1) return;
    const auto scope = painter.Keep();
    painter.Fade(_change);
    DrawSky(painter, area, _sky);
}

void RunView::DrawWorld(Painter& painter, float middle) const
{
    const auto& eye = CameraBrain::Main()->Now();
    const View view(eye, _air.Bend, middle);
    const Light light = _air.Under(Environment::Current().Veil);
    const float travelled = Travelled();
    const auto& sky = Settings<Sky>("Skies/" + _sky);

    Scenery beside(painter, view, light);
    DrawAside(beside, sky, travelled);
    const float behind = GroundBehind + eye.at.z;
    const auto ground = VisibleGround(travelled, behind, GroundAhead);
    Ink ink;
    for (const auto& stretch : ground) {
        PaintGround(ink, view, light, stretch, travelled, behind, GroundAhead);
    }
    ink.DrawTo(painter);

    const Terrain terrain(view, ground, travelled);
    Scenery scenery(painter, view, light, &terrain);
    DrawFarEnd(scenery, Ahead);
    scenery.DrawAll(Behind + eye.at.z, Ahead);
    DrawAir(scenery, sky, travelled, _wind);
}

}
