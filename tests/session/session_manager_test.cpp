/*
 * Checks how the session manager connects, finds, opens, changes and leaves rooms. Each test
 * builds a stage with simulated time, on which bare members play the other devices. Requests are
 * streams: Run carries one through and throws its error, while a subscribed one moves on as the
 * test passes time. The access to the room service and the game state are static or shared, so
 * tests replace them before the request that depends on them.
 */
#include "game/session/session_manager.h"

#include <gmock/gmock.h>

#include "engine/core/json.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/models/quest.h"
#include "game/data/team_code.h"
#include "game/server/exceptions.h"
#include "game/session/home_helper.h"
#include "tests/coop/coop_stage.h"

using namespace Orvane;
using testing::ElementsAre;

namespace {

const auto solo = MatchmakeSettings::CreateSoloMatchmake();
const auto withAnybody = MatchmakeSettings::CreateRandomMatchmake();

// Gives the type and message of the error a request ends with, or an empty text if it succeeds, so
// that one comparison covers both.
std::string ErrorOf(CoopStage& stage, const Stream<SessionPtr>& stream)
{
    try {
        stage.Run(stream);
    } catch (const Exception& error) {
        return error.TypeName() + " " + error.Message();
    }
    return "";
}

}

TEST(SessionManager, OpensARoomOfTheQuestWhenNobodyElseHas)
{
    CoopStage stage;
    EXPECT_TRUE(stage.Manager().IsHost().Value());
    SessionPtr got;
    // Starts as true, so that the false expected below also proves that the subscriber was called
    // at all.
    bool wasCurrent = true;
    stage.Manager()
        .MatchmakeSession({"QST1"}, withAnybody)
        .Subscribe([&](const SessionPtr& session) {
            got = session;
            wasCurrent = stage.Manager().CurrentSession().Value() == session;
        })
        .AddTo(stage);
    stage.Pass(1s);
    ASSERT_EQ(got, stage.Manager().CurrentSession().Value());
    EXPECT_FALSE(wasCurrent) << "who asked hears of it first";
    EXPECT_TRUE(stage.Session().IsHost().Value());
    EXPECT_EQ(stage.Session().SelectedQuestID().Value(), "QST1");
    EXPECT_FALSE(stage.Session().IsTeamSession());
    EXPECT_TRUE(stage.Session().IsAllReadied().Value());

    // The bare member looks for the same version and quest, so it gets in only if the manager has
    // put both on the room where a search can see them.
    stage.Join("P1").JoinRandom({"", 4, {{"C0", "1.0.0"}, {"QUEST_ID", "QST1"}}, {}});
    stage.Pass(1s);
    EXPECT_EQ(stage.Session().Members().Items().size(), 2u);
    // The second to enter has index 1: places are counted from zero.
    EXPECT_EQ(SessionManager::GetIndex(*stage.Member(0).client.LocalPlayer()), 1);
}

TEST(SessionManager, NobodyFindsWhoPlaysAlone)
{
    CoopStage stage;
    stage.Run(stage.Manager().MatchmakeSession({"QST1"}, solo));
    auto& other = stage.Join("P1");
    // Asks for the quest alone, without a version, so that a differing version can't be the reason
    // why nothing is found.
    other.JoinRandom({"", 4, {{"QUEST_ID", "QST1"}}, {}});
    stage.Pass(1s);
    EXPECT_EQ(other.CurrentRoom(), nullptr);
}

