/*
 * Leads the telling of a run, frame by frame. Look() puts the sound listener into the world, waits
 * until the player's party is ready, then turns the diary's page and lets the parts for parties,
 * enemies, attacks and screen compare in turn. What comes as an event is subscribed to once, on
 * the first counted frame. Sums of moves, effects and sounds gather on the way and are told by the
 * destructor.
 */
#include "tests/told/run_teller.h"

#include "engine/animation/particle_system.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/object/world.h"
#include "engine/scenery/world_figure.h"
#include "engine/web/http.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/enemy.h"
#include "game/player/player_controller.h"
#include "game/result/quest_result_params.h"
#include "game/run/in_game_loader.h"
#include "game/run/run_coordinator.h"
#include "game/state/gv.h"

using namespace Orvane;
using engine::Format;
using engine::Unit;

namespace {

RunCoordinator& Run() { return RunCoordinator::Instance(); }

const std::string& NameOf(const std::string& enemy) { return Run().Loader().Enemies().at(enemy)->Name; }

// "CHR1008001:back" is チリリ's back.
std::string WhoIs(const std::string& figure)
{
    // Cuts at the first ':' or '_'; without either the whole text is the ID. For "CHR1008001:back"
    // the name replaces the first ten characters and ":back" stays.
    const auto id = figure.substr(0, figure.find_first_of(":_"));
    const auto name = id.starts_with("CHR")   ? MasterLoader::GetMaster<Models::Character>(id)->Name
                      : id.starts_with("EMY") ? MasterLoader::GetMaster<Models::Enemy>(id)->Name
                                              : id;
    return name + figure.substr(id.size());
}

// A line for each of its fields.
std::string Laid(const std::string& json)
{
    std::string all;
    for (int depth = 0; const char c : json) {
        depth += (c == '{' || c == '[') - (c == '}' || c == ']');
        all += c;
        // Commas break the line at depth 0 and 1 only: {"a":1,"b":[2,3]} is broken after the 1,
        // while the inner list stays on one line.
        if (c == ',' && depth < 2) all += "\n";
    }
    return all;
}

std::string CauseOf(const InGameEvents::AddScoreInfo& score)
{
    using Cause = InGameEvents::AddScoreCause;
    switch (score.Cause) {
        case Cause::DefeatEnemy:
            return NameOf(score.ID);
        case Cause::Rush:
            return "a rush";
        // Listen() filters coins out before it asks for a cause.
        case Cause::GetCoin:
            break;
        case Cause::SuccessLift:
            return "a throw";
    }
    return "nothing";
}

}

RunTeller::~RunTeller()
{
    // Comes first so that what is still on the screen gets its line, or its place among the
    // flashes, ahead of the sums.
    _screen.End();
    for (const auto& [figure, moves] : _moves) _diary.Tell(figure + " moved: " + Listed(moves));
    _diary.Tell("flew about: " + Listed(_effects));
    _diary.Tell("sounded: " + Listed(_sounds));
}

void RunTeller::Look()
{
    // Made on the first call, before the check for a ready party, as Listen() subscribes to its
    // music.
    if (!_ear) _ear = engine::World::Current().NewEntity("RunEar").Add<RunEar>();
    // Stands before the check for a run, so that the result is told even when the run is already
    // gone. Afterwards _isOver ends each look early.
    if (!_isOver && gv::Instance().QuestResultParam) TellResult();
    const auto run = RunCoordinator::TryInstance();
    if (_isOver || !run || !run->MyPlayer() || !run->MyPlayer()->IsReady()) return;
    // Frames count from here, so time 0 is the first look with a ready party and loading doesn't
    // shift the times.
    _diary.TurnPage();
    if (_diary.Frame() == 0) Listen();
    _parties.Look();
    _enemies.Look();
    _attacks.Look();
    LookAtPurse();
    LookAtWorld();
    // Copied each frame so that the destructor can list the sounds without the ear.
    _sounds = _ear->Effects;
    // At 60 frames a second the screen is looked at every 0.25 s and the place told every 10 s.
    // Pictures are taken at 5 s, 45 s, 85 s and so on.
    if (_diary.Frame() % 15 == 0) _screen.Look();
    if (_diary.Frame() % 600 == 0) TellWhereItIs();
    if (_film && _diary.Frame() % 2400 == 300) _film->Shoot();
}

