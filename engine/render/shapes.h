#pragma once

#include <string>
#include <string_view>

// Drawings as text. What stands within one drawing's <svg> can go into another.
namespace engine {

std::string WithinSvg(std::string_view file);

// A figure in a pose, its feet at the origin.
std::string FigureShapes(std::string_view figure, const std::string& motion, float seconds);

// Drawings may show figures and other drawings of content/pictures, so that each is drawn only once:
//     <use href="figures/CHR1008001" motion="win" at="0.4" transform="translate(128 300) scale(1.5)"/>
//     <use href="pictures/card/fire.svg"/>
std::string WithUsed(std::string svg);

}
