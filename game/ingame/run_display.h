#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class Button;
class Label;
}

namespace Orvane {

class Gauge;
class PauseMenu;
class RunCoordinator;

// What a run tells in numbers and signs, above what one sees of it. It comes when all run, and goes at the end.
class RunDisplay : public BrindleBehaviour {
public:
    void Bind(RunCoordinator& run);
    void Open();

private:
    void BindTime(RunCoordinator& run);
    void BindCoins(RunCoordinator& run);

    float HpUpdateSpeed = 0.5f;  // of every gauge: its part a second
    Ref<Gauge> PlayerHpGauge;
    Ref<Button> Clock;
    Ref<Label> TimeLimit;
    Ref<Label> CoinCount, RedCoinCount;
    Ref<Animator> OpenHUDAnimation;
    Ref<Orvane::PauseMenu> PauseMenu;
};

}
