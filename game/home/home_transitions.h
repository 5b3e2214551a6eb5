#pragma once

#include "engine/rx/flow.h"
#include "framework/app/scenes.h"

// How the player comes home. The home screen's things are loaded while the screen is covered. If they can't be had he
// reads so and is back at the title.
namespace Orvane {

// For those who come home by a menu, in a scene whose course wasn't needed so far.
bool IsHomeCourseThere();
Stream<Unit> ShowHomeCourse();

// From the title, behind the load view and its bar. Make it right before the change: what is loaded is settled then.
class TitleToHomeTransition : public ITransition {
public:
    TitleToHomeTransition();
    Stream<Unit> Leave() override;
    Stream<Unit> Entry() override;
};

// From a run, behind any other style.
class ToHomeTransitionController : public ITransition {
public:
    // `onCovered` may free what the run has used.
    explicit ToHomeTransitionController(Function<void()> onCovered, std::shared_ptr<ITransition> style = BlackFade());
    Stream<Unit> Leave() override;
    Stream<Unit> Entry() override;

private:
    static std::shared_ptr<ITransition> BlackFade();

    Function<void()> _onCovered;
    std::shared_ptr<ITransition> _style;
};

}
