/*
 * Looks up how a boss behaves in a rush from the settings, and picks the bout that fits the number
 * of rushes he has had.
 */
#include "game/ingame/rush/rush_manner.h"

#include <algorithm>
#include <map>
#include <ranges>

#include "engine/app/content.h"
#include "engine/core/fields.h"
#include "game/data/models/enemy.h"
#include "game/data/who_is.h"

namespace Orvane {

namespace {

struct RushManners {
    RushManner Usual;
    std::map<std::string, RushManner> Bosses;  // by who they are; or by an id, for that one alone
};

}

FIELDS(RushManner::Bout, Way, Call, Hangs, Thumb, Full, Seconds, IsLast)
FIELDS(RushManner, Bouts, Flies, Unit, Answer)
FIELDS(RushManners, Usual, Bosses)

const RushManner::Bout& RushManner::BoutOf(int rushes, bool isLast) const
{
    static const Bout none;
    // A last rush falls back on the ordinary bouts if none is kept for it. With three ordinary
    // ones, rushes 4 gives index 1; with none that fit, the default bout is returned.
    const bool isKept = isLast && std::ranges::any_of(Bouts, &Bout::IsLast);
    auto fitting = Bouts | std::views::filter([isKept](const Bout& one) { return one.IsLast == isKept; });
    const auto count = std::ranges::distance(fitting);
    return count == 0 ? none : *std::ranges::next(fitting.begin(), rushes % count);
}

const RushManner& MannerOf(const Models::Enemy& boss)
{
    const auto& all = Settings<RushManners>("Configurations/RushManners");
    // The exact id goes first, so that an entry for one boss beats the one he shares.
    for (const auto& id : {boss.ID, WhoIs(boss.ID)}) {
        if (const auto own = all.Bosses.find(id); own != all.Bosses.end()) return own->second;
    }
    return all.Usual;
}

}
