/*
 * Lets four players run quest after quest in one process and checks that memory, the services'
 * database and the error log stay within bounds. Spend sets the quest, gets everybody ready, plays
 * the run with automatic runners and brings the team together again. In every third run one player
 * is killed on the way and started anew afterwards.
 */
#include <algorithm>
#include <filesystem>

#include "engine/core/log.h"
#include "game/result/quest_result_params.h"
#include "tests/coop/a_team.h"
#include "tools/journey/habits.h"
#include "tools/runner/runner.h"

// Four friends spend an evening together, and run as people do. Now and then one of them is lost, as when a phone's
// battery is empty, and starts again.

using namespace Orvane;
using tools::Hand;
using tools::MegabytesInUse;

namespace {

class AnEvening : public ATeam {
protected:
    AnEvening()
    {
        // The services get a folder of their own on disk, whose file is measured at the end. This
        // must happen before anybody is gathered and connects to them.
        data = folder.path;
        services = std::make_shared<service::Services>(Settings(content, folder.path));
        Gather(4);
        MakeWithAll();
    }
    // The sink in use writes into this object, so the former one is put back before the members
    // are gone.
    ~AnEvening() override { engine::SetLogSink(_log); }

    void Spend(int runs)
    {
        constexpr const char* quests[] = {"QST1001001", "QST6003001", "QST3001001",
                                          "QST6001001", "QST6002001", "QST6004101"};  // of each kind
        double atFirst = 0;
        for (int run = 0; run < runs; ++run) {
            As(0, [&](Hand&) {
                const auto quest = gv::Instance().GetQuestByID(quests[run % std::size(quests)]);
                gv::Instance().SelectedTeamQuest = quest;
                gv::Instance().SelectedQuestProperty.Set(quest);
            });
            Pass(1);
            GetReady();
            std::optional<std::size_t> lost;
            // Run 1 loses guest 2, run 4 the host, run 7 the guest again.
            if (run % 3 == 1) lost = run % 2 ? 2 : 0;  // a guest, and the next time the host
            PlayRun(run, lost);
            // Must come before the way back, as it looks for the result on the screens.
            Tell(run);
            // An empty optional isn't equal to 0, so a run without a loss takes the way back as
            // well.
            lost == 0 ? ReadAndGoHome() : ComeBack();
            if (lost) StartAgain(*lost);
            // Measured after the first run, so that what is loaded just once doesn't count as
            // growth.
            if (atFirst == 0) atFirst = MegabytesInUse();
            EXPECT_LT(MegabytesInUse(), atFirst + 20) << "after run " << run + 1;
        }
        EXPECT_LT(std::filesystem::file_size(folder.path + "/services.sqlite"), players.size() * 5'000'000);
        EXPECT_EQ(_errors, "");
    }

private:
    void PlayRun(int number, std::optional<std::size_t> lost)
    {
        std::vector<tools::Runner> runners;
        for (std::size_t who = 0; who < players.size(); ++who) {
            // Each runner gets a number of its own in every run: player 2 in run 1 has 4 * 1 + 2 =
            // 6.
            runners.emplace_back(tools::RunnerSkill::Of("average"), players.size() * number + who);
        }
        // Spreads the moment of the loss over 5 to 54 seconds: 18 in run 1, 7 in run 4.
        double untilLoss = 5 + 13 * number % 50;
        const auto runs = [&](std::size_t who) {
            bool isRunning = true;
            As(who, [&](Hand&) {
                const auto& world = World::Current();
                isRunning = !world.FindByName("ResultMenu") && !world.FindByName("MessageBox");
                const auto run = RunCoordinator::TryInstance();
                if (isRunning && run && run->IsInGame()) runners[who].Tick();
            });
            return isRunning;
        };
        for (double left = 500; left > 0; left -= frame, Frame()) {
            // A killed player's entry is empty, which keeps him from being killed twice and from
            // being counted below.
            if (lost && (untilLoss -= frame) < 0 && players[*lost]) Kill(*lost);
            int running = 0;
            for (std::size_t who = 0; who < players.size(); ++who) running += players[who] && runs(who);
            if (running == 0) return;
        }
        throw engine::TimeoutException("the run doesn't end");
    }

    void StartAgain(std::size_t who)
    {
        players[who] = std::make_unique<Player>(*this, names[who]);
        As(who, [](Hand& hand) {
            engine::LoadSceneFile("Startup");
            hand.Tap("TapToStart", 20);
            hand.WaitFor("Menu_Home", 20);
            hand.WaitUntilGone("RaycastBlock");
            hand.Wait(3);
        });
        // Without its host the old team is gone and a new one is made with all; a guest returns to
        // the existing one by its code.
        who == 0 ? MakeWithAll() : EnterByCode(who);
    }

    void ReadAndGoHome()
    {
        AsAll([](Hand& hand) {
            hand.Expect("ホストとの通信が切断されました", "MessageBox/Message");
            hand.Tap("MessageBox/OK");
            hand.WaitFor("Menu_Home");
            hand.WaitUntilGone("RaycastBlock");
        });
    }

    void Tell(int run)
    {
        std::string told;
        AsAll([&](Hand&) {
            const auto& result = *gv::Instance().QuestResultParam;
            if (World::Current().FindByName("ResultMenu"))
                told = result.Quest->ID + (result.IsClear ? " won" : " lost");
        });
        std::printf("run %d: %s, %.1f MB\n", run + 1, told.empty() ? "its host was lost" : told.c_str(),
                    MegabytesInUse());
    }

    std::string _errors;
    // Declared after _errors, which it fills. It keeps the former sink for the destructor.
    engine::LogSink _log = engine::SetLogSink([this](engine::LogLevel level, std::string_view text) {
        if (level >= engine::LogLevel::Error) _errors += std::string(text) + "\n";
    });
};

}

TEST_F(AnEvening, LeavesNothingBehind) { Spend(3); }
// GoogleTest skips names with this prefix unless disabled tests are asked for.
TEST_F(AnEvening, DISABLED_LeavesNothingBehindHoweverLongItIs) { Spend(20); }
