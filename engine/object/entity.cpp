#include "engine/object/entity.h"

#include <algorithm>

#include "engine/object/world.h"
#include "engine/rx/time.h"

namespace engine {

// ---- Transform ----

namespace {

float Divide(float a, float b) { return b == 0 ? a : a / b; }

}

Vector3 Transform::ToWorld(const Vector3& point) const
{
    const Vector3 above = position + rotation * (scale * point);
    const auto* parent = _self.Parent();
    return parent ? parent->place.ToWorld(above) : above;
}

Vector3 Transform::ToLocal(const Vector3& point) const
{
    const auto* parent = _self.Parent();
    const Vector3 above = parent ? parent->place.ToLocal(point) : point;
    const Vector3 turned = rotation.Inverse() * (above - position);
    return {Divide(turned.x, scale.x), Divide(turned.y, scale.y), Divide(turned.z, scale.z)};
}

Vector3 Transform::WorldPosition() const
{
    const auto* parent = _self.Parent();
    return parent ? parent->place.ToWorld(position) : position;
}

Quaternion Transform::WorldRotation() const
{
    const auto* parent = _self.Parent();
    return parent ? parent->place.WorldRotation() * rotation : rotation;
}

Vector3 Transform::WorldScale() const
{
    const auto* parent = _self.Parent();
    return parent ? parent->place.WorldScale() * scale : scale;
}

void Transform::SetWorldPosition(const Vector3& to)
{
    const auto* parent = _self.Parent();
    position = parent ? parent->place.ToLocal(to) : to;
}

void Transform::SetWorldRotation(const Quaternion& to)
{
    const auto* parent = _self.Parent();
    rotation = parent ? parent->place.WorldRotation().Inverse() * to : to;
}

// ---- Entity ----

Entity::~Entity()
{
    while (!_components.empty()) _components.pop_back();
    for (auto* child : _children) delete child;
}

void Entity::SetActive(bool active)
{
    if (std::exchange(_active, active) != active && _scene) World::Current().Refresh(*this);
}

Component& Entity::AddComponent(const ComponentType& type)
{
    if (!type.make) throw InvalidOperationException(type.name + " can't be made: it is abstract");
    auto& added = *_components.emplace_back(type.make());
    added._self = this;
    added._class = &type;
    if (_scene && !_removed) {
        NoteChange();
        World::Current().Enlist(added);
        if (_live) World::Current().Wake(added);
    }
    return added;
}

void Entity::SetParent(Entity* parent, bool keepWorldPlace)
{
    if (parent == _parent || _ending || _removed) return;
    if (parent && parent->_removed) return Destroy();  // as everything below it
    for (auto* at = parent; at; at = at->_parent) {
        if (at == this) throw InvalidOperationException(_name + " can't hang below itself");
    }
    const auto position = place.WorldPosition();
    const auto rotation = place.WorldRotation();
    const auto worldScale = place.WorldScale();
    auto& world = World::Current();
    auto* scene = parent ? parent->_scene : _scene;
    world.Detach(*this);
    _parent = parent;
    if (keepWorldPlace) {
        place.SetWorldPosition(position);
        place.SetWorldRotation(rotation);
        const auto above = parent ? parent->place.WorldScale() : Vector3::One;
        place.scale = {Divide(worldScale.x, above.x), Divide(worldScale.y, above.y), Divide(worldScale.z, above.z)};
    }
    world.Attach(*this, parent, scene);
    Visit([](const Entity& entity) { entity.TellTreeChange(); });
}

std::vector<Ref<Entity>> Entity::ChildList() const { return {_children.begin(), _children.end()}; }

Entity& Entity::Child(std::size_t index) const
{
    if (index >= _children.size()) throw IndexOutOfRangeException(_name + " has no child " + std::to_string(index));
    return *_children[index];
}

std::size_t Entity::SiblingIndex() const
{
    const auto& row = _parent ? _parent->_children : _scene->Roots();
    return static_cast<std::size_t>(std::ranges::find(row, this) - row.begin());
}

void Entity::SetSiblingIndex(std::size_t index)
{
    if (_removed) return;
    auto& row = _parent ? _parent->_children : _scene->_roots;
    std::erase(row, this);
    row.insert(row.begin() + static_cast<std::ptrdiff_t>(std::min(index, row.size())), this);
    NoteChange();
    TellTreeChange();
}

void Entity::TellTreeChange() const
{
    for (std::size_t i = 0; i < _components.size(); ++i) _components[i]->OnTreeChange();
}

void Entity::NoteChange()
{
    for (auto* at = this; at; at = at->_parent) ++at->_change;
}

Entity& Entity::Root() { return _parent ? _parent->Root() : *this; }

Ref<Entity> Entity::Find(std::string_view path) const
{
    const auto slash = path.find('/');
    const auto name = path.substr(0, slash);
    for (auto* child : _children) {
        if (child->_name == name) {
            if (slash == std::string_view::npos) return child;
            if (const auto found = child->Find(path.substr(slash + 1))) return found;
        }
        if (const auto found = child->Find(path)) return found;
    }
    return {};
}

Entity::Signals& Entity::Told()
{
    if (!_signals) _signals = std::make_unique<Signals>();
    return *_signals;
}

Stream<Unit> Entity::Activated() { return Told().activated; }
Stream<Unit> Entity::Deactivated() { return Told().deactivated; }
Stream<Unit> Entity::Destroyed() { return Told().destroyed; }

void Entity::TellTouch(const Touch& touch, TouchPhase phase)
{
    static constexpr void (Component::* hooks[])(const Touch&) = {&Component::OnTriggerEnter, &Component::OnTriggerStay,
                                                                  &Component::OnTriggerExit};
    const auto index = static_cast<int>(phase);
    for (std::size_t i = 0; i < _components.size(); ++i) {
        auto& component = *_components[i];
        if (!component._class->feels || !component._running) continue;
        try {
            (component.*hooks[index])(touch);
        } catch (...) {
            World::Report(component);
        }
    }
}

void Entity::Destroy()
{
    if (std::exchange(_doomed, true) || !_scene) return;
    World::Current()._doomed.push_back(this);
    TellTreeChange();
}

void Entity::Destroy(float seconds)
{
    Timer(seconds).Subscribe([this](const auto&) { Destroy(); }).AddTo(this);
}

void Entity::DestroyNow()
{
    if (_removed || !_scene) return;
    _doomed = true;
    auto& world = World::Current();
    if (!world.End(*this)) return;
    world.Detach(*this);
    world._ended.push_back(this);
}

void Entity::KeepOverScenes()
{
    auto& world = World::Current();
    auto& root = Root();
    if (!root._scene || root._scene == world._kept.get() || root._ending) return;
    std::erase(root._scene->_roots, &root);
    world._kept->_roots.push_back(&root);
    world.SetScene(root, world._kept.get());
}

}
