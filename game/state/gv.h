#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/fields.h"
#include "engine/rx/subject.h"
#include "framework/app/unique_component.h"
#include "game/data/assist_data.h"
#include "game/data/login_bonus_data.h"
#include "game/data/server/account.h"
#include "game/data/team_code.h"
#include "game/data/title_transition_option.h"
#include "game/data/user/user_follow.h"
#include "game/rules/limits.h"
#include "game/rules/stamina.h"
#include "game/session/matchmake_param.h"
#include "game/state/badge_state.h"
#include "game/state/party.h"
#include "game/state/scene_parameter.h"
#include "game/state/stamina_view.h"
#include "game/state/title_data.h"

namespace Orvane {

class OrvaneAuthenticator;
struct BossBattleParam;
struct GachaData;
struct MissionData;
struct QuestResultParams;
struct SeasonPassData;

namespace Server {
struct ReceiveMissionResponse;
}

namespace Models {
struct GameEvent;
struct Quest;
struct Stage;
enum class GameEventType : std::int32_t;
enum class MissionType : std::int32_t;
enum class QuestType : std::int32_t;
enum class SeasonPassType : std::int32_t;
using GameEventPtr = std::shared_ptr<const GameEvent>;
using QuestPtr = std::shared_ptr<const Quest>;
}

// What the whole game knows at any time: the player as the server last told of him, what is chosen and what is in
// force, and what screens leave for each other over scene changes. It lives as long as the process.
class gv : public Host::UniqueComponent<gv> {
public:
    static constexpr int Max_Evolve = Rules::MaxEvolution;
    static constexpr int Max_Burst = Rules::MaxBurst;
    static constexpr int Cost_Count = 1;  // asked by nobody yet
    static constexpr int Tier_Skip_Cost = Rules::TierSkipCost;
    static constexpr int Token_Heal_Cost = Rules::TokenHealCost;
    static constexpr int TimeForRecoverToken = Rules::TimeForRecoverToken;
    static constexpr int MaxToken = Rules::MaxToken;
    static constexpr const char* Burst_Piece_GameItem_ID = Rules::BurstPieceID;
    static std::string Generic_Burst_GameItem_ID(Rarity rarity) { return Rules::GenericBurstID(rarity); }
    static constexpr TargetPlatform Target_Platform = TargetPlatform::Android;

    static void SetGameResolution();  // as wide as the screens are designed for, in the device's own shape
    static void SetFullGameResolution();

    // Keys of stored preferences.
    static constexpr const char* Saved_Quest = "SaveQuest";
    static constexpr const char* ControlTypeKey = "ControlType";

    gv();

    // ---- The player

    UserData CurrentUser;
    std::vector<Party> Parties;
    int SelectPartyIndex = 0;
    std::vector<std::shared_ptr<const MissionData>> Missions;         // those shown, with their master rows
    std::vector<std::shared_ptr<const SeasonPassData>> SeasonPasses;  // those running
    std::vector<std::shared_ptr<GachaData>> GachaDatas;               // those offered
    std::vector<UserFollowData> FollowsData;
    std::vector<UserFollowData> FollowersData;
    Server::BuyCountResetDateTime BuyCountResetDateTime;
    bool IsProduction = true;  // heard by nobody yet: nothing is downloaded, from whatever place
    const Orvane::StaminaView StaminaView{};
    Orvane::BadgeStateSaveData BadgeStateSaveData;

    OrvaneAuthenticator& Authenticator() const;  // how he logs in
    const Party& CurrentParty() const;
    const std::vector<OwnedCharacter>& GetUserCharacters() const { return CurrentUser.Characters; }
    OwnedCharacter GetUserCharacter(const std::string& characterID) const;  // one not owned is an error
    bool HasUserCharacter(const std::string& characterID) const;
    const std::vector<UserMaterial>& GetUserMaterials() const { return CurrentUser.Materials; }
    const UserMaterial* GetUserMaterial(const std::string& itemID) const { return CurrentUser.GetMaterial(itemID); }
    const UserCharacterGrowthBoard* GetUserGrowthBoard(const std::string& characterID) const;
    const std::string& GetUserFavoriteCharacter() const { return CurrentUser.Status.FavoriteCharacterID; }
    int CalcAllRecoveredTime() const;  // seconds until the tokens are full; 0 or less when they are

    // The current value with the next frame, then each change.
    Stream<int> UpdateUserGoldAsObservable();
    Stream<int> UpdateUserOrbCountAsObservable();
    Stream<int> UpdateUserTokenCountAsObservable();
    Stream<int> UpdateViewTokenCountAsObservable();
    Stream<int> UpdateUserTokenRecoverTimeAsObservable();
    Stream<int> UpdateUserMaterialAsObservable(const std::string& itemID);  // heard by nobody yet
    Stream<std::vector<UserMail>> UpdateUserMailsAsObservable();            // the available ones, each frame; likewise

    // ---- What is chosen

