#pragma once

#include <memory>

#include "framework/app/behaviour.h"

namespace Orvane {

class Matching;
class RecoverTokenConfirmDialog;
class SoloMatching;

// Makes the home scene ready and shows its first menu: home, or after a run the menu from which that was started.
class HomeSceneInitializer : public BrindleBehaviour {
protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override { _matching.reset(); }

private:
    static std::string FirstMenu();

    Ref<Orvane::RecoverTokenConfirmDialog> RecoverTokenConfirmDialog;
    Ref<Orvane::SoloMatching> SoloMatching;
    std::shared_ptr<Matching> _matching;  // that all screens of this scene share
};

}
