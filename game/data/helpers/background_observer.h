#pragma once

#include "framework/app/unique_component.h"

namespace Orvane {

// Whether the player looks at something else: the application has lost the focus or is paused.
class BackgroundObserver : public Host::UniqueComponent<BackgroundObserver> {
public:
    BackgroundObserver();

    const ReadOnlyProperty<bool>& IsBackGround() const { return _isBackGround; }

private:
    void OnCreate() override { DontDestroy(); }

    Property<bool> _isFocus{true};
    Property<bool> _isPause{false};
    ReadOnlyProperty<bool> _isBackGround;
};

}
