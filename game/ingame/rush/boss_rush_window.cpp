/*
 * Turns touches and keys into streams for the rush's director and draws what he reports back:
 * time, count, damage numbers and the hand. Initialize prepares the display while it is still
 * hidden, and Open shows it and starts the counting state. That state ends once, through
 * AskForLast or CloseAnimation, whichever comes first. CloseAnimation only fades things out; Close
 * then hides the canvas and clears leftover effects.
 */
#include "game/ingame/rush/boss_rush_window.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/touches.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/combat/damage_info.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(BossRushWindow, RushCanvas, TapButton, SkipButton, TapEffects, TimeText, TimeDecimalText, TotalHitText,
       TimeSlider, TimeSliderAnimator, HitTextAnimator, RendaTextAnimator, HitText, MaxText, Words, TapFinger,
       TapDamageEffect, CriticalTapDamageEffect, TapEffect, TimerFinishEffect, DelayTotalHitOutTime)

void BossRushWindow::OnStart()
{
    ExclusiveButtonBlockUI::OnStart();
    Bind(SkipButton, MenuButtonType::Common, [this] { _onSkip.OnNext(); });
}

void BossRushWindow::Initialize(float tapTime, bool canSkip)
{
    // With nothing elapsed the bar stands full and the text shows the whole time, ready before
    // Open.
    UpdateCountBar(tapTime, 0);
    SetTapAmountText(0, false);
    SkipButton->Self().SetActive(canSkip);
    RushCanvas->SetActive(false);
}

void BossRushWindow::SetWords(const std::string& call, const std::string& unit)
{
    SetCall(call);
    HitText->Get<Label>()->SetText(unit);
}

void BossRushWindow::SetCall(const std::string& call) { Words->SetText(call); }

void BossRushWindow::Show(RushHand hand, float from, bool insists)
{
    // Compared apart from the hand and before it, so that the same hand can begin or cease to
    // swell without its motion starting over.
    if (std::exchange(_insists, insists) != insists) TapFinger->Get<Animator>()->Play(insists ? "Swells" : "Calm", 1);
    // Asking again for the hand that is already shown changes nothing, so this may be called
    // repeatedly; a new share to start from counts only when the hand changes.
    if (std::exchange(_hand, hand) == hand) return;
    TapFinger->SetActive(hand != RushHand::None);
    if (hand == RushHand::None) return;
    const auto motion = TapFinger->Get<Animator>();
    motion->Play(engine::Name(hand), 0, from);
    motion->Refresh();
}

void BossRushWindow::Open()
{
    RushCanvas->SetActive(true);
    _isCounting = true;
    TimeSliderAnimator->Play("idle");
    HitTextAnimator->Play("idle");
    RendaTextAnimator->Play("renda_Animation");
}

// On the way down, not up: it is felt at once, and with two thumbs one is twice as fast.
Stream<PointerEvent> BossRushWindow::OnPress() const { return TapButton->OnPointerDown(); }
Stream<PointerEvent> BossRushWindow::OnMove() const { return TapButton->OnDrag(); }
Stream<PointerEvent> BossRushWindow::OnRelease() const { return TapButton->OnPointerUp(); }

// A key reaches it where a finger would, and not through what lies above.
Stream<int> BossRushWindow::OnKey() const
{
    // Right gives 1, left -1, and space 0, since neither comparison holds for it.
    const auto side = [](Key key) { return (key == Key::Right ? 1 : 0) - (key == Key::Left ? 1 : 0); };
    return Input::Current()
        .keyPressed.Filter([](Key key) { return key == Key::Space || key == Key::Left || key == Key::Right; })
        .Filter([button = TapButton](Key) {
            // The button must be the topmost target at its own centre, so a window lying over it
            // blocks the keys just as it blocks a finger.
            return button && Touches::Current().TargetAt(button->Frame().ScreenArea().Center()) == button;
        })
        .Map(side);
}

Stream<Unit> BossRushWindow::OnTap() const { return Merge(OnPress().ToUnit(), OnKey().ToUnit()); }

