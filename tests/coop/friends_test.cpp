/*
 * Drives several copies of the game side by side, each reached by its index through As or all of
 * them through AsAll. Players are gathered, brought into a team by code, invitation, lobby or
 * link, and then sent through choice, readiness, run and return. What one of them does is mostly
 * checked on another one's screen or session. AnIdleHost adds a bare room client that opens a room
 * and does nothing more. SomebodyGoes walks the usual path and stops at the point its parameter
 * names, so that the tests can see how the others go on.
 */
#include "tests/coop/a_team.h"

#include "engine/app/links.h"
#include "engine/core/text.h"
#include "engine/ui/label.h"
#include "game/coop/invitation_dialog.h"
#include "game/data/due_news.h"
#include "game/data/server/account.h"
#include "game/server/error_handler.h"
#include "game/server/orvane_authenticator.h"
#include "tools/month/device.h"

using namespace Orvane;
using tools::Hand;

TEST_F(ATeam, FindsItselfByCodeRunsAndStaysTogether)
{
    Gather(2);
    MakeWithAll();
    Choose();
    // The second round starts without gathering or choosing again, so it passes only if the team
    // and its quest outlived the first run.
    for (int run = 0; run < 2; ++run) {
        // The guest gets ready first, so the host is the one still awaited and his tap below opens
        // the matching window.
        As(1, [](Hand& hand) {
            hand.Tap("Menu_TeamDetailInformation/MatchmakingStart");
            hand.Expect("あとは、ももたさん。", "HintWords");
            hand.Expect("離脱する", "LeaveSessionText");
        });
        AsAll([](Hand& hand) {
            hand.WaitFor("PlayerInformations/Second/ReadyRoot");
            // On every screen the guest stands in the second place and the host in the first, and
            // at this point only the guest is ready.
            EXPECT_FALSE(World::Current().FindByName("PlayerInformations/First/ReadyRoot"));
        });
        As(0, [](Hand& hand) {
            hand.Expect("解散する", "LeaveSessionText");
            hand.WaitFor("NotSetAssistTextObject");
            hand.Tap("Menu_TeamDetailInformation/MatchmakingStart");
            hand.WaitFor("MatchingWindow");
            EXPECT_FALSE(World::Current().FindByName("BonusTextParentObject")) << "both are as strong";
        });
        // This reads the session of whichever game is current at the call, so it belongs inside As
        // or AsAll. It also needs a session, because the value is used unchecked.
        const auto isOpen = [] { return SessionManager::Instance().CurrentSession().Value()->IsOpen(); };
        // The host's game has just moved on. The guest's view of the room is read next and needs
        // some frames to catch up.
        Pass(0.1);
        As(1, [&](Hand&) { EXPECT_FALSE(isOpen()) << "who came now would be taken along unasked"; });
        Run();
        AsAll([&](Hand&) {
            EXPECT_FALSE(isOpen()) << "nobody comes in the middle of a run";
            // Counts the others and not oneself: two players make one friend.
            EXPECT_EQ(gv::Instance().LastGameFriendCount, 1);
        });
        ComeBack();
        Pass(0.5);
        AsAll([&](Hand&) { EXPECT_TRUE(isOpen()); });
        EXPECT_EQ(MembersSeenBy(0), 2);
        // The second place is the guest's on both screens. The host reads the guest's name there,
        // while the guest reads "あなた" for himself.
        for (const auto& [who, name] : {std::pair(0, "そらまめ"), std::pair(1, "あなた")}) {
            As(who, [&](Hand& hand) { hand.Expect(name, "PlayerInformations/Second/Name"); });
        }
    }
}

