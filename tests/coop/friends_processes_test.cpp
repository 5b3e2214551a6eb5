/*
 * Plays whole games in separate processes against services in another one, and compares what the
 * survivors report. PlayAll starts the services, then builds one Game in each child and runs the
 * given method there. The games meet through rooms over TCP, and pass ids and codes through files
 * in a shared folder. Frames are paced by the real clock at four times the speed, and the
 * services' clock runs at the same rate.
 */
#include <gtest/gtest.h>
#include <signal.h>

#include <chrono>
#include <thread>

#include "engine/app/engine.h"
#include "engine/core/files.h"
#include "engine/net/tcp.h"
#include "engine/web/http.h"
#include "game/quest/quest_helper.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "game/server/server_api.h"
#include "service/web/serve.h"
#include "tests/coop/way_home.h"
#include "tests/support/process.h"

// Four games in four processes and the services in a fifth, over the loopback. Time passes four times as fast as it
// should. They find each other in each of the three ways; one dies on the way, the others go on.

using namespace Orvane;
using tools::Hand;

namespace {

using RealTime = std::chrono::steady_clock;
constexpr int speed = 4;
// At full pace these 120 seconds take 30 real ones.
constexpr double patience = 120;             // for each step, on the games' clocks: the machine may be busy
// Real seconds, which each game counts from its own start.
constexpr std::chrono::seconds longest{80};  // for all of them together

// The services in a process of their own, until the end of this.
class FarServices {
public:
    FarServices()
    {
        auto settings = TestSettings();
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        // The child becomes the services and the parent goes on with the games; the pipe carries
        // the two ports back.
        _process = fork();
        if (_process < 0) throw std::runtime_error("no process");
        if (_process == 0) {
            alarm(120);  // if nobody is left to end it
            settings.IsTutorialSkipped = true;
            settings.UtcNow = [start = RealTime::now()] {
                // Ten real seconds after the start the services read 40 seconds past testTime, in
                // step with the games.
                return testTime.AddSeconds(std::chrono::duration<double>(RealTime::now() - start).count() * speed);
            };
            service::WebServer server({.Services = settings});
            const std::uint16_t ports[] = {server.Port(), server.RoomPort()};
            if (write(ends[1], ports, sizeof ports) == sizeof ports) server.Run();
            // The child must not return into the test it was forked from, nor run its destructors.
            _exit(0);
        }
        // Without this the parent would hold the writing end itself, and the read below would hang
        // if the child died before sending its ports.
        close(ends[1]);
        std::uint16_t ports[2];
        if (read(ends[0], ports, sizeof ports) != sizeof ports) throw std::runtime_error("no services");
        close(ends[0]);
        port = ports[0], roomPort = ports[1];
    }
    ~FarServices()
    {
        kill(_process, SIGKILL);
        // Collects the killed child, so that no zombie remains.
        waitpid(_process, nullptr, 0);
    }

    std::uint16_t port, roomPort;

private:
    pid_t _process;
};

class Game {
public:
    Game(const FarServices& services, const std::string& board, int number) : _board(board), _number(number)
    {
        // The stage is a member and so already stands when this body runs; the settings go to its
        // engine.
        Own<ServerSettings>().Address = "http://127.0.0.1:" + std::to_string(services.port);
        engine::net::SetReachable([] { return true; });
        // The port is copied into the closure, so later connections don't depend on the services
        // object.
        SessionManager::SetAccess({[port = services.roomPort] { return engine::net::ConnectTcp("127.0.0.1", port); },
                                   [] { return BackendAPI::Current().SessionTicket; }});
    }

    // Whoever wants to go there too. Then their host's process is killed.
    std::string MeetStrangers()
    {
        ComeHome(_hand, "はしる" + std::to_string(_number), patience);
        QuestHelper::SelectQuest(gv::Instance().GetQuestByID("QST6001001"));
        _hand.Tap("OpenToQuestChoice", patience);
        _hand.Tap("OpenToDeckSelect", patience);
        _hand.WaitFor("Menu_DeckSelect", patience);
        _hand.Wait(0.6);
        _hand.Tap("Menu_DeckSelect/OKButton", patience);
        _hand.Tap("MatchmakingStart", patience);
        _hand.WaitFor("Display/Clock", patience);
        // Counted before the host dies, so the survivors report 4 and not what is left.
        const auto runners = std::to_string(RunCoordinator::Instance().Players().size());
        if (SessionManager::Instance().IsHost().Value()) {
            _hand.Wait(2);  // a team that nobody plays has soon lost, and then nobody needs its host
            // SIGKILL leaves no time for a farewell: the others have to notice the broken
            // connection themselves.
            kill(getpid(), SIGKILL);
        }
        _hand.Expect("ホストとの通信が切断されました", "MessageBox/Message", patience);
        _hand.Tap("MessageBox/OK", patience);
        _hand.WaitFor("Menu_Home", patience);
        return runners;
    }

