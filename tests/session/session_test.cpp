/*
 * Checks a session from within: readiness, lobby entries, the host's authority, lost hosts,
 * members' wishes and scene changes. The fixture puts the game into a team of four with three bare
 * members, which write raw properties and raise raw events, including ones the game itself
 * wouldn't send. Gather comes first in the team tests, and whether the game is host decides who
 * may give orders. What one side writes reaches the others when time passes, hence the short Pass
 * after nearly each step.
 */
#include "game/session/session.h"

#include <gmock/gmock.h>

#include "engine/core/json.h"
#include "game/session/home_helper.h"
#include "tests/coop/coop_stage.h"

using namespace Orvane;
using engine::net::Receivers;
using testing::ElementsAre;
using testing::IsEmpty;
using ReadyState = SessionMember::ReadyState;

namespace {

const engine::net::Table joins{{"IsTeamMember", ""}};

// A team of the game and three bare members.
class Team : public testing::Test, protected CoopStage {
protected:
    using CoopStage::Run;

    // As host the game enters first and has number 1, with the bare members as 2 to 4. Otherwise
    // P1 is host with number 1 and the game comes last as number 4. The tests rely on these
    // numbers.
    void Gather(bool isHost)
    {
        if (isHost) Run(Manager().CreateTeamSession({"TEAM"}));
        for (const char* player : {"P1", "P2", "P3"}) {
            auto& client = Join(player);
            // Written before entering, so that the others find the property as soon as the member
            // appears.
            client.ChangeSelf(joins);
            const bool isFirst = !isHost && client.LocalPlayer()->UserID == "P1";
            if (isFirst) {
                client.Create({"TEAM", "", 4, true, {{"QUEST_ID", ""}, {"IsTeamSession", 0}}, {}, {}});
            } else {
                client.Join("TEAM");
            }
            // Lets each member arrive before the next one asks, which keeps the numbers in a fixed
            // order.
            Pass(200ms);
        }
        if (!isHost) Run(Manager().JoinTeamSession({"TEAM"}));
        Pass(200ms);
    }

    // Everybody but the game itself.
    void AllWrite(const engine::net::Table& changes)
    {
        // The three bare members; the game's own state is left to the session.
        for (int i = 0; i < 3; ++i) Member(i).client.ChangeSelf(changes);
        Pass(200ms);
    }
    ReadyState Own() { return Session().LocalMember().Value()->CurrentReadyState().Value(); }
    std::string Slot(int index)
    {
        return TextUnder(Session::Session_Property_Team_Members[index], Session().AllProperty());
    }
};

}

TEST_F(Team, GetsReadyTogetherAndIsCalledBackTogether)
{
    Gather(true);
    auto& own = *Session().LocalMember().Value();
    // With one press of four the game is no further than MaybeReady.
    own.Ready();
    Pass(200ms);
    EXPECT_EQ(Own(), ReadyState::MaybeReady);
    Session().SetQuestID("QST1");
    Pass(200ms);
    EXPECT_EQ(Own(), ReadyState::NotReady) << "another quest takes the press back";

    // Three presses are not enough, the fourth turns MaybeReady into Ready. The others still have
    // to write Ready themselves before the session calls all of them ready.
    own.Ready();
    Member(0).client.ChangeSelf({{"IsReady", ReadyState::MaybeReady}});
    Member(1).client.ChangeSelf({{"IsReady", ReadyState::MaybeReady}});
    Pass(200ms);
    EXPECT_EQ(Own(), ReadyState::MaybeReady);
    Member(2).client.ChangeSelf({{"IsReady", ReadyState::MaybeReady}});
    Pass(200ms);
    EXPECT_EQ(Own(), ReadyState::Ready);
    EXPECT_FALSE(Session().IsAllReadied().Value());
    AllWrite({{"IsReady", ReadyState::Ready}});
    EXPECT_TRUE(Session().IsAllReadied().Value());
    // Once Ready, neither a cancel nor another quest takes it back, unlike the press above.
    own.ReadyCancel();
    Session().SetQuestID("QST2");
    Pass(200ms);
    EXPECT_EQ(Own(), ReadyState::Ready);

    // Something to be cleared: continuing must replace it with an empty table.
    Session().SetCreateBlock({{"0", 1}});
    Pass(200ms);
    Session().ContinueTeamSession();
    Pass(200ms);
    EXPECT_EQ(Session().AllProperty().at(Session::Session_Property_Create_Blocks),
              engine::net::Value(engine::net::Table()))
        << "the next course is another one";
    EXPECT_EQ(Own(), ReadyState::NotReady);
    // The bare members still say Ready from the last run, so a press now would count old answers
    // as new ones. It is dropped until all three have gone back to NotReady.
    own.Ready();
    Pass(200ms);
    EXPECT_EQ(Own(), ReadyState::NotReady) << "not before all are back";
    EXPECT_TRUE(Session().IsForceReadyCancel().Value());
    AllWrite({{"IsReady", ReadyState::NotReady}});
    EXPECT_FALSE(Session().IsForceReadyCancel().Value());
}

