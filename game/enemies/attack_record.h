#pragma once

#include <algorithm>
#include <limits>
#include <vector>

#include "engine/net/wire.h"
#include "framework/names.h"

// What the member who decides on an attack tells the others of it. A record goes as its FIELDS; one with a list in it
// has a Write and a Read of its own, since such lists are counted in 16 bits. Bytes that can't be the record are a
// FormatException.
namespace Orvane {

template<class T> void WriteAll(net::Writer& writer, const std::vector<T>& all)
{
    const auto count = std::min<std::size_t>(all.size(), std::numeric_limits<std::int16_t>::max());
    writer.Int16(static_cast<std::int16_t>(count));
    for (std::size_t i = 0; i < count; ++i) Write(writer, all[i]);
}

template<class T> void ReadAll(net::Reader& reader, std::vector<T>& all)
{
    const auto count = reader.Int16();
    if (count < 0) throw FormatException("fewer than none");
    all.clear();
    for (int i = 0; i < count; ++i) Read(reader, all.emplace_back());  // grows only as far as the bytes reach
}

}
