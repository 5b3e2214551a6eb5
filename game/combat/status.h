#pragma once

#include <memory>

#include "framework/app/behaviour.h"
#include "game/combat/combatants.h"

namespace Orvane {

namespace Models {
struct Character;
struct Enemy;
}

// The one face by which everybody in a fight knows everybody else. It keeps no life of its own: it answers with what
// its owner has, and hands on to it whatever it suffers.
class Status : public BrindleBehaviour, public IDamageApplicable {
public:
    enum class ParentType : std::uint8_t { Character, Enemy };

    ParentType GetParentType() const { return _parentType; }
    std::int32_t GetPlayerNum() const { return _playerNum; }            // -1 for enemies
    std::int32_t GetCharacterIndex() const { return _characterIndex; }  // likewise
    StateManager& GetStateManager() const { return _group->GetStateManager(); }
    const Ref<IStatusesManager>& Group() const { return _group; }

    bool IsRemote() const { return _group->IsRemote(); }  // another member drives this combatant
    Entity& GetOwner() const { return Self(); }           // the object that stands for it
    virtual std::int32_t GetATK() const = 0;
    virtual std::int32_t GetDEF() const = 0;
    virtual const Property<std::int32_t>& GetHP() const = 0;
    virtual std::int32_t GetMaxHP() const = 0;
    virtual Models::Attributes GetAttributes() const = 0;
    virtual Models::WeaponType GetWeaponType() const = 0;
    virtual bool IsInvincible() const = 0;
    virtual DamageSourceType GetDamageSourceType() const = 0;  // of the damage that it deals
    virtual bool IsHarmfulGimmick() const = 0;

    // Takes damage: the owner first, then the dealer hears of it, at last it may be thrown back.
    void ApplyDamage(const DamageEvent& event) final;
    void DealDamage(const DamageEvent& event) { _onDealDamage.OnNext(event); }
    const Stream<DamageEvent>& OnTakeDamage() const { return _onTakeDamage; }
    const Stream<DamageEvent>& OnDealDamage() const { return _onDealDamage; }

    // Wishes, which the owner grants or refuses for all members.
    void OnAddState(const StateSerializeObject& record) const { _group->AddState(*this, record); }
    void OnRemoveState(const RemoveStateInfo& info) const { _group->RemoveState(*this, info); }
    void OnAdjustTimeEvent(const ChangeTimeInfo& info) const { _group->AdjustStateTime(*this, info); }

protected:
    void Join(IStatusesManager& group, ParentType type, std::int32_t playerNum, std::int32_t characterIndex);
    virtual bool IsOpponent(DamageSourceType source) const = 0;

private:
    void ThrowBack(const DamageEvent& event);

    Ref<IStatusesManager> _group;
    ParentType _parentType = ParentType::Character;
    std::int32_t _playerNum = -1;
    std::int32_t _characterIndex = -1;
    Subject<DamageEvent> _onTakeDamage;
    Subject<DamageEvent> _onDealDamage;
};

class CharacterStatus final : public Status {
public:
    std::shared_ptr<const Models::Character> Master;
    Ref<ICharacter> Parent;

    void Initialize(std::shared_ptr<const Models::Character> master, ICharacter& parent);

    IParty& Party() const { return Parent->GetParty(); }
    std::int32_t GetATK() const override { return Parent->GetATK(); }
    std::int32_t GetDEF() const override { return Parent->GetDEF(); }
    const Property<std::int32_t>& GetHP() const override;  // the whole team's
    std::int32_t GetMaxHP() const override;
    Models::Attributes GetAttributes() const override;
    Models::WeaponType GetWeaponType() const override;
    bool IsInvincible() const override { return Party().IsInvincible(); }
    DamageSourceType GetDamageSourceType() const override { return DamageSourceType::Character; }
    bool IsHarmfulGimmick() const override { return false; }

private:
    bool IsOpponent(DamageSourceType source) const override { return Overlap(source, DamageSourceType::Enemy); }
};

class EnemyStatus final : public Status {
public:
    std::shared_ptr<const Models::Enemy> Master;
    Ref<IEnemy> Parent;

    void Initialize(std::shared_ptr<const Models::Enemy> master, IEnemy& parent);

    std::int32_t GetATK() const override;
    std::int32_t GetDEF() const override;
    const Property<std::int32_t>& GetHP() const override { return Parent->OnHpChanged(); }
    std::int32_t GetMaxHP() const override { return Parent->GetMaxHP(); }
    Models::Attributes GetAttributes() const override { return Parent->GetAttribute(); }
    Models::WeaponType GetWeaponType() const override;
    bool IsInvincible() const override { return Parent->IsUntouchable(); }
    DamageSourceType GetDamageSourceType() const override { return Parent->GetDamageSourceType(); }
    bool IsHarmfulGimmick() const override { return Parent->IsHarmfulGimmick(); }

private:
    bool IsOpponent(DamageSourceType source) const override { return source == DamageSourceType::Character; }
};

}
