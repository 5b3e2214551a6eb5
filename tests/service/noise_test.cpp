/*
 * Sends 6000 requests, about nine in ten of them damaged at random, and demands a JSON object with
 * status 200 or 400 for each. A table of small functions packs a well-formed request for each name
 * in the function lists, and Damage then spoils the text of the body or the path. The clock moves
 * on meanwhile, and at the end the same player has to log in and find the characters still there.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/data/server/functions.h"
#include "game/data/server/validate.h"
#include "tests/service/device.h"

using namespace Orvane;

namespace {

// Makes one to three changes, as Range leaves out its upper bound. Emptiness is asked before each
// one, because place() needs at least one character to point at and a cut may leave none.
std::string Damage(std::string text, RandomSource& random)
{
    const auto place = [&] { return static_cast<std::size_t>(random.Range(0, static_cast<int>(text.size()))); };
    for (int i = random.Range(1, 4); i > 0 && !text.empty(); --i) {
        switch (random.Range(0, 6)) {
            case 0:
                text[place()] = static_cast<char>(random.Next());
                break;
            case 1:
                text.resize(place());
                break;
            case 2:
                text.insert(place(), text.substr(place(), 40));
                break;
            case 3:
                text.erase(place(), 5);
                break;
            case 4: {  // a number becomes an absurd one
                const auto at = text.find_first_of("0123456789", place());
                constexpr const char* numbers[] = {"-1", "2147483647", "-2147483648", "1e308", "99999999999999999999"};
                // Only one digit is replaced and its neighbours stay: 25 may become -15 or
                // 21474836475.
                if (at != std::string::npos) text.replace(at, 1, numbers[random.Range(0, 5)]);
                break;
            }
            default: {
                constexpr const char* values[] = {"null", "[]", "{}", "true", "\"\"", "\"' OR 1=1; --\""};
                const auto at = text.find(':', place());
                // Behind a key the JSON stays well formed, so the odd value gets past the parser:
                // {"a":1} becomes {"a":null,"x":1}.
                if (at != std::string::npos) text.insert(at + 1, std::string(values[random.Range(0, 6)]) + ",\"x\":");
            }
        }
    }
    return text;
}

}

// Whatever arrives, there is an answer, it is one that the game understands, and the player is still well afterwards.
TEST(Noise, DoesNoHarm)
{
    service::Services services(TestSettings());
    Device device{services};
    device.Start("device");
    // A fixed seed, so that a failure comes back at the same request.
    RandomSource random(5);

    std::vector<std::function<service::Request()>> calls;
// The request is packed when the entry is called, not here, so it carries what the device knows by
// then.
#define CALL(Name) calls.push_back([&] { return device.Pack("/api/" #Name, Server::Name##Request{}); });
    GAME_FUNCTIONS(CALL)
#undef CALL
#define CALL(Name) calls.push_back([&] { return device.Pack("/Invite/api/" #Name, Server::Name##Request{}); });
    INVITE_FUNCTIONS(CALL)
#undef CALL
#define CALL(Name)                                                                    \
    calls.push_back([&] {                                                             \
        return service::Request{.Path = "/Account/api/" #Name,                        \
                                .Headers = {{Accounts::TicketHeader, device.ticket}}, \
                                .Body = ToJson(Accounts::Name##Request{})};           \
    });
    ACCOUNT_FUNCTIONS(CALL)
#undef CALL
    calls.push_back([&] { return device.Pack("/NGWord/api/Validate", Server::ValidateRequest{"x", "ソラ"}); });

    const auto sink = SetLogSink([](LogLevel, std::string_view) {});
    for (int i = 0; i < 6000; ++i) {
        auto request = calls[random.Range(0, static_cast<int>(calls.size()))]();
        // The bodies left whole let some calls succeed and really change the player.
        if (random.Range(0, 10) > 0) request.Body = Damage(request.Body, random);
        if (random.Range(0, 20) == 0) request.Path = Damage(request.Path, random);
        const auto reply = services.Answer(request);
        ASSERT_TRUE(reply.Status == 200 || reply.Status == 400) << request.Path << request.Body;
        ASSERT_TRUE(Json::Parse(reply.Body).IsObject());
        // Sixty steps of seven hours make 17 and a half days, so days and weeks turn between the
        // calls.
        if (i % 100 == 0) testTime = testTime.AddHours(7);
    }
    SetLogSink(sink);
    device.LogInToAccount("device", false);
    const auto login = device.LogIn();
    ASSERT_EQ(device.refusal, 0);
    EXPECT_EQ(login.Data->Characters.size(), 3u);
    EXPECT_GE(login.Data->Status.G, 0);
}
