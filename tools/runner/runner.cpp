/*
 * Plays a run with two thumbs, as a person would. Tick first hands over the touches that are due,
 * then looks, plans and queues new ones. What lies ahead passes through Knows, which holds things
 * back until he could have noticed them, into _known; the planner answers with a move, and that
 * becomes touches in _contacts, sorted by time. _free is the moment until which the thumbs are
 * busy, and new actions wait for it. Slips, delays and poor timing come from Share and Normal.
 */
#include "tools/runner/runner.h"

#include <algorithm>
#include <cmath>

#include "engine/core/exception.h"
#include "engine/input/input.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "engine/ui/display.h"
#include "engine/ui/rectangle.h"
#include "game/bosses/glancing_blows.h"
#include "game/combat/damage_calculator.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace tools {

using namespace engine;
using namespace Orvane;

const RunnerSkill& RunnerSkill::Of(std::string_view name)
{
    // The numbers go by position, so they hang on the order of the fields in RunnerSkill. The
    // jumper has the average's numbers and differs in the last flag alone.
    static constexpr RunnerSkill all[] = {
        {.name = "idle"},
        {"child", 0.35f, 0.10f, 0.30f, 22, 1.5f, 0.080f, 0.08f, 0.06f, 0.9f, 5, 0.35f, 4},
        {"average", 0.25f, 0.06f, 0.18f, 30, 2.2f, 0.050f, 0.03f, 0.025f, 0.7f, 7, 0.05f, 1.5f},
        {"expert", 0.20f, 0.04f, 0.10f, 40, 2.8f, 0.025f, 0.01f, 0.005f, 0.7f, 9, 0, 0.5f},
        {"jumper", 0.25f, 0.06f, 0.18f, 30, 2.2f, 0.050f, 0.03f, 0.025f, 0.7f, 7, 0.05f, 1.5f, true},
    };
    const auto found = std::ranges::find(all, name, &RunnerSkill::name);
    if (found == std::end(all)) throw ArgumentException("nobody plays like \"" + std::string(name) + "\"");
    return *found;
}

float Runner::Normal(float deviation)
{
    // Twelve even draws between 0 and 1 sum up to about 6 with a deviation of 1, so this comes
    // close to a normal distribution. It can't stray further than 6 deviations: with 0.05 that is
    // 0.3.
    float sum = 0;
    for (int i = 0; i < 12; ++i) sum += Share();
    return (sum - 6) * deviation;
}

PlayerController& Runner::Party() { return *RunCoordinator::Instance().MyPlayer(); }

void Runner::Tick()
{
    if (_skill.taps <= 0) return;
    const double now = Time().real;
    // Before the returns below, so that a thumb that is down is lifted in time even when the party
    // can't be controlled.
    MoveFingers(now);
    const auto& run = RunCoordinator::Instance();
    const auto mine = run.MyPlayer();
    if (!mine || !run.IsInitialized.Value()) return;
    if (now >= _free && run.IsBossBattle.Value()) Rush(now);
    if (!run.WasRunning.Value() || !mine->IsRunning() || !mine->CanControl()) return;
    FollowJumps(now);
    Think(now);
}

// ---- What he sees and thinks ----

void Runner::Think(double now)
{
    if (now < _lookAgain) return;
    // He looks anew after 0.10 to 0.12 seconds, so a lapse of 0.1 makes him drift off in one look
    // of a hundred, about once in eleven seconds; then he takes in nothing for 0.7 seconds.
    _lookAgain = now + 0.1 + 0.02 * Share();
    if (now < _away) return;
    if (Share() < _skill.lapse * 0.1f) {
        _away = now + 0.7;
        return;
    }
    Look(now);
    if (now < _free || MustKeepStill(now)) return;
    // The course comes first, then the partner, then the skill. Whoever acts moves _free past now,
    // and that keeps the later ones out.
    Decide(now);
    if (now >= _free) ThinkOfPartners(now);
    if (now >= _free) ThinkOfSkills(now);
}

