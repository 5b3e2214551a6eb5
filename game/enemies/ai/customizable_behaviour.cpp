/*
 * Lets the owner's tree decide and every member act. A call gets a number under which its result
 * waits in _awaited, goes out a frame later, and on its return ends weaker actions and starts its
 * own. What runs is kept in _actionSubscriptions; a copy that gets calls too close together puts
 * them into _missed, and Step takes them from there. ChangeState swaps the tree, and OnDead lets
 * go of all that is running or waiting.
 */
#include "game/enemies/ai/customizable_behaviour.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/rx/time.h"
#include "framework/core/logging.h"
#include "game/data/models/enemy.h"
#include "game/enemies/ai/enemy_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(CustomizableBehaviour, BASE(CommonBehaviour), _actions)
CALLS(Owner, CustomizableBehaviour, CallEnemyActionCore)

namespace {

constexpr float Between_Missed = 0.6f;  // seconds
constexpr std::size_t Most_Missed = 20;

}

void CustomizableBehaviour::Initialize(Orvane::EnemyController& controller)
{
    // The base comes first, since it sets the controller that EnemyController() gives; the actions
    // come last and find controller and attribute in place.
    CommonBehaviour::Initialize(controller);
    ChangeAttribute(controller.Emy()->Attributes);
    for (const auto& action : _actions) action->Initialize(*this);
}

Ref<MotionControllerBase> CustomizableBehaviour::MotionController() const
{
    return EnemyController().MotionController();
}

void CustomizableBehaviour::Step()
{
    CatchUp();
    // Anger and Stun keep the tree going even while distracted. Movement goes on in either case.
    const bool isAbsent = _isDistracted && IsInterruptableState();
    if (!IsRemote() && _currentBehaviour && !isAbsent) _currentBehaviour->Execute();
    OnUpdatePosition();
}

void CustomizableBehaviour::OnDead()
{
    if (_currentBehaviour) std::exchange(_currentBehaviour, nullptr)->Reset();
    _missed.clear();
    // The list is emptied before anything is disposed, because disposing runs PostAction and
    // OnActionEnded, and these may look at it.
    for (const auto& running : std::exchange(_actionSubscriptions, {})) running.Running.Dispose();
}

// ---- States ----

void CustomizableBehaviour::ChangeState(State state)
{
    // The same state again doesn't reset its tree, which goes on where it is.
    if (_currentState.Value() == state) return;
    EnemyController().IsInvincible = state == State::Outrange;
    const auto next = _behaviours.find(state);
    if (next != _behaviours.end()) {
        if (_currentBehaviour) _currentBehaviour->Reset();
        // Only borrowed from _behaviours, so the tree of a state must not be replaced while it is
        // the current one.
        _currentBehaviour = next->second.get();
    }
    // Set last, so that whoever listens finds invincibility and tree already changed.
    _currentState.Set(state);
}

bool CustomizableBehaviour::IsInterruptableState() const
{
    return _currentState.Value() != State::Anger && _currentState.Value() != State::Stun;
}

// ---- Actions ----

bool CustomizableBehaviour::IsBusy() const
{
    // Actions that have ended stay in the list until the next Interrupt, so a list that isn't
    // empty doesn't mean busy.
    return std::ranges::any_of(_actionSubscriptions, [](const auto& one) { return !one.Running.IsDisposed(); });
}

Stream<bool> CustomizableBehaviour::CallEnemyAction(std::uint8_t priority, EnemyAction& action,
                                                    const ActionParam& param)
{
    const auto place = std::ranges::find(_actions, Ref<EnemyAction>(&action));
    if (!_isAcceptableAction || place == _actions.end() || EnemyController().IsDead()) return {};
    // One byte on the wire, and a place in _actions rather than a name: hence the list must be the
    // same on all members, with no more than 256 entries.
    const auto index = static_cast<std::uint8_t>(place - _actions.begin());
    const auto order = ++_actionCounter;
    const auto result = _awaited[order] = std::make_shared<ResultSubject<bool>>();
    // Only after the checks, so a refused call changes nothing. It runs here alone, whereas
    // PostAction runs on each member.
    action.PreAction(param);
    // Never at once, also alone: the tree that calls may be the one that the action ends.
    NextFrame()
        .Subscribe([=, this](Unit) {
            Call<&CustomizableBehaviour::CallEnemyActionCore>(net::To::AllInTurn, index, priority, order, param);
        })
        .AddTo(this);
    return *result;
}