TEST(SessionManager, SaysWhyATeamCannotBeJoined)
{
    CoopStage stage;
    auto& manager = stage.Manager();
    auto& host = stage.Join("P1");
    // One place, which its creator fills.
    host.Create({.Name = "FULL", .MostMembers = 1});
    stage.Pass(200ms);
    EXPECT_EQ(ErrorOf(stage, manager.JoinTeamSession({"FULL"})), "OrvaneNetplayBaseException 36005");
    // The room is still full as well, so the next code shows that being closed is reported before
    // being full.
    host.OpenRoom(false);
    stage.Pass(200ms);
    EXPECT_EQ(ErrorOf(stage, manager.JoinTeamSession({"FULL"})), "OrvaneNetplayBaseException 36007");
    EXPECT_EQ(ErrorOf(stage, manager.JoinTeamSession({"NONE"})), "OrvaneNetplayBaseException 36006");
    // The name is taken by the room above, so creating fails where joining would at least have
    // found it.
    EXPECT_EQ(ErrorOf(stage, manager.CreateTeamSession({"FULL"})),
              "InvalidOperationException 入室に失敗 \n\n(Reason=1)");
    EXPECT_EQ(ErrorOf(stage, manager.LeaveSession(Session::DestroyCause::LeftSelf)),
              "InvalidOperationException セッションに参加していません");
    // After four failed requests nothing may remain on the player that would mark him as a member
    // of some team.
    EXPECT_TRUE(manager.Client().LocalPlayer()->Properties.empty());

    // An index without a party makes the request fail before there is a room. Again the player
    // must be left without properties.
    gv::Instance().SelectPartyIndex = 7;
    EXPECT_EQ(ErrorOf(stage, manager.CreateTeamSession({"OWN"})).substr(0, 27), "ArgumentOutOfRangeException");
    // The game state outlives this request, and the creation below needs a valid party.
    gv::Instance().SelectPartyIndex = 0;
    stage.Pass(200ms);
    EXPECT_TRUE(manager.Client().LocalPlayer()->Properties.empty());
    stage.Run(manager.CreateTeamSession({"OWN"}));
    // Already in a team, the manager refuses at once. The team and the mark of membership have to
    // survive that.
    EXPECT_EQ(ErrorOf(stage, manager.JoinTeamSession({"NONE"})).substr(0, 17), "ArgumentException");
    EXPECT_TRUE(stage.Session().LocalMember().Value()->IsTeamMember()) << "a refused request changes nothing";
}

TEST(SessionManager, KeepsItsRoomUntilItHasAPlaceInAnother)
{
    CoopStage stage;
    auto& manager = stage.Manager();
    auto& host = stage.Join("P1");
    // Two places, for its host and the third member, so that the room is full at first.
    host.Create({.Name = "THEIRS", .MostMembers = 2});
    stage.Run(manager.CreateTeamSession({"OWN"}));
    // Sits in the manager's own room and sees from there whether the manager has left it.
    auto& guest = stage.Join("P2");
    guest.Join("OWN");
    auto& third = stage.Join("P3");
    third.Join("THEIRS");
    stage.Pass(200ms);
    // A failed move must leave things as they were: the guest still counts two players, and the
    // manager is still host.
    const auto fails = [&](const char* team, const char* why) {
        EXPECT_EQ(ErrorOf(stage, manager.MoveToTeam({team})), why);
        stage.Pass(200ms);
        EXPECT_EQ(guest.CurrentRoom()->Players.size(), 2u);
        EXPECT_TRUE(stage.Session().IsHost().Value());
    };
    fails("NONE", "OrvaneNetplayBaseException 36006");
    fails("THEIRS", "OrvaneNetplayBaseException 36005");
    // Frees a place, so that the following failure is due to the closed door and not to a full
    // room.
    third.Leave();
    host.OpenRoom(false);
    stage.Pass(200ms);
    fails("THEIRS", "OrvaneNetplayBaseException 36007");
    host.OpenRoom(true);
    stage.Pass(200ms);

    std::vector<Session::DestroyCause> causes;
    // Subscribed to the old session before the move, since afterwards Session() gives the new one.
    stage.Session()
        .OnDestroySession()
        .Subscribe([&](Session::DestroyCause cause) { causes.push_back(cause); })
        .AddTo(stage);
    stage.Run(manager.MoveToTeam({"THEIRS"}));
    stage.Pass(200ms);
    EXPECT_THAT(causes, ElementsAre(Session::DestroyCause::LeftSelf));
    EXPECT_EQ(stage.Session().Name(), "THEIRS");
    EXPECT_EQ(guest.CurrentRoom()->Players.size(), 1u);
    EXPECT_TRUE(manager.IsConnected().Value());
    const auto& seen = host.CurrentRoom()->Players;
    ASSERT_EQ(seen.size(), 2u);
    // The name was written in the first room and has to come along into the second, where the host
    // sees it.
    EXPECT_EQ(HomeHelper::GetPlayerName(seen[1]->Properties), "ゼロ");
    // Leaving and creating once more shows that the move hasn't left the manager stuck between two
    // rooms.
    stage.Run(manager.LeaveSession(Session::DestroyCause::LeftSelf));
    stage.Run(manager.CreateTeamSession({"NEXT"}));
}

