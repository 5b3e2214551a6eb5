#include "game/ingame/tutorial_controller.h"

#include <utility>

#include "engine/animation/animator.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/data/master_helper.h"
#include "game/data/master_tables.h"
#include "game/ingame/in_game_pause.h"
#include "game/ingame/tutorial_hints.h"
#include "game/player/operation.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/run/run_coordinator.h"
#include "game/ui/image_info_window.h"

namespace Orvane {

FIELDS(TutorialController, MessageAnimator, MessageText, CloseMessageButton, Hints)

namespace {

using Lesson = InGameTutorialType;

constexpr float Frames_A_Second = 60;

// What needs more than a line.
std::string PictureOf(Lesson lesson)
{
    switch (lesson) {
        case Lesson::Attack:
            return "tips_tutorial_inGame_enemy.png";
        case Lesson::BossShield:
            return "tips_tutorial_inGame_shield.png";
        case Lesson::BossAroma:
            return "tips_tutorial_inGame_aroma.png";
        case Lesson::BossRushStart:
            return "tips_tutorial_inGame_rush.png";
        default:
            return {};
    }
}

float GestureTime(Lesson lesson) { return lesson == Lesson::Attack ? 2 : lesson == Lesson::BossShield ? 1.5f : 0; }

}

void TutorialController::Standby(RunCoordinator& run, InGamePause& pause)
{
    _run = &run;
    _pause = &pause;
    for (const auto lesson : {Lesson::Attack, Lesson::BossShield, Lesson::BossAroma, Lesson::BossRushStart}) {
        DrawingsAhead::Current().Picture(PictureOf(lesson));
    }
    Self().SetActive(true);
    Hints->Follow(&run.MyPlayer()->Self());
    Hints->Hide();
    CloseMessageButton->Self().SetActive(false);
    run.MyPlayer()->IsCharacterChangeAllowed = false;  // one thing after another
    run.Events.SuccessJumpEvent.First().Subscribe([this](Unit) { _hasJumped = true; }).AddTo(this);
    Bind(CloseMessageButton, MenuButtonType::Common, [this] { _pause->IsPause.Set(false); });
    pause.IsPause.Changes()
        .Filter([](bool isPause) { return !isPause; })
        .SwitchMap([this](bool) { return GoOn(); })
        .Subscribe()
        .AddTo(this);
    MasterHelper::LoadTables({"IGT"})
        .FlatMap([events = Stream<Lesson>(run.Events.TutorialEvent)](Unit) { return events; })
        .Subscribe([this](Lesson lesson) { Begin(lesson); })
        .AddTo(this);
}

void TutorialController::Begin(Lesson lesson)
{
    switch (lesson) {
        case Lesson::Lift:
        case Lesson::Throw:
        case Lesson::BossRush:
        case Lesson::BossAromaThrow:
        case Lesson::BossChance:
            return;
        case Lesson::Jump2:  // whoever hasn't jumped yet learns that first
            if (_lesson == Lesson::Jump && !_hasJumped) {
                _second = _run->Events.SuccessJumpEvent.First().Subscribe([this](Unit) {
                    if (_lesson == Lesson::Jump) Begin(Lesson::Jump2);
                });
                return;
            }
            break;
        case Lesson::BossRushStart:
            if (!std::exchange(_isFirstRush, false)) return _pause->TutorialRushStart();
            break;
        case Lesson::BossAroma:
            if (!std::exchange(_isFirstAroma, false)) return;
            break;
        case Lesson::BossShield:
            _run->MyPlayer()->IsCharacterChangeAllowed = true;
            break;
        default:
            break;
    }
    _lesson = lesson;
    if (const auto* message = MessageOf(lesson)) _step = Teach(*message, lesson).Subscribe();
}

// The rows stand in the order of the lessons, from the first one's number on.
const Models::InGameTutorialData* TutorialController::MessageOf(Lesson lesson) const
{
    const auto& rows = Own<MasterTables>().Get<Models::InGameTutorial>().InGameTutorials;
    if (rows.empty()) return nullptr;
    const auto* found = rows.Find(rows.front().No + static_cast<int>(lesson));
    return found ? found : &rows.front();
}

Flow<Unit> TutorialController::Teach(Models::InGameTutorialData message, Lesson lesson)
{
    co_await SlideOut();
    Hints->Show(lesson);
    if (const auto picture = PictureOf(lesson); !picture.empty()) {
        _picture = ShowPicture(picture, message.Description, lesson).Subscribe();  // stays when only a line follows
        co_return;
    }
    if (_isOpenTips) co_return;
    MessageText->SetText(message.Description);
    co_await PlayToEnd(MessageAnimator, "Enter");
    if (message.Pause) co_return co_await HoldUntilRead(lesson);
    const float seconds = static_cast<float>(message.DisplayFrameCount) / Frames_A_Second;
    co_await Race<Unit>({WaitAll(Alarm::Timer(seconds), IsDone(lesson)), _run->Events.FadeOutEvent.ToUnit()});
    if (_pause->IsPause.Value()) co_return;  // it goes with the pause
    co_await SlideOut();
    Hints->Hide();
}

// Whoever makes the gesture that is shown has read it, and it counts.
Flow<Unit> TutorialController::HoldUntilRead(Lesson lesson)
{
    CloseMessageButton->Self().SetActive(true);
    _pause->IsPause.Set(true);
    std::vector<Stream<Unit>> answers{_pause->IsPause.Changes().First([](bool isPause) { return !isPause; }).ToUnit()};
    if (lesson == Lesson::BossBrake) {
        for (const auto& one : World::Current().FindAll<IOperation>(false)) answers.push_back(one->DownMoveEvent);
    }
    co_await Race<Unit>(std::move(answers));
    if (!_pause->IsPause.Value()) co_return;
    _pause->IsPause.Set(false);
    _run->Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Down);
}

