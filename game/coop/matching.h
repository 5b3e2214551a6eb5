#pragma once

#include "game/coop/recover_token.h"
#include "game/data/models/quest.h"
#include "game/data/server/run.h"
#include "game/session/session_manager.h"

namespace Orvane {

// How this device gets from a chosen quest into the run: alone, with a team or with whoever is found. Alone it takes a
// room as well, one that nobody else can find. The home scene has one, which its screens share.
//
// Its state can be read at any time. What belongs to one room ends when the room is left.
class Matching {
public:
    enum class MatchingStatus {
        None,
        RecruitingTeamMember,  // in a team whose members aren't all ready
        MatchmakingRandom,
        MatchmakingTeam,
        Complete
    };
    static constexpr int Game_Start_Wait_Time = 30;
    static constexpr int Longest_Wait_Time = 40;   // for a host who should have started by then
    static constexpr int Longest_Start_Time = 12;  // once all are there: one whose line is lost has gone by then

    explicit Matching(Ref<IRecoverToken> recoverToken);
    ~Matching() { life.Dispose(); }

    // ---- How the next quest is played
    void SetSoloMatch();
    void SetTeamMatch();
    void SetRandomMatch();

    // ---- The start button. With too few tokens the player is asked first.
    Stream<Unit> TokenLackCheck();
    Stream<Unit> ExecuteMatchmake();
    Stream<Unit> GiveUpSearch();
    void StartQuest();  // for all, once the room has what it needs
    void ReceiveSendAPI();

    // ---- Teams
    Stream<Unit> JoinLobby();
    Stream<Unit> CreateFriendSession(std::string teamCode);
    Stream<Unit> JoinFriendSession(std::string teamCode);
    Stream<Unit> MoveToFriendSession(std::string teamCode);  // from another room, which he keeps if that fails
    Stream<SessionPtr> GetOrCreateFriendSession();
    Stream<Unit> LeaveFriendSession();
    Stream<Unit> ToggleReady();
    void Expect(const std::string& userID, const std::string& name);  // the host has let him in

    // ---- What the screens follow
    Property<MatchingStatus> Status{MatchingStatus::None};
    Property<int> RemainingTime{Game_Start_Wait_Time};
    Property<Orvane::MatchmakeSettings> MatchmakeSettings;
    Property<std::string> Expected;                           // who is on his way to this team; empty: nobody
    Stream<std::string> OnMissed() const { return _missed; }  // he hasn't come
    const Property<SessionPtr>& CurrentSession() const { return SessionManager::Instance().CurrentSession(); }
    SessionMemberPtr LocalPlayer() const;
    const ReadOnlyProperty<int>& SessionMemberCount() const { return _memberCount; }  // 1 in no room
    const ReadOnlyProperty<int>& TeamMatchMemberCount() const { return _teamCount; }  // 0 in no team
    const ReadOnlyProperty<bool>& IsMatchmaking() const { return _isMatchmaking; }    // all in the room agree
    const ReadOnlyProperty<bool>& WasMatched() const { return _wasMatched; }          // and it has what it waits for
    static bool IsTeamMatchStatus(MatchingStatus status);
    bool IsTeamMatch() const { return IsTeamMatchStatus(Status.Value()); }

    Life life;

private:
    bool HasAll() const;

    void WatchRooms();
    void TellErrors(const Session::ErrorMessageInfo& error);

    Flow<Unit> StartRandomMatchmake();
    void OnJoinRandomSession(const SessionPtr& session);
    Stream<Unit> EnterTeam(std::string teamCode, Function<Stream<SessionPtr>()> way);
    void OnJoinTeamSession(const std::string& teamCode, const SessionPtr& session);
    void LeadTeam(const SessionPtr& session);
    void FollowTeam(const SessionPtr& session);
    void FollowReadiness(const SessionPtr& session);
    Flow<Unit> TakeTeamQuest(std::string questID);
    void StartMatchmake();
    Stream<int> Countdown(const SessionPtr& session) const;
    void TellSeconds(const SessionPtr& session);
    void LeaveIdleHost(const SessionPtr& session);

    Flow<Unit> Run();
    Flow<Unit> Begin(Server::RunResponse reply, Stream<Unit> stage);
    void OnLeftSession(Session::DestroyCause cause);
    Flow<Unit> TellWhyLeft(Session::DestroyCause cause, bool wasTeam);

    Ref<IRecoverToken> _recoverToken;
    bool _isShowingQuestLockedError = false;
    ReadOnlyProperty<int> _memberCount;
    ReadOnlyProperty<int> _teamCount;
    ReadOnlyProperty<bool> _isMatchmaking;
    ReadOnlyProperty<bool> _wasMatched;
    Life _room;                     // what belongs to the present room
    SerialSubscription _countdown;  // or what the host tells of his
    SerialSubscription _arrival;
    bool _hasRung = false;  // before whom he expects
    Subject<std::string> _missed;
    SerialSubscription _patience;  // of a guest of strangers, until the quest starts
};

}
