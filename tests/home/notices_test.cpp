/*
 * Plays the notice list against a local server that the Notices fixture sets up, from the first
 * page to the detail view and back. The server answers from the fixture's own fields, so a test
 * shapes the replies by setting pageLength, asked or detail before it taps. The last test leaves
 * the server aside and checks directly how SeenNotices compares dates.
 */
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "engine/web/http.h"
#include "framework/prefs/player_prefs.h"
#include "game/home/detail_notice.h"
#include "game/home/notice_list_dialog.h"
#include "game/home/seen_notices.h"
#include "tests/home/at_home.h"

using namespace Orvane;

namespace {

// A server with 25 notices on two pages, every fifth of them about an event.
struct Notices : AtHome {
    Notices()
    {
        // The count of list requests serves as the page number, whatever the request says. A test
        // that opens the list afresh has to set asked back to 0 to get the first page again.
        net::Serve(address, [this](const net::HttpRequest&, const std::string& path) {
            return net::LocalReply{.Body = path == "/GetInformationList" ? ToJson(Page(asked++)) : ToJson(detail)};
        });
        dialog = stage->World().Find<NoticeListDialog>();
    }
    // The handler holds this, so it is replaced before the fixture is gone.
    ~Notices() override { net::Serve(address, {}); }

    Server::GetInformationListResponse Page(int page) const
    {
        Server::GetInformationListResponse reply;
        reply.Version = "1.0";
        // With 20 to a page, page 0 holds N0 to N19, page 1 is cut off at N24, and page 2 would
        // begin at 40 and stays empty. The dates run backwards from 30 April, so the newest comes
        // first.
        for (int i = page * pageLength; i < std::min(25, (page + 1) * pageLength); ++i) {
            reply.InformationTitles.push_back(
                {.ID = "N" + std::to_string(i),
                 .Title = "お知らせ " + std::to_string(i),
                 .InformationType = i % 5 ? InformationType::Update : InformationType::Event,
                 .StartDate = DateTime(2024, 4, 30).AddDays(-i)});
        }
        return reply;
    }
    int Count(const char* name, bool onlyShown = false)
    {
        int count = 0;
        for (const auto& cell : stage->World().FindAll<NoticeListCell>()) {
            // The name may be that of the cell itself or of something inside it, and a cell adds
            // at most one to the count.
            const auto found = cell->Self().Name() == name ? Ref<Entity>(&cell->Self()) : cell->Self().Find(name);
            if (found && (!onlyShown || found->IsActive())) ++count;
        }
        return count;
    }
    void ScrollDown()
    {
        stage->World().FindByName("NoticeScroll")->Get<ScrollView>()->SetVerticalPosition(0);
        // The next page needs some frames to be asked for, to arrive and to become cells.
        stage->Frames(20);
    }

    const std::string address = Own<ServerSettings>().Address + "/api";
    int pageLength = 20;
    int asked = 0;
    Server::GetInformationDetailResponse detail;
    Ref<NoticeListDialog> dialog;
};

}

TEST_F(Notices, ComePageByPageAndAreMarkedUntilTheyAreRead)
{
    stage->hand.Tap("OpenNotificationWindow");
    Shoot("notices");
    EXPECT_TRUE(Says("NoticeListDialog")
                    .starts_with("お知らせ すべて イベント 不具合 イベント 2024/04/30 00:00 NEW お知らせ 0 "
                                 "アップデート 2024/04/29 00:00 NEW お知らせ 1 "));
    EXPECT_EQ(Count("NoticeListCell"), 20);
    EXPECT_EQ(asked, 1);
    ScrollDown();
    EXPECT_EQ(Count("NoticeListCell"), 25);
    EXPECT_EQ(Count("NewLogo", true), 20);
    ScrollDown();
    // Opening asked once, the first scroll a second time, and the next got the empty page. This
    // one must not ask again.
    ScrollDown();
    EXPECT_EQ(asked, 3);                      // the third page was empty
    stage->hand.Tap("NoticeListDialog/All");  // which shows already
    EXPECT_EQ(stage->World().FindByName("NoticeScroll")->Get<ScrollView>()->VerticalPosition(), 0);
    stage->hand.Tap("NoticeListDialog/Events");
    stage->Frames(2);
    EXPECT_EQ(Count("NoticeListCell"), 5);

    detail.Version = "1.0";
    stage->hand.Tap("NoticeListCell");
    stage->hand.Tap("DetailNotice/BackButton");
    // Reading one notice takes one mark away: from 4 to 3 among the events here, and from 20 to 19
    // when the whole list is opened again below.
    EXPECT_EQ(Count("NewLogo", true), 3);
    stage->hand.Tap("NoticeListDialog/CloseButton");
    stage->hand.WaitUntilGone("NoticeListDialog");
    asked = 0;
    stage->hand.Tap("OpenNotificationWindow");
    stage->Frames(5);
    EXPECT_EQ(Count("NewLogo", true), 19);
}

