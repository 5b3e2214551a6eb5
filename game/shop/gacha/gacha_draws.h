#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/rx/stream.h"
#include "game/data/server/gacha.h"
#include "game/shop/gacha_data.h"

namespace Orvane {

ENUM(GachaCostType, Orb = 0, Ticket = 1, Free = 2)
ENUM(GachaDrawType, One = 0, Ten = 1)

struct DrawStatus {
    GachaCostType CostType = {};
    GachaDrawType DrawType = {};
};

// What one kind of draw costs the player now, and how often he could pay it.
struct GachaOffer {
    bool IsShown = false;
    std::string Ticket;  // that pays for it; empty for orbs
    int Cost = 0;
    int Owned = 0;
    int Possible = 0;  // of a free one: how many are left; Unlimited for any number
    static constexpr int Unlimited = -1;

    bool CanDraw() const { return Possible != 0; }
};
GachaOffer OfferOf(const GachaData& gacha, DrawStatus status);  // whether by orbs or a ticket, the player's bag decides

// What the results show.
struct DrawResultParameter {
    Server::DrawResult DrawResult;
    std::vector<bool> IsDuplicated;   // of each that was drawn
    std::optional<GachaOffer> Again;  // for one more of the same; none if he can't
};

// A draw that the player has confirmed. It lies in the preferences from before the call until its result shows: if the
// connection or the game ends meanwhile, the server knows it by its id and tells again what came of it.
struct AskedDraw {
    std::string PlayerID;
    std::string GachaID;
    std::string GachaTicketID;
    std::string UniqueID;
    bool IsPaidOrb = false;
    DrawStatus Status;
};

namespace GachaDraws {

AskedDraw Make(const GachaData& gacha, DrawStatus status);
std::optional<AskedDraw> Unanswered();  // of this player
Stream<Server::DrawResult> Ask(const AskedDraw& draw);
void Forget();

// For each character drawn, whether the player had it by then: one that comes twice is new only once.
std::vector<bool> IsDuplicate(const Server::DrawResult& result);
// The rarest of those who are new hangs at the end: a draw shall not end with somebody whom one knows.
void PutBestLast(Server::DrawResult& result);

}

}
