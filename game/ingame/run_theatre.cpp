/*
 * Lets cameras and doors in the world answer the events of a run. FollowCourse subscribes to them,
 * and the subscriptions are tied to this object's life, so it is meant to be called once for a
 * run.
 */
#include "game/ingame/run_theatre.h"

#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/environment.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(RunTheatre, Sun, WorldBend, PauseCamera, DollyCamera, FarewellCamera, ComfortCamera, StartDirection,
       BossAngerDownDirection, StartEffect, ClearStage)

void RunTheatre::FollowCourse(RunCoordinator& run)
{
    auto& events = run.Events;
    events.ChangeRunPauseState.Subscribe([this](bool isHeld) { PauseCamera->Self().SetActive(isHeld); }).AddTo(this);
    events.FocusCameraEvent
        .Subscribe([this](const InGameEvents::FocusCameraParameter& focus) {
            // The path is set before the camera wakes, so it never shows the path of an earlier
            // focus.
            DollyCamera->Path = focus.SmoothPath;
            DollyCamera->Self().SetActive(true);
        })
        .AddTo(this);
    events.OpenDoreEvent
        .Subscribe([](const InGameEvents::DoorParam& door) {
            // A door may come without an animation, and then nothing is done.
            if (door.OpenDoreAnimation) door.OpenDoreAnimation->SetEnabled(true);
        })
        .AddTo(this);
}
}
