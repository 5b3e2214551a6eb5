/*
 * Lets two or three games answer, leave, invite and wait at awkward moments, and checks the
 * dialogs, hints and member counts that follow. Most steps come from ATeam; Crossed adds the
 * breaking up of a team, and its parameterised children vary the place, the delay or the reason.
 * Since the games share one clock, a wait in one player's turn also moves the others, which is how
 * an answer can be overtaken.
 */
#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/quest.h"
#include "game/ui/full_screen_tap_window.h"
#include "game/ui/tips_ui.h"
#include "tests/coop/a_team.h"

// Friends who do things at the same moment: what one of them is asked may be over before he has answered.

using namespace Orvane;
using tools::Hand;

namespace {

// Looks once, without waiting, in the world of whoever has the turn, so it belongs inside As or
// AsAll.
bool Shows(const char* name) { return bool(World::Current().FindByName(name)); }

class Crossed : public ATeam {
protected:
    void Dissolve(std::size_t host)
    {
        As(host, [](Hand& hand) {
            hand.Tap("LeaveSessionButton");
            hand.Tap("MessageBox/Yes");
            // This waits for the host's own way home; the guests may hear of it later.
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
        // As a std::string it is compared by its text; two const char* would be compared by
        // address.
        const std::string where = GetParam();
        if (where == "Tips") {
            // Detached, for nobody waits here for the window to be closed: it has to be still open
            // when the invitation comes.
            TipsUI::ShowTips(Models::TipsSceneID::QuestSelect).Subscribe().Detach();
        } else if (where == "FullScreenTapWindow") {
            FullScreenTapWindow::Open(Sprite{"tips_run.png"}).Subscribe().Detach();
        } else if (where == "InvitationDialogLobby" || where == "EnterTeamCodeDialog") {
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
            // Both remaining places share this path: QuestConfirmDialog stops before this tap,
            // MatchingWindow is one tap further.
            if (where == "MatchingWindow") hand.Tap("MatchmakingStart");
        }
        // The parameter is also the name of what must be on the screen, so a wrong path ends here
        // and not later.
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
        // Saying yes must also clear away the place he was called from, without a question of its
        // own.
        hand.WaitUntilGone(GetParam());
        EXPECT_FALSE(Shows("MessageBox"));
    });
    EXPECT_EQ(MembersSeenBy(0), 2);
}
INSTANTIATE_TEST_SUITE_P(Home, CalledFrom,
                         testing::Values("QuestConfirmDialog", "MatchingWindow", "InvitationDialogLobby",
                                         "EnterTeamCodeDialog", "Tips", "FullScreenTapWindow"));

class TwoWhoCallEachOther : public Crossed, public testing::WithParamInterface<double> {};
TEST_P(TwoWhoCallEachOther, StayTogether)
{
    const auto sayYes = [](Hand&) {
        // The first yes may already have taken the other's button away. It is therefore clicked if
        // it is there, where a Tap would insist on it.
        if (const auto yes = World::Current().FindByName("AcceptFriend")) yes->Get<engine::Button>()->Click();
    };
    Gather(2);
    // Each must follow the other before both can invite: player 0 follows 1 here, and Invite lets
    // 1 follow 0.
    Befriend(0, 1);
    Invite(1, 0);
    Make(1);
    Call(1);
    AsAll([](Hand& hand) { hand.WaitFor("AcceptFriend", 15); });
    Pass(1);
    As(0, sayYes);
    // With 0 no frame passes between the two answers; with 0.2 it is 12 frames, with 5 it is 300.
    Pass(GetParam());
    As(1, sayYes);
    Pass(5);
    AsAll([](Hand&) { EXPECT_FALSE(Shows("AcceptFriend") || Shows("MessageBox")); });
    EXPECT_EQ(MembersSeenBy(0), 2);
}
INSTANTIATE_TEST_SUITE_P(SecondsApart, TwoWhoCallEachOther, testing::Values(0, 0.2, 5));

class TheOther : public Crossed, public testing::WithParamInterface<const char*> {};
TEST_P(TheOther, TeamIsThereOrNobodyGivesUpHisOwn)
{
    Gather(3);
    Make(1);
    Ask(2);
    // Done by hand, as EnterByCode would let player 0 accept, and the host here is player 1.
    As(1, [](Hand& hand) { hand.Tap("AcceptParty", 12); });
    As(2, [](Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 12); });
    Invite(1);
    As(1, [](Hand& hand) { hand.WaitFor("AcceptFriend", 15); });
    As(0, [](Hand& hand) { hand.Tap("InvitationDialog/CloseButton"); });
    const std::string why = GetParam();
    // The parameter is the message expected at the end, and it also picks what happens to the
    // inviting team: broken up, or closed to newcomers.
    if (why == "解散された可能性") {
        Dissolve(0);
    } else {
        As(0, [](Hand&) { SessionManager::Instance().CurrentSession().Value()->SetIsOpen(false); });
    }
    As(1, [&](Hand& hand) {
        hand.Tap("AcceptFriend");
        // He agrees to give up his own team before he learns that the other one can't be entered.
        hand.Expect("いまのチームは解散します", "MessageBox/Message");
        hand.Tap("MessageBox/Yes");
        hand.Expect(why, "MessageBox/Message", 5);
    });
    // Player 2 still sees both members, so the failed change has not cost player 1 his team.
    EXPECT_EQ(MembersSeenBy(2), 2);
}
INSTANTIATE_TEST_SUITE_P(Crossed, TheOther, testing::Values("解散された可能性", "もう出発しています"));

// ---- Somebody waits for an answer

TEST_F(Crossed, WhoAsksToJoinIsSeenBeforeAnInvitation)
{
    Gather(3);
    Invite(1);
    As(1, [](Hand& hand) { hand.WaitFor("AcceptFriend", 15); });
    Make(1);
    // Make(1) came last, so this code leads to player 1's team, though player 0 has one too.
    Ask(2);
    As(1, [](Hand& hand) {
        hand.Tap("AcceptParty", 12);
        // The invitation was put back, not lost: it shows again once the request is answered.
        hand.WaitFor("AcceptFriend", 15);
    });
}

TEST_F(Crossed, TheTeamDoesNotLeaveBeforeWhomItHasLetIn)
{
    Gather(3);
    Make();
    EnterByCode(1);
    Choose();
    Ask(2);
    As(0, [](Hand& hand) {
        hand.Tap("AcceptParty", 12);
        // The name itself ends in さん and the hint adds another, hence the double one.
        hand.Expect("はるおさんさんが、むかっています。", "HintWords");
    });
    // Both who are inside say they are ready, the host last. Still the team has to wait for the
    // third, whom the hint below names.
    for (std::size_t who : {1, 0}) {
        As(who, [](Hand& hand) { hand.Tap("Menu_TeamDetailInformation/MatchmakingStart"); });
    }
    As(0, [](Hand& hand) { hand.Expect("あとは、はるおさんさん。", "HintWords", 5); });
    EXPECT_EQ(MembersSeenBy(2), 3);
}

TEST_F(Crossed, TheHostReadsThatHeWhoHasGivenUpDoesNotCome)
{
    Gather(2);
    Make();
    Ask(1);
    // The request has to reach the host before it is withdrawn; otherwise there would be no button
    // to tap below.
    As(0, [](Hand& hand) { hand.WaitFor("AcceptParty", 12); });
    As(1, [](Hand& hand) { hand.Tap("MessageBox/Reject"); });
    As(0, [](Hand& hand) {
        hand.Tap("AcceptParty");
        hand.Expect("そらまめさんは、来ませんでした。", "HintWords", 10);
    });
}

// ---- What he was told or asked about is gone

TEST_F(Crossed, WhoIsAskedAboutTokensIsFreeWhenHisTeamIsGone)
{
    Gather(2);
    As(1, [](Hand&) {
        auto& status = gv::Instance().CurrentUser.Status;
        // Set before the team is made, so that getting ready brings up the question about tokens.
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
        // The first OK answers the message about the lost team; then the question beneath must go
        // by itself and leave the home screen usable.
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
    // A frozen game gets no frames while rooms and clock go on: 15 seconds are 900 frames it
    // misses.
    Freeze(1);
    Pass(15);
    players[1]->isFrozen = false;
    Make();
    Choose();
    // This team was made after the silence, so seeing it shows that the list is being renewed
    // again.
    As(1, [](Hand& hand) { hand.WaitFor("RoomCell", 30); });
}

TEST_F(Crossed, ABossWhoHasLeftIsPlayedNoMore)
{
    Gather(2);
    MakeWithAll();
    Choose();
    As(1, [](Hand& hand) { hand.Tap("Menu_TeamDetailInformation/MatchmakingStart"); });
    const auto leaveIn = [this](TimeSpan time) {
        AsAll([time](Hand&) {
            // The selected quest is shared and const, so a copy gets the new dates and takes its
            // place in each game.
            auto quest = *gv::Instance().SelectedTeamQuest;
            quest.GetStartDate = OrvaneDateTime::Now().AddDays(-1);
            quest.GetEndDate = OrvaneDateTime::Now() + time;
            gv::Instance().SelectedTeamQuest = std::make_shared<const Models::Quest>(quest);
        });
    };
    // One second above the hour: first it reads 1時間0分, and little more than a second later 59分.
    leaveIn({1, 0, 1});
    for (const char* left : {"1時間0分", "59分"}) {
        AsAll([&](Hand& hand) { hand.Expect(left, "QuestRemainingTime"); });
    }
    leaveIn({0, 0, 1});
    AsAll([](Hand& hand) {
        hand.Expect("えらんで", "HintWords");
        EXPECT_FALSE(hand.TryTap("Menu_TeamDetailInformation/MatchmakingStart"));
    });
    Choose();
    // Player 1 was ready before the boss left, but has to say so again for the new choice.
    GetReady();
    AsAll([](Hand& hand) { hand.WaitFor("MatchingWindow"); });
}

TEST_F(Crossed, WhoHasGivenUpReadsWhyHeWaitsAndReturnsWithTheOthers)
{
    Gather(2);
    MakeWithAll();
    Choose();
    GetReady();
    AsAll([](Hand& hand) { hand.WaitFor("Display/Clock", 60); });
    Pass(2);
    As(1, [](Hand& hand) {
        hand.Tap("Display/Clock");
        hand.Tap("GiveUpButton");
        hand.Tap("MessageBox/Yes");
        hand.WaitFor("ResultMenu", 20);
        hand.Wait(3);
        hand.Tap("ResultMenu/NextButton");
        hand.Expect("みんなは、まだ走っています。", "MessageBox/Message");
    });
    As(0, [](Hand& hand) {
        // Player 0 alone is still running, so ending this one timer ends the run.
        RunCoordinator::Instance().StageTimer().SetupTimer(0.5f, true);
        hand.WaitFor("ResultMenu", 60);
        TurnPages(hand);
    });
    // Player 1 taps nothing more: his message has to give way to the team's screen by itself.
    AsAll([](Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 20); });
}
