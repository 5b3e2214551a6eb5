/*
 * Keeps the states of the registered combatants on shelves, counts them down each frame and folds
 * them into the values that combat asks for. A state enters through AddState and Put, and Apply
 * then walks the shelves and lets the matching ones change a value. One that is used up is
 * reported through its status; RemoveState later marks it as erased, and Sweep takes it off its
 * shelf. Three shared members tie this together: _kinds tells cheaply which kinds may be present,
 * _walking holds Sweep back while shelves are being walked, and _someAreOver tells it that there
 * is work.
 */
#include "game/combat/state_manager.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/rx/time.h"
#include "game/combat/battlefield.h"

namespace Orvane {

namespace {

// One bit for each kind in a 32-bit mask, so the number of a kind has to stay below 32.
constexpr std::uint32_t BitOf(StateType type) { return 1u << static_cast<std::uint32_t>(type); }

}

// The order counts where one state alters what the next one gets: a Shield on the Member shelf
// takes its part of the damage before one on the Group shelf.
const StateManager::Order StateManager::foldOrder{Member, Group, Event, Passive, GroupPassive, Effective};
const StateManager::Order StateManager::listOrder{Member, Passive, GroupPassive, Group, Effective, Event};
const StateManager::Order StateManager::timeOrder{Member, Group, Passive, GroupPassive, Effective, Event};

StateManager::StateManager(IDamageApplicable& group) : _group(&group)
{
    EveryFrame().Subscribe([this](Unit) { Update(); }).AddTo(life);
}

void StateManager::Register(Status& status) { _holders.push_back({.status = &status}); }

// By index: whoever hears of a state may add another.
template<class F> bool StateManager::Walk(const Order& order, const Status& status, bool isMineOnly, F visit) const
{
    for (const auto shelf : order) {
        // The sizes are read anew at each step, so a state that a visitor adds to the current
        // shelf is visited too. A false from the visitor ends the whole walk, not just this shelf.
        for (std::size_t i = 0; i < _holders.size(); ++i) {
            const bool isMeant = _holders[i].status.Get() == &status || (IsShared(shelf) && !isMineOnly);
            for (std::size_t k = 0; isMeant && k < _holders[i].shelves[shelf].size(); ++k) {
                if (!visit(_holders[i].shelves[shelf][k])) return false;
            }
        }
    }
    return true;
}

template<class F> void StateManager::WalkAll(std::initializer_list<Shelf> shelves, F visit) const
{
    for (const auto shelf : shelves) {
        for (std::size_t i = 0; i < _holders.size(); ++i) {
            for (std::size_t k = 0; k < _holders[i].shelves[shelf].size(); ++k) visit(_holders[i].shelves[shelf][k]);
        }
    }
}

// ---- Adding ----

bool StateManager::Accepts(const Status& status, const StateSerializeObject& record)
{
    const bool isBad = record.StateType == StateType::BadStatus;
    // Not a mere question: the anti state that wins here may show its icon and lose a use. Call
    // this once for each attempt to add.
    if (isBad && IsActiveAntiState(status, static_cast<BadStatusType>(record.ParamType))) return false;
    return CanAddState(status, record);
}

bool StateManager::CanAddState(const Status& status, const StateSerializeObject& record) const
{
    if (record.StateType == StateType::BadStatus) {
        return !IsBadStatus(status, static_cast<BadStatusType>(record.ParamType));
    }
    // One owner can't put the same effect on the same status twice. A state that is already
    // invalid doesn't count, so the effect can be renewed while the old one still waits to be
    // swept.
    return Walk(listOrder, status, true, [&](const StatePtr& state) {
        return state->IsInvalid() || !state->Owner.IsSameOwner(record.Owner) || !state->IsAddedBySameEffect(record);
    });
}

void StateManager::AddState(const Status& status, const StatePtr& state)
{
    const auto holder = std::ranges::find_if(_holders, [&](const Holder& one) { return one.status.Get() == &status; });
    // A status that wasn't registered gets nothing, and neither does a null state, which
    // CreateState returns for an unknown kind.
    if (!state || holder == _holders.end()) return;
    const bool isParty = state->RangeType == RangeType::Party;
    switch (state->SkillType) {
        case SkillType::EventItem:
            return Put(*holder, Event, state);
        case SkillType::Effective:
            if (isParty) Put(*holder, Effective, state);
            return;
        case SkillType::Passive:
            return Put(*holder, isParty ? GroupPassive : Passive, state);
        default:
            Put(*holder, isParty ? Group : Member, state);
            if (IsPassiveSkillLock(status)) InvalidationPassiveState();
    }
}

void StateManager::Put(Holder& holder, Shelf shelf, const StatePtr& state)
{
    const auto status = holder.status;
    holder.shelves[shelf].push_back(state);
    _kinds |= BitOf(state->StateType);
    // The state is on its shelf and in _kinds before it is announced, so listeners who ask the
    // manager find it. Execute follows the announcement, so whoever subscribes to the state there
    // also hears what it does first. Listeners may change the manager, hence holder isn't touched
    // after this.
    _onAdd.OnNext({status, shelf, state});
    state->Execute(shelf == Member ? Ref<IDamageApplicable>(status) : _group, status->IsRemote());
}

// ---- Folds ----

bool StateManager::Apply(const Status& status, StateType type, int param, float& value)
{
    bool isApplied = false;
    if (_kinds & BitOf(type)) {
        // A listener may start another fold from within this one. The count keeps the inner Sweep
        // from erasing entries under the outer walk.
        ++_walking;
        Walk(foldOrder, status, false, [&](const StatePtr& found) {
            if (found->IsInvalid() || !found->Is(type, param)) return true;
            // The copy is needed because adding to the shelf may move its elements and leave found
            // dangling.
            const auto state = found;  // who hears of it may add another beside it
            state->Apply(value, isApplied);
            TellIfUsedUp(status, *state);
            return true;
        });
        --_walking;
    }
    Sweep(true);
    return isApplied;
}

float StateManager::GetBuffValue(const Status& status, ParamType param, bool isRushTap)
{
    // The result is a factor, and shares are added, not multiplied: Buffs of 0.2 and 0.1 give 1.3,
    // and with a rush tap a RushBuff of 0.5 makes it 1.8.
    float value = 1;
    Apply(status, StateType::Buff, static_cast<int>(param), value);
    if (isRushTap) Apply(status, StateType::RushBuff, static_cast<int>(param), value);
    return value;
}

float StateManager::GetDebuffValue(const Status& status, ParamType param)
{
    // Debuffs are added as well, so it takes a negative Value to lower the factor: -0.3 gives 0.7.
    float value = 1;
    Apply(status, StateType::Debuff, static_cast<int>(param), value);
    return value;
}

// This and the next three read like questions but are folds: they can show icons and spend uses,
// so ask once for each event.
bool StateManager::IsAntiKnockBack(const Status& status) { return Applies(status, StateType::AntiKnockBack, 0); }
bool StateManager::IsAntiTrap(const Status& status, TrapType type)
{
    return Applies(status, StateType::AntiTrap, static_cast<int>(type));
}
bool StateManager::IsAntiAttributeAttack(const Status& status, Models::Attributes attribute)
{
    return Applies(status, StateType::AntiAttributeAttack, static_cast<int>(attribute));
}
bool StateManager::IsGuardSpecialAttack(const Status& status, DamageSourceType source)
{
    return Applies(status, StateType::GuardSpecialAttack, static_cast<int>(source));
}
bool StateManager::Applies(const Status& status, StateType type, int param)
{
    float value = 0;
    return Apply(status, type, param, value);
}

// Not a fold: nothing that was erased leaves after it.
bool StateManager::IsActiveAntiState(const Status& status, BadStatusType type)
{
    bool isApplied = false;
    if (!(_kinds & BitOf(StateType::AntiBadStatus))) return false;
    ++_walking;
    Walk(listOrder, status, false, [&](const StatePtr& found) {
        if (found->IsInvalid() || !found->Is(StateType::AntiBadStatus, static_cast<int>(type))) return true;
        const auto state = found;
        float value = 0;
        state->Apply(value, isApplied);
        TellIfUsedUp(status, *state);
        // Stops at the first state that applies, so later ones keep their uses. If a draw fails,
        // the next state gets its chance.
        return !isApplied;
    });
    --_walking;
    return isApplied;
}

// ---- Removing ----

// On the side that decides. All members then erase the states of that skill, this one too.
void StateManager::TellIfUsedUp(const Status& status, const State& state) const
{
    if (state.InvalidatePhase() != State::InvalidatePhaseType::SyncStarted || status.IsRemote()) return;
    status.OnRemoveState(RemoveStateInfo::OfSkill(state.SkillID));
}

void StateManager::InvalidationPassiveState()
{
    ++_walking;
    for (const auto& holder : _holders) {
        for (const auto shelf : {Passive, GroupPassive}) {
            for (std::size_t i = 0; i < holder.shelves[shelf].size(); ++i) {
                const auto state = holder.shelves[shelf][i];
                if (state->IsInvalid()) continue;
                // From here on folds pass over the state, though it keeps its place on the shelf
                // until it is erased or times out and is swept.
                state->SyncInvalidate();
                TellIfUsedUp(*holder.status, *state);
            }
        }
    }
    --_walking;
}

void StateManager::RemoveState(const RemoveStateInfo& info)
{
    const bool bySkill = info.InvalidationType == InvalidationType::SkillId;
    ++_walking;
    WalkAll({Member, Group, Passive, GroupPassive, Effective, Event}, [&](StatePtr state) {
        const bool isMeant = bySkill ? GetSkillIDWithoutLevel(state->SkillID) == GetSkillIDWithoutLevel(info.SkillID)
                                     : state->Is(info.StateType, info.ParamType);
        if (!isMeant) return;
        state->SyncedInvalidate();
        // Nothing leaves the shelves here. The flag makes the next Sweep look, and one that
        // follows a fold takes the erased states away.
        _someAreOver = true;
    });
    --_walking;
}

void StateManager::ChangeTimeRate(const Status& status, const ChangeTimeInfo& info)
{
    Walk(timeOrder, status, false, [&](const StatePtr& state) {
        // The extension is reckoned from the time left now and takes effect at the next counted
        // Update. With 8 seconds left, a rate of 0.5 adds 4; two such calls before that Update add
        // 8, not 10.
        if (state->Is(info.StateType, info.ParamType)) state->ChangeTimeRate(info.Rate);
        return true;
    });
}

void StateManager::Update()
{
    if (!_kinds) return;
    const auto& field = Own<Battlefield>();
    const bool isCounting = field.WasRunning.Value() && !field.IsStopMotion;
    const float delta = engine::Time().delta;
    ++_walking;
    WalkAll({Member, Group, Passive, GroupPassive, Effective, Event}, [&](StatePtr state) {
        // Called even while time rests, because delayed icons go on regardless of isCounting.
        state->Update(delta, isCounting);
        _someAreOver = _someAreOver || state->IsOver();
    });
    --_walking;
    Sweep(false);
}

// What has run out leaves at once, what was erased only after a fold: until then it is still seen, but of no use.
void StateManager::Sweep(bool withErased)
{
    // If a walk is under way, _someAreOver stays set, so a later call does the work.
    if (_walking || !_someAreOver) return;
    _someAreOver = false;
    _kinds = 0;
    for (auto& holder : _holders) {
        for (auto& shelf : holder.shelves) {
            std::erase_if(
                shelf, [&](const StatePtr& state) { return state->IsOver() && (withErased || !state->IsInvalid()); });
            for (const auto& state : shelf) {
                _kinds |= BitOf(state->StateType);
                // Erased states that had to stay raise the flag again; otherwise the Sweep after
                // the next fold would return early and leave them.
                _someAreOver = _someAreOver || state->IsOver();
            }
        }
    }
}

// ---- Questions ----

bool StateManager::IsBadStatus(const Status& status, BadStatusType type) const
{
    if (!(_kinds & BitOf(StateType::BadStatus))) return false;
    const auto isIt = [&](const StatePtr& state) {
        return !state->IsInvalid() && state->Is(StateType::BadStatus, static_cast<int>(type));
    };
    // A bad status on the Group shelf of any holder affects everyone, one on a Member shelf just
    // its own holder. This only looks: no icon is shown and no use is spent.
    return std::ranges::any_of(_holders, [&](const Holder& holder) {
        return std::ranges::any_of(holder.shelves[Group], isIt) ||
               (holder.status.Get() == &status && std::ranges::any_of(holder.shelves[Member], isIt));
    });
}

bool StateManager::IsLiftArmor() const
{
    if (!(_kinds & BitOf(StateType::LiftArmor))) return false;
    const auto isIt = [](const StatePtr& state) { return state->StateType == StateType::LiftArmor; };
    return std::ranges::any_of(_holders, [&](const Holder& holder) {
        return std::ranges::any_of(holder.shelves[Group], isIt) ||
               std::ranges::any_of(holder.shelves[GroupPassive], isIt);
    });
}

std::vector<StatePtr> StateManager::GetValidStates(const Status& status, bool isMineOnly) const
{
    std::vector<StatePtr> valid;
    Walk(listOrder, status, isMineOnly, [&](const StatePtr& state) {
        if (!state->IsInvalid()) valid.push_back(state);
        return true;
    });
    return valid;
}

// ---- For icons and cut-ins ----

Stream<StatePtr> StateManager::OnAdd(std::vector<StatePtr> current, Function<bool(const Added&)> test) const
{
    // The present states come first, then those added later. The list is made when the stream is
    // asked for, not when someone subscribes.
    return FromList(std::move(current)).Concat(_onAdd.Filter(std::move(test)).Map([](const Added& added) {
        return added.state;
    }));
}

Stream<StatePtr> StateManager::OnAddState(const Status& status, bool notifyCurrentValue) const
{
    return OnAdd(notifyCurrentValue ? GetValidStates(status, false) : std::vector<StatePtr>(),
                 [of = &status](const Added& added) { return IsShared(added.shelf) || added.status.Get() == of; });
}

Stream<StatePtr> StateManager::OnAddBadStatus(bool notifyCurrentValue) const
{
    const auto isBad = [](const StatePtr& state) { return state->StateType == StateType::BadStatus; };
    // Bad statuses on a Member shelf aren't reported here. The filter stands behind OnAdd, so it
    // covers both the present states and later ones.
    return OnAdd(notifyCurrentValue ? All({Group}) : std::vector<StatePtr>(),
                 [](const Added& added) { return added.shelf == Group; })
        .Filter(isBad);
}

Stream<StatePtr> StateManager::OnAddPassiveSkillState() const
{
    return OnAdd(All({Passive, GroupPassive}),
                 [](const Added& added) { return added.shelf == Passive || added.shelf == GroupPassive; });
}
Stream<StatePtr> StateManager::OnAddEffectiveSkillState() const
{
    return OnAdd(All({Effective}), [](const Added& added) { return added.shelf == Effective; });
}
Stream<StatePtr> StateManager::OnAddEventSkillState() const
{
    return OnAdd(All({Event}), [](const Added& added) { return added.shelf == Event; });
}

std::vector<StatePtr> StateManager::All(std::initializer_list<Shelf> shelves) const
{
    std::vector<StatePtr> all;
    // The caller gets its own list, so it can loop over it while listeners add states to the
    // shelves.
    WalkAll(shelves, [&](const StatePtr& state) { all.push_back(state); });
    return all;
}

void StateManager::ShowIconBeforeSpecialAttack()
{
    bool isGuarded = false;
    for (const auto shelf : {Event, Effective}) {
        // Checked between shelves: once an Event guard has shown itself, the Effective shelf stays
        // silent, but the other Event states still get their turn. The fold also reaches Event
        // guards before Effective ones.
        if (isGuarded) return;
        for (const auto& state : All({shelf})) {
            const bool shows = state->ShowIconBeforeSpecialAttack();
            isGuarded = isGuarded || (shows && state->StateType == StateType::GuardSpecialAttack);
        }
    }
}

void StateManager::ShowIconInRush()
{
    for (const auto& state : All({Group, Event, Effective})) state->ShowIconInRush();
}

}
