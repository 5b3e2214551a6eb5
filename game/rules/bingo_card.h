#pragma once

#include <array>
#include <vector>

namespace Orvane {

// A sheet of the roulette bingo: three rows of three cells, of which the middle one is open from the start. The cells
// are 0 to 8, row by row; the lines 1 to 8: rows, columns, and the two diagonals.
class BingoCard {
public:
    explicit BingoCard(const std::vector<int>& openCells = {}) { SetOpenCell(openCells); }

    void SetOpenCell(const std::vector<int>& cells);
    bool TryOpenCell(int cell,
                     std::vector<int>& bingoLines);  // false if it was open; else the lines that it has filled
    bool GetOpenCell(int cell) const { return _isOpenCells.at(static_cast<std::size_t>(cell)); }
    int BingoCount() const;  // full lines
    int CloseCellCount() const;

private:
    std::array<bool, 9> _isOpenCells{false, false, false, false, true};
};

namespace RouletteBingoExtensions {

// The wheel's positions 1 to 8 are the cells around the middle.
constexpr int PositionNoToBingoIndex(int position) { return position + position / 5 - 1; }

std::vector<int> CellsOf(const std::vector<int>& positions);

}

}
