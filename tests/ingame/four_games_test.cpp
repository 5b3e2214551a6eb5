/*
 * Plays quests with four games at once and checks that they agree on the start, the score and the
 * result, and that the others go on when one is lost. A test searches for a quest, lets time pass
 * until a condition holds, acts in one game through As, and then reads the outcome in the games
 * through AsAll. Find(true) picks the host's game, Find(false) another's. Singletons such as
 * gv::Instance() and Coordinator() belong to the game whose turn it is, so they are read inside
 * these callbacks and conditions. The parameterized suites repeat one course of events for several
 * quests, ends or moments.
 */
#include <cmath>
#include <set>

#include "game/player/character.h"
#include "game/result/quest_result_params.h"
#include "game/run/stage_timer.h"
#include "tests/ingame/four_games.h"

using namespace Orvane;
using tools::Hand;

namespace {

// IsThere is asked first, so that the coordinator isn't touched in a game for which it says no.
bool HasFinished() { return IsThere() && Coordinator().IsAllCompleted.Value(); }

// The state alone isn't enough: it counts only while the rush itself is on.
bool IsInRush(AlloutRushState state)
{
    const auto& rush = AlloutDirection::Instance();
    return rush.IsRush() && rush.GetRushState() == state;
}

// ---- However a run ends, all of them read the same ----

struct End {
    const char* quest;
    const char* how;
    void (*cause)() = {};  // as the host sees it; none: they win
};
// GoogleTest finds this by the namespace of End and names a failing case with it; otherwise it
// would print the bytes of the struct.
void PrintTo(const End& end, std::ostream* out) { *out << end.quest << " " << end.how; }

class AnyQuest : public FourGames, public testing::WithParamInterface<End> {};

}

TEST_P(AnyQuest, EndsForAllFourWithOneResult)
{
    const auto& [quest, how, cause] = GetParam();
    SearchFor(quest);
    Await(&IsRunning);
    // Only the host meets the cause. The other three have to learn of the end from him, which is
    // what the checks below compare.
    if (cause) As(Find(true), [&](Hand&) { cause(); });
    const auto isResult = [] { return bool(World::Current().FindByName("ResultMenu")); };
    // Nobody may be helped to win once there is a cause, so this only waits. Without one, the
    // games are played to victory.
    cause ? Await(isResult) : WinUntil(isResult);
    AsAll([&](Hand&) {
        const auto& result = *gv::Instance().QuestResultParam;
        EXPECT_EQ(result.Quest->ID, quest);
        EXPECT_EQ(result.IsClear, !cause);
        EXPECT_EQ(result.Participants.size(), 4u);
        // A bool compares as 0 or 1 here: a won quest is counted exactly once, a lost one not at
        // all.
        EXPECT_EQ(gv::Instance().CurrentUser.Quest.QuestRecords[quest].ClearCount, !cause);
    });
}

namespace {

void Fall() { Coordinator().Events.DamageEvent.OnNext({.Damage = 10'000'000}); }
void RunOutOfTime() { Coordinator().StageTimer().SetupTimer(0.5f, true); }

}
// One for each way in which runs are counted, and each end.
INSTANTIATE_TEST_SUITE_P(All, AnyQuest,
                         testing::Values(End{"QST5001011", "won"}, End{"QST6001001", "won"}, End{"QST6002001", "won"},
                                         End{"QST6003001", "won"}, End{"QST6004101", "won"},
                                         End{"QST3001001", "lost", Fall}, End{"QST6001001", "lost", Fall},
                                         End{"QST6004101", "out of time", RunOutOfTime}));

// Also those whom the host's course reaches late.
TEST_F(FourGames, StandSideBySideAtTheStart)
{
    SearchFor("QST3001001");
    rooms.Network().SetDelay(0.15);
    Await(&IsRunning);
    AsAll([](Hand&) {
        std::set<int> places;
        for (const auto& player : Coordinator().Players()) {
            // Places are compared in tenths: 1.21 and 1.23 both become 12 and count as the same
            // place.
            places.insert(static_cast<int>(std::lround(player->Place().WorldPosition().x * 10)));
        }
        // A set drops duplicates, so two players in one place, or a missing one, leave fewer than
        // four.
        EXPECT_EQ(places.size(), 4u);
    });
}

