#include "game/player/skill_wonder.h"

#include <cmath>

#include "engine/core/numbers.h"
#include "engine/object/entity.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/scenery.h"

namespace Orvane {

FIELDS(SkillWonder, Picture, Light, Size, From, To, Beyond, ImpactTime, LifeTime, SortingOrder)

namespace {

constexpr float RingSpeed = 26;  // units a second
constexpr float LeaveTime = 0.18f;

}

void SkillWonder::OnUpdate()
{
    const bool wasComing = _age < ImpactTime;
    _age += Time().delta;
    const auto shake = GetInParent<ImpulseSource>();
    if (wasComing && _age >= ImpactTime && shake) shake->Fire({0, -0.35f, 0});
}

// Three rings run from where it comes down.
void SkillWonder::DrawMark(Scenery& scenery)
{
    for (int i = 0; i < 3; ++i) {
        const float age = _age - ImpactTime - 0.08f * static_cast<float>(i), radius = age * RingSpeed;
        if (age <= 0 || radius > 10) continue;
        const Vector3 middle = ShownAt() + Vector3{To.x, 0, To.z};
        scenery.Ring(middle, radius, 0.3f, Light.WithAlpha(0.8f * (1 - radius / 10)));
    }
}

void SkillWonder::Draw(Scenery& scenery)
{
    const float coming = Clamp01(_age / ImpactTime), after = std::max(0.0f, _age - ImpactTime);
    const float leaving = Clamp01((_age - LifeTime + LeaveTime) / LeaveTime);
    const float squash = 0.22f * std::exp(-9 * after) * std::cos(24 * after) * (_age < ImpactTime ? 0.0f : 1.0f);
    const Vector3 place = _age < ImpactTime ? LerpUnclamped(From, To, coming * coming)
                                            : LerpUnclamped(To, Beyond, Clamp01(after / (LifeTime - ImpactTime)));
    scenery.Picture(Picture, ShownAt() + place,
                    {.size = Size, .stretch = {1 + squash, 1 - squash}, .alpha = 1 - leaving, .glows = true});
}

void SkillWonder::MakeDrawings() const { DrawingsAhead::Current().Picture(Picture); }

}
