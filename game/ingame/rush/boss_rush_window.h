#pragma once

#include "engine/core/fields.h"
#include "engine/core/random.h"
#include "engine/input/pointer.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace engine {
class Animator;
class Image;
class Label;
class ParticleSystem;
class TouchArea;
}

namespace Orvane {

struct DamageInfo;

// How a hand shows what the thumb shall do. `ingame/rush_finger` moves it, by these names.
ENUM(RushHand, None = 0, Tap = 1, Left = 2, Right = 3, Beat = 4, Hold = 5, Held = 6, SwipeLeft = 7, SwipeRight = 8,
     BeatLeft = 9, BeatRight = 10)

// What one sees of the taps in a rush: the time that is left, how many there were, and what each did. It only shows;
// who counts is the rush's director.
class BossRushWindow : public ExclusiveButtonBlockUI {
public:
    void Initialize(float tapTime, bool canSkip);                     // shows the time that there will be
    void SetWords(const std::string& call, const std::string& unit);  // by which taps are counted
    void SetCall(const std::string& call);
    void Show(RushHand hand, float from = 0, bool insists = false);  // from this share on; it swells if it insists
    void Open();
    Stream<PointerEvent> OnPress() const;
    Stream<PointerEvent> OnMove() const;
    Stream<PointerEvent> OnRelease() const;
    Stream<int> OnKey() const;   // an arrow to the left -1, to the right 1, another one 0
    Stream<Unit> OnTap() const;  // by a finger or a key
    const Stream<Unit>& OnSkip() const { return _onSkip; }

    void TapUIAction(const DamageInfo& damage, Vector2 at, float effectLife, Vector2 spread);
    void SetTapAmountText(int count, bool isMaximum);
    void UpdateCountBar(float tapTime, float elapsed);
    void CountBarFlashAnimation() const;
    void PlayTotalHitEffect(int count) const;
    void AskForLast(const std::string& call);  // one tap more
    void CloseAnimation();
    void Close();

protected:
    void OnStart() override;

private:
    void EndCount();

    Ref<Entity> RushCanvas;
    Ref<TouchArea> TapButton;
    Ref<Button> SkipButton;
    Ref<Entity> TapEffects;  // parent of what a tap brings
    Ref<Label> TimeText, TimeDecimalText, TotalHitText;
    Ref<Image> TimeSlider;
    Ref<Animator> TimeSliderAnimator, HitTextAnimator, RendaTextAnimator;
    Ref<Entity> HitText, MaxText;
    Ref<Label> Words;  // what is called to whoever taps
    Ref<Entity> TapFinger;
    Ref<Entity> TapDamageEffect, CriticalTapDamageEffect, TapEffect;  // templates
    std::vector<Ref<ParticleSystem>> TimerFinishEffect;               // by the digits of the count
    float DelayTotalHitOutTime = 0.8f;

    RushHand _hand = RushHand::None;
    bool _insists = false;
    bool _isCounting = false;  // the time that is left
    Subject<Unit> _onSkip;
    RandomSource _chance;  // of its own: where numbers spring up changes nobody's luck
};

}
