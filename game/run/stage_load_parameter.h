#pragma once

#include <string>
#include <vector>

#include "framework/names.h"

namespace Orvane {

struct UserCharacter;

// Which character a member brings to a run, with its skills as it has learned them. Members tell each other in one
// text: all ids with commas between.
struct StageLoadParameter {
    std::string CharacterID;
    std::vector<std::string> SkillIDs;
    std::vector<std::string> AwakeningIDs;
};

namespace StageLoadParameterConverter {

std::string ParameterToString(const UserCharacter& character);
StageLoadParameter StringToStringParameter(const std::string& text);  // throws a FormatException if it names nobody

}

}
