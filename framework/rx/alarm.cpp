#include "framework/rx/alarm.h"

#include "engine/core/exception.h"

namespace Brindle::Host::Alarm {

Stream<Unit> Delay(int frames)
{
    if (frames < 0) throw ArgumentOutOfRangeException("frames");
    return Frames(frames);
}

}
