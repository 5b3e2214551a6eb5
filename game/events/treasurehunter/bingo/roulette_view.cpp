/*
 * Lays out the sections of the wheel around the best prize and hands positions to the spinner as
 * slots. SlotOf agrees with this layout if there are eight items in the order of their positions.
 */
#include "game/events/treasurehunter/bingo/roulette_view.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "game/events/sprite_changer.h"

namespace Orvane {

FIELDS(RouletteSectionCell, ItemIcon, RankSpriteChanger)
FIELDS(RouletteView, Spinner, SectionParent, SectionTemplate)

void RouletteSectionCell::SetData(const RouletteItem& item, const std::string& resourceID)
{
    ItemIcon->Show(item.RewardItem);
    RankSpriteChanger->ChangeSprite(std::to_string(item.Prize), resourceID);
}

void RouletteView::InitializeUI(const std::vector<RouletteItem>& items, const std::string& resourceID)
{
    Spinner->ResetRoulette();
    const auto best = std::ranges::find(items, 1, &RouletteItem::Prize);
    _offsetSectionIdx = best == items.end() ? 0 : static_cast<int>(best - items.begin());
    for (int i = 0; i < SectionCount; ++i) {
        // Cells are cloned on the first call and reused for later sheets.
        if (i == static_cast<int>(_sectionCells.size())) {
            _sectionCells.push_back(
                TemplateFactory::Clone<RouletteSectionCell>(*SectionTemplate, {.parent = SectionParent.Get()}));
        }
        auto& cell = _sectionCells[static_cast<std::size_t>(i)]->Self();
        const int degrees = i * RouletteSpinner::SectionDegree;
        const float angle = static_cast<float>(degrees) * std::numbers::pi_v<float> / 180;
        // Sine for x and cosine for y start at the top and go clockwise: cell 2, at 90 degrees,
        // stands at (220, 0).
        cell.Get<Rectangle>()->SetAnchoredPosition({std::sin(angle) * Radius, std::cos(angle) * Radius});
        cell.place.rotation = Quaternion::Euler(0, 0, static_cast<float>(-degrees));  // its head outwards
        // With offset 3, cell 6 shows items[1]; SlotOf(2, 3) gives 7, the same place counted from
        // 1. The list must not be empty.
        const auto shown = static_cast<std::size_t>(_offsetSectionIdx + i) % items.size();
        cell.Get<RouletteSectionCell>()->SetData(items[shown], resourceID);
    }
}

}
