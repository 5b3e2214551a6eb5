/*
 * Teaches the player the game's moves while he runs. Events of the run raise lessons, which wait
 * in a queue; one endless flow picks the first that is of use now, shows its line with hints, and
 * puts it back if it wasn't learned. What the player does is watched apart from that and marks
 * lessons as learned, which ends a line being shown and may bring praise. The first rush is the
 * exception: its explanation runs in a flow of its own, and holds the queue back until the rush
 * starts. Standby has to come first, as it sets the run and the pause that the rest uses.
 */
#include "game/ingame/tutorial_controller.h"

#include <algorithm>
#include <utility>

#include "engine/animation/animator.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "framework/rx/observable.h"
#include "game/bosses/actions/spawn_rest_aroma_action.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/data/master_helper.h"
#include "game/data/master_tables.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/free_moment.h"
#include "game/ingame/in_game_pause.h"
#include "game/ingame/learned_lessons.h"
#include "game/ingame/next_step.h"
#include "game/ingame/tutorial_hints.h"
#include "game/player/operation.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"
#include "game/ui/image_info_window.h"

namespace Orvane {

FIELDS(TutorialController, MessageAnimator, MessageText, MessagePlace, MessagePoint, BossMessagePoint,
       CloseMessageButton, Hints, Moment)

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
        // An empty name means that a lesson has no picture; Standby and Teach both test for it.
        default:
            return {};
    }
}

Ref<BossCustomizableBehaviour> TheBoss()
{
    const auto boss = EnemyManager::Instance().Target.Value();
    // A dead boss counts as none, so lessons about him stop being of use as soon as he falls.
    return boss && !boss->IsDead() ? boss->Get<BossCustomizableBehaviour>() : Ref<BossCustomizableBehaviour>();
}

// Hands and arrows lead to the shields, and each scent shows what it does.
bool ComesBack(Lesson lesson) { return lesson != Lesson::BossShield && lesson != Lesson::BossAroma; }

// What he was warned of is told again when it happens.
bool IsAtItsMoment(Lesson lesson) { return lesson == Lesson::BossBrake; }

// Until he is beside himself, and strikes more of the road.
bool IsStepBackEnough(const BossCustomizableBehaviour& boss) { return boss.IsNear() && !boss.IsInsanity(); }

}

void TutorialController::Standby(RunCoordinator& run, InGamePause& pause)
{
    _run = &run;
    _pause = &pause;
    // Runs through the lessons by number, so BossRushStart has to stay the last one and the
    // numbers must have no gaps.
    for (int i = 0; i <= static_cast<int>(Lesson::BossRushStart); ++i) {
        const auto lesson = static_cast<Lesson>(i);
        if (const auto picture = PictureOf(lesson); !picture.empty()) DrawingsAhead::Current().Picture(picture);
        // Lessons remembered from before are filled in here, ahead of the checks with IsLearned
        // below.
        if (HasLearned(lesson)) _learned.insert(lesson);
    }
    Self().SetActive(true);
    Moment->Watch(run);
    Hints->Follow(*run.MyPlayer());
    Hints->Hide();
    CloseMessageButton->Self().SetActive(false);
    run.MyPlayer()->IsCharacterChangeAllowed = IsLearned(Lesson::BossShield);  // one thing after another
    // The button does no more than end the pause; HoldUntilRead waits for that and clears up.
    Bind(CloseMessageButton, MenuButtonType::Common, [this] { _pause->IsPause.Set(false); });
    // Deeds are watched before the table is loaded, so what the player does meanwhile counts too.
    WatchDeeds();
    // The messages come from this table, so neither teaching nor listening for lessons starts
    // until it is there.
    MasterHelper::LoadTables({"IGT"})
        .FlatMap([this](Unit) {
            TeachInTurn().Subscribe().AddTo(this);
            return Stream<Lesson>(_run->Events.TutorialEvent);
        })
        .Subscribe([this](Lesson lesson) { Begin(lesson); })
        .AddTo(this);
}

// ---- What the player does ----

