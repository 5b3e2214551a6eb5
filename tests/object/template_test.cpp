/*
 * Loads objects and scenes from template files and checks how their components are filled. Values
 * come from the file, references it leaves out are bound by searching, and this is done before the
 * creation hook runs. Mistakes in a file go to the log, which the fixture collects, while the rest
 * of the object is still made. Scenes are loaded both in one go and spread over frames, with the
 * same result expected.
 */
#include "engine/object/template.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace sample {

class Caption : public Component {
public:
    std::string Text;
};

class Host : public Component {};

class Banner : public Component {
public:
    std::string Title = "none";
    float Speed = 1;
    Ref<Caption> Label;
    std::vector<Ref<Caption>> Row;
    Ref<Host> host;
    // Not listed in FIELDS, so no file can set it: only OnCreate does, and it stays false if the
    // references were bound too late.
    bool wiredBeforeCreation = false;
    const Ref<Entity>& Other() const { return other; }

private:
    void OnCreate() override { wiredBeforeCreation = Label && Row.size() == 2; }
    Ref<Entity> other;
};

FIELDS(Caption, Text)
FIELDS(Host)
FIELDS(Banner, Title, Speed, Label, Row, host, other)

struct Templates : testing::Test {
    // A relative path, so the tests have to run from the directory that contains `tests`.
    TestStage stage{EngineSettings{.content = "tests/object/content"}};
    std::vector<std::string> told;
    LogSink before = SetLogSink([this](LogLevel, std::string_view text) { told.emplace_back(text); });
    ~Templates() override { SetLogSink(before); }
};

}

using namespace sample;

TEST_F(Templates, BindTheReferencesThatTheirFileLeavesOut)
{
    const auto banner = stage.Clone<Banner>("Telop");
    EXPECT_EQ(banner->Title, "ようこそ");
    EXPECT_EQ(banner->Label->Text, "雲の上へ");
    ASSERT_EQ(banner->Row.size(), 2u);
    EXPECT_EQ(banner->Row[1]->Text, "二");
    EXPECT_EQ(banner->Other()->Name(), "Deep");
    // Nothing here provides a Host, so the reference stays empty, and the empty log below shows
    // that this is no complaint.
    EXPECT_FALSE(banner->host);
    EXPECT_TRUE(banner->wiredBeforeCreation);
    EXPECT_EQ(banner->Place().position.y, 40);
    EXPECT_EQ(told, std::vector<std::string>());
}

TEST_F(Templates, UseOthersAndChangeThem)
{
    auto& screen = Instantiate("Screen");
    const auto first = screen.Find("First")->Get<Banner>(), second = screen.Find("Second")->Get<Banner>();
    EXPECT_EQ(first->Title, "first");
    EXPECT_EQ(first->Label->Text, "changed");
    EXPECT_EQ(second->Label->Text, "deep");  // the one that was there, not another one beside it
    // Equal counts show that changing a nested part adjusted the existing one and added none.
    EXPECT_EQ(second->Self().GetAllInChildren<Caption>().size(), first->Self().GetAllInChildren<Caption>().size());
    EXPECT_EQ(first->Label->Self().Root().Name(), "Screen");
}

TEST_F(Templates, ScenesBringTheOnlyOneOfAClassToWhoAsksForIt)
{
    // Makes the scene piece by piece with a frame after each. Its objects must stay out of the
    // world's searches until Begin.
    const auto inFrames = [this] {
        SceneAhead scene("Sample");
        while (scene.MakeSome()) stage.Frame();
        EXPECT_FALSE(stage.World().Find<Banner>()) << "it hasn't begun";
        scene.Begin();
    };
    for (const Function<void()>& load :
         {Function<void()>([] { LoadSceneFile("Sample"); }), Function<void()>(inFrames)}) {
        // Clears away the scene of the round before, so that the two banners and the messages come
        // from this load alone.
        stage.World().LoadScene("Before", LoadMode::Single, [] {});
        told.clear();
        load();
        const auto banners = stage.World().FindAll<Banner>();
        ASSERT_EQ(banners.size(), 2u);
        EXPECT_EQ(banners[0]->host, stage.World().Find<Host>());
        // Needed beside the comparison above, which two empty references would pass as well.
        EXPECT_TRUE(banners[0]->host);
        ASSERT_FALSE(told.empty());
        EXPECT_NE(told.back().find("Missing"), std::string::npos);
    }
    SceneAhead("Sample").MakeSome();  // one that never begins leaves nothing
}

TEST_F(Templates, TellWhatIsDamagedAndServeWithTheRest)
{
    const auto banner = stage.Clone<Banner>("Damaged");
    EXPECT_EQ(banner->Title, "still here");
    // The value in the file was no number, so the default of the class remains.
    EXPECT_EQ(banner->Speed, 1);
    // The order counts: unknown keys, fields and components are told while the file is read,
    // references that find nothing only after that.
    const std::vector<std::string> expected = {
        "templates/Damaged:/Damaged: unknown key \"colour\"",
        "templates/Damaged:/Damaged: .Speed: expected a number",
        "templates/Damaged:/Damaged: unknown field \"Sped\" of sample::Banner",
        "templates/Damaged:/Damaged: there is no component \"Baner\"",
        "templates/Damaged:/Damaged.other: expected an object \"Nowhere\"",
        "templates/Damaged:/Damaged.Label: expected a sample::Caption on \"Below\"",
    };
    EXPECT_EQ(told, expected);
    // Here nothing usable is left, or the name leads out of the content, so these throw instead of
    // logging.
    EXPECT_THROW(Instantiate("Broken"), ArgumentException);
    EXPECT_THROW(Instantiate("../secret"), ArgumentException);
}