// Everybody knows that game: who has counted and looks up sees who moves. Only who stands on red ground runs all the
// same.
bool Runner::MustKeepStill(double now)
{
    using Kind = KnownCourse::Thing::Kind;
    const auto watchers = World::Current().FindByTag("Watcher");
    if (watchers.empty()) _noticed.erase(std::exchange(_watcher, 0));  // each look has to be seen anew
    if (!watchers.empty()) _watcher = watchers.front()->InstanceID();
    const bool isSeen = _watcher != 0 && Knows(_watcher, 0, now, 1);
    const float at = Party().Place().WorldPosition().x;
    return isSeen && std::ranges::none_of(_known.things, [at](const KnownCourse::Thing& one) {
               return one.kind == Kind::Danger && one.left < at && at < one.right && one.near < 1 && one.far > 0;
           });
}

// Something tempts him to stay where it is going to hurt, and he sees it. Whom that has caught once tears himself away
// every second time; how well he plays makes no difference.
bool Runner::MindsOmens(double now)
{
    if (World::Current().FindByTag("Omen").empty()) return false;
    constexpr double pause = 2;  // between two temptations there is more
    // Looks that find an omen within 2 seconds of each other belong to one temptation and keep its
    // one decision. The first temptation catches him without a draw; from the second on a draw
    // decides.
    if (now - std::exchange(_lastOmen, now) > pause) _mindsOmen = ++_temptations > 1 && Share() < 0.5f;
    return _mindsOmen;
}

// Things are noticed one after another, and known a little later.
bool Runner::Knows(std::int32_t who, float away, double now, float effort)
{
    const auto known = _noticed.find(who);
    if (known != _noticed.end()) return now >= known->second;
    if (away > _skill.sight) return false;
    // Attention is a queue. With notice 0.1 and reaction 0.25, two things of effort 1 first seen
    // at 10.0 take it until 10.1 and 10.2 and are known, spread aside, at 10.35 and 10.45. What is
    // out of sight isn't entered, so its time starts when it comes near.
    if (effort > 0) _attention = std::max(_attention, now) + _skill.notice * effort;
    _noticed[who] = effort > 0 ? _attention + std::max(0.1f, _skill.reaction + Normal(_skill.spread)) : now;
    return now >= _noticed[who];
}

void Runner::Look(double now)
{
    _eyes.Look(45, MindsOmens(now));
    _known.things.clear();
    _known.ground.clear();
    _known.speed = RunCoordinator::Instance().BaseSpeed();
    bool hasNewMark = false;
    for (const auto& one : _eyes.Things()) {
        const bool isNewMark = one.isMark && !_noticed.contains(one.who);
        // The first new mark of a look costs its full effort, the others 0.1 each. exchange is
        // reached for new marks alone, so known ones don't use up that first place.
        const float effort = isNewMark && std::exchange(hasNewMark, true) ? 0.1f : one.effort;
        const float away = one.isMark ? 0 : one.thing.near;  // red ground is seen from anywhere
        if (Knows(one.who, away, now, effort)) _known.things.push_back(one.thing);
    }
    // Ground that he hasn't noticed yet is thought to go on.
    float height = 0;
    for (const auto& one : _eyes.Grounds()) {
        const float effort = one.ground.near < 1 ? 0 : 0.7f;
        if (Knows(one.who, one.ground.near, now, effort)) {
            _known.ground.push_back(one.ground);
            height = one.ground.height;
            continue;
        }
        // An unnoticed step 12 ahead is planned as flat ground at the last known height, over the
        // full width from there up to 100. What lies behind it is left out, since he can't know it
        // either.
        _known.ground.push_back({.left = -3, .right = 3, .near = one.ground.near, .far = 100, .height = height});
        break;
    }
}

void Runner::FollowJumps(double now)
{
    if (!Party().IsGrounded()) return;
    // A queued jump leaves the party on the ground for a moment. Without this grace the count
    // would be back at 0 before it takes off, and a third jump would seem free.
    if (now - _leftGround > 0.15) _jumps = 0;
    if (_jumps == 0) _leftGround = now;
}

CoursePlanner::Start Runner::Stance(double now) const
{
    const auto& party = Party();
    using Air = CoursePlanner::Air;
    const auto air = party.IsGrounded() ? Air::Ground
                     : _jumps == 0      ? Air::Fall
                     : _jumps == 1      ? Air::Jump
                                        : Air::SecondJump;
    return {.lane = std::clamp(party.CurrentLaneIndex(), 0, CoursePlanner::Lanes - 1),
            .line = std::clamp(party.CurrentLineIndex() + 1, 0, CoursePlanner::Lines - 1),
            .air = air,
            .since = static_cast<float>(now - _leftGround),
            .height = party.Place().WorldPosition().y - _eyes.CourseHeight()};
}

