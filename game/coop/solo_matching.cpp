/*
 * Starts a quest without a team: the chosen quest decides between a random and a solo match, and
 * the button leads through the token check.
 */
#include "game/coop/solo_matching.h"

#include "engine/ui/button.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(SoloMatching, MatchmakingStart, MatchingWindow)

void SoloMatching::SetMatch()
{
    const auto& quest = gv::Instance().SelectedQuest;
    // No quest chosen counts as solo.
    if (quest && quest->IsMulti) {
        CurrentMatching().SetRandomMatch();
    } else {
        CurrentMatching().SetSoloMatch();
    }
}

void SoloMatching::OnFirstShown()
{
    Bind(MatchmakingStart, CanStart, MenuButtonType::GameStart, [this] { return CurrentMatching().TokenLackCheck(); });
}

}
