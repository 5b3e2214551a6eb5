/*
 * Keeps a note of each listed enemy under its view's ID and tells the diary what differs from the
 * look before. A look marks the notes absent, marks again those whose enemy is listed, then drops
 * the rest with a last word. Bosses get a further comparison of state, attribute, anger and
 * shields.
 */
#include "tests/told/enemy_news.h"

#include "engine/core/text.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/weakness_point.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_manager.h"
#include "game/run/run_coordinator.h"
#include "tests/told/lanes.h"

using namespace Orvane;
using engine::Format;

void EnemyNews::Look()
{
    for (auto& [id, one] : _enemies) one.isThere = false;
    for (const auto& enemy : EnemyManager::Instance().EnemyList()) Look(*enemy, _enemies[enemy->View().ID()]);
    std::erase_if(_enemies, [this](const auto& one) {
        const auto& enemy = one.second;
        const float ahead = enemy.at - RunCoordinator::Instance().BasePosition();
        // Who is left behind alive goes without a word. With the base at 100, one last seen at 94
        // is passed by (-6), while one at 96 "vanishes".
        const bool isPassedBy = enemy.life > 0 && ahead < -5;
        if (!enemy.isThere && !isPassedBy) _diary.Tell(enemy.name + (enemy.life > 0 ? " vanishes" : " falls"));
        return !enemy.isThere;
    });
}

void EnemyNews::Look(const EnemyController& enemy, Enemy& known)
{
    known.isThere = true;
    known.at = enemy.LaneMovement() ? enemy.LaneMovement()->Position() : 0;
    // An empty name marks a note just made by the map. Life is set here too, so that the
    // comparison below finds no loss on the first look.
    if (known.name.empty()) {
        known.name = enemy.Emy()->Name;
        known.life = enemy.HP();
        known.isFirst = _met.insert(enemy.Emy()->ID).second;
        _diary.Tell(Format("{0} comes on {1}, {2:F0} ahead", known.name, LanesAt(enemy.Place().WorldPosition().x),
                           known.at - RunCoordinator::Instance().BasePosition()) +
                    (known.isFirst ? Format(", with life {0}", known.life) : ""));
    }
    // IsNews overwrites known.life, hence the copy. It stands before isFirst so that the life of
    // the others stays current too: it decides between "falls" and "vanishes".
    if (const int before = known.life; IsNews(known.life, enemy.HP()) && known.isFirst) {
        _diary.Tell(Format("{0} loses {1}, {2} left", known.name, before - known.life, known.life));
    }
    if (IsNews(known.isThrownBack, enemy.IsKnockbacking())) {
        if (known.isThrownBack) {
            known.thrownFrom = known.at;
        } else {
            _diary.Tell(Format("{0} stands again {1:F1} further", known.name, known.at - known.thrownFrom));
        }
    }
    if (const auto boss = enemy.Get<BossCustomizableBehaviour>()) Look(*boss, known);
    _states.Look(enemy, known.name + ": ");
}

void EnemyNews::Look(const BossCustomizableBehaviour& boss, Enemy& known)
{
    if (IsNews(known.state, boss.CurrentState().Value())) {
        _diary.Tell(Format("{0} is now {1}", known.name, Name(known.state)));
    }
    if (IsNews(known.attribute, boss.GetAttribute())) {
        _diary.Tell(Format("{0} is of {1}", known.name, Name(known.attribute)));
    }
    // Whole percents keep small changes quiet: 0.251 and 0.254 are both 25.
    if (IsNews(known.anger, static_cast<int>(std::lround(100 * boss.AngerRateValue())))) {
        _diary.Tell(Format("{0} is angry by {1} %", known.name, known.anger));
    }
    std::string shields;
    // The first index without a shield ends the loop.
    for (int i = 0; const auto shield = boss.GetWeaknessPoint(i); ++i) {
        const auto point = shield->Get<WeaknessPoint>();
        if (!point || !point->IsShown()) continue;
        shields += Format(" {0} {1:F0}{2}", LanesAt(shield->place.WorldPosition().x), point->Count(),
                          point->IsBroken() ? " broken" : "");
    }
    if (IsNews(known.shields, shields)) _diary.Tell(Format("{0}'s shields:{1}", known.name, shields));
}