void Runner::Decide(double now)
{
    const CoursePlanner::Character character{
        .horizon = _skill.horizon, .greed = _skill.greed, .care = 10 * _skill.timing, .onlyJumps = _skill.onlyJumps};
    const auto answer = _planner.Find(_known, Stance(now), character);
    // What is due later than 0.15 seconds from now is dropped, not queued: the next look usually
    // comes sooner and plans with what he knows by then.
    if (answer.move == Move::None || answer.in > 0.15f) return;
    if (answer.move == Move::Jump && _jumps >= 2) return;
    Make(answer.move, now + std::max(0.0f, answer.in + Normal(_skill.timing)));
}

// Each hero has a skill, and whoever leads may use his. Against a boss nobody waits; on the way it takes a crowd, and a
// moment in which nothing has to be jumped over.
void Runner::ThinkOfSkills(double now)
{
    auto& run = RunCoordinator::Instance();
    const auto& party = Party();
    const auto foes = std::ranges::count(_known.things, KnownCourse::Thing::Kind::Foe, &KnownCourse::Thing::kind);
    const bool isBusy = std::ranges::any_of(_known.things, [](const KnownCourse::Thing& one) {
        return one.kind == KnownCourse::Thing::Kind::Danger && one.near > 0 && one.near < 18;
    });
    if (!run.IsBossBattle.Value() && (foes < 3 || isBusy)) return;
    // While the ground blinks he waits for the moment to jump.
    const bool isAboutToJump = std::ranges::any_of(_known.things, [](const KnownCourse::Thing& one) {
        return one.kind == KnownCourse::Thing::Kind::Danger && one.nearWay < -30 && one.far > 0;
    });
    if (isAboutToJump) return;
    // 0 means that he isn't thinking of it yet. With a skillDelay of 1.5 he takes 0.75 to 2.25
    // seconds. The returns above leave a begun thought running.
    if (_skillThought == 0) _skillThought = now + _skill.skillDelay * (0.5 + Share());
    if (now < _skillThought || !party.IsGrounded()) return;
    const auto& leader = party.CurrentCharacter();
    if (!leader.IsSkillCoolTime()) {
        Tap("MainSkillIcon", now, 2);
        _skillThought = 0;
        return;
    }
    const auto& all = party.AllCharacter();
    const int leading = party.CurrentCharacterIndex().Value(), count = static_cast<int>(all.size());
    if (count < 2 || leader.IsChangeCoolTime()) return;
    // The next hero, then the one before; with three and the first leading, these are 1 and 2.
    // This tap only asks for the change: the skill itself is left to a later thought, when that
    // hero leads.
    for (const int step : {1, count - 1}) {
        if (all[static_cast<std::size_t>((leading + step) % count)]->IsSkillCoolTime()) continue;
        Tap(step == 1 ? "CharaChangeIconBottom" : "CharaChangeIconTop", now);
        _skillThought = 0;
        return;
    }
}

// Whoever has heard his blows glance off twice is shown who could strike instead, and then who could do it better.
void Runner::ThinkOfPartners(double now)
{
    const auto& party = Party();
    const auto boss = EnemyManager::Instance().Target.Value();
    const bool isTold = boss && BetterThanLeader(boss->GetAttribute(), party);
    if (!isTold) _partnerThought = 0;
    if (!isTold || party.CurrentCharacter().IsChangeCoolTime()) return;
    if (_partnerThought == 0) _partnerThought = now + _skill.skillDelay * (0.5 + Share());
    if (now < _partnerThought) return;
    const auto& all = party.AllCharacter();
    const int first = party.CurrentCharacterIndex().Value(), count = static_cast<int>(all.size());
    for (const auto wanted : {DamageType::Weak, DamageType::Normal}) {
        for (int step = 1; step < count; ++step) {
            const auto& hero = *all[static_cast<std::size_t>((first + step) % count)];
            const auto type = DamageCalculator::GetDamageType(hero.Status().GetAttributes(), boss->GetAttribute());
            if (hero.IsChangeCoolTime() || type != wanted) continue;
            Tap(step == 1 ? "CharaChangeIconBottom" : "CharaChangeIconTop", now);
            _partnerThought = 0;
            return;
        }
    }
}