    std::string Play()
    {
        ComeHome(_hand, "はしる" + std::to_string(_number), patience);
        MeetTheOthers();
        GoAndRun();
        // By now GoAndRun has left word that this one is gone, so the others expect three in the
        // next round.
        if (_number == 3) kill(getpid(), SIGKILL);
        RunCoordinator::Instance().StageTimer().SetupTimer(1, true);
        _hand.WaitFor("ResultMenu", patience);
        TurnPages(_hand);
        _hand.WaitFor("Menu_TeamDetailInformation", patience);
        GoAndRun();
        // This is the second run, without the dead one: 3.
        return std::to_string(RunCoordinator::Instance().Players().size());
    }

private:
    // ---- What they tell each other beside the game, as friends do
    void Tell(const std::string& what, const std::string& text)
    {
        engine::WriteFile(_board + "/new" + std::to_string(_number), text);
        // The text is written under a name of the writer's own and then renamed, so whoever finds
        // the file finds it complete.
        std::filesystem::rename(_board + "/new" + std::to_string(_number), _board + "/" + what);
    }
    std::string Hear(const std::string& what)
    {
        while (!std::filesystem::exists(_board + "/" + what)) Frame();
        return engine::ReadFile(_board + "/" + what);
    }

    void MeetTheOthers()
    {
        // Player 0 is the host; 1 comes by code, 2 by a friend's invitation, 3 from the list of
        // teams.
        switch (_number) {
            case 0:
                // Told before there is a team, so that player 2 can follow him early.
                Tell("host", gv::Instance().CurrentUser.UserID());
                _hand.Tap("InviteButton", patience);
                _hand.Tap("IssueTeamCodeOpenButton", patience);
                _hand.WaitFor("Menu_TeamDetailInformation", patience);
                Tell("code", gv::Instance().TeamCode());
                _hand.Tap("AcceptParty", patience);
                // The friend must be known before the list of friends is opened.
                Hear("friend");
                // The third place, as player 1 was let in just before and has the second.
                _hand.Tap("Third/InviteFriendButton", patience);
                _hand.Tap("InvitationNode/InviteButton", patience);
                _hand.Tap("MessageBox/OK", patience);
                _hand.Tap("InvitationDialog/CloseButton", patience);
                _hand.Tap("OpenToQuestChoice", patience);
                _hand.Tap("TeamQuestCell", patience);
                return;
            case 1:
                _hand.Tap("InviteButton", patience);
                _hand.Tap("JoinByCodeOpenButton", patience);
                _hand.Type(Hear("code"), "InputCodeField");
                _hand.Tap("JoinByCodeButton", patience);
                return;
            case 2:
                ServerAPI::FollowAsObservable({.Follow = Hear("host")})
                    .Subscribe([this](const auto&) { Tell("friend", ""); })
                    .Detach();
                _hand.Tap("AcceptFriend", patience);
                return;
            case 3:
                Hear("friend");
                _hand.Tap("InviteButton", patience);
                _hand.Tap("RoomCell/JoinButton", patience);
        }
    }
    void GoAndRun()
    {
        _hand.WaitFor("Menu_TeamDetailInformation", patience);
        // In the first round nobody is gone and it waits for four. In the second, three are
        // enough.
        const int others = std::filesystem::exists(_board + "/gone") ? 3 : 4;
        while (Members() < others) Frame();
        _hand.Tap("Menu_TeamDetailInformation/MatchmakingStart", patience);
        _hand.WaitFor("Display/Clock", patience);
        // 120 frames are two seconds of play, half a real second.
        for (int i = 0; i < 120; ++i) Frame();
        if (_number == 3) Tell("gone", "");
    }

    static int Members()
    {
        const auto& session = SessionManager::Instance().CurrentSession().Value();
        // Without a team the count could never be reached, so it ends at once and says why.
        if (!session) throw std::runtime_error("the team is gone");
        return static_cast<int>(session->Members().Items().size());
    }

    void Frame()
    {
        if (RealTime::now() - _start > longest) throw std::runtime_error("it takes too long");
        _stage.Frame();
        // A step is 4166 microseconds. The goal moves by fixed steps, so a game that fell behind
        // doesn't sleep until it has caught up.
        _next += std::chrono::microseconds(1'000'000 / 60 / speed);
        std::this_thread::sleep_until(_next);
    }

    std::string _board;
    int _number;
    TestStage _stage;
    RealTime::time_point _start = RealTime::now();
    // Declared after _start, since members are initialised in that order.
    RealTime::time_point _next = _start;
    Hand _hand{[this] { Frame(); }};
};

// What each of four games has to say at its end.
std::vector<std::string> PlayAll(std::string (Game::*play)())
{
    const TemporaryFolder board;
    const FarServices services;
    // The services outlive this call and are killed when PlayAll returns, after the answers are
    // in.
    return RunProcesses(
        4,
        [&](int number) -> std::string {
            try {
                return (Game(services, board.path, number).*play)();
            } catch (const std::exception& error) {
                // An exception becomes the game's answer, so the comparison in the test shows its
                // text.
                return error.what();
            }
        },
        [](double) {});
}

}

TEST(FriendsProcesses, FindEachOtherAndGoOnWithoutOneThatDied)
{
    // Three answers from four games: the killed one gives none.
    EXPECT_EQ(PlayAll(&Game::Play), (std::vector<std::string>{"3", "3", "3"}));
}

TEST(FriendsProcesses, MeetStrangersAndStandAtHomeWithoutTheirHost)
{
    EXPECT_EQ(PlayAll(&Game::MeetStrangers), (std::vector<std::string>{"4", "4", "4"}));
}
