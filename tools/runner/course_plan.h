#pragma once

#include <cstdint>
#include <vector>

namespace tools {

// What a runner can do with his thumbs.
enum class Move { None, Left, Right, Jump, Dash, Brake };

// What somebody knows of the course before him. Lengths count from the pace maker, whom 10 units pass in a second.
struct KnownCourse {
    struct Thing {
        enum class Kind {
            Danger,  // hurts whoever meets it
            Foe,     // falls to a blow of somebody who has his feet on the ground
            Gift,    // wants to be run through
            Target,  // wants to be struck at, for as long as it stands there
        };
        Kind kind = Kind::Danger;
        float left = 0, right = 0, low = 0, high = 0, near = 0, far = 0;
        float side = 0, rise = 0, nearWay = 0, farWay = 0;  // units a second
        float worth = 1;
        float from = 0;  // seconds until it counts
    };
    struct Ground {
        float left = 0, right = 0, near = 0, far = 0, height = 0;
    };
    std::vector<Thing> things;
    std::vector<Ground> ground;
    float speed = 10;
};

// Finds the cheapest way through what is known: over lanes, jumps, and the three lines behind, beside and before the
// pace maker, in steps of a tenth of a second. A hit is dear, a fall dearer; a gesture costs a little, more so a late
// one, and so does being near danger.
class CoursePlanner {
public:
    static constexpr float Step = 0.1f;
    static constexpr int Lanes = 4, Lines = 3;

    enum class Air : std::int8_t { Ground, Jump, SecondJump, Fall };
    struct Start {
        int lane = 0;
        int line = 1;  // from behind
        Air air = Air::Ground;
        float since = 0;   // seconds in the air
        float height = 0;  // of the feet
    };
    struct Character {
        float horizon = 2;  // seconds
        float greed = 0.7f;
        float care = 0.5f;  // for keeping away from danger
        bool onlyJumps = false;
    };
    struct Answer {
        Move move = Move::None;  // the first that is worth while
        float in = 0;            // seconds until then
    };

    Answer Find(const KnownCourse& course, const Start& start, const Character& character);

private:
    struct State {
        std::int8_t lane, line, air, phase, base, grounded, move;  // base: where the jump began, in quarters
        std::int32_t from;
        float cost;
    };
    struct Meeting {
        KnownCourse::Thing::Kind kind;
        float low, high, worth;
        bool isNear;
    };
    struct Cell {
        float ground = 0;  // under the feet
        float sure = 0;    // and a little further on
        std::vector<Meeting> met;
    };
    static constexpr float None = -100;

    Cell& At(int step, int lane, int line)
    {
        return _cells[static_cast<std::size_t>((step * Lanes + lane) * Lines + line)];
    }
    void LayOut(const KnownCourse& course, int steps);
    void Put(const KnownCourse::Thing& thing, int steps);
    void Go(int step, int from, const State& before, float was, Move move, const Character& character);
    static float Meet(const Cell& cell, int grounded, float height, bool isPassing, const Character& character);
    void Add(int step, const State& state);
    void Search(int steps, float dearer, const Character& character);
    void SumUpHopes(int steps, const Character& character);
    float CheapestOf(int step) const;
    static float HeightOf(const State& state, float ground);

    std::vector<Cell> _cells;
    std::vector<std::vector<State>> _steps;
    std::vector<float> _hopes;  // for each step: what may still be gained after it
    float _bound = 0;           // that no way worth looking at passes
    std::vector<std::pair<int, int>>
        _known;  // for each kind of state: the step that it belongs to, and its place there
    int _stamp = 0;
};

}
