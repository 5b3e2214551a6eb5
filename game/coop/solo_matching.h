#pragma once

#include "game/coop/matching_window.h"

namespace Orvane {

// The start button of who doesn't play in a team.
class SoloMatching : public ExclusiveButtonBlockUI {
public:
    void Initialize(const std::shared_ptr<Matching>& matching);

    Property<bool> CanStart{true};  // what the quest needs is ready: its party is saved

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override { _whileEnabled.Clear(); }

private:
    Ref<Button> MatchmakingStart;
    Ref<Orvane::MatchingWindow> MatchingWindow;
    std::shared_ptr<Matching> _matching;
    Life _whileEnabled;
};

}
