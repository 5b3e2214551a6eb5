#include "game/bosses/actions/perform.h"

#include "game/data/models/enemy.h"
#include "game/enemies/ai/enemy_action.h"
#include "game/enemies/enemy_controller.h"

namespace Orvane {

Stream<bool> Perform(EnemySkillAction& action)
{
    const auto enemy = action.GetInParent<EnemyController>();
    for (const auto& skill : enemy->Emy()->Skills) {
        if (skill.SkillTemplateName != action.Self().Name()) continue;
        const auto create = action.CreateParamCreator(&skill);
        const auto index = enemy->GetSkillIndex(*skill.SkillData);
        return action.Action(EnemySkillActionParam{index, create ? create() : ActionParam()}.Pack());
    }
    return Return(false);
}

}
