#pragma once

#include <string>
#include <vector>

#include "engine/core/color.h"
#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Lets the world figure on its object blink, by showing some of its materials as others.
class SkeletalMeshBlinker : public BrindleBehaviour {
public:
    struct BlinkGroup {
        std::string OriginalMaterial;
        Color BlinkMaterial;
    };

    void SetBlink(bool isBlink) { _isBlink.Set(isBlink); }

protected:
    void OnStart() override;

private:
    void Show(bool isBlinkLook) const;

    float BlinkInterval = 0.06f;  // seconds
    std::vector<BlinkGroup> Targets{{"paper", {1, 1, 1, 0.35f}}};
    Property<bool> _isBlink{false};
};

}
