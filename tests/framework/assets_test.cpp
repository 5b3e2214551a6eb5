/*
 * Checks who keeps loaded assets alive, how templates become entities, and that scenes change one
 * at a time. Loads and transitions are streams, so a test either runs one to its end with
 * stage.Run or subscribes and lets frames pass. The asset manager and the scene controller are
 * reached through static calls, so what one step leaves in them is what the next step finds.
 * Failures come out of stage.Run as exceptions.
 */
#include <gtest/gtest.h>

#include "framework/app/scenes.h"
#include "framework/assets/catalog_assets_manager.h"
#include "framework/assets/ref_countable_entity.h"
#include "framework/assets/template_factory.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace Brindle;

namespace {

struct Assets : testing::Test {
    TestStage stage{EngineSettings{.content = "tests/object/content"}};
    LogLines log;
};

}

TEST_F(Assets, AreHeldByTheManagerAndByWhoUsesThem)
{
    auto& assets = GlobalCatalogAssetsManager::Assets();
    // Making the stream stores nothing under the name: Get still finds no key. The failed load
    // shows only when the stream is run.
    const auto load = assets.LoadAssetAsObservable<std::string>("Telop.template");
    EXPECT_THROW((void)assets.Get<std::string>("Telop.template"), KeyNotFoundException);
    EXPECT_THROW(stage.Run(load), IOException);
    stage.Run(assets.LoadAssetAsObservable<Entity>("Telop"));
    // The asset is there, but as an Entity; asking for another type is a different error from
    // asking for an unknown name.
    EXPECT_THROW((void)assets.Get<std::string>("Telop"), InvalidCastException);
    const auto mine = assets.Get<Entity>("Telop");
    // Clearing drops the manager's hold only. The handle in mine keeps the entity usable, and
    // releasing a name that is no longer held just writes a log line.
    GlobalCatalogAssetsManager::Clear();
    EXPECT_FALSE(assets.Has("Telop"));
    EXPECT_EQ(mine->Name(), "Telop");
    GlobalCatalogAssetsManager::Release("Telop");
    EXPECT_EQ(log.Last(), "CatalogAssetManager::Release: Not found (address or label=Telop)");
}

TEST_F(Assets, ArriveAlsoWhenWhoWasToHoldThemHasGone)
{
    auto pool = std::make_unique<CatalogAssetsManager>();
    Asset<Entity> arrived;
    pool->LoadAssetAsObservable<Entity>("Telop").Subscribe([&](const auto& asset) { arrived = asset; }).AddTo(stage);
    // The manager goes while the load is still under way. The subscription belongs to the stage,
    // so the asset is delivered all the same.
    pool.reset();
    stage.Frames(2);
    EXPECT_EQ(arrived->Name(), "Telop");
}

TEST_F(Assets, TemplatesBecomeObjectsWithTheNameAndStateAskedFor)
{
    auto& one = TemplateFactory::Clone("Telop", {.name = "Mine", .active = false});
    EXPECT_EQ(one.Name(), "Mine");
    EXPECT_FALSE(one.IsActive());
    EXPECT_THROW(TemplateFactory::Clone("Nothing"), ArgumentException);

    auto& first = TemplateFactory::Unique(*FindTemplate("Telop"));
    EXPECT_EQ(&TemplateFactory::Unique(*FindTemplate("Telop")), &first);
    // Unique hands out the same entity as long as that one is active; once it is switched off, the
    // next call gives another.
    first.SetActive(false);
    EXPECT_NE(&TemplateFactory::Unique(*FindTemplate("Telop")), &first);

    Ref<Entity> late;
    TemplateFactory::CloneAsync("Telop").Subscribe([&](const auto& made) { late = made; }).AddTo(stage);
    // Nothing is delivered within the subscribing call itself; the clone comes with the following
    // frames.
    EXPECT_FALSE(late);
    stage.Frames(2);
    EXPECT_EQ(late->Name(), "Telop");
}

TEST_F(Assets, CountedEntitiesGoWithTheLastReference)
{
    const Ref<Entity> overlay(&stage.World().NewEntity("overlay"));
    overlay->Add<RefCountableEntity>();
    const auto first = AddRef(*overlay), second = AddRef(*overlay);
    first.Dispose();
    // Disposing a reference twice must count once. Otherwise the count would fall from two to zero
    // here and the overlay would vanish while second still holds it.
    first.Dispose();
    stage.Frame();
    EXPECT_TRUE(overlay);
    second.Dispose();
    stage.Frame();
    EXPECT_FALSE(overlay);
}

TEST_F(Assets, ScenesChangeOneAtATime)
{
    {
        // A transition that is made and dropped without being run must give its turn back, or the
        // next one would be refused.
        const auto forgotten = SceneTransitionController::Transition("Sample");
    }
    auto first = SceneTransitionController::Transition("Sample");
    // The turn is taken when the transition is made, not when it is run: first has not started yet
    // and already shuts out another.
    EXPECT_THROW(stage.Run(SceneTransitionController::Transition("Sample")), InvalidOperationException);
    EXPECT_TRUE(SceneTransitionController::IsInTransition());
    stage.Run(first);
    EXPECT_EQ(stage.World().ActiveScene().Name(), "Sample");
    EXPECT_FALSE(SceneTransitionController::IsInTransition());

    const auto second = SceneTransitionController::Transition("Sample");
    first = {};  // its change is over, and says nothing of the second
    EXPECT_TRUE(SceneTransitionController::IsInTransition());
    stage.Run(second);

    struct Quiet : NormalTransition {
        // An empty Leave ends the change before the scene is loaded, so the missing scene raises
        // no error below. With the default transition it does.
        Stream<Unit> Leave() override { return {}; }
    };
    stage.Run(SceneTransitionController::Transition("Missing", std::make_shared<Quiet>()));
    EXPECT_THROW(stage.Run(SceneTransitionController::Transition("Missing")), IOException);
    EXPECT_FALSE(SceneTransitionController::IsInTransition());
}

TEST_F(Assets, WhateverBecomesOfAChangeOfSceneTheScreenIsUncovered)
{
    // Counts the covers that are down: Leave adds one and Entry takes it off, each a frame later.
    // Zero at the end means Entry has made up for Leave, also after a failed load.
    struct Curtain : ITransition {
        int covers = 0;
        Stream<Unit> Leave() override
        {
            return NextFrame().Do([this](Unit) { ++covers; });
        }
        Stream<Unit> Entry() override
        {
            return NextFrame().Do([this](Unit) { --covers; });
        }
    };
    const auto curtain = std::make_shared<Curtain>();
    EXPECT_THROW(stage.Run(SceneTransitionController::Transition("Missing", curtain)), IOException);
    EXPECT_EQ(curtain->covers, 0);

    // Who asked for it ends with the old scene.
    auto& button = stage.World().NewEntity("Button");
    // The subscription hangs on an entity of the old scene and ends with it halfway. The change
    // must still finish, lift the cover and free the turn.
    SceneTransitionController::Transition("Sample", curtain).Subscribe().AddTo(button);
    stage.Frames(10);
    EXPECT_EQ(stage.World().ActiveScene().Name(), "Sample");
    EXPECT_EQ(curtain->covers, 0);
    EXPECT_FALSE(SceneTransitionController::IsInTransition());
}
