/*
 * Keeps teams and invitations on the board in call.Teams, along two paths. Create gives the host a
 * key, Request puts the caller on the asking list, and Accept or Reject move him on through
 * Decide; Get shows the outcome. On the other path RequestInviteTeam leaves an invitation,
 * GetInviteTeam lists it and RejectInviteTeam takes the answer. Teams are worked on as copies, so
 * a change counts only after Teams.Change.
 */
#include <algorithm>

#include "game/data/server/invite.h"
#include "service/game/game_function.h"
#include "service/game/team_board.h"

// How players find each other's teams: a stranger asks with the team's code, or a member invites a friend. Both sides
// learn of it by looking again.
namespace service {

namespace {

constexpr std::size_t longestCode = 16;
// Bounds two lists: those asking to join one team, and the invitations waiting for one player.
constexpr std::size_t mostAsking = 50;
constexpr int mostRejected = 5;  // lately, of somebody whom the player doesn't follow: a run takes two minutes

// Requests name a user themselves. This holds them to the caller, so nobody asks or looks in
// another's name.
void BeCaller(const Call& call, const std::string& id)
{
    if (id != call.Caller.ID) throw Refusal::NotUnderstood;
}

TeamBoard::Team TeamOf(Call& call, const std::string& code)
{
    auto team = call.Teams.Find(code, call.Now);
    if (!team) throw Refusal::UnknownTeam;
    return std::move(*team);
}

Server::CreateResponse Create(Call& call, const Server::CreateRequest& asked)
{
    BeCaller(call, asked.UserID);
    if (asked.TeamCode.empty() || asked.TeamCode.size() > longestCode) throw Refusal::NotUnderstood;
    const auto team = call.Teams.Find(asked.TeamCode, call.Now);
    // The host may open his own code again; a code held by somebody else is refused.
    if (team && team->Host != call.Caller.ID) throw Refusal::TeamNotMade;
    Server::CreateResponse reply;
    reply.Key = call.Teams.Open(asked.TeamCode, call.Caller.ID, call.Now).Key;
    return reply;
}

Server::RequestResponse Request(Call& call, const Server::RequestRequest& asked)
{
    BeCaller(call, asked.UserID);
    auto team = TeamOf(call, asked.TeamCode);
    // What counts is whether the host follows the caller, not the other way round. Whom he follows
    // needn't wait after a refusal.
    const bool isStranger = !call.Players.IsFollowing(team.Host, call.Caller.ID);
    if (isStranger && TeamBoard::MustWait(team, call.Caller.ID, call.Now)) throw Refusal::AskLater;
    // Holds for friends too: with 49 asking one more gets in, with 50 nobody does.
    if (team.Asking.size() >= mostAsking) throw Refusal::AskLater;
    // An earlier acceptance must go, or Get would show him as accepted before the host has decided
    // on the new request.
    std::erase(team.Accepted, asked.UserID);
    TeamBoard::Ask(team, asked.UserID, call.Now);
    call.Teams.Change(asked.TeamCode, team);
    return {};
}

void Decide(Call& call, const Server::AcceptRequest& asked, bool isAccepted)
{
    auto team = TeamOf(call, asked.TeamCode);
    // Being the host isn't enough: the key that Create handed out must come along as well.
    if (team.Host != call.Caller.ID || team.Key != asked.Key) throw Refusal::NotPossible;
    // Whoever isn't on the asking list can't be decided on, so a second answer to the same request
    // ends here and the board stays as it was.
    if (!TeamBoard::StopAsking(team, asked.UserID)) throw Refusal::NobodyAsks;
    if (isAccepted) {
        team.Accepted.push_back(asked.UserID);
    } else {
        // The time is stored with the refusal, as it holds back new requests only for a while.
        team.Refused.push_back({asked.UserID, call.Now.Ticks()});
    }
    call.Teams.Change(asked.TeamCode, team);
}

Server::AcceptResponse Accept(Call& call, const Server::AcceptRequest& asked)
{
    Decide(call, asked, true);
    return {};
}

Server::RejectResponse Reject(Call& call, const Server::RejectRequest& asked)
{
    Decide(call, asked, false);
    return {};
}

Server::GetResponse Get(Call& call, const Server::GetRequest& asked)
{
    Server::GetResponse reply;
    if (const auto team = call.Teams.Find(asked.TeamCode, call.Now)) {  // who waits for one that is gone has his answer
        reply.Request = team->Asking;
        reply.Accept = team->Accepted;
    }
    return reply;
}

Server::RequestInviteTeamResponse RequestInviteTeam(Call& call, const Server::RequestInviteTeamRequest& asked)
{
    BeCaller(call, asked.RequestUserID);
    // Called only for its refusal of an unknown code; the team itself isn't needed.
    TeamOf(call, asked.TeamCode);
    if (!call.Players.Show(asked.UserID)) throw Refusal::UnknownPlayer;
    // Each puts a panel before him. Whoever is sent away can't come again without end.
    if (!call.Players.IsFollowing(asked.UserID, call.Caller.ID) &&
        call.Teams.CountRejected(asked.UserID, call.Caller.ID, call.Now) >= mostRejected) {
        // Four rejections still let an invitation through, the fifth stops it. If the invited
        // player follows the caller, they aren't counted at all.
        throw Refusal::AskLater;
    }
    call.Teams.Invite(asked.UserID, {asked.TeamCode, call.Caller.ID}, call.Now);
    if (call.Teams.InvitationsOf(asked.UserID, call.Now).size() > mostAsking) throw Refusal::AskLater;
    return {};
}

Server::GetInviteTeamResponse GetInviteTeam(Call& call, const Server::GetInviteTeamRequest& asked)
{
    BeCaller(call, asked.UserID);
    Server::GetInviteTeamResponse reply;
    for (const auto& one : call.Teams.InvitationsOf(asked.UserID, call.Now))
        reply.TeamCodes.emplace_back(one.TeamCode, one.From);
    return reply;
}

Server::RejectInviteTeamResponse RejectInviteTeam(Call& call, const Server::RejectInviteTeamRequest& asked)
{
    // Takes both answers, in spite of its name. The caller's own ID is used, so he can answer only
    // for himself.
    if (asked.IsAccepted) {
        call.Teams.Accept(call.Caller.ID, asked.TeamCode);
    } else {
        call.Teams.Reject(call.Caller.ID, asked.TeamCode, call.Now);
    }
    return {};
}

const GameFunction create("/Invite/api/Create", Create);
const GameFunction request("/Invite/api/Request", Request);
const GameFunction accept("/Invite/api/Accept", Accept);
const GameFunction reject("/Invite/api/Reject", Reject);
const GameFunction get("/Invite/api/Get", Get, GameFunction::Kind::Question);
const GameFunction requestInviteTeam("/Invite/api/RequestInviteTeam", RequestInviteTeam);
const GameFunction getInviteTeam("/Invite/api/GetInviteTeam", GetInviteTeam, GameFunction::Kind::Question);
const GameFunction rejectInviteTeam("/Invite/api/RejectInviteTeam", RejectInviteTeam);

}

}
