#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// Makes the home scene ready and shows its first menu: home, or after a run the menu from which that was started.
class HomeSceneInitializer : public BrindleBehaviour {
protected:
    void OnCreate() override;
    void OnStart() override;

private:
    static std::string FirstMenu();
};

}
