#include "engine/object/object.h"

#include <vector>

#include "engine/app/engine.h"
#include "engine/core/exception.h"
#include "engine/core/text.h"

namespace engine {

namespace {

// Never freed: references are asked until the very end of the process.
struct Table {
    std::vector<std::uint32_t> generations{0};
    std::vector<std::uint32_t> free;
    std::int32_t lastInstance = 0;
};

Table& Objects()
{
    static auto* table = new Table;
    return *table;
}

}

objects::Slots objects::slots{Objects().generations.data()};

Object::Object()
{
    auto& table = Objects();
    if (table.free.empty()) {
        table.generations.push_back(1);
        objects::slots.generations = table.generations.data();
        _slot = static_cast<std::uint32_t>(table.generations.size() - 1);
    } else {
        _slot = table.free.back();
        table.free.pop_back();
    }
    _generation = table.generations[_slot];
    _instance = ++table.lastInstance;
}

Object::~Object()
{
    Vanish();
    Objects().free.push_back(_slot);
}

void Object::Vanish()
{
    auto& generation = Objects().generations[_slot];
    if (generation == _generation) ++generation;
}

namespace {

// Whose it may have been: the fields for such a thing that nothing is bound to.
std::string OpenFields(const std::type_info& type)
{
    if (!Engine::IsRunning()) return "";
    std::vector<std::string> open;
    for (const auto& component : World::Current().FindAll<Component>()) {
        void* record = dynamic_cast<void*>(component.Get());
        for (const auto& field : component->Class().References()) {
            const auto& kind = field.type();
            if (kind.kind != Kind::Reference || *kind.info != type || kind.bound(field.In(record))) continue;
            open.push_back(component->Class().name + "." + std::string(field.name) + " on " + component->Self().Name());
        }
    }
    return open.empty() ? "" : "; open are " + Join(", ", open);
}

}

void ThrowNullReference(const std::type_info& type)
{
    throw NullReferenceException("no " + TypeName(type) + " here (never set, or destroyed)" + OpenFields(type));
}

}
