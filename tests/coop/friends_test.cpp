#include "tests/coop/friends.h"

#include "game/quest/result/quest_result_params.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "game/server/server_api.h"

using namespace Orvane;
using tools::Hand;

namespace {

class ATeam : public Friends {
protected:
    void Gather(int count)
    {
        const char* names[] = {"ももた", "そらまめ", "はるおさん", "みそしる"};
        for (int i = 0; i < count; ++i) Join(names[i]);
    }
    // The first makes it, and lets the others in.
    void Make()
    {
        As(0, [&](Hand& hand) {
            hand.Tap("InviteButton");
            hand.Tap("IssueTeamCodeOpenButton");
            hand.WaitFor("Menu_TeamDetailInformation");
            hand.WaitUntilGone("InvitationDialogLobby");
            teamCode = gv::Instance().TeamCode();
        });
    }
    void EnterByCode(std::size_t who)
    {
        As(who, [&](Hand& hand) {
            hand.Tap("InviteButton");
            hand.Tap("JoinByCodeOpenButton");
            hand.Type(teamCode, "InputCodeField");
            hand.Tap("JoinByCodeButton");
            hand.Expect("参加許可待ち", "MessageBox/Message");
        });
        As(0, [](Hand& hand) { hand.Tap("AcceptParty", 12); });
        As(who, [](Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 12); });
    }
    void MakeWithAll()
    {
        Make();
        for (std::size_t who = 1; who < players.size(); ++who) EnterByCode(who);
    }
    void Choose()
    {
        As(0, [&](Hand& hand) {
            hand.Tap("OpenToQuestChoice");
            hand.WaitFor("Menu_TeamQuest");
            hand.Tap("TeamQuestCell");
            hand.WaitFor("Menu_TeamDetailInformation");
        });
    }
    void GetReady()
    {
        AsAll([](Hand& hand) { hand.Tap("Menu_TeamDetailInformation/MatchmakingStart"); });
    }
    void Run()
    {
        AsAll([](Hand& hand) { hand.WaitFor("Display/Clock", 60); });
        Pass(1);
        AsAll([](Hand&) { RunCoordinator::Instance().StageTimer().SetupTimer(0.5f, true); });
        AsAll([](Hand& hand) { hand.WaitFor("ResultMenu", 60); });
    }
    void ComeBack()
    {
        AsAll([this](Hand& hand) {
            for (int page = 0; page < 8 && Shows("ResultMenu"); ++page) {
                Pass(2);
                if (Shows("Tips")) hand.Tap("Tips/CloseButton");
                Pass(0.5);
                if (Shows("ResultMenu")) hand.Tap("ResultMenu/NextButton");
                Pass(2);
            }
        });
        AsAll([](Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 20); });
    }
    static bool Shows(const char* name) { return bool(World::Current().FindByName(name)); }
    int MembersSeenBy(std::size_t who)
    {
        int count = 0;
        As(who, [&](Hand&) {
            const auto& session = SessionManager::Instance().CurrentSession().Value();
            count = session ? static_cast<int>(session->Members().Items().size()) : 0;
        });
        return count;
    }

    std::string teamCode;
};

}

TEST_F(ATeam, FindsItselfByCodeRunsAndStaysTogether)
{
    Gather(2);
    MakeWithAll();
    Choose();
    for (int run = 0; run < 2; ++run) {
        GetReady();
        Run();
        ComeBack();
        EXPECT_EQ(MembersSeenBy(0), 2);
        AsAll([](Hand& hand) { hand.Expect("そらまめ", "PlayerInformations/Second/Name"); });
    }
}

TEST_F(ATeam, FindsItselfByInvitation)
{
    Gather(2);
    std::string own;
    As(0, [&](Hand&) { own = gv::Instance().CurrentUser.UserID(); });
    As(1, [&](Hand&) {
        ServerAPI::FollowAsObservable({.Follow = own}).Subscribe().Detach();
        Pass(0.5);
    });
    Make();
    As(0, [](Hand& hand) {
        hand.Tap("Second/InviteFriendButton");
        hand.WaitFor("InvitationNode");
        hand.Expect("そらまめ", "InvitationNode/Name");
        hand.Tap("InvitationNode/InviteButton");
        hand.Tap("MessageBox/OK");
    });
    As(1, [](Hand& hand) {
        hand.Expect("ももた", "FriendName", 10);
        hand.Tap("AcceptFriend");
        hand.WaitFor("Menu_TeamDetailInformation");
    });
    EXPECT_EQ(MembersSeenBy(0), 2);
}

TEST_F(ATeam, FindsItselfInTheLobby)
{
    Gather(3);
    Make();
    Choose();
    for (std::size_t who = 1; who < 3; ++who) {
        As(who, [this](Hand& hand) {
            hand.Tap("InviteButton");
            hand.WaitFor("RoomCell");
            Pass(0.5);
            hand.Tap("RoomCell/JoinButton");
            hand.WaitFor("Menu_TeamDetailInformation");
        });
    }
    EXPECT_EQ(MembersSeenBy(0), 3);
}
