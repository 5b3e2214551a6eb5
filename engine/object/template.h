#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/json.h"
#include "engine/object/world.h"

// Templates and scenes from files; content/README.md describes the format.
//
// A template is a tree of real entities that never wakes. References that its file leaves out are bound by name: that
// is what lets a screen's file say how it looks, and hardly ever how it is wired.

namespace engine {

// The template of the address, read once; none (and one line in the log) if there is no such file. What doesn't fit in
// it is logged with file, place and expected type, and the rest serves.
const Entity* FindTemplate(const std::string& address);

// A copy in the active scene. A missing template throws an ArgumentException.
Entity& Instantiate(const std::string& address, Entity* parent = nullptr);

// Fills the world from content/scenes/NAME.json.
Scene& LoadSceneFile(const std::string& name, LoadMode mode = LoadMode::Single);

// The same, but its objects are made before the scene begins, in as many frames as they need.
class SceneAhead {
public:
    explicit SceneAhead(std::string name);
    ~SceneAhead();
    SceneAhead(const SceneAhead&) = delete;
    SceneAhead& operator=(const SceneAhead&) = delete;

    bool MakeSome();  // what one frame has time for; false when nothing is left to make
    Scene& Begin(LoadMode mode = LoadMode::Single);

private:
    std::string _name;
    std::vector<std::string> _addresses;
    std::vector<World::Newcomer> _made;  // in the same order; nobody if its template is missing
};

// Keys that may stand at a node itself, beside name and children, and bring components with them: a widget's text or
// style. The function sees the whole node, once, before its components are read. Register from a static initialiser.
using NodeReader = void (*)(Entity& entity, const Json& node, class TemplateReader& reader);
bool AddNodeKeys(std::initializer_list<std::string_view> keys, NodeReader read);
bool ReadEveryNode(NodeReader read);  // also those without such keys

// What a NodeReader may use.
class TemplateReader {
public:
    // Sets fields of a component from an object; what doesn't fit is reported.
    void Read(Component& component, const Json& fields);
    template<class T> T& Add(Entity& entity, const Json& fields = {})
    {
        const auto component = entity.GetOrAdd<T>();
        Read(*component, fields);
        return *component;
    }
    void Report(const std::string& what);

protected:
    TemplateReader() = default;
    ~TemplateReader() = default;
};

}