// ---- His thumbs ----

void Runner::Make(Move move, double when)
{
    if (Share() < _skill.slip) {
        // Half of them are lost, the others go another way.
        if (Share() < 0.5f) {
            _free = when + 0.3;
            return;
        }
        // Left and right have a counterpart; a slipped jump, dash or brake is made as meant. With
        // a slip of 0.1, about 5 moves in 100 are lost and 5 come here.
        move = move == Move::Left ? Move::Right : move == Move::Right ? Move::Left : move;
    }
    switch (move) {
        case Move::None:
            return;
        case Move::Left:
            return Swipe({-1, 0}, when);
        case Move::Right:
            return Swipe({1, 0}, when);
        case Move::Dash:
            return Swipe({0, 1}, when);
        case Move::Brake:
            return Swipe({0, -1}, when);
        case Move::Jump:
            if (!Tap("JumpButton", when)) return;
            ++_jumps;
            _leftGround = when;
            return;
    }
}

void Runner::Swipe(Vector2 way, double when)
{
    constexpr int thumb = 1, steps = 5;
    constexpr double takes = 0.09;
    constexpr float length = 150;
    const Vector2 screen = Display::Current().Pixels();
    const Vector2 from{screen.x * (0.5f + 0.05f * Normal(1)), screen.y * 0.4f};
    Touch(when, thumb, PointerPhase::Began, from);
    // Five moves over 0.09 seconds, 30 pixels each, so the game sees a path and not a leap.
    // Lifting comes 0.01 later, and _free leaves another 0.06 before the next touch.
    for (int i = 1; i <= steps; ++i) {
        const float share = static_cast<float>(i) / steps;
        Touch(when + takes * share, thumb, PointerPhase::Moved, from + way * (length * share));
    }
    Touch(when + takes + 0.01, thumb, PointerPhase::Ended, from + way * length);
    _free = when + takes + 0.07;
    ++_gestures;
}

bool Runner::Tap(std::string_view name, double when, int times)
{
    constexpr int thumb = 2;
    constexpr double held = 0.06, between = 0.12;
    const auto button = World::Current().FindByName(name);
    const auto area = button ? button->Get<Rectangle>() : Ref<Rectangle>();
    if (!area) return false;
    const Vector2 at = area->ScreenArea().Center();
    // Two taps go down at 0 and 0.12 and up at 0.06 and 0.18; the thumbs are free at 0.24. The
    // place was read when the tap was queued.
    for (int i = 0; i < times; ++i) {
        Touch(when + i * between, thumb, PointerPhase::Began, at);
        Touch(when + i * between + held, thumb, PointerPhase::Ended, at);
    }
    _free = when + (times - 1) * between + held + 0.06;
    ++_gestures;
    return true;
}

// His thumbs drum at once. When he has seen what the hand shows he does that, as well as he can.
void Runner::Rush(double now)
{
    const auto rush = AlloutDirection::TryInstance();
    if (!World::Current().FindByName("TapButton") || !rush) return;
    constexpr double pause = 3;  // between two rushes there is more
    // A longer silence marks a new rush, for which he draws anew whether he ignores the hand, and
    // how fast he is. Until _sees he drums whatever the hand shows.
    if (now - std::exchange(_lastDrum, now) > pause) {
        _onlyDrums = Share() < _skill.drums;
        _pace = 1 + Normal(0.08f);
        _side = 1;
        _turned = 0;
        _sees = now + _skill.reaction + std::abs(Normal(_skill.spread));
    }
    const auto& thumb = rush->Thumb();
    const auto way = _onlyDrums || now < _sees ? ThumbWay::Drum : thumb.Way();
    if (way == ThumbWay::InTime || way == ThumbWay::Swing) return StrikeInTime(now, thumb);
    if (way == ThumbWay::Hold) return HoldAndLetGo(now);
    if (way == ThumbWay::Swipe) return Stroke(now, thumb);
    Drum(now);
}

