/*
 * Puts a skill's index before its action's bytes, and takes the two apart again.
 */
#include "game/enemies/ai/action_param.h"

namespace Orvane {

FIELDS(ActionParam, Bytes)

ActionParam EnemySkillActionParam::Pack() const
{
    net::Writer writer;
    writer.Int16(SkillIndex);
    for (const auto byte : ActionParam.Bytes) writer.Byte(byte);
    return {writer.Take()};
}

EnemySkillActionParam EnemySkillActionParam::Unpack(const Orvane::ActionParam& param)
{
    net::Reader reader(param.Bytes);
    // The index must be read first, as Pack writes it; all that follows is the action's.
    EnemySkillActionParam unpacked{.SkillIndex = reader.Int16()};
    while (!reader.AtEnd()) unpacked.ActionParam.Bytes.push_back(reader.Byte());
    return unpacked;
}

}
