#pragma once

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace engine {
class Image;
class Label;
}

namespace Orvane {

class EnemyController;
class Gauge;
class PlayerUIStateIconController;
class RunCoordinator;

// The boss's name, life, anger and states, as long as the fight lasts.
class BossDisplay : public BrindleBehaviour {
public:
    void Bind(EnemyController& boss, RunCoordinator& run, float updateSpeed);
    void Clear();

protected:
    void OnUpdate() override;

private:
    void ShowEnd(bool isSpent);

    Ref<Label> BossName, BossAlias;
    Ref<Image> BossIcon, BossAttribute;
    Ref<Gauge> BossHpGauge, BossAngerGauge;
    Ref<Entity> AngerMark;    // while he is as angry as can be
    Ref<Entity> AngerWords;   // what follows: said once, instead of what he is called
    Ref<Entity> EndWords;     // that only a rush takes what is left of his life
    Ref<Gauge> ShieldsGauge;  // then: what still keeps it from him
    Ref<PlayerUIStateIconController> StateIcons;
    Ref<EnemyController> _boss;
    float _anger = 0;
    Property<float> _shields{1};
    float _angerToldFor = 0;  // seconds; it stays as it is until he is angry
    int _attribute = -1;
    Life _bossUIDisposables;
};

}