// A line stays as long as one reads it, and until the player has tried what it says.
Stream<Unit> TutorialController::IsDone(Lesson lesson) const
{
    const auto& events = _run->Events;
    switch (lesson) {
        case Lesson::LaneChange:
            return events.LaneMoveStartEvent.First();
        case Lesson::Jump:
            return events.SuccessJumpEvent.First();
        case Lesson::Jump2:
            return events.SuccessJumpEvent.First(
                [mine = _run->MyPlayer()](Unit) { return !mine->Movement().CanJump(); });
        case Lesson::BossDash:
            return events.DashStartEvent.First();
        default:
            return ReturnUnit();
    }
}

Flow<Unit> TutorialController::ShowPicture(std::string name, std::string words, Lesson lesson)
{
    _isOpenTips = true;
    _isRemainGesture = false;
    if (_window) _window->Destroy();  // whoever breaks the shields at once needn't read how
    const auto window = TemplateFactory::Clone<ImageInfoWindow>("Templates/UI/ImageInfoWindow");
    _window = window;
    window->Initialize({Sprite{name}}, words);
    _pause->IsPause.Set(true);
    window->Open().Subscribe().AddTo(this);
    co_await window->OnClose();
    window->Destroy();
    _isOpenTips = false;
    _isRemainGesture = GestureTime(lesson) > 0;
    _pause->IsPause.Set(false);
    if (!_isRemainGesture) co_return;
    co_await Alarm::Timer(GestureTime(lesson));
    _isRemainGesture = false;
    if (_lesson == lesson) Hints->Hide();
}

// The pause is over.
Flow<Unit> TutorialController::GoOn()
{
    CloseMessageButton->Self().SetActive(false);
    co_await SlideOut();
    if (!_isRemainGesture) Hints->Hide();
}

Flow<Unit> TutorialController::SlideOut()
{
    if (!MessageAnimator->IsIn("Hidden")) co_await PlayToEnd(MessageAnimator, "Exit");
}

}
