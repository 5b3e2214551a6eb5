#pragma once

#include <string>

#include "game/data/tables/pass_tables.h"
#include "game/rules/pass_tiers.h"
#include "service/game/call.h"

// The season and event passes: how far a player is in those that run.
namespace service {

struct RunningPass {
    UserPass& State;
    const Models::SeasonPassMasterCatalogue::MasterData& Row;
    Rules::PassTiers Tiers;
};

// Every pass that runs has its entry from the first login on.
void RenewPasses(Call& call);

// Refused if none runs.
RunningPass FindPass(Call& call, const std::string& id);
RunningPass FindPass(Call& call, Models::SeasonPassType type);

// The one that ran at that time; none if it has ended since.
const UserPass* FindPass(Call& call, Models::SeasonPassType type, DateTime then);

void SetPoints(const RunningPass& pass, int points);
void AddPassPoints(Call& call, Models::SeasonPassType type, int points);  // lost if no such pass runs

}
