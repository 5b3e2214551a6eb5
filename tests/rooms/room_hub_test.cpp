/*
 * Plays rooms through the service in simulated time, so that long silences take no real waiting. A
 * request counts when the hub's answer has come back, which is why a short Pass follows most
 * steps. Members write down what they hear as lines, and the tests compare those lists.
 * FourMembers starts with a full room whose numbers 1 to 4 belong to At(0) to At(3). The tests of
 * the hub set up rooms of their own, and the last drives a hub directly to give each link an
 * address.
 */
#include "service/rooms/room_hub.h"

#include <gmock/gmock.h>

#include "tests/rooms/room_stage.h"

using namespace engine::net;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr double shortly = 0.2;
const std::string lobby = "customSqlLobby";

// Four players in the room "TEAM"; the first made it.
class FourMembers : public testing::Test, public RoomStage {
protected:
    // The room has to exist before the others ask for it, hence the Pass between. Emptying the
    // lists at the end lets a test name just the lines it causes.
    FourMembers()
    {
        for (const char* player : {"P1", "P2", "P3", "P4"}) Join(player);
        Pass(shortly);
        // C0 is listed as shown to the lobby, QUEST_ID isn't. All 4 places are taken once the
        // others are in.
        EXPECT_TRUE(At(0).client.Create({"TEAM", lobby, 4, true, {{"C0", "1.0"}, {"QUEST_ID", ""}}, {"C0"}, {}}));
        Pass(shortly);
        for (int i = 1; i < 4; ++i) EXPECT_TRUE(At(i).client.Join("TEAM"));
        Pass(shortly);
        for (const auto& member : members) member->heard.clear();
    }

    BareMember& At(int index) { return *members[index]; }
    // Needs a member that is in a room, and a QUEST_ID that is still a string.
    std::string Quest(int index) { return *Find<std::string>(At(index).client.CurrentRoom()->Properties, "QUEST_ID"); }
};

}

TEST_F(FourMembers, HearWhatEverybodyDoesInOneOrder)
{
    // These six calls come back sorted by sender, 1 to 4, with the order of each sender kept. What
    // member 4 did first is therefore heard last.
    At(3).client.ChangeSelf({{"IsReady", 1}});
    At(1).client.Raise(7, 1, Receivers::All);
    At(0).client.ChangeRoom({{"QUEST_ID", "QST1"}});
    At(2).client.Raise(7, 2, Receivers::All);
    At(1).client.Raise(5, 0, Receivers::Host);
    At(0).client.Raise(6, 30, Receivers::Others);
    EXPECT_EQ(Quest(0), "") << "nothing counts before it comes back";
    Pass(shortly);

    // The host hears event 5, which was meant for it, but not its own event 6, which went to the
    // others.
    EXPECT_THAT(At(0).heard, ElementsAre("room QUEST_ID;", "event 7 of 2: 1", "event 5 of 2: 0", "event 7 of 3: 2",
                                         "4 writes IsReady;"));
    const auto others =
        ElementsAre("room QUEST_ID;", "event 6 of 1: 30", "event 7 of 2: 1", "event 7 of 3: 2", "4 writes IsReady;");
    for (int i = 1; i < 4; ++i) EXPECT_THAT(At(i).heard, others);
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(Quest(i), "QST1");
        EXPECT_EQ(At(i).client.CurrentRoom()->Find(4)->Properties, (Table{{"IsReady", 1}}));
    }
}

