#pragma once

#include <string>

#include "engine/core/function.h"
#include "game/enemies/ranges/enemy_attack_range.h"

namespace Orvane {

// One range at each party, with it in the middle.
class PlayerTargeter final : public IAttackRangeTargeter {
public:
    PlayerTargeter(std::int16_t width, std::int16_t depth) : _width(width), _depth(depth) {}
    std::vector<AttackRange> GetAttackRanges(const LaneMovement& attacker) const override;

private:
    std::int16_t _width, _depth;
};

// Each cell on which a party is, and others by chance until there are so many.
class PlayerTargeterV2 final : public IAttackRangeTargeter {
public:
    PlayerTargeterV2(std::int16_t width, std::int16_t depth, std::int16_t num) : _width(width), _depth(depth), _num(num)
    {
    }
    std::vector<AttackRange> GetAttackRanges(const LaneMovement& attacker) const override;

private:
    std::int16_t _width, _depth, _num;
};

// So many rectangles by chance, all of whose cells may be struck.
class RandomizedTargeter final : public IAttackRangeTargeter {
public:
    // The field as one sees it: a text for each line, the front line first, with a letter for each lane. A dot stays
    // safe.
    using Grid = std::vector<std::string>;
    static Grid Default_Attackable_Range() { return {"xxxx", "xxxx", "xxxx"}; }

    RandomizedTargeter(std::int16_t width, std::int16_t depth, Grid attackableRange, Function<float(int)> getTiming,
                       std::int16_t count, bool isPlayActionOnce);
    std::vector<AttackRange> GetAttackRanges(const LaneMovement& attacker) const override;

private:
    struct Cell {
        int line, lane;
    };
    void CreateIndexes();
    bool IsAvailableRange(int lane, int line) const;

    std::int16_t _width, _depth;
    Grid _attackableRange;
    Function<float(int)> _getTiming;  // seconds, by the place among the ranges
    std::int16_t _count;
    bool _isPlayActionOnce;
    std::vector<Cell> _rangeIndexes;  // the first cells of all rectangles that are allowed
};

}
