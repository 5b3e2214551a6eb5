/*
 * Sends a tab's key to the listeners of OnTap when its button is clicked.
 */
#include "game/ui/tab.h"

#include "engine/ui/button.h"

namespace Orvane {

FIELDS(Tab, Button, Text)

void Tab::OnStart()
{
    // A row may have subscribed the tab already; its common block must not be replaced by the
    // tab's own.
    if (!_click.IsRunning()) SubscribeClickButton(ButtonBlock());
}

bool Tab::IsSelected() const { return Button->IsSelected(); }
void Tab::SetText(const std::string& text) { Text->SetText(text); }
void Tab::ChangeSelected(bool isSelected) { Button->SetSelected(isSelected); }

void Tab::SubscribeClickButton(Orvane::ButtonBlock& buttonBlock, MenuButtonType type)
{
    _click = BindToOnClick(Button, buttonBlock, type, [this] { _onTapSubject.OnNext(_key); });
}

}
