/*
 * Shows a thousand numbers and checks that rows exist only around the visible part, while the
 * content is as high as all of them together. The vertical position runs from 1 at the top to 0 at
 * the end.
 */
#include "engine/ui/list_view.h"

#include <gtest/gtest.h>

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "tests/support/test_stage.h"

using namespace engine;

TEST(ListView, HasRowsOnlyForWhatIsInView)
{
    TestStage stage{EngineSettings{.content = "tests/ui/content"}};
    auto& screen = Instantiate("List");
    const auto list = screen.GetInChildren<ListView>();
    const auto view = screen.GetInChildren<ScrollView>();
    std::vector<int> numbers(1000);
    for (int i = 0; i < 1000; ++i) numbers[static_cast<std::size_t>(i)] = i;
    list->Show<Label>(numbers, [](Label& row, int number) { row.SetText(std::to_string(number)); });

    // Texts from the top of the view on.
    const auto shown = [&] {
        stage.Frames(2);
        // Heights count from the bottom of the screen, so the greatest comes first.
        std::map<float, std::string, std::greater<>> rows;
        for (const auto& row : list->Self().GetAllInChildren<Label>(false)) {
            rows[row->Get<Rectangle>()->ScreenArea().y] = row->Text();
        }
        std::string texts;
        for (const auto& [height, text] : rows) texts += text + " ";
        return texts;
    };
    EXPECT_EQ(shown(), "0 1 2 3 4 ");  // 400 high, a row and its distance are 100
    // Of each 100 the distance takes 10, and after the last row there is none.
    EXPECT_EQ(list->Get<Rectangle>()->Height(), 1000 * 100 - 10);
    view->SetVerticalPosition(0);
    EXPECT_TRUE(shown().ends_with("996 997 998 999 "));  // perhaps with the row that ends where the view begins
    EXPECT_LE(list->Self().Children().size(), 6u);

    // The view stands at the end of the long list when the short one replaces it.
    list->Show<Label>(std::vector{7, 8}, [](Label& row, int number) { row.SetText(std::to_string(number)); });
    stage.Frame();
    EXPECT_EQ(shown(), "7 8 ");
}
