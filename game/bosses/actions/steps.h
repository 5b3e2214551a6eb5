#pragma once

#include "engine/object/entity.h"
#include "game/data/models/enemy.h"

namespace Orvane {

// A boss gets better at what he does: below the way to choose the ground that a skill names may lie more of them, and
// each time comes the next. Without any there is nothing to get better at.
template<class Provider> std::vector<Ref<Provider>> StepsOf(const Entity& action, const Models::EnemySkillData* skill)
{
    const auto named = skill ? action.Find(skill->AttackParamName) : Ref<Entity>();
    auto steps = named ? named->template GetAllInChildren<Provider>() : std::vector<Ref<Provider>>();
    return steps.size() > 1 ? steps : std::vector<Ref<Provider>>();
}

template<class Provider> Provider& Step(const std::vector<Ref<Provider>>& steps, std::size_t& next)
{
    return *steps[next + 1 < steps.size() ? next++ : steps.size() - 1];
}

}
