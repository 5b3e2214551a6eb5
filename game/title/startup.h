#pragma once

#include <string>

#include "framework/app/behaviour.h"

namespace Orvane {

// Begins the first scene: makes ready what lives as long as the process, and hands over to the caution. Developers'
// tools come back to it.
class Startup : public BrindleBehaviour {
public:
    static void StartGame(const std::string& entrySceneName);

private:
    void OnStart() override { StartGame("Caution"); }
};

}
