/*
 * Follows failed streams from the error to the message box and on to what the caller gets.
 * HandleExceptionNext opens a box through the error desk, whose box and way to the title
 * ErrorBoxes replaces; the stream stays open until the test closes the box with Read. A mild error
 * is then passed on to the caller, while a grave one loads the title scene and ends the stream
 * without an error once it is there. Frames have to run for that change of scene to happen.
 */
#include "game/server/error_handler.h"

#include <gtest/gtest.h>

#include "engine/app/content_store.h"
#include "engine/web/http.h"
#include "framework/app/scenes.h"
#include "framework/core/exceptions.h"
#include "game/server/backend_exceptions.h"
#include "game/server/cloud_functions.h"
#include "game/server/exceptions.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/server/purchase_failure.h"
#include "game/server/web_request.h"
#include "game/state/gv.h"
#include "tests/server/error_boxes.h"

using namespace Orvane;

namespace {

template<class E> std::exception_ptr Made(E error) { return std::make_exception_ptr(std::move(error)); }
std::exception_ptr Refused(int number)
{
    return Made(BrindleBackendErrorException({static_cast<Accounts::ErrorNumber>(number), "", ""}));
}

struct Errors : testing::Test {
    TestStage stage{EngineSettings{.content = "tests/server/content"}};
    ErrorBoxes boxes;

    // What comes of a stream that fails: "box open", "error" or "end".
    struct Caller {
        std::string state = "box open";
        std::exception_ptr error;
    };
    std::unique_ptr<Caller> Fail(const std::exception_ptr& error)
    {
        return Watch(HandleExceptionNext(Throw<int>(error)));
    }
    // The handlers hold a bare pointer to the Caller, which is why it lives on the heap and has to
    // be kept until the stream has said its last. Values are ignored.
    template<class S> std::unique_ptr<Caller> Watch(const S& stream)
    {
        auto caller = std::make_unique<Caller>();
        stream
            .Subscribe(
                {},
                [c = caller.get()](const std::exception_ptr& e) {
                    c->state = "error";
                    c->error = e;
                },
                [c = caller.get()] { c->state = "end"; })
            .AddTo(stage);
        return caller;
    }
    // Leaves the title, so that a later IsAtTitle shows a fresh arrival and not the previous one.
    void GoElsewhere()
    {
        stage.World().LoadScene("Elsewhere", LoadMode::Single, [] {});
    }
    bool IsAtTitle() { return stage.World().FindScene("Caution") != nullptr; }
};

}

TEST_F(Errors, BecomeTheMessageOfTheirCause)
{
    const auto unknown = [](const char* text) {
        return Made(BrindleCloudFunctionsErrorException::UnknownException(text));
    };
    const auto purchase = [](int reason) {
        return Made(HostIAPPurchaseFailureException(static_cast<PurchaseFailureReason>(reason)));
    };
    // Used in two rows, bare and wrapped in another exception; both must lead to 1000.
    const auto webFailure = Made(BrindleHostWebRequestException(net::HttpReply{}));
    // A row gives an error, the code whose text must be shown, and the code when the network is
    // down. Without network most become 1000; client, netplay and purchase errors and a plain
    // TimeoutException keep their own.
    const struct {
        std::exception_ptr error;
        int code;
        int withoutNetwork;
    } cases[] = {
        {Made(OrvaneBaseException("14005")), 14005, 1000},
        {Made(OrvaneBaseException("words")), 90000, 1000},
        {Made(OrvaneClientBaseException(26005)), 26005, 26005},
        {Made(OrvaneNetplayBaseException(36001)), 36001, 36001},
        {Made(Exception("around", Made(OrvaneClientBaseException(26005)))), 26005, 26005},
        {Made(TimeoutException()), 21000, 21000},
        {Made(BrindleSessionTimeoutException()), 11000, 1000},
        {Refused(1001), 63002, 1000},
        {Refused(1123), 62007, 1000},
        {Refused(1003), 60000, 1000},
        {Made(BrindleBackendExceptionException(BackendExceptionCode::NotLoggedIn, "")), 64004, 1000},
        {Made(BrindleBackendInternalException("too short")), 90000, 1000},
        {purchase(4), 55005, 55005},
        {purchase(7), 50000, 50000},
        {Made(RemoteProviderException("Request timeout")), 41001, 1000},
        {Made(RemoteProviderException("request timeout")), 40000, 1000},
        {unknown("ユーザーが見つかりませんでした"), 11009, 1000},
        {unknown("-2112618485"), 11000, 1000},
        {unknown("14006"), 14006, 1000},
        {unknown("words"), 10000, 1000},
        {webFailure, 1000, 1000},
        {Made(BrindleCloudFunctionsErrorException(webFailure)), 1000, 1000},
        {Made(CatalogDownloadException("CheckCatalogsOperation failed with the following errors")), 42001, 1000},
        {Made(CatalogDownloadException("")), 42000, 1000},
        {Made(InvalidOperationException()), 90000, 1000},
    };
    for (const bool hasNetwork : {true, false}) {
        net::SetReachable([hasNetwork] { return hasNetwork; });
        for (const auto& [error, code, withoutNetwork] : cases) {
            const auto wanted = ErrorMessages::Get(hasNetwork ? code : withoutNetwork);
            EXPECT_EQ(GetErrorMessage(error).Message, wanted.Message) << Describe(error) << hasNetwork;
        }
    }
}

