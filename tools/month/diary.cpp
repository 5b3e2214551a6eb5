/*
 * Lists the fields with which a diary turns into JSON and back.
 */
#include "tools/month/diary.h"

#include "engine/core/fields.h"

namespace tools {

FIELDS(Day, runs, won, quests, story, player, level, power)
FIELDS(Flow, in, still, used, left, wanted)
FIELDS(Hurdle, runs, won, closed, weak, lost)
FIELDS(Diary, days, goods, story)

}
