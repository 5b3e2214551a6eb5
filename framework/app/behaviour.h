#pragma once

#include "engine/object/entity.h"
#include "framework/names.h"

namespace Brindle::Host {

// The base of the game's components: short ways to its own object. The two flags are set by the base's hooks: of a
// class that has a hook of its own, that flag stays false.
class BrindleBehaviour : public Component {
public:
    bool IsAwaked() const { return isAwaked; }
    bool IsStarted() const { return isStarted; }
    void SetActive(bool active) { Self().SetActive(active); }
    void DontDestroy() { Self().KeepOverScenes(); }
    void Destroy() { Self().Destroy(); }
    void Destroy(float delay) { Self().Destroy(delay); }

protected:
    void OnCreate() override { isAwaked = true; }
    void OnStart() override { isStarted = true; }

private:
    bool isAwaked = false;
    bool isStarted = false;
};

namespace UI {
using BrindleUIBehaviour = BrindleBehaviour;
}

}
