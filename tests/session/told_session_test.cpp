/*
 * Plays a game session against members who exist only as network links, and writes what both sides
 * say into a named record. A test opens its record with Begin, connects the others with Come, then
 * mixes their requests with the game's own calls. After each such step Wait lets time pass, reads
 * the links and looks at the game's session and room. Lines come out in the order they are told,
 * so the order of steps and of calls inside Wait shapes the record. No test here asserts anything
 * itself: what it has to show is the text it hands over.
 */
#include "engine/net/link.h"
#include "framework/core/exceptions.h"
#include "game/session/session.h"
#include "tests/coop/coop_stage.h"
#include "tests/coop/seen_room.h"
#include "tests/rooms/spoken.h"
#include "tests/support/chorus.h"
#include "tests/support/record.h"
#include "tests/support/shown.h"

using namespace Orvane;
using namespace engine::net;

namespace {

// A game in a room with others who are nothing but their words. The record tells, word for word, what each of them
// hears of the game, and what the game makes of what they say.
class ToldSession : public testing::Test, protected CoopStage {
protected:
    using CoopStage::Run;

    // Has to come first in a test: until then _record is null, and both Tell and Wait dereference
    // it.
    void Begin(const std::string& name) { _record = std::make_unique<Record>(name); }
    void Tell(const std::string& what) { _record->Says(what); }

    // Greets with the version the game itself matches by. The greeting isn't told, but whatever is
    // heard within the next 100 ms is, since Wait reads the new link too.
    void Come(const std::string& name)
    {
        _others[name] = rooms.service.Connect();
        _others[name]->Send(Pack(Request(Hello{"ticket " + name, Manager().MatchingVersion(), name})));
        Wait(100ms);
    }
    void Say(const std::string& name, Request request)
    {
        // Told before it is sent, because the next statement moves the request away. The answers
        // then stand below the words that caused them.
        Tell(name + ": " + Spoken(request));
        _others.at(name)->Send(Pack(std::move(request)));
        Wait(200ms);
    }
    // Destroys the link without a LeaveRoom, so the others learn of it in another way than from
    // Say(name, LeaveRoom{}). From here on Say with this name throws, as at() no longer finds it.
    void Vanish(const std::string& name)
    {
        Tell(name + " is gone");
        _others.erase(name);
        Wait(200ms);
    }
    template<class F> void Do(const std::string& what, F act)
    {
        Tell("the game " + what);
        act();
        Wait(200ms);
    }
    // The subscription belongs to life and not to this call. An answer that takes longer than the
    // 200 ms of Do is therefore told under whichever later step it falls into.
    template<class T> void Ask(const std::string& what, const Stream<T>& asked)
    {
        // Holding asked by reference is enough, since Do calls act before it returns. The
        // handlers, which may run later, hold only this.
        Do(what, [&] {
            asked
                .Subscribe([this](const auto&) { Tell("  the game has its answer"); },
                           [this](const std::exception_ptr& error) {
                               Tell("  the game is refused: " + GetRootCauseMessage(error));
                           })
                .AddTo(life);
        });
    }
    // Time passes in ticks of 50 ms, so 200 ms are four of them, and a rest shorter than a tick is
    // rounded up to a whole one. All that one member hears during the call is joined into a single
    // entry.
    void Wait(std::chrono::milliseconds time)
    {
        std::map<std::string, std::string> heard;
        for (auto left = time; left > 0ms; left -= 50ms) {
            for (auto& [name, link] : _others) link->Send(Pack(Request(Ping{})));
            Pass(50ms);
            for (auto& [name, link] : _others) Hear(*link, heard[name]);
        }
        // The map is ordered by name, so entries come in the same order whoever was answered
        // first. Those who heard nothing leave no entry.
        for (const auto& [name, all] : heard) {
            if (!all.empty()) _told.Add(name, all);
        }
        // The handlers of Listen have already written their lines while time passed. Now follow
        // the words the others heard, and Look adds the changes in the game's own room last.
        _told.Tell(*_record);
        Look();
    }

private:
    // Reads until the link has nothing more. Two reports "a" and "b" become "a; b", while a Pong,
    // the answer to the pings of Wait, is dropped so that the ticks leave no trace.
    static void Hear(engine::net::Link& link, std::string& heard)
    {
        while (const auto bytes = link.Receive()) {
            const auto report = UnpackReport(*bytes);
            if (std::holds_alternative<Pong>(report)) continue;
            heard += (heard.empty() ? "" : "; ") + Spoken(report);
        }
    }

