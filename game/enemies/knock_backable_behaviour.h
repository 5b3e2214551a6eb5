#pragma once

#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/knock_back_manager.h"

namespace Orvane {

class ChangeStateAction;

// An ordinary enemy that thinks. A blow throws it in an arc along its lane, on every member by itself, and stuns it
// until it stands again.
class KnockBackableBehaviour : public CustomizableBehaviour {
public:
    DamageSourceType GetDamageSourceType() const override { return DamageSourceType::Zako; }
    bool IsKnockbacking() const override { return KnockBackManager->IsKnockBacking(); }
    void Initialize(Orvane::EnemyController& controller) final;
    void Step() final;
    float GetSpeedY() const override { return IsKnockbacking() ? _arc.SpeedY : CustomizableBehaviour::GetSpeedY(); }
    void SetKnockbackDistance(float newDistance) { KnockBackManager->SetKnockDefaultDistance(newDistance); }

protected:
    virtual void OnInitialize() = 0;  // makes its trees, or wires its reactions
    virtual void HoldPosition() {}    // leads its way again, from the beginning and after each landing
    virtual void OnStep() {}
    virtual void OnStartKnockBack() {}
    virtual void OnEndKnockBack() {}
    void OnLanded() override;
    void OnNetplayStream(net::NetplayStream& stream) override { CommonBehaviour::OnNetplayStream(stream); }

    Ref<Orvane::KnockBackManager> KnockBackManager;
    Ref<Orvane::ChangeStateAction> ChangeStateAction;  // none: it has no states

private:
    void BeginKnockBack();
    void EndKnockBack();

    KnockBackArc _arc;
};

}
