#include "game/ui/short_paper.h"

#include <algorithm>

namespace Orvane {

FIELDS(ShortPaper, List, Empty)

void ShortPaper::OnLateUpdate()
{
    const auto paper = Get<engine::Rectangle>();
    const float sheet = paper->Above()->Height();
    const float edges = sheet - List->Get<engine::Rectangle>()->Height();
    const bool isWhole = Empty->IsActiveSelf() || !List->Self().IsActive();
    const float height = isWhole ? sheet : std::min(sheet, List->Content->Height() + edges);
    if (paper->Height() != height) paper->SetHeight(height);
}

}
