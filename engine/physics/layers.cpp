/*
 * Keeps one table of layer names for the process, and a mask of touched layers for each number.
 * AddLayers fills it; the other functions read it. Layers must be 0 to 31, as they index the masks
 * unchecked.
 */
#include "engine/physics/layers.h"

#include <algorithm>

#include "engine/core/log.h"

namespace engine {

namespace {

struct Layers {
    std::vector<LayerRule> rules;
    std::uint32_t touches[32] = {};
};

Layers& Known()
{
    // Built on first use, so AddLayers can run while other globals are still being set up.
    static Layers known;
    return known;
}

}

bool AddLayers(std::initializer_list<LayerRule> rules)
{
    auto& known = Known();
    known.rules.insert(known.rules.end(), rules);
    for (const auto& rule : rules) {
        known.touches[rule.layer] |= rule.touches;
        for (int other = 0; other < 32; ++other) {
            // Layer 3 with touches 32 gets bit 5 in its own mask, and layer 5 gets bit 3.
            if (rule.touches & LayerBit(other)) known.touches[other] |= LayerBit(rule.layer);
        }
    }
    return true;
}

int FindLayer(std::string_view name)
{
    const auto& rules = Known().rules;
    const auto found = std::ranges::find(rules, name, &LayerRule::name);
    return found == rules.end() ? -1 : found->layer;
}

std::uint32_t LayerMask(const std::vector<std::string>& names)
{
    std::uint32_t mask = 0;
    for (const auto& name : names) {
        const int layer = FindLayer(name);
        if (layer < 0) {
            LogOnce(LogLevel::Warning, "there is no layer \"" + name + "\"");
        } else {
            mask |= LayerBit(layer);
        }
    }
    return mask;
}

std::uint32_t TouchedBy(int layer) { return Known().touches[layer]; }

}
