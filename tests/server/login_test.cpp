/*
 * Kills the client process at a chosen request during login, password reset or account transfer,
 * and checks that the next process on the same disk still reaches the account. Phone holds one
 * client process at a time and carries its requests to services that outlive it. DieAtEachRequest
 * repeats a scenario with the death one request later each time, first losing the request and then
 * only the reply, until the action runs through undisturbed. The tests judge by the player, the
 * outcome and the requests that Phone has noted.
 */
#include <gtest/gtest.h>

#include <functional>

#include "engine/web/http.h"
#include "framework/prefs/player_prefs.h"
#include "game/server/backend_api.h"
#include "game/server/backend_exceptions.h"
#include "game/server/orvane_authenticator.h"
#include "game/server/server_settings.h"
#include "tests/server/error_boxes.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

namespace {

using ServicesPtr = std::shared_ptr<service::Services>;

// A device whose process may die while it asks the services something. What it had on its disk then is what the next
// process finds.
class Phone {
public:
    Phone(ServicesPtr services, std::string disk) : _services(std::move(services)), _disk(std::move(disk)) { Start(); }

    OrvaneAuthenticator& Authenticator() { return Own<OrvaneAuthenticator>(); }

    // Dies at the request with this number from now on: before the services hear of it, or before their reply arrives.
    void DieAt(int request, bool isHeard)
    {
        // Counted from 0, as Carry compares before it counts down: with 0 the very next request is
        // fatal, with 2 two more get through first.
        _left = request;
        _isHeard = isHeard;
    }

    // Whether the stream came to its end before the process died. Error boxes are read on the way.
    template<class S> bool Run(const S& stream)
    {
        bool ended = false;
        outcome.clear();
        // Declared after the flag that the callbacks write to, so it goes first on return and a
        // stream left hanging by a death can't touch locals that are gone.
        Life running;
        Stream<typename rx::Element<S>>(stream)
            .Subscribe(
                {}, [&](const std::exception_ptr& e) { outcome += MessageOf(e), ended = true; }, [&] { ended = true; })
            .AddTo(running);
        // The frame limit keeps a stream that never ends from hanging the test. Boxes are read
        // before each frame, since a stream may wait for the player to close one.
        for (int i = 0; i < 3000 && !ended && !_isDead; ++i) {
            outcome += _boxes->Read();
            _stage->Frame();
        }
        if (!_isDead) _stage->Frames(10);  // what goes on aside
        // Read only after the extra frames, so a death at a late request counts as well. The
        // exchange clears the flag for the next run.
        return !std::exchange(_isDead, false);
    }
    Stream<LoginResult> LogIn()
    {
        // Noted as the login passes by, so a login that fails leaves the former player standing.
        // Tests that depend on a fresh value clear it first.
        return Authenticator().Authenticate(BackendAuthService::DefaultInfoRequestParams).Do([this](const auto& login) {
            player = login.PlayerID;
        });
    }

    void Restart()
    {
        // The boxes go before the stage they were made on. Both must be gone before Start, because
        // assigning a new stage over the old one would have two of them alive for a moment.
        _boxes.reset();
        _stage.reset();
        Start();
    }

    std::string player;
    std::string outcome;                // what the player was told, and what the caller got
    std::vector<std::string> requests;  // names and bodies

private:
    void Start()
    {
        // Counting down from -1 moves away from 0, so a new process lives until DieAt is called
        // again.
        _left = -1;
        _stage = std::make_unique<TestStage>(EngineSettings{.content = "tests/server/content", .data = _disk});
        _boxes = std::make_unique<ErrorBoxes>();
        BackendAPI::Current().TitleID = Accounts::TitleID;
        // The handler keeps this, so a Phone must stay where it was made.
        net::Serve(Own<ServerSettings>().Address,
                   [this](const net::HttpRequest& request, const std::string& path) { return Carry(request, path); });
    }

    net::LocalReply Carry(const net::HttpRequest& request, const std::string& path)
    {
        const bool dies = _left-- == 0;
        // The disk is copied before the services answer, so nothing the client writes from here on
        // reaches the next process.
        if (dies) Die();
        // An unheard request is neither noted nor passed on. The delay is far longer than Run
        // waits, so the client never sees a reply.
        if (dies && !_isHeard) return {.Delay = 1e9};
        requests.push_back(path.substr(path.rfind('/') + 1) + " " + request.Body);
        // A heard request does change the services even if the process dies at it. That is the
        // hard case: the account has moved on and the client doesn't know.
        const auto reply = _services->Answer({"POST", path, request.Headers, request.Body, ""});
        return {reply.Status, reply.Body, dies ? 1e9 : 0};
    }

