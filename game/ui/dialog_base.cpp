/*
 * Opens and closes a dialog with one motion at a time. Both ways first complete a motion that
 * still runs, so its listeners are told, then look up the parts, set the state from which to start
 * and hand a new sequence to Begin. Without a window both ends are reached at once.
 */
#include "game/ui/dialog_base.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"

namespace Orvane {

FIELDS(DialogBase, _window, _filter, _blind, _windowTag, _filterTag, _blindTag, _blurTime, _scaleTime, _scaleDelayTime)

Stream<Unit> DialogBase::Open()
{
    // Nothing moves until somebody subscribes to the stream.
    return Defer([this] {
        OpenAnimation();
        return ReturnUnit();
    });
}

Stream<Unit> DialogBase::Close(Cause cause)
{
    return Defer([this, cause] {
        CloseAnimation(cause);
        return ReturnUnit();
    });
}

void DialogBase::BindClose(const Ref<Button>& button, MenuButtonType type, Cause cause)
{
    Bind(button, type, [this, cause] { return Close(cause); });
}

Stream<Unit> DialogBase::Closed(Cause cause) const
{
    return _onClose.Filter([cause](const Cause& why) { return why == cause; }).ToUnit();
}

void DialogBase::FindParts()
{
    const std::pair<Ref<Entity>*, const std::string*> parts[] = {
        {&_window, &_windowTag}, {&_filter, &_filterTag}, {&_blind, &_blindTag}};
    for (const auto& [part, tag] : parts) {
        // A part that is already set is kept, and of several entities with the same tag the first
        // one visited wins.
        if (*part) continue;
        Self().Visit([&](const Entity& entity) {
            if (!*part && entity.tag == *tag) *part = const_cast<Entity*>(&entity);
        });
    }
    if (!_blind) return;
    if (const auto image = _blind->Get<Image>()) image->SetColor({0, 0, 0, 0});
}

// A second motion never runs beside the first, whose end is told before it begins.
void DialogBase::Begin(const Ptr<Sequence>& motion, Function<void()> atEnd)
{
    _motion = motion;
    // Real time lets a dialog move even while the game's own clock is stopped.
    motion->SetClock(Clock::Real);
    motion->OnComplete(std::move(atEnd));
}

Ptr<Tween> DialogBase::FadeFilter(float from, float to)
{
    const auto image = _filter ? _filter->Get<Image>() : Ref<Image>();
    // Without a filter this still runs and only takes up its time.
    const auto tween = Count<float>(this, from, to, _blurTime, [image](float alpha) {
        if (image) image->SetColor({1, 1, 1, alpha});
    });
    tween->SetEase(Ease::InOutSine);
    return tween;
}

void DialogBase::OpenAnimation()
{
    if (const auto running = std::exchange(_motion, {})) running->Complete();
    FindParts();
    if (!_window) {
        SetActive(true);
        return startAnimationComplete.OnNext();
    }
    _window->place.scale = {0, 0, 0};
    const auto group = _window->GetOrAdd<CanvasGroup>();
    // The last closing left the window transparent and deaf to taps.
    group->SetAlpha(1);
    group->SetInteractable(true);
    _window->SetActive(true);
    const auto motion = Sequence::Make(this);
    const auto grow = ScaleTo(*_window, Vector3::One, _scaleTime);
    // With the default times the window waits 0.1 and grows for 0.3, so it stands at 0.4, after
    // the veil's 0.3.
    grow->SetEase(Ease::OutBack)->SetDelay(_scaleDelayTime);
    motion->Append(FadeFilter(0, 1))->Join(grow);
    Begin(motion, [this] { startAnimationComplete.OnNext(); });
    SetActive(true);
}

void DialogBase::CloseAnimation(Cause cause)
{
    if (const auto running = std::exchange(_motion, {})) running->Complete();
    FindParts();
    if (!_window) {
        SetActive(false);
        return _onClose.OnNext(cause);
    }
    _window->place.scale = Vector3::One;
    const auto group = _window->GetOrAdd<CanvasGroup>();
    group->SetInteractable(false);  // or a second tap would do again what closed it
    const auto motion = Sequence::Make(this);
    const auto shrink = ScaleTo(*_window, Vector3::Zero, _scaleTime);
    shrink->SetEase(Ease::OutQuint)->SetDelay(_scaleDelayTime);
    // The window fades in half the veil's time, 0.15 by default, and so is gone from sight before
    // it has shrunk away.
    motion->Append(FadeFilter(1, 0))->Join(shrink)->Join(Count<float>(this, 1, 0, _blurTime / 2, [group](float alpha) {
        group->SetAlpha(alpha);
    }));
    Begin(motion, [this, cause] {
        // Hidden before the listeners are told, or one that opens the dialog again at once would
        // see it vanish.
        SetActive(false);
        _onClose.OnNext(cause);
    });
}

}
