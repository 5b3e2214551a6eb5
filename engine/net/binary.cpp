#include "engine/net/binary.h"

#include <bit>

#include "engine/core/exception.h"

namespace engine::net {

void Writer::Float(float value) { Int32(std::bit_cast<std::int32_t>(value)); }

void Writer::String(std::string_view text)
{
    Count(text.size());
    _bytes.insert(_bytes.end(), text.begin(), text.end());
}

ByteView Reader::Next(std::size_t count)
{
    if (count > _rest.size()) throw FormatException("the bytes end too early");
    const auto next = _rest.first(count);
    _rest = _rest.subspan(count);
    return next;
}

bool Reader::Bool()
{
    const auto value = Byte();
    if (value > 1) throw FormatException("neither true nor false: " + std::to_string(value));
    return value == 1;
}

float Reader::Float() { return std::bit_cast<float>(Int32()); }

std::size_t Reader::Count()
{
    const auto count = Int32();
    if (count < 0 || static_cast<std::size_t>(count) > _rest.size()) {
        throw FormatException("a count of " + std::to_string(count) + " with " + std::to_string(_rest.size()) +
                              " bytes left");
    }
    return static_cast<std::size_t>(count);
}

ByteView Reader::Part() { return Next(Count()); }

std::string Reader::String()
{
    const auto bytes = Part();
    return {bytes.begin(), bytes.end()};
}

void Reader::End() const
{
    if (!AtEnd()) throw FormatException(std::to_string(_rest.size()) + " bytes too many");
}

}
