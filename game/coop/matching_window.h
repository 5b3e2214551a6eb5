#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/coop/matching.h"
#include "game/coop/multi_team_information.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

// Stands while a room gathers, and says when the quest may start. Who searches for company may give that up.
class MatchingWindow : public DialogBase {
public:
    static constexpr float Matchmake_Complete_After_Wait_Time = 1;  // seconds, to see that it has

    using DialogBase::Open;
    Stream<Unit> Open() override;
    void Initialize(const std::shared_ptr<Matching>& matching,
                    const std::shared_ptr<MultiTeamInformation>& teamInformation = {});  // only a team has one
    Stream<Unit> OnStartQuest() const { return _onStart; }

protected:
    void OnStart() override;

private:
    bool IsSearching() const { return _matching->MatchmakeSettings.Value().IsMatching; }
    bool HasStarted() const;
    Stream<bool> MayLeave() const;
    void ShowMembers();
    void UpdateBonus();
    void FitWindow();

    Ref<Rectangle> Window;
    Ref<Label> Message;
    Ref<Label> RemainingTime;
    Ref<Entity> BonusTextParentObject;  // the team's strengths differ
    Ref<Label> BonusText;
    Ref<Button> CloseButton;

    std::shared_ptr<Matching> _matching;
    std::shared_ptr<MultiTeamInformation> _teamInformation;
    Subject<Unit> _onStart;
    Life _openSubscriptions;
    Life _initializeSubscriptions;
};

}