TEST(SessionManager, ASecondRequestEndsTheFirstWithoutAValue)
{
    CoopStage stage;
    stage.Run(stage.Manager().TryConnect());
    std::vector<std::string> told;
    // Writes down value, error and end in one list, so that their order across both requests can
    // be compared. The name is copied because the parameter is gone by the time the answers come.
    const auto listen = [&](const std::string& name, const Stream<SessionPtr>& stream) {
        stream
            .Subscribe([&told, name](const SessionPtr&) { told.push_back(name + " has it"); },
                       [&told, name](const std::exception_ptr&) { told.push_back(name + " failed"); },
                       [&told, name] { told.push_back(name + " ended"); })
            .AddTo(stage);
    };
    stage.Run(stage.Manager().CreateTeamSession({"TEAM"}));
    listen("first", stage.Manager().LeaveSession(Session::DestroyCause::LeftSelf));
    // Asked before any time has passed, while the first request is still under way. The first then
    // merely ends, and the second gets the answer to the leaving.
    listen("second", stage.Manager().LeaveSession(Session::DestroyCause::LeftHost));
    stage.Pass(1s);
    EXPECT_THAT(told, ElementsAre("first ended", "second has it", "second ended"));
}

TEST(SessionManager, GivesUpAfterSevenAttemptsAndNeverTriesAgainByItself)
{
    CoopStage stage;
    int dialled = 0;
    // Counts the attempt and returns no connection: the comma operator yields its right side.
    SessionManager::SetAccess({[&] { return ++dialled, nullptr; }, [] { return "ticket P0"; }});
    stage.Manager();
    stage.Frame();
    dialled = 0;  // its own attempt at the start
    bool answered = false;
    stage.Manager().TryConnect().Subscribe([&](bool) { answered = true; }).AddTo(stage);
    // Six attempts lie before 11.9 seconds, and the answer comes by 12.1. Attempts two seconds
    // apart fit that: the sixth at 10 seconds, the seventh at 12.
    stage.Pass(11900ms);
    EXPECT_EQ(dialled, 6);
    EXPECT_FALSE(answered);
    stage.Pass(200ms);
    EXPECT_TRUE(answered);
    // Long enough for many further attempts, if the manager made them unasked.
    stage.Pass(30s);
    EXPECT_EQ(dialled, 7);
    EXPECT_EQ(ErrorOf(stage, stage.Manager().CreateTeamSession({"TEAM"})).substr(0, 17), "ArgumentException");
}

TEST(SessionManager, ALostConnectionEndsTheRoomAndTheNextRequestConnectsAfresh)
{
    CoopStage stage;
    stage.Run(stage.Manager().CreateTeamSession({"TEAM"}));
    std::vector<Session::DestroyCause> causes;
    stage.Session()
        .OnDestroySession()
        .Subscribe([&](Session::DestroyCause cause) { causes.push_back(cause); })
        .AddTo(stage);
    stage.rooms.service.Network().Cut(0);
    stage.Pass(12s);
    EXPECT_THAT(causes, ElementsAre(Session::DestroyCause::Disconnected));
    EXPECT_EQ(stage.Manager().CurrentSession().Value(), nullptr);
    EXPECT_FALSE(stage.Manager().IsConnected().Value());
    EXPECT_FALSE(stage.Manager().Reconnectable());

    // No call of TryConnect in between: the request itself has to bring the connection back.
    stage.Run(stage.Manager().CreateTeamSession({"TEAM2"}));
    EXPECT_EQ(stage.Session().Name(), "TEAM2");

    // Also when it comes from whoever hears of the loss, before the manager itself does.
    const auto again = stage.Manager().CreateTeamSession({"TEAM3"});
    stage.Session()
        .OnDestroySession()
        .Subscribe([&](Session::DestroyCause) { again.Subscribe([](const SessionPtr&) {}).AddTo(stage); })
        .AddTo(stage);
    stage.rooms.service.Network().Cut(1);
    stage.Pass(14s);
    // Stops here on failure, because the next line needs a session.
    ASSERT_NE(stage.Manager().CurrentSession().Value(), nullptr);
    EXPECT_EQ(stage.Session().Name(), "TEAM3");
}

