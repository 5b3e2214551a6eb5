/*
 * Watches a run for red ground and for the weapons of enemies, and tells the diary about them once
 * they are gone. Look gathers what is there in the present frame, and See keeps it in _patches by
 * instance ID. TellWhatIsOver then takes out the patches that this frame didn't show and joins
 * those alike into one line. Distances count from the pace maker, whose place Look works out
 * first.
 */
#include "tests/told/attack_news.h"

#include "engine/core/text.h"
#include "engine/object/world.h"
#include "engine/physics/physics.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/skill_area.h"
#include "game/player/player_controller.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"
#include "tests/told/lanes.h"

using namespace Orvane;
using engine::Format;

void AttackNews::Look()
{
    const auto& run = RunCoordinator::Instance();
    const auto party = run.MyPlayer();
    // The player's lead is taken off his place in the world: at z 105, with position 203 and base
    // 200, the pace maker is at 102.
    const float base = party->Place().WorldPosition().z - (party->LaneMovement().Position() - run.BasePosition());
    LookAtMarks(base);
    LookAtWeapons(base);
    // Has to come last: before the two looks, no patch would bear this frame's number and
    // everything would be told as over.
    TellWhatIsOver();
}

void AttackNews::LookAtMarks(float base)
{
    for (const auto& mark : engine::World::Current().FindAll<WarningArea>(false)) {
        const auto at = mark->Place().WorldPosition();
        // A mark reaches back from its place by Before: at z 130, with base 100, Before 2 and
        // Length 10, it covers 28 to 38.
        const float near = at.z - base - mark->Before;
        See(mark->Self().InstanceID(), {.name = mark->Blinks ? "red and white ground" : "red ground",
                                        .lanes = Lanes(at.x - mark->Width / 2, at.x + mark->Width / 2),
                                        .near = near,
                                        .far = near + mark->Length});
    }
}

void AttackNews::LookAtWeapons(float base)
{
    constexpr auto weapons = LayerBit(Layer::EnemyAttack) | LayerBit(Layer::BossAttack);
    const auto before = engine::Shape::Of({0, 0, base + 20}, {4, 30, 26});
    for (const auto& collider : engine::Physics::Instance().Overlap(before, weapons)) {
        const auto& self = collider->Self();
        const auto weapon = collider->GetInParent<SkillArea>();
        if (self.Name() == "Contact" || !weapon) continue;  // an enemy himself
        const auto enemy = weapon->Get<EnemyController>();
        const auto box = collider->Bounds();
        const auto half = box.Extents();
        See(self.InstanceID(), {.name = enemy && enemy->Emy() ? enemy->Emy()->Name : weapon->Self().Name(),
                                .lanes = Lanes(box.center.x - half.x, box.center.x + half.x),
                                .near = box.center.z - half.z - base,
                                .far = box.center.z + half.z - base});
    }
}

void AttackNews::See(std::int32_t id, Patch patch)
{
    auto& known = _patches[id];
    // An empty name means that the ID is new, so a patch has to come with one.
    if (known.name.empty()) {
        known = std::move(patch);
        known.since = _diary.Now();
        // Later sightings change just this end; near, far and lanes stay as first seen.
        known.end = known.near;
    } else {
        known.end = patch.near;
    }
    // Set after the move above, which would overwrite it.
    known.seen = _diary.Frame();
}

void AttackNews::TellWhatIsOver()
{
    std::map<std::string, std::map<std::string, std::string>> over;  // by what it was, then by its ground
    std::erase_if(_patches, [&](const auto& one) {
        const auto& patch = one.second;
        if (patch.seen == _diary.Frame()) return false;
        // Smaller shifts than this are not told as movement.
        const bool moves = std::abs(patch.end - patch.near) > 0.3f;
        // The time is part of the key, so patches share a line only if they went in the same frame
        // and lasted equally long to a tenth of a second.
        const auto what = Format("{0} for {1:F1} s", patch.name, _diary.Now() - patch.since);
        const auto where =
            Format("{0:F0} to {1:F0}{2}", patch.near, patch.far, moves ? Format(", then to {0:F0}", patch.end) : "");
        auto& lanes = over[what].try_emplace(where, "....").first->second;
        // Patches on the same stretch, to the rounded number, add their lanes to one picture.
        lanes = Together(lanes, patch.lanes);
        return true;
    });
    for (const auto& [what, ground] : over) {
        std::string line = what + ":";
        for (const auto& [where, lanes] : ground) line += Format(" {0} ({1})", lanes, where);
        _diary.Tell(line);
    }
}
