#pragma once

#include "engine/object/object.h"
#include "game/data/master_types.h"

namespace Orvane {

class Character;
class PlayerController;

// Whose blows just glance off a boss's shields. After the second in a row the player sees who else could strike, and
// from then on also when somebody stronger than the leader is free.
class GlancingBlows {
public:
    void Add(Models::Attributes hero, Models::Attributes boss, int shield)
    {
        _shield = shield;
        _count = IsOf(hero, boss) ? _count + 1 : 1;
        _hero = hero;
        _boss = boss;
        if (_count >= Enough) _told = boss;
    }
    void Clear(int shield)
    {
        _shield = shield;
        _count = 0;
    }
    bool AreEnough(Models::Attributes hero, Models::Attributes boss) const
    {
        return _count >= Enough && IsOf(hero, boss);
    }
    bool HasTold(Models::Attributes boss) const { return _told == boss; }
    int LastShield() const { return _shield; }

private:
    static constexpr int Enough = 2;

    bool IsOf(Models::Attributes hero, Models::Attributes boss) const { return hero == _hero && boss == _boss; }

    Models::Attributes _hero = Models::Attributes::Nothing, _boss = Models::Attributes::Nothing;
    Models::Attributes _told = Models::Attributes::Nothing;  // for which boss's colour
    int _count = 0, _shield = 0;
};

// Of the party itself: the strongest who may come now, or else whoever may come soon. None if all of them are as weak.
Ref<Character> BestAgainst(Models::Attributes boss, const PlayerController& party);

// Who should strike instead of the leader, as far as the player is to be told.
Ref<Character> BetterThanLeader(Models::Attributes boss, const PlayerController& party);

}
