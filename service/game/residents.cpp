/*
 * Turns a resident into a player with grown characters and a party, and enters his scores in the
 * events that are running. MoveIn fills the caller's own record, while TakePart works by the
 * resident's ID and loads his characters from the stored players, so he has to be stored before a
 * tower event can take him.
 */
#include "service/game/residents.h"

#include "game/data/tables/character_tables.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/growth_tables.h"
#include "service/accounts/account_service.h"
#include "service/game/growth.h"
#include "service/game/period.h"

namespace service {

namespace {

OwnedCharacter Grown(Call& call, const UserCharacter& beginner, int level)
{
    const auto& row = *call.Table<Models::CharacterCatalogue>().GetCharacter(beginner.ID);
    auto grown = beginner;
    grown.LV = level;
    // Levels count from 1 and the table from 0.
    grown.EXP = call.Table<Models::GrowthCatalogue>().GetLevels(row.GrowthGroupID).at(level - 1).EXP;
    // Whole steps only: the last level of a step still belongs to it, and the next level begins
    // the following one.
    grown.Evolution = (level - 1) / Rules::LevelsPerEvolution;
    return std::make_shared<UserCharacter>(std::move(grown));
}

}

void MoveIn(Call& call, const Resident& resident)
{
    auto& player = call.Caller;
    for (const auto& id : resident.Characters) GiveCharacter(call, id);
    // This grows whatever he owns by now, so it has to come after the giving. Each record is
    // replaced by a grown copy, not changed in place.
    for (auto& owned : player.Characters) owned = Grown(call, *owned, resident.Level);
    player.Status.LV = resident.Level;
    player.Status.TutorialStep = TutorialStep::Finish;
    // A resident needs at least two characters, for the two favorites.
    player.Status.FavoriteCharacterID = resident.Characters.at(0);
    player.Status.FavoriteCharacterID2 = resident.Characters.at(1);
    player.Parties.Groups = {{resident.Name, resident.Characters}};
    player.CreationDate = player.Notes.LastCall = call.Now;
    Settle(call);
}

void TakePart(Call& call, const Resident& resident)
{
    using Models::GameEventType;
    std::vector<OwnedCharacter> party;
    for (const auto& event : call.Table<Models::EventMasterCatalogue>().DataList) {
        if (!IsRunning(event.ID, event.StartDate, event.EndDate, call.Now)) continue;
        if (event.EventType == GameEventType::BossBattle) {
            call.Accounts.SetStatistic(resident.ID, event.EventID, resident.Score);
        } else if (event.EventType == GameEventType::TrialTower) {
            // Loaded at the first running tower and kept for the others, so without a tower
            // nothing is loaded.
            if (party.empty()) party = call.Players.Load(resident.ID)->Characters;
            using enum Server::RankingType;
            call.Ranks.Enter(RankingOf(event.ID, TotalScore), resident.ID, resident.Score, party, call.Now);
            // A score of 100,000 counts as a best rush of 5,000.
            call.Ranks.Enter(RankingOf(event.ID, BestRushDamage), resident.ID, resident.Score / 20, party, call.Now);
        }
    }
}

}