TEST_F(ATeam, FindsItselfByInvitation)
{
    Gather(2);
    As(0, [](Hand&) {
        for (auto& owned : gv::Instance().CurrentUser.Characters) {
            // The characters are held as const, so each is copied, changed and put back as a new
            // object. The additional HP must be there before the strengths are compared, as it
            // makes the host the stronger of the two.
            auto stronger = *owned;
            stronger.BonusHP += 1000;
            owned = std::make_shared<const UserCharacter>(std::move(stronger));
        }
    });
    Invite(1);
    // The first invitation is turned down, so the second one also shows that a refusal doesn't
    // prevent another.
    As(1, [](Hand& hand) { hand.Tap("RejectFriend", 11); });
    Pass(1);
    As(0, [](Hand& hand) {
        hand.Tap("InvitationNode/InviteButton");
        hand.Tap("MessageBox/OK");
    });
    As(1, [](Hand& hand) {
        hand.Expect("ももた", "FriendName", 11);
        hand.Tap("AcceptFriend");
        hand.WaitFor("Menu_TeamDetailInformation");
    });
    EXPECT_EQ(MembersSeenBy(0), 2);
    // The guest is in the team by now, so inviting him again must end in an error message and not
    // in a second invitation.
    As(0, [](Hand& hand) {
        hand.Tap("InvitationNode/InviteButton");
        hand.Expect(ErrorMessages::Get(26006).Message, "MessageBox/Message");
        hand.Tap("MessageBox/OK");
        hand.Tap("InvitationDialog/CloseButton");
        hand.WaitUntilGone("InvitationDialog");
    });

    int strength = 0;
    // Two passes are needed: the sum is complete only when every game has added its own party, and
    // then each screen must show the same total.
    AsAll([&](Hand&) { strength += gv::Instance().CurrentParty().TotalCP(); });
    AsAll([&](Hand& hand) { hand.Expect(engine::FormatNumber(strength, "N0"), "TeamCPText"); });
    Choose();
    GetReady();
    // The bonus goes to the host, whose characters were strengthened above. The weaker guest gets
    // none, and in the first test neither did with equal parties.
    As(0, [](Hand& hand) { hand.Expect("獲得アイテムに補正", "MatchingWindow/BonusText"); });
    As(1, [](Hand& hand) {
        hand.WaitFor("MatchingWindow");
        EXPECT_FALSE(World::Current().FindByName("BonusTextParentObject")) << "only who helps a weaker one has more";
    });
}

TEST_F(ATeam, FindsItselfInTheLobby)
{
    Gather(3);
    Make();
    As(1, [this](Hand& hand) {
        hand.Tap("InviteButton");
        hand.WaitFor("InvitationDialogLobby");
        // Time must pass before the check, or a cell that merely comes late would be taken for one
        // that is missing.
        Pass(1);
        EXPECT_FALSE(World::Current().FindByName("RoomCell")) << "what it will play isn't known yet";
    });
    Choose();
    std::string strength, quest;
    // Strength and quest are noted in the host's game, because the guest's lobby must show exactly
    // these in the next step.
    As(0, [&](Hand& hand) {
        strength = engine::FormatNumber(gv::Instance().CurrentParty().TotalCP(), "N0");
        quest = gv::Instance().SelectedTeamQuest->Name;
        // The host is still alone, so the start is refused with a message and the team stays as it
        // is.
        hand.Tap("Menu_TeamDetailInformation/MatchmakingStart");
        hand.Expect("チームの２人以上が", "MessageBox/Message");
        hand.Tap("MessageBox/OK");
    });
    As(1, [&](Hand& hand) {
        hand.Expect(quest, "RoomCell/QuestName");
        hand.Expect(strength, "RoomCell/TeamCPText");
        hand.Expect("10", "RoomCell/NeedTokenText");
        hand.Expect("ももた", "RoomCell/First/Name");
    });
    // The first tap hides the room and the second shows it again. The guest keeps his lobby open
    // meanwhile and must see both changes.
    for (const bool isShown : {false, true}) {
        As(0, [](Hand& hand) { hand.Tap("VisibleToggle"); });
        // The cast gives both branches the type void, which the conditional operator needs here.
        As(1, [&](Hand& hand) { isShown ? void(hand.WaitFor("RoomCell")) : hand.WaitUntilGone("RoomCell"); });
    }
    for (std::size_t who = 1; who < 3; ++who) {
        As(who, [&](Hand& hand) {
            // The first guest still has the lobby open from above, so only the next one has to
            // open it.
            if (who > 1) hand.Tap("InviteButton");
            hand.WaitFor("RoomCell");
            Pass(0.5);
            hand.Tap("RoomCell/JoinButton");
            hand.WaitFor("Menu_TeamDetailInformation");
        });
    }
    EXPECT_EQ(MembersSeenBy(0), 3);
}

