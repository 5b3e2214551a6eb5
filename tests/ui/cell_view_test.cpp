/*
 * Checks that a carousel of a hundred items gets by with a handful of cells and stops where
 * scrolling or a finger leads it. The scroller tells its position, by which the view places its
 * cells, and its selection, which goes into the shared context and marks one of them. The steps
 * build on each other, so each expected position starts from the one before.
 */
#include "engine/ui/cell_view.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroller.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace sample {

struct Chosen {
    int index = 0;
};

class NumberCell : public Cell<int, Chosen> {
public:
    int fills = 0;
    // A cell is used for one item after another, so the whole text is set anew and nothing of the
    // last item stays.
    void UpdateContent(const int& item) override
    {
        ++fills;
        Get<Label>()->SetText(std::to_string(item) + (SharedContext()->index == Index() ? "!" : ""));
    }
};

class NumberView : public CellView<int, Chosen> {
public:
    Ref<engine::Scroller> Scroller;

private:
    Ref<Entity> CellTemplate() override { return OriginalTemplate; }
    void Initialize() override
    {
        Scroller->OnPositionChanged().Subscribe([this](float at) { UpdatePosition(at); }).AddTo(this);
        Scroller->OnSelectionChanged()
            .Subscribe([this](int index) {
                // The index goes in before Refresh, because the cells compare it with their own
                // while they are filled.
                SharedContext().index = index;
                Refresh();
            })
            .AddTo(this);
    }
    Ref<Entity> OriginalTemplate;
};

FIELDS(NumberCell, BASE(CellBase))
FIELDS(NumberView, BASE(CellViewBase), Scroller, OriginalTemplate)

}

using namespace sample;

TEST(CellView, ShowsALongRowWithFewCells)
{
    TestStage stage{EngineSettings{.content = "tests/ui/content"}};
    const auto view = stage.Clone<NumberView>("Carousel");
    std::vector<int> items(100);
    for (int i = 0; i < 100; ++i) items[static_cast<std::size_t>(i)] = i * 10;
    const auto seen = [&] {
        // Sorting by place makes the result independent of which cell shows which item.
        std::map<float, std::string> row;  // from the left
        for (const auto& cell : view->Self().GetAllInChildren<NumberCell>(false)) {
            row[std::round(cell->Get<Rectangle>()->AnchoredPosition().x)] = cell->Get<Label>()->Text();
        }
        std::string all;
        for (const auto& [x, text] : row) all += std::to_string(int(x)) + ":" + text + " ";
        return all;
    };

    view->UpdateContents(items);
    view->Scroller->SetItemCount(100);
    // The row is a ring: two places to the left of item 0 stands item 98 with its number 980.
    EXPECT_EQ(seen(), "-200:980 -100:990 0:0! 100:10 200:20 ");
    view->Scroller->JumpTo(50);
    EXPECT_EQ(seen(), "-200:480 -100:490 0:500! 100:510 200:520 ");
    EXPECT_EQ(view->FindCell(51)->Get<Label>()->Text(), "510");
    EXPECT_FALSE(view->FindCell(0));

    view->Scroller->ScrollTo(99, 0.35f);
    EXPECT_TRUE(view->Scroller->IsMoving());
    SetTimeScale(0);  // menus move while the game pauses
    // Longer than the 0.35 seconds of the scroll, so it has come to rest.
    stage.Pass(0.5s);
    SetTimeScale(1);
    EXPECT_EQ(view->Scroller->CircularPosition(), 99);
    EXPECT_LE(view->Self().GetAllInChildren<NumberCell>().size(), 7u);  // with the original

    // A pull by less than half an item springs back, a longer one leads to the next.
    auto& input = Input::Current();
    const Vector2 at = view->Get<Rectangle>()->ScreenArea().Center();
    // Cells stand 100 apart. A pull by 40 is less than half of that and returns to 99; one by 130
    // is nearest to one cell on, which after 99 is 0.
    for (const auto& [way, expected] : {std::pair{-40.0f, 99.0f}, {-130.0f, 0.0f}}) {
        input.Press(1, at);
        for (int i = 1; i <= 20; ++i) {
            input.Move(1, at + Vector2(way * static_cast<float>(i) / 20, 0));
            stage.Frame();
        }
        EXPECT_TRUE(view->Scroller->IsDragging());
        stage.Pass(0.5s);  // the finger rests
        input.Release(1, at + Vector2(way, 0));
        stage.Pass(1s);
        EXPECT_EQ(view->Scroller->CircularPosition(), expected) << way;
    }
    // A flick leads on, however short it is.
    input.Press(1, at);
    // The same 40 that sprang back above, now released without a rest, leads from 0 to 1.
    for (int i = 1; i <= 6; ++i) {
        stage.Frame();
        input.Move(1, at + Vector2(-40.0f * static_cast<float>(i) / 6, 0));
    }
    input.Release(1, at + Vector2(-40, 0));
    stage.Pass(1s);
    EXPECT_EQ(view->Scroller->CircularPosition(), 1);
    view->UpdateContents({});
    EXPECT_EQ(seen(), "");
}
