#pragma once

#include "engine/rx/subject.h"
#include "game/run/in_game_events.h"

namespace Orvane {

class RunCoordinator;

// Holds everybody still while the tutorial has something to say. The clock of the game goes on. The first rush of all
// waits for the end of such a pause.
class InGamePause {
public:
    void Initialize(RunCoordinator& run, Function<void(const InGameEvents::AlloutParameter&)> startRush);  // once

    Property<bool> IsPause{false};
    bool CanPlayRush = false;  // one waits
    bool IsFirstRush = true;   // none has begun
    InGameEvents::AlloutParameter RushParam;

    void TutorialRushStart() const;

    Life life;

private:
    void Hold(bool isPause) const;

    Ref<RunCoordinator> _run;
    Function<void(const InGameEvents::AlloutParameter&)> _startRush;
};

}
