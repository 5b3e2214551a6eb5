#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "framework/names.h"

// Pages outside the game.
namespace Orvane {

// Asks the player first. Ends when he has answered. What is no web page is left alone: the address may come from
// anywhere.
Stream<Unit> OpenOutside(const std::string& address);

// What the support desk wants to know, for the end of its address: "id=...&app_version=...&os=...&device=..."
std::string SupportQuery();

}
