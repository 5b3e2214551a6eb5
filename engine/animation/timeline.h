#pragma once

#include <map>

#include "engine/animation/staging.h"
#include "engine/object/entity.h"

namespace engine {

// Directs a staging: lets animators play, switches objects and calls operations as its time passes. A template says
// `"Timeline": {"staging": "home/strengthen"}`. It stops when it is switched off.
class Timeline final : public Component {
public:
    static constexpr int executionOrder = -1;  // what it begins moves in the same frame

    void Play();  // from the beginning
    void Stop();
    bool IsPlaying() const { return _run != nullptr; }
    float Time() const { return _time; }                 // since the beginning
    Stream<Unit> OnStopped() const { return _stopped; }  // at its end, or by Stop

    const std::vector<StagingTrack>& Tracks() const;
    void Bind(const std::string& track, const Ref<Entity>& object);  // for the next Play and all later ones

private:
    struct Playing {
        const StagingTrack* track;
        const StagingClip* clip;
        Ref<Entity> object;
        std::shared_ptr<ClipBehaviour> does;
        bool begun = false;
        bool over = false;
    };
    struct Mark {
        const StagingMark* mark;
        Ref<Entity> object;
    };
    struct Run {
        float length = 0;
        std::vector<Playing> clips;
        std::vector<Mark> marks;  // by time
        std::size_t passed = 0;   // of them
    };

    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override { Stop(); }
    Ref<Entity> Bound(const StagingTrack& track) const;
    void Advance(Playing& playing);
    void Begin(Playing& playing);
    void End(Playing& playing);
    void Tell(Playing& playing, void (ClipBehaviour::*what)(const ClipBehaviour::Moment&));
    void Raise(const Mark& mark);

    std::string staging;
    bool _playAtOnce = false;

    std::map<std::string, Ref<Entity>> _bound;
    std::shared_ptr<Run> _run;  // none while it stands still; what is called may stop it or play it anew
    float _time = 0;
    Subject<Unit> _stopped;
};

}
