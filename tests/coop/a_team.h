/*
 * Leads a group of games through the life of one team, from making it to a run and back to its
 * screen, by tapping and waiting for named things in each player's turn. Players must have been
 * gathered first. The team code is the state the steps share: Make stores it and Ask types it, so
 * making comes before asking. Choose, GetReady, Run and ComeBack then follow in that order.
 */
#pragma once

#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "game/server/server_api.h"
#include "tests/coop/friends.h"

// Friends who gather, run and come back together.
class ATeam : public Friends {
protected:
    // One makes it, and lets the others in.
    void Make(std::size_t host = 0)
    {
        As(host, [&](tools::Hand& hand) {
            hand.Tap("InviteButton");
            hand.Tap("IssueTeamCodeOpenButton");
            hand.WaitFor("Menu_TeamDetailInformation");
            hand.WaitUntilGone("InvitationDialogLobby");
            // A later Make replaces the code, so Ask leads to the team made last.
            teamCode = Orvane::gv::Instance().TeamCode();
        });
    }
    void Ask(std::size_t who)
    {
        As(who, [&](tools::Hand& hand) {
            hand.Tap("InviteButton");
            hand.Tap("JoinByCodeOpenButton");
            hand.Type(teamCode, "InputCodeField");
            hand.Tap("JoinByCodeButton");
            // Asking ends here, still outside: the guest is in once the host has tapped
            // AcceptParty.
            hand.Expect("参加許可待ち", "MessageBox/Message");
        });
    }
    void EnterByCode(std::size_t who)
    {
        Ask(who);
        // Player 0 does the accepting, so this fits a team made by player 0.
        As(0, [](tools::Hand& hand) { hand.Tap("AcceptParty", 12); });
        As(who, [](tools::Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 12); });
    }
    void Befriend(std::size_t who, std::size_t host)  // only friends are invited
    {
        std::string id;
        // Instance() belongs to whoever has the turn, so the id is fetched in the host's game
        // before the other one follows it.
        As(host, [&](tools::Hand&) { id = Orvane::gv::Instance().CurrentUser.UserID(); });
        As(who, [&](tools::Hand&) {
            Orvane::ServerAPI::FollowAsObservable({.Follow = id}).Subscribe().Detach();
            Pass(0.5);
        });
    }
    void Call(std::size_t host)
    {
        As(host, [](tools::Hand& hand) {
            hand.Tap("Second/InviteFriendButton");
            // The dialog stays open after the call; a host who goes on tapping elsewhere closes it
            // first.
            hand.Tap("InvitationNode/InviteButton");
            hand.Tap("MessageBox/OK");
        });
    }
    void Invite(std::size_t who, std::size_t host = 0)
    {
        Befriend(who, host);
        Make(host);
        Call(host);
    }
    void MakeWithAll()
    {
        Make();
        for (std::size_t who = 1; who < players.size(); ++who) EnterByCode(who);
    }
    void Choose()
    {
        As(0, [&](tools::Hand& hand) {
            hand.Tap("OpenToQuestChoice");
            hand.WaitFor("Menu_TeamQuest");
            hand.Tap("TeamQuestCell");
            hand.WaitFor("Menu_TeamDetailInformation");
        });
    }
    void GetReady()
    {
        AsAll([](tools::Hand& hand) { hand.Tap("Menu_TeamDetailInformation/MatchmakingStart"); });
    }
    void Run()
    {
        AsAll([](tools::Hand& hand) { hand.WaitFor("Display/Clock", 60); });
        Pass(1);
        // Each game has a timer of its own, so it is cut to half a second in each of them.
        AsAll([](tools::Hand&) { Orvane::RunCoordinator::Instance().StageTimer().SetupTimer(0.5f, true); });
        AsAll([](tools::Hand& hand) { hand.WaitFor("ResultMenu", 60); });
    }
    void ComeBack()
    {
        AsAll(&TurnPages);
        AsAll([](tools::Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 20); });
    }
    int MembersSeenBy(std::size_t who)
    {
        int count = 0;
        As(who, [&](tools::Hand&) {
            const auto& session = Orvane::SessionManager::Instance().CurrentSession().Value();
            // Without a session the answer is 0.
            count = session ? static_cast<int>(session->Members().Items().size()) : 0;
        });
        return count;
    }

    std::string teamCode;
};
