#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <string>

namespace service {

// How many connections of each of its two kinds this process can hold: for calls and for rooms. It takes as many files
// as the system lets it have, and stays within the machine's memory.
std::size_t FindPlaces();

// Where connections come from. When all places are taken, the address that has the most of them makes room for the next
// one: so no device can lock out others, however many connections it opens.
class Origins {
public:
    // As many hold it as there are connections from there.
    using Origin = std::shared_ptr<const std::string>;
    Origin Enter(const std::string& address);

private:
    std::map<std::string, Origin> _all;
    std::size_t _untilSwept = 0;
};

}
