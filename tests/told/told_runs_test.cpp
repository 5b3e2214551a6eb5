/*
 * Plays whole quests through tools::Play, one for each row of the table at the end, and lets a
 * RunTeller for each member look on. A row settles what may differ between runs: the quest, the
 * seed, the way of playing and the party that Masters makes. Within a run, a member's game is
 * first made ready once, then a lesson is closed if one is open, and then the teller looks. The
 * test body expects nothing by itself, so its verdict rests on Play and the tellers.
 */
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "engine/ui/button.h"
#include "game/quest/quest_helper.h"
#include "game/state/gv.h"
#include "tests/told/run_teller.h"
#include "tools/runner/quest_run.h"

using namespace Orvane;

namespace {

// The name becomes part of the test's name and is handed to the teller as well, so it must be
// unique and may hold just letters, digits and underscores.
struct ToldRun {
    const char* name;
    tools::QuestRun run;
    bool isFilmed = false;  // one in each landscape
};
// GoogleTest finds this by the type of its argument and prints the name of a failed run instead of
// its bytes.
void PrintTo(const ToldRun& run, std::ostream* out) { *out << run.name; }

// Heroes who have learnt all that they can.
using Heroes = std::array<const char*, 3>;
constexpr Heroes Winds{"CHR1072001", "CHR2069001", "CHR2070003"};
constexpr Heroes Lights{"CHR2068004", "CHR2067005", "CHR3066002"};
constexpr Heroes Elders{"CHR3065003", "CHR3064004", "CHR3043005"};

// Goes into BonusATK and BonusHP of all three heroes alike; a negative number takes away.
struct Extra {
    int attack = 0, life = 0;
};
constexpr Extra Hardy{0, 20000};  // so that all may happen to them
constexpr Extra Frail{0, -700};
constexpr Extra Softies{-130, 60000};  // who hardly scratch anybody either

// Returns the heroes in the order of the ids, so that front() of Masters(Lights, 10) is
// CHR2068004. Just the level and the extras differ from party to party; the other growth is fixed
// here, and changing it changes the runs of most rows.
std::vector<OwnedCharacter> Masters(const Heroes& ids, int level, const Extra& extra = {})
{
    std::vector<OwnedCharacter> party;
    for (const char* id : ids) {
        auto hero = std::make_shared<UserCharacter>();
        hero->ID = id;
        hero->LV = level;
        hero->Evolution = gv::Max_Evolve;
        hero->ActionLV = 3;
        hero->PassiveLV = {2, 3, 1};
        hero->BossLV = 2;
        hero->BonusATK = extra.attack;
        hero->BonusHP = extra.life;
        hero->PlayerChangeCT = 45000;
        hero->ActionSkillCT = 210000;
        party.push_back(std::move(hero));
    }
    return party;
}

// What a player has who sets out from the menus, with a friend's hero beside his own.
void GetReady(const tools::QuestRun& run)
{
    QuestHelper::SelectQuest(gv::Instance().SelectedQuest);  // and its event
    // The friend is the same hero in each run, at level 10 and without extras, even where the
    // party itself is made of Lights.
    gv::Instance().SelectAssistData.UserCharacter = Masters(Lights, 10).front();
    if (run.quest == "QST1000001") gv::Instance().CurrentUser.Status.TutorialStep = TutorialStep::Run;
}

// Lessons wait until they have been read.
void CloseLesson()
{
    const auto button = engine::World::Current().FindByName("ImageInfoWindow/CloseButton");
    // Clicks at frames 120, 240 and so on: a lesson that opens at frame 130 stays until 240. The
    // button is looked up anew each time, since the window comes and goes.
    if (button && engine::Time().frame % 120 == 0) button->Get<engine::Button>()->Click();
}

// Each adds something that the others lack: a boss, heroes with other skills, a kind of quest, an end.
class ToldRuns : public testing::TestWithParam<ToldRun> {};

}

TEST_P(ToldRuns, GoAsTheyWentBefore)
{
    const std::string name = GetParam().name;
    // A copy, because the parameter is const and the time after the end is the same for all rows.
    auto run = GetParam().run;
    run.after = 12;  // until all has been told
    std::vector<std::unique_ptr<RunTeller>> tellers;
    for (int i = 1; i <= run.members; ++i) {
        // Names count from 1, but the tellers are indexed from 0: "kaerazu" with two members gets
        // "kaerazu" and "kaerazu_2", and just the first of them may be filmed.
        tellers.push_back(std::make_unique<RunTeller>(i == 1 ? name : engine::Format("{0}_{1}", name, i),
                                                      i == 1 && GetParam().isFilmed));
    }
    // The members whose game has been made ready; insert tells by its second value whether one is
    // new.
    std::set<std::size_t> ready;
    tools::Play(run, {.eachGame = [&](std::size_t member) {
                    // The quest is asked for first: as long as none is selected, the member isn't
                    // noted and gets another chance at the next call. Swapped, the first call
                    // would use up the chance and GetReady might never run.
                    if (gv::Instance().SelectedQuest && ready.insert(member).second) GetReady(run);
                    CloseLesson();
                    tellers[member]->Look();
                }});
}

// The prefix is empty and the lambda gives the row's name, so a single run can be picked as
// ToldRuns.GoAsTheyWentBefore/tower. Rows without a party leave that field of QuestRun at its
// default, and those without a skill do likewise.
INSTANTIATE_TEST_SUITE_P(
    , ToldRuns,
    testing::Values(
        ToldRun{"tutorial", {.quest = "QST1000001", .seed = 1}},
        ToldRun{"gorobe", {.quest = "QST1001002", .skill = "child", .seed = 5}, true},
        ToldRun{"nobody_plays", {.quest = "QST1001001", .skill = "idle", .seed = 5}},
        ToldRun{
            "shunshun", {.quest = "QST1001004", .skill = "child", .seed = 6, .party = Masters(Winds, 1, Hardy)}, true},
        ToldRun{"kitamuki", {.quest = "QST1001005", .skill = "child", .seed = 7, .party = Masters(Lights, 2)}, true},
        ToldRun{
            "byuudou", {.quest = "QST1001008", .skill = "child", .seed = 7, .party = Masters(Winds, 5, Hardy)}, true},
        ToldRun{"hyakusoku",
                {.quest = "QST5001016", .skill = "child", .seed = 6, .party = Masters(Lights, 6, Hardy)},
                true},
        ToldRun{"out_of_time",
                {.quest = "QST5001018", .skill = "child", .seed = 5, .party = Masters(Elders, 1, Softies)}},
        ToldRun{"fallen", {.quest = "QST1001009", .skill = "child", .seed = 7, .party = Masters(Elders, 1, Frail)}},
        ToldRun{"kaerazu",
                {.quest = "QST5001008", .members = 2, .seed = 5, .party = Masters(Winds, 7), .delay = 0.05},
                true},
        ToldRun{"challenges", {.quest = "QST6002002", .skill = "child", .seed = 6, .party = Masters(Winds, 2)}},
        ToldRun{"event_boss", {.quest = "QST6001001", .seed = 5, .party = Masters(Elders, 7)}},
        ToldRun{"treasure_hunt", {.quest = "QST6003001", .members = 2, .seed = 5, .party = Masters(Elders, 7)}},
        ToldRun{"tower", {.quest = "QST6004203", .skill = "child", .seed = 5, .party = Masters(Lights, 20, Hardy)}}),
    [](const auto& info) { return std::string(info.param.name); });
