#pragma once

#include <string>

namespace tools {

// Players whom every screen must bear. Both change whoever has begun to play in that folder of data.

void MakeRich(const std::string& data);       // has done and has everything, in numbers of nine digits
void GiveLongNames(const std::string& data);  // to him and to everybody whom he meets, as long as names may be

}
