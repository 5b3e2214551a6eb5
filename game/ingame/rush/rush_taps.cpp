#include <algorithm>
#include <cmath>

#include "engine/animation/animator.h"
#include "engine/core/numbers.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/world_figure.h"
#include "game/combat/damage_calculator.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/ingame/rush/boss_rush_window.h"
#include "game/ingame/rush/tap_rings.h"
#include "game/motions/effect_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/run/run_coordinator.h"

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
    _taps = _rushDamage = _blows = 0;
    _progressTime = _sinceStrike = 0;
    BossRushWindow->Initialize(TapSeconds(), RunCoordinator::Instance().Players().size() == 1);
    BossRushWindow->Open();
    BossRushWindow->OnTap().Subscribe([this](Vector2 at) { CountTap(at); }).AddTo(_tapping);
    BossRushWindow->OnSkip().Subscribe([this](Unit) { EndTaps(true); }).AddTo(_tapping);
    BoccoEffect->SetActive(true);
    if (_letterBox) _letterBox->Play("LetterBox_Shake");
    RunCoordinator::Instance().PlaySFX("SE_Ingame_Rush_Tap");
}

void AlloutDirection::OnUpdate()
{
    if (!_isRush) return;
    Recoil();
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
        _tapping.Clear();
        BossRushWindow->PlayTotalHitEffect(_taps);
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
    Rings->Add();
    const float last =
        _progressTime > TapSeconds() - ChangeShakeTime ? 1.6f : 1.0f;  // the last seconds are the wildest
    AlloutShakeSource->Fire({0.07f * last * (_taps % 2 ? 1.0f : -1.0f), -0.1f * last, 0});
    RunCoordinator::Instance().PlaySFX("se_character_common_action_hit_strike_01");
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
    constexpr float high = 2.2f;
    const Vector3 at = hero.Place().WorldPosition();
    EffectManager::Instance().PlayHitEffect({at.x, at.y + high, _alloutTargetPosition.z - 0.8f});
    _recoil = _recoil > 0 ? -1.0f : 1.0f;
    ++_blows;
}

// He gives at each blow, and is beaten out of shape: in each rush into another one. What falls on him at the end leaves
// him flat.
void AlloutDirection::Recoil()
{
    if (!_bossFigure) return;
    constexpr float halfWay = 0.06f;  // seconds
    constexpr float enough = 26;      // blows
    constexpr float untilItFalls = 0.28f;
    constexpr Vector2 shapes[] = {{1.26f, 0.74f}, {0.74f, 1.2f}, {1.2f, 1.14f}};
    _recoil *= std::exp2(-Time().delta / halfWay);
    const float depth = std::abs(_recoil), beaten = Clamp01(static_cast<float>(_blows) / enough);
    Vector2 shape = Vector2{1, 1} + (shapes[_rushes % std::size(shapes)] - Vector2{1, 1}) * beaten;
    if (_rushState == RushState::Finish && (_sinceFinish += Time().delta) > untilItFalls) {
        const float after = _sinceFinish - untilItFalls;
        shape = Vector2{1.42f, 0.5f} + Vector2{-0.2f, 0.26f} * (std::exp(-5 * after) * std::sin(26 * after));
    }
    _bossFigure->Stretch = shape * Vector2{1 + 0.08f * depth, 1 - 0.1f * depth};
    _bossFigure->Turn = 3 * _recoil;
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
