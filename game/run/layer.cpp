#include "game/run/layer.h"

namespace Orvane {

namespace {

constexpr std::uint32_t Bits(std::same_as<int> auto... layers) { return (LayerBit(layers) | ...); }

// A party carries its attacks, and what it lifts or throws lies on Obstacle: pots and cannonballs.
constexpr std::uint32_t party = Bits(Layer::Player, Layer::PlayerAttack, Layer::AutoAttack);

[[maybe_unused]] const bool known = AddLayers({
    {"Default", Layer::Default, party | Bits(Layer::PaceMaker, Layer::Enemy, Layer::Obstacle, Layer::Synchro)},
    {"Ground", Layer::Ground},  // found by casts alone
    {"Player", Layer::Player,
     Bits(Layer::PlayerBuff, Layer::Enemy, Layer::EnemyAttack, Layer::BossAttack, Layer::Obstacle, Layer::Gate,
          Layer::Item)},
    {"PlayerAttack", Layer::PlayerAttack, Bits(Layer::Enemy, Layer::Obstacle, Layer::Gate)},
    {"AutoAttack", Layer::AutoAttack, Bits(Layer::Enemy, Layer::Obstacle, Layer::Gate)},
    {"PlayerBuff", Layer::PlayerBuff},
    {"PaceMaker", Layer::PaceMaker, Bits(Layer::Gate)},
    {"Enemy", Layer::Enemy, Bits(Layer::EnemyBuff, Layer::Obstacle)},
    {"EnemyAttack", Layer::EnemyAttack},
    {"BossAttack", Layer::BossAttack},
    {"EnemyBuff", Layer::EnemyBuff},
    {"Obstacle", Layer::Obstacle, Bits(Layer::Obstacle, Layer::Synchro)},
    {"Gate", Layer::Gate},
    {"Item", Layer::Item},
    {"Synchro", Layer::Synchro},
    {"UI", Layer::UI},
});

}

}
