#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class Tab;

// A row of tabs and the page of each, of which one shows. In a template they are the children of "Tabs" and of "Pages",
// in the same order.
class TabPages : public ScreenPart {
public:
    void Show(int index);

protected:
    void OnCreate() override;

private:
    std::vector<Ref<Tab>> Tabs;
    std::vector<Ref<Entity>> Pages;
};

}
