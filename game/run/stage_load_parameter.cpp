#include "game/run/stage_load_parameter.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "game/data/helpers/texts.h"
#include "game/data/models/character.h"
#include "game/data/user/user_character.h"

namespace Orvane::StageLoadParameterConverter {

std::string ParameterToString(const UserCharacter& character)
{
    const auto& master = *character.Character();
    std::vector<std::string> ids{master.ID, EtcHelper::GetSkillID(master.NormalATK, 1),
                                 EtcHelper::GetSkillID(master.SkillAction, character.ActionLV)};
    for (int i = 0; i < static_cast<int>(master.SkillPassive.size()); ++i) {
        const auto& skill = master.SkillPassive[static_cast<std::size_t>(i)];
        ids.push_back(EtcHelper::GetSkillID(skill, character.PassiveLevel(i)));
    }
    const auto awakening = "AWK" + master.ID.substr(3);
    for (int i = 0; i <= character.Burst; ++i) ids.push_back(awakening + std::to_string(i));
    return Join(",", ids);
}

StageLoadParameter StringToStringParameter(const std::string& text)
{
    const auto ids = Split(text, ",");
    const auto all = [&](const char* kind) {
        std::vector<std::string> found;
        std::ranges::copy_if(ids, std::back_inserter(found),
                             [&](const auto& id) { return id.find(kind) != std::string::npos; });
        return found;
    };
    const auto characters = all("CHR");
    if (characters.empty()) throw FormatException("a party's text names no character");
    return {characters.front(), all("SKL"), all("AWK")};
}

}