    std::shared_ptr<const Models::Stage> SelectedStage;
    Models::QuestPtr SelectedQuest;      // for playing alone
    Models::QuestPtr SelectedTeamQuest;  // in the team menus
    Property<Models::QuestPtr> SelectedQuestProperty;
    Models::GameEventPtr CurrentEvent;  // whose screens are in use
    std::string EventID;                // of the next quest
    std::shared_ptr<BossBattleParam> BossBattleParam;
    AssistData SelectAssistData;
    bool IsTeamPlay = false;
    bool IsInTeamMenu = false;

    const OwnedCharacter& AssistCharacter() const { return SelectAssistData.UserCharacter; }
    const std::string& AssistUserID() const { return SelectAssistData.UserID; }
    bool IsSelectedEvent() const;  // the quest in play belongs to the current event

    // ---- What is in force

    std::vector<Models::GameEventPtr> CurrentEvents;
    DateTime NextEventTime;  // when that list must be made anew

    Models::GameEventPtr CurrentTrialTowerEvent() const;
    Models::GameEventPtr CurrentTreHunEvent() const;
    const std::vector<Models::QuestPtr>& QuestList() const { return _questList; }
    void ResetQuestList(std::vector<Models::QuestPtr> list);
    Models::QuestPtr GetQuestByID(const std::string& id) const;
    Models::QuestPtr GetQuestByID(const std::string& id, DateTime nowTime) const;  // none if it isn't open then
    // Those that were open when the type was first asked for since the last reset. Asked by nobody yet.
    const std::vector<Models::QuestPtr>& GetQuestsByType(Models::QuestType type);
    std::vector<std::shared_ptr<const MissionData>> GetMissionsByType(Models::MissionType type) const;
    std::shared_ptr<const SeasonPassData> GetSeasonPassByType(Models::SeasonPassType type) const;

    // ---- Playing together

    // How the next quest is played. Each change is stored on the device.
    Property<Orvane::MatchmakeSettings> MatchmakeSettings{Orvane::MatchmakeSettings::CreateSoloMatchmake()};
    // None before the stored preferences are there and a quest is selected.
    const ReadOnlyProperty<Orvane::MatchmakeParam>& MatchmakeParam() const { return _matchmakeParam; }
    const ReadOnlyProperty<bool>& IsHomeButtonRestricted() const { return _isHomeButtonRestricted; }  // ready in a room
    std::string TeamCode() const { return TeamCodeHolder::Get(); }
    std::string HostInviteKey;
    int LastGameFriendCount = 0;

    // ---- What screens tell each other

    Orvane::SceneParameter SceneParameter;  // for the menu that opens next
    std::optional<Orvane::TitleTransitionOption> TitleTransitionOption;
    std::shared_ptr<QuestResultParams> QuestResultParam;
    std::optional<DateTime> LastLeaveHomeTime;
    bool NoCheckLeaveHome = false;  // no look whether the day has changed
    bool IsPrevSceneInGame = false;
    bool ReadedCaution = false;
    bool NeedShowLoginBonus = false;
    LoginBonusData LoginBonus;
    bool ExistsLoginAnnounceData = false;
    bool IsJustBoostedEventPass = false;  // for the pass screen; neither set nor read yet
    std::string ContactUsURL = "https://";
    std::string FAQURL = "https://";
    std::string PrivacyPolicyURL = "https://";

    const OthersData& GetOthersData(OthersCategory category) const;  // a missing one is an error
    void SetOthersData(std::vector<OthersData> data) { _othersData = std::move(data); }

    Subject<Unit> OnLoadSaveData;  // raised once at the start, when the stored preferences are there

    // ---- Replies of the server

    // The one way for what any function answers: each part that the reply carries takes the place of the former one,
    // and what the menus make of it is made anew. Yields the reply.
    template<class Reply> Stream<Reply> Store(Reply reply)
    {
        StoreParts(TypeOf<Reply>(), &reply);
        return Return(std::move(reply));
    }
    Stream<Server::LoginResponse> Store(Server::LoginResponse reply);  // a new player in all
    Stream<Server::ReceiveMissionResponse> Store(Server::ReceiveMissionResponse reply);
    Stream<Server::UpdateProfileResponse> Store(Server::UpdateProfileResponse reply);
    Stream<Server::UpdateTutorialStepResponse> Store(Server::UpdateTutorialStepResponse reply);
    Stream<Unit> StoreUserCharacter(const std::vector<OwnedCharacter>& characters);

private:
    void StoreParts(const Type& reply, const void* record);

    Stream<Orvane::MatchmakeParam> ParamOfNextQuest();
    void OnCreate() override;
    Models::GameEventPtr FirstEventOf(Models::GameEventType type) const;

    std::vector<Models::QuestPtr> _questList;
    std::map<Models::QuestType, std::vector<Models::QuestPtr>> _availableQuestDict;
    std::vector<OthersData> _othersData;
    ReadOnlyProperty<Orvane::MatchmakeParam> _matchmakeParam;
    ReadOnlyProperty<bool> _isHomeButtonRestricted;
};

}
