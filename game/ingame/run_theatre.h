#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class DirectionalLight;
class Timeline;
class VirtualCamera;
class WorldBendController;
}

namespace Orvane {

class RunCoordinator;

// What stands in the world only to be seen: eyes, light, dust and paper stars. It is no part of the screen, whose
// objects move when the screen changes its shape.
class RunTheatre : public BrindleBehaviour {
public:
    void FollowCourse(RunCoordinator& run);  // which holds the run, leads the eye to a door and opens it

    Ref<DirectionalLight> Sun;
    Ref<WorldBendController> WorldBend;
    Ref<VirtualCamera> PauseCamera;     // while a closed gate holds the run
    Ref<VirtualCamera> DollyCamera;     // travels to what the course wants to be seen
    Ref<VirtualCamera> FarewellCamera;  // looks a felled boss in the face
    Ref<VirtualCamera> ComfortCamera;   // comes near who has lost
    Ref<Timeline> StartDirection, BossAngerDownDirection;
    Ref<Entity> StartEffect;  // dust, with a burst in each direction
    Ref<Entity> ClearStage;   // the eye and the paper rain of a victory
};

}
