#include "tests/coop/a_team.h"

// Friends who do things at the same moment: what one of them is asked may be over before he has answered.

using namespace Orvane;
using tools::Hand;

namespace {

bool Shows(const char* name) { return bool(World::Current().FindByName(name)); }

class Crossed : public ATeam {
protected:
    void Dissolve(std::size_t host)
    {
        As(host, [](Hand& hand) {
            hand.Tap("LeaveSessionButton");
            hand.Tap("MessageBox/Yes");
            hand.WaitFor("Menu_Home");
        });
    }
};

}

// ---- Somebody is called away

class CalledFrom : public Crossed, public testing::WithParamInterface<const char*> {
protected:
    void Go(Hand& hand)
    {
        const std::string where = GetParam();
        if (where == "InvitationDialogLobby" || where == "EnterTeamCodeDialog") {
            hand.Tap("InviteButton");
            if (where == "EnterTeamCodeDialog") hand.Tap("JoinByCodeOpenButton");
        } else {
            hand.Tap("OpenToQuestChoice");
            hand.Tap("OpenToDeckSelect");
            hand.WaitFor("Menu_DeckSelect");
            Pass(0.6);
            hand.Tap("Menu_DeckSelect/OKButton");
            Pass(0.6);
            gv::Instance().MatchmakeSettings.Set(MatchmakeSettings::CreateRandomMatchmake());
            if (where == "MatchingWindow") hand.Tap("MatchmakingStart");
        }
        hand.WaitFor(where);
    }
};

TEST_P(CalledFrom, AnywhereHeStandsInTheTeamAndNothingElseIsAsked)
{
    Gather(2);
    As(1, [this](Hand& hand) { Go(hand); });
    Invite(1);
    As(1, [](Hand& hand) {
        hand.Tap("AcceptFriend", 12);
        hand.WaitFor("Menu_TeamDetailInformation");
        hand.WaitUntilGone(GetParam());
        EXPECT_FALSE(Shows("MessageBox"));
    });
    EXPECT_EQ(MembersSeenBy(0), 2);
}
INSTANTIATE_TEST_SUITE_P(Home, CalledFrom,
                         testing::Values("QuestConfirmDialog", "MatchingWindow", "InvitationDialogLobby",
                                         "EnterTeamCodeDialog"));

// ---- What he was told or asked about is gone

TEST_F(Crossed, WhoIsAskedAboutTokensIsFreeWhenHisTeamIsGone)
{
    Gather(2);
    As(1, [](Hand&) {
        auto& status = gv::Instance().CurrentUser.Status;
        status.Token = 3;
        status.TokenRecoverTime = testTime;
    });
    MakeWithAll();
    Choose();
    As(1, [](Hand& hand) {
        hand.Tap("Menu_TeamDetailInformation/MatchmakingStart");
        hand.WaitFor("RecoverTokenConfirmDialog");
    });
    Dissolve(0);
    As(1, [](Hand& hand) {
        hand.Tap("MessageBox/OK");
        hand.WaitUntilGone("RecoverTokenConfirmDialog");
        hand.Tap("OpenToQuestChoice");
    });
}

TEST_F(Crossed, TheListOfTeamsLivesOnAfterALossOfTheLine)
{
    Gather(2);
    As(1, [](Hand& hand) {
        hand.Tap("InviteButton");
        hand.WaitFor("InvitationDialogLobby");
    });
    Freeze(1);
    Pass(15);
    players[1]->isFrozen = false;
    Make();
    Choose();
    As(1, [](Hand& hand) { hand.WaitFor("RoomCell", 30); });
}