TEST_F(FourGames, ScoreForWhateverOneOfThemFells)
{
    SearchFor("QST6004101");
    Await(&IsRunning);
    // This condition also acts. When it is asked in the host's game, it fells the first enemy
    // there; in the others it only looks for the score in their own tallies.
    const auto scoresForIt = [] {
        const auto enemies = EnemyManager::Instance().EnemyList();
        if (IsHost() && !enemies.empty()) enemies[0]->ForceDamage(enemies[0]->GetMaxHP());
        return std::ranges::any_of(Coordinator().Tallies.AddScoreLog, [](const auto& score) {
            return score.Cause == InGameEvents::AddScoreCause::DefeatEnemy;
        });
    };
    Await(scoresForIt, 20);
}

// Word that all stand still for the rush is late, too.
TEST_F(FourGames, StandBeforeTheBossInARushHoweverFarTheyAre)
{
    SearchFor("QST6004101");
    rooms.Network().SetDelay(0.3);
    WinUntil([] { return IsInRush(AlloutRushState::Rush); });
    AsAll([](Hand&) {
        const float boss = EnemyManager::Instance().Target.Value()->Place().WorldPosition().z;
        for (const auto& player : Coordinator().Players()) {
            // More than one unit short of him: with the boss at 50, a player at 48.9 passes and
            // one at 49 doesn't.
            EXPECT_LT(player->CurrentCharacter().Place().WorldPosition().z, boss - 1);
        }
    });
}

// He stays in the room, and looks at his result.
TEST_F(FourGames, GoOnWithoutWhoGivesUp)
{
    SearchFor("QST6003001");
    Await(&IsRunning);
    // The clock leads to the button, and the button to a question, so the three taps need this
    // order.
    As(Find(false), [](Hand& hand) {
        hand.Tap("Display/Clock");
        hand.Tap("GiveUpButton");
        hand.Tap("MessageBox/Yes");
    });
    WinUntil([] { return bool(World::Current().FindByName("ResultMenu")); });
    int winners = 0;
    AsAll([&](Hand&) {
        const auto& result = *gv::Instance().QuestResultParam;
        // Each cleared result adds one. The game of him who gave up is read too, and must add
        // nothing.
        winners += result.IsClear;
        if (result.IsClear) EXPECT_EQ(result.Participants.size(), 3u);
    });
    EXPECT_EQ(winners, 3);
}

// ---- Somebody is lost on the way ----

namespace {

// A point in the run at which somebody is lost. hasCome is a plain function pointer, so the
// lambdas below can't capture anything; isWon tells whether the victory already counts by then.
struct Moment {
    const char* name;
    bool (*hasCome)();
    bool isWon = false;
};
void PrintTo(const Moment& moment, std::ostream* out) { *out << moment.name; }

const Moment loading{"loading", &IsThere};
const Moment start{"the start", [] { return IsThere() && Coordinator().IsInitialized.Value(); }};
const Moment way{"the way", &IsRunning};
const Moment entry{"the boss's entry", [] { return IsThere() && Coordinator().IsShowBossStartUI().Value(); }};
const Moment leap{"the leap at him", [] { return IsInRush(AlloutRushState::Start); }};
const Moment rush{"the rush", [] { return IsInRush(AlloutRushState::Rush); }};
const Moment blow{"the last blow", [] { return IsInRush(AlloutRushState::Finish); }};
const Moment treasure{"the treasure", [] { return IsThere() && Coordinator().Acts().size() == 3; }, true};
const Moment victory{"the victory", &HasFinished, true};

class Lost : public FourGames, public testing::WithParamInterface<Moment> {
protected:
    // On a treasure hunt, which has every kind of act.
    void Lose(bool isHost)
    {
        SearchFor("QST6003001");
        WinUntil(GetParam().hasCome);
        isHost ? Quit(Find(true)) : Freeze(Find(false));  // who falls silent is missed later than who is gone
    }
};

using LostHost = Lost;
using LostMember = Lost;

}

// Who had already won sees what it has brought, and goes home from there.
TEST_P(LostHost, LeavesTheOthersAtHomeWithWhatIsTheirs)
{
    Lose(true);
    AsAll([](Hand& hand) {
        // The message comes before everything else, and must be closed before the result or the
        // menu can be reached.
        hand.Expect("ホストとの通信が切断されました", "MessageBox/Message");
        hand.Tap("MessageBox/OK");
        if (GetParam().isWon) {
            hand.WaitFor("ResultMenu");
            // Three or four: the lost host may still be among them or not.
            EXPECT_GE(gv::Instance().QuestResultParam->Participants.size(), 3u);
            TurnPages(hand);
        }
        hand.WaitFor(GetParam().isWon ? "Menu_TreasureHunter" : "Menu_Home");
        EXPECT_FALSE(SessionManager::Instance().CurrentSession().Value());
        // Compared as 0 or 1, so the victory is neither lost nor counted twice.
        EXPECT_EQ(gv::Instance().CurrentUser.Quest.QuestRecords["QST6003001"].ClearCount, GetParam().isWon);
        EXPECT_EQ(gv::Instance().QuestResultParam->IsClear, GetParam().isWon);
    });
}
INSTANTIATE_TEST_SUITE_P(Since, LostHost,
                         testing::Values(loading, start, way, entry, leap, rush, blow, treasure, victory));

