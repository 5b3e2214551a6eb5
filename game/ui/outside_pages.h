#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "framework/names.h"

// Pages outside the game.
namespace Orvane {

// For a player who has just said that he wants to go there. Where nothing opens it, he is told so.
void OpenPage(const std::string& address);

// Asks the player first. Ends when he has answered. What is no web page is left alone: the address may come from
// anywhere.
Stream<Unit> OpenOutside(const std::string& address);

// What the support desk wants to know, for the end of its address: "id=...&app_version=...&os=...&device=..."
// Nothing is told of the transfer password, not even its digest: addresses stay in histories and logs, and whoever
// reads a digest there can try out passwords at leisure until one fits. With the id beside it he would have the
// account.
std::string SupportQuery();

}
