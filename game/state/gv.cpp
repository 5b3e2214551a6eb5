/*
 * Looks things up in the game's shared state and turns its plain fields into streams. Replies
 * write straight into CurrentUser, so changes are found by watching the values rather than by
 * being told of them. Matchmaking parameters wait for OnLoadSaveData and then follow the selected
 * quest and the settings. Quests are filtered by type on demand and remembered until
 * ResetQuestList. Several getters return references or pointers into the stored lists, which hold
 * only until those lists are replaced.
 */
#include "game/state/gv.h"

#include <algorithm>
#include <cmath>

#include "engine/core/exception.h"
#include "engine/rx/combine.h"
#include "engine/ui/display.h"
#include "framework/app/application_settings.h"
#include "framework/rx/observable.h"
#include "game/data/boss_battle_param.h"
#include "game/data/helpers/background_observer.h"
#include "game/data/helpers/notifications.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/mission_data.h"
#include "game/data/models/event.h"
#include "game/data/models/quest.h"
#include "game/quest/quest_helper.h"
#include "game/server/orvane_authenticator.h"
#include "game/session/session_manager.h"
#include "game/shop/season_pass_data.h"

namespace Orvane {

using Observable::ObserveEveryValueChanged;

FIELDS(gv)

namespace {

// Follows the current session and, inside it, the local member. SwitchMap drops the former session
// or member when a new one comes, so a room that was left no longer counts. Without a session or a
// member the answer is false.
Stream<bool> IsReadyInRoom()
{
    return SessionManager::Instance().CurrentSession().SwitchMap([](const SessionPtr& session) {
        if (!session) return Return(false);
        return session->LocalMember().SwitchMap([](const SessionMemberPtr& member) -> Stream<bool> {
            return member ? Stream<bool>(member->IsReady()) : Return(false);
        });
    });
}

}

// The room is watched from the next frame on: until then the start may say how rooms are reached.
gv::gv()
    : _matchmakeParam(Defer([this] { return ParamOfNextQuest(); })),
      _isHomeButtonRestricted(NextFrame().FlatMap([](Unit) { return IsReadyInRoom(); }), false)
{
}

Stream<MatchmakeParam> gv::ParamOfNextQuest()
{
    return OnLoadSaveData.First().FlatMap([this](Unit) {
        // The stored settings are loaded before saving is subscribed, so the solo default that the
        // property starts with isn't written over them here.
        MatchmakeSettings.Set(MatchmakeSettingsHelper::Load());
        MatchmakeSettings.Changes()
            .Subscribe([](const auto& settings) { MatchmakeSettingsHelper::Save(settings); })
            .AddTo(this);
        // SelectedQuest is a plain field and has to be watched. Null is filtered out, so clearing
        // the selection leaves the last parameter standing.
        const auto quest = ObserveEveryValueChanged([this] { return SelectedQuest; }).Filter([](const auto& selected) {
            return selected != nullptr;
        });
        // Gives a value once both sides have one, then again whenever the quest or the settings
        // change.
        return CombineLatest(quest, Stream<Orvane::MatchmakeSettings>(MatchmakeSettings)).Map([](const auto& both) {
            const auto& [selected, settings] = both;
            return Orvane::MatchmakeParam{selected->ID, settings.LimitType};
        });
    });
}

void gv::SetGameResolution()
{
    // The height follows from the width: 750 wide with an aspect of 2.165 gives 1623.75, rounded
    // to 1624.
    const float width = ApplicationSettings::Settings().Resolution().Width;
    Display::Current().SetResolution({width, std::round(width * ApplicationSettings::DeviceAspect())});
}

void gv::SetFullGameResolution() { Display::Current().SetResolution(Display::Current().Pixels()); }

void gv::OnCreate()
{
    DontDestroy();
    SetGameResolution();

    constexpr const char* title = "ソラボル";
    constexpr const char* text = "トークンが全回復しました！";
    EtcHelper::RegisterNotificationChannel(title, text, NotificationID::Token_Full);
    // Skip(1) drops the count present at the start, so only a change sets the notification. Each
    // missing token counts as a whole recovery time: three missing give three times
    // TimeForRecoverToken.
    const auto afterChange = UpdateUserTokenCountAsObservable().Skip(1).Map(
        [](int count) { return (MaxToken - count) * TimeForRecoverToken; });
    // Coming back from the background is reckoned from the stored recovery time and the clock
    // instead, as the token count needn't have changed meanwhile.
    const auto afterReturn = BackgroundObserver::Instance().IsBackGround().Skip(1).IsFalse().Map(
        [this](bool) { return CalcAllRecoveredTime(); });
    Merge(afterChange, afterReturn)
        .Filter([](int seconds) { return seconds > 0; })
        .Subscribe(
            [](int seconds) { EtcHelper::SetLocalPushTime(title, text, false, seconds, NotificationID::Token_Full); })
        .AddTo(this);
}

// ---- The player

OrvaneAuthenticator& gv::Authenticator() const { return Own<OrvaneAuthenticator>(); }

const Party& gv::CurrentParty() const
{
    // The size is cast to int so that a negative index is compared as such. With no parties, every
    // index throws. The reference returned lasts until Parties is changed, as a login does.
    if (SelectPartyIndex < 0 || SelectPartyIndex >= static_cast<int>(Parties.size())) {
        throw ArgumentOutOfRangeException("There is no party " + std::to_string(SelectPartyIndex) + ".");
    }
    return Parties[SelectPartyIndex];
}

// Throws for a character that isn't owned; callers who can't be sure ask HasUserCharacter first,
// as Party::At does.
OwnedCharacter gv::GetUserCharacter(const std::string& characterID) const
{
    const auto found = std::ranges::find(CurrentUser.Characters, characterID, &UserCharacter::ID);
    if (found == CurrentUser.Characters.end()) {
        throw InvalidOperationException("The player doesn't own the character " + characterID + ".");
    }
    return *found;
}

bool gv::HasUserCharacter(const std::string& characterID) const
{
    return std::ranges::count(CurrentUser.Characters, characterID, &UserCharacter::ID) > 0;
}

const UserCharacterGrowthBoard* gv::GetUserGrowthBoard(const std::string& characterID) const
{
    const auto found = std::ranges::find(CurrentUser.GrowthBoards, characterID, &UserCharacterGrowthBoard::CharacterID);
    // The pointer leads into CurrentUser.GrowthBoards, so it shouldn't be kept over a change of
    // that list.
    return found == CurrentUser.GrowthBoards.end() ? nullptr : &*found;
}

int gv::CalcAllRecoveredTime() const
{
    const auto& status = CurrentUser.Status;
    return Rules::SecondsToAllTokens(status.Token, status.ParsedTokenRecoverTime(), OrvaneDateTime::Now());
}

Stream<int> gv::UpdateUserGoldAsObservable()
{
    // Defer starts a separate watch for each subscriber, at the time of subscribing.
    return Defer([this] { return ObserveEveryValueChanged([this] { return CurrentUser.Status.G; }); });
}

Stream<int> gv::UpdateUserOrbCountAsObservable()
{
    return Defer([this] { return ObserveEveryValueChanged([this] { return CurrentUser.Orb.Total(); }); });
}

Stream<int> gv::UpdateUserTokenCountAsObservable()
{
    return Defer([this] { return ObserveEveryValueChanged([this] { return CurrentUser.Status.Token; }); });
}

Stream<int> gv::UpdateViewTokenCountAsObservable()
{
    // Watches the count as StaminaView gives it, whereas UpdateUserTokenCountAsObservable watches
    // the one stored in the status.
    return Defer([this] { return ObserveEveryValueChanged([this] { return StaminaView.Token(); }); });
}

Stream<int> gv::UpdateUserTokenRecoverTimeAsObservable()
{
    return Defer([this] { return ObserveEveryValueChanged([this] { return StaminaView.TokenRecoverTime(); }); });
}

Stream<int> gv::UpdateUserMaterialAsObservable(const std::string& itemID)
{
    // The ID is copied into the closures, which outlive the call. A material that the player
    // doesn't have counts as 0, so gaining the first five shows as a change from 0 to 5.
    return Defer([this, itemID] {
        return ObserveEveryValueChanged([this, itemID] {
            const auto* material = GetUserMaterial(itemID);
            return material ? material->Count : 0;
        });
    });
}

Stream<std::vector<UserMail>> gv::UpdateUserMailsAsObservable()
{
    return Defer([this] {
        // The list depends on the clock as well as on the data, so it is made anew each time
        // instead of being compared.
        return Observable::EveryUpdate([this] { return CurrentUser.GetAvailableMails(OrvaneDateTime::Now()); });
    });
}

// ---- What is chosen

bool gv::IsSelectedEvent() const
{
    // The team menus have their own selection. A quest with an empty ID counts as none.
    const auto& quest = IsInTeamMenu ? SelectedTeamQuest : SelectedQuest;
    return quest && !quest->ID.empty() && CurrentEvent && QuestHelper::IsOfEvent(*quest, *CurrentEvent);
}

// ---- What is in force

Models::GameEventPtr gv::CurrentTrialTowerEvent() const { return FirstEventOf(Models::GameEventType::TrialTower); }

Models::GameEventPtr gv::CurrentTreHunEvent() const { return FirstEventOf(Models::GameEventType::TreasureHunter); }

// If two events of the type are running and the second is the current one, the second is returned.
// Otherwise the first in the list wins, and null means that there is none.
Models::GameEventPtr gv::FirstEventOf(Models::GameEventType type) const
{
    if (CurrentEvent && CurrentEvent->EventType == type) return CurrentEvent;  // before others of its kind
    const auto found = std::ranges::find(CurrentEvents, type, &Models::GameEvent::EventType);
    return found == CurrentEvents.end() ? nullptr : *found;
}

void gv::ResetQuestList(std::vector<Models::QuestPtr> list)
{
    _questList = std::move(list);
    // The lists by type were drawn from the former quests and must go with them. References from
    // GetQuestsByType end here.
    _availableQuestDict.clear();
}

Models::QuestPtr gv::GetQuestByID(const std::string& id) const { return GetQuestByID(id, OrvaneDateTime::Now()); }

Models::QuestPtr gv::GetQuestByID(const std::string& id, DateTime nowTime) const
{
    // ID and time are tested together, so a closed quest doesn't hide an open one with the same ID
    // further on.
    const auto found = std::ranges::find_if(_questList, [&](const auto& quest) {
        return quest->ID == id && QuestHelper::QuestIsInTimeAndNotTutotail(*quest, nowTime);
    });
    return found == _questList.end() ? nullptr : *found;
}

const std::vector<Models::QuestPtr>& gv::GetQuestsByType(Models::QuestType type)
{
    // An empty result is remembered too. A quest that opens at 12:00 stays missing from a list
    // first asked for at 11:59 until the next reset. Entries of a std::map stay in place, so
    // adding another type leaves earlier references valid.
    const auto [found, isNew] = _availableQuestDict.try_emplace(type);
    if (isNew) {
        // The time is taken once in the capture, so all quests are judged by the same moment.
        std::ranges::copy_if(_questList, std::back_inserter(found->second),
                             [&, now = OrvaneDateTime::Now()](const auto& q) {
                                 return q->Type == type && QuestHelper::QuestIsInTimeAndNotTutotail(*q, now);
                             });
    }
    return found->second;
}

std::vector<std::shared_ptr<const MissionData>> gv::GetMissionsByType(Models::MissionType type) const
{
    std::vector<std::shared_ptr<const MissionData>> found;
    std::ranges::copy_if(Missions, std::back_inserter(found),
                         [&](const auto& mission) { return mission->MissionMaster->MissionType == type; });
    return found;
}

std::shared_ptr<const SeasonPassData> gv::GetSeasonPassByType(Models::SeasonPassType type) const
{
    // Should several passes share a type, the first in SeasonPasses is taken.
    const auto found =
        std::ranges::find_if(SeasonPasses, [&](const auto& pass) { return pass->SeasonPassMaster->PassType == type; });
    return found == SeasonPasses.end() ? nullptr : *found;
}

// ---- What screens tell each other

const OthersData& gv::GetOthersData(OthersCategory category) const
{
    // The reference lasts until SetOthersData puts other articles in place.
    const auto found = std::ranges::find(_othersData, category, &OthersData::Category);
    if (found == _othersData.end())
        throw InvalidOperationException("There is no article of the kind " + Name(category));
    return *found;
}

}
