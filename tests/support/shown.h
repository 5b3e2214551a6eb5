#pragma once

#include <functional>
#include <string>

#include "engine/core/json.h"

// Records for a reader: members of enumerations by their names, defaults left out, and what differs between two states.

engine::Json Shown(const engine::Type& type, const void* value);
template<class T> engine::Json Shown(const T& value) { return Shown(engine::TypeOf<T>(), &value); }

std::string Brief(const engine::Json& value);  // empty if all of it is as in a new record

// One line for each place that differs: "Orb.Free 30 > 0". Those in lists that have an ID are told apart by it.
void Compare(const std::string& where, const engine::Json& before, const engine::Json& now,
             const std::function<void(const std::string&)>& tell);
