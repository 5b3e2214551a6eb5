#include "game/player/active_skill.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/animation/timeline.h"
#include "engine/physics/collider.h"
#include "engine/scenery/camera_rig.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/projectile_attack.h"
#include "game/player/skill_wonder.h"
#include "game/run/lane.h"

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

namespace {

constexpr float Far = 36;    // on the road, so that whoever is seen clearly is struck; bosses keep away from skills
constexpr float Passed = 6;  // whom the party runs past before the skill strikes, it strikes all the same

bool IsAhead(const Vector3& way) { return way.z > 0 && way.z < Far; }

}

bool ActiveSkillBase::ReachesSomebody() const
{
    const Vector3 party = _owner->Place().WorldPosition();
    return std::ranges::any_of(EnemyManager::Instance().EnemyList(),
                               [&](const auto& enemy) { return IsAhead(enemy->Place().WorldPosition() - party); });
}

bool ActiveSkillBase::HasOneLane() const { return SkillCollider()->Get<BoxCollider>()->size.x < LaneWidth; }

// What strikes one lane takes the one on which most stand, and whoever is about to meet the party counts most. Before a
// boss each lane is a shield's, and the player chooses.
float ActiveSkillBase::FindLane() const
{
    if (!HasOneLane() || EnemyManager::Instance().Target.Value()) return 0;
    constexpr float preferred = 0.5f;  // the own lane, unless there is more to strike elsewhere
    const Vector3 party = _owner->Place().WorldPosition();
    std::map<int, float> worth;  // of each lane, counted from the own one
    for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
        const Vector3 way = enemy->Place().WorldPosition() - party;
        const int lane = static_cast<int>(std::lround(way.x / LaneWidth));
        if (IsAhead(way)) worth.try_emplace(lane, lane == 0 ? preferred : 0).first->second += 1 - way.z / Far;
    }
    const auto best = std::ranges::max_element(worth, {}, [](const auto& lane) { return lane.second; });
    return best == worth.end() ? 0 : LaneWidth * static_cast<float>(best->first);
}

void ActiveSkillBase::SetUp()
{
    _aside = FindLane();
    if (const auto wonder = Self().Find("Wonder")) wonder->place.position.x = _aside;
    const auto brain = CameraBrain::Main();
    if (IsOwn() && brain) _timeline->Bind("CameraRigTrack", &brain->Self());
}

void ExplosionSkill::SetUp()
{
    ActiveSkillBase::SetUp();
    ColliderObject->place.position.x = Aside();
    auto& space = *ColliderObject->Get<BoxCollider>();
    if (_length <= 0) _length = space.size.z;
    const bool isOnRoad = !EnemyManager::Instance().Target.Value();
    const float behind = isOnRoad ? Passed : 0;
    space.size.z = behind + (isOnRoad ? Far : _length);
    space.center.z = space.size.z / 2 - behind;
    if (IsOwn()) Timeline()->Bind("CollisionActivateTrack", ColliderObject);
}

const Ref<Entity>& ShootSkill::SkillCollider() const { return Attack->GetCollider(); }

void ShootSkill::SetUp()
{
    ActiveSkillBase::SetUp();
    Attack->SetUp(Owner(), Offset, static_cast<int>(std::lround(Aside() / LaneWidth)));
}

void ShootSkill::Shoot() { Attack->Spawn(); }

}
