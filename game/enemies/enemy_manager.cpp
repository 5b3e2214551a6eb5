/*
 * Keeps the register of enemies and answers questions about it and about the boss in Target.
 * Controllers enter through Add and leave through Remove; queries work on a filtered copy, so the
 * dead stay registered until they are removed. The boss getters read Target anew at each call and
 * cope with its being empty.
 */
#include "game/enemies/enemy_manager.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_controller.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(EnemyManager)

void EnemyManager::Add(EnemyController& enemy) { _enemyList.push_back(&enemy); }
void EnemyManager::Remove(EnemyController& enemy) { std::erase(_enemyList, Ref<EnemyController>(&enemy)); }

std::vector<Ref<EnemyController>> EnemyManager::EnemyList() const
{
    auto living = _enemyList;
    // Empty references go first, so that IsDead is not asked of nothing.
    std::erase_if(living, [](const auto& enemy) { return !enemy || enemy->IsDead(); });
    return living;
}

// ---- The boss ----

std::string EnemyManager::BossID() const { return Target.Value() ? Target.Value()->Emy()->ID : ""; }
std::string EnemyManager::BossName() const { return Target.Value() ? Target.Value()->Emy()->Name : ""; }
std::string EnemyManager::BossAlias() const { return Target.Value() ? Target.Value()->Emy()->Alias : ""; }

bool EnemyManager::PlayBossVoice(BossVoiceType type)
{
    const auto voice = Target.Value() ? Target.Value()->GetBossVoice(type) : BossVoice();
    if (voice.VoiceName.empty()) return false;
    // The timer takes its own copy of the name, since the local voice is gone by then, and ends
    // with this manager.
    Timer(voice.WaitTime)
        .Subscribe([name = voice.VoiceName](std::int64_t) { SoundPlayer::Instance().PlayVoice(name, "BOSS"); })
        .AddTo(this);
    return true;
}

// ---- Who is near ----

Ref<Entity> EnemyManager::TryFindEnemiesNear(const Entity& player, float distance) const
{
    for (const auto& enemy : EnemyList()) {
        if (IsInAttackableDistance(player, enemy->Self(), distance)) return &enemy->Self();
    }
    return {};
}

bool EnemyManager::IsInAttackableDistance(const Entity& my, const Entity& target, float attackDistance)
{
    const auto at = target.place.WorldPosition();
    // Both must hold: 3 straight ahead with a reach of 5 counts, 3 behind does not.
    return my.place.ToLocal(at).z > 0 && Distance(my.place.WorldPosition(), at) <= attackDistance;
}

}