TEST(SessionManager, PlaysAsWhoeverIsLoggedIn)
{
    CoopStage stage;
    stage.Run(stage.Manager().TryConnect());
    // The connection still stands under the first player. Access and player ID change together,
    // and the manager is then told to look again.
    SessionManager::SetAccess(stage.rooms.Access("P9"));
    BackendAPI::Current().PlayerID = "P9";
    stage.Manager().OnConnectedToMaster();  // as home does
    stage.Frames(2);
    stage.Run(stage.Manager().CreateTeamSession({"TEAM"}));
    // The ID the room knows, not the one set above, so it proves a connection with the new ticket.
    EXPECT_EQ(stage.Session().LocalMember().Value()->UserID(), "P9");
}

TEST(SessionManager, PlaysAloneOnThisDeviceAndMeetsOthersWhereTheyAre)
{
    CoopStage stage;
    // A second room service of its own. The stage moves only the first, so this one is carried
    // along on each frame.
    RoomStage here;
    EveryFrame().Subscribe([&](Unit) { here.Pass(RoomStage::frame); }).AddTo(stage.life);
    // Picks the service by the room's name: solo play asks with an empty one and stays here, a
    // team has a name and goes to the service shared with others. Place tells the two apart.
    SessionManager::SetGuide([&](const std::string& name) {
        auto access = (name.empty() ? here : stage.rooms).Access("P0");
        access.Place = name.empty() ? "here" : "there";
        return access;
    });
    stage.Run(stage.Manager().MatchmakeSession({"QST1"}, solo));
    EXPECT_TRUE(stage.rooms.members.empty());
    stage.Run(stage.Manager().LeaveSession(Session::DestroyCause::LeftSelf));

    stage.Run(stage.Manager().CreateTeamSession({"TEAM"}));
    stage.Join("P1").Join("TEAM");
    stage.Pass(1s);
    EXPECT_EQ(stage.Session().Members().Items().size(), 2u);
    stage.Run(stage.Manager().LeaveSession(Session::DestroyCause::LeftSelf));
    // Back from there to here: P1 is still in the team's room, and the new solo room must not show
    // him.
    stage.Run(stage.Manager().MatchmakeSession({"QST1"}, solo));
    EXPECT_EQ(stage.Session().Members().Items().size(), 1u);
}

TEST(SessionManager, SaysThatTheServiceIsFull)
{
    CoopStage stage;
    // Room for one connection, and ticked by hand on each frame, as the stage doesn't know of it.
    service::RoomService full(RoomStage::OwnerOf, 1);
    EveryFrame().Subscribe([&](Unit) { full.Tick(RoomStage::frame); }).AddTo(stage.life);
    BareMember first({[&] { return full.Connect(); }, [] { return "ticket P9"; }});
    first.client.Connect();
    // The bare member must hold the only place before the manager asks for one.
    stage.Pass(1s);
    SessionManager::SetAccess({[&] { return full.Connect(); }, [] { return "ticket P0"; }, "full"});
    EXPECT_EQ(ErrorOf(stage, stage.Manager().CreateTeamSession({"TEAM"})), "OrvaneNetplayBaseException 36008");
}

