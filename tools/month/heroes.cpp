/*
 * Rates heroes by their combat power and picks three of them for different ends. Favourites are
 * chosen by what they could become with the bells at hand, the strongest by what they are now, and
 * a party by how well it suits the quest's boss. All three go through the same sorting and differ
 * just in the worth they give a hero. Nothing here changes the account.
 */
#include "tools/month/heroes.h"

#include <algorithm>
#include <functional>

#include "game/data/tables/character_tables.h"
#include "game/rules/character_stats.h"
#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"

namespace tools {

using namespace Orvane;

namespace {

const Models::CharacterCatalogue::CharacterMasterData& RowOf(const Account& account, const UserCharacter& hero)
{
    return *account.Table<Models::CharacterCatalogue>().GetCharacter(hero.ID);
}

int PowerOf(const Account& account, const UserCharacter& hero)
{
    return Rules::CombatPower(hero, Rules::WorthOf(RowOf(account, hero), account.Tables()));
}

// The first step costs one bell, the second two, and so on.
int BellsForNextStep(const UserCharacter& hero) { return hero.Evolution + 1; }

// His power once he has taken all steps that there are bells for, and grown as far as they let him.
int PromiseOf(const Account& account, const UserCharacter& hero)
{
    // Works on a copy. A hero at Evolution 1 with 5 bells pays 2 and then 3, has none left for the
    // 4 of the next step, and is rated at Evolution 3 with the highest level of that.
    UserCharacter grown = hero;
    for (int left = BellsFor(account, hero); grown.Evolution < Rules::MaxEvolution; ++grown.Evolution) {
        left -= BellsForNextStep(grown);
        if (left < 0) break;
    }
    grown.LV = Rules::MaxLevel(grown.Evolution);
    return PowerOf(account, grown);
}

template<class F> Heroes FirstThree(const Account& account, F worth)
{
    auto heroes = account.Data().Characters;
    // Equals keep the account's order, so the same account gives the same three.
    std::ranges::stable_sort(heroes, std::greater(), worth);
    heroes.resize(std::min<std::size_t>(heroes.size(), 3));
    return heroes;
}

}

Heroes Favourites(const Account& account)
{
    return FirstThree(account, [&](const auto& one) { return PromiseOf(account, *one); });
}

Heroes Strongest(const Account& account)
{
    return FirstThree(account, [&](const auto& one) { return PowerOf(account, *one); });
}

int Power(const Account& account)
{
    int sum = 0;
    for (const auto& hero : Strongest(account)) sum += PowerOf(account, *hero);
    return sum;
}

// The quest tells what its boss fears. Light and darkness hurt each other, so there whom he fears stays behind the
// leader, who takes the blows. And whoever has lost lets another one lead next time.
Heroes PartyFor(const Account& account, const Models::QuestMasterCatalogue::MasterData& quest, int defeats)
{
    constexpr float feared = 1.3f;
    const auto isFeared = [&](const auto& one) { return RowOf(account, *one).Attributes == quest.BossWeakElement; };
    // A feared hero of power 1000 counts as 1300 and goes before another one of 1200.
    auto heroes = FirstThree(account, [&](const auto& one) {
        return static_cast<float>(PowerOf(account, *one)) * (isFeared(one) ? feared : 1);
    });
    using enum Models::Attributes;
    const bool hurtsBack = quest.BossWeakElement == Light || quest.BossWeakElement == Darkness;
    if (hurtsBack) std::ranges::stable_partition(heroes, [&](const auto& one) { return !isFeared(one); });
    // After one defeat A, B, C become B, C, A, and after three A leads again. As this comes last,
    // a feared hero can lead after a defeat.
    std::ranges::rotate(heroes, heroes.begin() + defeats % std::ssize(heroes));
    return heroes;
}

int BellsFor(const Account& account, const UserCharacter& hero)
{
    const auto rarity = static_cast<Rarity>(RowOf(account, hero).Rarity);
    // The generic bells count in full for each hero of that rarity, so these numbers mustn't be
    // added up over several heroes.
    return account.Held(Rules::OwnBurstID(hero.ID)) + account.Held(Rules::GenericBurstID(rarity));
}

int BellsForAllSteps(const UserCharacter& hero)
{
    int bells = 0;
    for (auto grown = hero; grown.Evolution < Rules::MaxEvolution; ++grown.Evolution) bells += BellsForNextStep(grown);
    return bells;
}

}
