#pragma once

#include "engine/object/entity.h"
#include "framework/names.h"

namespace Brindle::Host {

// The base of the game's components: short ways to its own object.
class BrindleBehaviour : public Component {
public:
    void SetActive(bool active) { Self().SetActive(active); }
    void DontDestroy() { Self().KeepOverScenes(); }
    void Destroy() { Self().Destroy(); }
    void Destroy(float delay) { Self().Destroy(delay); }
};

}

namespace Brindle {
using Host::BrindleBehaviour;
}
