#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>
#include <typeinfo>

#include "engine/core/exception.h"
#include "engine/core/fields.h"

namespace engine {

namespace objects {
// For each slot the generation of the object that lives in it. A reference compares its own.
struct Slots {
    std::uint32_t* generations = nullptr;
};
extern Slots slots;
}

// What a scene is made of: entities and their components. How anything remembers one is a Ref.
class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    std::int32_t InstanceID() const { return _instance; }  // in the order in which things were made
    virtual std::string TypeName() const { return engine::TypeName(typeid(*this)); }

protected:
    void Vanish();  // references turn false now; the object itself may still stand on the stack

private:
    template<class T> friend class Ref;
    friend class Cloner;

    std::uint32_t _slot;
    std::uint32_t _generation;
    std::int32_t _instance;

    // While a tree is copied, the original knows its copy: re-pointing needs no map.
    Object* _copy = nullptr;
    std::uint32_t _copyStamp = 0;
};

[[noreturn]] void ThrowNullReference(const std::type_info& type);

// Remembers an entity, a component or an interface of one. It reads as none once the target is destroyed; using it then
// throws a NullReferenceException that names the type.
template<class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target)
    {
        if (target) Remember(AsObject(target));
    }
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : _target(other.Get()), _slot(other._slot), _generation(other._generation)
    {
    }

    T* Get() const { return *this ? _target : nullptr; }
    T* operator->() const
    {
        if (!*this) ThrowNullReference(typeid(T));
        return _target;
    }
    T& operator*() const { return *operator->(); }

    explicit operator bool() const { return _target && objects::slots.generations[_slot] == _generation; }
    bool IsSet() const { return _target != nullptr; }  // asks the reference alone, not whether the target lives

    template<class U> bool operator==(const Ref<U>& other) const
    {
        return _slot == other._slot && _generation == other._generation;
    }
    std::size_t Hash() const { return _slot * 0x9E3779B97F4A7C15u ^ _generation; }

    static void Describe(Type& type)
    {
        type.kind = Kind::Reference;
        type.info = &typeid(T);
        type.bind = [](void* reference, Object* target) {
            if constexpr (std::is_base_of_v<Object, T>) {
                *static_cast<Ref*>(reference) = Ref(static_cast<T*>(target));
            } else {
                *static_cast<Ref*>(reference) = Ref(dynamic_cast<T*>(target));
            }
        };
        type.bound = [](const void* reference) -> Object* {
            T* target = static_cast<const Ref*>(reference)->Get();
            return target ? AsObject(target) : nullptr;
        };
        type.fits = [](Object* target) { return dynamic_cast<T*>(target) != nullptr; };
        // The platform's own classes are not: the only button of a scene is nobody's but its screen's.
        type.sought = !std::string_view(typeid(T).name()).starts_with("N6engine");
    }

private:
    template<class U> friend class Ref;

    static Object* AsObject(T* target)
    {
        if constexpr (std::is_base_of_v<Object, T>) {
            return target;
        } else {
            return dynamic_cast<Object*>(target);
        }
    }
    void Remember(Object* object)
    {
        if (!object) return;
        _slot = object->_slot;
        _generation = object->_generation;
    }

    T* _target = nullptr;
    std::uint32_t _slot = 0;  // slot 0 belongs to nobody
    std::uint32_t _generation = 0;
};

}

template<class T> struct std::hash<engine::Ref<T>> {
    std::size_t operator()(const engine::Ref<T>& reference) const { return reference.Hash(); }
};
