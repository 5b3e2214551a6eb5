#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// Put it on any object to try the panel of log lines: one line that goes by itself, and one that is always the latest.
class DebuggerLogSample : public BrindleBehaviour {
protected:
    void OnStart() override;
};

}
