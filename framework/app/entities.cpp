/*
 * Reaches from an entity to its children, its whole subtree or its parent.
 */
#include "framework/app/entities.h"

namespace Brindle::Host {

std::vector<Ref<Entity>> GetChildren(const Entity& source, bool recursive)
{
    auto all = source.ChildList();
    if (!recursive) return all;
    // The deep list is built from nothing by Visit, which passes the source as well; comparing
    // addresses keeps that out.
    all.clear();
    source.Visit([&](const Entity& entity) {
        if (&entity != &source) all.push_back(const_cast<Entity*>(&entity));
    });
    return all;
}

void DestroyChildren(const Entity& source)
{
    for (const auto& child : source.ChildList()) child->Destroy();
}

Entity& GetParent(const Entity& source)
{
    if (!source.Parent()) throw NullReferenceException(source.Name() + " has no parent");
    return *source.Parent();
}

}
