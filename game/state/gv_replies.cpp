#include <set>

#include "engine/core/exception.h"
#include "game/state/gv.h"

#include "game/data/due_news.h"
#include "game/data/server/gacha.h"
#include "game/data/server/growth.h"
#include "game/data/server/mail.h"
#include "game/state/progress.h"

// How the server's replies reach the player's data. A reply says itself which parts it has: they are optional, and
// named like the fields of UserData that they replace. Some lie inside a record of the reply, as a run's result does.
namespace Orvane {

namespace {

std::string_view FieldOf(std::string_view part)
{
    if (part == "Tickets") return "GachaTickets";
    if (part == "HomeStageInfo") return "HomeStage";
    return part;
}

// Draws and whatever makes a character stronger tell of missions, too. Their menus take those over themselves, when
// they come to it.
bool KeepsMissions(const Type& reply)
{
    return *reply.info == typeid(Server::DrawResult) || *reply.info == typeid(Server::StrengthenResponse) ||
           *reply.info == typeid(Server::StrengthenForSkillResponse);
}

// The names of the fields that have changed.
std::set<std::string_view> Replace(UserData& user, const Type& reply, const void* record)
{
    std::set<std::string_view> replaced;
    for (const auto& part : reply.fields().All()) {
        const auto& type = part.type();
        const void* value = part.In(record);
        if (type.kind == Kind::Record) replaced.merge(Replace(user, type, value));
        if (type.kind != Kind::Optional || type.count(value) == 0) continue;
        const auto* field = TypeOf<UserData>().fields().Find(FieldOf(part.name));
        if (!field || &field->type() != &type.element()) continue;
        if (field->name == "Missions" && KeepsMissions(reply)) continue;
        type.element().copy(field->In(&user), type.at(const_cast<void*>(value), 0));
        replaced.insert(field->name);
    }
    return replaced;
}

}

void gv::StoreParts(const Type& reply, const void* record)
{
    const auto replaced = Replace(CurrentUser, reply, record);
    if (replaced.contains("Missions")) EtcHelper::OverwriteNewMission(CurrentUser.Missions);
    if (replaced.contains("Passes")) EtcHelper::OverwriteNewSeasonPass(CurrentUser.Passes);
    if (replaced.contains("Characters")) {
        StoreUserCharacter(CurrentUser.Characters).Subscribe().AddTo(this);
    } else if (replaced.contains("Badge")) {
        CurrentUser.UpdateGrowthBoards();
    }
}

Stream<Unit> gv::StoreUserCharacter(const std::vector<OwnedCharacter>& characters)
{
    return UserCharacter::LoadMasterUserCharacter(characters).Map([this](const std::vector<OwnedCharacter>& known) {
        CurrentUser.Characters = known;
        CurrentUser.UpdateGrowthBoards();
        return Unit{};
    });
}

Stream<Server::LoginResponse> gv::Store(Server::LoginResponse reply)
{
    if (!reply.Data) return Throw<Server::LoginResponse>(InvalidOperationException("The login brought no player."));
    CurrentUser = *reply.Data;
    Parties.clear();
    for (const auto& group : CurrentUser.Parties.Groups) Parties.push_back({group.Name, group.CharacterIDs});
    SelectPartyIndex = CurrentUser.Parties.Selected;
    BuyCountResetDateTime = reply.BuyCountResetDateTime;
    IsProduction = reply.IsProduction;
    // On the way back from the tutorial the bonus of the first login still waits to be shown.
    if (!TitleTransitionOption || TitleTransitionOption->TitleRoll != TitleRoll::TutorialComplete) {
        DueNews::Add(reply);
        NeedShowLoginBonus = DueNews::Has(HomeNews::LoginBonus);
    }
    return Return(std::move(reply));
}

// The badges know all missions, while the list has only those shown.
Stream<Server::ReceiveMissionResponse> gv::Store(Server::ReceiveMissionResponse reply)
{
    StoreParts(TypeOf<Server::ReceiveMissionResponse>(), &reply);
    if (reply.Missions) {
        std::vector<std::string> ids;
        for (const auto& mission : *reply.Missions) ids.push_back(mission.ID);
        BadgeStateSaveData.UpdateData(BadgeType::Mission, ids);
    }
    return Return(std::move(reply));
}

// These two bring the status as the server has it, of which only what was asked for is new.
Stream<Server::UpdateProfileResponse> gv::Store(Server::UpdateProfileResponse reply)
{
    if (reply.Status) {
        CurrentUser.Status.FavoriteCharacterID = reply.Status->FavoriteCharacterID;
        CurrentUser.Status.FavoriteCharacterID2 = reply.Status->FavoriteCharacterID2;
    }
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
    return Return(std::move(reply));
}

Stream<Server::UpdateTutorialStepResponse> gv::Store(Server::UpdateTutorialStepResponse reply)
{
    if (reply.Status) CurrentUser.Status.TutorialStep = reply.Status->TutorialStep;
    if (reply.Mails) CurrentUser.Mails = *reply.Mails;
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
    return Return(std::move(reply));
}

}
