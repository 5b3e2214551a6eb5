#include "game/ui/layout_viewer.h"

#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(LayoutViewer, ShowsAnArticleInOrderAndNested)
{
    TestStage stage;
    const auto viewer = stage.Clone<LayoutViewer>("Templates/UI/LayoutViewer");
    const auto show = [&](std::vector<std::vector<std::string>> nodes) {
        LayoutData article;
        for (auto& values : nodes) article.Layout.push_back({std::move(values)});
        stage.Run(viewer->CreateLayout(article));
        stage.Frame();
    };
    const auto outline = [&] {
        std::string text;
        viewer->Self().Visit([&](const Entity& entity) {
            if (const auto label = entity.Get<Label>()) text += entity.Parent()->Name() + ":" + label->Text() + " ";
        });
        return text;
    };

    show({{"Close"},
          {"Open", "#ffffff"},
          {"Text", "inside", "24", "1"},
          {"Close"},
          {"Video", "x"},
          {"Text", "outside", "24", "2"}});
    EXPECT_EQ(outline(), "Section:inside LayoutViewer:outside ");

    show({{"Image", "home_banner_start.png", "50", "1"}});
    EXPECT_EQ(outline(), "");
    const auto image = viewer->Self().GetInChildren<Image>();
    const float room = viewer->Get<Rectangle>()->Width();
    EXPECT_FLOAT_EQ(image->Frame().Width(), room / 2);
    EXPECT_FLOAT_EQ(image->Frame().AnchoredPosition().x, room / 4);

    EXPECT_THROW(show({{"Text", "no size"}}), FormatException);
    EXPECT_THROW(show({{"Text", "a", "large", "0"}}), FormatException);
}
