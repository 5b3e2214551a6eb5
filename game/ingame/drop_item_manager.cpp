#include "game/ingame/drop_item_manager.h"

#include <algorithm>

#include "engine/render/pictures.h"
#include "engine/scenery/scenic.h"
#include "framework/assets/template_factory.h"
#include "game/data/master_loader.h"
#include "game/data/models/enemy.h"
#include "game/ingame/coin_flight.h"
#include "game/ingame/drop_item_icon.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(DropItemManager, DropItemIconTemplate, DropShowTime, CoinFlight)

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
    if (drop.Type == ItemType::NoneItem || drop.ID.empty()) return;
    const bool isRed = drop.Type == ItemType::RedCoin;
    if (isRed || drop.Type == ItemType::NormalCoin) {
        return CoinFlight->Add(ShownPlace(*_party) + Beside(), drop.Count, isRed);
    }
    constexpr float untilItsOwnerIsGone = 0.25f;
    if (_waiting.empty()) _nextDropViewTime = std::max(_nextDropViewTime, untilItsOwnerIsGone);
    _waiting.push_back(drop);
}

// Where an enemy bursts out, and hides nothing that is still to come.
Vector3 DropItemManager::Beside() const { return {ShownPlace(*_party).x < 0 ? -1.5f : 1.5f, 1.6f, 0}; }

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
    const auto picture = drop.ID + "_icon.svg";
    if (!HasPicture(picture)) return;
    const auto icon = TemplateFactory::Clone<DropItemIcon>(*DropItemIconTemplate, {.parent = _party.Get()});
    icon->Place().position = Beside();
    icon->Initialize(picture, drop.Count);
}

}