    void Die()
    {
        // The old stage still stands and may write to its folder while it is torn down. The next
        // process therefore gets a folder of its own, with "1" followed by "1'".
        const auto next = _disk + "'";
        CreateFolder(next);
        // Cutting off the length of the old folder leaves the path within it, so "1/a" is copied
        // to "1'/a".
        for (const auto& file : ListFiles(_disk)) WriteFile(next + file.substr(_disk.size()), ReadFile(file));
        _disk = next;
        _isDead = true;
    }

    ServicesPtr _services;
    std::string _disk;
    std::unique_ptr<TestStage> _stage;
    std::unique_ptr<ErrorBoxes> _boxes;
    int _left = -1;
    bool _isHeard = false;
    bool _isDead = false;
};

struct Login : testing::Test {
    // Shared by all phones of a test, so accounts outlast both a process and a device.
    ServicesPtr services = std::make_shared<service::Services>(TestSettings());
    TemporaryFolder disk;

    // Asks the services through a bare device, apart from any Phone. The tests take an empty
    // answer to mean that the key opens no account.
    std::string PlayerBehind(const std::string& customID)
    {
        Device device{*services};
        device.LogInToAccount(customID, false);
        return device.player;
    }

    // Lets the process die at each request in turn, heard or not, and hands over to the next one. The last round is
    // whole. Yields the number of requests.
    int DieAtEachRequest(const std::function<void(Phone&)>& before, const std::function<bool(Phone&)>& action,
                         const std::function<void(Phone&, bool isWhole)>& after)
    {
        int request = 0;
        for (const bool isHeard : {false, true}) {
            bool isWhole = false;
            for (request = 0; !isWhole; ++request) {
                SCOPED_TRACE("request " + std::to_string(request) + (isHeard ? ", heard" : ""));
                // The count runs on through both passes, so no round finds the disk of an earlier
                // one.
                Phone phone(services, disk.path + "/" + std::to_string(++_phones));
                before(phone);
                // Set only after the preparations, so their requests aren't counted. Restart takes
                // it back before the checks begin.
                phone.DieAt(request, isHeard);
                isWhole = action(phone);
                // A death must not show itself as an error, and neither may the whole round.
                EXPECT_EQ(phone.outcome, "");
                phone.Restart();
                after(phone, isWhole);
            }
        }
        // With five requests, rounds 0 to 4 die and round 5 is whole. The loop then leaves 6
        // behind, hence the 1 taken off. The number comes from the second pass.
        return request - 1;
    }

private:
    int _phones = 0;
};

// A failed ASSERT leaves only this function, and the test that called it goes on.
void ExpectLogin(Phone& phone, const std::string& player = "")
{
    ASSERT_TRUE(phone.Run(phone.LogIn()));
    EXPECT_EQ(phone.outcome, "");
    if (!player.empty()) EXPECT_EQ(phone.player, player);
}

}

TEST_F(Login, GivesANewPlayerAnAccountAndKeepsOnlyItsKey)
{
    Phone phone(services, disk.path + "/phone");
    ASSERT_TRUE(phone.Run(phone.LogIn()));
    EXPECT_EQ(phone.outcome, "");
    const auto id = phone.player;
    auto& authenticator = phone.Authenticator();
    EXPECT_EQ(authenticator.AccountID(), id);
    EXPECT_EQ(authenticator.AccountPassword().size(), 10u);
    EXPECT_EQ(authenticator.DisplayName(), "ソラボル");
    ASSERT_EQ(phone.requests.size(), 5u);
    EXPECT_TRUE(phone.requests[1].starts_with(R"(UpdateAvatarUrl {"AvatarUrl":"CHR1008001,CHR1008001"})"));

    // 18 characters are the name of the request and the blank after it; the rest is the JSON body.
    const auto firstKey = FromJson<Accounts::LoginWithCustomIDRequest>(phone.requests[0].substr(18)).CustomID;
    // The key of the first request has served its turn. From then on the account opens with its id
    // followed directly by its password.
    EXPECT_EQ(PlayerBehind(firstKey), "");
    EXPECT_EQ(PlayerBehind(id + authenticator.AccountPassword()), id);

    phone.Restart();
    phone.requests.clear();
    ASSERT_TRUE(phone.Run(phone.LogIn()));
    EXPECT_EQ(phone.player, id);
    // The kept key is enough: one request instead of the five that a new account takes.
    EXPECT_EQ(phone.requests.size(), 1u);
}

