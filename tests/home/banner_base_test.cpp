/*
 * Turns a row of three banners, 10, 20 and 30, by steps and by time. Page and scroller are put
 * together by hand, and Attach has to hand them over before SetupBanner fills the row.
 */
#include "game/home/banner_base.h"

#include <gtest/gtest.h>

#include "engine/ui/rectangle.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct Place {
    int SelectedIndex = 0;
};
struct Page : Cell<int, Place> {
    void UpdateContent(const int&) override {}
};
struct Pages : BannerBase<int, Place> {
    Stream<std::vector<int>> LoadContents() override { return Return(std::vector{10, 20, 30}); }
    void Attach(Entity& page)
    {
        Scroller = Get<engine::Scroller>();
        OriginalTemplate = &page;
    }
    // 0 stands for no banner, which is why no content is 0.
    int Current() { return CurrentBanner() ? *CurrentBanner() : 0; }
};
FIELDS(Page)
FIELDS(Pages, BASE(CellViewBase), Scroller, OriginalTemplate, ChangePageTime)

}

TEST(Banners, TurnByThemselvesAndStepByStepOnlyToTheEnds)
{
    TestStage stage;
    auto& page = stage.World().NewEntity("Page");
    page.Add<Rectangle>();
    page.Add<Page>();
    page.SetActive(false);
    auto& root = stage.World().NewEntity("Pages");
    root.Add<Rectangle>()->SetSize({400, 200});
    root.Add<engine::Scroller>();
    const auto pages = root.Add<Pages>();
    pages->Attach(page);
    // Nothing is loaded yet, so there is nowhere to go.
    EXPECT_FALSE(pages->ToNext());

    stage.Run(pages->SetupBanner());
    EXPECT_EQ(pages->Current(), 10);
    EXPECT_FALSE(pages->ToPrevious());
    EXPECT_TRUE(pages->ToNext());
    EXPECT_EQ(pages->Current(), 20);
    // Long enough for one turn by itself.
    stage.Pass(11s);
    EXPECT_EQ(pages->Current(), 30);
    EXPECT_FALSE(pages->ToNext());
    // Unlike ToNext, this goes round from the last banner to the first.
    pages->SetNextBanner();
    EXPECT_EQ(pages->Current(), 10);
}
