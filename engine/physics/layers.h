#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// Every entity is on one of 32 layers. A game names them once, and says whose colliders tell each other of touches.
namespace engine {

constexpr std::uint32_t LayerBit(int layer) { return 1u << layer; }
constexpr std::uint32_t EveryLayer = ~0u;

struct LayerRule {
    std::string_view name;
    int layer;
    std::uint32_t touches = 0;  // the bits of other layers; saying it on one side is enough
};
bool AddLayers(std::initializer_list<LayerRule> rules);  // as the process starts

int FindLayer(std::string_view name);                            // -1 if there is none
std::uint32_t LayerMask(const std::vector<std::string>& names);  // leaves out, and logs, what there isn't
std::uint32_t TouchedBy(int layer);

}