    void Look()
    {
        const auto session = Manager().CurrentSession().Value();
        // A session that stays the current one is listened to just once; a second subscription
        // would tell each of its events twice.
        if (session && session != _session) Listen(*session);
        _session = session;
        auto seen = SeenRoom();
        if (session) {
            // Cuts the dots and blanks in front of a line, so "..x" would be told as "x".
            Compare("", _seen, seen,
                    [this](const auto& line) { _told.Add("its room", line.substr(line.find_first_not_of(". "))); });
            _told.Tell(*_record);
        }
        // Replaced even when there is no session and nothing was compared. The next room is then
        // measured against what was seen in between, not against the room before it.
        _seen = std::move(seen);
    }
    void Listen(Orvane::Session& session)
    {
        session.OnNotifyMatchingTime()
            .Subscribe([this](int seconds) { Tell(engine::Format("  the game waits for {0} s", seconds)); })
            .AddTo(life);
        session.OnReceiveChangeSceneRequest()
            .Subscribe([this](const std::string& scene) { Tell("  the game goes to " + scene); })
            .AddTo(life);
        session.OnReceiveEvent()
            .Subscribe([this](const Session::Event& event) { Tell("  the game hears " + Spoken(event)); })
            .AddTo(life);
        session.OnError()
            .Subscribe([this](const Session::ErrorMessageInfo& error) {
                Tell(engine::Format("  the game hears of a fault of {0}", error.Member->UserID()));
            })
            .AddTo(life);
        session.OnDestroySession()
            .Subscribe([this](Session::DestroyCause cause) {
                // The cause is told as its number, so a new order of the enum's values changes the
                // record.
                Tell(engine::Format("  the game is out of the room, cause {0}", static_cast<int>(cause)));
            })
            .AddTo(life);
    }

    std::unique_ptr<Record> _record;
    Chorus _told;
    std::map<std::string, std::unique_ptr<engine::net::Link>> _others;
    SessionPtr _session;
    engine::Json _seen;
};

// Given by ben and cleo when they join; dora and emil join the same team without it.
const Table inTheTeam{{"IsTeamMember", ""}};
// Values of the IsReady property. The tests also send 0 after all are called back, and once 7,
// which is none of these.
constexpr int maybe = 1, isReady = 2;

}

// The game is the host here and the others are its guests, from the founding of the team to its
// leaving.
TEST_F(ToldSession, LeadsATeam)
{
    Begin("session_host");
    for (const char* name : {"ben", "cleo", "dora", "emil"}) Come(name);
    Ask("makes a team", Manager().CreateTeamSession({"TEAM"}));
    Ask("makes another meanwhile", Manager().CreateTeamSession({"OTHER"}));
    Say("ben", JoinRoom{"TEAM", inTheTeam});
    Say("ben",
        ChangeSelf{{{"charac1", R"({"ID":"CHR2"})"}, {"name", R"({"Name":"ツー","ID":"ben"})"}, {"LimitType", 3}}});
    Say("cleo", JoinRoom{"TEAM", inTheTeam});
    Say("dora", JoinRoom{"TEAM", {}});
    Say("emil", JoinRoom{"TEAM", {}});
    // The first text stays 100 letters below the limit, the second is a single letter above it, so
    // the record holds what happens on both sides.
    for (const std::size_t letters : {longestMemberText - 100, longestMemberText + 1}) {
        Say("dora", ChangeSelf{{{"charac1", std::string(letters, 'x')}}});
    }
    Do("chooses a quest", [&] { Session().SetQuestID("QST1"); });
    Do("is ready", [&] { Session().LocalMember().Value()->Ready(); });
    Do("thinks better of it", [&] { Session().LocalMember().Value()->ReadyCancel(); });
    // The three first send 1, then the game gets ready, and only then do they send 2 one after
    // another. The record so shows what each step alone changes.
    for (const char* name : {"ben", "cleo", "dora"}) Say(name, ChangeSelf{{{"IsReady", maybe}}});
    Do("is ready as the last", [&] { Session().LocalMember().Value()->Ready(); });
    Say("ben", ChangeSelf{{{"IsReady", isReady}}});
    Say("cleo", ChangeSelf{{{"IsReady", 7}}});
    for (const char* name : {"cleo", "dora"}) Say(name, ChangeSelf{{{"IsReady", isReady}}});
    Do("tells the time", [&] { Session().NotifyMatchingTime(12); });
    Do("closes the room", [&] { Session().SetIsOpen(false); });
    Do("hides it", [&] { Session().SetIsVisible(false); });
    Do("starts the quest", [&] { Session().StartQuest(); });
    Say("ben", RaiseEvent{4, Receivers::All, 0});
    Say("ben", RaiseEvent{3, Receivers::Host, 0});
    Do("calls all back", [&] { Session().ContinueTeamSession(); });
    for (const char* name : {"ben", "cleo", "dora"}) Say(name, ChangeSelf{{{"IsReady", 0}}});
    Vanish("cleo");
    Say("dora", LeaveRoom{});
    // Both changes are raised within one act, so no time passes between pause and return.
    Do("looks away", [&] {
        Engine().pauseChanged.OnNext(true);
        Engine().pauseChanged.OnNext(false);
    });
    Ask("leaves", Manager().LeaveSession(Session::DestroyCause::LeftSelf));
    Ask("leaves once more", Manager().LeaveSession(Session::DestroyCause::LeftSelf));
}

