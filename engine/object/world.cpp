#include "engine/object/world.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/rx/time.h"

// What must hold: a hook may do anything (switch, add, destroy, change scenes), and whoever called it goes on
// correctly. Therefore lists are changed first and hooks called last; a component's change number tells whether a hook
// switched it again; lists that are being walked only get empty places; and memory is freed by Sweep alone, when no
// hook stands on the stack.

namespace engine {

namespace {

World* current = nullptr;

}

World::World() : _kept(std::make_unique<Scene>())
{
    current = this;
    _kept->_name = "kept";
    _active = _scenes.emplace_back(std::make_unique<Scene>()).get();
}

World::~World()
{
    EndScenes(_scenes);
    EndScene(*_kept);
    EndScenes(_scenes);  // what the last hooks made
    Sweep();
    if (current == this) current = nullptr;
}

void World::MakeCurrent() { current = this; }

World& World::Current()
{
    if (!current) throw InvalidOperationException("no engine runs");
    return *current;
}

// ---- Making ----

Entity& World::NewEntity(std::string name, Entity* parent)
{
    auto* entity = new Entity(std::move(name));
    Attach(*entity, parent, parent ? parent->_scene : _active);
    return *entity;
}

Entity* World::NewDetached(std::string name, Entity* parent)
{
    auto* entity = new Entity(std::move(name));
    entity->_parent = parent;
    if (parent) parent->_children.push_back(entity);
    return entity;
}

void World::FreeDetached(Entity* root) { delete root; }

class Cloner {
public:
    // What a template left open is the scene's only component of that class: it is sought now, if the copy joins now,
    // and again when all others are there.
    static World::Newcomer Copy(const Entity& original, bool seeks)
    {
        static std::uint32_t stamps = 0;
        Cloner cloner(++stamps, seeks);
        auto* copy = cloner.CopyTree(original, nullptr);
        cloner.Repoint(*copy);
        return {copy, std::move(cloner._open)};
    }

    // Returns those that are still open.
    static std::vector<OpenField> Seek(const std::vector<OpenField>& open)
    {
        Cloner seeker(~0u, true);
        for (const auto& [owner, field] : open) {
            if (owner) seeker.Repoint(*owner, *field, dynamic_cast<void*>(owner.Get()));
        }
        return std::move(seeker._open);
    }

private:
    Cloner(std::uint32_t stamp, bool seeks) : _stamp(stamp), _seeks(seeks) {}

    void Note(const Object& original, Object& copy) const
    {
        auto& from = const_cast<Object&>(original);
        from._copy = &copy;
        from._copyStamp = _stamp;
    }

    Entity* CopyTree(const Entity& from, Entity* parent)
    {
        auto* to = new Entity(from._name);
        Note(from, *to);
        to->_parent = parent;
        to->_active = from._active;
        to->tag = from.tag;
        to->layer = from.layer;
        to->place.position = from.place.position;
        to->place.rotation = from.place.rotation;
        to->place.scale = from.place.scale;
        to->_components.reserve(from._components.size());
        for (const auto& component : from._components) CopyComponent(*component, *to);
        to->_children.reserve(from._children.size());
        for (const auto* child : from._children) {
            if (!child->_doomed) to->_children.push_back(CopyTree(*child, to));
        }
        return to;
    }

    void CopyComponent(const Component& from, Entity& entity)
    {
        auto& to = entity.AddComponent(*from._class);
        Note(from, to);
        to._enabled = from._enabled;
        const void* source = dynamic_cast<const void*>(&from);
        void* target = dynamic_cast<void*>(&to);
        for (const auto& field : from._class->fields().All()) field.type().copy(field.In(target), field.In(source));
    }

    void Repoint(Entity& copy)
    {
        for (const auto& component : copy._components) {
            const auto& references = component->_class->References();
            if (references.empty()) continue;
            void* record = dynamic_cast<void*>(component.get());
            for (const auto& field : references) Repoint(*component, field, record);
        }
        for (auto* child : copy._children) Repoint(*child);
    }