TEST_P(LostMember, HoldsNobodyUp)
{
    Lose(false);
    WinUntil([] { return bool(World::Current().FindByName("ResultMenu")); });
    AsAll([](Hand&) { EXPECT_TRUE(gv::Instance().QuestResultParam->IsClear); });
}
INSTANTIATE_TEST_SUITE_P(Since, LostMember, testing::Values(loading, start, leap, rush, treasure));

// The same at any time from the search to the result. It takes minutes.
TEST_F(FourGames, DISABLED_StandAtHomeWheneverTheirHostIsLost)
{
    // The scene alone doesn't prove it, as a window, a message or a block on input may still lie
    // over it.
    const auto isHome = [] {
        const auto& world = World::Current();
        return world.ActiveScene().Name() == "Home" && !world.FindByName("MatchingWindow") &&
               !world.FindByName("MessageBox") && !world.FindByName("RaycastBlock");
    };
    // Tries 0.25, 1.25 and so on up to 79.25 seconds, 80 runs in all.
    for (double at = 0.25; at < 80; at += 1) {
        SCOPED_TRACE(at);
        SearchFor("QST6003001");
        // Goes frame by frame, with each game playing to win, so that the host is lost this many
        // seconds after the search.
        for (double left = at; left > 0; left -= frame) {
            Frame();
            AsAll([](Hand&) { Win(); });
        }
        Quit(Find(true));
        AsAll([&](Hand& hand) {
            // Home has to last for two seconds, four turns of 0.5 in a row. A tap on a message or
            // a result, or anything that covers home, starts the count again, so a late message
            // isn't overlooked.
            double calm = 0;
            for (double left = 120; left > 0 && calm < 2; left -= 0.5) {
                const bool reads = hand.TryTap("MessageBox/OK") || hand.TryTap("ResultMenu/NextButton");
                hand.Wait(0.5);
                Win();
                calm = !reads && isHome() ? calm + 0.5 : 0;
            }
            EXPECT_TRUE(isHome());
            EXPECT_FALSE(SessionManager::Instance().CurrentSession().Value());
        });
        // One game is gone after each turn, so the next begins with four new ones.
        QuitAll();
        Gather(4);
    }
}

// He tells them that he has come, and no more. After a minute his own game gives up.
TEST_F(FourGames, RunWithoutWhoNeverFinishesLoading)
{
    SearchFor("QST3001001");
    Await(&IsThere);
    const auto slow = Find(false);
    // Without the object of InGame his loading gets no further, while the rest of his game and his
    // connection go on.
    As(slow, [](Hand&) { World::Current().Find<InGame>()->Self().Destroy(); });
    Pass(62);
    As(slow, [](Hand&) { SessionManager::Instance().StartLeaving(Session::DestroyCause::LeftSelf); });
    // A second for his leaving to reach the others, before he falls silent.
    Pass(1);
    Freeze(slow);
    AsAll([](Hand& hand) {
        hand.WaitFor("Display/Clock");
        EXPECT_EQ(Coordinator().Players().size(), 3u);
    });
}

// Who is refused at the door, and doesn't even read why.
TEST_F(FourGames, RunWithoutWhomTheServicesRefuse)
{
    SearchFor("QST3001001");
    const auto refused = Find(false);
    As(refused, [&](Hand& hand) {
        // The ID is read in his own game, where CurrentUser is he.
        services->Trouble.BannedPlayers.insert(gv::Instance().CurrentUser.UserID());
        hand.WaitFor("MessageBox", 20);
    });
    // Goes through the games by hand: the refused one still runs, and AsAll would wait there for a
    // clock that doesn't come.
    for (std::size_t who = 0; who < players.size(); ++who) {
        if (who == refused) continue;
        As(who, [](Hand& hand) {
            hand.WaitFor("Display/Clock", 10);
            EXPECT_EQ(Coordinator().Players().size(), 3u);
        });
    }
}
