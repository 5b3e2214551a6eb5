/*
 * Ties the matching screen to a team's session: Follow() turns its states into a ButtonState, and
 * GetReady() and Ring() carry a tap on to the start.
 */
#pragma once

#include "engine/ui/label.h"
#include "game/coop/matching_screen.h"

namespace Orvane {

// The ready button of a team. When the team ends, for whatever reason, it leads back home.
class TeamMatching : public MatchingScreen {
public:
    enum class ButtonState { NotReady, Ready };

    void Initialize(const std::shared_ptr<Matching>& matching,
                    const std::shared_ptr<MultiTeamInformation>& teamInformation);

    // Depends on its arguments alone, so it needs neither a session nor a screen.
    static ButtonState GetTeamMatchButtonState(SessionMember::ReadyState readyState, bool isAllReadied,
                                               bool wasMatched);
    void ChangeButtonAppearance(ButtonState state);
    Flow<Unit> TransitionToHome();

protected:
    void SetMatch() override { CurrentMatching().SetTeamMatch(); }
    void OnFirstShown() override;

private:
    void Follow(const SessionPtr& session);
    Stream<Unit> GetReady();
    Stream<Unit> Ring();

    Ref<Label> ReadyText;
    // What is bound to the session followed now.
    Life _onJoinDisposable;
};

}
