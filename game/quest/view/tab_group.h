#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {
class Tab;
}

namespace Orvane::Quest::View {

// A row of tabs, of which at most one is selected. Their keys are their places.
class TabGroup : public UIBase {
public:
    static constexpr int None = -1;

    Stream<int> OnTap() const { return _onTap; }

    void Initialize(Orvane::ButtonBlock& buttonBlock, bool forcesFirst);
    void ForceTabChanged(int key, bool notify);
    void ForceUnselectedAll() { ForceTabChanged(None, false); }
    int SelectedKey() const { return _selectedKey; }

private:
    std::vector<Ref<Tab>> _tabs;
    int _selectedKey = None;
    Subject<int> _onTap;
};

}
