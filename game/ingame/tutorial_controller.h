#pragma once

#include <optional>
#include <set>
#include <vector>

#include "engine/rx/flow.h"
#include "game/data/tables/tutorial_tables.h"
#include "game/run/in_game_tutorial_type.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace engine {
class Animator;
class Label;
class Rectangle;
}

namespace Orvane {

class EnemyController;
class FreeMoment;
class ImageInfoWindow;
class InGamePause;
class RunCoordinator;
class TutorialHints;

// Teaches a new player in his first run. The course and its boss say when it is time for what; then a line comes, or a
// picture, and hands show the gesture. A picture waits until nobody would miss anything for it, and all stand still
// while it is read.
//
// A lesson ends when the player has done what it says, and he is praised. One that he hasn't tried comes back.
class TutorialController : public ExclusiveButtonBlockUI {
public:
    void Standby(RunCoordinator& run, InGamePause& pause);

private:
    using Lesson = InGameTutorialType;
    using Message = Models::InGameTutorialData;
    struct Due {
        Lesson lesson;
        int times = 0;    // that it has been shown
        double from = 0;  // on the game's clock: not before
    };

    void WatchDeeds();
    Flow<Unit> Flee(Lesson lesson);
    bool IsHit() const;
    void Do(Lesson lesson);
    bool IsLearned(Lesson lesson) const { return _learned.contains(lesson); }

    void Begin(Lesson lesson);
    const Message* MessageOf(Lesson lesson) const;
    Flow<Unit> TeachInTurn();
    bool Choose();
    bool IsTimeFor(const Due& one) const;
    bool IsTrue(Lesson lesson) const;

    Flow<Unit> Teach(Message message);
    Flow<Unit> ShowInTurn(Message message);
    Flow<Unit> StandsBeforeShield();
    Flow<Unit> ShowLine(Message message);
    static Flow<Unit> RedHasPassed();
    Flow<Unit> HoldUntilRead();
    Flow<Unit> FlashPicture(Lesson lesson, std::string words, float seconds);
    Flow<Unit> ExplainRush(Message message);
    Flow<Unit> Praise(std::string words);
    void Write(const std::string& words);
    Flow<Unit> SlideOut();

    Ref<Animator> MessageAnimator;
    Ref<Label> MessageText;
    Ref<Rectangle> MessagePlace;
    Ref<Rectangle> MessagePoint, BossMessagePoint;  // where that is, on the way and before a boss
    Ref<Button> CloseMessageButton;
    Ref<TutorialHints> Hints;
    Ref<FreeMoment> Moment;

    Ref<RunCoordinator> _run;
    InGamePause* _pause = nullptr;
    std::set<Lesson> _learned, _raised, _shown;
    std::set<Lesson> _deeds;          // done before it was time for them
    std::optional<Lesson> _toPraise;  // done when its words were gone
    std::vector<Due> _due;            // the newest first
    Due _now{Lesson::LaneChange};     // is taught, or was last
    int _lane = 0;                    // before the next swipe, from the first lesson on
    bool _isTeaching = false;
    bool _isFirstRush = true;
    bool _isRushWaiting = false;
    bool _isCutShort = false;  // the last line, by a skill
};

}
