#pragma once

#include "engine/rx/flow.h"
#include "game/data/tables/tutorial_tables.h"
#include "game/run/in_game_tutorial_type.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace engine {
class Animator;
class Label;
}

namespace Orvane {

class ImageInfoWindow;
class InGamePause;
class RunCoordinator;
class TutorialHints;

// Teaches a new player in his first run. The course and its boss say when it is time for what; then a short message
// comes, or a picture, and hands show the gesture. While there is something to read, all stand still.
class TutorialController : public ExclusiveButtonBlockUI {
public:
    void Standby(RunCoordinator& run, InGamePause& pause);

private:
    using Lesson = InGameTutorialType;

    void Begin(Lesson lesson);
    const Models::InGameTutorialData* MessageOf(Lesson lesson) const;
    Flow<Unit> Teach(Models::InGameTutorialData message, Lesson lesson);
    Flow<Unit> HoldUntilRead(Lesson lesson);
    Stream<Unit> IsDone(Lesson lesson) const;
    Flow<Unit> ShowPicture(std::string name, std::string words, Lesson lesson);
    Flow<Unit> GoOn();
    Flow<Unit> SlideOut();

    Ref<Animator> MessageAnimator;
    Ref<Label> MessageText;
    Ref<Button> CloseMessageButton;
    Ref<TutorialHints> Hints;

    Ref<RunCoordinator> _run;
    InGamePause* _pause = nullptr;
    Lesson _lesson = Lesson::LaneChange;  // the last
    bool _isOpenTips = false;
    bool _isRemainGesture = false;  // the hands stay for a while after their picture
    bool _hasJumped = false;
    bool _isFirstRush = true;
    bool _isFirstAroma = true;
    SerialSubscription _step;
    SerialSubscription _second;  // jump, when the first has come
    SerialSubscription _picture;
    Ref<ImageInfoWindow> _window;  // with the picture
};

}
