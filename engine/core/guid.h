#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <string>

namespace engine {

// A number of 128 bits that nobody else has.
class Guid {
public:
    constexpr Guid() = default;
    static Guid NewGuid();

    std::string ToString() const;  // "d85b1407-351d-4694-9392-03acc5870eb1"
    std::int32_t GetHashCode() const;
    constexpr auto operator<=>(const Guid&) const = default;

private:
    std::array<std::uint8_t, 16> _bytes{};
};

}
