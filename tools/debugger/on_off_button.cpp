/*
 * Writes the state as text and tints the toggle's graphic if there is one.
 */
#include "tools/debugger/on_off_button.h"

namespace Orvane {

FIELDS(OnOffButton, Toggle, Text)

void OnOffButton::Show(bool isOn, const Color& color)
{
    Text->SetText(isOn ? "ON" : "OFF");
    if (const auto ground = Toggle->Get<engine::Graphic>()) ground->SetColor(color);
}

}
