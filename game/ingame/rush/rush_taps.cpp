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
#include "framework/prefs/player_prefs.h"
#include "game/bosses/rush_gift.h"
#include "game/bosses/rush_wonder.h"
#include "game/combat/damage_calculator.h"
#include "game/enemies/enemy_controller.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/ingame/rush/boss_rush_window.h"
#include "game/ingame/rush/rush_finery.h"
#include "game/ingame/rush/rush_friends.h"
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

namespace {

constexpr const char* KnowsRelease = "RushReleased";

}

// Each rush takes about as much of the boss as the one before, though it is shorter, and the third ends most fights. Of
// many hands each tap does less, or a team would fell him in the first. So it does where there is more time for them.
float AlloutDirection::GetAttackRateOneTap() const
{
    constexpr float sharing = 0.6f;  // between one hand's work for all, and each one's for himself
    const auto members = static_cast<float>(std::max<std::size_t>(RunCoordinator::Instance().Players().size(), 1));
    return AttackRateOneTap * std::pow(RateGrowth, static_cast<float>(std::min(_rushes, Greatest))) /
           (std::pow(members, sharing) * Longer());
}

float AlloutDirection::Longer() const { return IsLater() ? std::max(1.0f, Bout().Seconds / LaterTapTime) : 1; }

// From the third on a tap does no more than before, but he can bear less and less of it.
float AlloutDirection::Weariness() const
{
    return std::pow(RateGrowth, static_cast<float>(std::max(_rushes - Greatest, 0)));
}

void AlloutDirection::StartRushTap()
{
    if (!_isRush || _isRushTap || BossHP() < 1) return;
    _isRushTap = true;
    _rushState = RushState::Rush;
    _taps = _rushDamage = 0;
    _progressTime = _sinceStrike = _worth = 0;
    _toSee = IsLater() ? 0 : SeeTime;
    BossRushWindow->Initialize(TapSeconds(), RunCoordinator::Instance().Players().size() == 1);
    BossRushWindow->SetWords(Call(), Manner().Unit);
    BossRushWindow->Open();
    _thumb.Begin(Bout().Thumb, TapSeconds(), Bout().Full);
    ShowThumb();
    ListenToThumbs();
    BossRushWindow->OnSkip().Subscribe([this](Unit) { EndTaps(true); }).AddTo(_tapping);
    BoccoEffect->SetActive(true);
    if (_letterBox) _letterBox->Play("LetterBox_Shake");
    RunCoordinator::Instance().PlaySFX("SE_Ingame_Rush_Tap");
}

std::string AlloutDirection::Call() const
{
    const auto gift = Gift();
    return gift ? gift->Called() : Bout().Call;
}

// Of two thumbs the later one holds and swipes; both may drum.
void AlloutDirection::ListenToThumbs()
{
    const auto x = [](Vector2 at) { return at.x / Display::Current().Pixels().x; };
    BossRushWindow->OnPress()
        .Subscribe([this, x](const PointerEvent& finger) {
            _finger = finger.id;
            _touched = finger.position;
            Count(_thumb.Press(x(finger.position)), finger.position);
        })
        .AddTo(_tapping);
    const auto isLast = [this](const PointerEvent& finger) { return finger.id == _finger; };
    BossRushWindow->OnMove()
        .Filter(isLast)
        .Subscribe([this, x](const PointerEvent& finger) { Count(_thumb.Move(x(finger.position)), finger.position); })
        .AddTo(_tapping);
    BossRushWindow->OnRelease()
        .Filter(isLast)
        .Subscribe([this](const PointerEvent& finger) { Count(_thumb.Release(), finger.position); })
        .AddTo(_tapping);
    BossRushWindow->OnKey()
        .Subscribe([this](int side) {
            _touched = Display::Current().Pixels() * Vector2{0.5f + 0.25f * static_cast<float>(side), 0.45f};
            Count(_thumb.Key(side), _touched);
        })
        .AddTo(_tapping);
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
    // The clock waits for who still looks at what the hand does. So does the hand, if it will turn round.
    _toSee = std::max(_toSee - Time().delta, 0.0f);
    const float before = std::exchange(_progressTime, _progressTime + (_toSee > 0 ? 0 : Time().delta));
    const bool isHandWaiting = _toSee > 0 && _thumb.Way() == ThumbWay::Swipe;
    const auto passes = [&](float moment) { return before <= moment && _progressTime > moment; };
    const float end = TapSeconds();
    if (before <= end) {
        StrikeInTurn();
        if (!isHandWaiting) Count(_thumb.Pass(Time().delta), _touched);
        if (_thumb.IsCalled()) RunCoordinator::Instance().PlaySFX("se_ui_timecount");  // a thumb can follow its ear
        ShowThumb();
        BossRushWindow->UpdateCountBar(end, _progressTime);
    }
    if (passes(end - ChangeShakeTime)) BossRushWindow->CountBarFlashAnimation();
    if (passes(end)) {
        Count(_thumb.Release(), _touched);  // whoever still holds him lets go now
        BossRushWindow->PlayTotalHitEffect(_taps);
        HangWonder();
    }
    if (passes(end + addTapTime)) EndTaps(false);
}

