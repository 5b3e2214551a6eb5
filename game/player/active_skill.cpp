#include "game/player/active_skill.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/timeline.h"
#include "engine/physics/collider.h"
#include "engine/scenery/camera_rig.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/projectile_attack.h"
#include "game/player/skill_wonder.h"

namespace Orvane {

FIELDS(ActiveSkillBase, _timeline)
FIELDS(ExplosionSkill, BASE(ActiveSkillBase), ColliderObject)
FIELDS(ShootSkill, BASE(ActiveSkillBase), Attack, Offset)
EVENTS(ShootSkill, Shoot)

Character& ActiveSkillBase::Owner() const { return *_owner; }
bool ActiveSkillBase::IsOwn() const { return !_owner->Parent().IsRemote(); }

// The skill works exactly as long as its collider is there.
void ActiveSkillBase::Initialize(Character& owner, Models::SkillDataPtr master)
{
    _owner = &owner;
    _master = std::move(master);
    auto& collider = *SkillCollider();
    if (const auto wonder = Self().Find("Wonder")) {  // nobody stands in its rings unharmed
        wonder->Get<SkillWonder>()->SetBreadth(collider.Get<BoxCollider>()->size.x);
    }
    _trigger.emplace(std::vector<Ref<Collider>>{collider.Get<Collider>()});
    _skillEffect.emplace(*_master, owner.Self(), &*_trigger);
    collider.Activated().Subscribe([this](Unit) { _skillEffect->SetActive(true); }).AddTo(this);
    collider.Deactivated().Subscribe([this](Unit) { _skillEffect->SetActive(false); }).AddTo(this);
    owner.Attacks().RegisterHitTrigger(*_trigger);
}

Flow<Unit> ActiveSkillBase::Play()
{
    SetUp();
    const Scoped playing(Subscription::Of([timeline = _timeline] {
        if (timeline) timeline->Stop();
    }));
    const auto stopped = _timeline->OnStopped();
    _timeline->Play();
    co_await stopped;
}

// On its own lane, or on all of them.
bool ActiveSkillBase::ReachesSomebody() const
{
    constexpr float far = 22, body = 0.4f, boss = 2;
    const Vector3 hero = _owner->Place().WorldPosition();
    const float aside = SkillCollider()->Get<BoxCollider>()->size.x / 2;
    return std::ranges::any_of(EnemyManager::Instance().EnemyList(), [&](const auto& enemy) {
        const Vector3 way = enemy->Place().WorldPosition() - hero;
        return std::abs(way.x) < aside + (enemy->IsBoss() ? boss : body) && way.z > 0 && way.z < far;
    });
}

void ActiveSkillBase::SetUp()
{
    const auto brain = CameraBrain::Main();
    if (IsOwn() && brain) _timeline->Bind("CameraRigTrack", &brain->Self());
}

void ExplosionSkill::SetUp()
{
    ActiveSkillBase::SetUp();
    if (IsOwn()) Timeline()->Bind("CollisionActivateTrack", ColliderObject);
}

const Ref<Entity>& ShootSkill::SkillCollider() const { return Attack->GetCollider(); }

void ShootSkill::SetUp()
{
    ActiveSkillBase::SetUp();
    Attack->SetUp(Owner(), Offset);
}

void ShootSkill::Shoot() { Attack->Spawn(); }

}
