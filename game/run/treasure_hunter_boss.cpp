#include "game/run/treasure_hunter_boss.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/net/netplay.h"
#include "framework/core/random.h"
#include "game/data/models/event.h"
#include "game/data/models/quest.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/session/messages.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

bool IsTreasureHunt()
{
    const auto quest = gv::Instance().SelectedQuest;
    return quest && quest->Type == Models::QuestType::TreasureHunter;
}

const std::vector<Models::TreasureHunterMission>* FindSet(int number)
{
    const auto event = gv::Instance().CurrentTreHunEvent();
    if (!event) return nullptr;
    const auto& sets = event->TreasureHunterEvent.TreasureHunterMissions;
    return number >= 0 && number < std::ssize(sets) ? &sets[static_cast<std::size_t>(number)].TreasureHunterMission
                                                    : nullptr;
}

// A member's request says the same as the host's answer.
bool ReadResult(const net::EventRaised& event) { return Messages::Read<Messages::MissionResult>(event).IsMet == 1; }

}

void TreasureHunterBoss::BeginShared()
{
    auto& netplay = _run.Netplay();
    netplay
        .Handle(Messages::MissionRequest::Code, net::Rights::Anybody,
                [this, &netplay](const net::EventRaised& event) {
                    const bool isMet = ReadResult(event);
                    const bool isOwn = event.Sender == netplay.Self();  // the host sees a failure as well as anybody
                    if (!netplay.IsHost() || (!isMet && !isOwn) || std::exchange(_isJudged, true)) return;
                    _run.Events.TreasureHunterBossMissionResult.OnNext(isMet);
                    Messages::Tell(netplay, Messages::MissionResult{isMet}, net::Receivers::All);
                })
        .AddTo(_run);
    netplay
        .Handle(Messages::MissionResult::Code, net::Rights::Host,
                [this](const net::EventRaised& event) {
                    using enum BonusStageMissionResultType;
                    _result.Set(ReadResult(event) ? Success : Failed);
                })
        .AddTo(_run);
}

// ---- Which mission ----

// The sets stand in the order of the event's quests.
void TreasureHunterBoss::Draw()
{
    if (!_run.Netplay().IsHost() || !IsTreasureHunt()) return;
    const auto event = gv::Instance().CurrentTreHunEvent();
    if (!event) return;
    const auto& quests = event->TreasureHunterEvent.QuestData;
    const auto quest = std::ranges::find(quests, gv::Instance().SelectedQuest->ID, &Models::EventQuest::QuestID);
    const int number = quest == quests.end() ? 0 : static_cast<int>(quest - quests.begin());
    const auto* set = FindSet(number);
    if (!set || set->empty()) {
        LogError("no mission belongs to the treasure hunt's quest");
        return;
    }
    const auto* drawn = RandomUtils::Draw(*set, [](const auto& mission) { return mission.RateSelected; });
    _run.Tallies.RushMaxDamage = 0;
    _run.MyPlayer()->SetTreasureHunterMission(number, drawn ? static_cast<int>(drawn - set->data()) : 0);
}

void TreasureHunterBoss::Decide(int missionsNumber, int missionNumber)
{
    const auto* set = FindSet(missionsNumber);
    if (!set || missionNumber < 0 || missionNumber >= std::ssize(*set))
        throw FormatException("there is no such mission");
    _mission = std::make_shared<Models::TreasureHunterMission>((*set)[static_cast<std::size_t>(missionNumber)]);
    OnDecided.OnNext();
}

// ---- How it goes ----

bool TreasureHunterBoss::IsInTime() const
{
    return _mission->SubWinCondition == TreasureHunterSubMission::NONE ||
           _run.ElapsedTime() - _bossBattleTime <= static_cast<float>(_mission->SubConditionValue);
}

bool TreasureHunterBoss::IsMet() const
{
    const auto wanted = static_cast<double>(_mission->ConditionValue);
    const auto percent = [](int part, int whole) { return whole > 0 ? 100.0 * part / whole : 0; };
    switch (_mission->WinCondition) {
        case TreasureHunterMission::DamageRush:
            return _run.Tallies.RushMaxDamage >= wanted;
        case TreasureHunterMission::SpecifiedMyHP:
            return percent(_run.Hp.Value(), _run.MaxHp.Value()) >= wanted;
        case TreasureHunterMission::SpecifiedBossHP: {
            const auto boss = EnemyManager::Instance().Target.Value();
            return boss && 100 - percent(boss->HP(), boss->GetMaxHP()) >= wanted;
        }
    }
    return false;
}

void TreasureHunterBoss::SetBossBattleTime()
{
    if (!IsTreasureHunt() || !_mission) return;
    _bossBattleTime = std::max(_run.ElapsedTime(), 0.001f);
    OnBattleStarted.OnNext();
    EveryFrame()
        .Subscribe([this](Unit) {
            const bool hasLostLife = _mission->WinCondition == TreasureHunterMission::SpecifiedMyHP && !IsMet();
            if (!IsInTime() || hasLostLife) Request(false);
        })
        .AddTo(_run);
    _run.Events.DefeatEnemyEvent
        .Subscribe([this](const EnemyController* enemy) {
            if (enemy->IsBoss()) Request(false);  // a success was asked for before, and counts
        })
        .AddTo(_run);
}

void TreasureHunterBoss::SendClear(TreasureHunterMission condition)
{
    if (!_mission || _bossBattleTime == 0 || condition != _mission->WinCondition) return;
    if (IsInTime() && IsMet()) Request(true);
}

// One word from each member is enough: the first that reaches the host decides.
void TreasureHunterBoss::Request(bool isMet)
{
    if (_result.Value() != BonusStageMissionResultType::None || std::exchange(_hasAsked, true)) return;
    Messages::Tell(_run.Netplay(), Messages::MissionRequest{isMet}, net::Receivers::Host);
}

}