void TutorialController::WatchDeeds()
{
    auto& events = _run->Events;
    const auto watch = [this](const auto& event, Lesson lesson) {
        event.Subscribe([this, lesson](const auto&) { Do(lesson); }).AddTo(this);
    };
    // At the edge of the road a swipe leads nowhere.
    const auto moves = [this](Unit) {
        // Asking also stores the present lane: from 1 to 2 is a move, and a further swipe that
        // stays at 2 is none. The question must therefore be put once for each swipe.
        const int before = std::exchange(_lane, _run->MyPlayer()->CurrentLaneIndex());
        return _lane != before;
    };
    // The event comes at the start of a move, so the lane is compared a tenth of a second later.
    const auto begun = events.LaneMoveStartEvent.FlatMap([](Unit) { return Alarm::Timer(0.1f).ToUnit(); });
    watch(begun.Filter(moves), Lesson::LaneChange);
    watch(events.SuccessJumpEvent, Lesson::Jump);
    // A jump after which no further one is possible was the second. It counts for the first lesson
    // as well, since both listen to the same event.
    watch(events.SuccessJumpEvent.Filter([this](Unit) { return !_run->MyPlayer()->Movement().CanJump(); }),
          Lesson::Jump2);
    watch(events.DefeatEnemyEvent, Lesson::Attack);
    watch(events.DashStartEvent, Lesson::BossDash);
    watch(events.BrokenBossWeaknessPointEvent, Lesson::BossShield);
    // Stepping back or aside is an escape just when a warning lies under the party at that moment.
    const auto flees = [](Unit) { return WarningArea::IsUnderParty(); };
    const auto watchEscape = [this, flees](const auto& event, Lesson lesson) {
        event.ToUnit()
            .Filter(flees)
            .Subscribe([this, lesson](Unit) { Flee(lesson).Subscribe().AddTo(this); })
            .AddTo(this);
    };
    watchEscape(events.BrakeStartEvent, Lesson::BossBrake);
    watchEscape(events.LaneMoveStartEvent, Lesson::BossEndure);
    watch(events.OfferedEvent, Lesson::BossAroma);
    watch(events.EndRushAttack, Lesson::BossRushStart);
}

// Only who isn't hit after all has got away.
Flow<Unit> TutorialController::Flee(Lesson lesson)
{
    constexpr float longest = 2.5f, strikes = 0.25f;
    const auto isOver =
        Observable::WaitForTrue([this] { return IsHit() || World::Current().FindAll<WarningArea>(false).empty(); });
    // Waits until he is hit or no warning is left, 2.5 seconds at most. The quarter of a second
    // after that lets a blow land before the last look.
    co_await Race<Unit>({isOver, Alarm::Timer(longest).ToUnit()});
    co_await Alarm::Timer(strikes);
    if (!IsHit()) Do(lesson);
}

bool TutorialController::IsHit() const { return _run->MyPlayer()->Hits().IsJustHit(); }

// What nobody has asked him for may be chance, the first time.
void TutorialController::Do(Lesson lesson)
{
    if (IsLearned(lesson)) return;
    // Before a lesson is raised, the first deed is just noted and the second one counts. Once it
    // is raised, the first counts at once.
    if (!_raised.contains(lesson) && _deeds.insert(lesson).second) return;
    _learned.insert(lesson);
    RememberLesson(lesson);
    if (lesson == Lesson::BossShield) Hints->RestFor(4);  // something else is told then
    if (lesson == Lesson::BossBrake) Hints->LeadOffRed(false);
    // A lesson being taught right now is praised by Teach, and praising it here too would do so
    // twice. One that was never shown gets no praise.
    if (_shown.contains(lesson) && !(_isTeaching && _now.lesson == lesson)) _toPraise = lesson;
}

// ---- What is to be taught ----

