/*
 * Keeps track of the open cells of a bingo sheet and finds the lines that they fill.
 */
#include "game/rules/bingo_card.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr int lines[][3] = {{0, 1, 2}, {3, 4, 5}, {6, 7, 8}, {0, 3, 6}, {1, 4, 7}, {2, 5, 8}, {0, 4, 8}, {2, 4, 6}};

}

void BingoCard::SetOpenCell(const std::vector<int>& cells)
{
    // A cell outside 0 to 8 makes at() throw instead of writing past the array.
    for (const int cell : cells) _isOpenCells.at(static_cast<std::size_t>(cell)) = true;
}

bool BingoCard::TryOpenCell(int cell, std::vector<int>& bingoLines)
{
    bingoLines.clear();
    if (GetOpenCell(cell)) return false;
    SetOpenCell({cell});
    int number = 0;
    for (const auto& line : lines) {
        ++number;
        const bool isFull = std::ranges::all_of(line, [this](int one) { return GetOpenCell(one); });
        if (isFull && std::ranges::count(line, cell) > 0) bingoLines.push_back(number);
    }
    return true;
}

int BingoCard::BingoCount() const
{
    return static_cast<int>(std::ranges::count_if(lines, [this](const auto& line) {
        return std::ranges::all_of(line, [this](int cell) { return GetOpenCell(cell); });
    }));
}

int BingoCard::CloseCellCount() const { return static_cast<int>(std::ranges::count(_isOpenCells, false)); }

std::vector<int> RouletteBingoExtensions::CellsOf(const std::vector<int>& positions)
{
    std::vector<int> cells;
    // Skips the middle cell: position 4 becomes 3, but 5 becomes 5.
    for (const int position : positions) cells.push_back(PositionNoToBingoIndex(position));
    return cells;
}

}
