/*
 * Ties a combatant to its group and carries damage through it. Initialize of either kind sets
 * Master and Parent, then joins the group, then enters the Battlefield. ApplyDamage tells the
 * group, the taker's listeners and the dealer in that order, and ThrowBack may end it with a call
 * to the dealer's own ApplyDamage.
 */
#include "game/combat/status.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "game/combat/battlefield.h"
#include "game/combat/state_manager.h"
#include "game/data/models/character.h"
#include "game/data/models/enemy.h"

namespace Orvane {

FIELDS(CharacterStatus)
FIELDS(EnemyStatus)

void Status::Join(IStatusesManager& group, ParentType type, std::int32_t playerNum, std::int32_t characterIndex)
{
    _group = &group;
    _parentType = type;
    _playerNum = playerNum;
    _characterIndex = characterIndex;
    // Comes last, because GetStateManager goes through _group.
    GetStateManager().Register(*this);
}

void Status::ApplyDamage(const DamageEvent& event)
{
    if (_group) _group->SyncDamage(event);
    _onTakeDamage.OnNext(event);
    if (event.Dealer) event.Dealer->DealDamage(event);
    ThrowBack(event);
}

// What is thrown back comes from nobody's opponent, so it is never thrown back again.
void Status::ThrowBack(const DamageEvent& event)
{
    const auto isBlow = [&](const DamageInfo& info) { return IsOpponent(info.SourceType); };
    // Tested before Apply, which can use up a reflection: damage without a blow from an opponent
    // must not cost one.
    if (!_group || std::ranges::none_of(event.Infos, isBlow)) return;
    float rate = 0;
    if (!GetStateManager().Apply(*this, StateType::Reflection, 0, rate) || !event.Dealer) return;

    DamageEvent counter{.Dealer = this, .Taker = event.Dealer};
    for (const auto& info : event.Infos) {
        // Once one entry is a blow, all entries are thrown back, each rounded down by itself: 105
        // at a rate of 0.5 gives 52.
        const auto damage = ToInt32(std::floor(static_cast<float>(info.Damage) * rate));
        counter.Infos.push_back({.Damage = damage, .SourceType = DamageSourceType::Counter});
    }
    event.Dealer->ApplyDamage(counter);
}

void CharacterStatus::Initialize(std::shared_ptr<const Models::Character> master, ICharacter& parent)
{
    Master = std::move(master);
    Parent = &parent;
    // Party() goes through Parent, so Parent has to be set first.
    Join(Party(), ParentType::Character, Party().GetPlayerNum(), parent.GetIndex());
    Own<Battlefield>().Enter(Party());
}

const Property<std::int32_t>& CharacterStatus::GetHP() const { return Own<Battlefield>().Hp; }
std::int32_t CharacterStatus::GetMaxHP() const { return Own<Battlefield>().MaxHp.Value(); }
Models::Attributes CharacterStatus::GetAttributes() const { return Master->Attributes; }
Models::WeaponType CharacterStatus::GetWeaponType() const { return Master->WeaponType; }

void EnemyStatus::Initialize(std::shared_ptr<const Models::Enemy> master, IEnemy& parent)
{
    Master = std::move(master);
    Parent = &parent;
    // The two -1 stand for no player and no place in a party; OwnerReference::Of passes the second
    // on.
    Join(parent, ParentType::Enemy, -1, -1);
    Own<Battlefield>().Enter(*this);
}

std::int32_t EnemyStatus::GetATK() const { return Master->ATK; }
std::int32_t EnemyStatus::GetDEF() const { return Master->DEF; }
Models::WeaponType EnemyStatus::GetWeaponType() const { return Master->WeaponType; }

}
