#include "game/enemies/early_blows.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(EarlyBlows, Most)

void EarlyBlows::OnStart()
{
    RunCoordinator::Instance().Events.EndRushAttack.Subscribe([this](Unit) { _isOver = true; }).AddTo(this);
}

std::int32_t EarlyBlows::Soften(std::int32_t damage, std::int32_t life) const
{
    return _isOver ? damage : std::min(damage, ToInt32(Most * static_cast<float>(life)));
}

}
