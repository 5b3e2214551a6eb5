#include "engine/object/template.h"

#include <algorithm>
#include <deque>
#include <map>
#include <set>

#include "engine/app/content.h"
#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/object/open_references.h"
#include "engine/physics/layers.h"

namespace engine {

namespace {

std::map<std::string, NodeReader, std::less<>>& NodeKeys()
{
    static std::map<std::string, NodeReader, std::less<>> all;
    return all;
}

std::vector<NodeReader>& EveryNode()
{
    static std::vector<NodeReader> all;
    return all;
}

// `_titleLabel` is bound to an object named "TitleLabel".
bool SameName(std::string_view field, std::string_view object)
{
    while (field.starts_with('_')) field.remove_prefix(1);
    while (object.starts_with('_')) object.remove_prefix(1);
    return field.size() == object.size() && !field.empty() && (field[0] | 0x20) == (object[0] | 0x20) &&
           field.substr(1) == object.substr(1);
}

// The entity itself or its first component, as the reference wants it.
Object* FittingObject(const Type& reference, Entity& entity)
{
    if (reference.fits(&entity)) return &entity;
    for (const auto& component : entity.Components()) {
        if (reference.fits(component.get())) return component.get();
    }
    return nullptr;
}

// The nearest descendants first.
Entity* FindNearest(Entity& above, const Function<bool(Entity&)>& fits)
{
    std::vector<Entity*> row = above.Children();
    while (!row.empty()) {
        std::vector<Entity*> next;
        for (auto* entity : row) {
            if (fits(*entity)) return entity;
            next.insert(next.end(), entity->Children().begin(), entity->Children().end());
        }
        row = std::move(next);
    }
    return nullptr;
}

}

bool AddNodeKeys(std::initializer_list<std::string_view> keys, NodeReader read)
{
    for (const auto key : keys) NodeKeys().emplace(key, read);
    return true;
}

bool ReadEveryNode(NodeReader read)
{
    EveryNode().push_back(read);
    return true;
}

// Builds one template. First all entities and plain values, then the references, since they may point anywhere in it.
class TemplateBuilder final : public TemplateReader {
public:
    explicit TemplateBuilder(std::string address) : _address(std::move(address)) {}

    Entity* Build()
    {
        const auto json = Json::Parse(ReadContent("templates", _address), _address);
        auto* root = BuildNode(json, nullptr, nullptr);
        for (const auto& [component, given] : _given) BindLeftOut(*component, given);
        for (const auto& pending : _pending) BindPath(pending);
        return root;
    }

    void ReadFields(Component& component, const Json& json)
    {
        auto& given = GivenTo(component);
        void* record = dynamic_cast<void*>(&component);
        for (const auto& [key, value] : json.Members()) {
            if (key == "enabled") {
                component.SetEnabled(value.AsBool(true));
                continue;
            }
            // `_windowTag` may be written as "windowTag".
            const auto* field = component.Class().fields().Find(key);
            if (!field) field = component.Class().fields().Find("_" + key);
            if (!field) {
                Say("unknown field \"" + key + "\" of " + component.Class().name);
                continue;
            }
            given.insert(field->name);
            ReadValue(component, field->type(), field->In(record), value, "." + key);
        }
    }

    std::vector<OpenReference> TakeOpen() { return std::move(_open); }

    void Say(const std::string& what) { LogWarning("templates/" + _address + ":" + _where + ": " + what); }

private:
    struct Pending {
        Component* owner;
        const Type* type;
        void* reference;
        std::string path;
        std::string where;
    };

    Entity* BuildNode(const Json& json, Entity* parent, Entity* existing)
    {
        const auto outer = _where;
        const auto& name = json["name"].AsString();
        auto* entity = existing ? existing : NewNode(json, parent);
        if (!name.empty()) entity->SetName(name);
        _where = outer + "/" + entity->Name();
        ReadOwn(*entity, json);

        std::vector<NodeReader> readers = EveryNode();
        for (const auto& [key, value] : json.Members()) {
            static const std::set<std::string_view> own = {"name",       "template", "active",   "tag",
                                                           "layer",      "position", "rotation", "scale",
                                                           "components", "children", "//"};
            if (own.contains(key)) continue;
            const auto reader = NodeKeys().find(key);
            if (reader == NodeKeys().end()) {
                Say("unknown key \"" + key + "\"");
            } else if (std::ranges::find(readers, reader->second) == readers.end()) {
                readers.push_back(reader->second);
            }
        }
        for (const auto reader : readers) reader(*entity, json, *this);
        for (const auto& [kind, fields] : json["components"].Members()) ReadComponent(*entity, kind, fields);
        for (const auto& child : json["children"].Items()) {
            // What a used template brings is changed by naming it, however deep it lies.
            const auto& childName = child["name"].AsString();
            const bool isUsed = existing || json.Find("template");
            const auto found = isUsed && !child.Find("template") ? entity->Find(childName) : Ref<Entity>();
            BuildNode(child, entity, found.Get());
        }
        _where = outer;
        return entity;
    }

