#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// The course that runs behind the home screen, in a scene of its own.
class HomeCourseEditor : public BrindleBehaviour {
public:
    Stream<Unit> Show() { return ReturnUnit(); }  // yields when it stands
    void SetEnable(bool enabled) { SetActive(enabled); }
};

}
