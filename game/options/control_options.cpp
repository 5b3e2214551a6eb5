/*
 * Reports the press of its button as its own control type; the check mark changes only through
 * SetControl.
 */
#include "game/options/control_options.h"

#include "engine/ui/button.h"

namespace Orvane {

FIELDS(ControlOptions, SelectButton, CheckImage, ControlType)

void ControlOptions::OnStart()
{
    Bind(SelectButton, MenuButtonType::Common, [this] { _selected.OnNext(ControlType); });
}

void ControlOptions::SetControl(GameConfig::ControlType chosen) { CheckImage->SetActive(chosen == ControlType); }

}