TEST(ErrorsOnAFullDisk, NameTheDiskInsteadOfTheServices)
{
    TestStage stage{EngineSettings{.data = "/proc"}};  // never has any room
    // With room left, 1123 would give the text of 62007; on a full disk both of these name the
    // disk, while 14007 below keeps its own text.
    for (const auto& error : {Refused(1123), Made(OrvaneBaseException("14022"))}) {
        EXPECT_EQ(GetErrorMessage(error).Message, "空き容量が不足しています\nタイトル画面に戻ります");
    }
    EXPECT_EQ(GetErrorMessage(Made(OrvaneBaseException("14007"))).Message, "アイテムが不足しています");
}

TEST_F(Errors, LeaveThePlayerWhereHeIsOrTakeHimToTheTitle)
{
    const auto mild = Made(OrvaneBaseException("14005"));
    auto caller = Fail(mild);
    EXPECT_EQ(caller->state, "box open");
    EXPECT_EQ(boxes.Read(), "エラー: ガチャチケットが不足しています");
    EXPECT_EQ(caller->error, mild);  // the very same
    stage.Frames(5);
    EXPECT_FALSE(IsAtTitle());
    EXPECT_FALSE(gv::Instance().NoCheckLeaveHome);

    // Codes that lead to the title. The state is reset in each round, or what the round before
    // left behind would pass the checks.
    for (const char* code : {"-999993", "90000", "40000"}) {
        GoElsewhere();
        gv::Instance().NoCheckLeaveHome = false;
        OrvaneAssetsDownloader::CacheClear();
        GlobalCatalogAssetsManager::Add("kept", {});
        caller = Fail(Made(OrvaneBaseException(code)));
        boxes.Read();
        EXPECT_EQ(caller->state, "box open") << "until he is there";
        stage.Frames(5);
        EXPECT_EQ(caller->state, "end") << code;
        EXPECT_TRUE(IsAtTitle()) << code;
        EXPECT_TRUE(gv::Instance().NoCheckLeaveHome) << code;
        // 40000 also drops what the assets manager holds; the other two leave it in place.
        EXPECT_EQ(GlobalCatalogAssetsManager::Has("kept"), std::string(code) != "40000");
    }
}

