/*
 * Tells the chances of a gacha as percentages, once from rarity R upwards and once for the last
 * draw with its own lowest rarity. The weights come from the shared rules; Show adds them up for
 * each character and each rarity and divides by the total. Nothing is drawn or paid here.
 */
#include <map>

#include "game/data/server/gacha.h"
#include "game/rules/draw.h"
#include "game/rules/gacha_chances.h"
#include "service/game/game_function.h"

// How likely each character and each rarity is, in percent.
namespace service {

namespace {

template<class Key> using Rates = std::vector<std::pair<Key, float>>;

void Show(const Rules::GachaChances& chances, Rates<std::string>& characters, Rates<Rarity>& rarities)
{
    // Entries with the same ID are added together, so each character is listed once, in the order
    // of the IDs.
    std::map<std::string, std::int64_t> ofCharacters;
    std::map<Rarity, std::int64_t> ofRarities;
    for (std::size_t i = 0; i < chances.Weights.size(); ++i) {
        // Weights and Characters run side by side, so both must have the same length.
        const auto& [id, rarity] = chances.Characters[i];
        ofCharacters[id] += chances.Weights[i];
        ofRarities[rarity] += chances.Weights[i];
    }
    const auto total = static_cast<double>(Rules::TotalWeight(chances.Weights));
    const auto percent = [total](std::int64_t weight) {
        // A weight of 3 in a total of 200 gives 1.5; a total of zero gives 0 instead of a division
        // by zero.
        return total > 0 ? static_cast<float>(100 * static_cast<double>(weight) / total) : 0;
    };
    for (const auto& [id, weight] : ofCharacters) characters.emplace_back(id, percent(weight));
    for (const auto& [rarity, weight] : ofRarities) {
        rarities.emplace_back(Rarity{static_cast<int>(rarity) - 1}, percent(weight));  // here R is 0
    }
}

Server::GetGachaResponse GetGacha(Call& call, const Server::GetGachaRequest& asked)
{
    const auto* gacha = call.Table<Models::GachaCatalogue>().Gachas.Find(asked.ID);
    if (!gacha) throw Refusal::NotUnderstood;
    Server::GetGachaResponse reply;
    Show(Rules::ChancesOf(*gacha, Rarity::R, call.Game.Tables), reply.Rate, reply.RarityRate);
    Show(Rules::ChancesOf(*gacha, gacha->DrawsLastLowRarity, call.Game.Tables), reply.LastDrawRate,
         reply.LastDrawRarityRate);
    return reply;
}

const GameFunction getGacha("/api/GetGacha", GetGacha, GameFunction::Kind::Question);

}

}
