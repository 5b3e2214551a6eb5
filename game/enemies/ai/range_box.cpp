/*
 * Tells whether anything on the player layer overlaps a box whose centre is offset along the
 * world's axes, while the box itself takes the enemy's rotation.
 */
#include "game/enemies/ai/range_box.h"

#include "engine/physics/physics.h"
#include "game/run/layer.h"

namespace Orvane {

FIELDS(RangeBox, center, size)

bool RangeBox::HoldsPlayer(const Entity& enemy) const
{
    const auto shape = Shape::Of(enemy.place.WorldPosition() + center, size * 0.5f, enemy.place.WorldRotation());
    return !Physics::Instance().Overlap(shape, LayerBit(Layer::Player)).empty();
}

}
