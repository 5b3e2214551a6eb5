#pragma once

#include "engine/rx/stream.h"
#include "game/data/user/user_party.h"

namespace Orvane {

UserParty PartiesToSave();

// Tells the server what the player has changed of his parties, and the others who leads now. An error has been shown.
Stream<Unit> SaveParties();

}
