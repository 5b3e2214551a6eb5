/*
 * Plays a quest from a fixed seed and writes down its course, line by line with the time of the
 * run. Some lines come from events as they happen, the others from looks at the enemies, the party
 * and the labels on the screen. Look is called for each frame and hooks up the events on the first
 * one that finds the run ready, and the counts of the run's end close the record.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/object/world.h"
#include "engine/ui/label.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/run_finish.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "tests/support/record.h"
#include "tools/runner/quest_run.h"

using namespace Orvane;

namespace {

// Writes down what happens in a run, as one who stands beside the player sees it.
class Teller {
public:
    explicit Teller(const std::string& name) : _record(name) {}

    void Look()
    {
        // Frames before the run is ready are passed over and don't count in _frame, so the rhythm
        // below starts with the run itself.
        if (!RunCoordinator::TryInstance() || !RunCoordinator::Instance().IsInitialized.Value()) return;
        // The exchange gives back the old value, so Listen runs once. A second subscription would
        // write each event twice.
        if (!std::exchange(_isThere, true)) Listen();
        LookAtEnemies();
        // _frame is raised after this test, so the party is looked at on looks 1, 61, 121 and so
        // on. The next line sees the raised number and reads the screen on looks 600, 1200 and so
        // on.
        if (_frame++ % 60 == 0) LookAtParty();
        if (_frame % 600 == 0) Read();
    }
    // Needs a living coordinator, as the time comes from it. Look has made sure of that, but
    // whoever calls this directly must do so himself.
    void Tell(const std::string& what)
    {
        _record.Says(engine::Format("{0:F1} {1}", RunCoordinator::Instance().ElapsedTime(), what));
    }

private:
    void Listen()
    {
        // These callbacks write at the moment of the event, so within a frame their lines may
        // stand before those of the looks. They hold this object, which must therefore stay where
        // it is as long as they can be called.
        auto& events = RunCoordinator::Instance().Events;
        events.DamageEvent.Subscribe([this](const auto& hit) { Tell(engine::Format("hurt by {0}", hit.Damage)); })
            .AddTo(_life);
        events.AddScoreEvent
            .Subscribe([this](const auto& one) {
                Tell(engine::Format("score {0} for {1} {2}", one.Score, static_cast<int>(one.Cause), one.ID));
            })
            .AddTo(_life);
        events.PassiveSkillEvent
            .Subscribe([this](const auto& skill) {
                Tell(engine::Format("{0} of {1}: {2}", skill.Name, skill.CharacterID, skill.EffectValue));
            })
            .AddTo(_life);
        events.ActivateSkillEvent.Subscribe([this](Unit) { Tell("skill"); }).AddTo(_life);
        events.StartRushAttack.Subscribe([this](const auto&) { Tell("rush"); }).AddTo(_life);
        events.EndRushAttack.Subscribe([this](Unit) { Tell("rush is over"); }).AddTo(_life);
    }
    void LookAtEnemies()
    {
        // Built anew on each look, so an enemy who has left drops out without a line, and his ID
        // would be announced as new if it came back.
        std::map<std::int32_t, int> now;
        for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
            const auto id = enemy->View().ID();
            now[id] = enemy->HP();
            const auto before = _enemies.find(id);
            if (before == _enemies.end()) {
                Tell(engine::Format("{0} comes, {1}", enemy->Emy()->Name, enemy->HP()));
            } else if (before->second != enemy->HP()) {
                // The change comes first, then what is left: from 100 to 70 it says -30 and 70.
                Tell(engine::Format("{0} {1}: {2}", enemy->Emy()->Name, enemy->HP() - before->second, enemy->HP()));
            }
        }
        _enemies = std::move(now);
    }
    void LookAtParty()
    {
        const auto& run = RunCoordinator::Instance();
        const auto& party = *run.MyPlayer();
        const auto place = party.Place().WorldPosition();
        std::string line =
            engine::Format("at {0:F1}, lane {1}, {2:F1} high; life {3}, coins {4}", run.BasePosition(),
                           party.CurrentLaneIndex(), place.y, run.Hp.Value(), run.Tallies.CoinCount.Value());
        // Two numbers for each hero, in the order of the party: the wait for his skill and the
        // wait for a change to him, not for the leader alone.
        for (const auto& hero : party.AllCharacter()) {
            line += engine::Format("; {0:F1} {1:F1}", hero->RemainSkillCoolTime().Value(),
                                   hero->RemainChangeCoolTime().Value());
        }
        Tell(line);
        // The states are those of the present leader. Each gets a line of its own, right after
        // that of the party.
        for (const auto& state : party.GetStateManager().GetValidStates(*party.CurrentStatus().Value(), false)) {
            Tell(engine::Format("state {0} {1}, {2:F1} s", static_cast<int>(state->StateType), state->ParamType,
                                state->RemainingTime().Value()));
        }
    }
    void Read()
    {
        std::string all;
        for (const auto& label : engine::World::Current().FindAll<engine::Label>(false)) {
            // Empty labels are left out. If no label has a text, the line is just the one word.
            if (!label->Text().empty()) all += " " + label->Text();
        }
        Tell("reads" + all);
    }

    Record _record;
    bool _isThere = false;
    int _frame = 0;
    std::map<std::int32_t, int> _enemies;
    // The last member is the first to be destroyed, while the record that the callbacks write to
    // still exists.
    engine::Life _life;
};

}

TEST(ToldRuns, GoAsTheyWentBefore)
{
    Teller teller("first_boss");
    // The fixed seed makes two runs comparable. Both callbacks refer to the teller, so it has to
    // exist until Play returns.
    tools::Play({.quest = "QST1001002", .seed = 5},
                {.eachFrame = [&] { teller.Look(); },
                 .atTheEnd = [&](const RunEnd& end) { teller.Tell(engine::ToJson(end.Counts)); }});
}
