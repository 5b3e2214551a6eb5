#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

// Comes along a lane and does one good, though it wasn't meant for anybody. The boss sees it taken, and his face tells.
class GiftObject final : public ShotAttackObject {
public:
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override
    {
        ShotAttackObject::OnHit(collider, other);
        if (std::exchange(_isTaken, true)) return;
        if (Shown) Shown->SetActive(false);
        if (Taken) Taken->SetActive(true);
        PlaySFX(TakenSFXParam, life);
        const auto boss = EnemyManager::Instance().Target.Value();
        if (const auto view = boss ? boss->MotionController() : nullptr) view->PlayAction(Reaction, 0);
        Destroy(TakenTime);
    }

private:
    void OnPhysicsStep() override
    {
        if (!_isTaken) ShotAttackObject::OnPhysicsStep();
    }

    Ref<Entity> Shown, Taken;  // before, and after
    float TakenTime = 0.8f;
    SFXParam TakenSFXParam;
    std::string Reaction;  // a motion
    bool _isTaken = false;
};

FIELDS(GiftObject, BASE(ShotAttackObject), Shown, Taken, TakenTime, TakenSFXParam, Reaction)

}