    void Repoint(Component& owner, const Field& field, void* record)
    {
        bool isOpen = false;
        const auto repoint = [this, &isOpen](const Type& type, void* reference) {
            const auto* target = type.bound(reference);
            if (target) {
                if (target->_copyStamp == _stamp) type.bind(reference, target->_copy);
            } else if (type.sought) {
                auto* only = _seeks ? current->FindOnly(type) : nullptr;
                if (only) type.bind(reference, only);
                isOpen |= !only;
            }
        };
        const auto& type = field.type();
        if (type.kind == Kind::Reference) {  // nearly all are
            repoint(type, field.In(record));
        } else {
            ForEachReference(type, field.In(record), repoint);
        }
        if (isOpen) _open.push_back({&owner, &field});
    }

    std::uint32_t _stamp;
    bool _seeks;
    std::vector<OpenField> _open;
};

Entity* World::CloneDetached(const Entity& original, Entity* parent)
{
    auto* copy = Cloner::Copy(original, false).root;
    copy->_parent = parent;
    if (parent) parent->_children.push_back(copy);
    return copy;
}

Entity& World::Clone(const Entity& original, Entity* parent)
{
    const auto copy = Cloner::Copy(original, !original._scene);
    if (_filling) _open.insert(_open.end(), copy.open.begin(), copy.open.end());
    Attach(*copy.root, parent, parent ? parent->_scene : _active);
    return *copy.root;
}

World::Newcomer World::CloneAhead(const Entity& original) { return Cloner::Copy(original, false); }

Entity& World::Join(const Newcomer& newcomer)
{
    const auto open = Cloner::Seek(newcomer.open);
    if (_filling) _open.insert(_open.end(), open.begin(), open.end());
    Attach(*newcomer.root, nullptr, _active);
    return *newcomer.root;
}

// ---- Joining and leaving ----

void World::Attach(Entity& root, Entity* parent, Scene* scene)
{
    root._parent = parent;
    if (parent) {
        parent->_children.push_back(&root);
        parent->NoteChange();
    } else if (scene) {
        scene->_roots.push_back(&root);
    }
    if (!scene || (parent && parent->_removed)) return;  // below a template, or something that is about to be freed
    SetScene(root, scene);
    Refresh(root);
}

void World::Detach(Entity& root)
{
    if (root._parent) {
        std::erase(root._parent->_children, &root);
        root._parent->NoteChange();
    } else if (root._scene) {
        std::erase(root._scene->_roots, &root);
    }
    root._parent = nullptr;
}

void World::SetScene(Entity& root, Scene* scene)
{
    if (!root._scene) {
        ++_entities;
        for (const auto& component : root._components) Enlist(*component);
    }
    root._scene = scene;
    for (auto* child : root._children) SetScene(*child, scene);
}

void World::Enlist(Component& component)
{
    const auto index = component._class->index;
    if (index >= _byClass.size()) _byClass.resize(index + 1);
    auto& row = _byClass[index];
    component._placeInClass = static_cast<std::uint32_t>(row.size());
    row.push_back(&component);
}

// ---- Activity and hooks ----

void World::Refresh(Entity& entity)
{
    const bool live = entity._active && !_filling && !entity._ending && !entity._removed &&
                      (!entity._parent || entity._parent->_live);
    if (live == entity._live) return;
    entity._live = live;
    for (std::size_t i = 0; i < entity._components.size(); ++i) {
        auto& component = *entity._components[i];
        if (live) {
            Wake(component);
        } else {
            Switch(component, false);
        }
        if (entity._live != live) return;  // a hook switched it back, and that call did the rest
    }
    if (entity._signals) (live ? entity._signals->activated : entity._signals->deactivated).OnNext();
    // A hook may take a child away or move it: then from the beginning again, where who is done returns at once.
    const auto& children = entity._children;
    for (std::size_t i = 0; i < children.size() && entity._live == live;) {
        auto* child = children[i];
        Refresh(*child);
        i = i < children.size() && children[i] == child ? i + 1 : 0;
    }
}

void World::Wake(Component& component)
{
    const auto change = component._change;
    if (!std::exchange(component._created, true)) Call(component, &Component::OnCreate);
    if (component._change == change && component._self->_live && component._enabled) Switch(component, true);
}

void World::Switch(Component& component, bool on)
{
    if (component._running == on) return;
    component._running = on;
    const auto change = ++component._change;
    if (on) {
        for (int hook = 0; hook < 3; ++hook) {
            if (component._class->hooks[hook]) List(component, hook);
        }
        Call(component, &Component::OnEnable);
        if (component._change == change && !component._started) _starting.push_back(&component);
    } else {
        for (int hook = 0; hook < 3; ++hook) {
            if (component._class->hooks[hook]) Unlist(component, hook);
        }
        Call(component, &Component::OnDisable);
    }
}

void World::Report(const Component& component)
{
    LogError(component._class->name + " on " + component._self->Name(), std::current_exception());
}

void World::Call(Component& component, void (Component::*hook)())
{
    try {
        (component.*hook)();
    } catch (...) {
        Report(component);
    }
}

void World::List(Component& component, int hook)
{
    auto& list = _hooks[hook];
    component._places[hook] = static_cast<std::uint32_t>(list.all.size());
    if (!list.all.empty() && list.lastOrder > component._class->order) list.sorted = false;
    list.lastOrder = std::max(list.lastOrder, component._class->order);
    list.all.push_back(&component);
}

void World::Unlist(Component& component, int hook)
{
    auto& list = _hooks[hook];
    list.all[component._places[hook]] = nullptr;
    ++list.empty;
}

void World::Run(Hook hook)
{
    RunStarts();
    const auto index = static_cast<int>(hook);
    auto& list = _hooks[index];
    if (!list.running && (list.empty * 4 > list.all.size() || !list.sorted)) Tidy(list, index);
    ++list.running;
    const auto callAll = [&](auto call) {  // which the compiler knows: thousands are called in each frame
        for (std::size_t i = 0, count = list.all.size(); i < count; ++i) {
            auto* component = list.all[i];
            if (!component) continue;
            try {
                call(*component);
            } catch (...) {
                Report(*component);
            }
        }
    };
    switch (hook) {
        case Hook::PhysicsStep:
            callAll([](Component& component) { component.OnPhysicsStep(); });
            break;
        case Hook::Update:
            callAll([](Component& component) { component.OnUpdate(); });
            break;
        case Hook::LateUpdate:
            callAll([](Component& component) { component.OnLateUpdate(); });
    }
    --list.running;
}

void World::Tidy(HookList& list, int hook)
{
    std::erase(list.all, nullptr);
    if (!list.sorted) {
        std::ranges::sort(list.all, {},
                          [hook](const auto* c) { return std::pair(c->_class->order, c->_places[hook]); });
    }
    for (std::uint32_t i = 0; i < list.all.size(); ++i) list.all[i]->_places[hook] = i;
    list.empty = 0;
    list.sorted = true;
    list.lastOrder = list.all.empty() ? 0 : list.all.back()->_class->order;
}

void World::RunStarts()
{
    for (std::size_t i = 0; i < _starting.size(); ++i) {
        auto* component = _starting[i].Get();
        // One that is switched off again starts when it is back.
        if (!component || !component->_running || std::exchange(component->_started, true)) continue;
        Call(*component, &Component::OnStart);
    }
    _starting.clear();
}

// ---- The end ----

bool World::End(Entity& root)
{
    if (std::exchange(root._ending, true)) return false;
    root._active = false;
    Refresh(root);
    EndTree(root);
    return true;
}

void World::EndTree(Entity& entity)
{
    if (!entity._scene || std::exchange(entity._removed, true)) return;
    for (std::size_t i = 0; i < entity._components.size(); ++i) {
        auto& component = *entity._components[i];
        if (component._created) Call(component, &Component::OnDestroy);
        component.life.Dispose();
        component.Vanish();
        if (component._placeInClass == Component::nowhere) continue;
        auto& row = _byClass[component._class->index];
        row[component._placeInClass] = row.back();
        row[component._placeInClass]->_placeInClass = component._placeInClass;
        row.pop_back();
    }
    for (std::size_t i = 0; i < entity._children.size(); ++i) EndTree(*entity._children[i]);
    if (entity._signals) {
        entity._signals->destroyed.OnNext();
        entity._signals->destroyed.OnCompleted();
    }
    entity.life.Dispose();
    entity.Vanish();
    --_entities;
}

void World::Sweep()
{
    // Hooks of the end may destroy more.
    while (!_doomed.empty()) {
        const auto doomed = std::exchange(_doomed, {});
        std::vector<std::vector<Entity*>*> rows;
        for (auto* entity : doomed) {
            if (entity->_removed || !End(*entity)) continue;  // went with something above it, or at once
            rows.push_back(entity->_parent ? &entity->_parent->_children : &entity->_scene->_roots);
            _ended.push_back(entity);
        }
        // Each row of siblings is swept once, however many leave it.
        std::ranges::sort(rows);
        const auto repeated = std::ranges::unique(rows);
        rows.erase(repeated.begin(), repeated.end());
        for (auto* row : rows) std::erase_if(*row, &Entity::_ending);  // others go with it
    }
    for (auto* entity : std::exchange(_ended, {})) delete entity;
    _unloaded.clear();
}

void World::EndScene(Scene& scene)
{
    // Hooks may make more roots, or take some away: none may be missed.
    while (!std::ranges::all_of(scene._roots, &Entity::_ending)) {
        for (std::size_t i = 0; i < scene._roots.size(); ++i) {
            auto* root = scene._roots[i];
            if (End(*root)) _ended.push_back(root);
        }
    }
    scene._roots.clear();
}

// Their last hooks may still make something, which ends with them.
void World::EndScenes(const std::vector<std::unique_ptr<Scene>>& scenes)
{
    const auto isFull = [](const auto& scene) { return !scene->_roots.empty(); };
    while (std::ranges::any_of(scenes, isFull)) {
        for (const auto& scene : scenes) EndScene(*scene);
    }
}

// ---- Finding ----

std::vector<Component*> World::AllOfKind(bool (*fits)(Object*), const std::type_info& kind, bool inactive) const
{
    auto& known = _kinds[kind];
    known.resize(_byClass.size(), -1);
    std::vector<Component*> all;
    for (std::size_t index = 0; index < _byClass.size(); ++index) {
        const auto& row = _byClass[index];
        if (row.empty()) continue;
        if (known[index] < 0) known[index] = fits(row.front());
        if (!known[index]) continue;
        for (auto* component : row) {
            if (inactive || component->_self->_live) all.push_back(component);
        }
    }
    std::ranges::sort(all, {}, &Object::InstanceID);
    return all;
}

Component* World::FindOnly(const Type& reference) const
{
    const auto all = AllOfKind(reference.fits, *reference.info, true);
    return all.size() == 1 ? all.front() : nullptr;
}

namespace {

struct NameSearch {
    bool firstOnly;
    std::vector<Ref<Entity>> found;

