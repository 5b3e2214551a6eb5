#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// How a boss takes a blow, for the eye alone: he shivers on the spot for a moment, then it throws him back, and he
// comes again. What he stands on and what hurts him stay where they are.
class Recoil : public BrindleBehaviour {
public:
    void Take(float force);  // 1: a skill's

protected:
    void OnUpdate() override;

private:
    Vector3 Way() const;  // from his place

    Vector3 _shown;  // that he is off it now
    float _force = 0;
    float _age = 0;
};

}
