/*
 * Takes the replies of the server and writes what they bring into CurrentUser and the state around
 * it. Most Store methods pass their reply to Stored or StoredWithMissions, which end in
 * StoreParts, and that picks out the parts by name. Login replaces the whole user instead, and the
 * profile and tutorial replies change only some fields. The storing happens during the call
 * itself, not when somebody subscribes; the stream that comes back merely hands the reply on.
 */
#include "engine/core/exception.h"
#include "game/data/due_news.h"
#include "game/data/gv.h"
#include "game/data/helpers/progress.h"
#include "game/data/server/events.h"
#include "game/data/server/gacha.h"
#include "game/data/server/growth.h"
#include "game/data/server/mail.h"
#include "game/data/server/run.h"
#include "game/data/server/shop.h"

// How the server's replies reach the player's data. A reply says itself which parts it has, and each part that came
// takes the place of the former one.
namespace Orvane {

namespace {

// A part that didn't come leaves the former value as it was, while one that came empty replaces
// it, so a list can be emptied by a reply.
template<class T> void Take(T& mine, const Server::Part<T>& fresh)
{
    if (fresh) mine = *fresh;
}

}

// Each test asks at compile time whether the reply type has a member of that name, and a line
// whose member is lacking drops out. A part therefore has to bear exactly the name asked for here:
// under another name it is passed over without any error.
template<class Reply> void gv::StoreParts(const Reply& reply)
{
    if constexpr (requires { reply.Status; }) Take(CurrentUser.Status, reply.Status);
    if constexpr (requires { reply.Orb; }) Take(CurrentUser.Orb, reply.Orb);
    if constexpr (requires { reply.TokenRecover; }) Take(CurrentUser.TokenRecover, reply.TokenRecover);
    if constexpr (requires { reply.Materials; }) Take(CurrentUser.Materials, reply.Materials);
    // The names differ here: the reply's Tickets are the user's GachaTickets.
    if constexpr (requires { reply.Tickets; }) Take(CurrentUser.GachaTickets, reply.Tickets);
    if constexpr (requires { reply.ScoutTickets; }) Take(CurrentUser.ScoutTickets, reply.ScoutTickets);
    if constexpr (requires { reply.TreHun; }) Take(CurrentUser.TreHun, reply.TreHun);
    if constexpr (requires { reply.BuyCounts; }) Take(CurrentUser.BuyCounts, reply.BuyCounts);
    if constexpr (requires { reply.Gacha; }) Take(CurrentUser.Gacha, reply.Gacha);
    if constexpr (requires { reply.Quest; }) Take(CurrentUser.Quest, reply.Quest);
    if constexpr (requires { reply.Score; }) Take(CurrentUser.Score, reply.Score);
    if constexpr (requires { reply.Mails; }) Take(CurrentUser.Mails, reply.Mails);
    if constexpr (requires { reply.Badge; }) Take(CurrentUser.Badge, reply.Badge);
    if constexpr (requires { reply.Passes; }) {
        if (reply.Passes) EtcHelper::OverwriteNewSeasonPass(*reply.Passes);
    }
    if constexpr (requires { reply.Characters; }) {
        // Not a plain Take, since new characters also have to pass through the master data and the
        // growth boards must be brought up to date.
        if (reply.Characters) SetCharacters(*reply.Characters);
    }
}

template<class Reply> Stream<Reply> gv::Stored(Reply reply)
{
    // The parts are copied out before the reply is moved on; the other way round they would be
    // read from an emptied reply.
    StoreParts(reply);
    return Return(std::move(reply));
}

template<class Reply> Stream<Reply> gv::StoredWithMissions(Reply reply)
{
    // Missions are asked for without a compile-time test, so a reply type that lacks them doesn't
    // compile here. They are also read first, because the next line gives the reply away.
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
    return Stored(std::move(reply));
}

void gv::SetCharacters(const std::vector<OwnedCharacter>& characters)
{
    // What is kept is the list that the stream yields, not the one handed in. AddTo ties the
    // subscription to this object, so the captured pointer isn't used after its end.
    UserCharacter::LoadMasterUserCharacter(characters)
        .Subscribe([this](const std::vector<OwnedCharacter>& known) { CurrentUser.Characters = known; })
        .AddTo(this);
    CurrentUser.UpdateGrowthBoards();
}

Stream<Unit> gv::StoreUserCharacter(const std::vector<OwnedCharacter>& characters)
{
    // Done at once, even if nobody subscribes to the unit that is returned.
    SetCharacters(characters);
    return ReturnUnit();
}

Stream<Server::LoginResponse> gv::StoreLoginResponse(Server::LoginResponse response)
{
    // The failure travels through the stream to whoever subscribed. As it comes before the first
    // assignment, the former player stays untouched.
    if (!response.Data) return Throw<Server::LoginResponse>(InvalidOperationException("The login brought no player."));
    // The whole user is replaced, so nothing of a player who was logged in before remains in it.
    CurrentUser = *response.Data;
    // Without this, a second login would append its groups behind those of the first.
    Parties.clear();
    for (const auto& group : CurrentUser.Parties.Groups) Parties.push_back({group.Name, group.CharacterIDs});
    SelectPartyIndex = CurrentUser.Parties.Selected;
    BuyCountResetDateTime = response.BuyCountResetDateTime;
    IsProduction = response.IsProduction;
    // On the way back from the tutorial the bonus of the first login still waits to be shown.
    if (!TitleTransitionOption || TitleTransitionOption->TitleRoll != TitleRoll::TutorialComplete) {
        // Also reached when no option was set. Has is asked after Add, so that what this reply
        // brought is already counted, and the reply is moved only below, so Add still sees all of
        // it.
        DueNews::Add(response);
        NeedShowLoginBonus = DueNews::Has(HomeNews::LoginBonus);
    }
    return Return(std::move(response));
}

// Draws and strengthening tell of missions too, but the lists of the menus wait for the next reply that gives
// something.
Stream<Server::DrawResult> gv::StoreDrawResultResponse(Server::DrawResult response)
{
    return Stored(std::move(response));
}

Stream<Server::StrengthenResponse> gv::StoreStrengthenResponse(Server::StrengthenResponse response)
{
    return Stored(std::move(response));
}

Stream<Server::StrengthenForSkillResponse> gv::StoreStrengthenForSkillResponse(
    Server::StrengthenForSkillResponse response)
{
    return Stored(std::move(response));
}

Stream<Server::EvolveResponse> gv::StoreEvolveResponse(Server::EvolveResponse response)
{
    return Stored(std::move(response));
}

Stream<Server::EvolveResponse> gv::StoreBurstResponse(Server::EvolveResponse response)
{
    return Stored(std::move(response));
}

Stream<Server::SetAgeZoneResponse> gv::StoreSetAgeZoneResponse(Server::SetAgeZoneResponse response)
{
    return Stored(std::move(response));
}

Stream<Server::RecoverTokenResponse> gv::StoreUpdateRecoverTokenResponse(Server::RecoverTokenResponse response)
{
    return Stored(std::move(response));
}

Stream<Server::SkipPassTierResponse> gv::StoreSkipPassTierResponse(Server::SkipPassTierResponse response)
{
    return Stored(std::move(response));
}

Stream<Server::BuyResponse> gv::StoreBuyResponse(Server::BuyResponse response)
{
    return StoredWithMissions(std::move(response));
}

Stream<Server::ReleasePanelResponse> gv::StoreReleasePanelResponse(Server::ReleasePanelResponse response)
{
    return StoredWithMissions(std::move(response));
}

Stream<Server::ReceivePassRewardResponse> gv::StorePassRewardResponse(Server::ReceivePassRewardResponse response)
{
    return StoredWithMissions(std::move(response));
}

Stream<Server::ReceivePassRewardResponse> gv::StorePassRewardAllResponse(Server::ReceivePassRewardResponse response)
{
    return StoredWithMissions(std::move(response));
}

Stream<Server::DrawRouletteResponse> gv::StoreDrawRouletteResponse(Server::DrawRouletteResponse response)
{
    return StoredWithMissions(std::move(response));
}

Stream<Server::ReceiveMissionResponse> gv::StoreMissionResponse(Server::ReceiveMissionResponse response)
{
    // A copy is handed over here, not moved, because the missions of the reply are read again
    // below.
    auto stored = StoredWithMissions(response);
    if (response.Missions) {  // the badges know all of them, while the list has only those shown
        std::vector<std::string> ids;
        for (const auto& mission : *response.Missions) ids.push_back(mission.ID);
        // Only a reply that has missions gets here. One without them leaves the badge data alone,
        // whereas an empty list is passed on as no ids.
        BadgeStateSaveData.UpdateData(BadgeType::Mission, ids);
    }
    return stored;
}

// The parts lie one level deeper, in QuestResult. That is passed as a copy, so the caller still
// gets the whole response, and the stream made from the copy can be dropped because the storing is
// done by then.
Stream<Server::FinishResponse> gv::StoreFinishResponse(Server::FinishResponse response)
{
    (void)StoredWithMissions(response.QuestResult);
    return Return(std::move(response));
}

Stream<Server::FinishBossResponse> gv::StoreFinishBossResponse(Server::FinishBossResponse response)
{
    (void)StoredWithMissions(response.QuestResult);
    return Return(std::move(response));
}

// These two bring the status as the server has it, of which only what was asked for is new.
Stream<Server::UpdateProfileResponse> gv::StoreUpdateProfileResponse(Server::UpdateProfileResponse response)
{
    // Going through Stored would take over the entire status; here only the two favourites are
    // copied.
    if (response.Status) {
        CurrentUser.Status.FavoriteCharacterID = response.Status->FavoriteCharacterID;
        CurrentUser.Status.FavoriteCharacterID2 = response.Status->FavoriteCharacterID2;
    }
    if (response.Missions) EtcHelper::OverwriteNewMission(*response.Missions);
    return Return(std::move(response));
}

Stream<Server::UpdateTutorialStepResponse> gv::StoreUpdateTutorialResponse(Server::UpdateTutorialStepResponse response)
{
    if (response.Status) CurrentUser.Status.TutorialStep = response.Status->TutorialStep;
    // Mails are taken one by one here, since StoreParts would replace the whole status along with
    // them.
    Take(CurrentUser.Mails, response.Mails);
    if (response.Missions) EtcHelper::OverwriteNewMission(*response.Missions);
    return Return(std::move(response));
}

}
