/*
 * Keeps the books of one player, whose services are his own. LookUp logs in again, replaces all
 * user data and books the difference to the last count of goods as flows. Goods go by name and not
 * by ID, so an item has to pass through NameOf before it is looked up in them.
 */
#include "tools/month/account.h"

#include <algorithm>
#include <cmath>

#include "game/data/tables/item_tables.h"

namespace tools {

using namespace engine;
using namespace Orvane;

std::int64_t CountOf(const Goods& goods, const std::string& name)
{
    const auto found = goods.find(name);
    return found == goods.end() ? 0 : found->second;
}

Account::Account(std::uint64_t seed)
    : _services({.UtcNow = [this] { return now; }, .Seed = seed, .IsTutorialSkipped = true})
{
    _device.Start("somebody");
}

void Account::LookUp()
{
    _data = std::move(*_device.LogIn().Data);
    const auto owned = Count();
    for (const auto& [name, count] : owned) {
        // Net between two calls: 5 before and 3 now add 2 to used. What comes while isStill is set
        // counts in both in and still.
        const auto change = count - CountOf(_owned, name);
        auto& flow = _flows[name];
        (change > 0 ? flow.in : flow.used) += std::abs(change);
        if (change > 0 && isStill) flow.still += change;
    }
    _owned = owned;
}

// What he had and has no more counts, too: as none.
Goods Account::Count() const
{
    Goods all = _owned;
    // A name must stay in the list when its last piece is gone, or LookUp wouldn't see that it was
    // used.
    for (auto& [name, count] : all) count = 0;
    const auto add = [&](const auto& things) {
        for (const auto& one : things) all[NameOf(one.ID)] += one.Count;
    };
    add(_data.Materials);
    add(_data.GachaTickets);
    add(_data.ScoutTickets);
    add(_data.TreHun);
    all[Gold] = _data.Status.G;
    all["オーブ"] = _data.Orb.Total();
    return all;
}

OwnedCharacter Account::FindHero(const std::string& id) const
{
    const auto found = std::ranges::find(_data.Characters, id, [](const auto& one) { return one->ID; });
    return found == _data.Characters.end() ? nullptr : *found;
}

int Account::Held(const std::string& material) const
{
    const auto* held = _data.GetMaterial(material);
    return held ? held->Count : 0;
}

std::string Account::NameOf(const std::string& item) const
{
    const auto* row = Table<Models::ItemMasterCatalogue>().GetItemByID(item);
    return row ? row->Name : item;
}

}
