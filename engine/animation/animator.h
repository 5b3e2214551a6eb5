#pragma once

#include "engine/animation/clip.h"
#include "engine/object/entity.h"
#include "engine/rx/time.h"

namespace engine {

// Moves its object and those below through the states of a motion. A template says `"Animator": {"states":
// "home/telop"}`.
//
// It stands in one state for each layer. A state has an end if it says where it goes next; one without stays at its
// last moment. It begins anew when its object is switched on again.
class Animator final : public Component {
public:
    void Play(const std::string& state, int layer = -1, float normalizedTime = 0);  // -1: wherever there is one
    bool HasState(const std::string& state) const;

    struct Current {
        std::string name;  // "Base Layer.Dialog_Open"
        std::string tag;
        float normalizedTime = 0;  // beyond 1 when it loops or has ended
    };
    Current CurrentState(int layer = 0) const;
    bool IsIn(const std::string& state, int layer = 0) const;
    const std::string& LayerName(int layer) const;

    void SetBool(const std::string& parameter, bool value) { SetFloat(parameter, value); }
    void SetInteger(const std::string& parameter, int value) { SetFloat(parameter, static_cast<float>(value)); }
    void SetFloat(const std::string& parameter, float value);
    void SetTrigger(const std::string& parameter) { SetFloat(parameter, 1); }  // the change that it causes resets it
    float GetParameter(const std::string& parameter) const;
    std::vector<std::string> Triggers() const;  // those that lead from one state to another

    void SetSpeed(float speed) { _speed = speed; }  // 0: who plays at a time shows that moment and nothing moves
    void SetClock(Clock clock) { _clock = clock; }

    struct Change {
        std::string state;  // without its layer
        int layer = 0;
    };
    Stream<Change> OnStateEntered() const { return _entered; }
    Stream<Change> OnStateLeft() const { return _left; }

    // Shows the present moment now, not with the next frame.
    void Refresh();

private:
    struct Bound {
        const Track* track;
        Ref<Entity> object;
        Vector3 home;
    };
    struct Playing {
        std::string name;
        const State* state = nullptr;
        float at = 0;
        bool fresh = true;  // events at its very beginning are still to come
        std::vector<Bound> tracks;
    };

    void OnEnable() override;
    void OnUpdate() override;
    void Load();
    void Enter(std::size_t layer, const std::string& state, float normalizedTime);
    void Advance(std::size_t layer, float seconds);
    bool Allows(const StateChange& change) const;
    void Raise(std::size_t layer, float from, float to, bool withFirst);
    void Show(const Playing& playing) const;

    std::string states;
    float _speed = 1;
    Clock _clock = Clock::Game;

    const Motion* _motion = nullptr;
    std::vector<Playing> _layers;
    std::map<std::string, float> _parameters;
    std::map<std::int32_t, Vector3> _homes;  // by instance: where each object was at first
    Subject<Change> _entered;
    Subject<Change> _left;
};

// Plays the state at each subscription, on an object that it switches on, and yields when the state has been left or
// has reached its end. One that doesn't exist counts as ended.
Stream<Unit> PlayToEnd(const Ref<Animator>& animator, const std::string& state);

}
