#pragma once

#include "game/coop/matching_window.h"

namespace Orvane {

// What both ways into a run have in common: a window while the room gathers, then the start, which the host gives and
// everybody follows. Each screen says how it plays and what its button does.
class MatchingScreen : public ExclusiveButtonBlockUI {
protected:
    void Initialize(const std::shared_ptr<Matching>& matching,
                    const std::shared_ptr<MultiTeamInformation>& teamInformation = {});

    void OnEnable() final;
    void OnStart() final;
    void OnDisable() final { _whileEnabled.Clear(); }
    virtual void SetMatch() = 0;  // each time that the screen shows
    virtual void OnFirstShown() = 0;

    Matching& CurrentMatching() const { return *_matching; }

    Ref<Button> MatchmakingStart;
    Ref<Orvane::MatchingWindow> MatchingWindow;

private:
    std::shared_ptr<Matching> _matching;
    Life _whileEnabled;
};

}
