/*
 * Takes a player through the friends screen and the profile by taps and typing, and compares what
 * he reads with what the state holds. Where the services can't easily bring a situation about,
 * such as a full list or somebody who follows back, the test writes it into the state between two
 * taps. The last test needs no stage and sorts notices by a given time.
 */
#include "engine/ui/label.h"
#include "game/home/notice_dialog.h"
#include "game/state/friend_invitation_helper.h"
#include "game/ui/character_node.h"
#include "tests/home/at_home.h"

using namespace Orvane;

namespace {

constexpr const char* neighbour = "AWK3DEGZDPCF";  // who lives with the services

class AmongFriends : public AtHome {
protected:
    void Open(const char* menu, const char* button)
    {
        stage->hand.Tap(button);
        stage->hand.WaitFor(menu);
        // The menu may be found while RaycastBlock is still there, so both are waited for before
        // anything else is tapped.
        stage->hand.WaitUntilGone("RaycastBlock");
    }
    void Confirm()
    {
        stage->hand.Tap("MessageBox/OK");
        // Otherwise the next look for a MessageBox could find the one just answered.
        stage->hand.WaitUntilGone("MessageBox");
    }
};

}

TEST_F(AmongFriends, SomebodyIsFoundFollowedAndLeftAgain)
{
    auto& hand = stage->hand;
    hand.Tap("SubWindowButton");
    Open("Menu_Friend", "FriendButton");
    hand.Tap("Tabs/Search");
    hand.Type(State().CurrentUser.UserID(), "SearchIDInputField");
    hand.Tap("SearchIDButton");
    hand.Expect("これはあなたの ID です", "MessageBox/Message");
    Confirm();
    hand.Tap("Tabs/Search");  // which empties the field
    hand.Type(neighbour, "SearchIDInputField");
    hand.Tap("SearchIDButton");
    hand.Expect("そらまめ", "FoundPlayer/UserName");
    Shoot("shots/friend_search");
    // Empty entries fill the list: with 100 the request is refused, with 99 there is room for one
    // more. None of the 99 is left among the ids afterwards.
    State().FollowsData.resize(100);
    hand.Tap("FoundPlayer/RequestButton");
    hand.Expect("上限", "MessageBox/Message");
    Confirm();
    State().FollowsData.resize(99);
    hand.Tap("FoundPlayer/RequestButton");
    Confirm();
    EXPECT_EQ(FriendInvitationHelper::GetFollowsID(), std::vector<std::string>{neighbour});

    hand.Tap("Tabs/Follows");
    hand.Expect("そらまめ", "FriendListNode/UserName");
    Shoot("shots/friend_follows");
    EXPECT_EQ(Says("Menu_Friend"),
              "フレンド 1/100 しーっ。まだ歌ってる。 フレンド さがす フォロワー フォロー中 そらまめ 1時間未満 解除");
    EXPECT_TRUE(Shows("FriendListNode/OnlineImage"));
    hand.Tap("Tabs/Friends");
    hand.WaitFor("NoFriendText");
    State().FollowersData = State().FollowsData;  // he follows back
    // The same bond seen from the other side, made by swapping the two ends. With an entry in both
    // lists he counts as a friend, so he moves to that tab and the one for follows is empty.
    std::swap(State().FollowersData[0].UserFollow.Follow, State().FollowersData[0].UserFollow.Follower);
    hand.Tap("Tabs/Friends");
    hand.Expect("そらまめ", "FriendListNode/UserName");
    hand.Tap("Tabs/Follows");
    hand.WaitFor("NoFriendText");
    hand.Tap("Tabs/Friends");
    hand.Tap("FriendListNode/DeleteButton");
    hand.Tap("MessageBox/Yes");
    // Yes answers the question; the outcome comes in a second box with an OK of its own.
    Confirm();
    hand.WaitFor("NoFriendText");
    EXPECT_TRUE(State().FollowsData.empty());
}

