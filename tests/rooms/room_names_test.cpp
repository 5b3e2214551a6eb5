/*
 * Sends one forbidden name, BAD, through the nickname, the player's own properties and the team
 * slots of a room. Two members share a stage whose service covers names by a rule, and the test
 * reads what arrives in their copies of the room. The name is sent before a room exists, at its
 * creation and again as a later change, since each of these is a way in of its own.
 */
#include "service/game/room_names.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "game/data/server/room_texts.h"
#include "tests/rooms/room_stage.h"

using namespace Orvane;
using engine::FromJson;
using engine::ToJson;
using engine::net::Table;

namespace {

constexpr double shortly = 0.2;

std::string Detail(const std::string& name) { return ToJson(PlayerDetail{name, "P1"}); }
// A slot is JSON within JSON: PlayerName holds the whole detail as text, so a reader must decode
// twice.
std::string Slot(const std::string& name) { return ToJson(LobbyTeamMember{.PlayerName = Detail(name)}); }

std::string NameIn(const Table& table)
{
    const auto* text = engine::net::Find<std::string>(table, PlayerDetail::Key);
    return text ? FromJson<PlayerDetail>(*text).Name : "none";
}

}

// A modified game may write what it likes, in whatever way.
TEST(RoomNames, ThatNobodyMayReadAreCoveredWhereverTheyEnter)
{
    RoomStage stage(service::CoverNames([](const std::string& name) { return name != "BAD"; }));
    auto& host = stage.Join("P1").client;
    auto& guest = stage.Join("P2").client;
    host.SetNickname("BAD");
    host.ChangeSelf({{"name", Detail("BAD")}});
    guest.ChangeSelf({{"name", Detail("BAD")}});
    stage.Pass(shortly);
    host.Create({.Name = "TEAM", .Properties = {{"TeamMember_1", Slot("BAD")}, {"TeamMember_2", Slot("そら")}}});
    stage.Pass(shortly);
    guest.Join("TEAM");
    stage.Pass(shortly);

    const auto& room = *guest.CurrentRoom();
    // These refer to the guest's own copy of the room and are read again after later changes, so
    // the guest must stay inside.
    const auto& seenHost = *room.Players[0];
    EXPECT_EQ(seenHost.Nickname, "ソラボル");
    EXPECT_EQ(NameIn(seenHost.Properties), "ソラボル");
    EXPECT_EQ(NameIn(host.CurrentRoom()->Players[1]->Properties), "ソラボル");
    const auto slot = [&](const char* key) {
        const auto member = FromJson<LobbyTeamMember>(*engine::net::Find<std::string>(room.Properties, key));
        return FromJson<PlayerDetail>(member.PlayerName).Name;
    };
    EXPECT_EQ(slot("TeamMember_1"), "ソラボル");
    EXPECT_EQ(slot("TeamMember_2"), "そら");

    host.ChangeSelf({{"name", Detail("もも")}, {"IsReady", 1}});
    stage.Pass(shortly);
    EXPECT_EQ(NameIn(seenHost.Properties), "もも");
    host.ChangeSelf({{"name", R"(["\u0042AD", "P1"])"}});
    host.ChangeRoom({{"TeamMember_2", Slot("BAD")}});
    host.SetNickname("もも");
    host.SetNickname("BAD");
    stage.Pass(shortly);
    EXPECT_EQ(NameIn(seenHost.Properties), "ソラボル");
    EXPECT_EQ(slot("TeamMember_2"), "ソラボル");
    EXPECT_EQ(seenHost.Nickname, "ソラボル");
}
