/*
 * Tests cells for naming nothing and sorts row places for Rows. The rows come as an untyped
 * pointer with a comparison, so one sort serves every row type.
 */
#include "game/data/tables/rows.h"

namespace Orvane::Models {

bool IsNone(std::string_view id) { return id.empty() || id == "None"; }

std::vector<std::uint32_t> SortedPlaces(std::size_t count, const void* rows,
                                        bool (*less)(const void* rows, std::uint32_t a, std::uint32_t b))
{
    std::vector<std::uint32_t> places(count);
    for (std::uint32_t i = 0; i < count; ++i) places[i] = i;
    std::stable_sort(places.begin(), places.end(), [&](auto a, auto b) { return less(rows, a, b); });
    return places;
}

}