TEST_F(AmongFriends, TheProfileIsKeptWhenThePlayerLeaves)
{
    auto& hand = stage->hand;
    State().CurrentUser.Status.LV = 3;
    State().CurrentUser.Status.EXP = 200;
    Open("Menu_Profile", "ToPlayer");
    // EXP is a running total: with 200 the bar stands at 70 of 110, so level 3 goes from 130 to
    // 240.
    EXPECT_NE(Says("Menu_Profile").find(" レベル 3 70/110 "), std::string::npos);
    hand.Tap("ShowAssist2IconsButton");
    hand.Tap("CharacterChoiceCell/CharacterListIcon");  // the first favourite can't be the second one, too
    Confirm();
    hand.Tap("AssistCharacterListPanel/BackButton");
    const std::string third = "CHR1071003";
    hand.Tap("ShowAssist2IconsButton");
    // Finds the face by its id, so the order of the list doesn't matter. A failed ASSERT_NE leaves
    // only this lambda; the test goes on after it, marked as failed.
    const auto chooseThird = [&] {
        const auto faces = hand.WaitFor("AssistCharacterListPanel").GetAllInChildren<CharacterNode>();
        const auto face = std::ranges::find(faces, third, [](const auto& one) { return one->ID; });
        ASSERT_NE(face, faces.end());
        hand.Tap(&(*face)->Self());
    };
    chooseThird();
    hand.Tap("NameChangeButton");
    hand.Type("そら", "ChangePlayerNameDialog/NameField");
    hand.Press("return");
    stage->Pass(0.5s);
    // The tap waits for a button that can be pressed, and the small limit keeps this expected
    // failure short.
    EXPECT_THROW(hand.Tap("ChangePlayerNameDialog/OkButton", 1), TimeoutException);  // it is too short
    // Typing adds to what the field holds: そら becomes そらの and then そらのたね.
    hand.Type("の", "ChangePlayerNameDialog/NameField");
    hand.Press("return");
    stage->Pass(0.5s);
    EXPECT_EQ(Says("ChangePlayerNameDialog").find('('), std::string::npos) << "three letters will do";
    hand.Type("たね", "ChangePlayerNameDialog/NameField");
    EXPECT_NE(Says("ChangePlayerNameDialog").find("(決定)"), std::string::npos) << "what was approved is another name";
    // Has the longer name approved as well, without which OK would stay off.
    hand.Press("return");
    hand.Tap("ChangePlayerNameDialog/OkButton");
    hand.Expect("そらのたね", "PlayerNameText");
    hand.WaitUntilGone("ChangePlayerNameDialog");
    hand.Tap("ShowAssist2IconsButton");
    chooseThird();  // who stands there already: that undoes nothing
    hand.Tap("Menu_Profile/HomeButton");
    hand.WaitFor("Menu_Home");
    EXPECT_EQ(State().CurrentUser.Name(), "そらのたね");
    EXPECT_EQ(State().CurrentUser.Status.FavoriteCharacterID2, third);
}

TEST(TitleNotices, TheLatestAreThoseOfEachKindsNewestDay)
{
    const auto notice = [](const char* id, NoticeCategory category, int day, int hour) {
        return NoticeData{{}, id, category, {}, "", DateTime(2024, 5, day, hour, 0, 0), "", ""};
    };
    const auto lists = NoticeDialog::Sorted(
        {notice("old", NoticeCategory::Notice, 1, 4), notice("early", NoticeCategory::Notice, 2, 4),
         notice("late", NoticeCategory::Notice, 2, 9), notice("update", NoticeCategory::Update, 1, 4),
         notice("to come", NoticeCategory::Update, 3, 4)},
        DateTime(2024, 5, 2, 12, 0, 0));
    const auto ids = [](const std::vector<NoticeData>& list) {
        std::string all;
        for (const auto& one : list) all += one.UniqueID + " ";
        return all;
    };
    // At noon of the second, "to come" is still ahead and in no list. The newest day of the
    // notices is the second, which drops "old"; that of the updates is the first. Both are joined
    // here, latest first, while the lists after it keep one kind each, whatever the day.
    EXPECT_EQ(ids(lists[0]), "late early update ");
    EXPECT_EQ(ids(lists[1]), "late early old ");
    EXPECT_EQ(ids(lists[2]), "");
    EXPECT_EQ(ids(lists[3]), "update ");
}