TEST_F(FourMembers, KnowEachOtherByWhatTheAccountServiceSays)
{
    At(1).client.SetNickname("ツー");
    Pass(shortly);
    for (const auto& member : members) {
        const auto& players = member->client.CurrentRoom()->Players;
        ASSERT_EQ(players.size(), 4u);
        for (int i = 0; i < 4; ++i) {
            EXPECT_EQ(players[i]->UserID, "P" + std::to_string(i + 1));
            EXPECT_EQ(players[i]->IsLocal, players[i] == member->client.LocalPlayer());
            EXPECT_EQ(players[i]->IsHost, i == 0);
        }
        EXPECT_EQ(players[1]->Nickname, "ツー");
    }
    At(3).client.Leave();
    Pass(shortly);
    At(3).client.Join("TEAM");
    Pass(shortly);
    EXPECT_EQ(At(3).client.CurrentRoom()->Find(2)->Nickname, "ツー") << "who comes later knows it too";

    // A bare "P1" isn't a ticket the service accepts, so the link is closed although Connect
    // itself succeeded. The stranger isn't among the members, so it has to be ticked by hand.
    BareMember stranger({[this] { return service.Connect(); }, [] { return "P1"; }});
    EXPECT_TRUE(stranger.client.Connect());
    for (int i = 0; i < 10; ++i) {
        Pass(frame);
        stranger.client.Tick(frame);
    }
    EXPECT_THAT(stranger.heard, ElementsAre("disconnected"));
}

TEST_F(FourMembers, GoOnWithoutTheOneThatVanished)
{
    // A cut link ends without a word, so both sides have to find out by the silence; 12 seconds
    // are enough for that.
    service.Network().Cut(0);
    Pass(12);
    EXPECT_TRUE(At(0).Heard("left"));
    EXPECT_TRUE(At(0).Heard("disconnected"));
    for (int i = 1; i < 4; ++i) {
        EXPECT_THAT(At(i).heard, ElementsAre("1 leaves", "2 is host"));
        EXPECT_EQ(At(i).client.CurrentRoom()->Players.size(), 3u);
    }
    EXPECT_TRUE(At(1).client.ChangeRoom({{"QUEST_ID", "QST2"}}));
    // A proper goodbye is known to the others within 0.2 seconds, unlike the cut above.
    At(3).client.Disconnect();
    Pass(shortly);
    EXPECT_THAT(At(2).heard, ElementsAre("1 leaves", "2 is host", "room QUEST_ID;", "4 leaves"));

    At(0).client.Connect();
    Pass(shortly);
    At(0).client.Join("TEAM");
    Pass(shortly);
    // Numbers aren't given out twice: 1 to 4 were used, so the former 1 comes back as 5, and it
    // doesn't get its role as host back.
    EXPECT_EQ(At(0).client.LocalPlayer()->Number, 5);
    EXPECT_EQ(Quest(0), "QST2");
    EXPECT_TRUE(At(0).client.CurrentRoom()->Find(2)->IsHost);

    At(1).client.Leave();
    Pass(shortly);
    for (const int i : {0, 2}) At(i).heard.clear();
    // Left in the room are 3, at index 2, and 5, at index 0. Number 3 came earlier, so the event
    // has to go there.
    At(0).client.Raise(5, 1, Receivers::Host);
    Pass(shortly);
    EXPECT_THAT(At(2).heard, ElementsAre("event 5 of 5: 1")) << "the host is who has been there longest";
    EXPECT_THAT(At(0).heard, IsEmpty());
}

TEST_F(FourMembers, HoldTheirPlaceAsLongAsTheyAsked)
{
    // Out of the list, it is no longer ticked by Pass, like a process that sleeps. Those behind it
    // move down by one index.
    auto asleep = std::move(members[1]);
    members.erase(members.begin() + 1);
    asleep->client.SetAwayTime(5);
    asleep->client.GoAway();
    // 4.5 seconds are within the 5 it asked for; the 5.5 after the next Pass are not.
    Pass(4.5);
    EXPECT_THAT(At(0).heard, IsEmpty());
    Pass(1);
    EXPECT_THAT(At(0).heard, ElementsAre("2 leaves"));

    // Index 1 is now member 3. Ticked again, it gives up its claim to 5 seconds, and its later
    // silence falls under the ordinary limit: still there after 7 + 2.5 = 9.5 seconds, gone after
    // 10.5.
    At(1).client.SetAwayTime(5);
    At(1).client.GoAway();
    Pass(4);  // it is back at once
    const auto lost = std::move(members[1]);
    members.erase(members.begin() + 1);
    Pass(7);
    EXPECT_EQ(At(0).heard.size(), 1u) << "who is back has as long as everybody";
    Pass(2.5);
    EXPECT_EQ(At(0).heard.size(), 1u);
    Pass(1);
    EXPECT_THAT(At(0).heard, ElementsAre("2 leaves", "3 leaves"));

    // This is member 4. It asks for 600 seconds, but is still held after 59 and gone after 61.
    At(1).client.SetAwayTime(600);
    At(1).client.GoAway();
    const auto forgotten = std::move(members[1]);
    members.erase(members.begin() + 1);
    Pass(59);
    EXPECT_EQ(At(0).heard.size(), 2u);
    Pass(2);
    EXPECT_EQ(At(0).heard.size(), 3u) << "nobody is awaited longer than a minute";
}

