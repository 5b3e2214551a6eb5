/*
 * Plays scripted talks between members and a room hub over a local network and writes both sides
 * into a record. Say writes the request, sends it and calls Pass, which carries it to the hub,
 * lets the hub work, carries the answers back and collects what each member heard. SayQuietly only
 * sends, so requests can pile up before the next Pass. The tests state no expectations in code:
 * what they bring out is the text of the record, so a changed order of steps changes it.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/net/local_network.h"
#include "service/rooms/room_hub.h"
#include "tests/rooms/spoken.h"
#include "tests/support/chorus.h"
#include "tests/support/record.h"

using namespace engine::net;

namespace {

// Members say something to the hub, and the record tells what each of them hears of it, word for word.
class ToldRooms {
public:
    explicit ToldRooms(const std::string& name, std::size_t places = 1000) : _hub(OwnerOf, places), _record(name) {}

    void Tell(const std::string& what) { _record.Says("# " + what); }

    void Connect(const std::string& name, const std::string& from = "")
    {
        _members[name] = _network.Connect();
        _hub.Connect(_network.Accept(), from);
    }
    void Come(const std::string& name, const std::string& version = "1", const std::string& from = "")
    {
        Connect(name, from);
        SayQuietly(name, Hello{"ticket " + name, version, name + "!"});
        Pass(0);
    }
    void Say(const std::string& name, Request request)
    {
        _record.Says(name + ": " + Spoken(request));
        SayQuietly(name, std::move(request));
        Pass(0);
    }
    void SayQuietly(const std::string& name, Request request) { _members.at(name)->Send(Pack(std::move(request))); }
    void Vanish(const std::string& name)
    {
        _record.Says(name + " is gone");
        _members.erase(name);
        Pass(0);
    }

    // Everybody but the silent says something now and then.
    void Wait(double seconds, const std::string& silent = "")
    {
        _record.Says(engine::Format("{0} seconds pass", seconds));
        // Quarter seconds are exact in binary, so ten seconds are just 40 steps and a further 0.25
        // is one more. The time limits tried below rest on this.
        for (double passed = 0; passed < seconds; passed += step) {
            for (auto& [name, link] : _members) {
                // silent may hold several names, as in "anna cleo dora". The search is for a part
                // of that text, so a name contained in another would fall silent with it.
                if (silent.find(name) == std::string::npos) link->Send(Pack(Request(Ping{})));
            }
            Pass(step);
        }
    }
    void Pass(double seconds)
    {
        _network.Tick(seconds);
        _hub.Tick(seconds, _atMost);
        // Brings the answers back without letting time pass a second time.
        _network.Tick(0);
        for (auto& [name, link] : _members) Hear(name, *link);
        _heard.Tell(_record);
    }
    void Count() { _record.Says(engine::Format("{0} members, {1} rooms", _hub.MemberCount(), _hub.RoomCount())); }
    void Forget()  // what is heard of the next moment
    {
        _network.Tick(0);
        _hub.Tick(0);
        _network.Tick(0);
        for (auto& [name, link] : _members) {
            // Throws the reports away, but a link that was closed is still told of at the next
            // Hear.
            while (link->Receive()) {
            }
        }
    }
    // Later hub ticks get an hour instead of the longest duration. Nothing sets it back, so call
    // it after the steps that need the longest.
    void LetOthersWait() { _atMost = std::chrono::hours(1); }

private:
    static constexpr double step = 0.25;

    static std::string OwnerOf(const std::string& ticket)
    {
        // "ticket x/1" has its slash at 8, so one letter is taken and the owner is x. Without a
        // slash the count is huge and the rest of the text is taken, as with "ticket anna".
        return ticket.starts_with("ticket ") ? ticket.substr(7, ticket.find('/') - 7) : "";
    }

    void Hear(const std::string& name, Link& link)
    {
        std::vector<std::pair<std::string, int>> heard;
        while (const auto bytes = link.Receive()) {
            const auto report = UnpackReport(*bytes);
            // Answers to the empty pings of Wait would flood the record; the answer to Ping{7}
            // stays.
            if (std::holds_alternative<Pong>(report) && std::get<Pong>(report).SentAt == 0) continue;
            const auto text = Spoken(report);
            // Only neighbours are merged: A A B A becomes "A (2 times); B; A", so the order is
            // kept.
            if (heard.empty() || heard.back().first != text) heard.emplace_back(text, 0);
            ++heard.back().second;
        }
        // Asked after the last reports are read, so those come first. insert succeeds once for a
        // link, so its closing is told once.
        if (link.IsClosed() && _closed.insert(&link).second) heard.emplace_back("is turned away", 1);
        std::string all;
        for (const auto& [text, times] : heard) {
            all += (all.empty() ? "" : "; ") + text + (times > 1 ? engine::Format(" ({0} times)", times) : "");
        }
        if (!all.empty()) _heard.Add(name, all);
    }

    LocalNetwork _network;
    service::RoomHub _hub;
    std::map<std::string, std::unique_ptr<Link>> _members;
    std::set<const Link*> _closed;
    std::chrono::steady_clock::duration _atMost = std::chrono::steady_clock::duration::max();
    Record _record;
    Chorus _heard;
};

std::string Letters(std::size_t count) { return std::string(count, 'x'); }

// A property that takes just so many bytes of its table.
Table Filled(const std::string& key, std::size_t bytes)
{
    // Measures what one property adds to a packed table, key and framing included, so that no
    // sizes of the format are written down here.
    const auto sizeOf = [&](std::size_t letters) {
        return Pack(Request(ChangeSelf{{{key, Letters(letters)}}})).size() - Pack(Request(ChangeSelf{})).size();
    };
    // As many letters as bytes is too much, so letters are taken away until the property fits.
    // bytes must leave room for the key and an empty text, or the count would run below zero.
    auto letters = bytes;
    while (sizeOf(letters) > bytes) --letters;
    return {{key, Letters(letters)}};
}

}

TEST(ToldRooms, WhoMeets)
{
    ToldRooms rooms("room_team");
    for (const char* name : {"anna", "ben", "cleo", "dora", "emil"}) rooms.Come(name);
    rooms.Come("fern", "2");
    rooms.Say("anna", Ping{7});
    rooms.Say("anna", JoinLobby{"lobby"});
    rooms.Say("anna", LeaveRoom{});
    rooms.Say("anna",
              CreateRoom{"TEAM", "lobby", 3, true, {{"C0", "1"}, {"Q", "QST1"}, {"S", 5}}, {"C0", "Q"}, {{"a", 1}}});
    rooms.Say("anna", CreateRoom{"OTHER", "lobby", 3, true, {}, {}, {}});
    rooms.Tell("Who looks for it, and how");
    // S is a property of TEAM but not among its lobby keys. Two filters are oddly written: one
    // lacks its closing quote, one its spaces.
    for (const char* filter : {"C0 = '1'", "C0 = '2'", "C0 = ''", "C0 = '", "C0='1'", "Q = 'QST1'", "S = '5'"}) {
        rooms.Say("ben", ListRooms{"lobby", filter});
    }
    rooms.Say("ben", ListRooms{"elsewhere", "C0 = '1'"});
    rooms.Say("fern", ListRooms{"lobby", "C0 = '1'"});
    rooms.Say("fern", JoinRoom{"TEAM", {}});
    rooms.Say("ben", CreateRoom{"TEAM", "lobby", 3, true, {}, {}, {}});
    rooms.Say("fern", CreateRoom{"TEAM", "lobby", 3, true, {{"C0", "1"}}, {"C0"}, {}});
    // TEAM was made for 3 and shows C0 and Q. The first two wishes each differ from that in one
    // point, the 4 and the S; the third fits it.
    rooms.Say("ben", JoinRandomRoom{"lobby", 4, {{"C0", "1"}}, {}});
    rooms.Say("ben", JoinRandomRoom{"lobby", 3, {{"C0", "1"}, {"S", 5}}, {}});
    rooms.Say("ben", JoinRandomRoom{"lobby", 3, {{"C0", "1"}, {"Q", "QST1"}}, {{"b", 2}}});
    rooms.Say("cleo", JoinRoom{"NONE", {}});
    rooms.Say("cleo", JoinRoom{"TEAM", {{"c", 3}}});
    rooms.Say("cleo", JoinRandomRoom{"lobby", 3, {}, {}});
    rooms.Say("cleo", JoinRoom{"TEAM", {}});
    rooms.Say("dora", JoinRoom{"TEAM", {}});
    rooms.Say("dora", JoinRandomRoom{"lobby", 3, {{"C0", "1"}}, {}});
    rooms.Say("dora", ListRooms{"lobby", "C0 = '1'"});

    rooms.Tell("What they do there");
    rooms.Say("ben", ChangeRoom{{{"Q", "QST2"}}});
    rooms.Say("anna", ChangeRoom{{{"Q", "QST2"}, {"S", Value()}}});
    rooms.Say("cleo", ChangeSelf{{{"c", Value()}, {"ready", true}}});
    for (const auto to : {Receivers::Others, Receivers::All, Receivers::Host}) {
        rooms.Say("ben", RaiseEvent{3, to, List{1, "two", 0.5f}});
        rooms.Say("anna", Share{to, engine::Bytes(4)});
    }
    rooms.Say("dora", RaiseEvent{3, Receivers::All, 1});
    rooms.Say("ben", Rename{"Benno"});
    rooms.Say("dora", Rename{"Dorothea"});
    rooms.Say("ben", OpenRoom{false});
    rooms.Say("ben", ShowRoom{false});

    rooms.Tell("The first leaves and comes back; the second leads");
    rooms.Say("anna", LeaveRoom{});
    rooms.Say("anna", ListRooms{"lobby", "C0 = '1'"});
    rooms.Say("ben", OpenRoom{false});
    rooms.Say("anna", JoinRoom{"TEAM", {}});
    rooms.Say("anna", ListRooms{"lobby", "C0 = '1'"});
    rooms.Say("ben", ShowRoom{false});
    rooms.Say("ben", OpenRoom{true});
    rooms.Say("anna", ListRooms{"lobby", "C0 = '1'"});
    rooms.Say("anna", JoinRandomRoom{"lobby", 3, {{"C0", "1"}}, {}});
    rooms.Say("anna", JoinRoom{"TEAM", {}});
    rooms.Say("ben", LeaveRoom{});
    rooms.Vanish("cleo");
    rooms.Count();
    rooms.Say("anna", LeaveRoom{});
    rooms.Count();
    rooms.Say("dora", JoinRoom{"TEAM", {}});
}

TEST(ToldRooms, WhoFallsSilent)
{
    ToldRooms rooms("room_silence");
    for (const char* name : {"anna", "ben", "cleo", "dora", "emil"}) rooms.Come(name);
    rooms.Say("anna", CreateRoom{"TEAM", "", 8, true, {}, {}, {}});
    for (const char* name : {"ben", "cleo", "dora", "emil"}) rooms.Say(name, JoinRoom{"TEAM", {}});
    rooms.Tell("Ten seconds are borne, and not a moment more");
    rooms.Wait(10, "ben");
    rooms.Wait(0.25, "ben");
    rooms.Tell("Who says that he goes away is awaited so long, a minute at most");
    // The times are in milliseconds. Cleo's 5 seconds end with the first wait and anna's 12 after
    // 5 + 0.25 + 6.75. Dora's ten minutes are cut to one, which 12.25 + 47.75 fills. The quarter
    // second after each goes just over it.
    rooms.Say("anna", Away{12'000});
    rooms.Say("cleo", Away{5'000});
    rooms.Say("dora", Away{600'000});
    rooms.Wait(5, "anna cleo dora");
    rooms.Wait(0.25, "anna cleo dora");
    rooms.Wait(6.75, "anna dora");
    rooms.Wait(0.25, "anna dora");
    rooms.Wait(47.75, "dora");
    rooms.Wait(0.25, "dora");
    rooms.Tell("Who is back has as long as everybody");
    rooms.Come("fern");
    rooms.Say("fern", JoinRoom{"TEAM", {}});
    rooms.Say("fern", Away{30'000});
    rooms.Wait(9, "fern");
    // Fern speaks again here. Were her 30 seconds still in force, the 10.25 seconds of silence
    // that follow would not use them up.
    rooms.Wait(0.25);
    rooms.Wait(10, "fern");
    rooms.Wait(0.25, "fern");
    rooms.Say("emil", Away{-1});
    rooms.Wait(0.25, "emil");
    rooms.Tell("When the hub itself stood still, nobody was silent");
    rooms.Come("anna");
    // A single tick of a minute: unlike in Wait, the members had no chance to speak during it.
    rooms.Pass(60);
    rooms.Count();
    rooms.Tell("Strangers have ten seconds to say who they are, whatever else they say");
    rooms.Connect("stranger");
    rooms.Connect("liar");
    rooms.Connect("rude");
    rooms.Say("liar", Hello{"paper", "1", ""});
    rooms.Say("rude", Ping{1});
    rooms.Wait(10, "stranger");
    rooms.Wait(0.25, "stranger");
}

TEST(ToldRooms, WhatIsTooMuch)
{
    ToldRooms rooms("room_limits");
    rooms.Come("anna");
    rooms.Come("ben");
    // Lets a wish be written with named fields in braces, which a Request, able to hold many
    // types, could not be built from.
    const auto create = [](CreateRoom wish) { return Request(std::move(wish)); };
    for (const int places : {0, 1, 8, 9}) {
        rooms.Say("anna", create({.Name = "SIZE", .MostMembers = places}));
        rooms.Say("anna", LeaveRoom{});
    }
    for (const int letters : {128, 129}) {
        // Each wish has one thing at the limit and the rest small. The last one counts keys: 128 -
        // 96 is 32, and 129 - 96 is 33.
        for (const auto& wish :
             {CreateRoom{.Name = Letters(letters)}, CreateRoom{.Name = "A", .Lobby = Letters(letters)},
              CreateRoom{.Name = "B", .LobbyKeys = {Letters(letters)}},
              CreateRoom{.Name = "C", .LobbyKeys = std::vector<std::string>(letters - 96, "k")}}) {
            rooms.Say("anna", create(wish));
            rooms.Say("anna", LeaveRoom{});
        }
        rooms.Say("anna", Rename{Letters(letters)});
    }
    rooms.Say("anna", create({.Name = "TEAM"}));
    rooms.Say("ben", JoinRoom{"TEAM", {}});

    rooms.Tell("Properties: 96 KiB together, and what goes away makes room");
    constexpr std::size_t most = 96 * 1024;
    rooms.Say("anna", ChangeRoom{Filled("a", most + 1)});
    rooms.Say("anna", ChangeRoom{Filled("a", most)});
    rooms.Say("anna", ChangeRoom{{{"b", 1}}});
    rooms.Say("anna", ChangeRoom{{{"a", 1}, {"b", 1}}});
    rooms.Say("ben", ChangeSelf{Filled("a", most - 20)});
    // Of 98304 bytes 98284 are in use, so 21 are one too many and 20 fit exactly.
    rooms.Say("ben", ChangeSelf{Filled("b", 21)});
    rooms.Say("ben", ChangeSelf{Filled("b", 20)});
    rooms.Say("ben", ChangeSelf{{{"a", Value()}}});
    rooms.Say("ben", ChangeSelf{Filled("c", most - 20)});

    rooms.Tell("Messages: of many small things 128 KiB, of bytes as much as goes over the line");
    // bytes is the size of the whole packed request. What surrounds the text is measured with
    // 100,000 letters and then taken off.
    const auto event = [&](std::size_t bytes) {
        const auto around = Pack(Request(RaiseEvent{1, Receivers::All, Letters(100'000)})).size() - 100'000;
        return Request(RaiseEvent{1, Receivers::All, Letters(bytes - around)});
    };
    rooms.Say("ben", event(128 * 1024));
    rooms.Say("ben", event(128 * 1024 + 1));
    // Here the Shared report is measured, not the request, because what the receivers get has to
    // fit the line.
    const auto share = [&](std::size_t bytes) {
        const auto around = Pack(Report(Shared{2, engine::Bytes(bytes - 20)})).size() - (bytes - 20);
        return Request(Share{Receivers::All, engine::Bytes(bytes - around)});
    };
    rooms.Say("ben", share(longestMessage));
    rooms.Say("ben", share(longestMessage + 1));

    rooms.Tell("Five hundred messages have their turn at once; who says much waits for the others");
    // One more than five hundred, so the first Pass leaves one for the second.
    for (int i = 0; i < 501; ++i) rooms.SayQuietly("ben", RaiseEvent{1, Receivers::Host, 7});
    rooms.Pass(0);
    rooms.Pass(0);
    rooms.Come("cleo");
    rooms.Say("cleo", JoinRoom{"TEAM", {}});
    rooms.LetOthersWait();
    for (const std::size_t bytes : {8 * 1024 - 1, 8 * 1024, 24 * 1024}) {
        rooms.Say("cleo", event(bytes));
        // Queued behind the large one; the four turns show when it comes through.
        rooms.SayQuietly("cleo", RaiseEvent{1, Receivers::Host, 8});
        for (int turn = 0; turn < 4; ++turn) {
            rooms.Tell(engine::Format("turn {0}", turn));
            rooms.Pass(0);
        }
    }
}

TEST(ToldRooms, WhoFindsAPlace)
{
    ToldRooms rooms("room_places", 16);  // for two strangers more than there should be, and for fourteen known
    for (const char* name : {"a", "b", "c", "d"}) rooms.Connect(name, "10.0.0.1");
    rooms.Connect("e", "10.0.0.2");
    rooms.Pass(0);
    for (const char* name : {"b", "c", "d", "e"}) rooms.Say(name, Hello{std::string("ticket ") + name, "1", ""});
    rooms.Tell("A player may be there three times; then his oldest place goes");
    // OwnerOf cuts at the slash, so all four are player x, and the fourth goes over the three.
    for (const char* name : {"x/1", "x/2", "x/3", "x/4"}) rooms.Come(name, "1", "10.0.0.3");
    rooms.Count();
    rooms.Say("x/2", CreateRoom{"TEAM", "", 4, true, {}, {}, {}});
    rooms.Tell("When all places are taken, the address with the most of them gives one of those in no room");
    // Four from b to e, three of x and these nine make 16, so o and p find all places taken. Both
    // times the address of these nine has the most.
    for (const char* name : {"f", "g", "h", "i", "j", "k", "l", "m", "n"}) rooms.Come(name, "1", "10.0.0.4");
    rooms.Count();
    rooms.Come("o", "1", "10.0.0.5");
    rooms.Come("p", "1", "10.0.0.4");
    rooms.Count();
}

TEST(ToldRooms, WhatIsShown)
{
    ToldRooms rooms("room_list");
    rooms.Come("seeker");
    constexpr std::size_t mostOfOne = 32 * 1024 - 128;
    const auto open = [&](const std::string& name, std::size_t shown) {
        rooms.Come(name);
        auto properties = Filled("T", shown);
        properties["C"] = "1";
        rooms.SayQuietly(name, CreateRoom{name, "", 4, true, properties, {"C", "T"}, {}});
        rooms.Forget();
    };
    // What C takes by itself. T gets the rest, so that both together come to mostOfOne, or to one
    // byte more.
    const auto small = Pack(Request(ChangeSelf{{{"C", "1"}}})).size() - Pack(Request(ChangeSelf{})).size();
    open("just", mostOfOne - small);
    open("more", mostOfOne - small + 1);
    rooms.Say("seeker", ListRooms{"", "C = '1'"});
    // With "just" these make 17 rooms of 32640 shown bytes, 554880 in all, asked for in one list.
    for (int i = 0; i < 16; ++i) open("r" + std::to_string(i), mostOfOne - small);
    rooms.Say("seeker", ListRooms{"", "C = '1'"});
}
