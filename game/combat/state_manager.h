#pragma once

#include <array>

#include "game/combat/state.h"
#include "game/combat/status.h"

namespace Orvane {

// Keeps the timed states of a party, or of an enemy, and folds them into the numbers of a fight. A party's states act
// for all of its characters. Its owner makes it in the constructor and ends with it.
class StateManager {
public:
    Life life;

    explicit StateManager(IDamageApplicable& group);  // takes what the party's states deal over time
    StateManager(const StateManager&) = delete;

    void Register(Status& status);  // once for each, by the status

    // ---- Adding and removing, on every member alike ----

    // What the owner asks before it tells the others of a new state: no protection holds, and there is none like it.
    bool Accepts(const Status& status, const StateSerializeObject& record);
    bool CanAddState(const Status& status, const StateSerializeObject& record) const;
    bool IsActiveAntiState(const Status& status, BadStatusType type);  // a protection takes its chance

    void AddState(const Status& status, const StatePtr& state);
    void RemoveState(const RemoveStateInfo& info);
    void ChangeTimeRate(const Status& status, const ChangeTimeInfo& info);

    // ---- Folds: each matching state takes its chance and uses itself up ----

    bool Apply(const Status& status, StateType type, int param, float& value);  // whether any applied
    float GetBuffValue(const Status& status, ParamType param, bool isRushTap);  // 1 and their sum
    float GetDebuffValue(const Status& status, ParamType param);
    bool IsAntiKnockBack(const Status& status);
    bool IsAntiTrap(const Status& status, TrapType type);
    bool IsAntiAttributeAttack(const Status& status, Models::Attributes attribute);
    bool IsGuardSpecialAttack(const Status& status, DamageSourceType source);

    // ---- Questions: nothing is used up ----

    bool IsBadStatus(const Status& status, BadStatusType type) const;
    bool IsConfusion(const Status& status) const { return IsBadStatus(status, BadStatusType::Confusion); }
    bool IsFreeze(const Status& status) const { return IsBadStatus(status, BadStatusType::Freeze); }
    bool IsSnowMan(const Status& status) const { return IsBadStatus(status, BadStatusType::SnowBall); }
    bool IsSpiderWeb(const Status& status) const { return IsBadStatus(status, BadStatusType::SpiderWeb); }
    bool IsWaterFlow(const Status& status) const { return IsBadStatus(status, BadStatusType::WaterFlow); }
    bool IsVortex(const Status& status) const { return IsBadStatus(status, BadStatusType::Vortex); }
    bool IsLiftLock(const Status& status) const { return IsBadStatus(status, BadStatusType::LiftLock); }
    bool IsBind(const Status& status) const { return IsBadStatus(status, BadStatusType::Bind); }
    bool IsActionSkillLock(const Status& status) const { return IsBadStatus(status, BadStatusType::ActionSkillLock); }
    bool IsPassiveSkillLock(const Status& status) const { return IsBadStatus(status, BadStatusType::PassiveSkillLock); }
    bool IsTorabasami(const Status& status) const { return IsBadStatus(status, BadStatusType::Torabasami); }
    bool IsLiftArmor() const;
    std::vector<StatePtr> GetValidStates(const Status& status, bool isMineOnly) const;

    // ---- For icons and cut-ins. With the current ones, those come first ----

    Stream<StatePtr> OnAddState(const Status& status, bool notifyCurrentValue) const;
    Stream<StatePtr> OnAddBadStatus(bool notifyCurrentValue) const;  // the party's
    Stream<StatePtr> OnAddPassiveSkillState() const;
    Stream<StatePtr> OnAddEffectiveSkillState() const;
    Stream<StatePtr> OnAddEventSkillState() const;
    void ShowIconBeforeSpecialAttack();
    void ShowIconInRush();

private:
    enum Shelf : std::uint8_t { Member, Group, Passive, GroupPassive, Effective, Event, ShelfCount };
    struct Holder {
        Ref<Status> status;
        std::array<std::vector<StatePtr>, ShelfCount> shelves;
    };
    struct Added {
        Ref<Status> status;
        Shelf shelf = Member;
        StatePtr state;
    };
    using Order = std::array<Shelf, ShelfCount>;
    static const Order foldOrder, listOrder, timeOrder;

    // Visits states while the function returns true: the status's own, and those of the whole party.
    template<class F> bool Walk(const Order& order, const Status& status, bool isMineOnly, F visit) const;
    template<class F> void WalkAll(std::initializer_list<Shelf> shelves, F visit) const;  // of everybody
    static bool IsShared(Shelf shelf) { return shelf != Member && shelf != Passive; }

    std::vector<StatePtr> All(std::initializer_list<Shelf> shelves) const;
    Stream<StatePtr> OnAdd(std::vector<StatePtr> current, Function<bool(const Added&)> test) const;
    bool Applies(const Status& status, StateType type, int param);
    void Put(Holder& holder, Shelf shelf, const StatePtr& state);
    void InvalidationPassiveState();
    void TellIfUsedUp(const Status& status, const State& state) const;
    void Update();
    void Sweep(bool withErased);

    Ref<IDamageApplicable> _group;
    std::vector<Holder> _holders;  // in the order in which they registered
    std::uint32_t _kinds = 0;      // one bit for each StateType that is there
    int _walking = 0;              // no state leaves meanwhile
    bool _someAreOver = false;
    Subject<Added> _onAdd;
};

}
