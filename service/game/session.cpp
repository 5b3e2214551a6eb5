/*
 * Derives a login's nonce from a random seal and the ticket by HMAC-SHA256. OpenSession stores the
 * nonce with the player and hands out the seal; BreakSeal later derives the same nonce from the
 * same ticket.
 */
#include "service/game/session.h"

#include "engine/core/digest.h"
#include "engine/core/encoding.h"
#include "engine/core/random.h"

namespace service {

namespace {

constexpr std::string_view nonceKey = "\"Nonce\":\"";
constexpr std::size_t nonceLength = 64;

std::string NonceOf(std::string_view seal, const std::string& ticket)
{
    return ToHex(HmacSha256(BytesOf(ticket), BytesOf(seal)));
}

}

std::string OpenSession(Call& call)
{
    auto seal = ToHex(SecureRandom(nonceLength / 2));
    call.Players.SetNonce(call.Caller.ID, NonceOf(seal, call.Ticket));
    return seal;
}

std::string BreakSeal(std::string reply, const std::string& ticket)
{
    // The reply has to hold the key with a full seal behind it; a missing key isn't caught here.
    const auto at = reply.find(nonceKey) + nonceKey.size();  // the first one: no text of a player stands before it
    // Seal and nonce are both 32 bytes in hex, so the length of the reply stays the same.
    return reply.replace(at, nonceLength, NonceOf(std::string_view(reply).substr(at, nonceLength), ticket));
}

}
