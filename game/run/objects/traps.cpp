#include <vector>

#include "engine/animation/animator.h"
#include "engine/core/fields.h"
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "game/run/field.h"
#include "game/run/layer.h"
#include "game/run/objects/trap.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Who comes near sets it off: what it hides is there from then on.
class BoobyTrap final : public Trap {
private:
    void Initialize() override;
    void OnTriggerEnter(const Touch& touch) override;

    std::vector<Ref<Entity>> EffectList;
};

// Burns until something puts it out.
class FlamethrowerTrap final : public ImmortalTrap {
private:
    void OnTriggerEnter(const Touch& touch) override;
};

// Thorns that come and go. Each member's do so in their own time.
class RandomThornTrap final : public ImmortalTrap {
public:
    void Initialize() override;

private:
    Flow<Unit> ComeAndGo();

    std::vector<Ref<Animator>> Animators;  // of one thorn each
    float AppearTime = 1;
    float MinAppearInterval = 3;
    float MaxAppearInterval = 5;
};

FIELDS(Trap)
FIELDS(ImmortalTrap)
FIELDS(BoobyTrap, EffectList)
FIELDS(FlamethrowerTrap)
FIELDS(RandomThornTrap, Animators, AppearTime, MinAppearInterval, MaxAppearInterval)

void Trap::Initialize(std::shared_ptr<const Models::Trap> master)
{
    Master = std::move(master);
    Initialize();
}

void ImmortalTrap::Initialize()
{
    Trap::Initialize();
    Field::SetUpdateMode(Self(), Field::UpdateMode::Relative);
}

// ---- Kinds ----

void BoobyTrap::Initialize()
{
    Trap::Initialize();
    Field::SetUpdateMode(Self(), Field::UpdateMode::Relative);
}

void BoobyTrap::OnTriggerEnter(const Touch&)
{
    for (const auto& effect : EffectList) effect->SetActive(true);
}

void FlamethrowerTrap::OnTriggerEnter(const Touch& touch)
{
    if (touch.other->Self().layer == Layer::Synchro) DestroySelf();
}

void RandomThornTrap::Initialize()
{
    ImmortalTrap::Initialize();
    ComeAndGo().Subscribe([](Unit) {}).AddTo(this);
}

// One thorn after another, from the first to the last.
Flow<Unit> RandomThornTrap::ComeAndGo()
{
    constexpr float between = 0.2f;
    for (bool isUp = false;; isUp = !isUp) {
        for (const auto& thorn : Animators) {
            thorn->Play(isUp ? "hurdle2_enter" : "hurdle2_hide", 0, isUp ? 0.0f : 1.0f);
            co_await Timer(between);
        }
        co_await Timer(isUp ? AppearTime : SharedRandom().Range(MinAppearInterval, MaxAppearInterval));
    }
}

}
