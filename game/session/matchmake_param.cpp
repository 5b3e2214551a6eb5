/*
 * Builds the tables that a room and its local member begin with, for three ways in: any room of a
 * quest, a new team, or a team that exists. The lobby keys name the room properties that
 * RoomInformation later reads from a listed room.
 */
#include "game/session/matchmake_param.h"

#include "game/session/session.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

constexpr auto Version = SessionManager::Matchmaking_Key_Version;
constexpr auto Quest = SessionManager::Matchmaking_Key_QuestID;
constexpr auto RoomName = SessionManager::Matchmaking_Key_RoomName;

}

PropertyTable MatchmakeParam::CreateCustomProperty() const
{
    return {{Version, SessionManager::Instance().MatchingVersion()}, {Quest, QuestID}};
}

std::vector<std::string> MatchmakeParam::CreateLobbyPropertyKey() const { return {Version, Quest}; }

PropertyTable MatchmakeParam::CreateMemberProperty() const
{
    return {{SessionMember::Member_Property_Hoped_Limit_Type, HopedLimitType},
            {SessionMember::Member_Property_Is_Ready, SessionMember::ReadyState::Ready}};
}

PropertyTable CreateSessionParam::CreateCustomProperty() const
{
    // Session::IsTeamSession() asks only whether the key is there, so 0 marks a team too.
    return {{Version, SessionManager::Instance().MatchingVersion()},
            {Quest, ""},
            {RoomName, TeamCode},
            {Session::Session_Property_IsTeamSession, 0}};
}

std::vector<std::string> CreateSessionParam::CreateLobbyPropertyKey() const
{
    std::vector<std::string> keys{Version, Quest, RoomName};
    // RoomInformation reads the team's slots from the lobby's list, so their keys go in besides
    // the three above.
    keys.insert(keys.end(), std::begin(Session::Session_Property_Team_Members),
                std::end(Session::Session_Property_Team_Members));
    return keys;
}

PropertyTable CreateSessionParam::CreateMemberProperty() const
{
    // The hope comes from the player's settings, as this struct carries no limit of its own.
    return {{SessionMember::Member_Property_Hoped_Limit_Type, gv::Instance().MatchmakeSettings.Value().LimitType},
            {SessionMember::Member_Property_Is_Team_Member, 0}};
}

PropertyTable JoinSessionParam::CreateMemberProperty() const
{
    return {{SessionMember::Member_Property_Is_Team_Member, ""}};
}

}
