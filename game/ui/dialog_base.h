#pragma once

#include "engine/animation/tween.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Why a dialog was closed.
ENUM(DialogCause, Close = 0, Cancel = 1, Complete = 2, Error = 3)

// A window that grows over what lies below, and shrinks away again. Its parts are found by their tags in the template:
// "DialogWindow" scales, "DialogFilter" veils the screen behind it, "DialogBlind" lies over all and is cleared. One
// without a window comes and goes at once. The same object is opened many times.
class DialogBase : public ExclusiveButtonBlockUI {
public:
    using Cause = DialogCause;

    // Both yield at once. OnClose tells when it is gone, OnCompleteStartAnimation when it stands.
    virtual Stream<Unit> Open();
    virtual Stream<Unit> Close(Cause cause);

    Stream<Cause> OnClose() const { return _onClose; }
    Stream<Unit> OnCancel() const { return Closed(Cause::Cancel); }
    Stream<Unit> OnComplete() const { return Closed(Cause::Complete); }
    Stream<Unit> OnError() const { return Closed(Cause::Error); }
    Stream<Unit> OnCompleteStartAnimation() const { return startAnimationComplete; }

    void OpenAnimation();
    void CloseAnimation(Cause cause);

protected:
    void BindClose(const Ref<Button>& button, MenuButtonType type = MenuButtonType::CloseWindow,
                   Cause cause = Cause::Close);

private:
    Stream<Unit> Closed(Cause cause) const;
    void FindParts();
    void Begin(const Ptr<Sequence>& motion, Function<void()> atEnd);
    Ptr<Tween> FadeFilter(float from, float to);

    Ref<Entity> _window;
    Ref<Entity> _filter;
    Ref<Entity> _blind;
    std::string _windowTag = "DialogWindow";
    std::string _filterTag = "DialogFilter";
    std::string _blindTag = "DialogBlind";
    float _blurTime = 0.3f;
    float _scaleTime = 0.3f;
    float _scaleDelayTime = 0.1f;

    Ptr<Tween> _motion;
    Subject<Cause> _onClose;
    Subject<Unit> startAnimationComplete;
};

}
