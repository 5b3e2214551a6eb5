#pragma once

#include "engine/core/function.h"
#include "engine/object/object.h"
#include "engine/rx/flow.h"

namespace engine {

class Entity;
class Component;
struct Transform;

class Collider;

// One of an object's colliders, or of what its body carries, and another object's.
struct Touch {
    Ref<Collider> own;
    Ref<Collider> other;
};
enum class TouchPhase : std::uint8_t { Enter, Stay, Exit };

// The hooks that the engine calls. A class is listed only for those that it overrides.
enum class Hook : std::uint8_t { PhysicsStep, Update, LateUpdate };

struct ComponentType {
    std::string name;  // with its namespace, as templates and logs say it
    const std::type_info* info = nullptr;
    const FieldTable& (*fields)() = nullptr;
    Component* (*make)() = nullptr;                // none for an abstract one
    const std::vector<Field>& References() const;  // the fields that hold references, directly or deeper
    std::size_t index = 0;                         // among all classes
    int order = 0;  // lower ones are updated first; a class says `static constexpr int executionOrder`
    bool hooks[3] = {};
    bool feels = false;  // it wants to know of touches

private:
    mutable std::optional<std::vector<Field>> _references;
};

bool HoldsReferences(const Type& type);  // directly or deeper
// Calls the function for each reference in a value.
void ForEachReference(const Type& type, void* value, const Function<void(const Type&, void* reference)>& visit);

// Behaviour and data on an entity. Its life:
//
//     constructor -> OnCreate -> OnEnable -> OnStart -> physics steps, updates -> OnDisable -> OnDestroy -> destructor
//
// OnCreate comes when the entity is first active in the scene, OnStart once before its first update; OnEnable and
// OnDisable at each change of activity. An object that begins switched off gets none of them until it is switched on,
// yet others may already call its members: make what they touch in the constructor. A base class that works in a hook
// makes it final and offers its heirs another one.
//
// Functions that end with `life` may capture `this`: give subscriptions to it with AddTo(this), and hand out streams
// made by Defer or by a flow.
class Component : public Object {
public:
    Life life;  // ends right after OnDestroy

    ~Component() override = default;

    Entity& Self() const { return *_self; }
    Transform& Place() const;
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return _running; }

    // The first of the kind (a component class or an interface) here, above or below; none reads as false.
    template<class T> Ref<T> Get() const;
    template<class T> Ref<T> GetInParent() const;
    template<class T> Ref<T> GetInChildren(bool inactive = true) const;

    // A stream that doesn't start after this component's end, and ends quietly with it.
    template<class F, class T = rx::Element<std::invoke_result_t<F&>>> Stream<T> Defer(F make)
    {
        return EndWith(life, engine::Defer(std::move(make)));
    }

    const ComponentType& Class() const;

protected:
    Component() = default;

    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnPhysicsStep() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    // Two colliders touch, one of them a trigger. Told after each physics step to the objects of both, and to those
    // whose bodies carry them; Stay in every step, the first included. One that is switched off or destroyed meanwhile
    // doesn't exit, and enters anew when it is back.
    virtual void OnTriggerEnter(const Touch&) {}
    virtual void OnTriggerStay(const Touch&) {}
    virtual void OnTriggerExit(const Touch&) {}

    // Its object, or one above it, got another parent; or the object moved among its siblings or was marked for its
    // end.
    virtual void OnTreeChange() {}

private:
    friend class Entity;
    friend class World;
    friend class Cloner;
    template<class T> friend class HookProbe;

    Entity* _self = nullptr;
    const ComponentType* _class = nullptr;
    std::uint32_t _change = 0;      // counts switches, so that a hook may switch again
    std::uint32_t _places[3] = {};  // in the lists of hooks
    static constexpr std::uint32_t nowhere = ~0u;
    std::uint32_t _placeInClass = nowhere;  // in the list of those that can be found
    bool _enabled = true;
    bool _running = false;  // enabled on an active entity
    bool _created = false;
    bool _started = false;
};

