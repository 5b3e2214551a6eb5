/*
 * Chooses which experience items to spend for a given need. CalcAutoConsumeItems goes from the
 * largest kind to the smallest and, where the last item would overshoot, asks
 * CalcAutoConsumeItemsOrderByValue whether smaller kinds can fill the gap. If the player has too
 * little, the counts hold all that he has.
 */
#include "game/characters/growth/strengthen_calculator.h"

#include <algorithm>
#include <functional>

namespace Orvane::CharacterStrengthCalculator {

namespace {

const UserMaterial* Find(const std::vector<UserMaterial>& owned, const std::string& id)
{
    const auto found = std::ranges::find(owned, id, &UserMaterial::ID);
    return found == owned.end() ? nullptr : &*found;
}

int ValueOf(const Models::MaterialItemPtr& master) { return master->Value; }

}

int CalcAutoConsumeItemCount(const Models::MaterialItemPtr& master, const UserMaterial* owned, int needExp)
{
    if (!master || !owned || needExp <= 0) return 0;
    // Rounds up, then stops at what is owned: a need of 250 with items worth 100 asks for 3. The
    // value divides, so it must be above zero.
    return std::min((needExp + master->Value - 1) / master->Value, owned->Count);
}

ConsumeCounts CalcAutoConsumeItemsOrderByValue(const MaterialMasters& masters,
                                               const std::vector<UserMaterial>& userMaterials, int needExp)
{
    auto ordered = masters;
    std::ranges::stable_sort(ordered, {}, ValueOf);
    ConsumeCounts counts;
    for (const auto& master : ordered) {
        const int count = CalcAutoConsumeItemCount(master, Find(userMaterials, master->ID), needExp);
        counts[master->ID] = count;
        // This may fall below zero; the kinds that follow then get a count of 0 but still have
        // their entry, which the lookup with at() needs.
        needExp -= count * master->Value;
    }
    return counts;
}

ConsumeCounts CalcAutoConsumeItems(const MaterialMasters& masters, const std::vector<UserMaterial>& userMaterials,
                                   int needExp)
{
    auto ordered = masters;
    std::ranges::stable_sort(ordered, std::greater(), ValueOf);
    ConsumeCounts counts;
    for (const auto& master : ordered) counts[master->ID] = 0;

    for (auto at = ordered.begin(); at != ordered.end() && needExp > 0; ++at) {
        const auto& master = *at;
        const int count = CalcAutoConsumeItemCount(master, Find(userMaterials, master->ID), needExp);
        if (count * master->Value > needExp) {
            // The last one gives too much. Do smaller ones do as well?
            const int rest = needExp - (count - 1) * master->Value;
            const MaterialMasters smaller(at + 1, ordered.end());
            const auto instead = CalcAutoConsumeItemsOrderByValue(smaller, userMaterials, rest);
            int worth = 0;
            for (const auto& other : smaller) worth += instead.at(other->ID) * other->Value;
            if (worth >= rest) {
                counts[master->ID] = count - 1;
                // None of this kind is used and needExp is unchanged, so the next kind can again
                // be weighed against those below it.
                if (count == 1) continue;  // the next smaller kind looks for itself
                for (const auto& [id, number] : instead) counts[id] = number;
                return counts;
            }
        }
        counts[master->ID] = count;
        needExp -= count * master->Value;
    }
    return counts;
}

}