void TutorialController::Begin(Lesson lesson)
{
    switch (lesson) {
        case Lesson::LaneChange:
            // The lane is noted afresh, so that the next swipe is compared with where he stands
            // now.
            _lane = _run->MyPlayer()->CurrentLaneIndex();
            break;
        case Lesson::Lift:
        case Lesson::Throw:
        case Lesson::BossRush:
        case Lesson::BossAromaThrow:
        case Lesson::BossChance:
            return;
        case Lesson::BossRushStart:
            // Raised without going into the queue, so a single rush attack is enough to learn it.
            _raised.insert(lesson);
            Hints->LeadToShields(false);
            // The exchange makes this happen once. Later rushes, and a first one without a
            // message, start right away.
            if (const auto* message = std::exchange(_isFirstRush, false) ? MessageOf(lesson) : nullptr) {
                ExplainRush(*message).Subscribe().AddTo(this);
                return;
            }
            return _pause->TutorialRushStart();
        case Lesson::BossShield:
            // The lock set in Standby ends here, even if the shield lesson was learned already.
            _run->MyPlayer()->IsCharacterChangeAllowed = true;
            Hints->LeadToShields(!IsLearned(lesson));
            break;
        case Lesson::BossBrake:
            Hints->LeadOffRed(!IsLearned(lesson));
            break;
        default:
            break;
    }
    // A new lesson goes to the front, ahead of those waiting to be repeated. The same event coming
    // again adds nothing, as the lesson is already in the set.
    if (_raised.insert(lesson).second && !IsLearned(lesson)) _due.insert(_due.begin(), {lesson});
}

// The rows stand in the order of the lessons, from the first one's number on.
const Models::InGameTutorialData* TutorialController::MessageOf(Lesson lesson) const
{
    const auto& rows = Own<MasterTables>().Get<Models::InGameTutorial>().InGameTutorials;
    if (rows.empty()) return nullptr;
    // If the first row has number 101, lesson 2 is looked up at 103. A missing number falls back
    // to the first row, and an empty table gives null.
    const auto* found = rows.Find(rows.front().No + static_cast<int>(lesson));
    return found ? found : &rows.front();
}

Flow<Unit> TutorialController::TeachInTurn()
{
    constexpr double rest = 4;  // longer each time
    for (;;) {
        // Praise is asked for first, since Choose takes a lesson out of the queue and it would be
        // lost if praise then went ahead.
        co_await Observable::WaitForTrue([this] { return _toPraise || Choose(); });
        const auto praised = std::exchange(_toPraise, std::nullopt);
        const auto* message = MessageOf(praised.value_or(_now.lesson));
        if (!message) continue;
        if (praised) {
            co_await Praise(message->Praise);
            co_await SlideOut();
            continue;
        }
        _isTeaching = true;
        _shown.insert(_now.lesson);
        co_await Teach(*message);
        _isTeaching = false;
        if (IsLearned(_now.lesson) || !ComesBack(_now.lesson)) continue;
        // A lesson cut short by a skill goes back as it was, without counting as told. Otherwise
        // it rests 4 seconds after the first time and 8 after the second; the brake lesson doesn't
        // rest, but waits for its moment.
        if (!_isCutShort) {
            ++_now.times;
            _now.from = Time().game + (IsAtItsMoment(_now.lesson) ? 0 : rest * _now.times);
        }
        _due.push_back(_now);
    }
}

bool TutorialController::Choose()
{
    std::erase_if(_due, [this](const Due& one) { return IsLearned(one.lesson); });
    // The first in the queue whose time has come is taken, so one that can't be told yet doesn't
    // hold up those behind it.
    const auto next = std::ranges::find_if(_due, [this](const Due& one) { return IsTimeFor(one); });
    if (next == _due.end()) return false;
    _now = *next;
    _due.erase(next);
    return true;
}

bool TutorialController::IsTimeFor(const Due& one) const
{
    if (_isRushWaiting || Time().game < one.from || !IsTrue(one.lesson)) return false;
    // The first telling may come as a warning ahead of time; a repeat needs red ground under the
    // party.
    if (one.times > 0 && IsAtItsMoment(one.lesson) && !WarningArea::IsUnderParty()) return false;
    return Moment->MaySpeak();
}

// Whether it is of any use just now.
bool TutorialController::IsTrue(Lesson lesson) const
{
    constexpr float far = 45;
    const auto boss = TheBoss();
    // Asked before a line is shown and again while it stands, so a line goes as soon as its
    // condition ends.
    switch (lesson) {
        case Lesson::Jump2:
            return IsLearned(Lesson::Jump) && !_run->IsBossBattle.Value();
        case Lesson::Attack:
            return MeetsSoon(far) && !_run->IsBossBattle.Value();
        case Lesson::BossDash:
            return boss && boss->IsNear() && _run->MyPlayer()->CurrentLineIndex() < 1 &&
                   (_shown.contains(Lesson::BossShield) || IsLearned(Lesson::BossShield));
        case Lesson::BossShield:
            return boss && boss->Shields().AreShown();
        case Lesson::BossBrake:
            return boss && IsStepBackEnough(*boss) && _run->MyPlayer()->CurrentLineIndex() >= 0;
        case Lesson::BossEndure:
            return boss && !boss->IsNear();
        case Lesson::BossAroma:
            return boss && boss->AngerRateValue() > 0 && World::Current().FindByName(Rest_Aroma);
        default:
            return true;
    }
}

