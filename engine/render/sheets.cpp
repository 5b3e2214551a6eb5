/*
 * Packs pictures onto sheets: Put tries the sheets in order, takes room on a shelf, and adds a
 * sheet when none has any. Remove just counts down, so a gap is not filled again until the sheet
 * is empty and its shelves are cleared.
 */
#include "engine/render/sheets.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

// The lowest shelf that is high enough, or a new one above the others.
Sheets::Sheet::Shelf* FindShelf(Sheets::Sheet& sheet, int width, int height)
{
    Sheets::Sheet::Shelf* best = nullptr;
    int top = 0;
    for (auto& shelf : sheet.shelves) {
        top = shelf.top + shelf.height;
        // A picture 60 high takes shelves up to 60 + 20 + 8 = 88, so low pictures don't use up
        // high shelves.
        const bool wastes = shelf.height > height + height / 3 + 8;
        if (shelf.height < height || wastes || shelf.used + width > Sheets::Size) continue;
        if (!best || shelf.height < best->height) best = &shelf;
    }
    if (best || top + height > Sheets::Size) return best;
    return &sheet.shelves.emplace_back(top, height, 0);
}

}

Sheets::Place Sheets::Put(int width, int height)
{
    for (std::size_t i = 0;; ++i) {
        // A fresh sheet has room for heights up to Size; a taller picture would keep this loop
        // adding sheets, so ask Fits first.
        if (i == _all.size()) _all.push_back(std::make_shared<Sheet>(static_cast<int>(i)));
        const auto& sheet = _all[i];
        if (auto* shelf = FindShelf(*sheet, width, height)) {
            ++sheet->pictures;
            return {sheet, std::exchange(shelf->used, shelf->used + width), shelf->top};
        }
    }
}

void Sheets::Remove(const Place& place)
{
    if (--place.sheet->pictures == 0) place.sheet->shelves.clear();
}

}
