#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

class PlayerController;

// What hinders a party's present leader is seen on it: sticky threads, a whirl around its feet, rust while its blows
// are weaker, or birds around a head that takes left for right.
class PlayerUIStateEffectController : public BrindleBehaviour {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Show() const;

    Ref<Entity> NebanebaEffect, VortexEffect, RustEffect, DizzyEffect;
    Ref<PlayerController> _party;
    bool _isShown = true;      // false while something is staged
    bool _hasChanged = false;  // since the last frame
};

}