// Both thumbs on the open screen.
void Runner::Drum(double now)
{
    const Vector2 screen = Display::Current().Pixels();
    if (Share() >= _skill.slip) _isLeftNext = !_isLeftNext;
    const Vector2 at{screen.x * (_isLeftNext ? 0.3f : 0.7f), screen.y * (0.4f + 0.05f * Share())};
    const int thumb = _isLeftNext ? 1 : 2;
    // With 8 taps a second and a pace of 1 this gives 0.1 to 0.15 seconds. The thumb is down for
    // the first half, so its release is due before the next touch.
    const double each = (0.8 + 0.4 * Share()) / (_skill.taps * _pace);
    Touch(now, thumb, PointerPhase::Began, at);
    Touch(now + each / 2, thumb, PointerPhase::Ended, at);
    _free = now + each;
}

void Runner::StrikeInTime(double now, const RushThumb& thumb)
{
    constexpr float soonest = 0.12f;  // that he can still wait for
    // Aims at the first whole beat that is at least 0.12 seconds off. If a beat took 0.5 seconds,
    // 3.7 beats would lead to the 4th in 0.15 seconds, but 3.9 to the 5th in 0.55.
    const float beats = thumb.Beats(), next = std::ceil(beats + soonest / RushThumb::Beat);
    const double when = std::max(now, now + (next - beats) * RushThumb::Beat + Normal(_skill.timing));
    const bool isLeft = thumb.Way() == ThumbWay::Swing && static_cast<int>(next) % 2 != 0;
    const Vector2 at = Display::Current().Pixels() * Vector2{isLeft ? 0.3f : 0.6f, 0.4f};
    Touch(when, 2, PointerPhase::Began, at);
    Touch(when + 0.06, 2, PointerPhase::Ended, at);
    _free = when + 0.1;
}

void Runner::HoldAndLetGo(double now)
{
    const Vector2 at = Display::Current().Pixels() * Vector2{0.6f, 0.4f};
    const bool slips = Share() < _skill.slip;
    const double until = now + (slips ? 0.1 : RushThumb::Best + Normal(1.5f * _skill.timing));
    Touch(now, 2, PointerPhase::Began, at);
    Touch(until, 2, PointerPhase::Ended, at);
    _free = until + _skill.reaction / 2;
}

void Runner::Stroke(double now, const RushThumb& thumb)
{
    // While his side is the one shown, _turned keeps up with the clock; once the hand turns it
    // stands still, and he follows when his reaction time is over. In a new rush it is 0, so he
    // follows at once.
    if (thumb.Side() == _side) _turned = now;
    if (now - _turned > _skill.reaction) _side = thumb.Side();
    const double each = 2.1 * (0.8 + 0.4 * Share()) / (_skill.taps * _pace);
    const Vector2 screen = Display::Current().Pixels();
    const float far = Share() < _skill.slip ? 0.05f : 0.16f;
    const auto at = [&](float way) { return screen * Vector2{0.5f + far * way * static_cast<float>(_side), 0.45f}; };
    Touch(now, 2, PointerPhase::Began, at(-1));
    Touch(now + each / 4, 2, PointerPhase::Moved, at(0));
    Touch(now + each / 2, 2, PointerPhase::Moved, at(1));
    Touch(now + each / 2, 2, PointerPhase::Ended, at(1));
    _free = now + each;
}

void Runner::Touch(double when, int finger, PointerPhase phase, Vector2 at)
{
    // Goes in front of the first later contact, so the list stays sorted and equal times keep the
    // order of their calls. Stroke needs that: its last Moved and its Ended share a time.
    const auto later = std::ranges::find_if(_contacts, [when](const Contact& one) { return one.when > when; });
    _contacts.insert(later, {when, finger, phase, at});
}

void Runner::MoveFingers(double now)
{
    auto& input = Input::Current();
    // Several may be due in one frame; they are all handed over, the oldest first.
    for (; !_contacts.empty() && _contacts.front().when <= now; _contacts.pop_front()) {
        const auto& [when, finger, phase, at] = _contacts.front();
        switch (phase) {
            case PointerPhase::Began:
                input.Press(finger, at);
                break;
            case PointerPhase::Ended:
                input.Release(finger, at);
                break;
            default:
                input.Move(finger, at);
        }
    }
}

}
