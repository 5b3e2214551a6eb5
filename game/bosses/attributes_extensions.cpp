#include "game/bosses/attributes_extensions.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

namespace Orvane {

Models::Attributes AttributesExtensions::GetWeaknessAttribute(Models::Attributes source)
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

std::string AttributesExtensions::GetAuraEffectAddress(Models::Attributes source)
{
    return Format("eff_pfb_{0}Aura_loop.template", Name(source));
}

std::string AttributesExtensions::GetChangeEffectAddress(Models::Attributes source)
{
    return Format("AttributeChange_{0}.template", static_cast<int>(source) + 1);
}

}
