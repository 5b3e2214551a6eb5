#include "game/player/lifter.h"

#include "game/player/liftable.h"

namespace Orvane {

FIELDS(Lifter)

void Lifter::Lift(Liftable& liftable)
{
    if (!IsLifted()) liftable.Lift(*this);
}

void Lifter::Throw(const ThrowInformation& info)
{
    if (const auto held = _liftedObject.Value()) held->Throw(*this, info);
}

}