// The room gives everybody the calls in one order, so a later one never overtakes an earlier one.
void CustomizableBehaviour::CallEnemyActionCore(std::uint8_t index, std::uint8_t priority, std::int32_t order,
                                                const ActionParam& param)
{
    const auto awaited = _awaited.extract(order);
    // Each member counts its own calls, so a number from elsewhere may equal one of ours; a remote
    // copy therefore never takes an awaited result.
    const auto result = awaited && !IsRemote() ? awaited.mapped() : std::make_shared<ResultSubject<bool>>();
    if (!IsInitialize() || EnemyController().IsDead()) return;
    if (index >= _actions.size()) throw IndexOutOfRangeException("an enemy has no such action");
    // A time of 0 means that no step has passed since the last start. If three calls arrive in one
    // frame, the first starts and the others wait. While any wait, new ones must queue behind them
    // to keep the order; once 20 are waiting, further ones are dropped.
    if (IsRemote() && (!_missed.empty() || _sinceCall == 0)) {
        if (_missed.size() < Most_Missed) _missed.push_back({index, priority, param});
        return;
    }
    _sinceCall = 0;
    Interrupt(priority);
    Start(_actions[index], param, priority, result);
}

void CustomizableBehaviour::CatchUp()
{
    _sinceCall += Time().delta;
    // Starts at most one a step: of two that wait, the first comes 0.6 s after the last start and
    // the second 0.6 s after that.
    if (_missed.empty() || _sinceCall < Between_Missed) return;
    _sinceCall = 0;
    const auto next = std::move(_missed.front());
    _missed.pop_front();
    Interrupt(next.Priority);
    Start(_actions[next.Index], next.Param, next.Priority, std::make_shared<ResultSubject<bool>>());
}

// Equal and higher priorities go on beside the new action: with 1, 2 and 3 running, a call of 2
// ends only the 1. The ended ones are disposed after the list is in order, since PostAction and
// OnActionEnded run meanwhile.
void CustomizableBehaviour::Interrupt(std::uint8_t priority)
{
    std::vector<ActionSubscription> ended;
    std::erase_if(_actionSubscriptions, [&](const ActionSubscription& one) {
        if (one.Running.IsDisposed()) return true;
        if (one.Priority >= priority) return false;
        ended.push_back(one);
        return true;
    });
    for (const auto& one : ended) one.Running.Dispose();
}

// Its last value counts once it has ended.
void CustomizableBehaviour::Start(const Ref<EnemyAction>& action, const ActionParam& param, std::uint8_t priority,
                                  const std::shared_ptr<ResultSubject<bool>>& result)
{
    const auto fail = [this, result](const std::exception_ptr& error) {
        // Checked before the log line, which needs the controller.
        if (Self().IsDestroyed()) return result->OnCompleted();  // nobody misses what he would have done
        try {
            std::rethrow_exception(error);
        } catch (const std::exception& exception) {
            Logging::LogWarning("{0} の行動が失敗しました。({1})", EnemyController().MasterID(), exception.what());
        }
        result->OnCompleted();
    };
    // An action that gives false and then true passes on true alone; one that gives nothing leaves
    // this empty, and the result completes without a value.
    const auto last = std::make_shared<std::optional<bool>>();
    // Finally runs whether the action completes, fails or is disposed, so the cleanup needs no
    // other place.
    const auto running = engine::Defer([action, param] { return action->Action(param); })
                             .Finally([this, action] {
                                 if (action) action->PostAction();
                                 OnActionEnded();
                             })
                             .Subscribe([last](bool isDone) { *last = isDone; }, fail,
                                        [last, result] { *last ? result->OnNext(**last) : result->OnCompleted(); });
    running.AddTo(this);
    // One that is over within Subscribe needs no entry, as there is nothing left to interrupt.
    if (!running.IsDisposed()) _actionSubscriptions.push_back({priority, running});
}

Ref<EnemySkillAction> CustomizableBehaviour::GetSkillAction(const std::string& templateName) const
{
    for (const auto& action : _actions) {
        // The first action of that name decides; later ones aren't looked at.
        if (action->Self().Name() == templateName) return action->Get<EnemySkillAction>();
    }
    return {};
}

// ---- Attributes ----

Models::Attributes CustomizableBehaviour::ChangeNextAttribute()
{
    const auto all = EnemyController().Emy()->GetAttributeSequence();
    // The index begins at -1, so three attributes come as 0, 1, 2, 0. The sequence must not be
    // empty, as its size is the divisor.
    _currentAttributeIndex = (_currentAttributeIndex + 1) % static_cast<int>(all.size());
    return all[static_cast<std::size_t>(_currentAttributeIndex)];
}

}
