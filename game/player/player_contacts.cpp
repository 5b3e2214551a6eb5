#include "game/player/player_contacts.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_attackable.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_debuffable.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PlayerContacts, BASE(PlayerPart))

namespace {

constexpr const char* Treat = "Treat";  // what an enemy throws to do one good
constexpr double Interval = 1.5;        // in which one danger counts once

bool IsAttack(const Ref<Collider>& collider)
{
    const int layer = collider->Self().layer;
    return layer == Layer::EnemyAttack || layer == Layer::BossAttack;
}

}

// Not what the party's own attacks touch, though its body carries them.
bool PlayerContacts::Counts(const Touch& touch) const
{
    return !IsRemote() && Player->IsInitialized() && !Run().IsGameOver() && Player->Movement().IsOwnCollider(touch.own);
}

Ref<Entity> PlayerContacts::Leader() const { return &Player->CurrentCharacter().Self(); }

void PlayerContacts::OnTriggerEnter(const Touch& touch)
{
    if (!Counts(touch)) return;
    const int layer = touch.other->Self().layer;
    if (layer == Layer::PlayerBuff) {
        if (const auto friendly = touch.other->GetInParent<Character>()) friendly->HitSkill(touch.other, Leader());
    } else if (layer == Layer::EnemyAttack && !Player->IsInvincible()) {
        const auto enemy = touch.other->GetInParent<EnemyController>();
        if (enemy && enemy->IsHarmfulGimmick()) MeetDanger(*enemy);
    }
}

// Whoever is on his way out of it has got away: he has read it, and his step counts. What does him good reaches him
// where he is.
bool PlayerContacts::StandsIn(const Collider& attack, bool isGift) const
{
    constexpr float least = 0.45f;  // of what is smaller than a hero
    const Box space = attack.Bounds();
    const auto isIn = [&](float x) { return std::abs(x - space.center.x) < std::max(space.Extents().x, least); };
    return isIn(Player->Place().WorldPosition().x) && (isGift || isIn(Player->LaneMovement().CurrentCoord().x));
}

void PlayerContacts::OnTriggerStay(const Touch& touch)
{
    if (!Counts(touch) || !IsAttack(touch.other)) return;
    const auto attack = touch.other->GetInParent<EnemyAttackable>();
    const bool isGift = touch.other->Self().tag == Treat || (attack && attack->Self().tag == Treat);
    if (!StandsIn(*touch.other, isGift)) return;
    // Who was hit a moment ago may still be comforted, but not while he is busy.
    if (Player->IsInvincible() && !(isGift && Player->CanControl())) {
        if (!isGift) Get<PlayerHits>()->TellSpared();
        return;
    }
    if (attack) attack->OnHit(touch.other, Leader());
    if (const auto place = touch.other->GetInParent<EnemyDeBuffable>()) place->HitSkill(touch.other, Leader());
}

void PlayerContacts::OnTriggerExit(const Touch& touch)
{
    if (!Counts(touch) || !IsAttack(touch.other)) return;
    if (const auto place = touch.other->GetInParent<EnemyDeBuffable>()) place->ExitSkill(touch.other, Leader());
}

// Several of one kind that stand close together are one danger.
void PlayerContacts::MeetDanger(const EnemyController& danger)
{
    const double now = Time().game;
    std::erase_if(_dangers, [now](const Met& one) { return one.until <= now; });
    const auto& skills = danger.Emy()->Skills;
    const bool isKnown = std::ranges::any_of(_dangers, [&](const Met& met) {
        return std::ranges::any_of(skills, [&](const auto& skill) { return skill.SkillData->SkillID == met.skillID; });
    });
    if (isKnown) return;
    for (const auto& skill : skills) _dangers.push_back({skill.SkillData->SkillID, now + Interval});
    Run().Tallies.TellCaughtGimmick();
}

}
