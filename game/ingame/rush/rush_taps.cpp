#include <algorithm>
#include <cmath>

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/particle_renderer.h"
#include "engine/scenery/world_figure.h"
#include "engine/ui/display.h"
#include "game/combat/damage_calculator.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/ingame/rush/boss_rush_window.h"
#include "game/ingame/rush/rush_finery.h"
#include "game/ingame/rush/rush_friends.h"
#include "game/ingame/rush/rush_wonder.h"
#include "game/ingame/rush/tap_rings.h"
#include "game/motions/effect_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

// The seconds in which taps count. Each is felt at once: the hero strikes, the boss gives, the ground and the eye
// tremble, a number springs up. What it all came to, the others hear at the end.

namespace Orvane {

// Each rush takes about as much of the boss as the one before, though it is shorter, and the third ends most fights. Of
// many hands each tap does less, or a team would fell him in the first.
float AlloutDirection::GetAttackRateOneTap() const
{
    constexpr float sharing = 0.6f;  // between one hand's work for all, and each one's for himself
    const auto members = static_cast<float>(std::max<std::size_t>(RunCoordinator::Instance().Players().size(), 1));
    return AttackRateOneTap * std::pow(RateGrowth, static_cast<float>(_rushes)) / std::pow(members, sharing);
}

void AlloutDirection::StartRushTap()
{
    if (!_isRush || _isRushTap || BossHP() < 1) return;
    _isRushTap = true;
    _rushState = RushState::Rush;
    _taps = _rushDamage = 0;
    _progressTime = _sinceStrike = _worth = 0;
    _isLeftNext = true;
    BossRushWindow->Initialize(TapSeconds(), RunCoordinator::Instance().Players().size() == 1);
    BossRushWindow->SetWords(Bout().Call, Manner().Unit);
    BossRushWindow->Open();
    BossRushWindow->PointAt(Bout().InTurn ? BossRushWindow::Spot::Left : BossRushWindow::Spot::Middle);
    BossRushWindow->OnTap().Subscribe([this](Vector2 at) { CountTap(at); }).AddTo(_tapping);
    BossRushWindow->OnSkip().Subscribe([this](Unit) { EndTaps(true); }).AddTo(_tapping);
    BoccoEffect->SetActive(true);
    if (_letterBox) _letterBox->Play("LetterBox_Shake");
    RunCoordinator::Instance().PlaySFX("SE_Ingame_Rush_Tap");
}

void AlloutDirection::OnUpdate()
{
    if (!_isRush) return;
    ThrowAbout();
    if (_isRushTap) CountDown();
}

void AlloutDirection::CountDown()
{
    if (BossHP() < 1) return StopRush();
    const float before = std::exchange(_progressTime, _progressTime + Time().delta);
    const auto passes = [&](float moment) { return before <= moment && _progressTime > moment; };
    const float end = TapSeconds();
    if (before <= end) {
        StrikeInTurn();
        BossRushWindow->UpdateCountBar(end, _progressTime);
    }
    if (passes(end - ChangeShakeTime)) BossRushWindow->CountBarFlashAnimation();
    if (passes(end)) {
        BossRushWindow->PlayTotalHitEffect(_taps);
        HangWonder();
    }
    if (passes(end + addTapTime)) EndTaps(false);
}

void AlloutDirection::CountTap(Vector2 at)
{
    const auto mine = RunCoordinator::Instance().MyPlayer();
    if (!mine || _taps >= LimitTapAmount || BossHP() < 1) return;
    ++_taps;
    const auto damage = DamageCalculator::Instance().GetRushOnceDamage();
    _rushDamage = ToInt32(static_cast<double>(_rushDamage) + damage.Damage);
    BossRushWindow->SetTapAmountText(_taps, _taps >= LimitTapAmount);
    BossRushWindow->TapUIAction(damage, at, DestroyTapEffectTime, RandamPositionRate);
    Strike(*mine);
    if (const auto beside = Friends->Strike()) StrikeAt(beside->place.WorldPosition().x);
    HangMore(at);
    Rings->Add();
    const float last =
        _progressTime > TapSeconds() - ChangeShakeTime ? 1.6f : 1.0f;  // the last seconds are the wildest
    AlloutShakeSource->Fire({0.07f * last * (_taps % 2 ? 1.0f : -1.0f), -0.1f * last, 0});
    constexpr float higher = 0.018f;  // of its pitch, each: one hears that it comes to something
    if (RunCoordinator::Instance().IsInGame()) {
        SoundPlayer::Instance().PlaySFX("se_character_common_action_hit_strike_01", 1, 0,
                                        1 + higher * static_cast<float>(_taps));
    }
}

// Every few taps one sees what they come to. A good thumb has it full just before the time ends.
void AlloutDirection::HangMore(Vector2 at)
{
    using Spot = BossRushWindow::Spot;
    constexpr float good = 6;  // taps a second
    const bool isLeft = at.x < Display::Current().Pixels().x / 2, isInTurn = Bout().InTurn;
    const bool isHeeded = !isInTurn || isLeft == _isLeftNext;
    if (isHeeded) _isLeftNext = !_isLeftNext;
    BossRushWindow->PointAt(!isInTurn ? Spot::None : _isLeftNext ? Spot::Left : Spot::Right);
    _worth += isHeeded ? 1.0f : 0.5f;
    if (!Finery->HangUpTo(static_cast<int>(RushFinery::Most * _worth / (good * TapSeconds())))) return;
    _beaten.Beat(static_cast<float>(Finery->Count()) / RushFinery::Most);
    RunCoordinator::Instance().PlaySFX(Finery->IsFull() ? "se_character_common_action_skill_max"
                                                        : "se_stage_item_star_get");
    if (Finery->IsFull()) BossRushWindow->SetCall("まんてん！！");
}

// Then all hold their breath. It falls when somebody taps once more.
void AlloutDirection::HangWonder()
{
    _tapping.Clear();
    TipCamera();
    RaiseWonder();
    constexpr float great = 1.2f;
    _wonder->Hang(Finery->IsFull() ? great : 1);
    BossRushWindow->PointAt(BossRushWindow::Spot::Middle);
    _beaten.Duck();
    BossRushWindow->AskForLast(Finery->IsFull() ? "でっかいの、せーのっ！" : "せーのっ！");
    Timer(LastTapLock)
        .SwitchMap([this](std::int64_t) { return BossRushWindow->OnTap().First(); })
        .Subscribe([this](Vector2) { LetFall(); })
        .AddTo(_tapping);
}

void AlloutDirection::LetFall()
{
    if (const auto mine = RunCoordinator::Instance().MyPlayer()) Strike(*mine);
    Rings->Add();
    AlloutShakeSource->Fire({0, -0.25f, 0});
    EndTaps(false);
}

// Nobody sees the others' taps: their heroes keep time.
void AlloutDirection::StrikeInTurn()
{
    constexpr float beat = 0.26f;
    _sinceStrike += Time().delta;
    if (_sinceStrike < beat) return;
    _sinceStrike -= beat;
    for (const auto& player : RunCoordinator::Instance().Players()) {
        if (player && player->IsRemote()) Strike(*player);
    }
}

void AlloutDirection::Strike(const PlayerController& player)
{
    const auto& hero = player.CurrentCharacter();
    hero.MotionController().PlayAction("charge_attack", -1);
    hero.Weight().Squash(-5);
    StrikeAt(hero.Place().WorldPosition().x);
    _beaten.Strike();
    const auto bits = Bits->System();
    bits->Stop(false);
    bits->Play(false);
}

void AlloutDirection::StrikeAt(float x) const
{
    constexpr float high = 2.2f;
    EffectManager::Instance().PlayHitEffect({x, _alloutTargetPosition.y + high, _alloutTargetPosition.z - 0.8f});
}

void AlloutDirection::ThrowAbout()
{
    if (!_bossFigure) return;
    _beaten.Pass(Time().delta);
    _bossFigure->Stretch = _beaten.Stretch();
    _bossFigure->Turn = _beaten.Turn();
    _bossFigure->Shift = {0, _beaten.Height(), 0};
}

// Who tapped nothing, or had no patience, is credited a few.
void AlloutDirection::EndTaps(bool isSkipped)
{
    if (!std::exchange(_isRushTap, false)) return;
    _tapping.Clear();
    BossRushWindow->CloseAnimation();
    if (_letterBox) _letterBox->Play("LetterBox_Close");
    _course = Finish().Subscribe();
    const auto mine = RunCoordinator::Instance().MyPlayer();
    if (!mine) return;
    const bool isCredited = _taps == 0 || (isSkipped && _taps < SkipTapAmount);
    const int damage = isCredited ? DamageCalculator::Instance().GetSkipRushOnceDamage(SkipTapAmount) : _rushDamage;
    mine->SetRushAllDamage(damage, _taps);
    mine->ReadyRushFinish();
}

}
