/*
 * Fits the height of a paper to the active list late in each frame, and never lets it exceed the
 * sheet. The sheet is Highest for a window and the height of the rectangle above otherwise;
 * without an active list the paper takes all of it.
 */
#include "game/ui/short_paper.h"

#include <algorithm>

namespace Orvane {

FIELDS(ShortPaper, Lists, Beside, Empty, Highest)

namespace {

constexpr float roomAround = 104;  // who sleeps on an empty one

const engine::ScrollView* ShownOf(const std::vector<Ref<engine::ScrollView>>& views)
{
    const auto shown = std::ranges::find_if(views, [](const auto& view) { return view->Self().IsActive(); });
    return shown == views.end() ? nullptr : shown->Get();
}

}

void ShortPaper::OnLateUpdate()
{
    const auto paper = Get<engine::Rectangle>();
    const bool isWindow = Highest > 0;
    const float sheet = isWindow ? Highest : paper->Above()->Height();
    float height = sheet;
    if (const auto* list = ShownOf(Lists)) {
        // With what stands above and below the view.
        const auto around = [whole = isWindow ? paper->Height() : sheet](const engine::ScrollView& view,
                                                                         float content) {
            // What isn't view keeps its height: with a whole of 1000, a view of 700 and a content
            // of 300 the result is 600.
            return whole - view.Get<engine::Rectangle>()->Height() + content;
        };
        const bool isEmpty = Empty && Empty->IsActive();
        height =
            around(*list, isEmpty ? Empty->Get<engine::Rectangle>()->Height() + roomAround : list->Content->Height());
        if (const auto* column = ShownOf(Beside)) height = std::max(height, around(*column, column->Content->Height()));
    }
    height = std::min(sheet, height);
    if (paper->Height() != height) paper->SetHeight(height);
}

}
