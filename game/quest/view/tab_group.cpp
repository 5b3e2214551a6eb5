/*
 * Collects the tabs among its children and keeps the one selected key, which a tap or a caller
 * changes.
 */
#include "game/quest/view/tab_group.h"

#include "game/ui/tab.h"

namespace Orvane::Quest::View {

FIELDS(TabGroup)

void TabGroup::Initialize(Orvane::ButtonBlock& buttonBlock, bool forcesFirst)
{
    for (const auto& child : Self().Children()) {
        const auto tab = child->Get<Tab>();
        if (!tab) continue;
        // Counts the tabs found so far, not the children, so a child without a Tab leaves no gap
        // in the keys.
        tab->Initialize(static_cast<int>(_tabs.size()));
        tab->SubscribeClickButton(buttonBlock, MenuButtonType::Tab);
        tab->OnTap()
            .Subscribe([this](int key) {
                if (key != _selectedKey) ForceTabChanged(key, true);
            })
            .AddTo(this);
        _tabs.push_back(tab);
    }
    if (forcesFirst) ForceTabChanged(0, true);
}

void TabGroup::ForceTabChanged(int key, bool notify)
{
    _selectedKey = key;
    if (notify) _onTap.OnNext(key);  // who hears it may select another
    // Compares with _selectedKey and not with key, which is outdated if a listener has just
    // selected another. None matches no tab.
    for (const auto& tab : _tabs) tab->ChangeSelected(tab->Key() == _selectedKey);
}

}
