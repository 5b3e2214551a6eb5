/*
 * Offers the player characters that others lend, in two lists: one from the players he follows,
 * one from strangers. The event and the boss of the request become one Taste, and Fitness turns
 * that into a number for each lent character. Candidates sorts by this number, each list on its
 * own, so a well fitting stranger never comes among the followed.
 */
#include <algorithm>

#include "game/data/tables/character_tables.h"
#include "game/data/tables/enemy_tables.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/quest_tables.h"
#include "service/game/event_of_quest.h"
#include "service/game/game_function.h"
#include "service/game/lending.h"

namespace service {

namespace {

constexpr int mostStrangers = 10;

// The attribute that the boss fears.
Models::Attributes WeaknessOf(Call& call, const std::string& bossID)
{
    for (const auto& quest : call.Table<Models::QuestMasterCatalogue>().Quests) {
        if (quest.BossEnemyID == bossID) return quest.BossWeakElement;
    }
    // A boss whom no quest names counts as one without weakness, not as an error.
    return Models::Attributes::Nothing;
}

struct Taste {
    // May be null; then no event bonus is counted.
    const Models::EventMasterCatalogue::MasterData* Event;
    Models::Attributes Weakness;
};

int Fitness(Call& call, const Taste& taste, const Models::AssistData& lent)
{
    const auto* row = call.Table<Models::CharacterCatalogue>().GetCharacter(lent.Character->ID);
    // Without the test for Nothing, a row whose own attribute is Nothing would match a boss
    // without weakness.
    const bool isFeared = taste.Weakness != Models::Attributes::Nothing && row && row->Attributes == taste.Weakness;
    // With an event bonus of 30, a character whom the boss fears gets 130 and another 30.
    return (taste.Event ? BonusPercent(*taste.Event, lent.Character->ID) : 0) + (isFeared ? 100 : 0);
}

// Who fits best comes first; else they keep their order.
std::vector<Models::AssistData> Candidates(Call& call, const Taste& taste, const std::vector<UserFollowData>& owners)
{
    std::vector<Models::AssistData> all;
    for (const auto& owner : owners) {
        // Owners who lend nobody drop out here, so Fitness can use lent.Character without asking.
        if (auto character = LentBy(owner)) all.push_back({std::move(character), owner.UserFollow.Follower});
    }
    // Fitness is worked out anew at each comparison, so it must give the same number for a
    // character during the whole sort.
    std::ranges::stable_sort(all, std::ranges::greater{}, [&](const auto& lent) { return Fitness(call, taste, lent); });
    return all;
}

Server::GetAssistResponse GetAssist(Call& call, const Server::GetAssistRequest& asked)
{
    const Taste taste{call.Table<Models::EventMasterCatalogue>().GetEvent(asked.EventID),
                      asked.BossID.empty() ? Models::Attributes::Nothing : WeaknessOf(call, asked.BossID)};
    const std::string somewhere(1, static_cast<char>(call.Random.Range('A', 'Z' + 1)));
    Server::GetAssistResponse reply;
    reply.FollowUserAssistInfo = Candidates(call, taste, call.Players.FollowedBy(call.Caller.ID));
    reply.NonFollowUserAssistInfo =
        Candidates(call, taste, call.Players.Strangers(call.Caller.ID, somewhere, mostStrangers));
    return reply;
}

const GameFunction getAssist("/api/GetAssist", GetAssist, GameFunction::Kind::Question);

}

}
