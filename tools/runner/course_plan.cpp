/*
 * Looks ahead over a grid of steps, lanes and lines and answers with the first gesture of the
 * cheapest way. Find lets LayOut and Put fill _cells with ground and things, sums up in _hopes
 * what may still be gained, and then runs Search, in which Go carries each state of a step into
 * the next and Add keeps the cheapest of each kind. Ways that can't get below _bound are dropped.
 * At the end the chosen way is followed back through the places in from.
 */
#include "tools/runner/course_plan.h"

#include <algorithm>
#include <cmath>

namespace tools {

namespace {

using Kind = KnownCourse::Thing::Kind;
using Air = CoursePlanner::Air;

constexpr float LaneWidth = 1.5f, LineDepth = 2, Half = 0.3f, Tall = 1.2f;
constexpr float Hit = 5, Fall = 14, Wall = 12;

float XOf(int lane) { return (static_cast<float>(lane) - 1.5f) * LaneWidth; }
float ZOf(int line) { return static_cast<float>(line - 1) * LineDepth; }

// How high one is after so many steps, as a thumb knows it.
float Rise(Air air, int phase)
{
    // One entry for each step. After the last one he sinks by 1.1 a step: a jump is back at 0 in
    // phase 7 and at -2.2 in phase 9.
    static constexpr float jump[] = {0, 0.95f, 1.6f, 1.93f, 1.85f, 1.45f, 0.75f, 0},
                           fall[] = {0, -0.1f, -0.45f, -1.05f};
    const auto at = [phase](const auto& curve) {
        const int last = static_cast<int>(std::size(curve)) - 1;
        return phase <= last ? curve[phase] : curve[last] - 1.1f * static_cast<float>(phase - last);
    };
    return air == Air::Fall ? at(fall) : at(jump);
}

}

// ---- What lies where, and when ----

void CoursePlanner::LayOut(const KnownCourse& course, int steps)
{
    // The cells stay from one call to the next, so each of them is written anew below, and its old
    // meetings are cleared.
    _cells.resize(static_cast<std::size_t>((steps + 2) * Lanes * Lines));
    const auto groundAt = [&](int lane, float z, float edge) {
        // Where pieces of ground overlap, the highest counts; where there is none, None stays, far
        // below the height at which Go counts a fall.
        float height = None;
        for (const auto& one : course.ground) {
            const bool isThere = XOf(lane) > one.left - 0.2f && XOf(lane) < one.right + 0.2f && z >= one.near - Half &&
                                 z + edge <= one.far + Half;
            if (isThere) height = std::max(height, one.height);
        }
        return height;
    };
    for (int step = 0; step <= steps + 1; ++step) {
        for (int lane = 0; lane < Lanes; ++lane) {
            for (int line = 0; line < Lines; ++line) {
                // The runner moves on over the course: at speed 10, step 5 looks 5 units further
                // ahead than step 0.
                const float z = ZOf(line) + static_cast<float>(step) * Step * course.speed;
                auto& cell = At(step, lane, line);
                cell.ground = groundAt(lane, z, 0);
                // This is the ground 1.2 units back. If it is lower there, the cell lies just past
                // an edge, and Go makes landing on it dearer.
                cell.sure = groundAt(lane, z - 1.2f, 0);
                cell.met.clear();
            }
        }
    }
    for (const auto& thing : course.things) Put(thing, steps);
}

void CoursePlanner::Put(const KnownCourse::Thing& thing, int steps)
{
    constexpr float margin = 0.9f;
    const bool isGift = thing.kind == Kind::Gift;
    // What one runs through counts once, though it is met in several steps.
    const float length = thing.far - thing.near + 2 * Half;
    // A gift 0.4 long that comes at 10 a second has a length of 1 here and moves 1 a step, so one
    // of worth 3 gives 3 / (1 + 1) = 1.5 in each step. The 0.2 keeps the division sound for what
    // hardly moves.
    const float worth =
        isGift ? thing.worth / (1 + length / std::max(0.2f, std::abs(thing.nearWay * Step))) : thing.worth;
    for (int step = static_cast<int>(thing.from / Step); step <= steps + 1; ++step) {
        const float time = static_cast<float>(step) * Step, later = time + Step;
        // Near and far span the whole step, not one moment of it, or something fast could slip
        // through between two steps.
        const float near = thing.near + thing.nearWay * (thing.nearWay < 0 ? later : time);
        const float far = thing.far + thing.farWay * (thing.farWay > 0 ? later : time);
        if (far < -LineDepth - 2 || near > LineDepth + 4) continue;
        const float shift = thing.side * time, lift = thing.rise * time;
        for (int lane = 0; lane < Lanes; ++lane) {
            if (thing.left + shift >= XOf(lane) + Half || thing.right + shift <= XOf(lane) - Half) continue;
            for (int line = 0; line < Lines; ++line) {
                const float reach = thing.kind == Kind::Target ? 2.6f : 0;  // of a blow
                const float low = ZOf(line) - Half, high = ZOf(line) + Half + reach;
                const bool isMet = near < high && far > low;
                // Up to 0.9 before or behind a danger, being near costs the character's care
                // instead of a hit.
                const bool isNear = thing.kind == Kind::Danger && near < high + margin && far > low - margin;
                if (isMet || isNear) {
                    At(step, lane, line)
                        .met.push_back({thing.kind, thing.low + lift, thing.high + lift, worth, !isMet});
                }
            }
        }
    }
}

// ---- The search ----

float CoursePlanner::HeightOf(const State& state, float ground)
{
    const auto air = static_cast<Air>(state.air);
    // The base counts in quarters: base 6 in phase 2 of a jump is 1.5 + 1.6 = 3.1 high.
    return air == Air::Ground ? ground : static_cast<float>(state.base) / 4 + Rise(air, state.phase);
}

// With isPassing, the cell is the one just left in a sidestep: gifts and targets there give
// nothing, a foe costs 1 instead of a hit, and danger costs as much as ever.
float CoursePlanner::Meet(const Cell& cell, int grounded, float height, bool isPassing, const Character& character)
{
    float cost = 0;
    for (const auto& one : cell.met) {
        const bool isTouched = height < one.high && height + Tall > one.low;
        switch (one.kind) {
            case Kind::Gift:
                if (!isPassing && isTouched) cost -= character.greed * one.worth;
                break;
            case Kind::Target:
                if (!isPassing && grounded > 0) cost -= character.greed * one.worth;
                break;
            case Kind::Foe:
                if (isTouched && grounded < 1) cost += isPassing ? 1 : Hit;
                break;
            case Kind::Danger:
                // Whoever errs keeps away from what is dangerous.
                if (isTouched) cost += one.isNear ? character.care : Hit * one.worth;
                break;
        }
    }
    return cost;
}

// Two states are of one kind if lane, line, air, base and phase agree; grounded and move don't
// count, so the cheaper one wins whatever these are. Bases outside -8 to 23 share the outermost
// places.
inline void CoursePlanner::Add(int step, const State& state)
{
    // The phases of one jump lie side by side, for they are looked up together.
    const int key =
        (((state.lane * Lines + state.line) * 4 + state.air) * 32 + std::clamp(state.base + 8, 0, 31)) * 32 +
        std::min<int>(state.phase, 31);
    auto& [stamp, place] = _known[static_cast<std::size_t>(key)];
    auto& all = _steps[static_cast<std::size_t>(step)];
    // An old stamp means that nothing of this kind has come in this step, so the table never needs
    // clearing between steps.
    if (stamp != _stamp) {
        stamp = _stamp;
        place = static_cast<int>(all.size());
        all.push_back(state);
    } else if (state.cost < all[static_cast<std::size_t>(place)].cost) {
        // It is overwritten in its place, as the table remembers places. The next step refers to
        // them only after this one is full.
        all[static_cast<std::size_t>(place)] = state;
    }
}

// This is most of a simulation's work: `next` is written field by field and so has to stay in registers.
inline void CoursePlanner::Go(int step, int from, const State& before, float was, Move move, const Character& character)
{
    State next = before;
    next.from = from;
    next.move = static_cast<std::int8_t>(move);
    // Lateness makes a gesture dearer: a jump costs 0.45 in step 0 and 0.65 in step 10.
    if (move != Move::None) next.cost += (move == Move::Jump ? 0.45f : 0.35f) + 0.02f * static_cast<float>(step);

    const auto begin = [&](Air air) {
        next.air = static_cast<std::int8_t>(air);
        next.phase = 0;
        // The height he has now becomes the base, so a second jump starts from wherever the first
        // one has brought him. The phase goes up further down, so the first step of a jump already
        // lifts him by 0.95.
        next.base = static_cast<std::int8_t>(std::clamp<int>(static_cast<int>(std::lround(was * 4)), -30, 90));
    };
    // Search offers only moves that stay on the grid; At doesn't check.
    if (move == Move::Left) --next.lane;
    if (move == Move::Right) ++next.lane;
    if (move == Move::Dash) ++next.line;
    if (move == Move::Brake) --next.line;
    if (move == Move::Jump) begin(static_cast<Air>(before.air) == Air::Ground ? Air::Jump : Air::SecondJump);

    const auto& cell = At(step + 1, next.lane, next.line);
    // He walks down steps of up to 0.3; anything deeper makes him fall.
    if (static_cast<Air>(next.air) == Air::Ground && cell.ground < was - 0.3f) begin(Air::Fall);
    if (static_cast<Air>(next.air) != Air::Ground) ++next.phase;
    float height = HeightOf(next, cell.ground);
    if (height <= cell.ground + 0.05f) {
        // Whoever was more than 0.15 below the new ground pays for the wall and then goes on on
        // top of it.
        if (was < cell.ground - 0.15f) next.cost += Wall;  // it ran against the edge
        if (static_cast<Air>(next.air) != Air::Ground && cell.sure < cell.ground - 0.1f) next.cost += 2;  // just there
        const bool hasLanded = static_cast<Air>(next.air) != Air::Ground;
        // Only one who was on the ground before and keeps his lane gets 1. Meet lets just him
        // strike at targets and fell foes unhurt.
        next.grounded = hasLanded || move == Move::Left || move == Move::Right ? 0 : 1;
        next.air = next.phase = next.base = 0;
        height = cell.ground;
    } else {
        next.grounded = 0;
    }
    if (height < -2) {
        next.cost += Fall;
        // After a fall he goes on as if on the ground, so that the search doesn't run out of
        // states. Where there is still no ground in the next step, he pays again.
        next.air = next.phase = next.base = 0;
    }
    if (!cell.met.empty()) next.cost += Meet(cell, next.grounded, height, false, character);
    if (next.lane != before.lane || next.line != before.line) {
        // During a sidestep he is still partly where he was, so what arrives there in this step
        // can touch him as well.
        const auto& left = At(step + 1, before.lane, before.line);
        if (!left.met.empty()) next.cost += Meet(left, next.grounded, height, true, character);
    }
    // This small charge draws him back to the middle line when nothing else matters.
    if (next.line != 1) next.cost += 0.03f;
    // All that gifts might still give is taken off first, so a way is dropped only if even the
    // best luck leaves it above the bound.
    if (next.cost - _hopes[static_cast<std::size_t>(step) + 1] <= _bound) Add(step + 1, next);
}

// What gifts could still give after each step, if one were everywhere at once.
void CoursePlanner::SumUpHopes(int steps, const Character& character)
{
    _hopes.assign(static_cast<std::size_t>(steps) + 1, 0);
    for (int step = steps; step > 0; --step) {
        float most = 0;
        for (int lane = 0; lane < Lanes; ++lane) {
            for (int line = 0; line < Lines; ++line) {
                float worth = 0;
                for (const auto& one : At(step, lane, line).met) {
                    if (one.kind == Kind::Gift || one.kind == Kind::Target) worth += one.worth;
                }
                most = std::max(most, worth);
            }
        }
        // It is summed from the end: with greed 0.7 and a best cell worth 3 in this step,
        // everything before it may hope for 2.1 more. No way gains more than that, since each step
        // pays out one cell at most.
        _hopes[static_cast<std::size_t>(step) - 1] = _hopes[static_cast<std::size_t>(step)] + character.greed * most;
    }
}

float CoursePlanner::CheapestOf(int step) const
{
    // An empty step yields this huge cost, by which Find sees that a bounded search got nowhere.
    float cost = 1e9f;
    for (const auto& state : _steps[static_cast<std::size_t>(step)]) cost = std::min(cost, state.cost);
    return cost;
}

// Goes on only from what is at most so much dearer than the cheapest of its step.
void CoursePlanner::Search(int steps, float dearer, const Character& character)
{
    // Step 0 stays, for it holds the start that Find has put there.
    for (std::size_t step = 1; step < _steps.size(); ++step) _steps[step].clear();
    for (int step = 0; step < steps; ++step) {
        // Each step filled gets a stamp of its own, and the count goes on over later searches and
        // calls, so no old entry of _known can match.
        ++_stamp;
        const float most = CheapestOf(step) + dearer;
        const int count = static_cast<int>(_steps[static_cast<std::size_t>(step)].size());
        for (int i = 0; i < count; ++i) {
            const State state = _steps[static_cast<std::size_t>(step)][static_cast<std::size_t>(i)];
            if (state.cost > most) continue;
            const float height = HeightOf(state, At(step, state.lane, state.line).ground);
            const auto go = [&](Move move) { Go(step, i, state, height, move, character); };
            go(Move::None);
            if (step > 0 && static_cast<Move>(state.move) != Move::None) continue;  // a thumb needs 0.2 s
            const bool isOnGround = static_cast<Air>(state.air) == Air::Ground;
            const bool mayLeave = !character.onlyJumps;
            if (mayLeave && state.lane > 0) go(Move::Left);
            if (mayLeave && state.lane < Lanes - 1) go(Move::Right);
            // Even out of a fall one jump is left; it counts as the second, after which only
            // landing allows another.
            if (static_cast<Air>(state.air) != Air::SecondJump) go(Move::Jump);
            if (!mayLeave) continue;
            if (isOnGround && state.line < Lines - 1) go(Move::Dash);
            if (isOnGround && state.line > 0) go(Move::Brake);
        }
    }
}

CoursePlanner::Answer CoursePlanner::Find(const KnownCourse& course, const Start& start, const Character& character)
{
    const int steps = static_cast<int>(character.horizon / Step);
    LayOut(course, steps);
    // This is the whole range of the key in Add: 12 places, 4 kinds of air, 32 bases and 32
    // phases.
    _known.resize(Lanes * Lines * 4 * 32 * 32);
    _steps.resize(static_cast<std::size_t>(steps) + 1);
    for (auto& one : _steps) one.clear();

    State first{};
    first.lane = static_cast<std::int8_t>(start.lane);
    first.line = static_cast<std::int8_t>(start.line);
    first.grounded = start.air == Air::Ground;
    first.from = -1;
    if (start.air != Air::Ground) {
        first.air = static_cast<std::int8_t>(start.air);
        first.phase = static_cast<std::int8_t>(std::clamp(static_cast<int>(start.since / Step + 0.5f), 0, 25));
        // The base is reckoned back so that HeightOf gives the present height again: 0.3 s into a
        // jump at 1.5, phase 3 takes off 1.93, and -0.43 becomes -2 quarters.
        const float base = start.height - Rise(start.air, first.phase);
        first.base = static_cast<std::int8_t>(std::clamp(static_cast<int>(std::lround(base * 4)), -8, 90));
    }
    _steps[0].push_back(first);

    // A quick look at what is cheap from step to step finds some way. Then whatever can't become better than that one
    // needs no look at all.
    SumUpHopes(steps, character);
    constexpr float quick = 0.8f, all = 1e9f;
    _bound = all;
    Search(steps, quick, character);
    // The little extra lets the way just found pass its own bound in spite of rounding.
    _bound = CheapestOf(steps) + 0.01f;
    Search(steps, all, character);
    // If nothing came through below the bound, the last search drops nothing. As standing still is
    // tried from each state, its last step can't be empty.
    if (CheapestOf(steps) > _bound) {
        _bound = all;
        Search(steps, all, character);
    }

    const auto& last = _steps[static_cast<std::size_t>(steps)];
    const auto best = std::ranges::min_element(last, {}, &State::cost);
    Answer answer;
    State at = *best;
    // Going backwards, each earlier gesture replaces a later one, so the first of the way remains.
    // One that led into step 4 is due in 0.3 s.
    for (int step = steps; step > 0; --step) {
        if (static_cast<Move>(at.move) != Move::None) {
            answer = {static_cast<Move>(at.move), static_cast<float>(step - 1) * Step};
        }
        at = _steps[static_cast<std::size_t>(step) - 1][static_cast<std::size_t>(at.from)];
    }
    return answer;
}

}
