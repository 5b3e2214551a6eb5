/*
 * Shows a price as a row of cells, each with an icon, the amount needed and the amount held. A
 * caller starts with Clear and then adds the items in the order in which they should appear; Next
 * hands out cells from earlier use before it clones more.
 */
#include "game/characters/growth/growth_need_material.h"

#include "framework/assets/template_factory.h"
#include "game/characters/growth/growth_detail.h"
#include "game/data/helpers/texts.h"
#include "game/state/gv.h"
#include "game/ui/common_item_icon.h"

namespace Orvane {

FIELDS(GrowthNeedMaterial, HaveAmount, ItemIcon)
FIELDS(GrowthCostList, MaterialTemplate)

void GrowthNeedMaterial::SetData(const std::string& materialID, int need, int have, ItemType type)
{
    ItemIcon->Initialize(materialID, type, need, true, true);
    // Limits the text alone; the style below compares the real count.
    constexpr int most = 999999;  // for more there is no room
    HaveAmount->SetText(EtcHelper::CountText(have, most));
    HaveAmount->SetStyle(have < need ? "number-short" : "number");
}

void GrowthCostList::Clear()
{
    // Hidden cells are kept, and resetting _used lets Next fill them again from the first.
    for (const auto& cell : _cells) cell->SetActive(false);
    _used = 0;
}

GrowthNeedMaterial& GrowthCostList::Next()
{
    if (_used == _cells.size()) {
        _cells.push_back(TemplateFactory::Clone<GrowthNeedMaterial>(*MaterialTemplate, {.parent = &Self()}));
    }
    auto& cell = *_cells[_used++];
    cell.SetActive(true);
    return cell;
}

void GrowthCostList::AddOrbs(int need)
{
    // A price of zero takes no cell. AddMaterial has no such check and shows what it is given.
    if (need > 0) Next().SetData("", need, gv::Instance().CurrentUser.Orb.Total(), ItemType::FreeOrb);
}

void GrowthCostList::AddCoins(int need)
{
    if (need > 0) Next().SetData("", need, gv::Instance().CurrentUser.Status.G, ItemType::G);
}

void GrowthCostList::AddMaterial(const std::string& materialID, int need)
{
    Next().SetData(materialID, need, HeldCount(materialID), ItemType::MaterialItem);
}

}
