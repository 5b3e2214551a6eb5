#pragma once

#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/ai/move_actions.h"

// The ways of bosses. Who adds nothing has a name of his own all the same: his figure and his template ask for it.
namespace Orvane {

// Goes straight along the course, near and back.
class BossStreightBehaviour : public BossCustomizableBehaviour {
protected:
    void AddMoment(BehaviourTreeBuilder& tree, Moment moment) override;
};
class WeaverBehaviour final : public BossStreightBehaviour {};
class OkeanosBehaviour final : public BossStreightBehaviour {};

// A boss who takes back what has been loaded and not launched, whenever he leaves the distance.
class QueenBehaviour final : public BossStreightBehaviour {
    void OnStateChanged() override;
};

// Without anger: his template gives him no marker for it.
class MiniBossBehaviour final : public BossCustomizableBehaviour {};

// A boss who leaps between two places; his shields stand only while he is at the front, on his feet.
class BossAmphitheaterBehaviour : public BossCustomizableBehaviour, public IAmphitheater {
public:
    using Place = AmphitheaterPlace;
    Place CurrentPlace() const override { return _currentPlace; }
    void SetPlace(Place place) override { _currentPlace = place; }

protected:
    bool ShowsMarks() const override;
    void AddMoment(BehaviourTreeBuilder& tree, Moment moment) override;

private:
    Place _currentPlace = Place::Front;
};
class IzanagiBehaviour final : public BossAmphitheaterBehaviour {};

// A boss whom each strengthening that he gets makes glow once more.
class BahamutBehaviour final : public BossAmphitheaterBehaviour {
public:
    int BuffCount() const { return _buffCount; }

private:
    void OnInitialize() override;

    Ref<Entity> BuffEffect;
    int _buffCount = 0;
};

class InariBehaviour final : public BossAmphitheaterBehaviour {
    void OnStep() override;

    Ref<Entity> LandEffect;
    std::string LandingMotionName;
    bool _wasGrounded = true;
};

}
