#pragma once

#include "game/server/backend_api.h"
#include "game/state/progress.h"
#include "service/game/player.h"
#include "tests/home/at_home.h"

// A player at home who can be given anything, as if he had come to it by himself.
class Owner : public AtHome {
protected:
    Owner() : AtHome(true) {}

    void Change(const std::function<void(service::Player&)>& change)
    {
        service::Database database(folder.path + "/services.sqlite");
        service::PlayerStore players(database);
        auto player = players.Load(Orvane::BackendAPI::Current().PlayerID);
        change(*player);
        players.Save(*player);
        State().CurrentUser = *player;
        Orvane::EtcHelper::OverwriteNewSeasonPass(player->Passes);
    }
};
