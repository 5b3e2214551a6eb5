#pragma once

#include "engine/rx/flow.h"
#include "framework/app/behaviour.h"

namespace Orvane {

class CoinTrap;
class HomeCourseEditor;
class PlayerController;

// Who runs behind home has nobody at the controls. He steers himself: out of the way of enemies, or bravely at them, to
// some of the coins, and back to the lane that is his own. Nothing hurts him.
class PlayerAutoPlay : public BrindleBehaviour {
public:
    // How likely it is what he does. He grows more confident with the player's level.
    struct Rates {
        float Jump;  // the weights of his answers to an enemy
        float MoveLane;
        float Attack;  // he stays on his lane and meets it
        float Coin;    // the percentage of coins that he lets pass
    };
    static Rates RatesOf(int playerLevel);

    bool IsInAction() const { return _isInAction; }
    void ToGetCoin(const CoinTrap& coin);
    void OnHitToEnemy();

protected:
    void OnStart() override;

private:
    Flow<Unit> Act(float seconds);
    void AnswerEnemy();
    void MoveLane(bool toTheRight);
    void Jump();

    Ref<PlayerController> _author;
    int _firstLaneIndex = 0;
    bool _isInAction = false;
    SerialSubscription _action;  // with the way back to his own lane; a new one takes its place
};

// A box ahead of a runner, in which he sees enemies.
class PlayerAutoPlayEnemyTrigger : public BrindleBehaviour {
protected:
    void OnTriggerEnter(const Touch& touch) override;
};

// A box ahead of the foremost runner. Who is nearest to a coin in it, and free, may go for it.
class PlayerAutoPlayCoinTrigger : public BrindleBehaviour {
protected:
    void OnLateUpdate() override;
    void OnTriggerEnter(const Touch& touch) override;

private:
    Ref<Orvane::HomeCourseEditor> HomeCourseEditor;
};

}
