/*
 * Jumps to menus by scene type and argument, and checks which menu is open afterwards and what it
 * can read there. The argument waits in the game state's SceneParameter until it is read. A jump
 * is a stream that has to be run, and one that is asked for while another is under way is passed
 * over. Links from outside are checked at the end, with the question they put to the player.
 */
#include <gtest/gtest.h>

#include "engine/app/links.h"
#include "game/state/gv.h"
#include "game/ui/deep_link_manager.h"
#include "game/ui/menu_transition_controller.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

// Counts what it fetched before it was shown.
class PlainMenu : public Component, public ILoadableMenu {
public:
    using ILoadableMenu::Load;
    Stream<Unit> Load() override { return ReturnUnit(); }
    Stream<LoadList> GetPreLoaders() override
    {
        // Deferred, so the count rises when the loader is run and not when the list is made.
        return Return(LoadList{Defer([this] { return ++fetched, ReturnUnit(); })});
    }
    int fetched = 0;
};
FIELDS(PlainMenu)

namespace {

struct Jumps : testing::Test {
    TestStage stage;
    std::string Jump(SceneType type, const std::string& parameter)
    {
        stage.Run(SceneParameter::ChangeTargetScene(type, parameter));
        // Leaves inactive menus out, so the first one found is the one that is open.
        for (const auto& menu : stage.World().FindAll<PlainMenu>(false)) return menu->Self().Name();
        return "";
    }
    Jumps()
    {
        for (const auto* name : {"Home", "Character", "Mission", "Quest", "Shop", "Challenge", "Option"}) {
            auto& menu = stage.World().NewEntity(std::string("Menu_") + name);
            menu.Add<PlainMenu>();
            menu.SetActive(std::string(name) == "Home");
        }
    }
};

}

TEST_F(Jumps, OpenTheirMenuAndLeaveItOneArgument)
{
    auto& state = gv::Instance().SceneParameter;
    EXPECT_EQ(Jump(SceneType::Quest, "QST1"), "Menu_Quest");
    EXPECT_EQ(stage.World().FindAll<PlainMenu>(false).front()->fetched, 1);
    EXPECT_EQ(state.GetQuestID(), "QST1");
    // Reading uses the argument up, so a second read finds it empty.
    EXPECT_EQ(state.GetQuestID(), "");
    EXPECT_EQ(Jump(SceneType::CharacterList, ""), "Menu_Character");
    EXPECT_EQ(state.GetCharacterSceneParameter(), CharacterSceneEnum::CharacterList);
    EXPECT_EQ(Jump(SceneType::Shop, ""), "Menu_Shop");
    EXPECT_FALSE(state.IsShopCategoryIDAvailable());
    EXPECT_EQ(Jump(SceneType::Mission, "3"), "Menu_Mission");
    EXPECT_EQ(state.GetMissionSceneParameter(), MissionSceneEnum::Achievement);
    // Text that isn't a number falls back to Daily and is used up all the same.
    Jump(SceneType::Mission, "abc");
    EXPECT_EQ(state.GetMissionSceneParameter(), MissionSceneEnum::Daily);
    EXPECT_FALSE(state.IsMissionSceneParameterAvailable());
    EXPECT_EQ(Jump(SceneType::ChallengeEvent, ""), "Menu_Challenge");
    EXPECT_EQ(Jump(SceneType::Option, SceneParameter::Option_Data), "Menu_Option");
    EXPECT_EQ(state.GetOptionParameter(), "Data");
    // A type that belongs to no menu leads home.
    EXPECT_EQ(Jump(SceneType{4711}, "x"), "Menu_Home");
}

TEST_F(Jumps, OneAtATimeAndAgainAfterAFailure)
{
    // Started but not waited for, so the second jump comes in the middle of it and must leave no
    // argument behind.
    SceneParameter::ChangeTargetScene(SceneType::Quest, "first").Subscribe().AddTo(stage);
    stage.Run(SceneParameter::ChangeTargetScene(SceneType::Shop, "second"));
    EXPECT_FALSE(gv::Instance().SceneParameter.IsShopCategoryIDAvailable());
    stage.Pass(1s);
    // There is no Menu_Friend, so this throws. The jump after it shows that a failure doesn't
    // block the way for good.
    EXPECT_THROW(Jump(SceneType::Friend, "no such menu here"), KeyNotFoundException);
    EXPECT_EQ(Jump(SceneType::Shop, "third"), "Menu_Shop");
}

TEST_F(Jumps, InvitationsFromOutsideAskBeforeTheyLeadAway)
{
    stage.World().LoadScene("Home", LoadMode::Single, [] {});
    auto& links = Own<Links>();
    // Set before the manager is first asked for. The code is held while the question is open, and
    // "No" clears it.
    links.launch = "skyvault://inviteteam?ABCDEFG";
    auto& manager = DeepLinkManager::Instance();
    EXPECT_EQ(manager.InviterTeamCode, "ABCDEFG");
    stage.Pass(0.5s);
    stage.hand.Tap("No");
    stage.Pass(0.5s);
    EXPECT_EQ(manager.InviterTeamCode, "");
    // An unknown command, a malformed code and a foreign scheme: each is dropped without a
    // question.
    for (const auto* link : {"skyvault://delete?ABCDEFG", "skyvault://inviteteam?../../x", "https://example.com"}) {
        links.opened.OnNext(link);
        EXPECT_EQ(manager.InviterTeamCode, "") << link;
    }
    stage.Pass(0.5s);
    EXPECT_FALSE(stage.World().FindByName("MessageBox"));
    EXPECT_EQ(stage.World().ActiveScene().Name(), "Home");
}
