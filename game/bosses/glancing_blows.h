#pragma once

#include "engine/object/object.h"
#include "game/data/master_types.h"

namespace Orvane {

class Character;
class PlayerController;

// Whose blows just glance off a boss's shields. After the second in a row the player sees who else could strike.
class GlancingBlows {
public:
    void Add(Models::Attributes hero, Models::Attributes boss, int shield)
    {
        _shield = shield;
        _count = IsOf(hero, boss) ? _count + 1 : 1;
        _hero = hero;
        _boss = boss;
    }
    void Clear() { _count = 0; }
    bool AreEnough(Models::Attributes hero, Models::Attributes boss) const { return _count >= 2 && IsOf(hero, boss); }
    int LastShield() const { return _shield; }

private:
    bool IsOf(Models::Attributes hero, Models::Attributes boss) const { return hero == _hero && boss == _boss; }

    Models::Attributes _hero = Models::Attributes::Nothing, _boss = Models::Attributes::Nothing;
    int _count = 0, _shield = 0;
};

// Of the party itself: the strongest who may come now, or else whoever may come soon. None if all of them are as weak.
Ref<Character> BestAgainst(Models::Attributes boss, const PlayerController& party);

}