TEST_F(Team, IsReadyByItsHostsWordAndNoGuests)
{
    Gather(false);
    // The guest speaks first, while the host isn't ready yet. Were it the other way round, the
    // game would be ready already and the guest's word would prove nothing.
    Member(1).client.ChangeSelf({{"IsReady", ReadyState::Ready}});
    Pass(200ms);
    EXPECT_EQ(Own(), ReadyState::NotReady) << "anybody can enter and say so";
    Member(0).client.ChangeSelf({{"IsReady", ReadyState::Ready}});
    Pass(200ms);
    EXPECT_EQ(Own(), ReadyState::Ready);
}

TEST_F(Team, IsShownInTheLobbyAsItsMembersAre)
{
    Gather(true);
    Member(1).client.ChangeSelf({{"charac1", R"({"ID":"CHR2"})"}, {"name", R"({"Name":"ツー","ID":"P2"})"}});
    Pass(200ms);
    EXPECT_EQ(ReadPlayerDetail(ReadLobbyTeamMember(Slot(0))->PlayerName)->Name, "ゼロ");
    EXPECT_EQ(ReadCharacter(ReadLobbyTeamMember(Slot(0))->Character1)->ID, "CHR1008001");
    // P1 has written no character, so his slot stays empty and P2 keeps the third one instead of
    // moving up.
    EXPECT_EQ(Slot(1), "");
    EXPECT_EQ(ReadCharacter(ReadLobbyTeamMember(Slot(2))->Character1)->ID, "CHR2");

    // The slots close the gap: P2 moves from 2 to 1. Slot 2 now belongs to P3, who has written
    // nothing.
    Member(0).client.Leave();
    Pass(200ms);
    EXPECT_EQ(ReadCharacter(ReadLobbyTeamMember(Slot(1))->Character1)->ID, "CHR2");
    EXPECT_EQ(Slot(2), "");
    // Number 4 is P3. With number 2 gone, those left are 1, 3 and 4, which puts him at index 2.
    EXPECT_EQ(HomeHelper::GetPlayerIndex(4), 2);
    // A team has slots 0 to 3. An index just outside on either side must do no harm.
    Session().SetTeamMember({}, 4);
    Session().SetTeamMember({}, -1);
}

TEST_F(Team, ObeysItsHostAlone)
{
    Gather(false);
    std::vector<int> events, seconds;
    std::vector<std::string> scenes;
    Session()
        .OnReceiveEvent()
        .Subscribe([&](const Session::Event& event) { events.push_back(event.Code); })
        .AddTo(life);
    Session().OnNotifyMatchingTime().Subscribe([&](int left) { seconds.push_back(left); }).AddTo(life);
    Session().OnReceiveChangeSceneRequest().Subscribe([&](const std::string& s) { scenes.push_back(s); }).AddTo(life);
    auto& host = Member(0).client;
    auto& guest = Member(1).client;
    const auto start = [&](engine::net::RoomClient& who) {
        who.Raise(4, 0, Receivers::All);
        Pass(200ms);
    };

    // Five messages that must not get through: two from a guest, a scene that isn't accepted, a
    // time that is no number, and a start before the quest has begun.
    guest.Raise(6, 3, Receivers::All);
    guest.Raise(1, "Home", Receivers::All);
    host.Raise(1, "Secrets", Receivers::All);
    host.Raise(6, "soon", Receivers::All);
    start(host);  // nothing has started
    EXPECT_THAT(events, IsEmpty());

    host.Raise(6, 30, Receivers::All);
    host.Raise(1, "Home", Receivers::All);
    host.ChangeRoom({{"IsQuestStart", true}});
    // A guest's start is ignored, and of the host's two the second one is too: one start for each
    // time the property is set.
    start(guest);
    start(host);
    start(host);
    EXPECT_THAT(events, ElementsAre(6, 1, 4));
    EXPECT_THAT(seconds, ElementsAre(30));
    EXPECT_THAT(scenes, ElementsAre("Home"));

    // Going to false and back to true allows one more start.
    host.ChangeRoom({{"IsQuestStart", false}});
    host.ChangeRoom({{"IsQuestStart", true}});
    start(host);
    EXPECT_THAT(events, ElementsAre(6, 1, 4, 4)) << "a team plays again";
    // The game is a guest here, so its own attempts to give orders report false.
    EXPECT_FALSE(Session().SetSessionProperty({{"QUEST_ID", "QST9"}}));
    EXPECT_FALSE(Session().NotifyMatchingTime(1));
}

