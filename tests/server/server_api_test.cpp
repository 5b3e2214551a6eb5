/*
 * Checks how a server call is repeated, what it sends along and which error each kind of reply
 * turns into. The fixture joins a stage, which runs the frames, to a scripted server. A test
 * queues answers, runs a call to its end and then looks at what was asked. Repeats show as further
 * entries in asked, since each try takes an answer of its own.
 */
#include "game/server/server_api.h"

#include <gtest/gtest.h>

#include "framework/core/exceptions.h"
#include "game/server/cloud_functions.h"
#include "game/server/exceptions.h"
#include "game/server/ng_word.h"
#include "game/server/web_request.h"
#include "tests/server/scripted_server.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct ServerCalls : testing::Test {
    // Members are built in this order, so the stage stands when the server's constructor looks up
    // the settings.
    TestStage stage;
    ScriptedServer server;

    // What became of it: the error's type and message, "empty" or "reply".
    template<class S> std::string OutcomeOf(const S& stream)
    {
        // Remains if the stream ends without a value, which tells that case from a reply and from
        // an error.
        std::string outcome = "empty";
        try {
            // The limit leaves room for the slowest case below, which takes 62 seconds.
            stage.Run(AsStream(stream).Do([&](const auto&) { outcome = "reply"; }), 120s);
        } catch (...) {
            outcome = GetTypeName(std::current_exception()) + " " + MessageOf(std::current_exception());
        }
        return outcome;
    }
};

}

TEST_F(ServerCalls, AreRepeatedWhileNobodyAnswersUnderOneID)
{
    struct Case {
        std::vector<net::LocalReply> answers;
        std::size_t sends;
        double seconds;
        std::string outcome;
    };
    const net::LocalReply good{.Body = R"({"Version": "1.0"})"};
    // An error that the server itself sends is an answer, so it ends the call without another try.
    const net::LocalReply refused{
        400, R"({"HResult": 0, "ExceptionMessage": "14005", "ExceptionType": "OrvaneBaseException"})"};
    // Seconds run from the first send to the last, so the wait after the last one doesn't count. A
    // slow answer costs 10 and an absent server 1. In the case of nine sends, eight gaps make 6 *
    // 10 + 2 * 1 = 62. Three timeouts in a row end a call, but an absent server in between starts
    // that count afresh, while its own count of three runs on across the timeouts.
    const Case cases[] = {
        {{good}, 1, 0, "reply"},
        {{tooSlow, good}, 2, 10, "reply"},
        {{tooSlow, tooSlow, tooSlow}, 3, 20, "TimeoutException Request timeout"},
        {{nobody, nobody, good}, 3, 2, "reply"},
        {{nobody, nobody, nobody}, 3, 2, "BrindleHostWebRequestException Cannot connect to destination host"},
        {{tooSlow, tooSlow, nobody, tooSlow, tooSlow, nobody, tooSlow, tooSlow, nobody},
         9,
         62,
         "BrindleHostWebRequestException Cannot connect to destination host"},
        {{refused}, 1, 0, "OrvaneBaseException 14005"},
        {{tooSlow, refused}, 2, 10, "OrvaneBaseException 14005"},
    };
    std::set<std::string> ids;
    for (const auto& [answers, sends, seconds, outcome] : cases) {
        server.answers.assign(answers.begin(), answers.end());
        server.asked.clear();
        EXPECT_EQ(OutcomeOf(ServerAPI::RunAsObservable({.QuestID = "QST1"})), outcome);
        ASSERT_EQ(server.asked.size(), sends) << outcome;
        EXPECT_NEAR(server.asked.back().at - server.asked.front().at, seconds, 0.5) << outcome;
        // A repeat is the same request to the last character, RequestID included, so the server
        // can tell it from a new call.
        for (const auto& one : server.asked) EXPECT_EQ(one.request.Body, server.asked.front().request.Body);
        ids.insert(server.asked.front().body["RequestID"].AsString());
    }
    EXPECT_EQ(ids.size(), std::size(cases));  // each call its own
    EXPECT_FALSE(ids.contains(""));
}