// The game is a guest in ben's room, and what it does there is mostly an answer to ben's changes
// of the room.
TEST_F(ToldSession, FollowsItsHost)
{
    Begin("session_guest");
    for (const char* name : {"ben", "cleo"}) Come(name);
    Ask("joins a team that there isn't", Manager().JoinTeamSession({"TEAM"}));
    Say("ben", CreateRoom{"TEAM", "", 4, true, {{"QUEST_ID", ""}, {"IsTeamSession", 0}}, {}, inTheTeam});
    Say("cleo", JoinRoom{"TEAM", inTheTeam});
    Ask("joins the team", Manager().JoinTeamSession({"TEAM"}));
    // These are calls that LeadsATeam makes as host, now made by a guest.
    Do("would lead", [&] {
        Session().SetQuestID("QST9");
        Session().NotifyMatchingTime(3);
    });
    // The host and a mere guest say exactly the same four things. Comparing the two halves of the
    // record shows whose words count.
    for (const char* name : {"ben", "cleo"}) {
        Say(name, RaiseEvent{6, Receivers::All, 12});
        Say(name, RaiseEvent{1, Receivers::All, "Home"});
        Say(name, RaiseEvent{1, Receivers::All, "Secrets"});
        Say(name, RaiseEvent{9, Receivers::All, "anything"});
    }
    Say("ben", ChangeRoom{{{"QUEST_ID", "QST1"}}});
    Do("is ready", [&] { Session().LocalMember().Value()->Ready(); });
    // The quest changes after the game has said that it is ready.
    Say("ben", ChangeRoom{{{"QUEST_ID", "QST2"}}});
    Say("cleo", ChangeSelf{{{"IsReady", isReady}}});
    Say("ben", ChangeSelf{{{"IsReady", isReady}}});
    Say("ben", ChangeRoom{{{"IsQuestStart", true}}});
    Say("ben", RaiseEvent{4, Receivers::All, 0});
    Say("ben", RaiseEvent{4, Receivers::All, 0});
    Say("ben", ChangeRoom{{{"IsQuestStart", false}, {"IS_FORCE_CANCEL", true}}});
    Do("is ready while all are called back", [&] { Session().LocalMember().Value()->Ready(); });
    Say("ben", ChangeRoom{{{"IS_FORCE_CANCEL", false}}});
    Say("ben", LeaveRoom{});
}

TEST_F(ToldSession, LosesItsHostOnTheWay)
{
    Begin("session_lost");
    Come("ben");
    // The host leaves once before the quest has started and once after, with all else equal.
    for (const bool hasStarted : {false, true}) {
        Say("ben", CreateRoom{"ROOM", "", 4, true, {{"QUEST_ID", "QST1"}, {"IsQuestStart", hasStarted}}, {}, {}});
        Ask("joins", Manager().JoinTeamSession({"ROOM"}));
        Say("ben", LeaveRoom{});
        Tell(engine::Format("  the host was lost: {0}", Manager().IsHostDisconnect()));
        // Only needed if the session has outlived its host. The next round should begin outside
        // any room.
        if (Manager().CurrentSession().Value()) Ask("leaves", Manager().LeaveSession(Session::DestroyCause::LeftSelf));
    }
    Say("ben", CreateRoom{"ROOM", "", 4, true, {}, {}, {}});
    Ask("joins", Manager().JoinTeamSession({"ROOM"}));
    rooms.service.Network().Cut(1);
    // These are 220 ticks, in each of which ben goes on pinging.
    Wait(11s);
    Ask("joins again", Manager().JoinTeamSession({"ROOM"}));
    Wait(3s);
}

// Ben looks for the quest the game looks for, cleo for another. At the end the game asks with the
// first flag false, and ben looks for the same quest once more.
TEST_F(ToldSession, MeetsStrangers)
{
    Begin("session_strangers");
    for (const char* name : {"ben", "cleo"}) Come(name);
    Ask("looks for anybody", Manager().MatchmakeSession({"QST1"}, {true, false}));
    Say("ben", JoinRandomRoom{"", 4, {{"QUEST_ID", "QST1"}}, {{"IsReady", isReady}, {"LimitType", 1}}});
    Say("cleo", JoinRandomRoom{"", 4, {{"QUEST_ID", "QST2"}}, {}});
    Ask("leaves", Manager().LeaveSession(Session::DestroyCause::LeftSelf));
    Ask("looks again", Manager().MatchmakeSession({"QST1"}, {true, false}));
    Say("ben", LeaveRoom{});
    Ask("leaves", Manager().LeaveSession(Session::DestroyCause::LeftSelf));
    Ask("plays alone", Manager().MatchmakeSession({"QST1"}, {false, false}));
    Say("ben", JoinRandomRoom{"", 4, {{"QUEST_ID", "QST1"}}, {}});
}