// ---- A lesson ----

Flow<Unit> TutorialController::Teach(Message message)
{
    const auto lesson = _now.lesson;
    constexpr float seen = 3;
    // The picture comes with the first telling and not with repeats. It runs beside the line,
    // which doesn't wait for it.
    const bool isFirst = _now.times == 0 && !PictureOf(lesson).empty();
    if (isFirst) FlashPicture(lesson, {}, seen).Subscribe().AddTo(this);
    co_await ShowInTurn(message);
    Hints->Hide();
    // Learned while the line stood: the praise follows in the same place, before the message
    // slides out.
    if (IsLearned(lesson)) co_await Praise(message.Praise);
    co_await SlideOut();
}

// One thing after the other: before a boss first the way to a shield, then who helps there.
Flow<Unit> TutorialController::ShowInTurn(Message message)
{
    const auto words = message.Description;
    // The shield message is cut at its first line break and the time is halved: 240 frames become
    // 120 for each part. Without a break it is told whole, and friends are pointed at from the
    // start.
    const auto end = _now.lesson == Lesson::BossShield ? words.find('\n') : std::string::npos;
    Hints->PointAtFriends(end == std::string::npos);
    if (end != std::string::npos) {
        message.DisplayFrameCount /= 2;
        message.Description = words.substr(0, end);
        // The first part ends early when he has reached a shield.
        co_await Race<Unit>({ShowLine(message), StandsBeforeShield()});
        message.Description = words.substr(end + 1);
        Hints->PointAtFriends(true);
    }
    co_await ShowLine(message);
}

// And has seen what his blows do there.
Flow<Unit> TutorialController::StandsBeforeShield()
{
    constexpr float seen = 0.6f;
    co_await Observable::WaitForTrue([this] {
        const auto way = WayToShield(*_run->MyPlayer());
        // There is a shield and no further step towards it, so he stands in front of it.
        return way.Shield && !way.Next;
    });
    co_await Alarm::Timer(seen);
}

// It stays long enough to be tried, unless something greater comes.
Flow<Unit> TutorialController::ShowLine(Message message)
{
    const auto lesson = _now.lesson;
    // Reset for each line, so of a message in two parts the second decides whether it was cut
    // short.
    _isCutShort = false;
    Hints->Show(lesson);
    Write(message.Description);
    co_await PlayToEnd(MessageAnimator, "Enter");
    // A message that pauses the game has no time limit; it waits for an answer instead.
    if (message.Pause) co_return co_await HoldUntilRead();
    // 180 frames are 3 seconds.
    const float seconds = static_cast<float>(message.DisplayFrameCount) / Frames_A_Second;
    // Learned, of no more use, pushed aside by the first rush or covered by a skill: whichever
    // comes first ends the line, as do its time and a fade out.
    const auto isOver = Observable::WaitForTrue(
        [this, lesson] { return IsLearned(lesson) || !IsTrue(lesson) || _isRushWaiting || Moment->IsSkillShown(); });
    std::vector<Stream<Unit>> ends{Alarm::Timer(seconds).ToUnit(), isOver, _run->Events.FadeOutEvent.ToUnit()};
    if (IsAtItsMoment(lesson)) ends.push_back(RedHasPassed());
    co_await Race<Unit>(std::move(ends));
    _isCutShort = Moment->IsSkillShown();
}

// Under the party, whatever it did. The next time it is told again.
Flow<Unit> TutorialController::RedHasPassed()
{
    constexpr float read = 0.5f;
    co_await Observable::WaitForTrue(WarningArea::IsUnderParty);
    // Two waits in a row, since the line may be shown before the red has reached the party.
    co_await Observable::WaitForTrue([] { return !WarningArea::IsUnderParty(); });
    co_await Alarm::Timer(read);
}

