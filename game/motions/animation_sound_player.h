#pragma once

#include <string>
#include <vector>

#include "framework/app/behaviour.h"

namespace Orvane {

struct AnimationSound {
    std::string EventKey;  // as the animation calls the moment
    std::string SoundName;
};

// Lets named moments of the animation on its object be heard.
class AnimationSoundPlayer : public BrindleBehaviour {
protected:
    void OnStart() override;

private:
    std::vector<AnimationSound> EventDatas;
};

}
