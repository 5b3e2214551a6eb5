/*
 * Walks a Json value depth first and turns it into calls on a receiver: a container is opened, its
 * members follow in the order in which it holds them, and the same End closes object and array.
 */
#pragma once

#include "engine/core/json.h"

namespace engine {

// Tells a document to a receiver in the words in which the parser tells a text.
template<class Receiver> void Replay(const Json& json, Receiver& to)
{
    const auto& raw = json.Raw();
    if (const auto* object = std::get_if<Json::Object>(&raw)) {
        to.StartObject();
        for (const auto& [key, value] : *object) {
            to.Key(key);
            // One call deeper for each level of nesting, so the stack bounds the depth.
            Replay(value, to);
        }
        to.End();
    } else if (const auto* list = std::get_if<Json::List>(&raw)) {
        to.StartArray();
        for (const auto& value : *list) Replay(value, to);
        to.End();
    } else if (const auto* number = std::get_if<std::int64_t>(&raw)) {
        to.Integer(*number);
    } else if (const auto* real = std::get_if<double>(&raw)) {
        to.Real(*real);
    } else if (const auto* text = std::get_if<std::string>(&raw)) {
        to.String(*text);
    } else if (const auto* flag = std::get_if<bool>(&raw)) {
        to.Bool(*flag);
    } else {
        to.Null();
    }
}

}
