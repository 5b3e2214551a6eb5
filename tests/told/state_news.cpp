/*
 * Tells which states begin, change their value and end among the statuses of a group. Each look
 * gathers the valid states with the names of those concerned, then compares them with the notes
 * kept under the state's address. The end is not found by looking but comes from the state's own
 * removal event, subscribed to when it is first told.
 */
#include "tests/told/state_news.h"

#include "engine/core/text.h"
#include "game/combat/state.h"
#include "game/combat/state_manager.h"
#include "game/data/models/character.h"
#include "game/player/character.h"

using namespace Orvane;
using engine::Format;

namespace {

std::string WhatOf(const State& state)
{
    // ParamType is a bare number whose meaning hangs on the type of state, so each case casts it
    // to the fitting enum before naming it.
    const auto of = [&](auto param) { return Format("{0} {1}", Name(state.StateType), Name(param)); };
    switch (state.StateType) {
        case StateType::Buff:
        case StateType::Debuff:
        case StateType::RushBuff:
            return of(static_cast<ParamType>(state.ParamType));
        case StateType::BadStatus:
        case StateType::AntiBadStatus:
            return of(static_cast<BadStatusType>(state.ParamType));
        case StateType::DamageUp:
        case StateType::DamageCut:
        case StateType::AntiAttributeAttack:
            return of(static_cast<Models::Attributes>(state.ParamType));
        case StateType::AntiTrap:
            return of(static_cast<TrapType>(state.ParamType));
        default:
            return std::string(Name(state.StateType));
    }
}

std::string HowLong(const State& state)
{
    // An interval of 2 with 10 s remaining gives " each 2.0 s for 10.0 s"; a permanent state
    // without an interval gives nothing.
    const auto often = state.Interval > 0 ? Format(" each {0:F1} s", state.Interval) : "";
    return often + (state.IsPermanent ? "" : Format(" for {0:F1} s", state.RemainingTime().Value()));
}

}

void StateNews::Look(const IStatusesManager& group, const std::string& who)
{
    std::vector<StatePtr> all;
    std::map<const State*, std::vector<std::string>> concerned;
    for (const auto& status : group.GetStatuses()) {
        const auto hero = status->Get<Character>();
        for (const auto& state : group.GetStateManager().GetValidStates(*status, false)) {
            auto& names = concerned[state.get()];
            // A state shared by several goes into the list once, in the order found. The map is
            // ordered by address, which may differ from run to run.
            if (names.empty()) all.push_back(state);
            names.push_back(hero ? hero->Master()->Name : "");
        }
    }
    for (const auto& state : all) {
        auto& known = _states[state.get()];
        // A new state may lie at the address of one that is gone. The weak pointer then no longer
        // leads to it, and it is told as new.
        if (known.state.lock() == state) {
            if (IsNews(known.value, state->Value)) _diary.Tell(Format("{0}: {1} left", known.text, known.value));
            continue;
        }
        const auto& names = concerned[state.get()];
        // An empty name stands for a status that is no Character; then no names are added.
        const bool isOwn = names.front().empty(), isForAll = names.size() == group.GetStatuses().size();
        known = {who + WhatOf(*state) + (isOwn ? "" : " of " + (isForAll ? "all" : Listed(names))), state->Value,
                 state};
        _diary.Tell(Format("{0}: {1}{2}", known.text, state->Value, HowLong(*state)));
        state->OnRemove()
            .Subscribe([this, text = known.text](State::RemoveCause cause) {
                _diary.Tell(text + (cause == State::RemoveCause::Timeout ? " ends" : " is taken away"));
            })
            .AddTo(_life);
    }
}
