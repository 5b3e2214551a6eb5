#pragma once

#include <map>
#include <string>

#include "framework/app/behaviour.h"

namespace engine {
class WorldText;
}

namespace Orvane {

class EnemyController;
class PlayerController;

// Short words on the road, beside what they are about: what to do with whom one meets, and when. They stop nobody.
class TutorialWords : public BrindleBehaviour {
public:
    void Follow(PlayerController& party);
    void LeadToShields(bool leads) { _leadsToShields = leads; }

protected:
    void OnLateUpdate() override;

private:
    struct Word {
        const char* words = "";
        int times = 0;
    };
    void TellWhereToDash();
    void TellOfEnemy();
    void TellOfRing();
    void Forgive(int damage);
    void KeepInView() const;
    void Say(const std::string& words);

    Ref<Entity> EnemyWordTemplate, WordTemplate;

    Ref<PlayerController> _party;
    std::map<std::string, Word> _toTellOf;  // by an enemy's id
    Ref<EnemyController> _told;             // the next one, or nobody
    Ref<WorldText> _enemyWord;              // over him
    Ref<WorldText> _word;                   // at the party's heels
    SerialSubscription _wordEnds;
    int _ringsToTellOf = 3;
    int _toForgive = 3;  // hits on the way to the boss
    bool _ringCloses = false, _hasDashed = false, _leadsToShields = false;
    bool _isToLeap = false;  // red ground
};

}
