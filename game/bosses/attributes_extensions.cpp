/*
 * Turns an attribute into effect template names: the aura goes by its name, the change by its
 * number plus one.
 */
#include "game/bosses/attributes_extensions.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

namespace Orvane {

std::string AttributesExtensions::GetAuraEffectAddress(Models::Attributes source)
{
    return Format("eff_pfb_{0}Aura_loop.template", Name(source));
}

std::string AttributesExtensions::GetChangeEffectAddress(Models::Attributes source)
{
    return Format("AttributeChange_{0}.template", static_cast<int>(source) + 1);
}

}
