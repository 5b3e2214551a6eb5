/*
 * Holds what a draw sends and brings, and the rates of a gacha. Draws of one or ten, free and paid
 * ones too, share one request type; the draw by ticket has its own request but the same reply.
 * Aliases are one type to the compiler, so overloads can't tell these draws apart, and the name of
 * the function called has to.
 */
#pragma once

#include <utility>

#include "game/data/rarity.h"
#include "game/data/server/user_parts.h"

namespace Orvane::Server {

struct DrawRequest {
    std::string GachaID;
    std::string UniqueID;  // one for each draw that the player asked for; it outlives a failed call
};

// Draw holds what this call brought, while Characters, as Parts, is the whole list that takes the
// place of the former one.
struct DrawResult {
    Part<UserStatus> Status;
    Part<UserOrb> Orb;
    std::vector<std::string> Draw;       // the characters drawn, in order
    std::vector<std::string> Duplicate;  // those among them that he had already
    Parts<OwnedCharacter> Characters;
    Part<UserGacha> Gacha;
    Parts<UserMission> Missions;
    Parts<UserMail> Mails;
    Parts<UserGachaTicket> Tickets;
    Parts<UserMaterial> Materials;
    Part<UserBadge> Badge;
};

struct Draw1Request {
    Server::DrawRequest DrawRequest;
};
struct Draw1Response : FromServer {
    Server::DrawResult DrawResult;
};
using Draw10Request = Draw1Request;
using Draw10Response = Draw1Response;
using Draw1FreeRequest = Draw1Request;
using Draw1FreeResponse = Draw1Response;
using Draw10FreeRequest = Draw1Request;
using Draw10FreeResponse = Draw1Response;
using Draw1PaidRequest = Draw1Request;
using Draw1PaidResponse = Draw1Response;
using Draw10PaidRequest = Draw1Request;
using Draw10PaidResponse = Draw1Response;

// GachaID and UniqueID lie directly in here, not within a DrawRequest as in Draw1Request.
struct DrawGachaTicketRequest {
    std::string GachaID;
    std::string GachaTicketID;
    std::string UniqueID;
};
using DrawGachaTicketResponse = Draw1Response;

struct GetGachaRequest {
    std::string ID;
};
struct GetGachaResponse : FromServer {
    std::vector<std::pair<std::string, float>> Rate;
    std::vector<std::pair<std::string, float>> LastDrawRate;
    std::vector<std::pair<Rarity, float>> RarityRate;
    std::vector<std::pair<Rarity, float>> LastDrawRarityRate;
};

}
