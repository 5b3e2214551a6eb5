#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class WorldSprite;
}

namespace Orvane {

class State;

// A bubble above a party that shows what it suffers from.
class StatusNotification : public BrindleBehaviour {
public:
    void Show(const State& state);
    void Hide();

private:
    Ref<engine::Animator> Animator;
    Ref<WorldSprite> Renderer;
    bool _isShow = false;
};

}
