#pragma once

#include <map>
#include <string>

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "game/coop/matching.h"
#include "game/coop/multi_team_information.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class InvitationDialog;
class PlayerInformationForTeam;

// Where a team stands together before its run and after it: who is there, who is ready, what is played. The host
// chooses the quest and lets others in; who is ready stays until all are, or until he takes it back.
class TeamDetailInformationMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    void Initialize(const std::shared_ptr<Matching>& matching,
                    const std::shared_ptr<MultiTeamInformation>& multiTeamInformation);

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    void Enter(const SessionPtr& session);
    void UpdateMembers();
    void UpdateReady();
    void UpdateHint();
    void NameWhoLeft(const Session& session);
    void Say(const std::string& news);
    void ShowQuest(const Models::QuestPtr& quest);
    void ShowRemainingTime();
    void BindButtons();
    Flow<Unit> LeaveTeam();
    Stream<Unit> CopyTeamCode();

    std::vector<Ref<PlayerInformationForTeam>> PlayerInformations;  // by their places in the room
    Ref<Label> TeamCodeText, TeamCPText;
    Ref<Toggle> VisibleToggle;  // whether the lobby lists the team
    Ref<Entity> VisibleRoot;
    Ref<Orvane::InvitationDialog> InvitationDialog;
    Ref<Button> LeaveSessionButton, DeckSelectButton, OpenToQuestChoice, CopyToClipboardButton;
    Ref<Label> LeaveSessionText;
    Ref<Entity> NotSetAssistTextObject;
    Ref<Image> QuestImage;
    Ref<Entity> QuestUnselected, QuestRemainingTimeRoot;
    Ref<Label> QuestName, QuestRemainingTime;
    Ref<Label> HintWords;  // whom or what the team waits for

    std::shared_ptr<Matching> _matching;
    std::shared_ptr<MultiTeamInformation> _multiTeamInformation;
    std::map<int, std::string> _names;  // of the members, by their numbers
    std::string _news;                  // of who has just left or not come; or empty
    SerialSubscription _untilRead;
    Life _room;
};

}
