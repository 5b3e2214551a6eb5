#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// Makes a button of a menu lead back to where the player came from, or to the menu that the template names. One that
// does more than that is switched off in the template ("enabled": false) and bound by its screen.
class MenuExit : public BrindleBehaviour {
protected:
    void OnStart() override;

private:
    std::string To;
};

}
