#pragma once

#include <memory>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/object/component.h"
#include "engine/rx/subject.h"

namespace engine {

class Scene;

// Where an entity stands, relative to its parent.
struct Transform {
    explicit Transform(Entity& self) : _self(self) {}

    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1, 1, 1};

    Vector3 WorldPosition() const;
    Quaternion WorldRotation() const;
    Vector3 WorldScale() const;  // exact as long as nothing above is both turned and unevenly scaled
    void SetWorldPosition(const Vector3& position);
    void SetWorldRotation(const Quaternion& rotation);

    Vector3 ToWorld(const Vector3& point) const;
    Vector3 ToLocal(const Vector3& point) const;  // a scale of 0 counts as 1 there
    Vector3 Forward() const { return WorldRotation() * Vector3::Forward; }
    Vector3 Right() const { return WorldRotation() * Vector3::Right; }
    Vector3 Up() const { return WorldRotation() * Vector3::Up; }

private:
    Entity& _self;
};

// A named thing in a scene, with components and children.
class Entity final : public Object {
public:
    Transform place{*this};
    std::string tag;
    int layer = 0;
    Life life;  // ends when the entity is destroyed

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    engine::Scene* Scene() const { return _scene; }  // none for a template

    // ---- Activity ----

    void SetActive(bool active);
    bool IsActiveSelf() const { return _active; }
    bool IsActive() const { return _live; }  // with everything above it, in a scene

    Stream<Unit> Activated();  // from now on; they end with the entity
    Stream<Unit> Deactivated();
    Stream<Unit> Destroyed();  // once

    void TellTouch(const Touch& touch, TouchPhase phase);  // called by the physics

    // ---- Components ----

    template<class T> Ref<T> Get() const
    {
        for (const auto& component : _components) {
            if (auto* found = Cast<T>(component.get())) return found;
        }
        return {};
    }
    template<class T> Ref<T> Add() { return static_cast<T*>(&AddComponent(ComponentTypeOf<T>())); }
    template<class T> Ref<T> GetOrAdd()
    {
        const auto found = Get<T>();
        return found ? found : Add<T>();
    }
    template<class T> Ref<T> GetInParent() const  // the nearest, this one included
    {
        for (auto* at = this; at; at = at->_parent) {
            if (const auto found = at->Get<T>()) return found;
        }
        return {};
    }
    template<class T> Ref<T> GetInChildren(bool inactive = true) const  // this one first, depth first
    {
        if (!inactive && !_live) return {};
        if (const auto found = Get<T>()) return found;
        for (const auto* child : _children) {
            if (const auto found = child->GetInChildren<T>(inactive)) return found;
        }
        return {};
    }
    template<class T> std::vector<Ref<T>> GetAllInChildren(bool inactive = true) const
    {
        std::vector<Ref<T>> all;
        Visit([&](const Entity& entity) {
            if (!inactive && !entity._live) return;
            for (const auto& component : entity._components) {
                if (auto* found = Cast<T>(component.get())) all.push_back(found);
            }
        });
        return all;
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }
    Component& AddComponent(const ComponentType& type);

    // ---- The tree ----

    Entity* Parent() const { return _parent; }
    void SetParent(Entity* parent, bool keepWorldPlace = true);         // none: to the top of its scene
    const std::vector<Entity*>& Children() const { return _children; }  // what is destroyed this frame still counts
    std::vector<Ref<Entity>> ChildList() const;                         // a copy that stays good while destroying
    Entity& Child(std::size_t index) const;                             // throws IndexOutOfRangeException
    std::size_t SiblingIndex() const;
    void SetSiblingIndex(std::size_t index);
    Entity& Root();
    // Another number when a component or an object has come, moved or been taken away, here or anywhere below: what was
    // found by a search holds until then, but for what a Ref tells to be destroyed.
    std::uint32_t Change() const { return _change; }

    Ref<Entity> Find(std::string_view path) const;  // below: names with / between, each anywhere below the one before
    template<class F> void Visit(F&& visit) const   // this one first, depth first
    {
        visit(*this);
        for (const auto* child : _children) child->Visit(visit);
    }

    // ---- The end ----

    void Destroy();               // at the end of the frame; until then it stays usable
    void Destroy(float seconds);  // of game time
    void DestroyNow();            // its hooks run inside the call; what stands on the stack runs on over a dead object
    bool IsDestroyed() const { return _doomed; }
    void KeepOverScenes();  // with its whole tree

private:
    friend class World;
    friend class Cloner;

    explicit Entity(std::string name) : _name(std::move(name)) {}
    ~Entity() override;

    template<class T> static T* Cast(Component* component)
    {
        if constexpr (std::is_final_v<T> && std::is_base_of_v<Component, T>) {
            return typeid(*component) == typeid(T) ? static_cast<T*>(component) : nullptr;
        } else {
            return dynamic_cast<T*>(component);
        }
    }

    struct Signals {
        Subject<Unit> activated, deactivated, destroyed;
    };
    Signals& Told();
    void TellTreeChange() const;
    void NoteChange();

    std::string _name;
    engine::Scene* _scene = nullptr;
    Entity* _parent = nullptr;
    std::vector<Entity*> _children;  // owned
    std::vector<std::unique_ptr<Component>> _components;
    std::unique_ptr<Signals> _signals;
    std::uint32_t _change = 0;
    bool _active = true;
    bool _live = false;
    bool _doomed = false;   // waits for the end of the frame
    bool _ending = false;   // it was taken out, and never wakes again
    bool _removed = false;  // its end hooks have run, or those of something above it
};

template<class T> Ref<T> Component::Get() const { return _self->Get<T>(); }
template<class T> Ref<T> Component::GetInParent() const { return _self->GetInParent<T>(); }
template<class T> Ref<T> Component::GetInChildren(bool inactive) const { return _self->GetInChildren<T>(inactive); }
inline Transform& Component::Place() const { return _self->place; }

}