TEST_F(Errors, ShowOneBoxAtATimeAndOneWayToTheTitle)
{
    // Errors with the same message share a box: both timeouts have the first, 14005 the second and
    // the two maintenance errors the third. That one leads to the title, so 14006 behind it ends
    // without having been shown.
    const auto slow = Fail(Made(TimeoutException()));
    const auto slowToo = Fail(Made(TimeoutException()));
    const auto poor = Fail(Made(OrvaneBaseException("14005")));
    const auto closed = Fail(Made(OrvaneBaseException("-999993")));
    const auto closedToo = Fail(Made(OrvaneBaseException("-999993")));
    const auto behind = Fail(Made(OrvaneBaseException("14006")));

    EXPECT_EQ(boxes.Read(), "エラー: タイムアウトしました");
    EXPECT_EQ(slow->state + slowToo->state, "errorerror");  // who says the same shares the box
    EXPECT_EQ(poor->state, "box open");
    EXPECT_EQ(boxes.Read(), "エラー: ガチャチケットが不足しています");
    EXPECT_TRUE(boxes.Read().starts_with("エラー: ただいまメンテナンス中です"));
    stage.Frames(5);
    EXPECT_TRUE(IsAtTitle());
    EXPECT_EQ(closed->state + closedToo->state + behind->state, "endendend");
    EXPECT_EQ(boxes.Read(), "");
    EXPECT_EQ(boxes.most, 1);

    const auto later = Fail(Made(OrvaneBaseException("14006")));  // the title has errors of its own
    EXPECT_EQ(boxes.Read(), "エラー: ポイントが不足しています");
    EXPECT_EQ(later->state, "error");
}

TEST_F(Errors, ReachTheTitleThoughSceneAndCallerAreGone)
{
    // The change of scene that is under way waits for what has failed.
    struct Preload : ITransition {
        // Leave does not finish before the title is reached, and the title is reached by another
        // change of scene, so the second must not wait for the first.
        Stream<Unit> Leave() override { return HandleExceptionNext(Throw<Unit>(OrvaneBaseException("-999993"))); }
        Stream<Unit> Entry() override { return ReturnUnit(); }
    };
    const auto change = Watch(SceneTransitionController::Transition("Home", std::make_shared<Preload>()));
    boxes.Read();
    stage.Frames(5);
    EXPECT_TRUE(IsAtTitle());
    EXPECT_EQ(change->state, "end");

    GoElsewhere();
    // The caller leaves while the box is open; closing it must still lead to the title, as the way
    // there does not hang on his subscription.
    HandleExceptionNext(Throw<int>(OrvaneBaseException("-999993"))).Subscribe().Dispose();
    boxes.Read();
    stage.Frames(5);
    EXPECT_TRUE(IsAtTitle());
}

TEST_F(Errors, AreHandledInTheCallersWay)
{
    const auto mild = [] { return Throw<int>(OrvaneBaseException("14005")); };

    // This one ends at once, with the box still open and to be read afterwards.
    EXPECT_EQ(Watch(HandleExceptionComplete(mild()))->state, "end");
    EXPECT_EQ(boxes.Read(), "エラー: ガチャチケットが不足しています");

    const auto said = Watch(HandleExceptionNext(mild(), "名前を変えてください"));
    EXPECT_EQ(boxes.Read(), "エラー: 名前を変えてください");
    EXPECT_EQ(said->state, "error");

    // The error is not a TimeoutException, so it goes straight through without a box.
    EXPECT_EQ(Watch(HandleExceptionNext<TimeoutException>(mild()))->state, "error");
    EXPECT_EQ(boxes.Read(), "");

    // The outer handler gets the error the inner one has already shown, and must pass it on
    // without a second box.
    const auto nested = Watch(HandleExceptionNext(HandleExceptionNext(mild())));
    boxes.Read();
    EXPECT_EQ(nested->state, "error");  // he has read it once
    EXPECT_EQ(boxes.Read(), "");

    const auto coded = Watch(BackendRethrow(Throw<int>(Refused(1000))));
    EXPECT_EQ(MessageOf(coded->error), "63005");

    // Shows the text for the unexpected even for this mild error, and goes to the title without
    // setting NoCheckLeaveHome.
    const auto left = Watch(OnErrorTransitionToTitle(mild()));
    EXPECT_TRUE(boxes.Read().starts_with("エラー: 予期せぬエラー"));
    stage.Frames(5);
    EXPECT_TRUE(IsAtTitle());
    EXPECT_FALSE(gv::Instance().NoCheckLeaveHome);
}
