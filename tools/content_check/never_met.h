/*
 * Keeps a hand-written table of names that may stay unused, and tells whether a given name is
 * covered by it. IsExcused walks the table and leaves the comparing to each entry's Means, which
 * knows whole names and beginnings. Nothing here changes at run time, so it can be asked from
 * anywhere and in any order.
 */
#pragma once

#include <algorithm>
#include <string_view>

namespace Orvane {

// What the game can do and nobody meets, with a word why. Whatever else no enemy and no hero does any more has been
// forgotten.
struct NeverMet {
    std::string_view what;  // a star stands for any ending
    std::string_view why;

    bool Means(std::string_view one) const
    {
        // The star is cut off before comparing, so "Event_Damage_Fixed*" covers Event_Damage_Fixed
        // itself and whatever goes on from there. Only a star at the end counts; without one the
        // whole name must be equal, so "Bonus" covers no longer name.
        return what.ends_with('*') ? one.starts_with(what.substr(0, what.size() - 1)) : one == what;
    }
};

// The groups are for the reader alone: a search goes through all of them, so a status listed here
// would excuse an effect of the same name, too.
inline constexpr NeverMet neverMet[] = {
    // Bad statuses
    {"SnowBall", "snow brings it, and no skill"},
    {"Freeze", "the snowman stands as still"},
    {"Torabasami", "the web holds as well, and doesn't bite"},
    {"LiftLock", "one seldom carries anything where it would matter"},
    {"PassiveSkillLock", "nobody would see what he has lost"},
    {"Destroy", "nothing is taken from anybody for good"},

    // Effects
    {"Event_Heal_Normal", "does nothing yet"},
    {"State_BadStatus_Permanent", "does nothing yet"},
    {"Bonus", "does nothing yet"},
    {"Event_Damage_Select*", "a blow has the weapon and the colour of who strikes"},
    {"Event_Damage_Fixed*", "whoever has grown shall feel it"},
    {"Event_Damage_Percent*", "whoever has grown shall feel it"},
    {"Event_Damage_Normal_NoKnockBack", "a hit is felt"},
    {"Event_Damage_Trap", "traps tell by themselves what they cost"},
    {"Event_BadStatus_ChangeTime", "for a hero who cures"},
    {"Event_CharacterChangeCT_Rise", "a leader who is bound tells the same more plainly"},
    {"Event_WeaknessCount_Reduse", "shields are broken by hand"},
    {"Event_ForceLaneMove", "nobody is pushed into what he has just avoided"},
    {"State_GoodStatus_DamageUp", "attack rises instead"},
    {"State_GoodStatus_SimpleDamageUp", "attack rises instead"},
    {"State_GoodStatus_BossDamageUp", "attack rises instead"},
    {"State_GoodStatus_LiftArmor", "one seldom carries anything where it would matter"},
    {"State_GoodStatus_AntiTrap", "thorns ask to be seen"},
    {"State_GoodStatus_AntiAttributeAttack", "no colour is safe from another"},
    {"State_GoodStatus_EventShieldBreak", "for an event that lends it"},

    // Blocks
    {"BLK1000001", "a straight road, for tests"},
    {"BLK1900006", "for a boss who is met with a cannon"},

    // Sounds
    {"jingle_new_character", "the gacha's staging has a music of its own"},
};

inline bool IsExcused(std::string_view what)
{
    return std::ranges::any_of(neverMet, [&](const auto& known) { return known.Means(what); });
}

}
