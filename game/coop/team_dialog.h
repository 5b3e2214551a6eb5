#pragma once

#include "game/coop/matching.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class EnterTeamCodeDialog;

// What the dialogs that lead into a team have in common: the player may make a team or join one by its code. Once he
// has one, its menu takes their place.
class TeamDialog : public DialogBase {
public:
    void Initialize(const std::shared_ptr<Matching>& matching) { _matching = matching; }

protected:
    void OnStart() final;
    virtual void OnFirstShown() {}

    Stream<bool> IsWithoutTeam() const;
    const std::shared_ptr<Matching>& CurrentMatching() const { return _matching; }

    Ref<Button> CloseButton, IssueTeamCodeOpenButton, JoinByCodeOpenButton;
    Ref<Orvane::EnterTeamCodeDialog> EnterTeamCodeDialog;

private:
    std::shared_ptr<Matching> _matching;
};

}