    Entity* NewNode(const Json& json, Entity* parent)
    {
        const auto& used = json["template"].AsString();
        const auto* original = used.empty() ? nullptr : FindTemplate(used);
        if (!original) return World::NewDetached("object", parent);
        return World::CloneDetached(*original, parent);
    }

    int ReadLayer(const Json& json, int before)
    {
        const int layer = json.IsString() ? FindLayer(json.AsString()) : static_cast<int>(json.AsInt(-1));
        if (layer >= 0 && layer < 32) return layer;
        Say("there is no such layer");
        return before;
    }

    void ReadOwn(Entity& entity, const Json& json)
    {
        if (const auto* active = json.Find("active")) entity.SetActive(active->AsBool(true));
        if (const auto* tag = json.Find("tag")) entity.tag = tag->AsString();
        if (const auto* layer = json.Find("layer")) entity.layer = ReadLayer(*layer, entity.layer);
        Vector3 angles = entity.place.rotation.EulerAngles();
        const std::pair<const char*, Vector3*> vectors[] = {
            {"position", &entity.place.position}, {"scale", &entity.place.scale}, {"rotation", &angles}};
        for (const auto& [key, vector] : vectors) {
            if (const auto* value = json.Find(key))
                ReadPlain(TypeOf<Vector3>(), vector, *value, std::string(".") + key);
        }
        if (json.Find("rotation")) entity.place.rotation = Quaternion::Euler(angles);
    }

    void ReadComponent(Entity& entity, const std::string& kind, const Json& fields)
    {
        const ComponentType* type = nullptr;
        try {
            type = FindComponentType(kind);
        } catch (const Exception& e) {
            return Say(e.Message());
        }
        if (!type || !type->make) return Say("there is no component \"" + kind + "\"");
        for (const auto& component : entity.Components()) {
            if (&component->Class() == type) return ReadFields(*component, fields);
        }
        ReadFields(entity.AddComponent(*type), fields);
    }

    void ReadPlain(const Type& type, void* value, const Json& json, const std::string& path)
    {
        std::vector<JsonProblem> problems;
        ReadJson(json, _address, type, value, &problems);
        for (const auto& problem : problems) Say(path + problem.path + ": " + problem.message);
    }

    void ReadValue(Component& owner, const Type& type, void* value, const Json& json, const std::string& path)
    {
        if (type.kind == Kind::Reference) {
            if (json.IsString()) _pending.push_back({&owner, &type, value, json.AsString(), _where + path});
            if (!json.IsString() && !json.IsNull()) Say(path + ": expected the path of an object");
        } else if (type.kind == Kind::List && json.IsList() && HoldsReferences(type.element())) {
            // Elements may move while the list grows: all are made first.
            type.clear(value);
            for (std::size_t i = 0; i < json.Items().size(); ++i) type.add(value);
            for (std::size_t i = 0; i < json.Items().size(); ++i) {
                ReadValue(owner, type.element(), type.at(value, i), json.Items()[i],
                          path + "[" + std::to_string(i) + "]");
            }
        } else if (type.kind == Kind::Record && json.IsObject() && HoldsReferences(type)) {
            for (const auto& [key, part] : json.Members()) {
                const auto* field = type.fields().Find(key);
                if (field) {
                    ReadValue(owner, field->type(), field->In(value), part, path + "." + key);
                } else {
                    Say(path + ": unknown field \"" + key + "\"");
                }
            }
        } else {
            ReadPlain(type, value, json, path);
        }
    }

    // ---- References ----

    void BindPath(const Pending& pending)
    {
        if (pending.path.empty()) return;
        Entity* target = nullptr;
        if (pending.path.starts_with('@')) {
            target = const_cast<Entity*>(FindTemplate(pending.path.substr(1)));
        } else if (pending.path == ".") {
            target = &pending.owner->Self();
        } else {
            // From the component's own object outwards.
            for (auto* scope = &pending.owner->Self(); scope && !target; scope = scope->Parent()) {
                target = scope->Name() == pending.path ? scope : scope->Find(pending.path).Get();
            }
        }
        auto* fitting = target ? FittingObject(*pending.type, *target) : nullptr;
        if (fitting) return pending.type->bind(pending.reference, fitting);
        LogWarning("templates/" + _address + ":" + pending.where + ": expected " +
                   (target ? "a " + TypeName(*pending.type->info) + " on \"" : "an object \"") + pending.path + "\"");
    }

    std::set<std::string_view>& GivenTo(Component& component)
    {
        const auto known = std::ranges::find(_given, &component, [](const auto& one) { return one.first; });
        return known == _given.end() ? _given.emplace_back(&component, std::set<std::string_view>()).second
                                     : known->second;
    }

    void BindLeftOut(Component& component, const std::set<std::string_view>& given)
    {
        void* record = dynamic_cast<void*>(&component);
        for (const auto& field : component.Class().References()) {
            if (given.contains(field.name)) continue;
            BindField(component.Self(), field, record);
            const bool isSingle = field.type().kind == Kind::Reference;
            if (isSingle && !field.type().bound(field.In(record))) _open.push_back({&component, &field});
        }
    }

