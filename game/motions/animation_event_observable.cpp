/*
 * Registers the event by which an animation reaches the listeners.
 */
#include "game/motions/animation_event_observable.h"

namespace Orvane {

FIELDS(AnimationEventObservable)
EVENTS(AnimationEventObservable, OnFireEvent)

}
