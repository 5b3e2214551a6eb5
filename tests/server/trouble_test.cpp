/*
 * Runs the game's own client calls against services in the same process and disturbs them, either
 * through their Trouble settings or by putting another handler in front of them. The fixture logs
 * the player in before each test, so a failure comes from the disturbance and not from a missing
 * session. Call() then plays frames until one request is settled and returns what was read and how
 * it ended. The other tests watch the log for secrets and the update dialog for its way to the
 * store.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/app/open_address.h"
#include "engine/core/log.h"
#include "engine/web/http.h"
#include "framework/core/debug_console.h"
#include "framework/core/logging.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/server/backend_api.h"
#include "game/server/backend_exceptions.h"
#include "game/server/error_handler.h"
#include "game/server/orvane_authenticator.h"
#include "game/server/server_api.h"
#include "game/server/server_settings.h"
#include "game/state/gv.h"
#include "service/embedded/in_process.h"
#include "tests/server/error_boxes.h"
#include "tests/service/device.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

// A player at home who makes a call, with the game's own services behind it.
struct TroubleTest : testing::Test {
    std::shared_ptr<service::Services> services = std::make_shared<service::Services>(TestSettings());
    TestStage stage;
    ErrorBoxes boxes;
    int returns = 0;

    TroubleTest()
    {
        // The way back to the title is replaced by a counter, so a test can tell how often an
        // error has sent the player there.
        Own<ErrorDesk>().GoToTitle = [this] { return ++returns, NextFrame(); };
        service::AnswerInProcess(Own<ServerSettings>().Address, services);
        BackendAPI::Current().TitleID = Accounts::TitleID;
        BackendAPI::StartClock();
        // Authentication has to finish first, because the next statement reads the session ticket
        // that it leaves behind.
        stage.Run(gv::Instance().Authenticator().Authenticate(BackendAuthService::DefaultInfoRequestParams));
        stage.Run(ServerAPI::LoginAsObservable({BackendAPI::Current().SessionTicket}).Do([](const auto& login) {
            gv::Instance().Store(login).Subscribe().Detach();
        }));
    }

    // What the player reads, and what becomes of the call: "reply", "error" or "end".
    std::string Call()
    {
        std::string text, outcome;
        HandleExceptionNext(ServerAPI::GetInformationListAsObservable({}))
            .Subscribe([&](const auto&) { outcome = "reply"; }, [&](const std::exception_ptr&) { outcome = "error"; },
                       [&] {
                           // A stream also completes after a reply, so "end" is noted only when
                           // nothing came before it: the call was dropped without a value or an
                           // error.
                           if (outcome.empty()) outcome = "end";
                       })
            .AddTo(stage);
        // The limit of 3600 frames keeps a call that is never settled from hanging the test; it
        // would return with nothing after the bar.
        for (int i = 0; i < 60 * 60 && outcome.empty(); ++i) {
            stage.Frame();
            text += boxes.Read();
        }
        return text + "|" + outcome;
    }
};

}

TEST_F(TroubleTest, IsToldToThePlayerWithTheRightWayOut)
{
    EXPECT_EQ(OrvaneDateTime::Now().Date(), DateTime(2024, 5, 1));  // the services' clock
    auto& trouble = services->Trouble;
    EXPECT_EQ(Call(), "|reply");

    trouble.Delay = 5;
    EXPECT_EQ(Call(), "|reply");
    // The time limit lies between the two delays: 5 still brings the reply, 11 brings the timeout.
    // A timeout reaches the caller as an error and leaves the player where he is, hence no return
    // to the title so far.
    trouble.Delay = 11;
    EXPECT_EQ(Call(), "エラー: タイムアウトしました|error");
    trouble.Delay = 0;
    EXPECT_EQ(returns, 0);

    trouble.IsAbsent = true;
    EXPECT_EQ(Call(), "エラー: ネットワークに接続できません\nタイトル画面に戻ります\nエラーコード1000|end");
    EXPECT_EQ(returns, 1);
    trouble.IsAbsent = false;

    trouble.IsInMaintenance = true;
    EXPECT_EQ(Call(),
              "エラー: ただいまメンテナンス中です\n完了までしばらくお待ちください\n"
              "詳細については公式サイトのお知らせをご覧ください\nタイトル画面に戻ります|end");
    EXPECT_EQ(returns, 2);
    trouble.IsInMaintenance = false;

    // A handler for this address takes the place of the services, here with a page that is no
    // JSON, as a hotel's network might send.
    net::Serve(Own<ServerSettings>().Address + "/api",
               [](const auto&, const auto&) { return net::LocalReply{.Body = "<html>Welcome to our hotel</html>"}; });
    EXPECT_EQ(Call(), "エラー: 予期せぬエラーが発生しました\nエラーコード90000|end");
    EXPECT_EQ(returns, 3);
    // An empty handler takes the replacement away, and the next call reaches the services again.
    net::Serve(Own<ServerSettings>().Address + "/api", {});
    EXPECT_EQ(Call(), "|reply");
}

TEST_F(TroubleTest, LeavesNoSecretInTheLog)
{
    std::string log;
    // The former sink is kept, since logging is global and has to be put back for the tests that
    // follow.
    const auto sink = SetLogSink([&](LogLevel, std::string_view text) { log += text; });
    Logging::SetLoggerProvider(Host::HostDebugConsoleLoggerProvider, "game");
    Logging::SetMinimumLevel(LogLevel::Trace);

    auto& authenticator = gv::Instance().Authenticator();
    const auto logIn = [&] {
        return authenticator.Authenticate({}).FlatMap(
            [](const LoginResult& login) { return ServerAPI::LoginAsObservable({login.SessionTicket}); });
    };
    // The password is noted before the reset and again after it, because both the old and the new
    // one must stay out of the log.
    std::set<std::string> secrets{authenticator.AccountPassword(), "GUESS23456", BackendAPI::Current().SessionTicket,
                                  ServerAPI::Nonce()};
    stage.Run(authenticator.ResetPassword());
    secrets.insert(authenticator.AccountPassword());
    EXPECT_THROW(stage.Run(authenticator.Transfer("NOBODY", "GUESS23456")), BrindleBackendErrorException);

    // Replies that break off behind a secret, or hold something else than they should.
    const auto& address = Own<ServerSettings>().Address;
    // Each ending follows 64 characters of the secret. The first leaves the string open, the
    // second closes it but not the objects around it, and the third puts a colon where none may
    // stand.
    for (const char* damage : {"", "\"}", "\": 5}"}) {
        for (const std::string family : {"/Account/api", "/api"}) {
            // The handler refers to the loop variables, so it has to be removed before this round
            // ends.
            net::Serve(address + family, [&](const net::HttpRequest& request, const std::string& function) {
                auto reply = services->Answer({"POST", family + function, request.Headers, request.Body, ""}).Body;
                for (const char* key : {"\"SessionTicket\":\"", "\"Nonce\":\""}) {
                    const auto at = reply.find(key);
                    if (at == std::string::npos) continue;
                    const auto begin = at + std::string_view(key).size();
                    secrets.insert(reply.substr(begin, 64));
                    reply = reply.substr(0, begin + 64) + damage;
                }
                return net::LocalReply{.Body = reply};
            });
            // The login is expected to fail, so its error is dropped here; what counts is what
            // gets logged on the way.
            HandleExceptionNext(logIn()).Subscribe({}, [](const auto&) {}).AddTo(stage);
            for (int i = 0; i < 60; ++i) {
                stage.Frame();
                boxes.Read();
            }
            net::Serve(address + family, {});
        }
    }
    SetLogSink(sink);
    Logging::SetLoggerProvider(EmptyLoggerProvider, "");
    Logging::SetMinimumLevel(LogLevel::Information);

    // These two lines prove that the failures were logged at all. With an empty log the search
    // below would succeed without showing anything.
    EXPECT_NE(log.find("Handle Error (Code=AccountNotFound)"), std::string::npos);
    EXPECT_NE(log.find("missing closing quote"), std::string::npos);
    // Five secrets were put in by hand, so at least three must come from the damaged replies.
    EXPECT_GE(secrets.size(), 8u);
    for (const auto& secret : secrets) {
        // A very short text could turn up in the log by chance, and an empty one is found in every
        // log.
        EXPECT_GE(secret.size(), 10u);
        EXPECT_EQ(log.find(secret), std::string::npos) << secret;
    }
}

TEST_F(TroubleTest, OfATooOldAppLeadsToTheStoreOnce)
{
    std::string opened;
    SetAddressOpener([&](const std::string& address) { opened += address; });
    services->Trouble.LowestAppVersion = "2.0";
    EXPECT_EQ(Call(), "|end");
    EXPECT_EQ(Call(), "|end");
    stage.Pass(0.5s);
    stage.hand.Tap("TransitionAppStoreButton");
    stage.Pass(1s);
    EXPECT_TRUE(opened.starts_with("market://")) << opened;
    // Two calls were refused but one tap leaves no dialog, so the second call has not opened
    // another.
    EXPECT_FALSE(stage.World().FindByName("UpdateVersionDialog"));

    // A server can also be ahead without knowing it.
    net::Serve(Own<ServerSettings>().Address + "/api",
               [](const auto&, const auto&) { return net::LocalReply{.Body = R"({"Version": "1.1"})"}; });
    EXPECT_EQ(Call(), "|end");
    stage.Pass(0.5s);
    // Emptied so that the check below sees only what closing the dialog does.
    opened.clear();
    stage.hand.Tap("Close");
    stage.Pass(1s);
    EXPECT_EQ(opened, "");
    EXPECT_FALSE(stage.World().FindByName("UpdateVersionDialog"));
}
