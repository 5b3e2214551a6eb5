/*
 * Drives the MenuTransitionController through five simple menus and checks which one is active and
 * where the way back leads. A transition finds its menu by name, waits for the stream from its
 * Load, then shows it and remembers the one before. The tests control that stream, so a load can
 * succeed, fail, bring nothing or stay open. The controller keeps its history between calls, and
 * going Home clears it.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/resource_load_view.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

// A menu that loads as the test wants it.
class AnyMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    using ILoadableMenu::Load;
    Stream<Unit> Load() override { return loading; }
    Stream<Unit> Load(const TransitionData& data) override
    {
        // Kept so that a test can see which data came with the transition.
        given = data.Data;
        return loading;
    }
    // Counts how often the menu is begun, which tells a fresh start from a mere return.
    void OnEnable() override { ++begun; }
    // Returned by both forms of Load. By default it delivers at once, so a transition doesn't
    // wait.
    Stream<Unit> loading = ReturnUnit();
    std::map<std::string, std::string> given;
    int begun = 0;
};
FIELDS(AnyMenu)

namespace {

struct Menus : testing::Test {
    TestStage stage;
    std::map<std::string, Ref<AnyMenu>> menus;
    Menus()
    {
        for (const auto* name : {"Home", "Quest", "DeckSelect", "TeamDetailInformation", "Mail"}) {
            auto& root = stage.World().NewEntity(std::string("Menu_") + name);
            Instantiate("Templates/UI/Menu", &root).SetActive(true);
            menus[name] = root.Add<AnyMenu>();
            // Home alone starts active, which makes it the menu that the first transition leaves.
            root.SetActive(std::string(name) == "Home");
        }
    }
    MenuTransitionController& Controller() { return MenuTransitionController::Instance(); }
    void Open(std::initializer_list<const char*> names)
    {
        for (const auto* name : names) stage.Run(Controller().Transition(name));
    }
    // Joins the names of the active menus without a gap. If two were active at once, a text such
    // as "HomeQuest" would fail the comparison.
    std::string Shown()
    {
        std::string shown;
        for (const auto& [name, menu] : menus) {
            if (menu->Self().IsActive()) shown += name;
        }
        return shown;
    }
    // Where the back button leads, again and again.
    std::string WayBack()
    {
        std::string way = Shown();
        for (;;) {
            try {
                stage.Run(Controller().BackTransition());
            } catch (const InvalidOperationException&) {
                // The exception for an empty history is what ends the loop. The history is used up
                // by then, and the oldest menu stays open.
                return way;
            }
            way += " < " + Shown();
        }
    }
};

}

TEST_F(Menus, RememberTheWayBack)
{
    Open({"Quest", "DeckSelect", "TeamDetailInformation"});
    EXPECT_EQ(WayBack(), "TeamDetailInformation < DeckSelect < Quest < Home");

    // Going back to a visited menu drops what came after it: from TeamDetailInformation to Quest
    // leaves Quest < Home. A target that isn't behind the present menu leads to the oldest one,
    // and that holds for the present menu itself too.
    const struct {
        const char* to;
        const char* way;
    } returns[] = {{"DeckSelect", "DeckSelect < Quest < Home"},
                   {"Quest", "Quest < Home"},
                   {"Home", "Home"},
                   {"Mail", "Home"},  // never visited: the oldest
                   {"TeamDetailInformation", "Home"}};
    for (const auto& [to, way] : returns) {
        // Starts with Home, which clears what the case before has left.
        Open({"Home", "Quest", "DeckSelect", "TeamDetailInformation"});
        stage.Run(Controller().BackTransitionTo(to));
        EXPECT_EQ(WayBack(), way) << to;
    }
    Open({"Quest", "DeckSelect", "Home"});
    EXPECT_EQ(WayBack(), "Home");
}

TEST_F(Menus, BeginAnewWhenOpenedAnewButNotOnTheWayBack)
{
    auto& quest = *menus["Quest"];
    // Building the fixture may already have enabled the menu, so the count starts here.
    quest.begun = 0;
    // A load that delivers twice must still begin the menu only once.
    quest.loading = FromList<Unit>({{}, {}});
    Open({"Quest"});
    EXPECT_EQ(quest.begun, 1);
    quest.loading = ReturnUnit();
    // Opening the menu that is already open begins it anew and adds a step to the history. One
    // step back is therefore Quest again, but without another beginning.
    Open({"Quest"});
    EXPECT_EQ(quest.begun, 2);
    stage.Run(Controller().BackTransition());
    EXPECT_EQ(Shown(), "Quest");
    EXPECT_EQ(quest.begun, 2);
}

TEST_F(Menus, StayWhereTheyAreWhenTheNextOneFails)
{
    Open({"Quest"});
    menus["Mail"]->loading = Throw<Unit>(TimeoutException("no network"));
    EXPECT_THROW(stage.Run(Controller().Transition("Mail")), TimeoutException);
    EXPECT_THROW(stage.Run(Controller().Transition("Mail", ResourceLoadView::AsTransition())), TimeoutException);
    // Names are matched with their case, so "quest" is unknown.
    EXPECT_THROW(stage.Run(Controller().Transition("quest")), KeyNotFoundException);
    // Checked after the failures: a load view that stayed up would cover the menu the player is
    // still on.
    EXPECT_FALSE(ResourceLoadView::Instance().IsLoading());
    // A stream that brings no value ends the transition without a change. Mail is not entered, the
    // load view goes, and the way back is still Quest < Home.
    menus["Mail"]->loading = {};
    stage.Run(Controller().Transition("Mail", ResourceLoadView::AsTransition()));
    EXPECT_FALSE(ResourceLoadView::Instance().IsLoading());
    EXPECT_EQ(WayBack(), "Quest < Home");
}

TEST_F(Menus, TheLaterOfTwoChangesWins)
{
    Subject<Unit> slow;
    menus["Quest"]->loading = slow;
    // Left waiting for its load while the next transition runs to its end.
    Controller().Transition("Quest").Subscribe().AddTo(stage);
    stage.Run(Controller().Transition("Mail", {{{"ID", "7"}}}));
    EXPECT_EQ(menus["Mail"]->given["ID"], "7");
    // Quest finishes too late: it must neither replace Mail nor enter the way back.
    slow.OnNext();
    EXPECT_EQ(WayBack(), "Mail < Home");
}

TEST_F(Menus, TheScreenIsShownAgainWhenTheSceneGoesMeanwhile)
{
    Subject<Unit> slow;
    menus["Quest"]->loading = slow;
    // Bound to the life of Home, which ends with its scene. `slow` never delivers here, so the
    // disposal of the transition itself has to lift the load view.
    Controller().Transition("Quest", ResourceLoadView::AsTransition()).Subscribe().AddTo(menus["Home"]->life);
    stage.Pass(1s);
    EXPECT_TRUE(ResourceLoadView::Instance().IsLoading());
    stage.World().LoadScene("Title", LoadMode::Single, [] {});
    stage.Pass(1s);
    EXPECT_FALSE(ResourceLoadView::Instance().IsLoading());
}

TEST_F(Menus, TheirFrameLeadsBackAndHome)
{
    Open({"Quest", "Mail"});
    stage.hand.Shoot("build/menu_frame.png");
    stage.hand.Tap("BackButton");
    EXPECT_EQ(Shown(), "Quest");
    // Mail is opened again so that the home button is pressed with Quest still in the history,
    // which it must clear.
    Open({"Mail"});
    stage.hand.Tap("HomeButton");
    EXPECT_EQ(WayBack(), "Home");
}
