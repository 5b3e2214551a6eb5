#pragma once

#include <string>

#include "engine/animation/staging.h"
#include "engine/scenery/camera_rig.h"
#include "framework/names.h"
#include "game/run/timeline_kinds.h"

// What the staging of a rush tells its director, by name, from content/animations/ingame/rush.json.
namespace Orvane {

struct RushLetterBoxMarker final : Marker {
    bool isOpen = false;
};
struct RushCameraChangeMarker final : Marker {
    int CamID = 0;  // of the director's cameras
    BlendStyle style = BlendStyle::EaseIn;
};
struct StartRushMarker final : Marker {};       // who rushes is announced
struct RushSkillCutinMarker final : Marker {};  // what helps in it shows
struct RushTapMaker final : Marker {};          // from now on taps count
struct AlloutDamageMarker final : Marker {};    // the boss takes all of it now, not at the finish
struct ShotRushCutInSESignal final : Marker {
    int CutinIndex = 0;  // it sounds for a team of at least so many
    std::string SEName;
};

// The party leaps at the boss, in an arc.
struct CharactersMoveToPosClip final : ClipBehaviour {
    float JumpHeight = 4;
    float Before = 0;  // how far from him it stops, to leap once more

    void OnStart(const Moment& moment) override;
    void OnFrame(const Moment& moment) override;
    void OnEnd(const Moment& moment) override;
};

}