TEST_F(Login, LeavesASessionThatIsEnoughTheNextTime)
{
    // Goes to BackendAuthService directly instead of through the authenticator's own login. The
    // player is cleared first, so an id from an earlier login can't pass for a new one.
    const auto logIn = [](Phone& phone) {
        phone.player.clear();
        return phone.Run(BackendAuthService::Instance().Authenticate(phone.Authenticator()).Do([&](const auto& login) {
            phone.player = login.PlayerID;
        }));
    };
    std::string player;
    DieAtEachRequest([](Phone&) {}, logIn,
                     [&](Phone& phone, bool) {
                         ASSERT_TRUE(logIn(phone));
                         EXPECT_EQ(phone.outcome, "");
                         player = phone.player;
                         EXPECT_EQ(BackendAuthService::Instance().DisplayName, "ソラボル");
                         EXPECT_EQ(BackendAuthService::Instance().SessionID().size(), 36u);

                         // One more process, after a login that ran to its end: it must find the
                         // same player and name with a single request.
                         phone.Restart();
                         phone.requests.clear();
                         ASSERT_TRUE(logIn(phone));
                         EXPECT_EQ(phone.player, player);
                         EXPECT_EQ(BackendAuthService::Instance().DisplayName, "ソラボル");
                         EXPECT_EQ(phone.requests.size(), 1u);
                     });
}

TEST_F(Login, OfANewPlayerSucceedsWheneverTheProcessDied)
{
    // The expected id is read from the disk's keys before the login starts. If the death came
    // before an id was kept it is empty, and ExpectLogin then accepts whichever player comes.
    const int requests =
        DieAtEachRequest([](Phone&) {}, [](Phone& phone) { return phone.Run(phone.LogIn()); },
                         [](Phone& phone, bool) { ExpectLogin(phone, phone.Authenticator().AccountID()); });
    EXPECT_EQ(requests, 5);
}

TEST_F(Login, SurvivesANewPassword)
{
    std::string player, formerKey;
    const int requests = DieAtEachRequest(
        [&](Phone& phone) {
            ExpectLogin(phone);
            player = phone.player;
            formerKey = player + phone.Authenticator().AccountPassword();
        },
        [](Phone& phone) { return phone.Run(phone.Authenticator().ResetPassword()); },
        [&](Phone& phone, bool isWhole) {
            ExpectLogin(phone, player);
            // Only the whole round proves that the former key is dead. In the others the process
            // may have died before the services heard of the change.
            if (isWhole) EXPECT_EQ(PlayerBehind(formerKey), "");
        });
    EXPECT_EQ(requests, 2);
}

TEST_F(Login, SurvivesTheMoveToAnotherDevice)
{
    std::string player, password;
    const auto transfer = [&](Phone& phone) { return phone.Run(phone.Authenticator().Transfer(player, password)); };
    const int requests = DieAtEachRequest(
        [&](Phone& phone) {
            ExpectLogin(phone);
            player = phone.player;
            password = phone.Authenticator().AccountPassword();
            phone.Restart();
            // Wiping the preferences after the restart turns the same phone into one that knows no
            // account.
            phone.Run(PlayerPrefsStaticInstance::DeleteAll());  // now it is another device
        },
        transfer,
        [&](Phone& phone, bool isWhole) {
            // Where the death left no password set, the same id and password are entered again,
            // and the login below must still lead to the same player.
            if (!phone.Authenticator().WasSetPassword()) EXPECT_TRUE(transfer(phone));  // he types it in once more
            ExpectLogin(phone, player);
            if (isWhole) EXPECT_EQ(PlayerBehind(player + password), "");
        });
    EXPECT_EQ(requests, 3);
}

TEST_F(Login, BeginsAnewWhereTheAccountHasMovedToAnotherDevice)
{
    Phone phone(services, disk.path + "/phone");
    ExpectLogin(phone);
    const auto player = phone.player, password = phone.Authenticator().AccountPassword();
    // As the other device does it. This one still has the former password.
    ASSERT_TRUE(phone.Run(phone.Authenticator().Transfer(player, password)));
    // The transfer has replaced the password, so putting the former one back makes this phone the
    // device that was left behind.
    PlayerPrefsStaticInstance::SetString(OrvaneAuthenticator::Account_Password, password);

    ASSERT_TRUE(phone.Run(phone.LogIn()));
    EXPECT_NE(phone.outcome.find("引き継がれました"), std::string::npos) << phone.outcome;
    const auto next = phone.player;
    EXPECT_NE(next, player);
    // The new account must have been kept too: the next process reaches it without a message.
    phone.Restart();
    ExpectLogin(phone, next);
}