void RunTeller::Listen()
{
    auto& events = Run().Events;
    // Ties an event to a function that makes a line of its value. The subscription hangs on _life,
    // which is declared after the diary and so is destroyed before it. Listening twice would tell
    // everything twice.
    const auto hear = [this](const auto& event, auto told) {
        event.Subscribe([this, told](const auto& value) { _diary.Tell(told(value)); }).AddTo(_life);
    };
    hear(events.DamageEvent, [](const InGameEvents::DamageEventParam& hit) {
        return Format("{0}loses {1}{2}, {3} left", PartyNews::NameOf(*hit.Sender), hit.Damage,
                      hit.IsActiveKnockBack ? " and is thrown back" : "", Run().Hp.Value());
    });
    hear(_ear->Music, [](const std::string& name) { return "music: " + name; });
    // Coins would give a line each; LookAtPurse() sums them up instead.
    const auto isNoCoin = [](const auto& one) { return one.Cause != InGameEvents::AddScoreCause::GetCoin; };
    hear(events.AddScoreEvent.Filter(isNoCoin),
         [](const auto& one) { return Format("scores {0} for {1}", one.Score, CauseOf(one)); });
    hear(events.PassiveSkillEvent, [](const auto& skill) { return Format("\"{0}\" works", skill.Name); });
    hear(events.EventSkillEvent,
         [](const auto& skill) { return Format("\"{0}\" helps by {1}", skill.Name, skill.EffectValue); });
    hear(events.CaughtGimmickEvent, [](Unit) { return "runs into a danger of the course"; });
    hear(events.StartRushAttack, [](const auto&) { return "the rush begins"; });
    hear(events.EndRushAttack, [](Unit) { return "the rush is over"; });
    hear(events.OfferedEvent, [](float rest) { return Format("the boss gets scents: {0:F2}", rest); });
    hear(events.OnSetupBonusStage, [](float seconds) { return Format("{0:F0} s of treasure begin", seconds); });
    hear(Run().Tallies.OnMaterialDrop, [](const RunTallies::MaterialDrop& drop) {
        return Format("{0} drops {1} {2}", NameOf(drop.EnemyID), drop.Item->Value, drop.Item->ItemData->Name);
    });
    // Answers the game's requests to this address here, so that its reports land in the diary.
    engine::net::Serve("app://services", [this](const engine::net::HttpRequest& request, const std::string& path) {
        return engine::net::LocalReply{200, TakeReport(path, request.Body)};
    });
}

std::string RunTeller::TakeReport(const std::string& function, const std::string& report)
{
    // When the key isn't found, find gives npos and min makes it the length, so the content is
    // empty.
    const auto content = std::min(report.find("\"QuestData\""), report.size());  // who asks stands before it
    _diary.Tell("reports " + function + " " + Laid(report.substr(content)));
    return R"({"Version":"1.0"})";
}

// What the next scene gets.
void RunTeller::TellResult()
{
    const auto& result = *gv::Instance().QuestResultParam;
    std::string who;
    for (const auto& one : result.Participants) {
        who += Format("{0}{1}", who.empty() ? "" : "; ", one.Index);
        for (const auto& hero : one.Characters) who += " " + hero->Character()->Name;
    }
    _diary.Tell(Format("result: {0} in {1} s, {2} coins, {3} red ones, {4} of {5} challenges, by {6}",
                       result.IsClear ? "won" : "lost", result.ClearTime, result.NormalCoin, result.RedCoin,
                       result.ChallegneCount, result.ChallengeMax, who));
    _isOver = true;
}

// Coins come in rows: they are told when no more come.
void RunTeller::LookAtPurse()
{
    const auto& tallies = Run().Tallies;
    // A copy, so the entries added below don't touch the tallies.
    auto now = tallies.BoostItems;
    now["coins"] = tallies.CoinCount.Value();
    now["red coins"] = tallies.RedCoinCount.Value();
    now["small treasures"] = tallies.SmallItemCount.Value();
    now["medium treasures"] = tallies.MediumItemCount.Value();
    now["large treasures"] = tallies.LargeItemCount.Value();
    now["challenges met"] = Run().Events.ChallengeAchieveCount.Value();
    for (const auto& [what, is] : now) {
        auto& known = _purse[what];
        if (IsNews(known.is, is)) known.since = _diary.Now();
        // Every change restarts the wait of half a second. Coins going to 10, 11 and 12 at 3.0,
        // 3.1 and 3.2 s give one line, "12 coins", at about 3.7 s. Counts that stay 0 are never
        // told, as told starts at 0.
        if (_diary.Now() - known.since >= 0.5f && IsNews(known.told, is)) _diary.Tell(Format("{0} {1}", is, what));
    }
}

void RunTeller::LookAtWorld()
{
    const auto& world = engine::World::Current();
    for (const auto& figure : world.FindAll<engine::WorldFigure>(false)) {
        const auto& motion = figure->Motions().Name();
        // A figure without a motion keeps its last one in the notes, so the same motion after a
        // gap isn't counted again.
        if (motion.empty() || !IsNews(_motions[figure->Self().InstanceID()], motion)) continue;
        ++_moves[WhoIs(figure->Figure)][motion];
    }
    for (const auto& spray : world.FindAll<engine::ParticleSystem>(false)) {
        // IsNews also notes the stop, without which a second start of the same spray would not
        // count.
        if (IsNews(_sprays[spray->Self().InstanceID()], spray->IsPlaying()) && spray->IsPlaying()) {
            ++_effects[spray->Self().Name()];
        }
    }
}

void RunTeller::TellWhereItIs()
{
    const auto& run = Run();
    _diary.Tell(Format("at {0:F1} after {1:F1} s, life {2} of {3}{4}", run.BasePosition(), run.ElapsedTime(),
                       run.Hp.Value(), run.MaxHp.Value(), _screen.Numbers()));
}
