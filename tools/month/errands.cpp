/*
 * Does what a player does between two runs: he collects rewards, draws and spins, and trades in
 * the shops. Most of it works by asking until the services refuse, so their limits needn't be
 * known here. What he holds is read again from the account before each further step where it
 * matters, as with orbs and bells. Refusals are no errors; they end a loop or are passed over.
 */
#include "tools/month/errands.h"

#include "engine/core/guid.h"
#include "game/data/server/functions.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/home_tables.h"
#include "game/data/tables/roulette_tables.h"
#include "game/data/tables/shop_tables.h"
#include "game/rules/limits.h"
#include "game/rules/skill_limits.h"
#include "tools/month/heroes.h"

namespace tools {

using namespace engine;
using namespace Orvane;

namespace {

using Offer = Models::ShopItemCatalogue::MasterData;

constexpr const char* FreeEachDay = "GAH001";
constexpr const char* Gacha = "GAH002";    // which counts towards カリヨ
constexpr const char* Welcome = "GAH004";  // ten for nothing, once
constexpr const char* BellsForPieces = "SHP11";
constexpr int PriceOfTen = 300;

// Asks for every place behind the selected one, in the order of the table. A refused one doesn't
// stop him from trying those after it.
void MoveToBestHome(Account& account)
{
    for (const auto& place : account.Table<Models::HomeStage>().HomeStages) {  // the best one last
        if (place.ID <= account.Data().HomeStage.SelectedStageID) continue;
        account.Ask<Server::UpdateHomeStageResponse>("UpdateHomeStage", Server::UpdateHomeStageRequest{place.ID});
    }
}

void TakeRewardsOfMissions(Account& account)
{
    Server::ReceiveMissionRequest done;
    for (const auto& mission : account.Data().Missions) {
        if (mission.MissionStatus() == MissionState::Cleared) done.MissionIDs.push_back(mission.ID);
    }
    // All cleared missions go into one request, and without any there is none.
    if (!done.MissionIDs.empty()) account.Ask<Server::ReceiveMissionResponse>("ReceiveMission", done);
}

void DrawWithTickets(Account& account)
{
    // The loop runs over a copy, since the answers to his draws may change the account's own list.
    // So the counts are those from before the first draw.
    for (const auto& ticket : std::vector(account.Data().GachaTickets)) {
        for (int i = 0; i < ticket.Count; ++i) {
            const Server::DrawGachaTicketRequest one{Gacha, ticket.ID, Guid::NewGuid().ToString()};
            account.Ask<Server::DrawGachaTicketResponse>("DrawGachaTicket", one);
        }
    }
}

void SpinRoulettes(Account& account)
{
    for (const auto& bingo : account.Table<Models::RouletteBingoCatalogue>().RouletteBingos) {
        // The empty loop spins until the services refuse, then the next bingo has its turn.
        while (account.Ask<Server::DrawRouletteResponse>("DrawRoulette", Server::DrawRouletteRequest{bingo.ID})) {
        }
    }
}

bool Buy(Account& account, const Offer& offer)
{
    const Server::BuyRequest order{.ShopID = offer.ShopID, .ItemID = offer.ID, .Count = 1};
    return bool(account.Ask<Server::BuyResponse>("Buy", order));
}

// With which a hero takes all steps and bursts that he has before him.
int BellsWanted(const Account& account, const std::string& bell)
{
    // A bell that belongs to none of his heroes is wanted by nobody, so the result is 0 and all of
    // them can be given away. Otherwise each missing burst adds one bell to those for the steps:
    // with 9 for the steps and 2 bursts to go it is 11.
    for (const auto& hero : account.Data().Characters) {
        if (Rules::OwnBurstID(hero->ID) == bell) return BellsForAllSteps(*hero) + Rules::MaxBurst - hero->Burst;
    }
    return 0;
}

// First whom he doesn't know yet, then what there is only some of. Of bells he gives away what no hero needs.
void BuyWhatIsWorthIt(Account& account, const Offer& offer)
{
    const auto* price = account.Table<Models::ShopItemCostCatalogue>().GetMaster(offer.CostID);
    const auto* goods = account.Table<Models::ShopItemDetailCatalogue>().GetMaster(offer.ItemGroupID);
    // Offers for money end here, as do those whose price or goods the tables don't know.
    if (!price || !goods || price->Costs[0].CostItemType == ItemType::Money) return;
    const auto& good = goods->Contents[0];
    const auto& cost = price->Costs[0];
    const bool isHero = good.ItemType == ItemType::Character;
    if (isHero && !account.FindHero(good.ItemID)) Buy(account, offer);
    if (offer.ShopID == BellsForPieces) {
        // The number held is compared before each purchase, so he stops as soon as he has no more
        // bells than are wanted: with 13 held and 11 wanted, at one bell each, he buys twice.
        while (account.Held(cost.CostItemID) > BellsWanted(account, cost.CostItemID) && Buy(account, offer)) {
        }
    } else if (!isHero && offer.LimitCount > 0 && cost.CostItemType != ItemType::LimitPoint) {
        while (Buy(account, offer)) {
        }
    }
}

}

void TakeWhatWaits(Account& account)
{
    // The flag is up for the reward of the home stage alone and has to be down again before
    // anything else is asked for.
    account.isStill = true;
    account.Ask<Server::ReceiveHomeStageRewardResponse>("ReceiveHomeStageReward",
                                                        Server::ReceiveHomeStageRewardRequest{});
    account.isStill = false;
    MoveToBestHome(account);
    TakeRewardsOfMissions(account);
    for (const auto& pass : std::vector(account.Data().Passes)) {
        account.Ask<Server::ReceivePassRewardAllResponse>("ReceivePassRewardAll",
                                                          Server::ReceivePassRewardAllRequest{pass.ID});
    }
    account.Ask<Server::ReceiveMailAttachmentAllResponse>("ReceiveMailAttachmentAll",
                                                          Server::ReceiveMailAttachmentAllRequest{});
}

void Draw(Account& account)
{
    const auto draw = [&](const char* function, const char* gacha) {
        const Server::Draw1Request order{{gacha, Guid::NewGuid().ToString()}};
        return bool(account.Ask<Server::Draw1Response>(function, order));
    };
    draw("Draw10Free", Welcome);
    draw("Draw1Free", FreeEachDay);
    DrawWithTickets(account);
    // With 650 orbs he draws twice and keeps 50. A refusal ends the loop too, or it would go on
    // forever with the orbs unspent.
    while (account.Data().Orb.Total() >= PriceOfTen && draw("Draw10", Gacha)) {
    }
    SpinRoulettes(account);
}

void Exchange(Account& account)
{
    for (const auto& offer : account.Table<Models::ShopItemCatalogue>().ShopItems) BuyWhatIsWorthIt(account, offer);
}

}
