#include "game/run/run_tallies.h"

#include "engine/core/exception.h"
#include "engine/net/netplay.h"
#include "game/data/gv.h"
#include "game/data/models/enemy.h"
#include "game/data/models/quest.h"
#include "game/ingame/in_game_loader.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

// Numbered events of the run's members.
constexpr std::uint8_t Event_Coin_Drop = 2;
constexpr std::uint8_t Event_Treasure_Drop = 3;
constexpr std::uint8_t Event_Caught_Gimmick = 10;
constexpr std::uint8_t Event_Broken_Weakness_Point = 11;
constexpr std::uint8_t Event_Boost_Item_Drop = 14;
constexpr std::uint8_t Event_Item_Drop = 15;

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
    _run.Netplay().Raise(Event_Caught_Gimmick, {}, net::Receivers::All);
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
    Handle(Event_Coin_Drop, [this, &events](const net::EventRaised& event) {
        const auto [id, type, count, player] =
            net::Take<std::string, std::int32_t, std::int32_t, std::int32_t>(event.Content);
        if (type != 0 && type != 1) throw FormatException("no coin is of that kind");
        ShowIfMine(player, {id, type == 1 ? ItemType::RedCoin : ItemType::NormalCoin, Sound(count)});
        (type == 1 ? events.CountUpDownRedCoinEvent : events.CountUpDownCoinEvent).OnNext(Sound(count));
    });
    Handle(Event_Treasure_Drop, [this, &events](const net::EventRaised& event) {
        const auto [id, small, medium, large, kind, player] =
            net::Take<std::string, std::int32_t, std::int32_t, std::int32_t, std::int32_t, std::int32_t>(event.Content);
        if (kind < 0 || kind > 2) throw FormatException("no treasure is of that size");
        const InGameEvents::TreHunItemProperty items{Sound(small), Sound(medium), Sound(large)};
        const int counts[] = {items.SmallCount, items.MediumCount, items.LargeCount};
        constexpr ItemType types[] = {ItemType::TreHunBronze, ItemType::TreHunSilver, ItemType::TreHunGold};
        ShowIfMine(player, {id, types[kind], counts[kind]});
        events.CountUpDownTreHunItemEvent.OnNext(items);
    });
    Handle(Event_Boost_Item_Drop, [this, &events](const net::EventRaised& event) {
        const auto [id, count, player] = net::Take<std::string, std::int32_t, std::int32_t>(event.Content);
        const auto& item = _run.Loader().BoostItems().at(id);
        ShowIfMine(player, {id, item->Type, Sound(count)});
        events.CountUpDownEventItemEvent.OnNext({item->ID, Sound(count)});
    });
    Handle(Event_Item_Drop, [this](const net::EventRaised& event) {
        const auto [enemyId, id, count, player] =
            net::Take<std::string, std::string, std::int32_t, std::int32_t>(event.Content);
        const auto& drops = _run.Loader().Enemies().at(enemyId)->DropItems;
        const auto drop = std::ranges::find_if(
            drops, [&, wanted = id](const auto& one) { return one.ItemData && one.ItemData->ID == wanted; });
        if (drop == drops.end()) throw FormatException("that enemy never drops this");
        ShowIfMine(player, {id, drop->ItemData->Type, Sound(count)});
        OnMaterialDrop.OnNext(
            {enemyId, std::make_shared<Models::DropItemData>(Models::DropItemData{drop->ItemData, Sound(count), 0})});
    });
    Handle(Event_Caught_Gimmick, [&events](const net::EventRaised&) { events.CaughtGimmickEvent.OnNext(); });
    Handle(Event_Broken_Weakness_Point,
           [&events](const net::EventRaised&) { events.BrokenBossWeaknessPointEvent.OnNext(); });
}

}
