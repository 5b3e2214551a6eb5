#include "game/ingame/drop_item_manager.h"

#include <algorithm>

#include "engine/render/pictures.h"
#include "framework/assets/template_factory.h"
#include "game/data/master_loader.h"
#include "game/data/models/enemy.h"
#include "game/ingame/drop_item_icon.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(DropItemManager, DropItemIconTemplate, DropShowTime)

void DropItemManager::Initialize(RunCoordinator& run, const Ref<Entity>& party)
{
    _party = party;
    run.Tallies.OnMyDrop.Subscribe([this](const RunTallies::Drop& drop) { AddDropItemViewInfo(drop); }).AddTo(this);
    run.Tallies.OnMaterialDrop
        .Subscribe([this](const RunTallies::MaterialDrop& drop) {
            if (drop.Item && drop.Item->ItemData) _materials.push_back(drop);
        })
        .AddTo(this);
}

void DropItemManager::AddDropItemViewInfo(const RunTallies::Drop& drop)
{
    if (drop.Type != ItemType::NoneItem && !drop.ID.empty()) _waiting.push_back(drop);
}

void DropItemManager::OnUpdate()
{
    _nextDropViewTime = std::max(_nextDropViewTime - Time().delta, 0.0f);
    if (_waiting.empty() || _nextDropViewTime > 0 || !_party) return;
    _nextDropViewTime = DropShowTime;
    ShowItemIcon(_waiting.front());
    _waiting.pop_front();
}

void DropItemManager::ShowItemIcon(const RunTallies::Drop& drop) const
{
    const auto picture = drop.Type == ItemType::RedCoin      ? "run/coin_red.svg"
                         : drop.Type == ItemType::NormalCoin ? "run/coin.svg"
                                                             : drop.ID + "_icon.svg";
    if (!HasPicture(picture)) return;
    TemplateFactory::Clone<DropItemIcon>(*DropItemIconTemplate, {.parent = _party.Get()})->Initialize(picture, drop.Count);
}

}
