#pragma once

#include "service/game/run_report.h"

namespace service {

// Who helps weaker ones is rewarded for it: the step that the gap between his party's strength and theirs reaches.
const Models::MultiBonusData* TeamBonusOf(Call& call, const RunReport& run);  // none alone or below the first step

}