// One sees what to do, and the boss does his part.
void AlloutDirection::ShowThumb()
{
    const bool isLeft = _thumb.Side() < 0, isHeld = _thumb.Held() >= 0;
    switch (_thumb.Way()) {
        case ThumbWay::Drum:
            return BossRushWindow->Show(RushHand::Tap);
        case ThumbWay::InTurn:
            return BossRushWindow->Show(isLeft ? RushHand::Left : RushHand::Right);
        case ThumbWay::InTime:
            _beaten.SwingTo(_thumb.Beats());
            return BossRushWindow->Show(RushHand::Beat);
        case ThumbWay::Swing:
            _beaten.SwingTo(_thumb.Beats());
            return BossRushWindow->Show(isLeft ? RushHand::BeatLeft : RushHand::BeatRight);
        case ThumbWay::Hold: {
            _beaten.Press(isHeld ? _thumb.Held() / RushThumb::Best : 0);
            if (isHeld) TellWhen();
            const bool insists = _thumb.IsHasty();  // it shows that to the end, whoever taps meanwhile
            if (insists || !isHeld) return BossRushWindow->Show(RushHand::Hold, 0, insists);
            return BossRushWindow->Show(RushHand::Held, _thumb.Held() / RushThumb::Over);
        }
        default:
            BossRushWindow->Show(isLeft ? RushHand::SwipeLeft : RushHand::SwipeRight);
    }
}

// His words only cheer. Whoever has never let go of a full one hears when, a moment ahead, as long as a thumb needs.
void AlloutDirection::TellWhen() const
{
    constexpr float ahead = 0.1f;
    if (_isLast || PlayerPrefsStaticInstance::HasKey(KnowsRelease)) return;
    BossRushWindow->SetCall(_thumb.Held() < RushThumb::Ready - ahead ? "まって……" : "いま！");
}

void AlloutDirection::LearnRelease() const
{
    if (PlayerPrefsStaticInstance::HasKey(KnowsRelease)) return;
    PlayerPrefsStaticInstance::SetInt(KnowsRelease, 1);
    if (!_isLast) BossRushWindow->SetCall(Call());
}

void AlloutDirection::Count(const RushBlow& blow, Vector2 at)
{
    const auto mine = RunCoordinator::Instance().MyPlayer();
    const bool isAsShown = blow.taps > 0 && blow.worth >= static_cast<float>(blow.taps);
    if (isAsShown || _thumb.Held() >= 0) _toSee = 0;
    if (blow.isGood && _thumb.Way() == ThumbWay::Hold) LearnRelease();
    const int taps = std::min(blow.taps, LimitTapAmount - _taps);
    if (!mine || taps < 1 || BossHP() < 1) return;
    _taps += taps;
    auto damage = DamageCalculator::Instance().GetRushOnceDamage();
    damage.Damage = ToInt32(static_cast<double>(damage.Damage) * taps);
    damage.IsCritical = damage.IsCritical || blow.isGood;
    _rushDamage = ToInt32(static_cast<double>(_rushDamage) + damage.Damage);
    GoOnToTheLast();
    BossRushWindow->SetTapAmountText(_taps, _taps >= LimitTapAmount);
    BossRushWindow->TapUIAction(damage, at, DestroyTapEffectTime, RandamPositionRate);
    Strike(*mine);
    if (const auto beside = Friends->Strike()) StrikeAt(beside->place.WorldPosition().x);
    HangMore(blow.worth);
    Rings->Add();
    const float last =
        _progressTime > TapSeconds() - ChangeShakeTime ? 1.6f : 1.0f;  // the last seconds are the wildest
    const float strong = blow.isGood ? 1.8f : 1.0f;
    AlloutShakeSource->Fire({0.07f * last * strong * (_taps % 2 ? 1.0f : -1.0f), -0.1f * last * strong, 0});
    if (blow.isGood) return Answer(taps);
    if (RunCoordinator::Instance().IsInGame())
        SoundPlayer::Instance().PlaySFX("se_character_common_action_hit_strike_01", 1, 0, Pitch());
}

// He can't hold out any longer, and all want to have been there. Each counts what he does himself for all.
void AlloutDirection::GoOnToTheLast()
{
    const auto members = static_cast<double>(RunCoordinator::Instance().Players().size());
    if (!IsLater() || _isLast || Boss()->IsSpecialInvincible || !Fells(ToInt32(Weariness() * _rushDamage * members)))
        return;
    _isLast = true;
    BossRushWindow->SetCall("もう ひといき！！");
    Cheer->Play(true);
    RunCoordinator::Instance().PlaySFX("se_character_common_action_skill_max");
}

// All see and hear that this was just right.
void AlloutDirection::Answer(int taps) const
{
    constexpr float middle = 3;
    const bool isRare = taps > 1;  // else one wouldn't see him for stars
    if (isRare) EffectManager::Instance().PlayCriticalHitEffect(_alloutTargetPosition + Vector3{0, middle, -0.8f});
    if (RunCoordinator::Instance().IsInGame() && !Manner().Answer.empty())
        SoundPlayer::Instance().PlaySFX(Manner().Answer, 1, 0, Pitch());
}

// It rises with each tap: one hears that it comes to something.
float AlloutDirection::Pitch() const { return 1 + 0.018f * static_cast<float>(_taps); }

// Every few taps one sees what they come to. A good thumb has it full just before the time ends.
void AlloutDirection::HangMore(float worth)
{
    const float good = _isLast ? 5 : 6.2f;  // taps a second: the greatest is for everybody
    _worth += worth;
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
    _wonder->Hang((Finery->IsFull() ? great : 1) * (_isLast ? great : 1));
    _thumb.Begin(ThumbWay::Drum, addTapTime);
    BossRushWindow->Show(RushHand::Tap);
    _beaten.Duck();
    BossRushWindow->AskForLast(Finery->IsFull() ? "でっかいの、せーのっ！" : "せーのっ！");
    Timer(LastTapLock)
        .SwitchMap([this](std::int64_t) { return BossRushWindow->OnTap().First(); })
        .Subscribe([this](Unit) { LetFall(); })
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
    _beaten.Strike(_thumb.Side());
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
