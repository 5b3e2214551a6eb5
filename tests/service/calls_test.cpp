/*
 * Sends packed requests to the game server and checks what applies to them whatever function they
 * name: repeats, refusals, sessions, and trouble set by the operator. Pack() fixes a request with
 * its ID and session, so the same one can be sent again, altered or sent late. Most checks read
 * the refusal code that the device keeps from its last call, where 0 stands for success. Time
 * stands still unless a test moves testTime, which lets the minutes below be counted exactly.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/data/server/follow.h"
#include "game/data/server/shop.h"
#include "tests/service/device.h"
#include "tests/support/changed_content.h"
#include "tests/support/temporary_folder.h"

// What holds for every call of a player.

using namespace Orvane;
using namespace std::chrono_literals;
using Server::RecoverTokenRequest;
using Server::RecoverTokenResponse;
using Server::TokenRecoverType;

namespace {

struct Calls : testing::Test {
    service::Services services{TestSettings()};
    Device anna{services};
    Device ben{services};

    void SetUp() override
    {
        anna.Start("anna's device");
        ben.Start("ben's device");
    }

    // Everything that the services keep of her but the session and the time of the call.
    std::string Anna()
    {
        // This is a new login and replaces her session, so requests packed before it are refused
        // afterwards. Take the snapshot first and pack later.
        auto data = *anna.LogIn().Data;
        EXPECT_EQ(anna.refusal, 0);
        // The session and the time differ from login to login and would make any two snapshots
        // unequal.
        data.MetaData = {};
        return ToJson(data);
    }
};

}

TEST_F(Calls, OfWhatTheServerLacksAreNamedInTheLog)
{
    std::string log;
    const auto before = engine::SetLogSink([&](engine::LogLevel, std::string_view text) { log += text; });
    // Sent twice but expected once in the log: a missing function is reported only the first time.
    for (int i = 0; i < 2; ++i) services.Answer(anna.Pack("/api/TellFortune", Server::FollowRequest{ben.player}));
    engine::SetLogSink(before);
    EXPECT_EQ(log, "game server: no function answers /api/TellFortune");
}

TEST_F(Calls, HappenOnceHoweverOftenTheyArrive)
{
    const auto follow = anna.Pack("/api/Follow", Server::FollowRequest{ben.player});
    const auto first = services.Answer(follow);
    EXPECT_EQ(first.Status, 200);
    // The repeat gets the stored reply. Had it been carried out again, it would be refused with
    // 18007, as happens further down.
    EXPECT_EQ(services.Answer(follow).Body, first.Body);
    testTime = testTime.AddMinutes(9);
    EXPECT_EQ(services.Answer(follow).Body, first.Body);
    for (int i = 0; i < 4; ++i) {  // by then it is forgotten
        testTime = testTime.AddMinutes(10);
        services.Answer(anna.Pack("/api/GetFollow", Server::GetFollowRequest{ben.player}));
    }
    // 49 minutes after the first delivery the request counts as new. It is carried out and meets
    // the follow that already exists, just as the freshly packed one after it does.
    anna.Send<Server::FollowResponse>(follow);
    EXPECT_EQ(anna.refusal, 18007);
    anna.Call<Server::FollowResponse>("Follow", Server::FollowRequest{ben.player});
    EXPECT_EQ(anna.refusal, 18007);

    // The reply to a login brings the same session again.
    const auto login = anna.Pack("/api/Login", Server::LoginRequest{anna.ticket});
    const auto reply = services.Answer(login);
    EXPECT_EQ(services.Answer(login).Body, reply.Body);
    // If the repeated login had opened another session, the nonce of the first reply would be void
    // by now and the next call would be refused with 11001.
    anna.envelope.Nonce = FromJson<Server::LoginResponse>(reply.Body).Data->MetaData.Nonce;
    anna.Call<Server::GetFollowAndFollowerListResponse>("GetFollowAndFollowerList",
                                                        Server::GetFollowAndFollowerListRequest{});
    EXPECT_EQ(anna.refusal, 0);
}

TEST_F(Calls, ChangeNothingWhenTheyAreRefused)
{
    const auto before = Anna();
    const auto pack = [&] { return anna.Pack("/api/Follow", Server::FollowRequest{ben.player}); };
    // Alters the finished request, after it has been packed.
    const auto with = [&](auto change) {
        auto request = pack();
        change(request);
        return request;
    };
    // Alters the envelope before packing, so the request itself is well formed but speaks for
    // someone else. The envelope is put back, or the cases that follow would carry the change too.
    const auto enveloped = [&](auto change) {
        const auto kept = anna.envelope;
        change(anna.envelope);
        auto request = pack();
        anna.envelope = kept;
        return request;
    };
    // Answered once so that the server knows its ID. One case below gives that ID to a different
    // call, which must be refused and not served the stored reply.
    const auto known = anna.Pack("/api/Unfollow", Server::UnfollowRequest{ben.player});
    services.Answer(known);

    // The number is the expected refusal. The case that is too long only gains a million blanks (1
    // << 20), which JSON allows, so its length alone is at fault.
    const std::pair<const char*, std::pair<int, service::Request>> cases[] = {
        {"no JSON", {11002, with([](auto& request) { request.Body = "{\"Follow\":"; })}},
        {"cut off", {11002, with([](auto& request) { request.Body.pop_back(); })}},
        {"too long", {11002, with([](auto& request) { request.Body.append(1 << 20, ' '); })}},
        {"nested", {11002, with([](auto& request) { request.Body = std::string(100'000, '['); })}},
        {"wrong kind", {11002, with([](auto& request) { request.Body.insert(1, "\"Follow\":{\"a\":1},"); })}},
        {"unknown function", {11002, with([](auto& request) { request.Path = "/api/Fellow"; })}},
        {"other family", {11002, with([](auto& request) { request.Path = "/Invite/api/Follow"; })}},
        {"id of another call", {11002, with([&](auto& request) {
                                    const auto id = FromJson<Server::ToServer>(known.Body).RequestID;
                                    request.Body = Replace(request.Body, anna.envelope.RequestID, id);
                                })}},
        {"no session", {11001, enveloped([](auto& envelope) { envelope.Nonce.clear(); })}},
        {"invented session", {11001, enveloped([](auto& envelope) { envelope.Nonce = std::string(64, 'a'); })}},
        {"another's name", {11002, enveloped([&](auto& envelope) { envelope.BackendID = ben.player; })}},
        {"another's session", {11002, enveloped([&](auto& envelope) { envelope.Nonce = ben.envelope.Nonce; })}},
        {"nobody", {18011, anna.Pack("/api/Follow", Server::FollowRequest{"NOBODY"})}},
        {"oneself", {14022, anna.Pack("/api/Follow", Server::FollowRequest{anna.player})}},
        {"cannot pay", {14020, anna.Pack("/api/RecoverToken", RecoverTokenRequest{TokenRecoverType::Orb})}},
        {"has none", {15012, anna.Pack("/api/RecoverToken", RecoverTokenRequest{TokenRecoverType::TokenRecoverItem})}},
        {"no such way", {11002, anna.Pack("/api/RecoverToken", RecoverTokenRequest{TokenRecoverType(7)})}},
        {"no ticket", {-999997, anna.Pack("/api/Login", Server::LoginRequest{"a ticket"})}},
    };
    for (const auto& [name, expected] : cases) {
        anna.Send<Server::FromServer>(expected.second);
        EXPECT_EQ(anna.refusal, expected.first) << name;
    }
    // Logs in again and compares everything kept of her. The answered Unfollow is covered too, as
    // she followed nobody.
    EXPECT_EQ(Anna(), before);
}

TEST_F(Calls, EndWithTheSessionThatANewLoginReplaces)
{
    // Packed before the new login, so it carries the nonce of the session that is about to end.
    const auto late = anna.Pack("/api/Follow", Server::FollowRequest{ben.player});
    anna.LogIn();
    anna.Send<Server::FollowResponse>(late);
    EXPECT_EQ(anna.refusal, 11001);
}

TEST_F(Calls, MeetWhatStandsInTheirWay)
{
    using service::Trouble;
    // The device's version lies between the accepted 1.0.0 and the refused 1.0.1. The accepted
    // case comes after refused ones and so also shows that a refusal does not end the session.
    const std::pair<int, Trouble> cases[] = {
        {-999993, {.IsInMaintenance = true}},
        {-2112618486, {.LowestAppVersion = "1.0.1"}},
        {-2112618486, {.LowestAppVersion = "1.10"}},
        {0, {.LowestAppVersion = "1.0.0"}},
        {-2112618490, {.BannedPlayers = {anna.player}}},
    };
    for (const auto& [code, trouble] : cases) {
        // Replaced as a whole, so nothing of the previous case remains in force.
        services.Trouble = trouble;
        anna.Call<Server::GetFollowResponse>("GetFollow", Server::GetFollowRequest{ben.player});
        EXPECT_EQ(anna.refusal, code);
    }
    services.Trouble = {.Delay = 3};
    const auto request = anna.Pack("/api/GetFollow", Server::GetFollowRequest{ben.player});
    EXPECT_EQ(services.Answer(request).Delay, 3);
    services.Trouble = {.IsAbsent = true};
    // The same request was answered a moment ago, yet absent services do not even give the stored
    // reply.
    EXPECT_EQ(services.Answer(request).Status, 0);
}

TEST_F(Calls, HearWhatTheOperatorSaysWhileTheServicesRun)
{
    const std::string file = "settings/Services/GameServer.json";
    const auto original = engine::ReadFile("content/" + file);
    const TemporaryFolder folder;
    auto settings = TestSettings();
    // The running services read their content from here, and the edits below are written to the
    // same place.
    settings.Content = ContentWith(folder.path, file, original);
    service::Services running(settings);
    Device device{running};
    device.Start("a device");

    int edits = 0;
    const auto say = [&](const std::string& what, const std::string& instead) {
        // Each edit starts from the original text, so a change lasts only until the next one.
        auto text = original;
        text.replace(text.find(what), what.size(), instead);
        const auto path = settings.Content + "/" + file;
        engine::WriteFile(path, text);
        // Edits in quick succession could end up with the same file time and go unnoticed. Each is
        // therefore dated a second further ahead: the first one second after now, the second two.
        std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now() + ++edits * 1s);
        device.Call<Server::GetFollowResponse>("GetFollow", Server::GetFollowRequest{device.player});
        return device.refusal;
    };
    // Puts the same text back, which shows that an edit without a change does no harm.
    EXPECT_EQ(say("{", "{"), 0);
    EXPECT_EQ(say(R"("IsInMaintenance": false)", R"("IsInMaintenance": true)"), -999993);
    // Without its opening brace the file cannot be read, and the last readable state stays in
    // force: maintenance goes on.
    EXPECT_EQ(say("{", ""), -999993);  // half a file says nothing
    const std::string end = "MAINTENANCE_END_DATE";
    engine::WriteFile(settings.Content + "/settings/TitleData/" + end + ".txt", "六時に\n");
    // Account calls are answered during maintenance, so a player can still learn when it ends. The
    // line break at the end of the file is not passed on.
    const auto texts =
        device.Account<Accounts::GetTitleDataResult>("GetTitleData", Accounts::GetTitleDataRequest{{end}});
    EXPECT_EQ(texts.Data.at(end), "六時に");
    EXPECT_EQ(say(R"("BannedPlayers": [])", R"("BannedPlayers": [")" + device.player + "\"]"), -2112618490);
    // Writing the original again lifts the ban, with no restart and no new login.
    EXPECT_EQ(say("{", "{"), 0);
}
