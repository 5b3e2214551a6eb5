#pragma once

#include "engine/rx/stream.h"
#include "game/data/server/functions.h"

// The game's server: what changes a player's data happens there. It has one operation for each of its functions,
//
//     ServerAPI::RunAsObservable({.QuestID = quest.ID}).Subscribe([](const Server::RunResponse& reply) { ... })
//
// sent anew with each subscription, with a single reply. Errors carry the code of a message (error_handler.h shows
// them). When the app is too old for the server, the player is shown the way to the store and the stream ends empty.
namespace Orvane::ServerAPI {

#define DECLARE(Name) Stream<Server::Name##Response> Name##AsObservable(Server::Name##Request request = {});
GAME_FUNCTIONS(DECLARE)
INVITE_FUNCTIONS(DECLARE)
#undef DECLARE

// Proves to the server that a call comes from the player's last login.
const std::string& Nonce();
void SetNonce(std::string nonce);

bool IsUpdateOffered();  // while the player reads that his app is too old

}
