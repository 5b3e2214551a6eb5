#pragma once

#include <cstdint>
#include <string_view>

// Who can meet whom in a run. Templates say the number, skill tables the name.
namespace Orvane::Layer {

enum : int {
    Ground = 1,
    Player = 2,
    PlayerAttack = 3,
    Enemy = 4,
    EnemyAttack = 5,
    BossAttack = 6,
    PlayerBuff = 7,
    EnemyBuff = 8,
    AutoAttack = 9,
    PaceMaker = 10,
    Obstacle = 11,
    Gate = 12,
    Item = 13,
    Synchro = 14,
    UI = 15,
};

std::uint32_t MaskOf(std::string_view name);  // no bit for an unknown one

}
