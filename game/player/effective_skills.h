#pragma once

#include <string>
#include <vector>

#include "game/data/models/skill.h"

// The skills that a party has against bosses. Equal ones of several characters work and are announced as one.
namespace Orvane {

std::vector<Models::SkillDataPtr> GroupingEffectiveSkill(const std::vector<Models::SkillDataPtr>& skills);

// What the announcement says; empty for effects that aren't announced. "{n}" may be left for the moment when it fires.
std::string GetEffectiveSkillCutinLabel(SkillEffectFactory::EffectType effect, int parameter, int value);
std::string TranslationParamType(int parameter);  // both throw an ArgumentException for what has no word
std::string TranslationAttributes(int attributes);

}
