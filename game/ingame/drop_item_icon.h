#pragma once

#include <string>

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class WorldSprite;
class WorldText;
}

namespace Orvane {

// A thing that springs up above a party, with its number, and is gone.
class DropItemIcon : public BrindleBehaviour {
public:
    void Initialize(const std::string& picture, int count) const;

protected:
    void OnStart() override;

private:
    Ref<WorldSprite> IconSprite;
    Ref<WorldText> CountText;
    Ref<engine::Animator> Animator;
    std::string SEName = "se_stage_item_coin_get2";
};

}
