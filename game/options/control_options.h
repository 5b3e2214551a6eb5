#pragma once

#include "game/data/game_config.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// One way to steer the runners, among those that the player chooses from.
class ControlOptions : public ScreenPart {
public:
    Stream<GameConfig::ControlType> OnSelect() const { return _selected; }
    void SetControl(GameConfig::ControlType chosen);

protected:
    void OnStart() override;

private:
    Ref<Button> SelectButton;
    Ref<Entity> CheckImage;
    GameConfig::ControlType ControlType = GameConfig::ControlType::Button;
    Subject<GameConfig::ControlType> _selected;
};

}
