#pragma once

#include "game/data/game_config.h"
#include "game/run/in_game_events.h"

namespace Orvane {

class IOperation;
class RunCoordinator;
class TouchOperation;

// Between the player and the run: what he does becomes events of the run, and where these ask for it, the screen fades
// and flashes before his eyes. A course on which nobody plays has neither.
class RunControls {
public:
    explicit RunControls(RunCoordinator& run) : _run(run) {}
    void Begin();  // with the scheme that the player has chosen; the others are switched off

    GameConfig::ControlType OperationType() const { return _operationType; }
    bool IsOperationButtonMode() const
    {
        return _operationType == GameConfig::ControlType::Button ||
               _operationType == GameConfig::ControlType::ButtonMove;
    }
    bool HasDashButton() const { return _operationType == GameConfig::ControlType::ButtonMove; }  // which always dashes

private:
    bool IsListening() const;
    void ChooseScheme();
    void SubscribeOperation(IOperation& operation);
    void WatchFlicks();
    void WatchFades();

    RunCoordinator& _run;
    GameConfig::ControlType _operationType = GameConfig::ControlType::Button;
    Ref<TouchOperation> _operation;
};

}
