#pragma once

#include "game/run/in_game_tutorial_type.h"

namespace Orvane {

// What a newcomer has learned in his first run. Whoever has lost it begins it anew, and isn't taught that twice: the
// device remembers it until the run is won.
bool HasLearned(InGameTutorialType lesson);
void RememberLesson(InGameTutorialType lesson);
void ForgetLessons();

// Two taps fire a skill. The button says so until the player has done it a few times.
bool KnowsSkillTaps();
void CountFiredSkill();

}