TEST_F(Team, EndsWithItsHost)
{
    Gather(false);
    std::vector<Session::DestroyCause> causes;
    Session().OnDestroySession().Subscribe([&](Session::DestroyCause cause) { causes.push_back(cause); }).AddTo(life);
    // The quest is running when the host goes, so the team ends instead of passing to another
    // member.
    Member(0).client.ChangeRoom({{"IsQuestStart", true}});
    Pass(200ms);
    Member(0).client.Leave();
    Pass(200ms);
    EXPECT_THAT(causes, ElementsAre(Session::DestroyCause::LeftHost));
    EXPECT_EQ(Manager().CurrentSession().Value(), nullptr);
    EXPECT_TRUE(Manager().IsHostDisconnect());
    // Asking takes the answer away: the first call gives true once, the next one false.
    EXPECT_FALSE(Manager().IsHostDisconnect());
}

TEST_F(Team, WhoeverLeavesItHearsOfThatAlsoWhenTheHostLeavesFirst)
{
    Gather(false);
    Member(0).client.ChangeRoom({{"IsQuestStart", true}});
    Pass(200ms);
    std::vector<Session::DestroyCause> causes;
    Session().OnDestroySession().Subscribe([&](Session::DestroyCause cause) { causes.push_back(cause); }).AddTo(life);
    bool hasLeft = false;
    // Both leave with no time in between, so the host's departure arrives while the game's own
    // request is under way. That request must still be answered, and its cause is the one
    // reported, once.
    Member(0).client.Leave();
    Manager()
        .LeaveSession(Session::DestroyCause::LeftSelf)
        .Subscribe([&](const SessionPtr&) { hasLeft = true; })
        .AddTo(life);
    Pass(200ms);
    EXPECT_TRUE(hasLeft);
    EXPECT_THAT(causes, ElementsAre(Session::DestroyCause::LeftSelf));

    Run(Manager().CreateTeamSession({"NEXT"}));
    EXPECT_FALSE(Manager().IsHostDisconnect()) << "that was another room";
}

TEST_F(Team, IsHiddenAndClosedAtOnce)
{
    Gather(true);
    // Two changes before any time passes: the second must not undo the first with an old value.
    Session().SetIsVisible(false);
    Session().SetIsOpen(false);
    Pass(200ms);
    EXPECT_FALSE(Session().IsVisible());
    EXPECT_FALSE(Session().IsOpen());
}

TEST_F(Team, KeepsThePlaceOfWhoLooksAwayForAMoment)
{
    Gather(true);
    Engine().pauseChanged.OnNext(true);
    // Moves the room service alone, while the paused game does nothing. The place is still kept
    // after 4.5 and given up by 5.5; the game is number 1.
    rooms.Pass(4.5);
    EXPECT_FALSE(Member(0).Heard("1 leaves"));
    rooms.Pass(1);
    EXPECT_TRUE(Member(0).Heard("1 leaves"));
}

