#pragma once

#include <optional>
#include <string>

#include "engine/app/assets.h"
#include "framework/names.h"

// Objects from templates: given, built in (a path), or downloaded (an address, which loads first).
namespace Brindle::Host::TemplateFactory {

struct Placing {
    std::optional<std::string> name;  // none: the template's own
    Entity* parent = nullptr;         // none: the top of the scene
    bool active = true;               // set last
    bool worldPositionStays = false;  // the template's position counts in the world, not below the parent
};

Entity& Clone(const Entity& original, const Placing& placing = {});
Entity& Clone(const std::string& path, const Placing& placing = {});  // a missing one throws an ArgumentException
Stream<Ref<Entity>> CloneAsync(const std::string& address, const Placing& placing = {});  // begins to load at the call

// The component for whose sake it is made.
template<class T> Ref<T> Clone(const Entity& original, const Placing& placing = {})
{
    return Clone(original, placing).template Get<T>();
}
template<class T> Ref<T> Clone(const std::string& path, const Placing& placing = {})
{
    return Clone(path, placing).template Get<T>();
}
template<class T> Stream<Ref<T>> CloneAsync(const std::string& address, const Placing& placing = {})
{
    return CloneAsync(address, placing).Map([](const Ref<Entity>& made) { return made->template Get<T>(); });
}

// The active object of that name if there is one; else a copy.
Entity& Unique(const Entity& original, const Placing& placing = {});

}