TEST_F(ATeam, FindsItselfByALink)
{
    Gather(2);
    Make();
    As(1, [&](Hand& hand) {
        // The announcement is queued before the link is opened, so it is already due while he is
        // on his way to the team.
        Server::LoginResponse firstOfTheDay;
        firstOfTheDay.IsReceivedLoginBonus = true;
        DueNews::Add(firstOfTheDay);
        // Feeds the link in as if it had been opened from outside. The code is a part of it, so
        // the team must have been made before.
        engine::Own<engine::Links>().opened.OnNext("skyvault://inviteteam?" + teamCode);
        hand.Tap("MessageBox/Yes");
        hand.Tap("TapToStart", 20);
        hand.WaitFor("Menu_TeamDetailInformation", 20);
        // An absence proves something only after a while, since the window might otherwise just
        // not have come up yet.
        Pass(5);
        EXPECT_FALSE(World::Current().FindByName("LoginAnnounceWindow"));  // it waits until he comes home
    });
    EXPECT_EQ(MembersSeenBy(0), 2);
}

TEST_F(ATeam, TellsWhoAsksHowItsHostHasAnswered)
{
    Gather(2);
    Make();
    Ask(1);
    As(0, [](Hand& hand) { hand.Tap("RejectParty", 12); });
    As(1, [](Hand& hand) {
        hand.Expect("参加申請がキャンセルされました", "MessageBox/Message", 12);
        hand.Tap("MessageBox/OK");
        // Asking again right after the refusal is put off with a request to wait. Only after the
        // 60 seconds below does the same button send a new request.
        hand.Tap("JoinByCodeButton");  // the code still stands there
        hand.Expect("少し待って", "MessageBox/Message");
        hand.Tap("MessageBox/OK");
        hand.Wait(60);
        hand.Tap("JoinByCodeButton");
        // Brackets the time limit of a request: after 28 seconds the waiting message must still
        // stand, and within 3 more it must give way to the one that nobody answers.
        hand.Wait(28);
        hand.Expect("参加許可待ち", "MessageBox/Message", 0);
        hand.Expect("いまは、返事がありません", "MessageBox/Message", 3);
        hand.Tap("MessageBox/OK");
    });
    // Neither the refused request nor the unanswered one may leave a member behind, so the host
    // counts only himself.
    EXPECT_EQ(MembersSeenBy(0), 1);
}

