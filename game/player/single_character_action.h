#pragma once

#include <string>

#include "engine/animation/staging.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// On a hero: a timeline tells him by a SingleCharacterActionSignal what to play, and he does so as if it was asked of
// him otherwise.
class SingleCharacterActionSignalReceiver final : public BrindleBehaviour, public MarkerReceiver {
public:
    struct CharacterActionParam {
        int Priority = 0;  // as MotionControllerBase knows it
        std::string ActionName;
    };
    const Stream<CharacterActionParam>& OnSignal() const { return _signal; }
    void OnNotify(const Marker& marker) override;

private:
    Subject<CharacterActionParam> _signal;
};

struct SingleCharacterActionSignal final : Marker {
    SingleCharacterActionSignalReceiver::CharacterActionParam ActionParam;
};

}