TEST_F(ServerCalls, SayWhoAsks)
{
    const std::string login = R"({"Version": "1.0.7", "Data": {"MetaData": {"Nonce": "N1"}}})";
    const net::LocalReply good{.Body = R"({"Version": "0.9"})"};
    // Handed out in the order of the runs below, so the login reply with its nonce goes to the
    // second call.
    server.answers = {good, {.Body = login}, good, good, good};

    // Making the stream sends nothing yet. It is run after the login and is the fourth request,
    // but still carries the empty nonce from before.
    const auto invitation = ServerAPI::GetAsObservable({.TeamCode = "T"});  // takes the nonce now
    stage.Run(ServerAPI::SetAgeZoneAsObservable({}));
    stage.Run(ServerAPI::LoginAsObservable({.Token = "ticket"}));
    stage.Run(ServerAPI::RunAsObservable({.QuestID = "QST1", .TeamMemberCount = 2}));
    stage.Run(invitation);
    stage.Run(NGWord::Validate("me", "text"));

    ASSERT_EQ(server.asked.size(), 5u);
    EXPECT_EQ(server.asked[0].path, "/api/SetAgeZone");
    EXPECT_EQ(server.asked[0].body["Nonce"].AsString(), "");
    EXPECT_EQ(server.asked[1].body["Token"].AsString(), "ticket");
    EXPECT_EQ(server.asked[2].path, "/api/Run");
    EXPECT_EQ(server.asked[2].body["Nonce"].AsString(), "N1");
    // The client's own version, not the 1.0.7 that the login reply named.
    EXPECT_EQ(server.asked[2].body["Version"].AsString(), "1.0.0");
    EXPECT_EQ(server.asked[2].body["Platform"].AsInt(), 2);
    EXPECT_EQ(server.asked[2].body["QuestID"].AsString(), "QST1");
    EXPECT_EQ(server.asked[2].request.Headers.back(),
              std::pair(std::string("x-application-version"), std::string("1.0.0")));
    EXPECT_EQ(server.asked[3].path, "/Invite/api/Get");
    EXPECT_EQ(server.asked[3].body["Nonce"].AsString(), "");
    EXPECT_EQ(server.asked[4].path, "/NGWord/api/Validate");
    // Validate sends no nonce although the login has long supplied one.
    EXPECT_EQ(server.asked[4].body["Nonce"].AsString(), "");
    EXPECT_EQ(server.asked[4].body["Text"].AsString(), "text");
}

TEST_F(ServerCalls, TellNonsenseAndUnknownErrorsApart)
{
    const auto outcomeOf = [&](net::LocalReply answer) {
        // A single answer is queued, so a repeat would meet silence and show as a second request.
        server.answers = {std::move(answer)};
        server.asked.clear();
        const auto outcome = OutcomeOf(ServerAPI::CreateAsObservable({}));
        EXPECT_EQ(server.asked.size(), 1u);
        // Only the type counts here, which is the part before the first blank.
        return outcome.substr(0, outcome.find(' '));
    };
    EXPECT_EQ(outcomeOf({.Body = "<html>"}), "FormatException");
    EXPECT_EQ(outcomeOf({.Body = ""}), "FormatException");
    EXPECT_EQ(outcomeOf({.Body = "{}"}), "FormatException");  // no version
    EXPECT_EQ(outcomeOf({.Body = R"({"Version": "1.0", "Key": []})"}), "FormatException");
    // The same body as above but for the version. The other error shows that the version is judged
    // before the unusable Key.
    EXPECT_EQ(outcomeOf({.Body = R"({"Version": "1.1", "Key": []})"}), "BrindleNotSupportedVersionException");
    EXPECT_EQ(outcomeOf({502, "<html>"}), "FormatException");

    // Two refusals for the two calls below. A type the client doesn't know becomes
    // UnknownException but keeps the message, while a known one comes back as itself with its
    // HResult.
    server.Refuse("11001", "StrangeException");
    server.Refuse("11001", "OrvaneBaseException", -2112618486);
    EXPECT_EQ(OutcomeOf(ServerAPI::CreateAsObservable({})), "UnknownException 11001");
    try {
        stage.Run(ServerAPI::CreateAsObservable({}));
        // Reached only if nothing was thrown. An exception of another type passes the catch and
        // fails the test as well.
        FAIL();
    } catch (const OrvaneBaseException& e) {
        EXPECT_EQ(e.HResult(), -2112618486);
    }
}
