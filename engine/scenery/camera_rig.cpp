#include "engine/scenery/camera_rig.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "engine/render/screen.h"
#include "engine/scenery/environment.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/scenic.h"
#include "engine/ui/display.h"

namespace engine {

FIELDS(SmoothPath, Points)
FIELDS(VirtualCamera, Priority, Follow, LookAt, Eye, Following, Width, Path, PathPosition)
FIELDS(MixingCamera, BASE(VirtualCamera), Weights)
FIELDS(CameraBrain, DefaultStyle, DefaultTime)

// ---- Paths ----

// Each point is passed in the direction from the one before it to the one behind it.
Vector3 SmoothPath::PointAt(float share) const
{
    if (Points.empty()) return Place().WorldPosition();
    const float at = Clamp01(share) * static_cast<float>(Points.size() - 1);
    const auto point = [this](int index) {
        return Points[static_cast<std::size_t>(Clamp(index, 0, static_cast<int>(Points.size()) - 1))];
    };
    const int i = static_cast<int>(at);
    const Vector3 from = point(i), to = point(i + 1);
    const Vector3 out = (to - point(i - 1)) / 6, in = (point(i + 2) - from) / 6;
    return Place().ToWorld(Bezier(from, from + out, to - in, to, at - static_cast<float>(i)));
}

// ---- Virtual cameras ----

namespace {

constexpr Vector2 Focus{0, 560};  // where one looks, from the middle of the upper edge
constexpr Vector2 MostShift{260, 320};

struct Switches {
    int count = 0;
};

}

void VirtualCamera::OnEnable() { _switchedOn = ++Own<Switches>().count; }

Eye VirtualCamera::Now() const
{
    engine::Eye eye = Eye;
    if (Path) {
        eye.at += Path->PointAt(PathPosition);
    } else if (Follow) {
        const auto brain = CameraBrain::Main();
        const float ground = brain ? brain->GroundHeight : 0;
        const Vector3 at = ShownPlace(*Follow);
        eye.at += {Following.x * at.x, ground + Following.y * std::max(0.0f, at.y - ground), Following.z * at.z};
    }
    if (Width > 0) eye.scale = Screen::Design.x / Width;
    if (LookAt) {
        const Vector2 way = Focus - View(eye, {}, 0)(ShownPlace(*LookAt)).at;
        eye.shift += {Clamp(way.x, -MostShift.x, MostShift.x), Clamp(way.y, -MostShift.y, MostShift.y)};
    }
    return eye;
}

void MixingCamera::SetWeight(std::size_t child, float weight)
{
    if (child >= Weights.size()) Weights.resize(child + 1);
    Weights[child] = weight;
}

Eye MixingCamera::Now() const
{
    engine::Eye mixed = VirtualCamera::Now();
    float sum = 0;
    std::size_t index = 0;
    for (const auto* child : Self().Children()) {
        const auto camera = child->Get<VirtualCamera>();
        const float weight = camera ? Weight(index++) : 0;
        if (weight <= 0) continue;
        sum += weight;
        mixed = LerpUnclamped(mixed, camera->Now(), weight / sum);
    }
    return mixed;
}

// ---- The brain ----

namespace {

float Eased(BlendStyle style, float share)
{
    switch (style) {
        case BlendStyle::Cut:
            return 1;
        case BlendStyle::EaseInOut:
            return share * share * (3 - 2 * share);
        case BlendStyle::EaseIn:
            return 1 - (1 - share) * (1 - share);  // into the new view, softly
        case BlendStyle::EaseOut:
            return share * share;
        case BlendStyle::Linear:
            break;
    }
    return share;
}

}

Ref<CameraBrain> CameraBrain::Main()
{
    const auto all = World::Current().FindAll<CameraBrain>(false);
    return all.empty() ? nullptr : all.front();
}

Ref<VirtualCamera> CameraBrain::MostImportant() const
{
    Ref<VirtualCamera> best;
    for (const auto& camera : World::Current().FindAll<VirtualCamera>(false)) {
        const auto* above = camera->Self().Parent();
        if (!camera->IsEnabled() || (above && above->Get<MixingCamera>())) continue;
        const auto rank = [](const auto& one) { return std::pair(one->Priority, one->_switchedOn); };
        if (!best || rank(camera) > rank(best)) best = camera;
    }
    return best;
}

// The world hangs on the lower edge of the screen.
Vector3 CameraBrain::ToScreen(const Vector3& point) const
{
    const auto& display = Display::Current();
    const auto spot = View(_now, Air::OfScene().Bend, display.Size().x / 2)(point);
    const Vector2 pixels = Vector2{spot.at.x, Screen::Design.y - spot.at.y} * display.PixelsPerUnit();
    return {pixels.x, pixels.y, spot.far};
}

void CameraBrain::OnLateUpdate()
{
    const auto wanted = MostImportant();
    if (wanted && wanted != _active) {
        const bool isFirst = !_active.IsSet();
        _active = wanted;
        _from = _still;
        _share = isFirst || DefaultTime <= 0 || DefaultStyle == BlendStyle::Cut ? 1 : 0;
    }
    if (_active) {
        if (_share < 1) _share = std::min(1.0f, _share + Time().delta / std::max(DefaultTime, 1e-3f));
        _still = LerpUnclamped(_from, _active->Now(), _share < 1 ? Eased(DefaultStyle, _share) : 1);
    }
    _now = _still;
    auto& impulses = Impulses::Current();
    impulses.Advance(impulses.IgnoresTimeScale ? Time().unscaledDelta : Time().delta);
    if (const auto listener = Get<ImpulseListener>()) _now.at += impulses.ShakeAt(_still.at) * listener->Gain;
}

}
