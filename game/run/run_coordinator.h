#pragma once

#include "engine/rx/subject.h"
#include "framework/app/unique_component.h"

namespace Orvane {

// Owns one run of a stage.
class RunCoordinator : public UniqueComponent<RunCoordinator> {
public:
    // While the boss is announced, the soundscape is silent.
    const Property<bool>& IsShowBossStartUI() const { return _isShowBossStartUI; }
    void OnShowBossStartUI() { _isShowBossStartUI.Set(true); }
    void OffShowBossStartUI() { _isShowBossStartUI.Set(false); }

private:
    Property<bool> _isShowBossStartUI{false};
};

}