TEST_F(FourMembers, WaitForTheirMessagesWhileTheyAreHeld)
{
    {
        // 15 seconds are longer than the silence that cost member 3 its place above, yet a held
        // member must count as present. Its messages wait and come in their order once the scope
        // ends.
        const RoomClient::Hold loading(At(1).client);
        for (int i = 0; i < 15; ++i) {
            At(0).client.Raise(2, i, Receivers::Others);
            Pass(1);
        }
        EXPECT_THAT(At(1).heard, IsEmpty());
        EXPECT_EQ(At(2).heard.size(), 15u);
    }
    Pass(shortly);
    EXPECT_EQ(At(1).heard, At(2).heard);
}

// What a changed client could send past the checks of this one.
TEST_F(FourMembers, AreSafeFromTheDamagedAndTheForbidden)
{
    // A bare link can send requests that a RoomClient would hold back. The hub has to drop the bad
    // ones by itself and keep the link open, which the last event shows by still arriving.
    auto link = service.Connect();
    const auto send = [&](Request request) { link->Send(Pack(std::move(request))); };
    send(Hello{"ticket P5", "", ""});
    send(ChangeRoom{{{"QUEST_ID", "before it joined"}}});
    // Frees the place that the bare link then takes as number 5.
    At(3).client.Leave();
    Pass(shortly);
    for (const int places : {0, 9}) send(CreateRoom{.Name = "ROOM", .MostMembers = places});
    send(CreateRoom{.Name = std::string(129, 'x')});
    send(JoinRoom{"TEAM", {}});  // whoever had a room of his own couldn't
    link->Send(engine::Bytes{200, 1, 2});
    link->Send(engine::Bytes{});
    send(ChangeRoom{{{"QUEST_ID", "not the host"}}});
    send(OpenRoom{false});
    send(ShowRoom{false});
    // 60 KiB fit and 120 don't, so key 0 is written while 1 and 2 are turned down.
    for (int i = 0; i < 3; ++i)
        send(ChangeSelf{{{std::to_string(i), std::string(60 * 1024, 'x')}}});  // the second is too much
    // The packed size of an empty share, taken off so that the next message comes out about as
    // long as is allowed.
    const auto around = Pack(Share{Receivers::Others, {}}).size();
    send(Share{Receivers::Others, engine::Bytes(longestMessage - around)});  // no room for its sender
    send(RaiseEvent{9, Receivers::Others, List(200'000, true)});             // would hold up everybody
    send(ChangeSelf{{{std::string(longestMessage - 20, 'x'), Value()}}});
    send(RaiseEvent{9, Receivers::Others, 1});
    Pass(shortly);

    EXPECT_THAT(At(0).heard, ElementsAre("4 leaves", "5 enters", "5 writes 0;", "event 9 of 5: 1"));
    EXPECT_EQ(Quest(0), "");
    EXPECT_TRUE(At(0).client.CurrentRoom()->IsOpen);
}

TEST_F(FourMembers, LearnWhatTheyCouldNotWrite)
{
    // One of these fits into a room's properties, two together, 100 KiB, don't.
    const std::string half(50 * 1024, 'x');
    At(0).client.ChangeRoom({{"a", half}});
    // Refused as a whole: QUEST_ID is small enough, but isn't written either.
    At(0).client.ChangeRoom({{"b", half}, {"QUEST_ID", "QST1"}});
    At(0).client.ChangeRoom({{"a", "short"}});
    // This fits now, because the short value of a has given back its space.
    At(0).client.ChangeRoom({{"b", half}});
    Pass(shortly);
    EXPECT_THAT(At(0).heard, ElementsAre("room a;", "may not write 2", "room a;", "room b;"));
    EXPECT_THAT(At(1).heard, ElementsAre("room a;", "room a;", "room b;"));
    EXPECT_EQ(Quest(0), "");

    // An empty Value removes the key and its weight, so a may grow again. What member 4 writes
    // about itself is counted apart from the room, or c would not fit beside a.
    At(0).client.ChangeRoom({{"b", Value()}});
    At(0).client.ChangeRoom({{"a", half}});
    At(3).client.ChangeSelf({{"c", half}});
    Pass(shortly);
    EXPECT_THAT(At(0).heard,
                ElementsAre("room a;", "may not write 2", "room a;", "room b;", "room b;", "room a;", "4 writes c;"));
    At(3).client.Leave();
    Pass(shortly);
    At(3).client.ChangeSelf({{"c", Value()}, {"d", half}});
    At(3).client.Join("TEAM");
    Pass(shortly);
    ASSERT_TRUE(At(3).client.CurrentRoom()) << "what it wrote in the last room takes no place in this one";
    EXPECT_EQ(At(0).client.CurrentRoom()->Find(5)->Properties, (Table{{"d", half}}));
}

TEST_F(FourMembers, KeepTheirPlacesWhateverStrangersDo)
{
    std::vector<std::unique_ptr<Link>> silent;
    // More links than may wait without a hello, so the oldest has to go while the newest stays.
    for (int i = 0; i < 150; ++i) silent.push_back(service.Connect());
    Pass(shortly);
    EXPECT_TRUE(silent.front()->IsClosed());
    EXPECT_FALSE(silent.back()->IsClosed());
    // Isn't a message of this protocol, so the link is closed.
    silent.back()->Send(engine::BytesOf("GET / HTTP/1.1"));
    auto& late = Join("P5");
    Pass(shortly);
    EXPECT_TRUE(silent.back()->IsClosed());
    EXPECT_TRUE(late.Heard("connected"));

    for (int i = 0; i < 2; ++i) Join("P5");  // as many as he may have, with the first
    Pass(shortly);
    EXPECT_FALSE(late.Heard("disconnected"));
    // The fourth link of one owner closes the oldest of his, not itself.
    Join("P5");
    Pass(shortly);
    EXPECT_FALSE(members.back()->Heard("disconnected"));
    EXPECT_TRUE(late.Heard("disconnected"));
    EXPECT_THAT(At(0).heard, IsEmpty());
}

TEST_F(FourMembers, ReceiversMayGoAndComeDuringAReport)
{
    // Takes itself out in the middle of a report, may add another receiver, and then throws. The
    // list has to bear such changes while it is gone through, and the throw must not keep the
    // event from the other receivers.
    struct Once : RoomReports {
        RoomClient* client;
        RoomReports* next = nullptr;
        int count = 0;
        void OnEvent(const EventRaised&) override
        {
            ++count;
            client->Remove(*this);
            if (next) client->Add(*next);
            throw std::runtime_error("a receiver's fault stays its own");
        }
    };
    Once second, first;
    first.client = second.client = &At(0).client;
    first.next = &second;
    At(0).client.Add(first);
    for (int i = 0; i < 3; ++i) {
        At(1).client.Raise(2, i, Receivers::All);
        Pass(shortly);
    }
    // Each of the two hears one event and is gone, while the member's own report stays and hears
    // all three.
    EXPECT_EQ(first.count, 1);
    EXPECT_EQ(second.count, 1);
    EXPECT_EQ(At(0).heard.size(), 3u);
}

// ---- Finding rooms

TEST(RoomHub, FindsRoomsByTheirLobbyAndKeysWithinOneVersion)
{
    RoomStage stage;
    auto& seeker = stage.Join("P0");
    const auto create = [&](const char* player, const char* name, const char* in, const char* version, bool isVisible) {
        auto& member = stage.Join(player);
        stage.Pass(shortly);
        member.client.Create({name, in, 4, isVisible, {{"C0", version}, {"SECRET", 1}}, {"C0"}, {}});
        stage.Pass(shortly);
    };
    // The first three rooms each miss one condition of the search below: the version, being
    // visible, the lobby.
    create("P1", "OTHER", lobby.c_str(), "0.9", true);
    create("P2", "HIDDEN", lobby.c_str(), "1.0", false);
    create("P3", "ELSEWHERE", "", "1.0", true);
    create("P4", "TEAM", lobby.c_str(), "1.0", true);

    EXPECT_TRUE(seeker.client.JoinLobby(lobby));
    EXPECT_TRUE(seeker.client.ListRooms(lobby, "C0 = '1.0'"));
    stage.Pass(shortly);
    EXPECT_TRUE(seeker.Heard("in the lobby"));
    ASSERT_EQ(seeker.rooms.size(), 1u);
    EXPECT_EQ(seeker.rooms[0].Name, "TEAM");
    // SECRET is left out because the room didn't name it among the keys it shows.
    EXPECT_EQ(seeker.rooms[0].Properties, (Table{{"C0", "1.0"}}));

    // OTHER has this C0, but it is in the other lobby, so the search finds nothing.
    seeker.client.JoinRandom({"", 4, {{"C0", "0.9"}}, {}});
    stage.Pass(shortly);
    EXPECT_TRUE(seeker.Heard("refused 2"));
    seeker.client.JoinRandom({"", 3, {{"C0", "1.0"}}, {}});  // for teams of another size
    stage.Pass(shortly);
    EXPECT_FALSE(seeker.client.CurrentRoom());
    seeker.client.JoinRandom({"", 4, {{"C0", "1.0"}}, {}});
    stage.Pass(shortly);
    EXPECT_EQ(seeker.client.CurrentRoom()->Name, "ELSEWHERE");
    seeker.client.Leave();
    stage.Pass(shortly);
    // SECRET is in the room but not shown, and C1 isn't there at all; either way nothing matches.
    for (const Table& expected : {Table{{"C0", "1.0"}, {"SECRET", 1}}, Table{{"C0", "1.0"}, {"C1", "QST1"}}}) {
        seeker.client.JoinRandom({"", 4, expected, {}});
        stage.Pass(shortly);
        EXPECT_FALSE(seeker.client.CurrentRoom()) << "all has to fit, of what the room shows";
    }
    seeker.client.Join("HIDDEN");
    stage.Pass(shortly);
    EXPECT_TRUE(seeker.client.CurrentRoom()) << "who knows its name finds it";

    // Another game version finds none of these rooms, not even by name: 32758 is the answer for an
    // unknown name as well. It isn't a member of the stage, so pass ticks it beside the others.
    BareMember newer(stage.Access("P6"));
    newer.client.SetGameVersion("2");
    newer.client.Connect();
    const auto pass = [&] {
        for (int i = 0; i < 10; ++i) {
            stage.Pass(RoomStage::frame);
            newer.client.Tick(RoomStage::frame);
        }
    };
    pass();
    newer.client.Join("TEAM");
    pass();
    EXPECT_TRUE(newer.Heard("refused 32758"));
    newer.client.JoinRandom({lobby, 4, {{"C0", "1.0"}}, {}});
    pass();
    EXPECT_FALSE(newer.client.CurrentRoom());
}

TEST(RoomHub, ListsTheNewestRoomsThatHaveAPlace)
{
    RoomStage stage;
    const auto create = [&](const char* name, int places, std::size_t shown) {
        auto& member = stage.Join(name);
        stage.Pass(shortly);
        const Table properties{{"C0", "1"}, {"TEAM", std::string(shown, 'x')}};
        member.client.Create({name, lobby, places, true, properties, {"C0", "TEAM"}, {}});
        stage.Pass(shortly);
    };
    // The maker of FULL fills its one place, GREEDY shows 80 KiB, and CLOSED is shut below, so
    // none of the three gets into the list. The other two come with the newest first.
    create("OLD", 4, 10);
    create("FULL", 1, 10);
    create("GREEDY", 4, 80 * 1024);
    create("NEW", 4, 10);
    create("CLOSED", 4, 10);
    stage.members.back()->client.OpenRoom(false);
    auto& seeker = stage.Join("P0");
    stage.Pass(shortly);
    seeker.client.ListRooms(lobby, "C0 = '1'");
    stage.Pass(shortly);
    ASSERT_EQ(seeker.rooms.size(), 2u);
    EXPECT_EQ(seeker.rooms[0].Name, "NEW");
    EXPECT_EQ(seeker.rooms[1].Name, "OLD");
    EXPECT_EQ(seeker.rooms[1].Members, 1);
    EXPECT_EQ(seeker.rooms[1].MostMembers, 4);

    // Leaves the room again, so that the next call starts from outside. An empty name means that
    // no room was found.
    const auto joinAny = [&] {
        seeker.client.JoinRandom({lobby, 4, {{"C0", "1"}}, {}});
        stage.Pass(shortly);
        const auto room = seeker.client.CurrentRoom();
        const auto name = room ? room->Name : "";
        seeker.client.Leave();
        stage.Pass(shortly);
        return name;
    };
    EXPECT_EQ(joinAny(), "OLD") << "who has waited longest comes first";
    // After this, OLD and NEW have waited more than a minute and lose their precedence to a fresh
    // room.
    stage.Pass(61);
    create("YOUNG", 4, 10);
    EXPECT_EQ(joinAny(), "YOUNG") << "but not who seems to wait for nothing";
    // The indexes follow the order of creation: YOUNG is left, OLD hidden, GREEDY left and NEW
    // closed. FULL has no place and CLOSED is still shut, so nothing remains.
    stage.members.back()->client.Leave();
    stage.members[0]->client.ShowRoom(false);
    stage.members[2]->client.Leave();
    stage.members[3]->client.OpenRoom(false);
    stage.Pass(shortly);
    EXPECT_EQ(joinAny(), "");
    // Showing NEW doesn't open it, so CLOSED, now open, is the one that is found.
    stage.members[3]->client.ShowRoom(true);  // closed all the same
    stage.members[4]->client.OpenRoom(true);
    stage.Pass(shortly);
    EXPECT_EQ(joinAny(), "CLOSED");
}

TEST_F(FourMembers, TellWhyNobodyElseCanJoin)
{
    auto& late = Join("P5");
    Pass(shortly);
    EXPECT_FALSE(late.client.Leave());
    late.client.Join("TEAM");
    EXPECT_FALSE(late.client.Join("TEAM")) << "one request at a time";
    Pass(shortly);
    At(3).client.Leave();
    At(0).client.OpenRoom(false);
    Pass(shortly);
    late.client.Join("TEAM");
    Pass(shortly);
    late.client.Join("NONE");
    Pass(shortly);
    late.client.Create({.Name = "TEAM"});
    Pass(shortly);
    // After connecting, the refusals are for a full room, a closed one, an unknown name and a name
    // already taken. The two calls that returned false left no line.
    EXPECT_THAT(late.heard, ElementsAre("connected", "refused 32765", "refused 32764", "refused 32758", "refused 1"));
    // Link 4 is the fifth that was made, the one of P5. The request sent over it gets no answer,
    // so it is refused with 3 once the link is given up, before the disconnect is told.
    service.Network().Cut(4);
    late.client.Create({});
    Pass(12);
    EXPECT_EQ(late.heard.back(), "disconnected");
    EXPECT_TRUE(late.Heard("refused 3"));
}

TEST(RoomHub, CarriesOnesOwnPropertiesIntoTheRoomAndTellsOneTime)
{
    RoomStage stage;
    // The delay leaves time to write something between a request and its answer.
    stage.service.Network().SetDelay(0.1);
    auto& one = stage.Join("P1");
    auto& two = stage.Join("P2");
    // Written before there is a room, these are kept by the client and taken along; the key
    // removed again in the next line must not turn up.
    one.client.ChangeSelf({{"IsReady", 2}, {"old", 1}});
    one.client.ChangeSelf({{"old", Value()}});
    stage.Pass(1);
    one.client.Create({.Name = "ROOM"});
    one.client.ChangeSelf({{"LimitType", 3}});  // on the way in
    stage.Pass(1);
    two.client.Join("ROOM");
    stage.Pass(1);
    EXPECT_EQ(two.client.CurrentRoom()->Find(1)->Properties, (Table{{"IsReady", 2}, {"LimitType", 3}}));
    EXPECT_EQ(one.client.LocalPlayer()->Properties, (Table{{"IsReady", 2}, {"LimitType", 3}}));
    EXPECT_NEAR(one.client.ServerTime(), two.client.ServerTime(), 40);
    // In milliseconds: three passes of one second make 3000, and the delay of the network may
    // shift it by less than 60.
    EXPECT_NEAR(one.client.ServerTime(), 3000, 60);

    one.client.Leave();
    stage.Pass(1);
    one.client.ChangeSelf({{"LimitType", Value()}});
    one.client.Join("ROOM");
    stage.Pass(1);
    // Number 3, as 1 and 2 are used up. LimitType was removed outside the room and must not come
    // back from the earlier stay.
    EXPECT_EQ(two.client.CurrentRoom()->Find(3)->Properties, (Table{{"IsReady", 2}}));
}

TEST(RoomHub, LetsNoAddressTakeAllPlaces)
{
    LocalNetwork network;
    service::RoomHub hub(RoomStage::OwnerOf, 16);  // two of them for those who haven't said yet who they are
    std::vector<std::unique_ptr<BareMember>> members;
    const auto pass = [&] {
        // The network carries the messages, the hub answers them and the clients hear it, again
        // and again for 0.2 seconds, which is enough for a hello and its answer.
        for (double passed = 0; passed < shortly; passed += RoomStage::frame) {
            network.Tick(RoomStage::frame);
            hub.Tick(RoomStage::frame);
            for (const auto& member : members) member->client.Tick(RoomStage::frame);
        }
    };
    // The client has to connect first, so that Accept has the other end to hand to the hub, along
    // with an address that is plain text. Each ticket is new, so the limit for one owner plays no
    // part.
    const auto come = [&](const std::string& from) -> RoomClient& {
        const auto ticket = "ticket " + std::to_string(members.size());
        members.push_back(
            std::make_unique<BareMember>(RoomAccess{[&] { return network.Connect(); }, [ticket] { return ticket; }}));
        auto& client = members.back()->client;
        client.Connect();
        hub.Connect(network.Accept(), from);
        pass();
        return client;
    };
    const auto connected = [&](std::size_t first, std::size_t end) {
        return std::count_if(members.begin() + first, members.begin() + end,
                             [](const auto& member) { return member->client.IsConnected(); });
    };
    for (int i = 0; i < 5; ++i) come("home");
    for (int i = 0; i < 20; ++i) come("flood");
    // Of the 16 places 14 are for members: home holds 5, and flood gets the other 9.
    EXPECT_EQ(connected(0, 5), 5);
    EXPECT_EQ(connected(5, 25), 9);
    EXPECT_TRUE(members.back()->Heard("refused 4"));  // there are too many of it already

    // A new address takes a place from the one that holds the most, so flood falls to 8 and home
    // keeps its 5.
    EXPECT_TRUE(come("new").IsConnected());
    EXPECT_EQ(connected(0, 5), 5);
    EXPECT_EQ(connected(5, 25), 8);

    // Members in a room can't be pushed out, so from here on a newcomer is refused instead.
    for (const auto& member : members) member->client.Create({});
    pass();
    EXPECT_FALSE(come("late").IsConnected());  // nobody is taken out of his room
    EXPECT_TRUE(members.back()->Heard("refused 4"));
    EXPECT_EQ(connected(0, 26), 14);
    EXPECT_EQ(hub.MemberCount(), 14u);
    EXPECT_EQ(hub.RoomCount(), 14u);

    std::vector<std::unique_ptr<Link>> silent;
    // These links say no hello, so they are neither counted as members nor able to take the place
    // that is freed next.
    for (int i = 0; i < 5; ++i) {
        silent.push_back(network.Connect());
        hub.Connect(network.Accept(), "silent");
    }
    members.pop_back();
    // One member less also ends the room it was alone in, and its place lets the next newcomer in.
    members[0]->client.Disconnect();
    pass();
    EXPECT_EQ(hub.MemberCount(), 13u) << "strangers don't count";
    EXPECT_EQ(hub.RoomCount(), 13u);
    EXPECT_TRUE(come("new").IsConnected());
}
