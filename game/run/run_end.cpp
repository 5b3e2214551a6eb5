#include <algorithm>

#include "framework/core/logging.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_timer.h"

// How a run is lost or won. The host declares it; every member, the host too, does what the declaration says.

namespace Orvane {

namespace {

constexpr std::uint8_t Event_Complete = 7;

}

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
            if (_bonusTimer->RemainedTime().Value() == 1) TimeLimit.Set(left);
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
    if (_netplay->IsHost()) DeclareEnd({.ClearTime = -static_cast<float>(reason)}, reason);
}

void RunCoordinator::DeclareEnd(const CompleteRecord& record, GameOverReasonType reason)
{
    if (std::exchange(_isJudged, true)) return;
    _netplay->Raise(Event_Complete,
                    net::List{record.ClearTime, reason, record.ClearMemberCount, record.ClearRushCount, record.ClearHP,
                              record.ClearMaxHP},
                    net::Receivers::All);
}

void RunCoordinator::OnHostEvent(const net::EventRaised& event)
{
    if (event.Code != Event_Complete) return;
    const auto* list = event.Content.As<net::List>();
    const auto number = [&](std::size_t place) { return (*list)[place].As<std::int32_t>(); };
    const bool isWhole = list && list->size() == 6 && (*list)[0].As<float>() &&
                         std::ranges::all_of(list->begin() + 1, list->end(),
                                             [](const auto& value) { return value.template As<std::int32_t>(); });
    if (!isWhole || !_netplay->IsFromHost(event) || *number(1) < 0 || *number(1) > 3) {
        Logging::LogWarning("走行の終わりの知らせを無視しました。({0})", event.Sender);
        return;
    }
    Complete = {*(*list)[0].As<float>(), *number(2), *number(3), *number(4), *number(5)};
    Stop();
    const auto reason = static_cast<GameOverReasonType>(*number(1));
    if (reason != GameOverReasonType::None) {
        GameOverReason.Set(reason);
        return;
    }
    if (_netplay->Room()) {
        SendComplete(true);
    } else {
        IsAllCompleted.Set(true);
    }
    OnComplete.OnNext();
    OnComplete.OnCompleted();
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
    IsAllCompleted.Set(std::ranges::all_of(room->Players, [](const auto& player) {
        const auto* isDone = net::Find<bool>(player->Properties, Member_Property_Is_Finish);
        return isDone && *isDone;
    }));
}

}
