#pragma once

#include "game/ui/dialog_base.h"

namespace Orvane {

class TabPages;

// The notices that the law asks for wherever something is sold for money: how it is paid for, and by whom it is sold.
class LegalNotationDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open() override;

protected:
    void OnStart() override;

private:
    Ref<Button> CancelButton, CloseButton;
    Ref<TabPages> WindowSwitcher;
};

}
