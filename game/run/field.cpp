#include "game/run/field.h"

#include "game/run/run_coordinator.h"

namespace Orvane {

void Field::SetUpdateMode(Entity& target, UpdateMode mode)
{
    const auto& run = RunCoordinator::Instance();
    target.SetParent(mode == UpdateMode::Relative ? &run.StageRoot() : &run.ObjectRoot());
}

}