TEST_F(ATeam, InvitesAgainWhoHasMeanwhilePlayedElsewhere)
{
    Gather(2);
    As(1, [this](Hand& hand) {
        const auto& own = gv::Instance().Authenticator();
        // The same account starts on a second device. The first game then shows a message and has
        // to pass the title again before it reaches home.
        Device{*services}.Start(own.AccountID() + own.AccountPassword());
        hand.Tap("MessageBox/OK", 12);
        hand.Tap("TapToStart", 20);
        hand.WaitFor("Menu_Home", 20);
        hand.WaitUntilGone("RaycastBlock");
        Pass(3);
    });
    // The invitation must reach the game that has logged in anew, and not be lost to the login it
    // had before.
    Invite(1);
    As(1, [](Hand& hand) { hand.Tap("AcceptFriend", 12); });
    As(1, [](Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation"); });
}

TEST_F(ATeam, GoesOnWithoutWhoMayNotComeAlong)
{
    Gather(3);
    MakeWithAll();
    // Only these two have a clear of the first quest on record. The third lacks it, which is why
    // the second quest is closed to him alone.
    for (std::size_t who : {0, 1}) {  // have been there
        As(who, [](Hand&) { gv::Instance().CurrentUser.Quest.QuestRecords["QST1001001"].ClearCount = 1; });
    }
    As(0, [](Hand& hand) {
        hand.Tap("OpenToQuestChoice");
        hand.WaitFor("TeamQuestCell");
        // All cells bear the same name and Tap finds its target by name, so the second one is
        // renamed to be told apart. There must be at least two cells.
        World::Current().FindAllByName("TeamQuestCell")[1]->SetName("SecondQuest");
        hand.Tap("SecondQuest");
        hand.WaitFor("Menu_TeamDetailInformation");
    });
    As(2, [](Hand& hand) {
        // His own earlier choice is stored first, so that the last check can tell it from the
        // team's quest, which must not stay with him.
        engine::PlainPreferences().Set(gv::Saved_Quest, engine::Json("QST1001001"));
        hand.Tap("Menu_TeamDetailInformation/MatchmakingStart");
        hand.Expect("解放されていない", "MessageBox/Message");
        hand.Tap("MessageBox/OK");
        hand.WaitFor("Menu_Home");
        EXPECT_EQ(gv::Instance().TeamCode(), "");
        EXPECT_FALSE(gv::Instance().IsTeamPlay);
        EXPECT_EQ(gv::Instance().SelectedQuest->ID, "QST1001001") << "what he had chosen for himself";
    });
    As(0, [](Hand& hand) {
        hand.Expect("参加条件を満たしていない", "MessageBox/Message");
        hand.Tap("MessageBox/OK");
        // The host is ready first here and the guest last, the reverse of the first test. The
        // window opens for the two who are left.
        hand.Tap("Menu_TeamDetailInformation/MatchmakingStart");
    });
    As(1, [](Hand& hand) {
        hand.Tap("Menu_TeamDetailInformation/MatchmakingStart");
        hand.WaitFor("MatchingWindow");
    });
}

TEST_F(ATeam, LetsAMemberGoToAnother)
{
    Gather(3);
    // He must be thawed again before Invite(1, 2) below, because there he is the one who invites.
    players[2]->isFrozen = true;  // he plays no part before they are back
    Make();
    EnterByCode(1);
    Choose();
    GetReady();
    Run();
    ComeBack();
    players[2]->isFrozen = false;
    Pass(1);
    Invite(1, 2);
    As(1, [this](Hand& hand) {
        hand.Tap("AcceptFriend", 12);
        Pass(5);
        // The inviter stands in the first place, so the guest is now in the other team and not in
        // a new one of his own.
        hand.Expect("はるおさん", "PlayerInformations/First/Name");
    });
    // Both sides are counted: the old host is alone again, and the new one has himself and the
    // guest.
    EXPECT_EQ(MembersSeenBy(0), 1);
    EXPECT_EQ(MembersSeenBy(2), 2);
}

TEST_F(ATeam, StandsBeforeTheSameFloorOfATowerAfterItsRun)
{
    Gather(2);
    MakeWithAll();
    std::string floor;
    As(0, [&](Hand& hand) {
        hand.Tap("OpenToQuestChoice");
        hand.WaitFor("TeamQuestCell");
        // Which button leads to the tower isn't fixed here, so they are tried in turn until its
        // title appears.
        for (const auto& event : World::Current().FindAllByName("EventButton")) {
            hand.Tap(event);
            hand.Wait(1);
            if (World::Current().FindByName("TowerTitle")) break;
        }
        hand.Tap("TeamQuestCell");
        hand.WaitFor("Menu_TeamDetailInformation");
        floor = gv::Instance().SelectedTeamQuest->ID;
    });
    Pass(0.5);
    GetReady();
    Run();
    ComeBack();
    // No event button is tapped this time: the choice must open at the tower by itself, with the
    // same floor still selected.
    As(0, [&](Hand& hand) {
        EXPECT_EQ(gv::Instance().SelectedTeamQuest->ID, floor);
        hand.Tap("OpenToQuestChoice");
        hand.WaitFor("TowerTitle");
    });
}

TEST_F(ATeam, StrangersMeetOnTheirWayToTheSameQuest)
{
    Gather(4);
    SearchFor("QST6001001", true);
    Run();
    EXPECT_EQ(MembersSeenBy(0), 4);
    As(0, [](Hand& hand) {
        hand.Tap("ResultMenu/FollowButton");
        // The list of results leaves out the player himself, so the first entry on the host's
        // screen is the second player.
        hand.Expect("そらまめ", "ResultPlayers/First/Name");
        hand.Tap("ResultPlayers/First/FollowButton");
        hand.Expect("フォローしました！", "MessageBox/Message");
        hand.Tap("MessageBox/OK");
        hand.WaitFor("ResultPlayers/First/FollowingButton");
    });
}

TEST_F(ATeam, StrangersMayGiveUpTheirSearchAndBeginAnother)
{
    Gather(3);
    SearchFor("QST6001001");
    Pass(2);
    As(0, [](Hand& hand) {  // the others wait in his room
        hand.Tap("MatchingWindow/CloseButton");
        hand.WaitUntilGone("MatchingWindow");
        // Giving up ends the session but keeps the quest, so the next search needs no new choice.
        EXPECT_FALSE(SessionManager::Instance().CurrentSession().Value());
        EXPECT_EQ(gv::Instance().SelectedQuest->ID, "QST6001001");
        hand.Wait(3);
        hand.Tap("MatchmakingStart");
        hand.WaitFor("MatchingWindow");
    });
    Pass(2);
    EXPECT_EQ(MembersSeenBy(0), 3);
    std::string left;
    As(1, [&](Hand&) {
        left = World::Current().FindByName("MatchingWindow/RemainingTime")->GetInChildren<engine::Label>(false)->Text();
    });
    // The texts are compared as strings. That orders them by their seconds as long as both numbers
    // have two digits: "あと23秒" comes before "あと27秒".
    EXPECT_LT(left, "あと27秒") << "who has waited doesn't begin anew";
    // He who came back must show the remaining time of those who stayed, not a full one of his
    // own.
    As(0, [&](Hand& hand) {
        hand.Expect("3/4人", "MatchingWindow/Message", 0);
        hand.Expect(left, "MatchingWindow/RemainingTime", 0.2);
    });
    Run();
}

// Strangers find somebody who only opens rooms: he isn't even ready.
class AnIdleHost : public ATeam {
protected:
    // The callback uses idler, which is destroyed before the base class is. It has to be cleared
    // first, so that no later frame can call into a dead client.
    ~AnIdleHost() override { afterFrame = {}; }

    void OpenRoom()
    {
        // Logging in comes first, because connecting asks for this account's ticket. The version
        // is then taken from a running game, so players must be gathered before this is called.
        stranger.LogInToAccount("somebody who only opens rooms");
        As(0, [&](Hand&) { idler.SetGameVersion(SessionManager::Instance().MatchingVersion()); });
        idler.Connect();
        // Nobody else drives this client. Without a tick in each frame it would neither connect
        // nor keep its room.
        afterFrame = [&] { idler.Tick(frame); };
        Pass(1);
        // The quest must be the one the tests pass to SearchFor, or their search wouldn't lead to
        // this room.
        const engine::net::Table quest{{"C0", "1.0.0"}, {"QUEST_ID", "QST6001001"}};
        idler.Create({"", "", 4, true, quest, {"C0", "QUEST_ID"}, {}});
        Pass(1);
    }
    void SearchAgain()
    {
        // All of them tap before anybody waits, so the searches run at the same time and can meet.
        AsAll([](Hand& hand) { hand.Tap("MatchmakingStart"); });
        AsAll([](Hand& hand) { hand.WaitFor("MatchingWindow"); });
    }
    void ReadThatHeIsLeft()
    {
        AsAll([](Hand& hand) {
            hand.Expect("再度お試しください", "MessageBox/Message");
            hand.Tap("MessageBox/OK");
            hand.WaitUntilGone("MessageBox");
        });
    }

    // Declared before idler, which reads its ticket through a callback and is therefore destroyed
    // first. The ticket is read only when it is asked for, so the login may follow the
    // construction.
    tools::Device stranger{*services};
    engine::net::RoomClient idler{{[this] { return rooms.Connect(); }, [this] { return stranger.ticket; }}};
};

TEST_F(AnIdleHost, IsLeftByStrangersWhoMeetElsewhere)
{
    Gather(2);
    OpenRoom();
    SearchFor("QST6001001");
    // The two strangers and the idle host make three, so both have landed in his room.
    EXPECT_EQ(MembersSeenBy(1), 3);
    Pass(36);
    ReadThatHeIsLeft();
    SearchAgain();
    // Two and not three: the strangers have found each other again, and the idle host isn't among
    // them.
    EXPECT_EQ(MembersSeenBy(0), 2);
    Run();
}

TEST_F(AnIdleHost, HoldsNobodyWhenAllAreThere)
{
    Gather(3);
    OpenRoom();
    SearchFor("QST6001001");
    AsAll([](Hand& hand) {
        // Three strangers and the idle host fill the four places. The way out is closed at first
        // and must be open again three seconds later.
        hand.Expect("鐘が鳴ったら、出発。\n4/4人", "MatchingWindow/Message", 1);
        EXPECT_FALSE(hand.TryTap("MatchingWindow/CloseButton"));
    });
    Pass(3);
    As(0, [](Hand& hand) {
        hand.Tap("MatchingWindow/CloseButton");
        hand.WaitUntilGone("MatchingWindow");
        hand.Tap("MatchmakingStart");  // and isn't led back
        hand.WaitFor("MatchingWindow");
    });
    // He is alone in a new room while the others still sit in the full one.
    EXPECT_EQ(MembersSeenBy(0), 1);
}

TEST_F(AnIdleHost, IsLeftSoonWhenAllAreThere)
{
    Gather(3);
    OpenRoom();
    SearchFor("QST6001001");
    // With all places taken 12 seconds are enough, while the room with a free place above is given
    // 36.
    Pass(12);
    ReadThatHeIsLeft();
    SearchAgain();
    EXPECT_EQ(MembersSeenBy(0), 3);
    Run();
}

TEST(Friends, MayBeInvitedWhileTheyAreThere)
{
    using Status = InvitationNode::PlayerStatus;
    // The cases lie on both sides of each limit. Without a quest a friend is online at 4 minutes
    // and offline at 5; with one he is in it at 9 and offline at 10.
    const struct {
        int minutes;
        const char* quest;
        Status status;
    } cases[] = {{4, "", Status::Online},
                 {5, "", Status::Offline},
                 {4, "QST1", Status::InQuest},
                 {9, "QST1", Status::InQuest},
                 {10, "QST1", Status::Offline}};
    // Last seen at 3:00 UTC, compared below with a local time nine hours ahead: 12:04 there is
    // 3:04 UTC, which makes 4 minutes.
    const DateTime seen(2024, 5, 1, 3, 0, 0, DateTimeKind::Utc);
    for (const auto& [minutes, quest, status] : cases) {
        FriendAPIData data;
        data.LastUpdateTime = seen;
        data.EntryQuestID = quest;
        EXPECT_EQ(InvitationNode::GetPlayerStatus(data, DateTime(2024, 5, 1, 12, minutes, 0)), status) << minutes;
    }
}

// At some point on the way of a team somebody goes, or his game stops and says nothing more.
struct Going {
    const char* where;
    bool isFrozen = false;
    // GoogleTest finds this by its name and prints the parameter with it, for instance as "silent
    // from the start".
    friend void PrintTo(const Going& going, std::ostream* out)
    {
        *out << (going.isFrozen ? "silent from " : "gone from ") << going.where;
    }
};

class SomebodyGoes : public ATeam, public testing::WithParamInterface<Going> {
protected:
    // Compares the text itself. A place that is spelled differently from the checks in Go matches
    // none of them, and then nobody goes.
    bool IsAt(const std::string& where) const { return where == GetParam().where; }
    void Go(std::size_t who) { GetParam().isFrozen ? Freeze(who) : Quit(who); }

    // Until he goes, or into the run.
    void Go(std::size_t who, Going)
    {
        // The unnamed parameter only tells this overload from the one above; its value is ignored.
        // Every return follows directly on the departure, so the caller must go on from the stage
        // that was reached.
        Gather(4);
        MakeWithAll();
        if (IsAt("the team")) return Go(who);
        Choose();
        if (IsAt("the bell")) {
            // He alone is ready when he goes, so the others have to be rid of his readiness too.
            As(who, [](Hand& hand) { hand.Tap("Menu_TeamDetailInformation/MatchmakingStart"); });
            Pass(0.5);
            return Go(who);
        }
        GetReady();
        // Player 3 serves as the observer here and below, as the tests let only 2 or 0 go.
        As(3, [](Hand& hand) { hand.WaitFor("MatchingWindow"); });
        if (IsAt("the start")) return Go(who);
        As(3, [this](Hand&) {
            // Steps single frames until this game is past the point where leaving is checked. The
            // count is a bound that keeps the loop from running forever.
            for (int left = 600; left > 0 && !gv::Instance().NoCheckLeaveHome; --left) Frame();
        });
        if (IsAt("the way there")) return Go(who);
        AsAll([](Hand& hand) { hand.WaitFor("Display/Clock", 60); });
        if (IsAt("the run")) return Go(who);
        Run();
        if (IsAt("the result")) return Go(who);
    }
};

using AMember = SomebodyGoes;
TEST_P(AMember, TheOthersRunTogetherAndBeginAnotherQuest)
{
    Go(2, {});
    if (IsAt("the team")) {
        As(0, [](Hand& hand) {
            // The doubled ending is intended: his name is "はるおさん", and the hint adds its own.
            hand.Expect("はるおさんさんが、チームをはなれました。", "HintWords");
            hand.Expect("クエストを、えらんでください。", "HintWords", 5);
        });
        Choose();
    }
    // Makes up for what Go left undone. At these two places it returned before GetReady, and only
    // at the result had it already finished the run.
    if (IsAt("the team") || IsAt("the bell")) GetReady();
    if (!IsAt("the result")) Run();
    ComeBack();
    EXPECT_EQ(MembersSeenBy(0), 3);
    // No new choice is made: the three who are left must be able to start again with what the team
    // still has.
    GetReady();
    AsAll([](Hand& hand) { hand.WaitFor("Display/Clock", 60); });
}
INSTANTIATE_TEST_SUITE_P(From, AMember,
                         testing::Values(Going{"the team"}, Going{"the start", true}, Going{"the way there"},
                                         Going{"the run", true}, Going{"the result"}));

class TheHostGoes : public SomebodyGoes {};
TEST_P(TheHostGoes, TheOthersReadSoAndMayGatherAnew)
{
    Go(0, {});
    // The pages of the result come before the message, so they have to be turned first.
    if (IsAt("the result")) AsAll(&TurnPages);
    AsAll([&](Hand& hand) {
        // In the middle of a run the lost connection is named; at every other place the team is
        // reported as dissolved. The long limit leaves time to notice a host who only falls
        // silent.
        hand.Expect(IsAt("the run") ? "ホストとの通信が切断" : "チームが解散", "MessageBox/Message", 30);
        hand.Tap("MessageBox/OK");
    });
    AsAll([this](Hand& hand) {
        if (IsAt("the result")) hand.Tap("Menu_Quest/HomeButton", 20);
        hand.WaitFor("Menu_Home", 30);
        hand.WaitUntilGone("RaycastBlock");
        // Opening a team of one's own works only if nothing of the old one is left in the way.
        hand.Tap("InviteButton");
        hand.Tap("IssueTeamCodeOpenButton");
        hand.WaitFor("Menu_TeamDetailInformation");
    });
}
INSTANTIATE_TEST_SUITE_P(From, TheHostGoes,
                         testing::Values(Going{"the team"}, Going{"the start", true}, Going{"the way there"},
                                         Going{"the run"}, Going{"the result"}));
