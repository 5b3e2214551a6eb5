#pragma once

#include "engine/core/function.h"
#include "engine/net/wire.h"
#include "framework/names.h"

namespace Orvane {

// What an action must know to do the same on every member. Whoever calls it draws all chance beforehand and packs it in
// here; the action alone knows what the bytes mean.
struct ActionParam {
    engine::Bytes Bytes;

    template<class... T> static ActionParam Of(const T&... values)
    {
        net::Writer writer;
        (Write(writer, values), ...);
        return {writer.Take()};
    }
    // What they don't hold, or hold too much of, is a FormatException.
    template<class T> T Read() const
    {
        net::Reader reader(Bytes);
        T value;
        using net::Read;
        Read(reader, value);
        reader.End();
        return value;
    }
};

using ParamCreator = Function<ActionParam()>;  // packs anew for each call

// A skill's: which one of the enemy's it is, then what its action needs.
struct EnemySkillActionParam {
    std::int16_t SkillIndex = -1;  // the action's own
    Orvane::ActionParam ActionParam;

    Orvane::ActionParam Pack() const;
    static EnemySkillActionParam Unpack(const Orvane::ActionParam& param);
};

}