    static void BindField(Entity& scope, const Field& field, void* record)
    {
        const auto& type = field.type();
        void* value = field.In(record);
        const auto isNamed = [&](Entity& entity) { return SameName(field.name, entity.Name()); };
        if (type.kind == Kind::Reference) {
            if (type.bound(value)) return;  // a used template has bound it
            auto* named = FindNearest(scope, [&](Entity& e) { return isNamed(e) && FittingObject(type, e); });
            if (named) return type.bind(value, FittingObject(type, *named));
            Object* only = nullptr;
            for (const auto& component : scope.Components()) {
                if (!type.fits(component.get())) continue;
                if (only) return;
                only = component.get();
            }
            type.bind(value, only);
        } else if (type.kind == Kind::List) {
            auto* named = FindNearest(scope, isNamed);
            if (!named || type.count(value)) return;
            const auto& element = type.element();
            std::vector<Entity*> row;
            for (auto* child : named->Children()) {
                if (element.kind != Kind::Reference || FittingObject(element, *child)) row.push_back(child);
            }
            for (std::size_t i = 0; i < row.size(); ++i) type.add(value);
            for (std::size_t i = 0; i < row.size(); ++i) BindElement(*row[i], element, type.at(value, i));
        } else if (type.kind == Kind::Record) {
            auto* named = FindNearest(scope, isNamed);
            BindElement(named ? *named : scope, type, value);
        }
    }

    static void BindElement(Entity& scope, const Type& type, void* value)
    {
        if (type.kind == Kind::Reference) return type.bind(value, FittingObject(type, scope));
        if (type.kind != Kind::Record) return;
        for (const auto& field : type.fields().All()) {
            if (HoldsReferences(field.type())) BindField(scope, field, value);
        }
    }

    std::string _address;
    std::string _where;
    // In the order of the file, so that what is told about it is.
    std::deque<std::pair<Component*, std::set<std::string_view>>> _given;
    std::vector<Pending> _pending;
    std::vector<OpenReference> _open;
};

void TemplateReader::Read(Component& component, const Json& fields)
{
    static_cast<TemplateBuilder*>(this)->ReadFields(component, fields);
}
void TemplateReader::Report(const std::string& what) { static_cast<TemplateBuilder*>(this)->Say(what); }

namespace {

struct Template {
    Entity* root = nullptr;
    std::vector<OpenReference> open;
};

struct Templates {
    std::map<std::string, Template> all;
    ~Templates()
    {
        for (const auto& [address, one] : all) World::FreeDetached(one.root);
    }
};

}

const Entity* FindTemplate(const std::string& address)
{
    auto& templates = Own<Templates>().all;
    const auto known = templates.find(address);
    if (known != templates.end()) return known->second.root;
    auto& made = templates[address];  // one that uses itself finds nothing
    try {
        TemplateBuilder builder(address);
        auto* root = builder.Build();
        made = {root, builder.TakeOpen()};
    } catch (...) {
        ReportDamage("templates/" + address);
    }
    return made.root;
}

const std::vector<OpenReference>& OpenReferencesOf(const std::string& address)
{
    FindTemplate(address);
    return Own<Templates>().all[address].open;
}

Entity& Instantiate(const std::string& address, Entity* parent)
{
    const auto* original = FindTemplate(address);
    if (!original) throw ArgumentException("there is no template \"" + address + "\"");
    return World::Current().Clone(*original, parent);
}

Scene& LoadSceneFile(const std::string& name, LoadMode mode) { return SceneAhead(name).Begin(mode); }

SceneAhead::SceneAhead(std::string name) : _name(std::move(name))
{
    const auto json = Json::Parse(ReadContent("scenes", _name), "scenes/" + _name);
    for (const auto& address : json["templates"].Items()) _addresses.push_back(address.AsString());
}

SceneAhead::~SceneAhead()
{
    for (const auto& one : _made) World::FreeDetached(one.root);
}

bool SceneAhead::MakeSome()
{
    constexpr int enough = 1000;  // objects
    for (int objects = 0; _made.size() < _addresses.size();) {
        if (objects >= enough) return true;
        const auto& address = _addresses[_made.size()];
        const bool isRead = Own<Templates>().all.contains(address);
        const auto* original = FindTemplate(address);
        _made.push_back(original ? World::CloneAhead(*original) : World::Newcomer());
        if (!isRead) return true;  // that takes far longer than copying
        if (original) original->Visit([&](const Entity&) { ++objects; });
    }
    return false;
}

Scene& SceneAhead::Begin(LoadMode mode)
{
    return World::Current().LoadScene(_name, mode, [this] {
        _made.resize(_addresses.size());
        for (std::size_t i = 0; i < _made.size(); ++i) {
            try {
                if (_made[i].root) {
                    World::Current().Join(std::exchange(_made[i], {}));
                } else {
                    Instantiate(_addresses[i]);
                }
            } catch (...) {
                LogError("scenes/" + _name, std::current_exception());
            }
        }
    });
}

}