    void In(const std::vector<Entity*>& row, std::string_view path)
    {
        const auto slash = path.find('/');
        for (auto* entity : row) {
            if (firstOnly && !found.empty()) return;
            if (!entity->IsActive()) continue;
            if (entity->Name() == path.substr(0, slash)) {
                if (slash == std::string_view::npos) {
                    found.push_back(entity);
                } else {
                    In(entity->Children(), path.substr(slash + 1));
                }
            }
            In(entity->Children(), path);
        }
    }
};

}

std::vector<Ref<Entity>> World::SearchNames(std::string_view path, bool firstOnly) const
{
    NameSearch search{firstOnly, {}};
    for (const auto& scene : _scenes) search.In(scene->_roots, path);
    search.In(_kept->_roots, path);
    return std::move(search.found);
}

Ref<Entity> World::FindByName(std::string_view path) const
{
    const auto found = SearchNames(path, true);
    return found.empty() ? Ref<Entity>() : found.front();
}

std::vector<Ref<Entity>> World::FindAllByName(std::string_view path) const { return SearchNames(path, false); }

std::vector<Ref<Entity>> World::FindByTag(std::string_view tag) const
{
    std::vector<Ref<Entity>> all;
    const auto collect = [&](const Scene& scene) {
        for (const auto* root : scene._roots) {
            root->Visit([&](const Entity& entity) {
                if (entity.IsActive() && entity.tag == tag) all.push_back(const_cast<Entity*>(&entity));
            });
        }
    };
    for (const auto& scene : _scenes) collect(*scene);
    collect(*_kept);
    return all;
}

// ---- Scenes ----

Scene* World::FindScene(std::string_view name) const
{
    const auto found = std::ranges::find_if(_scenes, [&](const auto& scene) { return scene->_name == name; });
    return found == _scenes.end() ? nullptr : found->get();
}

bool World::IsLoaded(const Scene* scene) const
{
    return scene == _kept.get() || std::ranges::find(_scenes, scene, &std::unique_ptr<Scene>::get) != _scenes.end();
}

void World::SetActiveScene(Scene& scene)
{
    if (&scene == _active) return;
    const std::string before = _active ? _active->_name : "";
    _active = &scene;
    activeSceneChanged.OnNext({before, scene._name});
}

Scene& World::LoadScene(const std::string& name, LoadMode mode, Function<void()> fill)
{
    std::vector<std::unique_ptr<Scene>> old;
    if (mode == LoadMode::Single) {
        old = std::exchange(_scenes, {});
        EndScenes(old);
        SetTimeScale(1);       // a pause ends with what was paused
        RestartPhysicsStep();  // so a scene takes its steps in the same frames, however long the one before took
    }
    auto* before = _active;
    const std::string nameBefore = before ? before->_name : "";
    auto& scene = *_scenes.emplace_back(std::make_unique<Scene>());
    scene._name = name;
    _active = &scene;  // what is made now belongs to it
    for (auto& gone : old) {
        const auto goneName = gone->_name;
        _unloaded.push_back(std::move(gone));
        sceneUnloaded.OnNext(goneName);
    }

    const auto openOutside = std::exchange(_open, {});
    ++_filling;
    try {
        fill();
    } catch (...) {
        LogError("scene " + name, std::current_exception());
    }
    --_filling;
    Cloner::Seek(std::exchange(_open, openOutside));
    const std::vector<Ref<Entity>> made(scene._roots.begin(), scene._roots.end());  // a root may leave as it wakes
    for (const auto& root : made) {
        if (root) Refresh(*root);
    }

    if (!IsLoaded(&scene)) return scene;  // a hook has already gone on to the next
    if (mode == LoadMode::Additive) {
        if (_active == &scene && IsLoaded(before)) _active = before;
    } else {
        activeSceneChanged.OnNext({nameBefore, name});
    }
    sceneLoaded.OnNext({name, mode});
    return scene;
}

void World::UnloadScene(Scene& scene)
{
    const auto found = std::ranges::find(_scenes, &scene, &std::unique_ptr<Scene>::get);
    if (found == _scenes.end()) return;  // it is on its way out
    if (_scenes.size() == 1) throw InvalidOperationException("the last scene can't be unloaded");
    _unloaded.push_back(std::move(*found));
    _scenes.erase(found);
    EndScene(scene);
    if (_active == &scene) SetActiveScene(*_scenes.front());
    sceneUnloaded.OnNext(scene._name);
}

}