TEST_F(Notices, ComeUntilTheyFillTheList)
{
    // Two notices don't fill the list, and nobody scrolls here, so the dialog has to go on asking
    // by itself. It must also stop once the content is higher than the frame, before it has all
    // 25.
    pageLength = 2;
    stage->hand.Tap("OpenNotificationWindow");
    stage->Pass(5s);
    const auto scroll = stage->World().FindByName("NoticeScroll")->Get<ScrollView>();
    EXPECT_GT(scroll->Content->Height(), scroll->Frame().Height());
    EXPECT_LT(Count("NoticeListCell"), 25);
}

TEST_F(Notices, CloseAtOnceWhenThereAreNone)
{
    asked = 2;  // the page behind the last
    stage->hand.Tap("OpenNotificationWindow");
    stage->hand.WaitUntilGone("NoticeListDialog");
    // From 2 to 3 is a single request: the empty reply closes the dialog and is not followed by
    // another try.
    EXPECT_EQ(asked, 3);
}

TEST_F(Notices, LeadOnAndSayThatTheListHasClosed)
{
    std::string closed;
    // The causes are strung together, so a second closing would show as "CloseClose" at the end.
    dialog->OnClose().Subscribe([&](DialogCause why) { closed += Name(why); }).AddTo(*stage);
    detail.Version = "1.0";
    detail.Body = "<p>本文</p>";
    detail.SceneType = SceneType::Account;
    stage->hand.Tap("OpenNotificationWindow");
    stage->hand.Tap("NoticeListCell");
    stage->hand.Expect("本文", "WebView/Text");
    EXPECT_FALSE(stage->World().FindByName("TransitionButton"));  // no screen has that number
    stage->hand.Tap("DetailNotice/BackButton");

    // The server turns detail into a reply at each request, so the same notice now leads to
    // another screen.
    detail.SceneType = SceneType::Mission;
    stage->hand.Tap("NoticeListCell");
    stage->hand.Expect("ミッションへ", "DetailNotice/TransitionText");
    stage->hand.Tap("DetailNotice/TransitionButton");
    stage->hand.WaitFor("Menu_Mission");
    stage->hand.WaitUntilGone("NoticeListDialog");
    EXPECT_EQ(closed, "Close");
}

TEST_F(Notices, LeaveNoBadgeWhenThePlayerCameBackToThemFromAnAnnouncement)
{
    detail.Version = "1.0";
    // The server's notices are newer than this one, so there is news that could light the badge.
    // With no date stored, a missing badge would prove nothing.
    SeenNotices::SaveLatest({{.ID = "old", .StartDate = DateTime(2024, 1, 1)}});
    State().NeedShowLoginBonus = true;
    LoadSceneFile("Home");
    stage->hand.Tap("WindowButton");
    stage->hand.Tap("TransitionButton");
    stage->hand.Tap("Menu_Gacha/HomeButton");
    // Nobody has tapped OpenNotificationWindow: on the way back from the announcement's screen the
    // list has to open by itself.
    stage->hand.WaitFor("NoticeListCell");
    stage->hand.Tap("NoticeListDialog/CloseButton");
    stage->hand.WaitUntilGone("NoticeListDialog");
    EXPECT_FALSE(Shows("NotificationBadge"));
}

TEST_F(Notices, LightTheBadgeWhenThereAreNewerOnes)
{
    const auto notices = [](int day) {
        return SeenNotices::Notices{{.ID = "a", .StartDate = DateTime(2024, 5, day)},
                                    {.ID = "b", .StartDate = DateTime(2024, 4, 1)}};
    };
    SeenNotices::SaveLatest(notices(2));
    EXPECT_FALSE(SeenNotices::HasNews(notices(2)));
    EXPECT_TRUE(SeenNotices::HasNews(notices(3)));
    EXPECT_FALSE(SeenNotices::HasNews({}));
    // With no stored date there is nothing to compare with, so even 3 May is no news.
    Brindle::PlayerPrefsStaticInstance::DeleteKey("LatestNoticeDateTime");
    EXPECT_FALSE(SeenNotices::HasNews(notices(3)));
}
