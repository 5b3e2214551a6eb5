#pragma once

#include <string>

#include "engine/animation/staging.h"
#include "engine/core/color.h"
#include "framework/app/behaviour.h"
#include "game/run/in_game_events.h"

// What any timeline of a run can do besides letting animators play. Files of content/animations name these kinds.
namespace Orvane {

// ---- Clips, which act on the object of their track while they last ----

struct TimeScaleClip final : ClipBehaviour {  // how fast the run goes; afterwards as fast as ever
    float Start = 1, End = 1;

    void OnFrame(const Moment& moment) override;
    void OnEnd(const Moment& moment) override;
};

struct CameraRigDollyPositionClip final : ClipBehaviour {  // a camera travels along its path
    void OnFrame(const Moment& moment) override;
};

struct CameraRigZoomClip final : ClipBehaviour {  // units of the world that a camera shows side by side
    float Start = 8, End = 8;

    void OnFrame(const Moment& moment) override;
};

struct ImageColorClip final : ClipBehaviour {
    Color StartColor, EndColor;

    void OnFrame(const Moment& moment) override;
};

ENUM(TimelineFadeType, FadeIn = 0, FadeOut = 1)
struct FadeTimelineAsset final : ClipBehaviour {  // of all that hangs on the object
    TimelineFadeType FadeType = TimelineFadeType::FadeIn;

    void OnFrame(const Moment& moment) override;
};

ENUM(PostPlaybackState, Revert = 0, Keep = 1)  // what becomes of it when the timeline is over

// Puts the object somewhere.
struct TransformMoveToClip final : ClipBehaviour {
    Vector3 LocalPosition;
    PostPlaybackState PlaybackState = PostPlaybackState::Revert;

    ~TransformMoveToClip() override;
    void OnStart(const Moment& moment) override;

private:
    Ref<Entity> _moved;
    Vector3 _before;
};

// Turns it by so many degrees.
struct TransformRotateToClip final : ClipBehaviour {
    Vector3 LocalRotation;
    PostPlaybackState PlaybackState = PostPlaybackState::Revert;

    ~TransformRotateToClip() override;
    void OnStart(const Moment& moment) override;

private:
    Ref<Entity> _turned;
    Quaternion _before;
};

// ---- Marks, which a RunMarkerReceiver on the object of their track obeys ----

struct TimeScaleChangeMarker final : Marker {
    float Scale = 1;
};
struct PlayerControllFobidMarker final : Marker {  // the run halts as well
    bool IsForbid = false;
};
struct VisibilityMarker final : Marker {  // of all parties, and of what lies about
    bool IsVisible = true;
};
struct PlayBossVoiceMarker final : Marker {};
struct ShotSESignal final : Marker {
    std::string SEName;
    std::string StopSEName;  // none: nothing ends
    void Play() const;
};
struct BossActionSpeedChangeMarker final : Marker {  // the host's word counts for all
    float Speed = 1;
};
struct PlayerActionSpeedChangeMarker final : Marker {
    float Speed = 1;
};
struct CharacterActionSignal final : Marker {  // a member's party comes on stage
    int PlayerIndex = 0;
};

// And one for a boss's greatest attack that a timeline directs: the screen flashes, and he strikes.
struct FlashSignal final : Marker {
    InGameEvents::FadeParameter Param;
};

class RunMarkerReceiver final : public BrindleBehaviour, public MarkerReceiver {
public:
    void OnNotify(const Marker& marker) override;
};

}
