#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// Gives a stage object of a run its ambience: the creak of a windmill, the rush of a waterfall.
class StageAmbientSFXPlayer : public BrindleBehaviour {
public:
    bool IsInGame() const;

protected:
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void PlaySFX();

    std::string SFXFileName;
    bool IsLoop = true;   // shared with other objects that have the same ambience
    bool IsStop = false;  // when it is switched off

    Subscription _Disposable;
};

}