void BossRushWindow::TapUIAction(const DamageInfo& damage, Vector2 at, float effectLife, Vector2 spread)
{
    const auto area = TapEffects->Get<Rectangle>();
    const auto add = [&](const Ref<Entity>& original, Vector2 where) -> Entity& {
        auto& one = TemplateFactory::Clone(*original, {.parent = TapEffects.Get()});
        one.Get<Rectangle>()->SetAnchoredPosition(where);
        one.Destroy(effectLife);
        return one;
    };
    add(TapEffect, area->ToLocal(at));
    const Vector2 half = area->Size() / 2;
    // The number springs up around the middle, not under the finger. With an area 1000 wide and a
    // spread of 0.62, x lies between -310 and 310.
    const Vector2 anywhere{_chance.Range(-1.0f, 1.0f) * spread.x * half.x,
                           _chance.Range(-1.0f, 1.0f) * spread.y * half.y};
    add(damage.IsCritical ? CriticalTapDamageEffect : TapDamageEffect, anywhere)
        .GetInChildren<Label>()
        ->SetText(damage.Damage);
}

void BossRushWindow::SetTapAmountText(int count, bool isMaximum)
{
    TotalHitText->SetText(count);
    HitText->SetActive(!isMaximum);
    MaxText->SetActive(isMaximum);
    // A count of zero plays nothing, so the reset in Initialize doesn't make the number jump.
    if (count > 0) HitTextAnimator->Play(isMaximum ? "totalhit_count_Max_Animation" : "totalhit_count_Animation");
}

void BossRushWindow::UpdateCountBar(float tapTime, float elapsed)
{
    const float left = std::max(tapTime - elapsed, 0.0f), whole = std::floor(left);
    // Without any tap time the fill is left as it was, which avoids dividing by zero.
    if (tapTime > 0) TimeSlider->SetFill(left / tapTime);
    TimeText->SetText(static_cast<int>(whole));
    // Hundredths are cut off, not rounded, so they can't reach 100. For 3 s with 1.25 elapsed,
    // 1.75 is left: the texts are 1 and .75, and the bar is filled to about 0.58.
    TimeDecimalText->SetText(Format(".{0:00}", static_cast<int>((left - whole) * 100)));
}

void BossRushWindow::CountBarFlashAnimation() const { TimeSliderAnimator->Play("timegauge_Animation"); }

void BossRushWindow::PlayTotalHitEffect(int count) const
{
    // The effect is chosen by the length of the number: 50 has two digits and takes the second
    // one. A negative count is treated as 0, which has one digit. If there is no effect for so
    // many digits, only the sound plays.
    const std::size_t digits = std::to_string(std::max(count, 0)).size();
    if (digits <= TimerFinishEffect.size()) TimerFinishEffect[digits - 1]->Restart();
    SoundPlayer::Instance().PlaySFX("SE_Ingame_Rush_Hit_Confirm");
}

void BossRushWindow::EndCount()
{
    // AskForLast may already have ended the count when CloseAnimation comes; the flag keeps the
    // gauge from sliding out twice. Open sets it again for the next rush.
    if (!std::exchange(_isCounting, false)) return;
    TimeSliderAnimator->Play("timegauge_slideout_Animation");
    SkipButton->Self().SetActive(false);
}

void BossRushWindow::AskForLast(const std::string& call)
{
    SetCall(call);
    EndCount();
}

void BossRushWindow::CloseAnimation()
{
    Show(RushHand::None);
    EndCount();
    RendaTextAnimator->Play("renda_fadeout_Animation");
    // The total stays readable for a while after the call has begun to fade, so the canvas must
    // remain active until this has played.
    Alarm::Timer(DelayTotalHitOutTime)
        .Subscribe([this](std::int64_t) { HitTextAnimator->Play("totalhit_count_fadeout_Animation"); })
        .AddTo(this);
}

void BossRushWindow::Close()
{
    // Effects whose life isn't over yet would otherwise still be there at the next Open.
    // Everything under this parent goes, so the templates have to lie elsewhere.
    for (const auto& one : TapEffects->ChildList()) one->Destroy();
    RushCanvas->SetActive(false);
}

}