TEST_F(Team, TellsWhatItsMembersWish)
{
    Gather(false);
    const auto first = Session().Members().Find(1);
    // P1 has written none of these properties yet, so the checks show what holds for missing ones.
    EXPECT_TRUE(first->IsMatching().Value());
    EXPECT_EQ(first->HopedLimitType().Value(), MatchmakeLimitType::One);
    EXPECT_FALSE(first->PlayerDetail().HasValue());
    // Good and bad values mixed. The limit 2 is read as Three, since One is zero; the broken name
    // gives a detail with an empty name, and 99 is no state and counts as NotReady.
    Member(0).client.ChangeSelf(
        {{"LimitType", 2}, {"IsMatching", false}, {"name", "{"}, {"1", "Home"}, {"IsReady", 99}});
    Member(1).client.ChangeSelf({{"LimitType", "many"}});
    const auto complain = [&] { Member(2).client.Raise(5, Session::ErrorCause::QuestLocked, Receivers::All); };
    // Raised twice and subscribed to afterwards, which is early enough because nothing arrives
    // before the next Pass.
    complain();
    complain();
    std::vector<std::string> errors;
    Session().OnError().Subscribe([&](const auto& error) { errors.push_back(error.Member->UserID()); }).AddTo(life);
    Pass(200ms);
    EXPECT_EQ(Session().LimitType().Value(), MatchmakeLimitType::Three);
    EXPECT_FALSE(first->IsMatching().Value());
    EXPECT_EQ(first->PlayerDetail().Value().Name, "");
    EXPECT_EQ(first->CurrentScene().Value(), "Home");
    EXPECT_EQ(first->CurrentReadyState().Value(), ReadyState::NotReady);
    EXPECT_THAT(errors, ElementsAre("P3")) << "once";
    // Another quest makes room for a new complaint by the same member.
    Member(0).client.ChangeRoom({{"QUEST_ID", "QST2"}});
    Pass(200ms);
    complain();
    Pass(200ms);
    EXPECT_THAT(errors, ElementsAre("P3", "P3"));
}

TEST_F(Team, ChangesTheSceneWhileItsMessagesWait)
{
    Gather(false);
    int events = 0;
    Session().OnReceiveEvent().Subscribe([&](const Session::Event&) { ++events; }).AddTo(life);
    std::string scene;
    Session().LoadSceneAsync("Home").Subscribe([&](Unit) { scene = World().ActiveScene().Name(); }).AddTo(life);
    // Raised while the scene is loading. The event has to wait for the end of that and must not be
    // lost.
    Member(0).client.Raise(2, 0, Receivers::All);
    Pass(1s);
    EXPECT_EQ(scene, "Home");
    EXPECT_EQ(events, 1);
    // The game is number 4 here, and its new scene is visible to the host.
    EXPECT_EQ(TextUnder("1", Member(0).client.CurrentRoom()->Find(4)->Properties), "Home");
    // The failed load must also release the waiting messages, which the next event checks.
    EXPECT_THROW(Run(Session().LoadSceneAsync("Nowhere")), IOException);
    Member(0).client.Raise(2, 0, Receivers::All);
    Pass(200ms);
    EXPECT_EQ(events, 2) << "a scene that can't be loaded holds nothing back";
}

TEST_F(Team, ARoomThatGathersGoesOnUnderItsNewHost)
{
    auto& first = Join("P1");
    // A room for matchmaking, not a team, with the version and quest the game will search for.
    first.Create({"", "", 4, true, {{"C0", "1.0.0"}, {"QUEST_ID", "QST1"}}, {"C0", "QUEST_ID"}, {}});
    Pass(200ms);
    Run(Manager().MatchmakeSession({"QST1"}, MatchmakeSettings::CreateRandomMatchmake()));
    EXPECT_FALSE(Manager().IsHost().Value());
    first.Leave();
    Pass(200ms);
    EXPECT_TRUE(Manager().IsHost().Value());
    // The same call returns false for a guest; here it shows that the game has taken over the
    // rights of the host.
    EXPECT_TRUE(Session().SetSessionProperty({{"QUEST_ID", "QST1"}}));
    // The first slot, which was P1's, is now written by the game with its own player.
    EXPECT_EQ(ReadPlayerDetail(ReadLobbyTeamMember(Slot(0))->PlayerName)->ID, "P0");
    Session().CancelMatchmake();
    Pass(200ms);
    EXPECT_EQ(Manager().CurrentSession().Value(), nullptr) << "no team: everybody goes";
}
