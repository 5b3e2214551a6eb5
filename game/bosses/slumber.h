#pragma once

#include <string>
#include <vector>

#include "engine/rx/time.h"
#include "framework/app/behaviour.h"

namespace engine {
class WorldFigure;
}

namespace Orvane {

// How fast somebody sleeps on a boss. Each while of quiet near the party shows one sign more; a hero's skill, who is
// struck and what wakes it otherwise take all of them away at once.
class Slumber final : public BrindleBehaviour {
public:
    bool IsFast() const;
    bool IsAwake() const;

private:
    void OnStart() override;
    void OnUpdate() override;
    void Wake(bool isStartled);
    void ShowSigns() const;
    void Nod();

    Ref<Entity> Signs;                       // a child for each while
    Ref<Entity> Startled;                    // what one sees when noise takes them away
    float SignTime = 1;                      // seconds of quiet for each
    float StartledTime = 0.7f;               // for which that is seen
    std::vector<std::string> WakingMotions;  // in which it is up by itself
    std::string NoddingFigure, AwakeFigure;  // how he is drawn while it sleeps, and while he must hush it
    std::string _usual;                      // before it nodded off
    Ref<engine::WorldFigure> _figure;
    float _quiet = 0;
    bool _isUp = false;
    SerialSubscription _startled;
};

}