// Tells which hooks T overrides. As a friend of Component it sees the hooks that T left alone; one that it can't see is
// T's own.
template<class T> class HookProbe {
public:
    static consteval bool Steps()
    {
        if constexpr (requires { &T::OnPhysicsStep; }) return !std::is_same_v<decltype(&T::OnPhysicsStep), Plain>;
        return true;
    }
    static consteval bool Updates()
    {
        if constexpr (requires { &T::OnUpdate; }) return !std::is_same_v<decltype(&T::OnUpdate), Plain>;
        return true;
    }
    static consteval bool LateUpdates()
    {
        if constexpr (requires { &T::OnLateUpdate; }) return !std::is_same_v<decltype(&T::OnLateUpdate), Plain>;
        return true;
    }
    static consteval bool Feels()
    {
        if constexpr (requires {
                          &T::OnTriggerEnter;
                          &T::OnTriggerStay;
                          &T::OnTriggerExit;
                      }) {
            return !std::is_same_v<decltype(&T::OnTriggerEnter), Told> ||
                   !std::is_same_v<decltype(&T::OnTriggerStay), Told> ||
                   !std::is_same_v<decltype(&T::OnTriggerExit), Told>;
        }
        return true;
    }

private:
    using Plain = void (Component::*)();
    using Told = void (Component::*)(const Touch&);
};

void AddComponentType(ComponentType& type);
const ComponentType* FindComponentType(std::string_view name);  // full, or short where only one fits
const ComponentType* FindComponentType(const std::type_info& info);

template<class T> const ComponentType& ComponentTypeOf()
{
    static const ComponentType& known = []() -> ComponentType& {
        static ComponentType type;
        type.info = &typeid(T);
        type.name = TypeName(typeid(T));
        type.fields = []() -> const FieldTable& { return FieldsOf(Tag<T>{}); };
        if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
            type.make = []() -> Component* { return new T; };
        }
        if constexpr (requires { T::executionOrder; }) type.order = T::executionOrder;
        type.hooks[0] = HookProbe<T>::Steps();
        type.hooks[1] = HookProbe<T>::Updates();
        type.hooks[2] = HookProbe<T>::LateUpdates();
        type.feels = HookProbe<T>::Feels();
        AddComponentType(type);
        return type;
    }();
    return known;
}

template<std::derived_from<Component> T> void RegisterComponent(T*)  // called by FIELDS
{
    ComponentTypeOf<T>();
}

// What animations, timelines and signals may call by name:
//
//     EVENTS(Telop, OnComplete)
//
// An operation takes nothing, a number or a text.
struct EventArgument {
    int number = 0;
    float real = 0;
    std::string text;
};
using EventCall = bool (*)(Component&, const EventArgument&);  // false: not of this class
void AddEvents(std::string_view names, std::initializer_list<EventCall> calls);
bool CallEvent(Component& target, std::string_view name,
               const EventArgument& argument);                                         // false: it has none of the name
bool CallEvent(Entity& target, std::string_view name, const EventArgument& argument);  // every component that has it

template<class T, class R, class C> void CallOperation(T& object, R (C::*operation)(), const EventArgument&)
{
    (void)(object.*operation)();
}
template<class T, class R, class C, class A>
void CallOperation(T& object, R (C::*operation)(A), const EventArgument& argument)
{
    using Wanted = std::remove_cvref_t<A>;
    if constexpr (std::is_same_v<Wanted, std::string>) {
        (void)(object.*operation)(argument.text);
    } else if constexpr (std::is_same_v<Wanted, EventArgument>) {
        (void)(object.*operation)(argument);
    } else if constexpr (std::is_floating_point_v<Wanted>) {
        (void)(object.*operation)(argument.real);
    } else {
        (void)(object.*operation)(static_cast<Wanted>(argument.number));
    }
}
template<auto M, class T> bool CallOperation(Component& target, const EventArgument& argument)
{
    auto* object = dynamic_cast<T*>(&target);
    if (object) CallOperation(*object, M, argument);
    return object != nullptr;
}

}

#define EVENTS(...) ENGINE_EVENTS(ENGINE_CAT(Events, __COUNTER__), __VA_ARGS__)
#define ENGINE_EVENTS(N, T, ...)                                                        \
    namespace {                                                                         \
    template<auto... M> struct N {                                                      \
        [[gnu::used]] static inline const bool known =                                  \
            (engine::AddEvents(#__VA_ARGS__, {&engine::CallOperation<M, T>...}), true); \
    };                                                                                  \
    template struct N<ENGINE_EACH(ENGINE_ITEM, T, __VA_ARGS__)>;                        \
    }
