/*
 * Sends out small icons that fly, fall, turn and fade. Play opens the source with a burst,
 * OnUpdate ages the pieces and adds new ones at the rate, and Draw paints what is alive. Whether
 * it sends and whether pieces live are separate: after Stop the flying ones finish, and IsAlive
 * stays true until the last is gone.
 */
#include "engine/animation/particle_system.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/object/entity.h"
#include "engine/render/painter.h"
#include "engine/rx/time.h"

namespace engine {

FIELDS(ParticleSystem, _icon, _color, Duration, Loop, _playAtOnce, _burst, _rate, _life, _speed, _direction, _spread,
       _fall, _reach, _size)

std::vector<Ref<ParticleSystem>> ParticleSystem::Concerned(bool withChildren) const
{
    if (withChildren) return Self().GetAllInChildren<ParticleSystem>(false);
    return {const_cast<ParticleSystem*>(this)};
}

void ParticleSystem::Play(bool withChildren)
{
    for (const auto& one : Concerned(withChildren)) {
        one->_isPaused = false;
        // Already sending: this just ends a pause, without a second burst.
        if (std::exchange(one->_sends, true)) continue;
        one->_time = one->_owed = 0;
        one->Emit(one->_burst);
    }
}

void ParticleSystem::Restart(bool withChildren)
{
    for (const auto& one : Concerned(withChildren)) {
        one->_all.clear();
        // Makes Play see a stopped source, so that the burst comes again. Play gets false because
        // this loop already goes through the children.
        one->_sends = false;
        one->Play(false);
    }
}

void ParticleSystem::Stop(bool withChildren)
{
    for (const auto& one : Concerned(withChildren)) one->_sends = false;
}

void ParticleSystem::Pause(bool withChildren)
{
    for (const auto& one : Concerned(withChildren)) one->_isPaused = true;
}

bool ParticleSystem::IsAlive(bool withChildren) const
{
    return std::ranges::any_of(Concerned(withChildren),
                               [](const auto& one) { return one->_sends || !one->_all.empty(); });
}

void ParticleSystem::OnEnable()
{
    if (_playAtOnce) Restart(false);
}

void ParticleSystem::Emit(int count)
{
    for (int i = 0; i < count; ++i) {
        // The spread lies half to each side: direction 90 and spread 40 give angles from 70 to 110
        // degrees.
        const float angle = (_direction + _chance.Range(-0.5f, 0.5f) * _spread) * DegreesToRadians;
        const float speed = _speed * _chance.Range(0.6f, 1.0f);
        const Vector2 way(std::cos(angle), std::sin(angle));
        _all.push_back({.at = way * _reach,
                        .speed = way * speed,
                        .life = _life * _chance.Range(0.7f, 1.0f),
                        .turn = _chance.Range(0.0f, 360.0f),
                        .home = Place().WorldPosition(),
                        .number = _sent++});
    }
}

void ParticleSystem::OnUpdate()
{
    if (_isPaused || (!_sends && _all.empty())) return;
    const float seconds = engine::Time().delta;
    for (auto& one : _all) {
        one.age += seconds;
        one.speed.y -= _fall * seconds;
        one.at += one.speed * seconds;
    }
    // Before new ones are sent, so that those are first drawn at age 0.
    std::erase_if(_all, [](const One& one) { return one.age >= one.life; });
    if (!_sends) return;
    _time += seconds;
    // Fractions are carried over: a rate of 30 and frames of 0.05 seconds owe 1.5, which sends
    // one, and then 2.0, which sends two.
    _owed += _rate * seconds;
    Emit(static_cast<int>(_owed));
    _owed -= std::floor(_owed);
    if (_time < Duration) return;
    if (Loop) {
        // Keeps what ran over, so rounds don't grow longer with the frames. The burst isn't
        // repeated.
        _time -= Duration;
    } else {
        _sends = false;
    }
}

void ParticleSystem::Draw(Painter& painter, const Rect& area)
{
    const Vector2 middle(area.x + area.width / 2, area.y + area.height / 2);
    for (const auto& one : _all) {
        const auto scope = painter.Keep();
        // Falls from 1 towards 0 with age; the piece fades with it and shrinks to half its size.
        const float left = 1 - one.age / one.life;
        // Pieces count y upwards, the painter downwards.
        painter.Move({middle.x + one.at.x, middle.y - one.at.y});
        painter.Turn(one.turn + one.age * 180);
        painter.Fade(left);
        const float size = _size * (0.5f + 0.5f * left);
        painter.Icon(_icon, {-size / 2, -size / 2, size, size}, Look::Normal, Color());
    }
}

}
