/*
 * Finds the enemy's skill by the name of the action's object and starts the action with it;
 * without a match the stream yields false.
 */
#include "game/bosses/actions/perform.h"

#include "game/data/models/enemy.h"
#include "game/enemies/ai/enemy_action.h"
#include "game/enemies/enemy_controller.h"

namespace Orvane {

Stream<bool> Perform(EnemySkillAction& action, std::optional<ActionParam> ground)
{
    const auto enemy = action.GetInParent<EnemyController>();
    for (const auto& skill : enemy->Emy()->Skills) {
        if (skill.SkillTemplateName != action.Self().Name()) continue;
        // Ground that is told skips the creator, so nothing is drawn in vain.
        const auto draw = ground ? ParamCreator() : action.CreateParamCreator(&skill);
        if (!ground) ground = draw ? draw() : ActionParam();
        return action.Action(EnemySkillActionParam{enemy->GetSkillIndex(*skill.SkillData), *ground}.Pack());
    }
    return Return(false);
}

}
