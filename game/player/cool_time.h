#pragma once

#include <algorithm>
#include <utility>

#include "engine/rx/subject.h"
#include "framework/names.h"

namespace Orvane {

// The seconds until something may be done again.
class CoolTime {
public:
    void Begin(float seconds) { _remaining.Set(seconds), _adjustment = 0; }
    void Adjust(float seconds)  // more or less, with the next frame that counts
    {
        if (IsRunning()) _adjustment += seconds;
    }
    void Pass(float seconds)
    {
        if (IsRunning())
            _remaining.Set(std::max(_remaining.Value() - seconds + std::exchange(_adjustment, 0.0f), 0.0f));
    }

    bool IsRunning() const { return _remaining.Value() > 0; }
    const Property<float>& Remaining() const { return _remaining; }

private:
    Property<float> _remaining;
    float _adjustment = 0;
};

}
