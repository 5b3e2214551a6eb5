#pragma once

#include "game/coop/matching_screen.h"

namespace Orvane {

// The start button of who doesn't play in a team.
class SoloMatching : public MatchingScreen {
public:
    void Initialize(const std::shared_ptr<Matching>& matching) { MatchingScreen::Initialize(matching); }

    Property<bool> CanStart{true};  // what the quest needs is ready: its party is saved

protected:
    void SetMatch() override;
    void OnFirstShown() override;
};

}
