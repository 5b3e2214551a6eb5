#pragma once

#include <map>

#include "framework/app/behaviour.h"
#include "framework/records/record_object.h"

// Short ways over the children of a container, whose content screens build anew, and over records.
namespace Brindle::Host {

inline std::size_t GetChildCount(const Entity& source) { return source.Children().size(); }
inline Entity& GetChild(const Entity& source, std::size_t index) { return source.Child(index); }
std::vector<Ref<Entity>> GetChildren(const Entity& source, bool recursive = false);
void DestroyChildren(const Entity& source);
inline Entity& GetRoot(Entity& source) { return source.Root(); }
Entity& GetParent(const Entity& source);  // the top has none: a NullReferenceException

// Relative to the parent.
inline Vector3 GetPosition(const Entity& source) { return source.place.position; }
inline void SetPosition(Entity& source, const Vector3& position) { source.place.position = position; }
inline void SetScale(Entity& source, const Vector3& scale) { source.place.scale = scale; }

// By their ID; one that stands twice throws an ArgumentException.
template<class T> std::map<std::string, T> ToDictionary(const std::vector<T>& source)
{
    std::map<std::string, T> all;
    for (const auto& record : source) {
        if (!all.emplace(record.ID, record).second) throw ArgumentException("\"" + record.ID + "\" stands twice");
    }
    return all;
}

}
