#pragma once

#include <string>
#include <vector>

#include "engine/rx/flow.h"
#include "engine/rx/time.h"
#include "framework/app/behaviour.h"

namespace engine {
class WorldFigure;
class WorldText;
}

namespace Orvane {

class BossCustomizableBehaviour;
class EnemySkillAction;
class RushGift;

// Somebody sleeps on a boss, and its signs show through how many heroes' skills it still does so. Each takes one. None
// left: it is awake, until a rush rocks it to sleep, faster than before. Each sign that is left makes a rush worth
// more, and one sees how much. What the boss does loudly himself it is used to: a skill at that moment takes none.
//
// Whoever has woken it may make up for that. As soon as he can the boss hushes it, and what comes to comfort it plays
// with the party: if that laughs, it sleeps again. His shields stand meanwhile, and the last one holds until that is
// over. Each party of a team comforts it for itself.
class Slumber final : public BrindleBehaviour {
public:
    bool IsAwake() const { return _left == 0; }
    void DrownOut(float seconds);  // his own noise begins

private:
    void OnStart() override;
    void OnUpdate() override;
    void Listen();
    void Hear();
    void Stir(const Ref<Entity>& sign);
    Flow<Unit> Hush();
    bool Minds(BossCustomizableBehaviour& boss) const;
    void Comfort(Ref<BossCustomizableBehaviour> boss);
    void Show(std::size_t left);

    Ref<Entity> Signs;                        // a child for each skill,
    std::size_t AtFirst = 0;                  // of which so many are there until the first rush
    Ref<Entity> Startled;                     // what one sees when one of them goes,
    Ref<Entity> Undisturbed;                  // and when his own noise has kept it,
    float StartledTime = 0.7f;                // for so long,
    Ref<Entity> Awake;                        // while there is none,
    Ref<RushGift> Thanks;                     // and in a rush that it sleeps through
    float Each = 0;                           // so much more each blow of that counts for a sign,
    float EachAtFirst = 0;                    // and in the first one,
    Ref<engine::WorldText> Worth;             // as one reads here
    std::string HushMotion;                   // of his; none where he has something else to do
    std::string LullabyMotion;                // every second time instead, if there is one
    float LullabyTime = 0;                    // of it, until his last shield may break
    Ref<EnemySkillAction> Comforter;          // meanwhile, if there is one
    std::vector<Ref<Entity>> Laughs;          // any of these is there: whoever was awake sleeps again,
    std::size_t Comforted = 2;                // with so many signs
    std::vector<std::string> DozingMotions;   // in which he sleeps as well
    std::vector<std::string> FiguresByDepth;  // how he is drawn: while it is awake, with one sign, ...
    Ref<engine::WorldFigure> _figure;
    std::size_t _left = 1;  // it sleeps from the beginning on
    std::size_t _loud = 0;
    int _hushes = 0;
    bool _isComforted = false;  // just now
    Scoped _spared;             // his last shield, meanwhile
    bool _isRocked = false;     // by a rush
    double _noisyUntil = 0;     // on the game's clock
    SerialSubscription _startled, _hushing, _open, _comforting;
};

}
