#pragma once

#include <string>
#include <vector>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "framework/names.h"

namespace Orvane {

// The cells by which tables fill in an effect or a trigger, counted from 1. What is missing or no number throws a
// FormatException.
class EffectValues {
public:
    explicit EffectValues(const std::vector<std::string>& texts) : _texts(texts) {}

    const std::string& Text(std::size_t place) const
    {
        if (place > _texts.size()) throw FormatException(Format("value {0} is missing", place));
        return _texts[place - 1];
    }
    std::string TextOr(std::size_t place, std::string_view other) const
    {
        return place > _texts.size() ? std::string(other) : _texts[place - 1];
    }
    std::int32_t Int(std::size_t place) const { return ParseNumber<std::int32_t>(Text(place)); }
    float Rate(std::size_t place) const { return ParseNumber<float>(Text(place)) / 10000; }
    float Seconds(std::size_t place) const { return static_cast<float>(Int(place)) / 60; }  // it counts frames
    template<class E> E Kind(std::size_t place) const { return static_cast<E>(Int(place)); }

private:
    const std::vector<std::string>& _texts;
};

}
