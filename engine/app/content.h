#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/app/engine.h"
#include "engine/core/json.h"

// What artists and designers make. An address is a file: content/KIND/ADDRESS, with .json behind it unless it is a
// picture, font or sound. What the build makes, as the sounds, lies beside the program in the same order. Addresses may
// come from tables and servers, so none leads out of its folder.

namespace engine {

// Throws an ArgumentException for an address that is no plain path.
std::string ContentPath(std::string_view kind, std::string_view address);
bool HasContent(std::string_view kind, std::string_view address);
std::string ReadContent(std::string_view kind, std::string_view address);  // throws IOException if it is missing

// Tells of a file that something needs and that is missing or damaged, with the error in hand. It is logged, and
// whoever listens may tell the player, since a screen without one of its parts can lead nowhere.
void ReportDamage(const std::string& file);
struct ContentDamage {
    Subject<std::string> found;
};

// A record from a file. What doesn't fit is logged and keeps its default.
void ReadContentRecord(std::string_view kind, std::string_view address, const Type& type, void* value);

// A record that is read once. A missing file is logged and gives the defaults.
template<class T> const T& FindContent(std::string_view kind, const std::string& address)
{
    struct Cache {
        std::map<std::string, std::unique_ptr<T>> all;
    };
    auto& one = Own<Cache>().all[address];
    if (!one) {
        one = std::make_unique<T>();
        ReadContentRecord(kind, address, TypeOf<T>(), one.get());
    }
    return *one;
}
template<class T> const T& Settings(const std::string& address) { return FindContent<T>("settings", address); }

}
