#pragma once

#include <vector>

#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "framework/app/behaviour.h"
#include "game/data/game_config.h"

namespace Orvane {

class ControlOptions;

// How loud the game is, and how it is steered. Volumes are heard at once; all of it is kept when the page is left.
class EnviromentOptions : public BrindleBehaviour {
public:
    struct Volume {
        Ref<engine::Toggle> Toggle;
        Ref<engine::Slider> Slider;
        Ref<Label> Value;
    };

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { SaveVolume(); }

private:
    void SaveVolume() const;
    void SelectControl(GameConfig::ControlType chosen);

    std::vector<Volume> Volumes;  // music, effects, voices
    std::vector<Ref<ControlOptions>> Controls;
    GameConfig::ControlType _controlType = GameConfig::ControlType::Button;
};

}
