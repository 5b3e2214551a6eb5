/*
 * Keeps the progress of the tutorial in the player prefs: one number holds a bit for each lesson,
 * another counts fired skills.
 */
#include "game/ingame/learned_lessons.h"

#include "framework/prefs/player_prefs.h"

namespace Orvane {

namespace {

constexpr const char* Key = "LearnedLessons";
constexpr const char* SkillsKey = "FiredSkills";
constexpr int EnoughSkills = 8;

// The enum's number is the place of the bit: lesson 3 gives 8. Renumbering the lessons would
// change what stored values mean.
int BitOf(InGameTutorialType lesson) { return 1 << static_cast<int>(lesson); }

}

bool HasLearned(InGameTutorialType lesson) { return (PlayerPrefsStaticInstance::GetInt(Key) & BitOf(lesson)) != 0; }

void RememberLesson(InGameTutorialType lesson)
{
    PlayerPrefsStaticInstance::SetInt(Key, PlayerPrefsStaticInstance::GetInt(Key) | BitOf(lesson));
}

void ForgetLessons()
{
    PlayerPrefsStaticInstance::DeleteKey(Key);
    PlayerPrefsStaticInstance::DeleteKey(SkillsKey);
}

bool KnowsSkillTaps() { return PlayerPrefsStaticInstance::GetInt(SkillsKey) >= EnoughSkills; }

void CountFiredSkill()
{
    // Counting ends at EnoughSkills.
    if (!KnowsSkillTaps())
        PlayerPrefsStaticInstance::SetInt(SkillsKey, PlayerPrefsStaticInstance::GetInt(SkillsKey) + 1);
}

}
