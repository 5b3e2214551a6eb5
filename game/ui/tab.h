#pragma once

#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// One tab of a row. It tells its key when it is tapped; who holds the row says which of them is selected.
class Tab : public ExclusiveButtonBlockUI {
public:
    int Key() const { return _key; }
    bool IsSelected() const;
    Stream<int> OnTap() const { return _onTapSubject; }

    void Initialize(int key) { _key = key; }
    void SetText(const std::string& text);
    void ChangeSelected(bool isSelected);

    // With a row's common block; a tab by itself uses its own.
    void SubscribeClickButton(Orvane::ButtonBlock& buttonBlock, MenuButtonType type = MenuButtonType::Common);

protected:
    void OnStart() override;

private:
    Ref<engine::Button> Button;
    Ref<Label> Text;
    int _key = 0;
    SerialSubscription _click;
    Subject<int> _onTapSubject;
};

}
