/*
 * Counts the snow on a party and turns it into a snowman when the count reaches its maximum, until
 * time runs out, the hero changes or ResetSnow breaks it. The party's own device keeps the count
 * and calls ShowSnow and ShowBreak for all members, which switch the heaps and the heroes' action
 * speed. SetBlizzard only notes its values; OnUpdate lets the snow fall from them. A _snowManUntil
 * of 0 means that no snowman's time is running.
 */
#include "game/ingame/player_snow_man_state_controller.h"

#include <algorithm>

#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PlayerSnowManStateController, SnowManMaxLevel, SnowResetTime, SnowMen, BrokenSnowMen, Player)
CALLS(Owner, PlayerSnowManStateController, ShowSnow, ShowBreak)

namespace {

constexpr float Adjustment = 1;  // the state outlasts the snowman, whose end takes it away

float Now() { return RunCoordinator::Instance().ElapsedTime(); }

}

void PlayerSnowManStateController::OnStart()
{
    // Subscribed before the check for remote parties, so that their heaps are cleared here as
    // well.
    Player->OnChangeBuffEffectActive.Filter([](bool isShown) { return !isShown; })
        .Subscribe([this](bool) { Clear(); })
        .AddTo(this);
    if (IsRemote()) return;
    Player->OnChangeCharacterResult()
        .Subscribe([this](ChangeCharacterRequestResult result) {
            using enum ChangeCharacterRequestResult;
            if (result != LeftSucceeded && result != RightSucceeded) return;
            if (_level == 0 && _snowManUntil == 0) return;
            // The count went back to 0 when the snowman began, so his time tells that he is there
            // and the maximum stands for his level.
            Break(_snowManUntil > 0 ? SnowManMaxLevel : _level);
            _level = 0;
        })
        .AddTo(this);
}

void PlayerSnowManStateController::OnUpdate()
{
    if (IsRemote()) return;
    if (_snowManUntil > 0 && Now() >= _snowManUntil) {
        Break(SnowManMaxLevel);
        _level = 0;
    }
    // The wait counts from the last snow or break. With a step of 2 and snow at 10, more falls in
    // the first update after 12.
    if (Now() < _blizzard.until && Now() - _lastSnow > _blizzard.step) AccumulateSnow(_blizzard.levels, 0, false);
}

bool PlayerSnowManStateController::IsSnowMan() const
{
    const auto status = Player->CurrentStatus().Value();
    return status && Player->GetStateManager().IsSnowMan(*status);
}

bool PlayerSnowManStateController::IsSnowLevelMax() const { return _level == SnowManMaxLevel; }

// ---- More snow ----

void PlayerSnowManStateController::AccumulateSnow(int addLevel, int, bool isBreak)
{
    const auto status = Player->CurrentStatus().Value();
    const bool wasSnowMan = IsSnowMan();
    if (IsRemote() || !status || addLevel < 1 || (wasSnowMan && !isBreak)) return;
    _lastSnow = Now();
    // With a maximum of 3, two levels on top of 2 give 3, not 4.
    _level = std::min(SnowManMaxLevel, _level + addLevel);
    Call<&PlayerSnowManStateController::ShowSnow>(net::To::All, _level, IsSnowLevelMax());
    if (wasSnowMan || !IsSnowLevelMax()) return;
    // The count is cleared only after ShowSnow has been sent with it, and before the snowman
    // begins, so new snow starts from 0.
    _level = 0;
    BecomeSnowMan(*status);
}

void PlayerSnowManStateController::BecomeSnowMan(const Status& status)
{
    const StateSerializeObject record{.Time = SnowResetTime + Adjustment,
                                      .StateType = StateType::BadStatus,
                                      .ParamType = static_cast<std::int16_t>(BadStatusType::SnowBall),
                                      .ShowIconType = ShowIconType::Added};
    // ShowSnow has already stopped the heroes. If the state is refused, no time is set that would
    // end it, so ShowBreak has to let them move again at once.
    if (Player->GetStateManager().Accepts(status, record)) {
        Player->AddState(status, record);
        _snowManUntil = Now() + SnowResetTime;
    } else {
        Call<&PlayerSnowManStateController::ShowBreak>(net::To::All, SnowManMaxLevel);  // a protection has melted it
    }
}

void PlayerSnowManStateController::SetBlizzard(float allTime, float stepTime, int upLevel, int)
{
    _lastSnow = Now();
    _blizzard = {Now() + allTime, stepTime, upLevel};
}

// ---- The end of it ----

void PlayerSnowManStateController::ResetSnow()
{
    if (!IsRemote()) Break(_level);
}

void PlayerSnowManStateController::Break(int level)
{
    // Without this, OnUpdate would break the same snowman again in the next update.
    _snowManUntil = 0;
    // A blizzard that still blows waits a full step after the break.
    _lastSnow = Now();
    Call<&PlayerSnowManStateController::ShowBreak>(net::To::All, level);
    const auto status = Player->CurrentStatus().Value();
    if (status) Player->RemoveState(*status, RemoveStateInfo::OfBadStatus(BadStatusType::SnowBall));
}

// ---- What one sees ----

void PlayerSnowManStateController::ShowSnow(std::int32_t level, bool isSnowMan)
{
    Show(SnowMen, level);
    if (isSnowMan) SetActionSpeed(0);
}

void PlayerSnowManStateController::ShowBreak(std::int32_t level)
{
    Show(BrokenSnowMen, level);
    SetActionSpeed(1);
}

// The level may come from another member's device.
void PlayerSnowManStateController::Show(const std::vector<Ref<Entity>>& heaps, int level) const
{
    HideAll();
    if (heaps.empty()) return;
    // Level 1 is the first heap. Values outside are drawn to the nearest end: with three heaps, 0
    // shows the first and 5 the last.
    const auto place = std::clamp(level - 1, 0, static_cast<int>(heaps.size()) - 1);
    heaps[static_cast<std::size_t>(place)]->SetActive(true);
}

void PlayerSnowManStateController::HideAll() const
{
    for (const auto& all : {SnowMen, BrokenSnowMen}) {
        for (const auto& one : all) one->SetActive(false);
    }
}

// Who has won is seen as he is.
void PlayerSnowManStateController::Clear()
{
    _level = 0;
    _snowManUntil = 0;
    _blizzard = {};
    HideAll();
    // ShowSnow may have stopped the heroes, and with the times cleared no break would follow to
    // free them.
    SetActionSpeed(1);
}

void PlayerSnowManStateController::SetActionSpeed(float speed) const
{
    for (const auto& character : Player->AllCharacter()) character->Weight().SetActionSpeed(speed);
}

}
