/*
 * Builds the fighters, states and skill rows that combat tests work with. NewParty and NewEnemy
 * make entities with components and statuses in the test world, and Put lays a state on the leader
 * through the party's state manager. The header's member initialisers call the first two, so the
 * constructor body finds a finished party to hand to the field.
 */
#include "tests/support/arena.h"

#include "engine/core/text.h"
#include "game/run/layer.h"

namespace Orvane {

FIELDS(TestParty)
FIELDS(TestHero)
FIELDS(TestEnemy)

Arena::Arena()
{
    field.MyParty = party.Get();
    field.Hp.Set(2400);
    field.MaxHp.Set(2400);
    field.WasRunning.Set(true);
}

Ref<TestParty> Arena::NewParty()
{
    auto& entity = World().NewEntity("Party");
    const auto made = entity.Add<TestParty>();
    made->id = ++_lastID;
    made->cutins = entity.Add<TriggerCutinManager>();
    for (int i = 0; i < 3; ++i) {
        auto& body = World().NewEntity("Hero", &entity);
        body.layer = Layer::Player;
        const auto hero = body.Add<TestHero>();
        hero->party = made;
        hero->index = i;
        hero->mode.Set(i == 0 ? CharacterMode::Main : CharacterMode::Assist);
        const auto status = body.Add<CharacterStatus>();
        status->Initialize(MasterLoader::GetMaster<Models::Character>("CHR1008001"), *hero);
        made->statuses.push_back(status);
    }
    // Statuses were pushed in index order, so this is the hero in Main mode; the two have to
    // agree.
    made->current.Set(made->statuses[0]);
    return made;
}

Ref<TestEnemy> Arena::NewEnemy()
{
    auto& entity = World().NewEntity("Enemy");
    entity.layer = Layer::Enemy;
    const auto made = entity.Add<TestEnemy>();
    made->id = ++_lastID;
    made->master->ATK = 85;
    made->master->DEF = 20;
    const auto status = entity.Add<EnemyStatus>();
    status->Initialize(made->master, *made);
    made->statuses = {status};
    made->current.Set(status);
    return made;
}

StatePtr Arena::Put(StateSerializeObject record)
{
    // A record left at 0 gets 10, one with 3 keeps 3, and a permanent one keeps its 0.
    if (record.Time == 0 && !record.IsPermanent) record.Time = 10;
    const auto state = State::CreateState(record);
    // Goes straight to the manager, without the Accepts check that Side::AddState makes first.
    States().AddState(Hero(), state);
    return state;
}

Models::SkillData Skill(SkillType type, SkillEffectFactory::TriggerType trigger, const std::string& triggerValues,
                        TargetType target, SkillEffectFactory::EffectType effect, const std::string& values,
                        int successRate)
{
    Models::SkillData skill;
    skill.SkillID = "SKL100800101";
    skill.SkillType = type;
    skill.Trigger.push_back({trigger, Split(triggerValues, ","), successRate});
    skill.SkillEffects.push_back({target, effect, Split(values, ",")});
    return skill;
}

}
