#include <algorithm>

#include "engine/core/exception.h"
#include "engine/net/room_client.h"
#include "engine/rx/time.h"
#include "game/data/master_loader.h"
#include "game/data/models/enemy.h"
#include "game/data/models/quest.h"
#include "game/data/models/score.h"
#include "game/player/player_controller.h"
#include "game/run/in_game_loader.h"
#include "game/run/patience.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"
#include "game/session/messages.h"
#include "game/state/gv.h"

// How a run is lost or won. The host declares it; every member, the host too, does what the declaration says.

namespace Orvane {

// ---- Life and time ----

// The life of all parties together. It is known when all of them are ready, and falls with each hit from then on.
void RunCoordinator::CountLife()
{
    const auto isReady = [](const auto& one) { return one->IsInitialized(); };
    if (MaxHp.Value() > 0 || _players.empty() || !std::ranges::all_of(_players, isReady)) return;
    int life = 0;
    for (const auto& player : _players) life += player->GetPartyHP();
    MaxHp.Set(life);
    Hp.Set(life);
    Events.DamageEvent
        .Subscribe([this](const InGameEvents::DamageEventParam& damage) {
            Hp.Set(Hp.Value() - damage.Damage);
            if (Hp.Value() < 1) DeclareGameOver(GameOverReasonType::Wannihilation);
        })
        .AddTo(this);
}

void RunCoordinator::WatchTimers()
{
    _stageTimer->TimeOverEvent().Subscribe([this](float) { DeclareGameOver(GameOverReasonType::TimeOut); }).AddTo(this);
    _stageTimer->RemainedTime()
        .Changes()
        .Subscribe([this](float left) {
            if (!_bonusTimer->IsSetUp()) TimeLimit.Set(left);
            if (left >= static_cast<float>(_countDown) || left <= 0 || !WasRunning.Value()) return;
            --_countDown;
            PlaySFX("se_ui_timecount");
        })
        .AddTo(this);
    Events.OnSetupBonusStage
        .Subscribe([this](float seconds) {
            _stageTimer->Stop();
            _bonusTimer->SetupTimer(seconds, false);
            _bonusTimer->RemainedTime().Subscribe([this](float left) { TimeLimit.Set(left); }).AddTo(this);
        })
        .AddTo(this);
    IsPlayerControlForbid.Changes()
        .Subscribe([this](bool isForbid) {
            if (!WasRunning.Value()) return;
            if (isForbid) {
                _stageTimer->Pause();
            } else if (!IsGameOver() && !IsAllCompleted.Value()) {
                _stageTimer->Resume();
            }
        })
        .AddTo(this);
}

// ---- What the host declares ----

void RunCoordinator::DeclareGameOver(GameOverReasonType reason)
{
    if (_netplay->IsHost()) {
        DeclareEnd({.ClearTime = -static_cast<float>(reason)}, reason);
    } else if (reason == GameOverReasonType::TimeOut) {
        AwaitEnd();
    }
}

// Here the run is over, and only the host can say how it ended.
void RunCoordinator::AwaitEnd() { _untilHostIsLost = Scoped(Patience::LeaveHostLater()); }

void RunCoordinator::DeclareEnd(const CompleteRecord& record, GameOverReasonType reason)
{
    if (std::exchange(_isJudged, true)) return;
    Messages::Tell(*_netplay,
                   Messages::DeclaredEnd{record.ClearTime, static_cast<std::int32_t>(reason), record.ClearMemberCount,
                                         record.ClearRushCount, record.ClearHP, record.ClearMaxHP},
                   net::Receivers::All);
}

void RunCoordinator::OnEndDeclared(const net::EventRaised& event)
{
    const auto end = Messages::Read<Messages::DeclaredEnd>(event);
    const auto reason = static_cast<GameOverReasonType>(end.Reason);
    if (reason < GameOverReasonType::None || reason > GameOverReasonType::TimeOut) {
        throw FormatException("no run ends for such a reason");
    }
    Complete = {end.ClearTime, end.Members, end.Rushes, end.HP, end.MaxHP};
    _untilHostIsLost = {};
    Stop();
    if (reason != GameOverReasonType::None) {
        GameOverReason.Set(reason);
        return;
    }
    if (_netplay->Room()) {
        SendComplete(true);
        Timer(Patience::WithMember, Clock::Real)
            .Subscribe([this](std::int64_t) {
                _hasWaited = true;
                CheckAllCompleted();
            })
            .AddTo(this);
    } else {
        IsAllCompleted.Set(true);
    }
    OnComplete.OnNext();
    OnComplete.OnCompleted();
}

// Reckoned only for who asks.
Stream<Rules::RunScore> RunCoordinator::OnValidateScore()
{
    const auto score = [this](Unit) -> Stream<Rules::RunScore> {
        const auto quest = gv::Instance().SelectedQuest;
        const auto values = MasterLoader::GetMaster<Models::Score>("SCRCatalogue");
        const bool counts =
            quest && (quest->Type == Models::QuestType::Boss || quest->Type == Models::QuestType::TrialTower);
        if (!counts || !values) return {};
        const auto boss = _loader->Enemies().find(quest->BossEnemyID);
        std::int64_t points = 0;  // rushes count by their number
        for (const auto& entry : Tallies.AddScoreLog) {
            if (entry.Cause != InGameEvents::AddScoreCause::Rush) points += entry.Score;
        }
        return Return(Rules::ScoreOf({.Points = points,
                                      .Rushes = Complete.ClearRushCount,
                                      .HP = Complete.ClearHP,
                                      .MaxHP = Complete.ClearMaxHP,
                                      .Members = Complete.ClearMemberCount,
                                      .BossHP = boss == _loader->Enemies().end() ? 0 : boss->second->HP,
                                      .TimeLeft = static_cast<int>((Time_Limit - Complete.ClearTime) * 100)},
                                     values->Data));
    };
    return Defer([this] { return Complete.ClearTime > 0 ? ReturnUnit() : OnComplete.First(); }).FlatMap(score);
}

// ---- Who is done ----

void RunCoordinator::SendComplete(bool isComplete)
{
    if (auto* room = _netplay->Room()) room->ChangeSelf({{Member_Property_Is_Finish, isComplete}});
}

void RunCoordinator::CheckAllCompleted()
{
    const auto room = _netplay ? _netplay->Room()->CurrentRoom() : nullptr;
    if (!room) return;
    IsAllCompleted.Set(_hasWaited || std::ranges::all_of(room->Players, [](const auto& player) {
                           const auto* isDone = net::Find<bool>(player->Properties, Member_Property_Is_Finish);
                           return isDone && *isDone;
                       }));
}

}
