/*
 * Raises a character by one evolution or one burst. Both functions find it through Grow, refuse if
 * it is at its highest, take the material and only then raise the number, so a refused payment
 * raises nothing.
 */
#include "game/data/server/growth.h"
#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"
#include "service/game/game_function.h"
#include "service/game/growth.h"
#include "service/game/items.h"

// Two steps that characters otherwise take on their boards or by themselves.
namespace service {

namespace {

Server::EvolveResponse Evolve(Call& call, const Server::EvolveRequest& asked)
{
    const auto growing = Grow(call, asked.CharacterID);
    auto& character = growing.Character;
    if (character.Evolution >= Rules::MaxEvolution) throw Refusal::HighestEvolution;
    // The character must have reached the highest level of its present evolution, not of the next.
    if (character.LV < Rules::MaxLevel(character.Evolution)) throw Refusal::LevelTooLow;
    PayStep(call, character.Evolution == 0 ? growing.Row.GrowthItemEvol1 : growing.Row.GrowthItemEvol2);
    ++character.Evolution;
    return WithParts<Server::EvolveResponse>(call);
}

// With his own item, else with that of his rarity, else with the piece that serves everybody.
Server::BurstResponse Burst(Call& call, const Server::BurstRequest& asked)
{
    const auto growing = Grow(call, asked.CharacterID);
    auto& character = growing.Character;
    if (character.Burst >= Rules::MaxBurst) throw Refusal::HighestBurst;
    // A material that is listed with a count of 0 is treated as missing, so the choice moves on to
    // the next one.
    const auto has = [&](const std::string& id) {
        const auto* material = call.Caller.GetMaterial(id);
        return material && material->Count > 0;
    };
    const auto own = Rules::OwnBurstID(character.ID);
    const auto generic = Rules::GenericBurstID(growing.Rarity());
    // The piece is the last resort and isn't looked for first; PayMaterial gets it even if he has
    // none.
    PayMaterial(call, has(own) ? own : has(generic) ? generic : Rules::BurstPieceID, 1);
    ++character.Burst;
    return WithParts<Server::BurstResponse>(call);
}

const GameFunction evolve("/api/Evolve", Evolve);
const GameFunction burst("/api/Burst", Burst);

}

}
