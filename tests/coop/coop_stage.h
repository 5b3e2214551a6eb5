/*
 * Sets one whole game beside bare room members, so that its session can be watched while others
 * come and go. The constructor ties the rooms to the engine's frames, gives the game access as P0
 * and fills in a player with one character. Join then adds members, and Session looks at what the
 * game holds.
 */
#pragma once

#include "engine/rx/time.h"
#include "game/server/backend_api.h"
#include "game/server/backend_auth_service.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "tests/rooms/room_stage.h"
#include "tests/support/test_stage.h"

// A game ("P0") beside bare members of the same room service, all on the test's clock.
class CoopStage : public TestStage {
public:
    CoopStage() : TestStage(engine::EngineSettings{.content = "tests/coop/content"})
    {
        // The rooms move one step with each engine frame, so passing time on the stage moves both.
        engine::EveryFrame().Subscribe([this](engine::Unit) { rooms.Pass(RoomStage::frame); }).AddTo(life);
        Orvane::SessionManager::SetAccess(rooms.Access("P0"));
        auto leader = std::make_shared<Orvane::UserCharacter>();
        leader->ID = "CHR1008001";
        Orvane::BackendAuthService::Instance().DisplayName = "ゼロ";
        Orvane::BackendAPI::Current().PlayerID = "P0";
        auto& state = Orvane::gv::Instance();
        state.CurrentUser.Characters = {leader};
        // The party names the same character the user owns; its other two places stay empty.
        state.Parties = {{"", {leader->ID, "", ""}}};
    }

    Orvane::SessionManager& Manager() { return Orvane::SessionManager::Instance(); }
    // Needs a current session, for the pointer is followed unasked.
    Orvane::Session& Session() { return *Manager().CurrentSession().Value(); }

    // A bare member that is connected.
    engine::net::RoomClient& Join(const std::string& player)
    {
        auto& member = rooms.Join(player, Manager().MatchingVersion());
        Pass(200ms);
        return member.client;
    }
    BareMember& Member(int index) { return *rooms.members[index]; }

    RoomStage rooms;
};
