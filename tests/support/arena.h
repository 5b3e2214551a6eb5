/*
 * Stands in for party, hero and enemy behind the interfaces that combat code calls. Side carries
 * what both sides share: it passes states on to a StateManager, but only writes damage down.
 * TestParty adds a log of what skills asked for, TestHero gives fixed values, and TestEnemy lets a
 * test set its health and master. Arena makes one of each side and offers short ways to reach
 * them.
 */
#pragma once

#include "game/combat/battlefield.h"
#include "game/combat/skill_effect.h"
#include "game/combat/state_manager.h"
#include "game/combat/trigger_cutin_manager.h"
#include "game/data/models/character.h"
#include "game/data/models/enemy.h"
#include "tests/support/game_stage.h"

// A fight without a course: parties of three and enemies that only remember what is done to them.
namespace Orvane {

// What a party and an enemy have in common here: whatever they tell all members happens at once.
template<class Kind> class Side : public Component, public Kind, public IDamageApplicable {
public:
    Orvane::StateManager states{*this};
    std::vector<Ref<Status>> statuses;
    Property<Ref<Status>> current;
    std::vector<DamageEvent> taken;
    bool isRemote = false;
    std::int32_t id = 0;

    // The interface wants a changeable manager from a const method, so this relies on the Side
    // object itself not being declared const.
    Orvane::StateManager& GetStateManager() const override { return const_cast<Orvane::StateManager&>(states); }
    const Property<Ref<Status>>& CurrentStatus() const override { return current; }
    const std::vector<Ref<Status>>& GetStatuses() const override { return statuses; }
    bool IsRemote() const override { return isRemote; }
    std::int32_t NetplayID() const override { return id; }
    // Nothing is taken off any health: after a hit of 300 a TestEnemy still has 1000, and the hit
    // shows only in taken and Total. ApplyDamage ends here too, so an event given to both is there
    // twice.
    void SyncDamage(const DamageEvent& event) override { taken.push_back(event); }
    void ApplyDamage(const DamageEvent& event) override { SyncDamage(event); }
    void AddState(const Status& status, const StateSerializeObject& record) override
    {
        // A record that isn't accepted is dropped before a State is made for it, and the caller
        // isn't told.
        if (states.Accepts(status, record)) states.AddState(status, State::CreateState(record));
    }
    void RemoveState(const Status&, const RemoveStateInfo& info) override { states.RemoveState(info); }
    void AdjustStateTime(const Status& status, const ChangeTimeInfo& info) override
    {
        states.ChangeTimeRate(status, info);
    }

    // Sums over the events: one of 30 and one of 12 give 42, none at all gives 0.
    int Total() const  // all damage so far
    {
        int all = 0;
        for (const auto& event : taken) all += TotalDamage(event.Infos);
        return all;
    }
};

class TestParty : public Side<IParty> {
public:
    Subject<ActionType> action;
    Ref<Orvane::TriggerCutinManager> cutins;
    // One line for each request, in order of arrival; nothing is carried out.
    std::vector<std::string> asked;  // what skills wanted of it

    std::int32_t GetPlayerNum() const override { return 1; }
    bool IsInvincible() const override { return false; }
    const Stream<ActionType>& OnAction() const override { return action; }
    Ref<Orvane::TriggerCutinManager> GetTriggerCutinManager() const override { return cutins; }
    void AdjustActionSkillTime(float rate, int index) override
    {
        asked.push_back(Format("skill {0} {1}", rate, index));
    }
    void AdjustCharacterChangeTime(float rate, int index) override
    {
        asked.push_back(Format("change {0} {1}", rate, index));
    }
    void ForceLaneMove(DirectionType direction) override { asked.push_back("lane " + Name(direction)); }
    void ForceChangeCharacter() override { asked.push_back("next"); }
};

class TestHero : public Component, public ICharacter {
public:
    Ref<TestParty> party;
    int index = 0;
    Property<CharacterMode> mode;

    // Needs party to be set; NewParty does so before it initialises the hero's status.
    IParty& GetParty() const override { return *party; }
    int GetIndex() const override { return index; }
    const Property<CharacterMode>& CurrentMode() const override { return mode; }
    std::int32_t GetATK() const override { return 100; }
    std::int32_t GetDEF() const override { return 50; }
    std::int32_t GetCharacterHP() const override { return 800; }
};

class TestEnemy : public Side<IEnemy> {
public:
    // Equal to GetMaxHP, so the enemy starts unhurt; change both together.
    Property<std::int32_t> hp{1000};
    bool isUntouchable = false;
    // Each enemy has a master of its own, so NewEnemy can set ATK and DEF without touching
    // another's.
    std::shared_ptr<Models::Enemy> master = std::make_shared<Models::Enemy>();

    const Property<std::int32_t>& OnHpChanged() const override { return hp; }
    std::int32_t GetMaxHP() const override { return 1000; }
    Models::Attributes GetAttribute() const override { return master->Attributes; }
    DamageSourceType GetDamageSourceType() const override { return DamageSourceType::Zako; }
    bool IsHarmfulGimmick() const override { return false; }
    bool IsUntouchable() const override { return isUntouchable; }
};

class Arena : public GameStage {
public:
    Arena();

    Battlefield& field = Own<Battlefield>();
    Ref<TestParty> party = NewParty();  // the own one
    Ref<TestEnemy> enemy = NewEnemy();

    Ref<TestParty> NewParty();
    Ref<TestEnemy> NewEnemy();
    // Takes 0 to 2 for a party from NewParty; 0 is the one in Main mode.
    Status& Hero(int index = 0) { return *party->statuses[static_cast<std::size_t>(index)]; }
    Status& Enemy() { return *enemy->statuses[0]; }
    StateManager& States() { return party->states; }

    // A state of ten seconds on the leader.
    StatePtr Put(StateSerializeObject record);

private:
    std::int32_t _lastID = 0;
};

// One row of a skill table.
Models::SkillData Skill(SkillType type, SkillEffectFactory::TriggerType trigger, const std::string& triggerValues,
                        TargetType target, SkillEffectFactory::EffectType effect, const std::string& values,
                        int successRate = 10000);

}
