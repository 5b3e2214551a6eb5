/*
 * Runs the words between two acts as one coroutine: they come in, stand for LoopTime seconds and
 * leave while the music changes. Derived classes give the animator's flags and state and the
 * music, and may act at the start.
 */
#include "game/ingame/announcement.h"

#include "engine/animation/animator.h"
#include "framework/rx/alarm.h"
#include "framework/rx/observable.h"
#include "game/ingame/boss_start_direction.h"
#include "game/sound/sound_player.h"
#include "game/ui/fader.h"

namespace Orvane {

FIELDS(Announcement, DirectionAnimator, LoopTime)
FIELDS(AppearExtraBossDirector, BASE(Announcement))
FIELDS(BonusStageDirector, BASE(Announcement))

Flow<Unit> Announcement::Show(Ref<Fader> white)
{
    const auto [show, hide, state] = Lines();
    // The two flags are kept opposite, and the frame's wait lets the animator take them in.
    const auto turn = [this, show, hide](bool isShown) {
        DirectionAnimator->SetBool(show, isShown);
        DirectionAnimator->SetBool(hide, !isShown);
        return Alarm::NextFrame();
    };
    co_await Alarm::Timer(1);
    Begin();
    co_await turn(true);
    // A normalizedTime of 1 means played through once. The state is checked too, since the time
    // may still belong to the one before.
    co_await Observable::WaitForTrue([animator = DirectionAnimator, state] {
        return animator->IsIn(state) && animator->CurrentState().normalizedTime >= 1;
    });
    co_await Alarm::Timer(LoopTime);
    SoundPlayer::Instance().ClearPlayingLoopSFXList();
    white->Reset();
    ChangeMusic();
    co_await turn(false);
    co_await Observable::WaitForTrue([animator = DirectionAnimator] { return animator->IsIn("Idle"); });
}

void AppearExtraBossDirector::ChangeMusic() const { PlayBossStageBGM(); }

void BonusStageDirector::Begin() const { SoundPlayer::Instance().FadeOut(0.5f); }
void BonusStageDirector::ChangeMusic() const
{
    SoundPlayer::Instance().CrossFadeBGM("bgm_treasure_bonus", 1, 1, 0, 1, true);
}

}
