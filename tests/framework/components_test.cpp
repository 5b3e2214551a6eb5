/*
 * Checks the life of components and entities: unique components, waking and starting, delayed
 * destruction, survival of a scene change, loaders and child lists. Entities are made in the
 * stage's world and looked up by name or held in a Ref, which turns false once its object is gone.
 * Destroying takes effect with a later frame, so the tests let frames pass before they look.
 */
#include <gtest/gtest.h>

#include "framework/app/entities.h"
#include "framework/app/object_lives.h"
#include "framework/app/scenes.h"
#include "framework/app/unique_component.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace Brindle;

namespace sample {

// The full name with its namespace appears in the made entity's name and in the log lines, so
// moving this type changes the expected texts.
struct Only : UniqueComponent<Only> {};
FIELDS(Only)

struct Plain : BrindleBehaviour {};
FIELDS(Plain)

struct Deaf : BrindleBehaviour {
    // Overrides the base without calling it, so the component never learns that it was created and
    // IsAwaked stays false.
    void OnCreate() override {}
};
FIELDS(Deaf)

struct Components : testing::Test {
    TestStage stage{EngineSettings{.content = "tests/framework/content"}};
    LogLines log;
    Ref<Entity> Find(const char* name) { return stage.World().FindByName(name); }
};

}

using namespace sample;

TEST_F(Components, AUniqueOneIsFoundOrMadeAndKnownAsLongAsItLives)
{
    // TryInstance only looks; Instance makes what is missing and says so in the log.
    EXPECT_FALSE(Only::TryInstance());
    auto& made = Only::Instance();
    EXPECT_EQ(made.Self().Name(), "sample::Only");
    EXPECT_EQ(log.Last(), "sample::Only が見つかりませんでしたので生成します。");
    EXPECT_EQ(&Only::Instance(), &made);
    EXPECT_EQ(log.lines.size(), 1u);

    made.Destroy();
    stage.Frame();
    EXPECT_EQ(log.Last(), "UniqueComponent::OnDestory: UniqueComponent が破棄されました。(Component=sample::Only)");

    auto& asleep = stage.World().NewEntity("asleep");
    asleep.SetActive(false);
    // An inactive component counts too: it is found ahead of the active second one, and no third
    // is made.
    const Ref<Only> first = asleep.Add<Only>();
    stage.World().NewEntity("second").Add<Only>();
    EXPECT_EQ(&Only::Instance(), first.Get());
    EXPECT_EQ(log.Last(),
              "sample::Only のインスタンスが2つ以上見つかりました。\n"
              "意図した動作であればこのメッセージは無視してください。");
    EXPECT_EQ(Only::TryInstance(), first);
    // One line each for making, destroying and finding two. The repeated Instance and the
    // TryInstance calls have added none.
    EXPECT_EQ(log.lines.size(), 3u);
}

TEST_F(Components, KnowHowFarTheyAreAndEndTheirObject)
{
    const Ref<Plain> plain = stage.World().NewEntity("plain").Add<Plain>();
    EXPECT_TRUE(plain->IsAwaked());
    // Waking happens within Add, starting only with the next frame.
    EXPECT_FALSE(plain->IsStarted());
    stage.Frame();
    EXPECT_TRUE(plain->IsStarted());
    EXPECT_FALSE(stage.World().NewEntity("deaf").Add<Deaf>()->IsAwaked());

    plain->Destroy(2.5f);
    // 2.4 s fall just short of the 2.5 s delay, and 0.2 s more go past it.
    stage.Pass(2.4s);
    EXPECT_TRUE(plain);
    stage.Pass(0.2s);
    EXPECT_FALSE(plain);
}

TEST_F(Components, SayHowLongTheirObjectLives)
{
    stage.World().NewEntity("short").Add<DestroyOnStart>();
    stage.World().NewEntity("long").Add<DontDestroyOnLoad>();
    stage.World().NewEntity("usual");
    stage.Frame();
    EXPECT_FALSE(Find("short"));

    std::string loaded;
    SceneController::OnSceneLoaded()
        .Subscribe([&](const SceneController::SceneLoadedResult& result) { loaded += result.scene; })
        .AddTo(stage);
    stage.Run(SceneController::LoadSceneAsync("Sample"));
    EXPECT_EQ(loaded, "Sample");
    EXPECT_TRUE(Find("long"));
    EXPECT_FALSE(Find("usual"));
    EXPECT_TRUE(Find("Sign"));
}

TEST_F(Components, LoadersMakeWhatIsMissingAndSomeTakeItAlong)
{
    const Ref<Entity> sky(&stage.World().NewEntity("Sky"));
    auto& loader = Instantiate("Loader");
    EXPECT_TRUE(Find("Music"));
    // The loader wants a Sky as well, but one is there already and is not doubled.
    EXPECT_EQ(stage.World().FindAllByName("Sky"), std::vector{sky});
    EXPECT_TRUE(Find("Cloud"));
    loader.Destroy();
    stage.Frames(2);
    EXPECT_TRUE(Find("Music"));
    EXPECT_FALSE(Find("Cloud"));
    // Sky goes along with the loader although the loader did not make it, while Music stays.
    EXPECT_FALSE(sky);
}

TEST_F(Components, ChildrenAreListedInOrderAndDestroyedTogether)
{
    auto& list = stage.World().NewEntity("list");
    for (const char* name : {"a", "b", "c"}) stage.World().NewEntity(name, &list);
    stage.World().NewEntity("deep", &GetChild(list, 1));
    std::string names;
    for (const auto& child : GetChildren(list)) names += child->Name();
    for (const auto& child : GetChildren(list, true)) names += child->Name();
    // The first list holds direct children only, abc. The second goes down into each child before
    // the next, so deep follows b: abdeepc.
    EXPECT_EQ(names, "abcabdeepc");
    EXPECT_THROW(GetChild(list, 3), IndexOutOfRangeException);
    EXPECT_THROW(GetParent(list), NullReferenceException);
    EXPECT_EQ(&GetRoot(*Find("deep")), &list);

    DestroyChildren(list);
    // The children are only marked here; they still count until the frame has passed.
    EXPECT_EQ(GetChildCount(list), 3u);
    stage.Frame();
    EXPECT_EQ(GetChildCount(list), 0u);
}

TEST(Records, StandUnderTheirID)
{
    const auto all = ToDictionary(std::vector<RecordObject>{{.ID = "b"}, {.ID = "a", .Disable = true}});
    EXPECT_TRUE(all.at("a").Disable);
    // Two records with one ID are refused, so neither silently replaces the other.
    EXPECT_THROW(ToDictionary(std::vector<RecordObject>{{.ID = "a"}, {.ID = "a"}}), ArgumentException);
}
