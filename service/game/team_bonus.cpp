#include "service/game/team_bonus.h"

namespace service {

const Models::MultiBonusData* TeamBonusOf(Call&, const RunReport&) { return nullptr; }

}
