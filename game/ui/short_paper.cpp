#include "game/ui/short_paper.h"

#include <algorithm>

namespace Orvane {

FIELDS(ShortPaper, Lists, Empty, Highest)

void ShortPaper::OnLateUpdate()
{
    constexpr float roomAround = 72;  // who sleeps in an empty window
    const auto paper = Get<engine::Rectangle>();
    const bool isWindow = Highest > 0;
    const bool isEmpty = Empty && Empty->IsActive();
    const float sheet = isWindow ? Highest : paper->Above()->Height();
    const auto list = std::ranges::find_if(Lists, [](const auto& one) { return one->Self().IsActive(); });
    float height = sheet;
    if (list != Lists.end() && (isWindow || !isEmpty)) {
        const float edges = (isWindow ? paper->Height() : sheet) - (*list)->Get<engine::Rectangle>()->Height();
        const float content =
            isEmpty ? Empty->Get<engine::Rectangle>()->Height() + roomAround : (*list)->Content->Height();
        height = std::min(sheet, content + edges);
    }
    if (paper->Height() != height) paper->SetHeight(height);
}

}
