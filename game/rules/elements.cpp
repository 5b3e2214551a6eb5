/*
 * Keeps the relations between elements in one mapping, from an attribute to the one that beats it;
 * the test for strength reads it from the struck side.
 */
#include "game/rules/elements.h"

namespace Orvane::Rules {

Models::Attributes GetWeaknessAttribute(Models::Attributes source)
{
    switch (source) {
        case Models::Attributes::Fire:
            return Models::Attributes::Water;
        case Models::Attributes::Water:
            return Models::Attributes::Tree;
        case Models::Attributes::Tree:
            return Models::Attributes::Fire;
        case Models::Attributes::Light:
            return Models::Attributes::Darkness;
        case Models::Attributes::Darkness:
            return Models::Attributes::Light;
        default:
            return Models::Attributes::Nothing;
    }
}

bool IsStrongAgainst(Models::Attributes striker, Models::Attributes struck)
{
    // Nothing maps to Nothing, so without the first test it would be strong against itself. Water
    // striking Fire is true, Fire striking Water false.
    return striker != Models::Attributes::Nothing && striker == GetWeaknessAttribute(struck);
}

}
