#include "game/ingame/rush/rush_wonder.h"

#include "engine/rx/time.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(RushWonder, Word, SFX, ImpactTime)

void RushWonder::OnEnable()
{
    if (SFX.empty()) return;
    Timer(ImpactTime).Subscribe([this](std::int64_t) { RunCoordinator::Instance().PlaySFX(SFX); }).AddTo(this);
}

}
