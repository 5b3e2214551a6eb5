#pragma once

#include "game/ui/dialog_base.h"

namespace engine {
class Button;
class Label;
}

namespace Orvane {

class RunCoordinator;

// Opened by a tap on the clock, and when the game goes to the background. Alone, time stands still meanwhile. In a team
// it goes on, and one can only give up; the host can't, since his enemies and his course would go with him.
class PauseMenu : public DialogBase {
public:
    void Initialize(RunCoordinator& run);
    Stream<Unit> Open() override;

protected:
    void OnStart() override;

private:
    bool IsAlone() const;
    void GoOn();
    Flow<Unit> GiveUp();

    Ref<Label> Message;
    Ref<Button> GoOnButton;
    Ref<Button> GiveUpButton;
    Ref<RunCoordinator> _run;
};

}