// Whoever makes the gesture that is shown has read it, and it counts.
Flow<Unit> TutorialController::HoldUntilRead()
{
    CloseMessageButton->Self().SetActive(true);
    _pause->IsPause.Set(true);
    // Any end of the pause is an answer, whether it came from the button or from elsewhere.
    std::vector<Stream<Unit>> answers{_pause->IsPause.Changes().First([](bool isPause) { return !isPause; }).ToUnit()};
    if (_now.lesson == Lesson::BossBrake) {
        for (const auto& one : World::Current().FindAll<IOperation>(false)) answers.push_back(one->DownMoveEvent);
    }
    co_await Race<Unit>(std::move(answers));
    CloseMessageButton->Self().SetActive(false);
    // If the pause is over he has closed the message, and nothing is left to do. If it still
    // holds, he swiped down: the pause is ended here and the swipe is passed on, so the run
    // carries it out.
    if (!_pause->IsPause.Value()) co_return;
    _pause->IsPause.Set(false);
    _run->Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Down);
}

// It stops nobody, and keeps no finger from the run. With words it fills the screen, else it stands beside what is
// said.
Flow<Unit> TutorialController::FlashPicture(Lesson lesson, std::string words, float seconds)
{
    const auto window = TemplateFactory::Clone<ImageInfoWindow>("Templates/UI/ImageInfoWindow");
    window->Initialize({Sprite{PictureOf(lesson)}}, words);
    constexpr float small = 0.36f, whole = 1;
    constexpr Vector2 beside{258, -385};  // above the button for jumps, where nothing happens
    words.empty() ? window->ShowOnly(small, beside) : window->ShowOnly(whole, {});
    window->SetActive(true);
    // The window is tied to the flow's scope, so it goes when the time is up and also when the
    // flow is dropped earlier, as when drumming wins the race.
    const Scoped shown(Subscription::Of([window] { window->Destroy(); }));
    co_await Alarm::Timer(seconds);
}

// The first rush waits for its picture, which belongs to it like a drum roll and comes when one has seen the last
// shield break. Whoever drums on the screen does what it would tell.
Flow<Unit> TutorialController::ExplainRush(Message message)
{
    // While this is set no lesson is chosen, and a line that stands is ended.
    _isRushWaiting = true;
    const float seconds = static_cast<float>(message.DisplayFrameCount) / Frames_A_Second;
    constexpr float seen = 0.6f;
    co_await Alarm::Timer(seen);
    // Who has learned it, or is already drumming after the short wait, gets no picture.
    if (!IsLearned(Lesson::BossRushStart) && Moment->AreHandsStill()) {
        const auto drums = Observable::WaitForTrue([this] { return !Moment->AreHandsStill(); });
        co_await Race<Unit>({FlashPicture(Lesson::BossRushStart, message.Description, seconds), drums});
    }
    // Reached with or without the picture, so the rush starts in either case. The flag is lowered
    // last; if it stayed up, no further lesson would be told.
    _pause->IsFirstRush = false;
    _pause->TutorialRushStart();
    _isRushWaiting = false;
}

Flow<Unit> TutorialController::Praise(std::string words)
{
    // Nothing is praised right after a hit or under a skill's picture. The caller's SlideOut still
    // clears away what stood there.
    if (words.empty() || IsHit() || Moment->IsSkillShown()) co_return;
    constexpr float shown = 1;
    Write(words);
    _run->PlaySFX("se_stage_item_star_get");
    MessageAnimator->Play("Praise");
    // A skill that covers the screen ends the praise before its second is up.
    const auto isCovering = Observable::WaitForTrue([this] { return Moment->IsSkillShown(); });
    co_await Race<Unit>({Alarm::Timer(shown).ToUnit(), isCovering});
}

// Below what the screen shows: a boss's face stays free.
void TutorialController::Write(const std::string& words)
{
    const auto& place = _run->IsBossBattle.Value() ? BossMessagePoint : MessagePoint;
    // The point may hang under another parent, so its place goes through screen coordinates into
    // those of the message's own parent.
    MessagePlace->SetAnchoredPosition(MessagePlace->Above()->ToLocal(place->ToScreen({})));
    MessageText->SetText(words);
}

Flow<Unit> TutorialController::SlideOut()
{
    // A message that is already hidden has no exit to play, as when praise was passed over and
    // nothing was on the screen.
    if (!MessageAnimator->IsIn("Hidden")) co_await PlayToEnd(MessageAnimator, "Exit");
}

}
