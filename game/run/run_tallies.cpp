#include "game/run/run_tallies.h"

#include <algorithm>

#include "game/data/gv.h"
#include "game/data/models/quest.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

void Count(Property<int>& sum, int more) { sum.SetAndNotify(std::max(0, sum.Value() + more)); }

}

void RunTallies::Begin()
{
    auto& events = _run.Events;
    events.CountUpDownCoinEvent.Subscribe([this](int count) { Count(CoinCount, count); }).AddTo(&_run);
    events.CountUpDownRedCoinEvent.Subscribe([this](int count) { Count(RedCoinCount, count); }).AddTo(&_run);
    events.CountUpDownTreHunItemEvent
        .Subscribe([this](const InGameEvents::TreHunItemProperty& items) {
            if (items.SmallCount) Count(SmallItemCount, items.SmallCount);
            if (items.MediumCount) Count(MediumItemCount, items.MediumCount);
            if (items.LargeCount) Count(LargeItemCount, items.LargeCount);
        })
        .AddTo(&_run);
    events.CountUpDownEventItemEvent
        .Subscribe([this](const InGameEvents::TrialTowerBoostItemInfo& item) { BoostItems[item.ID] += item.ItemCount; })
        .AddTo(&_run);
    const auto quest = gv::Instance().SelectedQuest;
    if (!quest || (quest->Type != Models::QuestType::Boss && quest->Type != Models::QuestType::TrialTower)) return;
    events.AddScoreEvent
        .Subscribe([this](const InGameEvents::AddScoreInfo& entry) {
            AddScoreLog.push_back(entry);
            Score.SetAndNotify(Score.Value() + entry.Score);
        })
        .AddTo(&_run);
}

void RunTallies::OnEvent(const net::EventRaised&) {}

}
