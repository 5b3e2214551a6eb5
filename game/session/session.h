#pragma once

#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/net/room_client.h"
#include "engine/rx/combine.h"
#include "engine/rx/reactive_map.h"
#include "game/session/session_member.h"

namespace Orvane {

// The room that this device is in, as it sees it: its members, its properties and what happens there. What only the
// host may say is taken from the host alone; what a property or event holds is checked here, so that those who listen
// can trust it.
class Session : private engine::net::RoomReports {
public:
    enum class DestroyCause : std::int32_t { LeftSelf, LeftHost, Disconnected };
    enum class ErrorCause : std::int32_t { QuestLocked };
    struct ErrorMessageInfo {
        SessionMemberPtr Member;
        ErrorCause Cause;
    };
    using Event = engine::net::EventRaised;
    using Receivers = engine::net::Receivers;

    static constexpr int Max_Member_Count = 4;
    static constexpr const char* Session_Property_IsTeamSession = "IsTeamSession";
    static constexpr const char* Session_Property_QuestID = "QUEST_ID";
    static constexpr const char* Session_Property_IsForceCancel = "IS_FORCE_CANCEL";
    static constexpr const char* Session_Property_IsQuestStart = "IsQuestStart";
    static constexpr const auto& Session_Property_Team_Members = LobbyTeamMember::Keys;
    static constexpr const char* Session_Property_Create_Blocks = "CreateBlocks";

    explicit Session(std::shared_ptr<engine::net::RoomClient> client);  // in a room
    ~Session() override;
    void Dispose();

    // ---- The room
    const engine::net::Room& NetplayRoom() const { return *_room; }
    const std::string& Name() const { return _room->Name; }
    bool IsVisible() const { return _room->IsVisible; }
    bool IsOpen() const { return _room->IsOpen; }
    void SetIsVisible(bool isVisible) { _client->ShowRoom(isVisible); }
    void SetIsOpen(bool isOpen) { _client->OpenRoom(isOpen); }

    engine::net::RoomClient& Client() const { return *_client; }

    const PropertyTable& AllProperty() const { return _room->Properties; }
    const engine::Property<PropertyTable>& Property() const { return _property; }  // all at first, then what changed
    bool IsTeamSession() const { return _room->Properties.contains(Session_Property_IsTeamSession); }
    const ReadOnlyProperty<std::string>& SelectedQuestID() const { return _selectedQuestID; }
    const ReadOnlyProperty<bool>& IsForceReadyCancel() const { return _isForceReadyCancel; }
    const ReadOnlyProperty<bool>& IsQuestStart() const { return _isQuestStart; }

    // ---- Its members, by their numbers
    const ReactiveMap<int, SessionMemberPtr>& Members() const { return _members; }
    const ReadOnlyProperty<SessionMemberPtr>& LocalMember() const { return _localMember; }
    const ReadOnlyProperty<bool>& IsHost() const { return _isHost; }
    const ReadOnlyProperty<bool>& IsAllReadied() const { return _isAllReadied; }  // strangers always are
    const ReadOnlyProperty<MatchmakeLimitType>& LimitType() const { return _limitType; }
    int IndexOf(int number) const;  // how many members have a lower number
    bool Has(const std::string& userID) const;
    SessionMemberPtr FindHost() const;

    // What `pick` yields of every member, told whenever one of them changes or the members do.
    template<class T>
    Stream<std::vector<T>> OfAllMembers(const ReadOnlyProperty<T>& (SessionMember::*pick)() const) const
    {
        return _members.Count().SwitchMap([this, pick](int) {
            std::vector<Stream<T>> all;
            for (const auto& [number, member] : _members.Items()) all.push_back((member.get()->*pick)());
            return CombineLatest(std::move(all));
        });
    }

    // ---- What only the host writes; from others nothing is sent
    bool SetSessionProperty(const PropertyTable& table);
    void SetQuestID(const std::string& questID) { SetSessionProperty({{Session_Property_QuestID, questID}}); }
    void StartQuest() { SetSessionProperty({{Session_Property_IsQuestStart, true}}); }
    void CancelQuest() { SetSessionProperty({{Session_Property_IsQuestStart, false}}); }
    void SetIsForceCancel(bool isCancel) { SetSessionProperty({{Session_Property_IsForceCancel, isCancel}}); }
    void CancelMatchmake() { SetIsForceCancel(true); }
    void SetTeamMember(const PropertyTable& teamMemberSet, int playerNo);
    void ResetTeamMemberAll();
    void SetCreateBlock(const PropertyTable& sections)
    {
        SetSessionProperty({{Session_Property_Create_Blocks, sections}});
    }
    void ClearCreateBlock() { SetCreateBlock({}); }
    void ContinueTeamSession();
    bool NotifyMatchingTime(int seconds);

    // ---- What happens
    bool NotifyError(ErrorCause cause, Receivers target);
    const Stream<Event>& OnReceiveEvent() const { return _onReceiveEvent; }
    Stream<std::string> OnReceiveChangeSceneRequest() const;
    Stream<int> OnNotifyMatchingTime() const;
    const Stream<ErrorMessageInfo>& OnError() const { return _onError; }

    // For this device. Incoming messages wait until the scene is there.
    Stream<Unit> LoadSceneAsync(const std::string& sceneKey);

    const Stream<DestroyCause>& OnDestroySession() const { return _onDestroySession; }  // once, then it completes
    void SetDestroyCause(DestroyCause cause) { _destroyCause = cause; }
    void ReportDestroy();  // called when the room has been left

    Life life;

private:
    SessionMemberPtr FindLocalMember() const;
    void AddMember(const std::shared_ptr<engine::net::Player>& player);
    void ResetForcedCancel();
    void KeepTeamSlots();
    bool IsSound(const Event& event);

    void OnPlayerEntered(const std::shared_ptr<engine::net::Player>& player) override { AddMember(player); }
    void OnPlayerLeft(const std::shared_ptr<engine::net::Player>& player) override;
    void OnHostChanged(const std::shared_ptr<engine::net::Player>& host) override;
    void OnRoomChanged(const PropertyTable& changes) override { _property.SetAndNotify(changes); }
    void OnPlayerChanged(const std::shared_ptr<engine::net::Player>& player, const PropertyTable& changes) override;
    void OnEvent(const Event& event) override;

    std::shared_ptr<engine::net::RoomClient> _client;
    std::shared_ptr<engine::net::Room> _room;
    engine::Property<PropertyTable> _property;
    ReactiveMap<int, SessionMemberPtr> _members;

    // In this order they follow a change of the members.
    ReadOnlyProperty<SessionMemberPtr> _localMember;
    ReadOnlyProperty<bool> _isHost;
    ReadOnlyProperty<bool> _isAllReadied;
    ReadOnlyProperty<MatchmakeLimitType> _limitType;

    ReadOnlyProperty<std::string> _selectedQuestID;
    ReadOnlyProperty<bool> _isForceReadyCancel;
    ReadOnlyProperty<bool> _isQuestStart;
    bool _awaitsQuestStart = false;  // the quest has started, and nobody was told so far

    std::set<std::pair<std::string, std::string>> _complaints;  // whose, and of which quest
    Life _teamSlots;
    Subject<Event> _onReceiveEvent;
    Subject<ErrorMessageInfo> _onError;
    Subject<DestroyCause> _onDestroySession;
    DestroyCause _destroyCause = DestroyCause::Disconnected;
};

using SessionPtr = std::shared_ptr<Session>;

}
