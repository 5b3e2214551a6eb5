#pragma once

#include <memory>
#include <string>

#include "engine/net/room_client.h"
#include "engine/rx/subject.h"
#include "game/session/matchmake_settings.h"
#include "game/session/team_member.h"

namespace Orvane {

class Session;

// One player of the room as this device sees it. What a member is and wants lies in its properties at the room service;
// a write shows here once it has come back. Only the own device's member writes anything.
class SessionMember {
public:
    enum class ReadyState : std::int32_t {
        NotReady,
        MaybeReady,  // the player has pressed ready
        Ready        // the whole room agrees
    };

    static constexpr const char* Member_Property_Current_Scene = "1";
    static constexpr const char* Member_Property_Current_Character1 = "charac1";
    static constexpr const char* Member_Property_Current_Character2 = "charac2";
    static constexpr const char* Member_Property_Current_Character3 = "charac3";
    static constexpr const char* Member_Property_Current_Name = PlayerDetail::Key;
    static constexpr const char* Member_Properties_Party[] = {
        Member_Property_Current_Character1, Member_Property_Current_Character2, Member_Property_Current_Character3,
        Member_Property_Current_Name};
    static constexpr const char* Member_Property_Is_Ready = "IsReady";
    static constexpr const char* Member_Property_Hoped_Limit_Type = "LimitType";
    static constexpr const char* Member_Property_Is_Matching = "IsMatching";
    static constexpr const char* Member_Property_Is_Team_Member = "IsTeamMember";

    SessionMember(std::shared_ptr<engine::net::Player> player, Session& session);

    const engine::net::Player& NetplayPlayer() const { return *_player; }
    const std::string& UserID() const { return _player->UserID; }
    bool IsLocal() const { return _player->IsLocal; }
    bool IsHost() const { return _player->IsHost; }
    bool IsTeamMember() const { return _property.Value().contains(Member_Property_Is_Team_Member); }

    const engine::Property<PropertyTable>& Property() const { return _property; }  // all of them, anew at each change
    const ReadOnlyProperty<std::string>& CurrentScene() const { return _currentScene; }
    const ReadOnlyProperty<Orvane::PlayerDetail>& PlayerDetail() const { return _playerDetail; }  // none at first
    const ReadOnlyProperty<ReadyState>& CurrentReadyState() const { return _currentReadyState; }
    const ReadOnlyProperty<bool>& IsReady() const { return _isReady; }
    const ReadOnlyProperty<bool>& IsMatching() const { return _isMatching; }
    const ReadOnlyProperty<MatchmakeLimitType>& HopedLimitType() const { return _hopedLimitType; }

    void Ready();
    void ReadyCancel();
    void UpdateReadyState(ReadyState readyState, bool isForce);
    void SetHopeLimitType(const MatchmakeSettings& settings);
    void AddPartyDataToCustomPropertires();
    void SetMemberProperty(const PropertyTable& table);
    void UpdateProperty(const PropertyTable&) { _property.SetAndNotify(_player->Properties); }

    void Dispose();  // what it watched and did by itself ends

    Life life;

private:
    void AgreeOnReady();
    void ObeyForcedCancel();

    std::shared_ptr<engine::net::Player> _player;
    Session* _session;  // none once disposed
    engine::Property<PropertyTable> _property;
    ReadOnlyProperty<ReadyState> _currentReadyState;
    ReadOnlyProperty<Orvane::PlayerDetail> _playerDetail;
    ReadOnlyProperty<bool> _isReady;
    ReadOnlyProperty<bool> _isMatching;
    ReadOnlyProperty<MatchmakeLimitType> _hopedLimitType;
    ReadOnlyProperty<std::string> _currentScene;
};

using SessionMemberPtr = std::shared_ptr<SessionMember>;

}
