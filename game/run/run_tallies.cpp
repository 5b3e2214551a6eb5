#include "game/run/run_tallies.h"

#include "engine/core/exception.h"
#include "engine/net/netplay.h"
#include "game/data/models/enemy.h"
#include "game/data/models/quest.h"
#include "game/player/player_controller.h"
#include "game/run/in_game_loader.h"
#include "game/run/run_coordinator.h"
#include "game/session/messages.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

constexpr int MostAtOnce = 1000;  // no enemy drops more

void Count(Property<int>& sum, int more) { sum.SetAndNotify(std::max(0, sum.Value() + more)); }

int Sound(std::int32_t count)
{
    if (count < 0 || count > MostAtOnce) throw FormatException("nobody drops that much");
    return count;
}

bool IsAnyOf(const Models::QuestPtr& quest, std::initializer_list<Models::QuestType> types)
{
    return quest && std::ranges::find(types, quest->Type) != types.end();
}

}

// ---- Counting ----

void RunTallies::Begin()
{
    using Models::QuestType;
    auto& events = _run.Events;
    const auto quest = gv::Instance().SelectedQuest;
    if (IsAnyOf(quest, {QuestType::TreasureHunter})) {
        events.CountUpDownTreHunItemEvent
            .Subscribe([this](const InGameEvents::TreHunItemProperty& items) {
                if (items.SmallCount) Count(SmallItemCount, items.SmallCount);
                if (items.MediumCount) Count(MediumItemCount, items.MediumCount);
                if (items.LargeCount) Count(LargeItemCount, items.LargeCount);
            })
            .AddTo(_run);
    } else {
        events.CountUpDownCoinEvent.Subscribe([this](int count) { Count(CoinCount, count); }).AddTo(_run);
        events.CountUpDownRedCoinEvent.Subscribe([this](int count) { Count(RedCoinCount, count); }).AddTo(_run);
    }
    if (IsAnyOf(quest, {QuestType::Boss, QuestType::TrialTower})) {
        events.AddScoreEvent
            .Subscribe([this](const InGameEvents::AddScoreInfo& entry) {
                AddScoreLog.push_back(entry);
                Score.SetAndNotify(Score.Value() + entry.Score);
            })
            .AddTo(_run);
    }
    if (IsAnyOf(quest, {QuestType::TrialTower})) {
        events.CountUpDownEventItemEvent
            .Subscribe(
                [this](const InGameEvents::TrialTowerBoostItemInfo& item) { BoostItems[item.ID] += item.ItemCount; })
            .AddTo(_run);
    }
}

void RunTallies::Follow(const PlayerController& player)
{
    _rewards.insert(player.GetRewards().begin(), player.GetRewards().end());
    player.OnGetReward().Subscribe([this](int spawnerID) { _rewards.insert(spawnerID); }).AddTo(_run);
}

void RunTallies::TellCaughtGimmick() const
{
    Messages::Tell(_run.Netplay(), Messages::CaughtGimmick(), net::Receivers::All);
}

// ---- What members tell ----

template<class F> void RunTallies::Handle(std::uint8_t code, F count)
{
    _run.Netplay().Handle(code, net::Rights::Anybody, std::move(count)).AddTo(_run);
}

void RunTallies::ShowIfMine(int playerNum, const Drop& drop)
{
    const auto mine = _run.MyPlayer();
    if (mine && mine->PlayerNum() == playerNum) OnMyDrop.OnNext(drop);
}

void RunTallies::BeginShared()
{
    auto& events = _run.Events;
    Handle(Messages::CoinDrop::Code, [this, &events](const net::EventRaised& event) {
        const auto drop = Messages::Read<Messages::CoinDrop>(event);
        if (drop.Kind != 0 && drop.Kind != 1) throw FormatException("no coin is of that kind");
        const bool isRed = drop.Kind == 1;
        ShowIfMine(drop.Player, {drop.ItemID, isRed ? ItemType::RedCoin : ItemType::NormalCoin, Sound(drop.Count)});
        (isRed ? events.CountUpDownRedCoinEvent : events.CountUpDownCoinEvent).OnNext(Sound(drop.Count));
    });
    Handle(Messages::TreasureDrop::Code, [this, &events](const net::EventRaised& event) {
        const auto drop = Messages::Read<Messages::TreasureDrop>(event);
        if (drop.Size < 0 || drop.Size > 2) throw FormatException("no treasure is of that size");
        const InGameEvents::TreHunItemProperty items{Sound(drop.Small), Sound(drop.Medium), Sound(drop.Large)};
        const int counts[] = {items.SmallCount, items.MediumCount, items.LargeCount};
        constexpr ItemType types[] = {ItemType::TreHunBronze, ItemType::TreHunSilver, ItemType::TreHunGold};
        ShowIfMine(drop.Player, {drop.ItemID, types[drop.Size], counts[drop.Size]});
        events.CountUpDownTreHunItemEvent.OnNext(items);
    });
    Handle(Messages::BoostItemDrop::Code, [this, &events](const net::EventRaised& event) {
        const auto drop = Messages::Read<Messages::BoostItemDrop>(event);
        const auto& item = _run.Loader().BoostItems().at(drop.ItemID);
        ShowIfMine(drop.Player, {drop.ItemID, item->Type, Sound(drop.Count)});
        events.CountUpDownEventItemEvent.OnNext({item->ID, Sound(drop.Count)});
    });
    Handle(Messages::ItemDrop::Code, [this](const net::EventRaised& event) {
        const auto drop = Messages::Read<Messages::ItemDrop>(event);
        const auto& known = _run.Loader().Enemies().at(drop.EnemyID)->DropItems;
        const auto found = std::ranges::find_if(
            known, [&](const auto& one) { return one.ItemData && one.ItemData->ID == drop.ItemID; });
        if (found == known.end()) throw FormatException("that enemy never drops this");
        ShowIfMine(drop.Player, {drop.ItemID, found->ItemData->Type, Sound(drop.Count)});
        OnMaterialDrop.OnNext({drop.EnemyID, std::make_shared<Models::DropItemData>(
                                                 Models::DropItemData{found->ItemData, Sound(drop.Count), 0})});
    });
    Handle(Messages::CaughtGimmick::Code, [&events](const auto&) { events.CaughtGimmickEvent.OnNext(); });
    Handle(Messages::BrokenWeaknessPoint::Code,
           [&events](const auto&) { events.BrokenBossWeaknessPointEvent.OnNext(); });
}

}
