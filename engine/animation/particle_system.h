#pragma once

#include <string>
#include <vector>

#include "engine/core/random.h"
#include "engine/ui/graphic.h"

namespace engine {

// Many small pictures that fly off and fade: sparks, petals, coins. They live and end without being drawn, too. On the
// screen it shows them itself; in the world a ParticleRenderer beside it does.
class ParticleSystem final : public Graphic {
public:
    ParticleSystem() { _touch = false; }

    // Each also for those below, if asked.
    void Play(bool withChildren = true);  // goes on, or begins anew when it had ended
    void Restart(bool withChildren = true);
    void Stop(bool withChildren = true);   // no new ones; those in the air fly on
    void Pause(bool withChildren = true);  // until the next Play or Restart
    bool IsAlive(bool withChildren = true) const;

    bool IsPlaying() const { return _sends && !_isPaused; }
    float Time() const { return _time; }  // in the present round

    float Duration = 1;  // of sending them out
    bool Loop = false;   // again and again

    struct One {
        Vector2 at;  // from where it began
        Vector2 speed;
        float age = 0;
        float life = 1;
        float turn = 0;
        Vector3 home;  // in the world, when it began
        int number = 0;

        float Share() const { return age / life; }
    };
    const std::vector<One>& All() const { return _all; }

    void Draw(Painter& painter, const Rect& area) override;

private:
    void OnEnable() override;
    void OnUpdate() override;
    void Emit(int count);
    std::vector<Ref<ParticleSystem>> Concerned(bool withChildren) const;

    std::string _icon = "star";
    bool _playAtOnce = true;
    int _burst = 0;      // at the beginning
    float _rate = 20;    // a second
    float _life = 0.8f;  // of each
    float _speed = 240;
    float _direction = 90;  // degrees; up
    float _spread = 360;
    float _fall = 0;   // units a second, each second
    float _reach = 0;  // how far from the middle they begin
    float _size = 32;

    std::vector<One> _all;
    RandomSource _chance;  // of its own: what flies by changes nobody's luck
    float _time = 0;
    float _owed = 0;
    int _sent = 0;
    bool _sends = false;
    bool _isPaused = false;
};

}
