/*
 * Puts what a player receives into his bags and takes out what he pays. BagOf finds the counter
 * and the limit for a type of item; Give fills that counter and mails the rest, while Pay checks
 * the amount before it takes anything. Characters have no counter and go to GiveCharacter, which
 * may come back to Give with a material. Bags are handed out as references into the player's data,
 * so they are for immediate use.
 */
#include "service/game/items.h"

#include <algorithm>

#include "engine/core/guid.h"
#include "game/data/item_id.h"
#include "game/data/tables/character_tables.h"
#include "game/rules/shop.h"
#include "service/game/growth.h"

namespace service {

namespace {

constexpr std::size_t mostMails = 1000;  // of one player; for one more, one that was taken goes, or the next to expire

// How many of `wanted` still fit; they are put in.
int Fill(int& held, int limit, int wanted)
{
    // With 95 held, a limit of 100 and 8 wanted, 5 go in. Someone already above the limit gets 0
    // and loses nothing. `wanted` mustn't be negative, or the bounds of the clamp would be the
    // wrong way round.
    const int fitting = std::clamp(limit - held, 0, wanted);
    held += fitting;
    return fitting;
}

// Held points into the player himself. Entering another id in the same list can move its entries
// and leave this reference dangling.
struct Bag {
    int& Held;
    int Limit;
};

// Where something is kept that is counted.
Bag BagOf(Call& call, ItemType type, const std::string& id)
{
    auto& player = call.Caller;
    const int itemLimit = call.Game.Settings.ItemLimit;
    const int purseLimit = call.Game.Settings.PurseLimit;
    switch (type) {
        case ItemType::FreeOrb:
            return {player.Orb.Free, purseLimit};
        case ItemType::PaidOrb:
            return {player.Orb.Paid, purseLimit};
        case ItemType::G:
            return {player.Status.G, purseLimit};
        case ItemType::TokenRecoverItem:
            return {player.TokenRecover.Free, itemLimit};
        case ItemType::MaterialItem:
            return {CountOf(player.Materials, id), itemLimit};
        case ItemType::GachaTicket:
            return {CountOf(player.GachaTickets, id), itemLimit};
        case ItemType::ScoutTicket:
            return {CountOf(player.ScoutTickets, id), itemLimit};
        case ItemType::TreHun:
            return {CountOf(player.TreHun, id), itemLimit};
        case ItemType::LimitPoint:
            return {player.Gacha.LimitPoint[id], itemLimit};
        default:
            // Characters end here too, which is why Give and Fits deal with them before they ask
            // for a bag.
            throw Refusal::NotPossible;
    }
}

}

int& CountOf(std::vector<UserCount>& counts, const std::string& id)
{
    const auto found = std::ranges::find(counts, id, &UserCount::ID);
    // The new entry can make the vector reallocate, so references from earlier calls for the same
    // list no longer hold.
    return found != counts.end() ? found->Count : counts.emplace_back(UserCount{id, 0}).Count;
}

void Give(Call& call, const AnyItem& item)
{
    // Nothing, or a count below 1, is passed over without a refusal.
    if (!item || item->Value < 1) return;
    const auto type = ItemExtensionis::GetItemType(item->Type());
    const auto& id = IDOf(*item);
    if (type == ItemType::Character) return GiveCharacter(call, id);
    const auto [held, limit] = BagOf(call, type, id);
    const int given = Fill(held, limit, item->Value);
    if (given == item->Value) return;
    call.AnyOverLimitItem = true;
    // If 5 of 8 fitted, the mail carries the other 3. The mail isn't held to the item limit.
    SendMail(call, "持ちきれなかったもの", "所持上限を超えた分を、お預かりしています。",
             {MakeItem(type, id, item->Value - given)});
}

bool Fits(Call& call, const std::vector<AnyItem>& items)
{
    // Gathered first, because two entries of one item could each fit alone but not together.
    return std::ranges::all_of(Gathered(items), [&](const AnyItem& item) {
        const auto type = ItemExtensionis::GetItemType(item->Type());
        if (type == ItemType::Character) return true;
        const auto [held, limit] = BagOf(call, type, IDOf(*item));
        return item->Value <= limit - held;
    });
}

void Give(Call& call, const std::vector<AnyItem>& items)
{
    for (const auto& item : items) Give(call, item);
}

void SendMail(Call& call, const std::string& subject, const std::string& body, std::vector<AnyItem> attachments,
              std::optional<int> days)
{
    auto& mails = call.Caller.Mails;
    if (mails.size() >= mostMails) {
        // Makes room before the new mail is added, so a list of 1000 stays at 1000. An unread mail
        // is dropped only if none was received.
        const auto taken = std::ranges::find_if(mails, [](const UserMail& mail) { return mail.IsReceived(); });
        mails.erase(taken == mails.end() ? std::ranges::min_element(mails, {}, &UserMail::ExpireDate) : taken);
    }
    mails.push_back({.ID = Guid::NewGuid().ToString(),
                     .Subject = subject,
                     .Body = body,
                     .DeliveryDate = call.Now,
                     .ExpireDate = call.Now.AddDays(days.value_or(call.Game.Settings.MailDays)),
                     .Attachments = std::move(attachments)});
}

void PayOrbs(Call& call, int count)
{
    auto& orb = call.Caller.Orb;
    if (orb.Total() < count) throw Refusal::TooFewOrbs;
    // With 30 free, 10 bonus and 100 paid orbs, a price of 50 takes 30, 10 and 10. The check above
    // has to come first, since the loop would simply stop short.
    for (int* purse : {&orb.Free, &orb.Bonus, &orb.Paid}) {
        const int paid = std::min(*purse, count);
        *purse -= paid;
        count -= paid;
    }
}

void PayCoins(Call& call, int count)
{
    auto& coins = call.Caller.Status.G;
    if (coins < count) throw Refusal::TooFewCoins;
    coins -= count;
}

void PayMaterial(Call& call, const std::string& id, int count)
{
    // PayPanelMaterial asks for 0 when one of its two items covers everything. Returning here also
    // keeps CountOf from entering an id for that.
    if (count < 1) return;
    auto& held = CountOf(call.Caller.Materials, id);
    if (held < count) throw Refusal::TooFewMaterials;
    held -= count;
}

void Pay(Call& call, ItemType type, const std::string& id, std::int64_t count)
{
    // Compared at 64 bits, before the count is narrowed to an int below.
    if (Rules::HeldFor(call.Caller, type, id) < count) {
        const bool isOrb = type == ItemType::FreeOrb || type == ItemType::PaidOrb;
        throw isOrb                    ? Refusal::TooFewOrbs
        : type == ItemType::G          ? Refusal::TooFewCoins
        : type == ItemType::LimitPoint ? Refusal::TooFewPoints
                                       : Refusal::TooFewItems;
    }
    const int left = static_cast<int>(count);
    // A price in free orbs may use up the other purses as well; one in paid orbs goes on to BagOf
    // and touches only those.
    if (type == ItemType::FreeOrb) return PayOrbs(call, left);
    if (type == ItemType::TokenRecoverItem) {
        auto& items = call.Caller.TokenRecover;
        // Free ones go first: for 5 with 2 free, 2 come from there and 3 from the paid ones.
        const int free = std::min(items.Free, left);
        items.Free -= free;
        items.Paid -= left - free;
    } else if (left > 0) {
        // Skipped for a price of 0, so that no empty entry is made and no type refused.
        BagOf(call, type, id).Held -= left;
    }
}

}
