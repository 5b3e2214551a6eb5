#pragma once

#include <deque>
#include <map>
#include <string_view>

#include "engine/core/random.h"
#include "engine/input/pointer.h"
#include "tools/runner/eyes.h"

namespace Orvane {
class PlayerController;
class RushThumb;
}

namespace tools {

// How well somebody plays.
struct RunnerSkill {
    std::string_view name;
    float reaction = 0, spread = 0;  // seconds from noticing a thing to knowing it
    float notice = 0;                // for each thing, one after another
    float sight = 0;                 // how far ahead he looks
    float horizon = 0;               // how far ahead he plans, in seconds
    float timing = 0;                // by which he misses a moment
    float slip = 0;                  // the share of gestures that go wrong
    float lapse = 0;                 // how often a second he looks away, for 0.7 s
    float greed = 0;                 // what a coin is worth to him
    float taps = 0;                  // a second in a rush
    float drums = 0;                 // the share of rushes in which he only does that, whatever the hand shows
    float skillDelay = 0;            // seconds until he thinks of a skill that is ready
    bool onlyJumps = false;

    // child, average, expert; jumper never leaves his lane, idle never touches the screen
    static const RunnerSkill& Of(std::string_view name);
};

// Plays a run as a person does, through the screen's own touches. He knows only what lies in sight, notices things one
// by one, plans a little ahead and errs now and then. Tick him before each frame while the run's scene is there.
class Runner {
public:
    Runner(const RunnerSkill& skill, std::uint64_t seed) : _skill(skill), _dice(seed) {}

    void Tick();
    int Gestures() const { return _gestures; }

private:
    // ---- What he sees and thinks
    void Think(double now);
    void Look(double now);
    bool Knows(std::int32_t who, float away, double now, float effort);
    bool MustKeepStill(double now);
    bool MindsOmens(double now);
    void Decide(double now);
    void ThinkOfPartners(double now);
    void ThinkOfSkills(double now);
    CoursePlanner::Start Stance(double now) const;
    void FollowJumps(double now);

    // ---- His thumbs
    void Make(Move move, double when);
    void Swipe(engine::Vector2 way, double when);
    bool Tap(std::string_view name, double when, int times = 1);
    void Rush(double now);
    void Drum(double now);
    void StrikeInTime(double now, const Orvane::RushThumb& thumb);
    void HoldAndLetGo(double now);
    void Stroke(double now, const Orvane::RushThumb& thumb);
    void Touch(double when, int finger, engine::PointerPhase phase, engine::Vector2 at);
    void MoveFingers(double now);

    float Share() { return _dice.Value(); }
    float Normal(float deviation);
    static Orvane::PlayerController& Party();

    const RunnerSkill& _skill;
    engine::RandomSource _dice;
    Eyes _eyes;
    CoursePlanner _planner;
    KnownCourse _known;

    std::map<std::int32_t, double> _noticed;  // from when on he knows it
    std::int32_t _watcher = 0;                // who looks at him now
    double _lastOmen = -10;
    int _temptations = 0;
    bool _mindsOmen = false;
    double _attention = 0;
    double _lookAgain = 0;
    double _away = 0;
    double _partnerThought = 0;
    double _skillThought = 0;

    struct Contact {
        double when;
        int finger;
        engine::PointerPhase phase;
        engine::Vector2 at;
    };
    std::deque<Contact> _contacts;  // that are still to come
    double _free = 0;               // his thumbs, from then on
    int _jumps = 0;
    double _leftGround = 0;
    int _gestures = 0;
    bool _isLeftNext = false;
    double _lastDrum = -10;
    double _sees = 0;  // what the hand shows
    bool _onlyDrums = false;
    float _pace = 1;     // of his thumbs in this rush
    int _side = 1;       // to which he swipes
    double _turned = 0;  // when the hand began to go the other way
};

}
