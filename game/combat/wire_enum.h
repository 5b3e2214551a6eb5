#pragma once

#include "engine/core/exception.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "engine/net/binary.h"
#include "framework/names.h"

// Enumerations as combat's records carry them: in 16 bits, and only what has a name.
namespace Orvane {

template<class E> void WriteEnum(net::Writer& writer, E value) { writer.Int16(static_cast<std::int16_t>(value)); }

template<class E> void ReadEnum(net::Reader& reader, E& value)
{
    const auto number = reader.Int16();
    if (!NamesOf(Tag<E>{}).Find(std::int32_t{number}))
        throw FormatException(Format("there is no such kind: {0}", number));
    value = static_cast<E>(number);
}

}
