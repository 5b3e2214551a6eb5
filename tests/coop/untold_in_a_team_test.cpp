/*
 * Lets a team of two win a run and checks that a player who is lost at the goal and starts the
 * game anew still gets the result, with the clear counted once. The fixture's constructor plays up
 * to the goal, so a test begins with the run already won.
 */
#include "game/result/quest_result_params.h"
#include "tests/coop/a_team.h"

using namespace Orvane;
using tools::Hand;

namespace {

class WinningTeam : public ATeam {
protected:
    WinningTeam()
    {
        data = folder.path;
        Gather(2);
        MakeWithAll();
        Choose();
        GetReady();
        AsAll([](Hand& hand) { hand.WaitFor("Display/Clock", 60); });
        AsAll([](Hand&) {
            auto& run = RunCoordinator::Instance();
            // Every hit fills the health up again, so the fight can't end the run before the goal.
            run.Events.DamageEvent.Subscribe([&run](const auto&) { run.Hp.Set(run.MaxHp.Value()); }).AddTo(run);
        });
        Await([] { return RunCoordinator::Instance().Complete.ClearTime > 0; }, 300);
    }
};

}

TEST_F(WinningTeam, GivesWhoIsLostAtTheGoalWhatItHasWon)
{
    Kill(1);
    // Takes the same place under the same name, but starts again from the title.
    players[1] = std::make_unique<Player>(*this, names[1]);
    As(1, [](Hand& hand) {
        engine::LoadSceneFile("Startup");
        hand.Tap("TapToStart", 20);
    });
    AsAll([](Hand& hand) {
        hand.WaitFor("ResultMenu", 60);
        const auto& state = gv::Instance();
        EXPECT_TRUE(state.QuestResultParam->IsClear);
        EXPECT_EQ(state.CurrentUser.Quest.QuestRecords.at(state.QuestResultParam->Quest->ID).ClearCount, 1);
    });
    As(1, [](Hand&) { EXPECT_EQ(gv::Instance().QuestResultParam->Participants.size(), 2u); });
}
