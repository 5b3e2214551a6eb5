#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/names.h"

namespace Orvane {

// Codes that name a team's room, easy to read out: no 0, 1, I or O.
//
// A code shows the generator's whole state, so whoever sees one can tell all that follow. Draw nothing secret here.
namespace TeamCodeGenerator {

class Xorshift32 {
public:
    explicit Xorshift32(std::uint32_t seed) : state(seed ? seed : 1) {}  // 0 would yield nothing but 0
    std::uint32_t Next();

private:
    std::uint32_t state;
};

std::string Generate();
std::string Code(std::uint32_t drawn);
bool IsCode(std::string_view text);  // whether it could be one

}

// The code of the team that the player is in, kept over a restart; empty when there is none.
namespace TeamCodeHolder {
std::string Get();
void Set(const std::string& teamCode);
void Delete();
}

}
