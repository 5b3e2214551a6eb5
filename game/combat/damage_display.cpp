#include "game/combat/damage_display.h"

#include <algorithm>

#include "engine/rx/time.h"

namespace Orvane {

FIELDS(DamageDisplay, Text, LifeTime, Vector, MoveCurve, AlphaCurve, SizeCurve, CriticalDisplay, ChaseDisplay)

void DamageDisplay::Initialize(const DamageInfo& info, const Ref<Entity>& followed, bool isChase, float delay)
{
    Text->Text = std::to_string(info.Damage);
    CriticalDisplay->Self().SetActive(info.IsCritical);
    ChaseDisplay->Self().SetActive(isChase);
    constexpr float critical = 1.35f;
    _size = info.IsCritical ? critical * Text->Size : Text->Size;
    Text->Size = 0;  // it springs up in its first frame
    _followed = followed;
    UpdateMovePosition();
    if (delay <= 0) return;
    SetActive(false);
    Timer(delay).Subscribe([this](std::int64_t) { SetActive(true); }).AddTo(this);
}

void DamageDisplay::Dress(const Color& color, float size)
{
    Text->Color = color;
    _size *= size;
    for (const auto& mark : {CriticalDisplay, ChaseDisplay}) mark->Size *= size;
}

void DamageDisplay::OnUpdate()
{
    const float delta = engine::Time().delta;
    _elapsed = std::min(_elapsed + delta, LifeTime);
    const float share = LifeTime > 0 ? _elapsed / LifeTime : 1;
    const auto way = Vector * (MoveCurve.Evaluate(share) * delta) + UpdateMovePosition();
    Place().SetWorldPosition(Place().WorldPosition() + way);
    Text->Size = _size * SizeCurve.Evaluate(share);
    for (const auto& text : {Text, CriticalDisplay, ChaseDisplay}) {
        text->Color.a = AlphaCurve.Evaluate(share);
        text->Shift = {};
    }
    if (_elapsed >= LifeTime) Destroy();
}

float DamageDisplay::HalfWidth() const
{
    constexpr float halfDigit = 0.25f, halfWord = 1.7f;
    const float digits = halfDigit * _size * static_cast<float>(Text->Text.size());
    return CriticalDisplay->Self().IsActive() ? std::max(digits, halfWord) : digits;
}

float DamageDisplay::Height() const
{
    constexpr float line = 0.8f;
    return CriticalDisplay->Self().IsActive() ? 2 * line : line;
}

void DamageDisplay::MoveAside(const Vector3& way)
{
    for (const auto& text : {Text, CriticalDisplay, ChaseDisplay}) text->Shift = text->Shift + way;
}

Vector3 DamageDisplay::UpdateMovePosition()
{
    if (!_followed) return {};
    const auto now = _followed->place.WorldPosition();
    return now - std::exchange(_before, now);
}

}
