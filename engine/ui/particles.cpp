/*
 * Throws icons from the middle of a rectangle, in a burst and then as a stream. Play and Stop
 * switch the sending; OnUpdate ages what is out and emits what is due, and Draw derives fading and
 * size from age. Particles live on after Stop, so IsAlive stays true until the last is gone.
 */
#include "engine/ui/particles.h"

#include <algorithm>
#include <cmath>

#include "engine/render/painter.h"
#include "engine/rx/time.h"

namespace engine {

FIELDS(Particles, _icon, _color, _duration, _loop, _playAtOnce, _burst, _rate, _life, _speed, _direction, _spread, _fall,
       _size)

std::vector<Ref<Particles>> Particles::Concerned(bool withChildren) const
{
    if (withChildren) return Self().GetAllInChildren<Particles>(false);
    return {const_cast<Particles*>(this)};
}

void Particles::Play(bool withChildren)
{
    for (const auto& one : Concerned(withChildren)) {
        // One that sends already gets no second burst, and its time runs on.
        if (std::exchange(one->_sends, true)) continue;
        one->_time = one->_owed = 0;
        one->Emit(one->_burst);
    }
}

void Particles::Restart(bool withChildren)
{
    for (const auto& one : Concerned(withChildren)) {
        one->_all.clear();
        // Play would skip one that still sends.
        one->_sends = false;
        one->Play(false);
    }
}

void Particles::Stop(bool withChildren)
{
    for (const auto& one : Concerned(withChildren)) one->_sends = false;
}

bool Particles::IsAlive(bool withChildren) const
{
    return std::ranges::any_of(Concerned(withChildren), [](const auto& one) { return one->_sends || !one->_all.empty(); });
}

void Particles::OnEnable()
{
    if (_playAtOnce) Restart(false);
}

void Particles::Emit(int count)
{
    for (int i = 0; i < count; ++i) {
        // Degrees to radians: direction 90 and spread 60 give angles from 60 to 120.
        const float angle = (_direction + _chance.Range(-0.5f, 0.5f) * _spread) * 0.0174532925f;
        const float speed = _speed * _chance.Range(0.6f, 1.0f);
        _all.push_back({.speed = Vector2(std::cos(angle), std::sin(angle)) * speed,
                        .life = _life * _chance.Range(0.7f, 1.0f),
                        .turn = _chance.Range(0.0f, 360.0f)});
    }
}

void Particles::OnUpdate()
{
    if (!_sends && _all.empty()) return;
    const float seconds = engine::Time().delta;
    for (auto& one : _all) {
        one.age += seconds;
        one.speed.y -= _fall * seconds;
        one.at += one.speed * seconds;
    }
    // Those left have an age below their life, so Draw's share of life left stays above 0.
    std::erase_if(_all, [](const One& one) { return one.age >= one.life; });
    if (!_sends) return;
    _time += seconds;
    _owed += _rate * seconds;
    Emit(static_cast<int>(_owed));
    // The fraction waits for the next frame: 1.5 owed emits 1 and keeps 0.5.
    _owed -= std::floor(_owed);
    if (_time >= _duration && !_loop) _sends = false;
}

void Particles::Draw(Painter& painter, const Rect& area)
{
    const Vector2 middle(area.x + area.width / 2, area.y + area.height / 2);
    for (const auto& one : _all) {
        const auto scope = painter.Keep();
        const float left = 1 - one.age / one.life;
        // Speeds count y upwards, the painter downwards.
        painter.Move({middle.x + one.at.x, middle.y - one.at.y});
        painter.Turn(one.turn + one.age * 180);
        painter.Fade(left);
        // Full size at birth, half at the end.
        const float size = _size * (0.5f + 0.5f * left);
        painter.Icon(_icon, {-size / 2, -size / 2, size, size}, Look::Normal, Color());
    }
}

}
