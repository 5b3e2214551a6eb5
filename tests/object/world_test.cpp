/*
 * Checks the life of entities and components: the order of their hooks, what hooks may do to the
 * world while it is calling them, and how cloning, scene changes and subscriptions follow. Each
 * Probe writes its mark and the hook's name into one shared diary, then runs the deed a test has
 * given it. Tests change the world, pass frames and compare the diary, which Said hands out and
 * empties. Log sinks and a count of living Probes show errors and leaks.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/core/log.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace sample {

// Global, because hooks of several classes write to it in turn; the fixture clears it so that no
// test sees the entries of another.
std::string diary;

class Probe : public Component {
public:
    // Counts construction against destruction, which shows whether a Probe was really freed and
    // not merely told of its end.
    static inline int living = 0;
    Probe() { ++living; }
    ~Probe() override { --living; }

    std::string Mark;
    Ref<Probe> Friend;
    std::vector<Ref<Entity>> Row;
    Function<void(Probe&, const char*)> at;  // what the test does inside a hook

protected:
    void Say(const char* hook)
    {
        // Written before the deed runs, so the hooks a deed sets off appear after the one that
        // caused them.
        diary += Mark + hook + " ";
        // The copy keeps the function alive while it runs, even if it clears `at` or destroys the
        // Probe that holds it.
        const auto deed = at;  // which may replace itself
        if (deed) deed(*this, hook);
    }
    void OnCreate() override { Say("create"); }
    void OnEnable() override { Say("enable"); }
    void OnStart() override { Say("start"); }
    void OnUpdate() override { Say("update"); }
    void OnDisable() override { Say("disable"); }
    void OnDestroy() override { Say("destroy"); }
};

class Early : public Component {
public:
    // Below the default, so its updates come before those of a Probe, whichever was made first.
    static constexpr int executionOrder = -10;

private:
    void OnStart() override { diary += "first "; }
    void OnUpdate() override { diary += "early "; }
    void OnLateUpdate() override
    {
        diary += "late ";
        throw InvalidOperationException("late");
    }
};

// Overrides no hook, for the check that such a class has none on record.
class Quiet : public Component {};

FIELDS(Probe, Mark, Friend, Row)
FIELDS(Early)
FIELDS(Quiet)

struct Hooks : testing::Test {
    Hooks() { diary.clear(); }
    TestStage stage;
    Probe& Make(const char* mark, Entity* parent = nullptr)
    {
        auto& entity = stage.World().NewEntity(mark, parent);
        // Switched off before the Probe is added, so that no hook runs until the mark and the deed
        // are set. The tests switch it on when they are ready.
        entity.SetActive(false);
        const auto probe = entity.Add<Probe>();
        probe->Mark = mark;
        return *probe;
    }
    std::string Said() { return std::exchange(diary, ""); }
};

}

using namespace sample;

TEST_F(Hooks, RunInTheirOrderAndOnlyWhileActive)
{
    auto& a = Make("a");
    auto& b = Make("b", &a.Self());
    // Active itself but under an inactive parent, so it stays silent until the parent wakes, and
    // then follows it.
    b.Self().SetActive(true);
    stage.Frame();
    EXPECT_EQ(Said(), "");
    a.Self().SetActive(true);
    EXPECT_EQ(Said(), "acreate aenable bcreate benable ");
    stage.Frame();
    EXPECT_EQ(Said(), "astart bstart aupdate bupdate ");
    a.SetEnabled(false);
    b.Self().SetActive(false);
    // Repeated on purpose: only the first call may bring a "disable".
    b.Self().SetActive(false);
    stage.Frame();
    EXPECT_EQ(Said(), "adisable bdisable ");
    a.SetEnabled(true);
    stage.Frame();
    // Enabling again brings no second create or start, and b stays off.
    EXPECT_EQ(Said(), "aenable aupdate ");
    const Ref<Probe> reference(&b);
    // Takes effect at the end of the frame, so a still gets one more update and the reference
    // holds until then. b was already off and is destroyed without another "disable".
    a.Self().Destroy();
    EXPECT_TRUE(reference);
    EXPECT_EQ(Said(), "");
    stage.Frame();
    EXPECT_EQ(Said(), "aupdate adisable adestroy bdestroy ");
    EXPECT_FALSE(reference);
    // Once ended, the reference is false but still set, which tells a lost target from one never
    // given; using it throws.
    EXPECT_TRUE(reference.IsSet());
    EXPECT_THROW((void)reference->Mark, NullReferenceException);
}

TEST_F(Hooks, MaySwitchAddAndDestroyInsideThemselves)
{
    auto& a = Make("a");
    a.at = [](Probe& self, const char* hook) {
        // The exchange clears the deed so that it acts once. Switched off inside its own enable,
        // the Probe gets neither start nor update.
        if (std::string(hook) == "enable" && std::exchange(self.at, {})) self.Self().SetActive(false);
    };
    a.Self().SetActive(true);
    stage.Frame();
    EXPECT_EQ(Said(), "acreate aenable adisable ");

    auto& b = Make("b");
    b.at = [this](Probe& self, const char* hook) {
        if (std::string(hook) != "update") return;
        self.at = {};
        // b ends in the middle of its own update and the deed goes on to make c. c wakes and
        // starts within this frame, but gets its first update in the next.
        self.Self().DestroyNow();
        Make("c").Self().SetActive(true);
    };
    b.Self().SetActive(true);
    stage.Frame();
    EXPECT_EQ(Said(), "bcreate benable bstart bupdate bdisable bdestroy ccreate cenable cstart ");
    stage.Frame();
    EXPECT_EQ(Said(), "cupdate ");
}

TEST_F(Hooks, MissNobodyWhenTheyChangeWhatIsWaking)
{
    auto& a = Make("a");
    for (const char* mark : {"b", "c", "d"}) Make(mark, &a.Self()).Self().SetActive(true);
    // A second Probe on the same entity as a, so it is waiting to be woken while a's create hook
    // runs.
    const auto beside = a.Self().Add<Probe>();
    beside->Mark = "z";
    a.at = [&](Probe&, const char* hook) {
        if (hook != std::string_view("create")) return;
        // Wakes z early, out of its turn. The diary must show it created and enabled once, with no
        // "disable" for the time before it was awake.
        beside->SetEnabled(false);
        beside->SetEnabled(true);
    };
    a.Self().Child(0).Get<Probe>()->at = [](Probe& self, const char* hook) {
        // b leaves the row during the walk over the children and c moves into its place; a walk
        // that simply went on to the next index would skip c.
        if (hook == std::string_view("enable")) self.Self().SetParent(nullptr);
    };
    a.Self().SetActive(true);
    EXPECT_EQ(Said(), "acreate zcreate zenable aenable bcreate benable ccreate cenable dcreate denable ");
}

// Whatever a hook does at its own end: each object ends once and is freed, and the world goes on.
TEST_F(Hooks, MayDoAnythingAtTheirOwnEnd)
{
    auto& world = stage.World();
    // Each deed is done by b, the second child, inside its own disable or destroy hook. Child(2)
    // is its sibling c, which is ending along with the rest.
    const std::pair<const char*, Function<void(Entity&)>> deeds[] = {
        {"switches on again", [](Entity& self) { self.SetActive(true); }},
        {"leaves", [](Entity& self) { self.SetParent(nullptr); }},
        {"leaves for a dying parent", [](Entity& self) { self.SetParent(&self.Root().Child(2)); }},
        {"moves to the end of its row", [](Entity& self) { self.SetSiblingIndex(9); }},
        {"stays over scenes", [](Entity& self) { self.KeepOverScenes(); }},
        {"ends at once", [](Entity& self) { self.DestroyNow(); }},
        {"ends all above it", [](Entity& self) { self.Root().DestroyNow(); }},
        {"grows", [&](Entity& self) { world.NewEntity("more", &self).Add<Probe>(), self.Add<Probe>(); }},
        {"leaves a copy", [&](Entity& self) { world.Clone(self).Get<Probe>()->Mark = "copy"; }},
        {"loads a scene", [&](Entity&) { world.LoadScene("other", LoadMode::Single, [&] { Make("o"); }); }},
        {"unloads its scene", [](Entity& self) { World::Current().UnloadScene(*self.Scene()); }},
    };
    // Four ways for the tree to end. With eleven deeds and two hooks this makes 88 rounds, and the
    // trace names the one that fails.
    const std::pair<const char*, Function<void(Entity&)>> ends[] = {
        {"at the frame's end", [](Entity& root) { root.Destroy(); }},
        {"at once", [](Entity& root) { root.DestroyNow(); }},
        {"its part first", [](Entity& root) { root.Child(0).Destroy(), root.Destroy(), root.Child(1).Destroy(); }},
        {"with its scene", [&](Entity&) { world.LoadScene("next", LoadMode::Single, [] {}); }},
    };
    for (const auto& [way, end] : ends) {
        for (const auto& [what, deed] : deeds) {
            for (const char* when : {"disable", "destroy"}) {
                SCOPED_TRACE(std::string(what) + " on " + when + ", ended " + way);
                world.LoadScene("second", LoadMode::Additive, [] {});
                auto& root = Make("r").Self();
                for (const char* mark : {"a", "b", "c", "d"}) Make(mark, &root).Self().SetActive(true);
                root.Child(1).Get<Probe>()->at = [&, deed = deed](Probe& self, const char* hook) {
                    // Acts only in the chosen hook and only once; without the exchange, a deed
                    // that brings the hook about again could repeat itself.
                    if (std::string_view(hook) == when && std::exchange(self.at, {})) deed(self.Self());
                };
                root.SetActive(true);
                end(root);
                stage.Frame();
                // Some deeds leave Probes behind, such as a copy or the object of a new scene.
                // They are ended here, so that the counts below can demand zero.
                for (const auto& left : world.FindAll<Probe>()) left->Self().Root().Destroy();
                stage.Frame();
                const auto said = Said();
                for (const char* mark : {"r", "a", "b", "c", "d"}) {
                    // Looks for the mark together with the hook, such as "bdestroy ", and then for
                    // a second one after it: each of the five must end exactly once. The copy of b
                    // gets a mark of its own so as not to count as b.
                    const auto first = said.find(std::string(mark) + "destroy ");
                    EXPECT_NE(first, std::string::npos) << mark;
                    EXPECT_EQ(said.find(std::string(mark) + "destroy ", first + 1), std::string::npos) << mark;
                }
                // The diary only proves that the hooks ran; these two prove that components and
                // entities are gone.
                EXPECT_EQ(Probe::living, 0);
                EXPECT_EQ(world.EntityCount(), 0u);
                world.LoadScene("clean", LoadMode::Single, [] {});
                stage.Frame();
            }
        }
    }
}

TEST_F(Hooks, FollowTheirOrderAndSurviveWhatTheyThrow)
{
    std::string errors;
    const auto sink = SetLogSink([&](LogLevel, std::string_view text) { errors += text; });
    Make("a").Self().SetActive(true);
    stage.World().NewEntity("e").Add<Early>();
    EXPECT_FALSE(ComponentTypeOf<Quiet>().hooks[1]);
    // An exception while drawing must be caught and logged like one from a hook.
    stage.Engine().AtDraw([] { throw InvalidOperationException("ink"); });
    stage.Frame();
    // The starts come in the order of making, a before e, while the updates follow executionOrder,
    // so "early" stands before "aupdate".
    EXPECT_EQ(Said(), "acreate aenable astart first early aupdate late ");
    SetLogSink(sink);
    // The sink adds no separator, so the two messages run into each other.
    EXPECT_EQ(errors, "sample::Early on e: InvalidOperationException: latedrawing: InvalidOperationException: ink");
}

TEST_F(Hooks, StartBeforeAnyOtherOfTheFrame)
{
    // Early throws in each late update, and that isn't what is tested here.
    const auto sink = SetLogSink([](LogLevel, std::string_view) {});
    NextFrame().Subscribe([this](Unit) { stage.World().NewEntity("e").Add<Early>(); }).AddTo(stage);
    stage.Frame();
    SetLogSink(sink);
    // Made within the frame, it has missed the updates, so "early" is absent; its start still
    // comes before its late update.
    EXPECT_EQ(Said(), "first late ");
}

TEST_F(Hooks, CloningPointsInsideTheCopy)
{
    auto& a = Make("a");
    auto& b = Make("b", &a.Self());
    b.Self().SetActive(true);
    auto& outside = Make("o");
    // One reference points inside the tree and one out of it: the first has to move to the copy,
    // the second has to stay with the original target.
    a.Friend = &b;
    b.Friend = &outside;
    a.Row = {&b.Self(), &a.Self()};
    a.Self().place.position = {1, 2, 3};

    auto& copy = stage.World().Clone(a.Self());
    const auto copied = copy.Get<Probe>();
    // The copy is switched off like its original, so cloning runs no hook.
    EXPECT_EQ(Said(), "");
    EXPECT_EQ(&copied->Friend->Self(), &copy.Child(0));
    EXPECT_EQ(copied->Friend->Friend, Ref<Probe>(&outside));
    EXPECT_EQ(copied->Row[1].Get(), &copy);
    EXPECT_EQ(copy.place.position, Vector3(1, 2, 3));
    copy.SetActive(true);
    EXPECT_EQ(Said(), "acreate aenable bcreate benable ");
    // a and b, a copy of each, and o. Inactive ones are counted too.
    EXPECT_EQ(stage.World().FindAll<Probe>().size(), 5u);
    // Both trees have an "a/b"; the one that is found belongs to the copy, the only active tree.
    EXPECT_EQ(stage.World().FindByName("a/b").Get(), &copy.Child(0));
}

TEST_F(Hooks, SceneChangesEndTheOldBeforeTheNewWakes)
{
    Make("old").Self().SetActive(true);
    auto& kept = Make("kept").Self();
    kept.SetActive(true);
    kept.KeepOverScenes();
    stage.Frame();
    Said();
    // Stops time before the scene changes, for the check of the scale at the end.
    SetTimeScale(0);
    stage.World().sceneUnloaded.Subscribe([](const std::string&) { diary += "unloaded "; }).AddTo(stage);
    stage.World().sceneLoaded.Subscribe([](const auto& e) { diary += "loaded:" + e.scene + " "; }).AddTo(stage);
    stage.World().LoadScene("next", LoadMode::Single, [this] {
        auto& first = Make("n1");
        first.at = [](Probe& self, const char* hook) {
            // The next one must wake all the same.
            if (hook == std::string_view("create")) self.Self().KeepOverScenes();
        };
        first.Self().SetActive(true);
        Make("n2").Self().SetActive(true);
    });
    // The old scene is gone and reported before anything new wakes, and the new one is reported
    // once all of it is awake. `kept` has nothing to say, as it neither ends nor wakes again.
    EXPECT_EQ(Said(), "olddisable olddestroy unloaded n1create n1enable n2create n2enable loaded:next ");
    stage.Frame();
    // All starts come before any update, even before that of the older `kept`.
    EXPECT_EQ(Said(), "n1start n2start keptupdate n1update n2update ");
    EXPECT_EQ(stage.World().ActiveScene().Name(), "next");
    EXPECT_EQ(Time().scale, 1);  // a pause has ended with what was paused
}

TEST_F(Hooks, MayLoadAnotherSceneWhileTheirsWakes)
{
    auto& world = stage.World();
    world.LoadScene("first", LoadMode::Single, [&] {
        auto& a = Make("a");
        a.at = [&](Probe&, const char* hook) {
            if (hook == std::string_view("create")) world.LoadScene("second", LoadMode::Single, [] {});
        };
        a.Self().SetActive(true);
        Make("b").Self().SetActive(true);
    });
    stage.Frame();
    // a was created but never enabled, so it ends without a "disable".
    EXPECT_EQ(Said(), "acreate adestroy ");  // b never came to life
    EXPECT_EQ(world.ActiveScene().Name(), "second");
    EXPECT_EQ(world.Scenes().size(), 1u);
    EXPECT_EQ(Probe::living, 0);
}

TEST_F(Hooks, FlowsAndStreamsEndWithTheirComponent)
{
    auto& a = Make("a");
    a.Self().SetActive(true);
    int ticks = 0;
    // Tied to a, so it stops counting when a ends. The next subscription is tied to the stage, as
    // it has to hear of that end.
    EveryFrame().Subscribe([&](Unit) { ++ticks; }).AddTo(a);
    a.Self().Destroyed().Subscribe([](Unit) { diary += "told "; }).AddTo(stage);
    // Runs only when somebody subscribes. That happens after a has ended, and then the count must
    // not rise any more.
    const auto late = a.Defer([&] { return Return(++ticks); });
    stage.Frames(2);
    a.Self().Destroy(0.1f);
    stage.Pass(1s);
    const int before = ticks;
    late.Subscribe().Detach();
    EXPECT_EQ(ticks, before);
    // Two frames and a tenth of a second give only a few ticks; a subscription that outlived a
    // would have counted through the whole second.
    EXPECT_LT(ticks, 12);
    EXPECT_NE(Said().find("told"), std::string::npos);
}

TEST(Transform, GoesBetweenWorldAndLocal)
{
    TestStage stage;
    auto& parent = stage.World().NewEntity("parent");
    auto& child = stage.World().NewEntity("child", &parent);
    parent.place.position = {10, 0, 0};
    parent.place.rotation = Quaternion::Euler(0, 0, 90);
    parent.place.scale = {2, 2, 0};
    child.place.position = {1, 0, 0};
    // The point (1, 0) is doubled to (2, 0), turned by 90 degrees to (0, 2) and moved by 10 to
    // (10, 2).
    EXPECT_LT(Distance(child.place.WorldPosition(), {10, 2, 0}), 1e-5f);
    // The scale of z is 0, so the way back can't divide by it and must still give a finite z.
    EXPECT_LT(Distance(parent.place.ToLocal({10, 2, 0}), {1, 0, 0}), 1e-5f);
    child.SetParent(nullptr);
    // Leaving the parent keeps the place in the world, so the local position takes over the old
    // world position.
    EXPECT_LT(Distance(child.place.position, {10, 2, 0}), 1e-5f);
    // An entity can't go below its own child, which would close a circle.
    EXPECT_THROW(parent.SetParent(&stage.World().NewEntity("below", &parent)), InvalidOperationException);
}
