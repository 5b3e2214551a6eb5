#include "engine/object/component.h"

#include <algorithm>
#include <map>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "engine/object/entity.h"
#include "engine/object/world.h"

namespace engine {

namespace {

std::vector<ComponentType*>& Types()
{
    static std::vector<ComponentType*> all;
    return all;
}

// Operations by name. Each knows whether a component is of its class.
std::map<std::string, std::vector<EventCall>, std::less<>>& Events()
{
    static std::map<std::string, std::vector<EventCall>, std::less<>> all;
    return all;
}

bool HoldsReferences(const Type& type, std::vector<const Type*>& above)
{
    if (type.kind == Kind::Reference) return true;
    if (std::ranges::find(above, &type) != above.end()) return false;
    above.push_back(&type);
    bool holds = false;
    if (type.kind == Kind::List || type.kind == Kind::Optional) {
        holds = HoldsReferences(type.element(), above);
    } else if (type.kind == Kind::Record) {
        holds =
            std::ranges::any_of(type.fields().All(), [&](const auto& f) { return HoldsReferences(f.type(), above); });
    }
    above.pop_back();
    return holds;
}

}

void AddComponentType(ComponentType& type)
{
    type.index = Types().size();
    Types().push_back(&type);
}

const ComponentType* FindComponentType(std::string_view name)
{
    const ComponentType* found = nullptr;
    for (const auto* type : Types()) {
        if (type->name == name) return type;
        const bool isShort = type->name.size() > name.size() + 2 && type->name.ends_with(name) &&
                             type->name[type->name.size() - name.size() - 1] == ':';
        if (!isShort) continue;
        if (found) throw ArgumentException("\"" + std::string(name) + "\" may be " + found->name + " or " + type->name);
        found = type;
    }
    return found;
}

const ComponentType* FindComponentType(const std::type_info& info)
{
    const auto found = std::ranges::find_if(Types(), [&](const auto* type) { return *type->info == info; });
    return found == Types().end() ? nullptr : *found;
}

const std::vector<Field>& ComponentType::References() const
{
    if (!_references) {
        _references.emplace();
        for (const auto& field : fields().All()) {
            if (HoldsReferences(field.type())) _references->push_back(field);
        }
    }
    return *_references;
}

void ForEachReference(const Type& type, void* value, const Function<void(const Type&, void*)>& visit)
{
    if (type.kind == Kind::Reference) return visit(type, value);
    if (type.kind == Kind::List || type.kind == Kind::Optional) {
        for (std::size_t i = 0; i < type.count(value); ++i) ForEachReference(type.element(), type.at(value, i), visit);
    } else if (type.kind == Kind::Record) {
        for (const auto& field : type.fields().All()) ForEachReference(field.type(), field.In(value), visit);
    }
}

bool HoldsReferences(const Type& type)
{
    std::vector<const Type*> above;
    return HoldsReferences(type, above);
}

const ComponentType& Component::Class() const { return *_class; }

void Component::SetEnabled(bool enabled)
{
    if (std::exchange(_enabled, enabled) == enabled || !_self || !_self->IsActive()) return;
    if (enabled) {
        World::Current().Wake(*this);  // a hook beside it may have come before its creation
    } else {
        World::Current().Switch(*this, false);
    }
}

void AddEvents(std::string_view names, std::initializer_list<EventCall> calls)
{
    auto call = calls.begin();
    for (const auto& name : Split(names, ",")) Events()[Trim(name)].push_back(*call++);
}

bool CallEvent(Component& target, std::string_view name, const EventArgument& argument)
{
    const auto found = Events().find(name);
    if (found == Events().end()) return false;
    return std::ranges::any_of(found->second, [&](const auto call) { return call(target, argument); });
}

bool CallEvent(Entity& target, std::string_view name, const EventArgument& argument)
{
    bool heard = false;
    for (std::size_t i = 0; i < target.Components().size(); ++i) {
        heard = CallEvent(*target.Components()[i], name, argument) || heard;
    }
    return heard;
}

}
