#pragma once

#include <map>
#include <typeindex>

#include "engine/object/entity.h"

namespace engine {

// A part of the world that comes and goes as a whole.
class Scene {
public:
    const std::string& Name() const { return _name; }
    const std::vector<Entity*>& Roots() const { return _roots; }

    template<class T> Ref<T> Find(bool inactive = true) const
    {
        for (const auto* root : _roots) {
            if (const auto found = root->GetInChildren<T>(inactive)) return found;
        }
        return {};
    }

private:
    friend class World;
    friend class Entity;
    std::string _name;
    std::vector<Entity*> _roots;  // owned
};

enum class LoadMode : std::uint8_t { Single, Additive };

// Holds references of a copy for which nobody was there yet.
struct OpenField {
    Ref<Component> owner;
    const Field* field;
};

// All that lives, and the order in which it is called.
class World {
public:
    World();
    ~World();
    static World& Current();
    void MakeCurrent();  // called by the engine, as each has its own

    // ---- Making ----

    Entity& NewEntity(std::string name, Entity* parent = nullptr);           // in the active scene
    static Entity* NewDetached(std::string name, Entity* parent = nullptr);  // for templates: never wakes
    static Entity* CloneDetached(const Entity& original, Entity* parent);
    static void FreeDetached(Entity* root);

    // A deep copy of a template or a live object: components, fields, children; references inside point to the copy.
    // It wakes before this returns, unless it is inactive.
    Entity& Clone(const Entity& original, Entity* parent = nullptr);

    // The same in two steps: a copy for which there is time now joins the active scene later.
    struct Newcomer {
        Entity* root = nullptr;  // owned by whoever has it, until it joins
        std::vector<OpenField> open;
    };
    static Newcomer CloneAhead(const Entity& original);
    Entity& Join(const Newcomer& newcomer);

    // ---- Finding ----

    // Every component of the kind, in the order in which they were made.
    template<class T> std::vector<Ref<T>> FindAll(bool inactive = true) const
    {
        std::vector<Ref<T>> all;
        for (auto* one : AllOfKind([](Object* o) { return dynamic_cast<T*>(o) != nullptr; }, typeid(T), inactive)) {
            all.push_back(dynamic_cast<T*>(one));
        }
        return all;
    }
    template<class T> Ref<T> Find(bool inactive = true) const
    {
        const auto all = FindAll<T>(inactive);
        return all.empty() ? Ref<T>() : all.front();
    }
    Ref<Entity> FindByName(std::string_view path) const;  // active ones; a path as Entity::Find takes it
    std::vector<Ref<Entity>> FindAllByName(std::string_view path) const;
    std::vector<Ref<Entity>> FindByTag(std::string_view tag) const;
    Component* FindOnly(const Type& reference) const;  // the only component that fits the reference, or none

    // ---- Scenes ----

    Scene& ActiveScene() const { return *_active; }
    void SetActiveScene(Scene& scene);
    Scene* FindScene(std::string_view name) const;
    const std::vector<std::unique_ptr<Scene>>& Scenes() const { return _scenes; }

    // `fill` makes the content while nothing wakes; then all creation hooks run, then the loaded event, then the rest.
    // A single load ends everything that is there first, except what is kept.
    Scene& LoadScene(const std::string& name, LoadMode mode, Function<void()> fill);
    void UnloadScene(Scene& scene);
    bool IsLoaded(const Scene* scene) const;  // not while its objects end with it

    struct ActiveChange {
        std::string before, now;
    };
    struct Loaded {
        std::string scene;
        LoadMode mode;
    };
    Subject<ActiveChange> activeSceneChanged;
    Subject<Loaded> sceneLoaded;
    Subject<std::string> sceneUnloaded;

    // ---- The loop's calls ----

    void RunStarts();     // OnStart of all that are new
    void Run(Hook hook);  // OnStart of all that are new, then the hook of all that have it
    void Sweep();         // removes what was destroyed

    std::size_t EntityCount() const { return _entities; }

private:
    friend class Entity;
    friend class Component;
    friend class Cloner;

    std::vector<Ref<Entity>> SearchNames(std::string_view path, bool firstOnly) const;
    std::vector<Component*> AllOfKind(bool (*fits)(Object*), const std::type_info& kind, bool inactive) const;

    // How activity spreads and hooks run.
    void Attach(Entity& root, Entity* parent, Scene* scene);  // a finished tree joins the world, and may wake
    void Detach(Entity& root);
    void SetScene(Entity& root, Scene* scene);
    void Refresh(Entity& entity);  // after something above it switched
    void Wake(Component& component);
    void Switch(Component& component, bool on);
    void Call(Component& component, void (Component::*hook)());
    static void Report(const Component& component);  // the exception that its hook threw
    void Enlist(Component& component);               // so that it can be found
    void List(Component& component, int hook);
    void Unlist(Component& component, int hook);
    // Runs all end-of-life hooks of the tree. False if that is under way already: then whoever began it frees the tree.
    bool End(Entity& root);
    void EndTree(Entity& entity);
    void EndScene(Scene& scene);
    void EndScenes(const std::vector<std::unique_ptr<Scene>>& scenes);

    struct HookList {
        std::vector<Component*> all;  // by order, then by age; empty places are swept later
        std::size_t empty = 0;
        int lastOrder = 0;
        bool sorted = true;
        int running = 0;
    };
    void Tidy(HookList& list, int hook);
    HookList _hooks[3];
    std::vector<Ref<Component>> _starting;
    std::vector<std::vector<Component*>> _byClass;
    mutable std::map<std::type_index, std::vector<std::int8_t>>
        _kinds;  // which classes fit: 1, 0, or -1 if nobody asked

    std::vector<std::unique_ptr<Scene>> _scenes;
    std::unique_ptr<Scene> _kept;
    Scene* _active = nullptr;
    std::vector<Entity*> _doomed;
    std::vector<Entity*> _ended;                    // their hooks have run; freed at the end of the frame
    std::vector<std::unique_ptr<Scene>> _unloaded;  // likewise: what has just ended may still ask for its scene
    std::size_t _entities = 0;
    int _filling = 0;              // a scene is being made: nothing wakes
    std::vector<OpenField> _open;  // of that scene
};

}