TEST(SessionManager, ListsOpenTeamsAndTakesADamagedTextForAFreePlace)
{
    CoopStage stage;
    const std::string character = R"({"ID":"CHR1","LV":12})";
    // A leader that can be read, an assist whose bonus is the largest 32-bit integer, an assist
    // that is no JSON, and a readable name. Each part is judged for itself: both assists are
    // dropped, leader and name stay.
    const auto slot = ToJson(
        LobbyTeamMember{character, R"({"ID":"CHR1","BonusHP":2147483647})", "no json", R"({"Name":"ワン","ID":"P1"})"});
    const auto create = [&](const char* player, const char* version, const std::string& first) {
        stage.Join(player).Create(
            {player,
             "customSqlLobby",
             4,
             true,
             {{"C0", version}, {"ROOM_NAME", player}, {"TeamMember_1", first}, {"TeamMember_3", slot}},
             {"C0", "QUEST_ID", "ROOM_NAME", "TeamMember_1", "TeamMember_3"},
             {}});
    };
    // The first room has a cut-off text in its first slot, the second has another version. One
    // tests the reading of slots, the other the choice of rooms.
    create("P1", "1.0.0", "[7,");
    create("P2", "0.9", "");
    stage.Pass(200ms);

    std::vector<RoomInformation> rooms;
    int updates = 0;
    stage.Manager()
        .JoinLobby()
        .FlatMap([](const SessionLobbyPtr& lobby) { return lobby->OnUpdated(); })
        .Subscribe([&](const std::vector<RoomInformation>& list) { rooms = list, ++updates; })
        .AddTo(stage);
    stage.Pass(500ms);
    stage.Manager().GetCustomRoomList();
    stage.Pass(500ms);
    ASSERT_EQ(rooms.size(), 1u);
    EXPECT_EQ(rooms[0].RoomName, "P1");
    const auto& players = rooms[0].Team.PlayerInformations;
    // The cut-off text counts as a free place and doesn't hide the room or its other slots.
    EXPECT_FALSE(players[0].HasData());
    EXPECT_EQ(players[2].LeaderCharacter->LV, 12);
    EXPECT_EQ(players[2].Assist1Character, nullptr);
    EXPECT_EQ(players[2].Assist2Character, nullptr);
    EXPECT_EQ(players[2].PlayerName, "ワン");
    // TeamMember_3 is the third slot and thus number 2, as in the array.
    EXPECT_EQ(players[2].PlayerNo, 2);

    // This filter fits P2's room, yet the list comes back empty, so it can't bring in rooms of
    // another version. The count of two shows that an empty list is delivered too, and that the
    // old one isn't simply kept.
    stage.Manager().GetCustomRoomList("C0 = '0.9'");
    stage.Pass(500ms);
    EXPECT_EQ(updates, 2);
    EXPECT_TRUE(rooms.empty());
}

TEST(SessionManager, TheGameKnowsHowItIsPlayedNext)
{
    CoopStage stage;
    auto& state = gv::Instance();
    EXPECT_FALSE(state.MatchmakeParam().HasValue());
    PlayerPrefsStaticInstance::SetBool("MatchmakeSetting_IsMatchmake", true);
    state.OnLoadSaveData.OnNext();
    EXPECT_EQ(state.MatchmakeSettings.Value(), withAnybody);
    // Replaces the stored choice as well: with the true saved above still in place, loading would
    // give matchmaking with anybody.
    state.MatchmakeSettings.Set(MatchmakeSettings::CreateTeamMatchmake());
    EXPECT_EQ(MatchmakeSettingsHelper::Load(), solo) << "a team doesn't outlive a restart";

    auto quest = std::make_shared<Models::Quest>();
    quest->ID = "QST1";
    state.SelectedQuest = quest;
    // The parameter follows the selected quest with the frames, not at once.
    stage.Frames(2);
    EXPECT_EQ(state.MatchmakeParam().Value(), (MatchmakeParam{"QST1", MatchmakeLimitType::Four}));

    EXPECT_FALSE(state.IsHomeButtonRestricted().Value());
    stage.Run(stage.Manager().MatchmakeSession(state.MatchmakeParam().Value(), solo));
    // The button is locked some frames after entering, but free again as soon as the session has
    // been left.
    stage.Frames(5);
    EXPECT_TRUE(state.IsHomeButtonRestricted().Value()) << "ready for the run";
    stage.Run(stage.Manager().LeaveSession(Session::DestroyCause::LeftSelf));
    EXPECT_FALSE(state.IsHomeButtonRestricted().Value());

    // Read from the holder each time, so setting and deleting the code shows without a frame in
    // between.
    EXPECT_EQ(state.TeamCode(), "");
    TeamCodeHolder::Set("A222222");
    EXPECT_EQ(state.TeamCode(), "A222222");
    TeamCodeHolder::Delete();
    EXPECT_EQ(state.TeamCode(), "");
}
