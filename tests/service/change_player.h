#pragma once

#include <functional>
#include <string>

#include "service/game/player.h"
#include "tests/service/store.h"
#include "tests/support/temporary_folder.h"

// Changes what the services keep of a player, as if he had come to it by himself.
inline void ChangePlayer(const TemporaryFolder& folder, const std::string& id,
                         const std::function<void(service::Player&)>& change)
{
    service::Database database(DatabaseIn(folder.path));
    service::PlayerStore players(database);
    auto player = players.Load(id);
    change(*player);
    players.Save(*player);
}
