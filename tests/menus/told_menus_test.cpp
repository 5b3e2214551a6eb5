#include "engine/app/open_address.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "service/game/player.h"
#include "tests/ingame/on_the_road.h"
#include "tests/menus/walker.h"

using namespace Orvane;

namespace {

// Somebody who goes somewhere from home and tries everything there. He stands where a little more or less would show
// something else.
struct Visit {
    std::string Name;
    double Hours = 0;                             // since he was there last
    std::vector<std::string> Way;                 // what he taps to get there
    bool IsShort = false;                         // and that is all
    std::vector<std::string> Again;               // and from home once more, where what he tries leads him back there
    std::vector<std::string> Others;              // menus behind that one which he tries, too
    std::vector<std::vector<std::string>> Drags;  // what he takes there, and where he puts it
    engine::Json Player;                          // what he has besides a new player's things
    std::vector<std::string> Follows, Followers;
};
FIELDS(Visit, Name, Hours, Way, IsShort, Again, Others, Drags, Player, Follows, Followers)

void PrintTo(const Visit& visit, std::ostream* out) { *out << visit.Name; }

std::vector<Visit> Visits()
{
    const auto file = "tests/menus/players.json";
    return engine::FromJson<std::vector<Visit>>(engine::ReadFile(file), file);
}

class AtTheTitle : public OnTheRoad {
protected:
    AtTheTitle() : OnTheRoad(true)
    {
        engine::SetAddressOpener([](const std::string&) {});  // whether there is a browser here or not
        stage->hand.Press("escape");
        stage->hand.Tap("Yes");
        stage->hand.WaitFor("TapToStart");
    }
};

class Told : public AtTheTitle, public testing::WithParamInterface<Visit> {
protected:
    // As one who has come so far by himself.
    void ComeBackAs(const Visit& visit)
    {
        const auto id = State().CurrentUser.UserID();
        service::Database database(DatabaseIn(folder.path));
        service::PlayerStore players(database);
        auto player = players.Load(id);
        if (visit.Player.IsObject()) {
            engine::ReadJson(visit.Player, visit.Name, engine::TypeOf<service::Player>(), &*player);
        }
        players.Save(*player);
        const auto now = testTime.AddHours(9);
        for (double hours = 0.5; const auto& other : visit.Follows) {  // each was there longer ago
            players.Follow(id, other, now);
            auto friendly = players.Load(other);
            friendly->Notes.LastCall = now.AddHours(-hours);
            players.Save(*friendly);
            hours += 23.5;
        }
        for (const auto& other : visit.Followers) players.Follow(other, id, now);
        testTime = testTime.AddHours(visit.Hours);
        stage->hand.Tap("TapToStart", 20);
        stage->hand.WaitFor("Menu_Home");
    }
};

}

TEST_F(AtTheTitle, IsToldAsBefore)
{
    Walker walker(stage->hand, "menus/title");
    walker.Look("title");
    walker.TryEverything();
}

TEST_P(Told, AsBefore)
{
    const auto& visit = GetParam();
    ComeBackAs(visit);
    Walker walker(stage->hand, "menus/" + visit.Name);
    // Home is told by those who stay there, so that what changes at home changes no other record.
    visit.Way.empty() ? walker.Look("home") : walker.Arrive();
    for (int round = 0; round < 5; ++round) {
        for (const auto& door : round == 0 ? visit.Way : visit.Again) walker.Tap(door);
        for (const auto& drag : visit.Drags) walker.Drag(drag.at(0), drag.at(1));
        if (visit.IsShort || walker.TryEverything({visit.Others.begin(), visit.Others.end()}) || visit.Again.empty())
            break;
    }
}

INSTANTIATE_TEST_SUITE_P(Menus, Told, testing::ValuesIn(Visits()), [](const auto& one) { return one.param.Name; });
