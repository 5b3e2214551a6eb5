#include "game/run/layer.h"

#include <utility>

namespace Orvane {

std::uint32_t Layer::MaskOf(std::string_view name)
{
    constexpr std::pair<std::string_view, int> all[] = {
        {"Ground", Ground},           {"Player", Player},         {"PlayerAttack", PlayerAttack}, {"Enemy", Enemy},
        {"EnemyAttack", EnemyAttack}, {"BossAttack", BossAttack}, {"PlayerBuff", PlayerBuff},     {"EnemyBuff", EnemyBuff},
        {"AutoAttack", AutoAttack},   {"PaceMaker", PaceMaker},   {"Obstacle", Obstacle},         {"Gate", Gate},
        {"Item", Item},               {"Synchro", Synchro},       {"UI", UI},
    };
    for (const auto& [known, layer] : all) {
        if (known == name) return 1u << layer;
    }
    return 0;
}

}
