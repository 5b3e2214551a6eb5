#include "game/ingame/run_display.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/core/text.h"
#include "engine/render/theme.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/ingame/gauge.h"
#include "game/ingame/pause_menu.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(RunDisplay, HpUpdateSpeed, PlayerHpGauge, Clock, TimeLimit, CoinCount, RedCoinCount, OpenHUDAnimation, PauseMenu)

namespace {

constexpr int Pinch = 60;  // seconds that are left when the clock begins to warn

std::string ClockText(int seconds) { return Format("{0:00}:{1:00}", seconds / 60, seconds % 60); }

}

void RunDisplay::Bind(RunCoordinator& run)
{
    PlayerHpGauge->Initialize(run.Hp, run.MaxHp, HpUpdateSpeed, 1).AddTo(this);
    BindTime(run);
    BindCoins(run);
    PauseMenu->Initialize(run);
    Clock->OnClick().SwitchMap([this](Unit) { return PauseMenu->Open(); }).Subscribe().AddTo(this);
}

void RunDisplay::Open()
{
    Self().SetActive(true);
    OpenHUDAnimation->Play("HUD");
}

void RunDisplay::BindTime(RunCoordinator& run)
{
    run.TimeLimit.Map([](float left) { return static_cast<int>(std::ceil(left)); })
        .DistinctUntilChanged()
        .Subscribe([this](int seconds) {
            TimeLimit->SetText(ClockText(seconds));
            TimeLimit->SetColor(Theme::Instance().ColorOf(seconds > Pinch ? "white" : "gold"));
        })
        .AddTo(this);
}

void RunDisplay::BindCoins(RunCoordinator& run)
{
    run.Tallies.CoinCount.Subscribe([this](int count) { CoinCount->SetText(count); }).AddTo(this);
    run.Tallies.RedCoinCount.Subscribe([this](int count) { RedCoinCount->SetText(count); }).AddTo(this);
}

}
