#pragma once

#include <string>

// The four lanes of the course, of which something covers some: ".xx." are the two in the middle.
std::string Lanes(float left, float right);
std::string LanesAt(float x);
std::string Together(std::string lanes, const std::string& others);
