/*
 * Feeds small articles in JSON to one LayoutViewer and checks the objects it builds. The first
 * value of a node names its kind, and the others count by position: text, size and alignment for
 * Text, or address, percentage of the width and alignment for Image. Open and Close nest what
 * stands between them into a section.
 */
#include "game/ui/layout_viewer.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/ui/common_sprite.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct Articles : testing::Test {
    TestStage stage;
    Ref<LayoutViewer> viewer = stage.Clone<LayoutViewer>("Templates/UI/LayoutViewer");
    // Takes the inside of a JSON array, so an empty string makes an article without nodes. The
    // viewer is kept between calls, so CreateLayout must also clear the former article.
    void Show(const std::string& nodes)
    {
        stage.Frames(2);
        stage.Run(viewer->CreateLayout(FromJson<LayoutData>(Json::Parse("{\"Layout\": [" + nodes + "]}"), "article")));
        stage.Frames(2);
    }
    // Writes labels as their text and other objects as their name with their children in brackets,
    // which makes nesting comparable as one line.
    static std::string Tree(const Entity& above)
    {
        std::string names;
        for (const auto* child : above.Children()) {
            // Destroyed objects can still be listed among the children for a while.
            if (child->IsDestroyed()) continue;
            const auto label = child->Get<Label>();
            names += (label ? label->Text() : child->Name() + "(" + Tree(*child) + ")") + " ";
        }
        return names;
    }
};

}

TEST_F(Articles, NestTheirSections)
{
    // The first Close has nothing to close and is ignored, as are the unknown kind and the empty
    // node. A bad colour still opens a section. Two Closes then lead back to the top, where "c"
    // lands.
    Show(R"({"Values": ["Close"]}, {"Values": ["Open", "#E3F1FA"]}, {"Values": ["Text", "a", "24", "1"]},
            {"Values": ["Open", "no colour"]}, {"Values": ["Text", "b", "28", "2"]}, {"Values": ["Close"]},
            {"Values": ["Close"]}, {"Values": ["Film", "x"]}, {"Values": []}, {"Values": ["Text", "c", "28", "0"]})");
    EXPECT_EQ(Tree(viewer->Self()), "Section(a Section(b ) ) c ");
    const auto labels = viewer->Self().GetAllInChildren<Label>();
    EXPECT_EQ(labels[0]->FontSize(), 24);
    EXPECT_EQ(labels[0]->Alignment(), Align::Middle);
    EXPECT_EQ(labels[1]->Alignment(), Align::End);
    Show("");
    EXPECT_EQ(Tree(viewer->Self()), "");
}

TEST_F(Articles, GivePicturesTheirShareOfTheWidth)
{
    Show(R"({"Values": ["Image", "CHR1008001_select_square.png", "50", "1"]})");
    const auto frame = viewer->Self().Child(0).Get<Rectangle>();
    const auto& picture = viewer->GetInChildren<Image>()->Frame();
    // 50 stands for half the viewer's width. The picture is square, so its height and that of its
    // frame follow from the width.
    EXPECT_NEAR(picture.Width(), viewer->Get<Rectangle>()->Width() / 2, 1);
    EXPECT_NEAR(picture.Width(), picture.Height(), 1);
    EXPECT_NEAR(frame->Height(), picture.Height(), 1);
    // A picture of half the width would begin at 0.25 if centred and at 0.5 if set to the right.
    // Beyond 0.4 thus means right: alignment 1 differs here from Text, where it is the middle.
    EXPECT_GT(picture.ScreenArea().x, frame->ScreenArea().x + frame->ScreenArea().width * 0.4f);
}

TEST_F(Articles, GoWithoutAPictureThatIsMissing)
{
    const LogLines expected;
    Show(R"({"Values": ["Image", "nowhere.png", "50", "0"]}, {"Values": ["Text", "a", "24", "1"]})");
    EXPECT_EQ(Tree(viewer->Self()), "Picture(Image() ) a ");
    EXPECT_EQ(viewer->GetInChildren<Image>()->Picture(), CommonSprite::GetErrorIcon());
}

TEST_F(Articles, FailWhenTheyAreDamaged)
{
    // A size that is no number and missing values both fail the whole article, whereas an unknown
    // kind is merely skipped.
    for (const auto* node : {R"({"Values": ["Text", "a", "large", "1"]})", R"({"Values": ["Text", "a"]})"}) {
        EXPECT_THROW(Show(node), FormatException) << node;
    }
}
