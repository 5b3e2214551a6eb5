#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

// A record says its fields once, in its .cpp and inside its namespace:
//
//     FIELDS(UserMail, ID, Subject, Attachments)
//     FIELDS(LoginResponse, BASE(FromServer), Data)
//
// and an enumeration its members, in its header:
//
//     ENUM(Rarity, R = 1, SR = 2, SSR = 3)
//
// That makes tables which plain functions walk: JSON, master tables, templates, cloning, the content checker. Private
// members and members that are named like their type may be listed. A forgotten FIELDS is a link error that names the
// record. For a component, FIELDS also makes the class known to templates under its full name.

namespace engine {

class FieldTable;
class EnumTable;
class Object;

template<class T> struct Tag {
    friend const FieldTable& FieldsOf(Tag<T>);  // defined by FIELDS
};

enum class Kind : std::uint8_t {
    Bool,
    Int,        // of any size, signed or not
    Float,      // float or double
    String,     // std::string
    Enum,       // 32-bit
    Text,       // a value with ToText and FromText: dates, colours
    Record,     // something with FIELDS
    List,       // std::vector
    Map,        // std::map with a key of text, number or enumeration
    Optional,   // std::optional
    Pointer,    // std::shared_ptr to a record, or to one of several kinds of record
    Reference,  // Ref to an entity or component
    Tree,       // Json: whatever the text holds
};

// What plain functions need to know of a field's type. Each kind fills only its own part.
struct Type {
    Kind kind = Kind::Record;
    bool isSigned = false;
    std::uint32_t size = 0;
    const std::type_info* info = nullptr;
    void (*copy)(void* to, const void* from) = nullptr;

    const FieldTable& (*fields)() = nullptr;  // Record
    const EnumTable* (*names)() = nullptr;    // Enum; none without ENUM

    std::string (*toText)(const void*) = nullptr;  // Text
    bool (*fromText)(std::string_view, void*) = nullptr;

    const Type& (*element)() = nullptr;  // List, Map, Optional
    const Type& (*key)() = nullptr;      // Map
    std::size_t (*count)(const void*) = nullptr;
    void* (*at)(void*, std::size_t) = nullptr;       // List, Optional
    void* (*add)(void*) = nullptr;                   // List, Optional: a new element
    void* (*put)(void*, const void* key) = nullptr;  // Map: the element under the key
    void (*each)(const void*, void* context, void (*visit)(void*, const void* key, const void* element)) = nullptr;
    void (*clear)(void*) = nullptr;

    // Pointer: makes the record of the named kind (the only one if it has no kinds) and yields it with its type; and
    // tells what it points to.
    void* (*make)(void* pointer, std::string_view kind, const Type** type) = nullptr;
    const void* (*target)(const void* pointer, std::string_view* kind, const Type** type) = nullptr;

    // Reference
    void (*bind)(void* reference, Object* target) = nullptr;  // to one that fits, or to none
    Object* (*bound)(const void* reference) = nullptr;
    bool (*fits)(Object* target) = nullptr;
    bool sought = false;  // in the scene, when a template leaves it open
};

template<class T> const Type& TypeOf();

struct Field {
    std::string_view name;
    std::ptrdiff_t offset = 0;
    const Type& (*type)() = nullptr;

    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

class FieldTable {
public:
    struct Item {
        std::ptrdiff_t offset;
        const Type& (*type)();        // none for a base,
        const FieldTable& (*base)();  // which brings its own table
    };
    FieldTable(const std::type_info& record, std::string_view names, std::initializer_list<Item> items);
    FieldTable(const std::type_info& record, std::vector<Field> fields);  // whose names live as long as the table

    const std::string& TypeName() const { return _typeName; }  // with its namespace
    const std::vector<Field>& All() const { return _fields; }

    // Records are mostly read in the order in which they were written: the search begins behind the last find.
    const Field* Find(std::string_view name, std::size_t* hint = nullptr) const;

private:
    std::string _typeName;
    std::vector<Field> _fields;
};

class EnumTable {
public:
    struct Member {
        std::string_view name;
        std::int32_t value;
    };
    explicit EnumTable(std::string_view members);  // as they stand in the source: "A, B = 5, C"

    const std::vector<Member>& All() const { return _members; }
    const Member* Find(std::string_view name) const;
    const Member* Find(std::int32_t value) const;

private:
    std::vector<Member> _members;
};

#define ENUM(Name, ...)                                        \
    enum class Name : std::int32_t { __VA_ARGS__ };            \
    inline const engine::EnumTable& NamesOf(engine::Tag<Name>) \
    {                                                          \
        static const engine::EnumTable table(#__VA_ARGS__);    \
        return table;                                          \
    }

// The member's name; its number where it has none.
template<class E> std::string Name(E value)
{
    const auto* member = NamesOf(Tag<E>{}).Find(static_cast<std::int32_t>(value));
    return member ? std::string(member->name) : std::to_string(static_cast<std::int32_t>(value));
}

std::optional<std::int32_t> ParseEnum(const EnumTable& names, std::string_view text);  // a name or a decimal number

template<class E> E Parse(std::string_view text, E fallback)
{
    const auto value = ParseEnum(NamesOf(Tag<E>{}), text);
    return value ? static_cast<E>(*value) : fallback;
}

// The kinds of record that a shared pointer to their base may hold; JSON tells them apart by "$type". The base's header
// declares `const engine::Kinds& KindsOf(engine::Tag<Base>);`
struct Kinds {
    struct One {
        std::string_view name;
        std::shared_ptr<void> (*make)(void** base);
        const Type& (*type)();
        const std::type_info* info;
    };
    std::vector<One> all;
};

template<class Base, class... T> Kinds MakeKinds(std::initializer_list<std::string_view> names)
{
    const std::string_view* name = names.begin();
    return {{Kinds::One{*name++,
                        [](void** base) {
                            auto made = std::make_shared<T>();
                            *base = static_cast<Base*>(made.get());
                            return std::shared_ptr<void>(made);
                        },
                        TypeOf<T>, &typeid(T)}...}};
}

// ---- How a type is described. Nothing below is called by hand. ----

template<class T>
concept TextValue = requires(const T& value, T& out, std::string_view text) {
    { ToText(value) } -> std::convertible_to<std::string>;
    { FromText(text, out) } -> std::same_as<bool>;
};

namespace fields {

template<class T> struct IsVector : std::false_type {};
template<class T> struct IsVector<std::vector<T>> : std::true_type {};
template<class T> struct IsMap : std::false_type {};
template<class K, class V> struct IsMap<std::map<K, V>> : std::true_type {};
template<class T> struct IsOptional : std::false_type {};
template<class T> struct IsOptional<std::optional<T>> : std::true_type {};
template<class T> struct IsPair : std::false_type {};
template<class K, class V> struct IsPair<std::pair<K, V>> : std::true_type {};
template<class T> struct IsShared : std::false_type {};
template<class T> struct IsShared<std::shared_ptr<T>> : std::true_type {};

template<class T> const FieldTable& Fields() { return FieldsOf(Tag<T>{}); }

template<class T> const FieldTable& PairFields()  // lists of pairs are written as [{"Key": ..., "Value": ...}]
{
    static const FieldTable table(typeid(T), "Key, Value",
                                  {{offsetof(T, first), TypeOf<typename T::first_type>, nullptr},
                                   {offsetof(T, second), TypeOf<typename T::second_type>, nullptr}});
    return table;
}

template<class T> void DescribeList(Type& t)
{
    static_assert(!std::is_same_v<T, std::vector<bool>>, "std::vector<bool> has no elements to point at");
    t.kind = Kind::List;
    t.element = TypeOf<typename T::value_type>;
    t.count = [](const void* v) { return static_cast<const T*>(v)->size(); };
    t.at = [](void* v, std::size_t i) { return static_cast<void*>(&(*static_cast<T*>(v))[i]); };
    t.add = [](void* v) { return static_cast<void*>(&static_cast<T*>(v)->emplace_back()); };
    t.clear = [](void* v) { static_cast<T*>(v)->clear(); };
}

template<class T> void DescribeMap(Type& t)
{
    t.kind = Kind::Map;
    t.key = TypeOf<typename T::key_type>;
    t.element = TypeOf<typename T::mapped_type>;
    t.count = [](const void* v) { return static_cast<const T*>(v)->size(); };
    t.put = [](void* v, const void* key) {
        return static_cast<void*>(&(*static_cast<T*>(v))[*static_cast<const typename T::key_type*>(key)]);
    };
    t.each = [](const void* v, void* context, void (*visit)(void*, const void*, const void*)) {
        for (const auto& [key, value] : *static_cast<const T*>(v)) visit(context, &key, &value);
    };
    t.clear = [](void* v) { static_cast<T*>(v)->clear(); };
}

template<class T> void DescribeOptional(Type& t)
{
    t.kind = Kind::Optional;
    t.element = TypeOf<typename T::value_type>;
    t.count = [](const void* v) { return std::size_t(static_cast<const T*>(v)->has_value()); };
    t.at = [](void* v, std::size_t) { return static_cast<void*>(&**static_cast<T*>(v)); };
    t.add = [](void* v) { return static_cast<void*>(&static_cast<T*>(v)->emplace()); };
    t.clear = [](void* v) { static_cast<T*>(v)->reset(); };
}

template<class T> void DescribePointer(Type& t)
{
    using Target = std::remove_const_t<typename T::element_type>;
    t.kind = Kind::Pointer;
    t.clear = [](void* v) { static_cast<T*>(v)->reset(); };
    if constexpr (requires { KindsOf(Tag<Target>{}); }) {
        t.make = [](void* pointer, std::string_view kind, const Type** type) -> void* {
            for (const auto& one : KindsOf(Tag<Target>{}).all) {
                if (one.name != kind) continue;
                void* base = nullptr;
                const auto made = one.make(&base);
                *static_cast<T*>(pointer) = T(made, static_cast<Target*>(base));
                *type = &one.type();
                return made.get();
            }
            return nullptr;
        };
        t.target = [](const void* pointer, std::string_view* kind, const Type** type) -> const void* {
            const auto& held = *static_cast<const T*>(pointer);
            if (!held) return nullptr;
            for (const auto& one : KindsOf(Tag<Target>{}).all) {
                if (*one.info != typeid(*held)) continue;
                *kind = one.name;
                *type = &one.type();
                return dynamic_cast<const void*>(held.get());
            }
            return nullptr;
        };
    } else {
        t.make = [](void* pointer, std::string_view, const Type** type) -> void* {
            const auto made = std::make_shared<Target>();
            *static_cast<T*>(pointer) = made;
            *type = &TypeOf<Target>();
            return made.get();
        };
        t.target = [](const void* pointer, std::string_view*, const Type** type) -> const void* {
            *type = &TypeOf<Target>();
            return static_cast<const T*>(pointer)->get();
        };
    }
}

template<class T> Type Make()
{
    Type t;
    t.size = sizeof(T);
    t.info = &typeid(T);
    if constexpr (std::is_copy_assignable_v<T>) {
        t.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    }
    if constexpr (std::is_same_v<T, bool>) {
        t.kind = Kind::Bool;
    } else if constexpr (std::is_integral_v<T>) {
        t.kind = Kind::Int;
        t.isSigned = std::is_signed_v<T>;
    } else if constexpr (std::is_floating_point_v<T>) {
        t.kind = Kind::Float;
    } else if constexpr (std::is_same_v<T, std::string>) {
        t.kind = Kind::String;
    } else if constexpr (std::is_enum_v<T>) {
        static_assert(sizeof(T) == 4, "enumerations are 32 bits wide");
        t.kind = Kind::Enum;
        t.names = []() -> const EnumTable* {
            if constexpr (requires { NamesOf(Tag<T>{}); }) return &NamesOf(Tag<T>{});
            return nullptr;
        };
    } else if constexpr (IsVector<T>::value) {
        DescribeList<T>(t);
    } else if constexpr (IsMap<T>::value) {
        DescribeMap<T>(t);
    } else if constexpr (IsOptional<T>::value) {
        DescribeOptional<T>(t);
    } else if constexpr (IsShared<T>::value) {
        DescribePointer<T>(t);
    } else if constexpr (IsPair<T>::value) {
        t.fields = PairFields<T>;
    } else if constexpr (requires { T::Describe(t); }) {
        T::Describe(t);
    } else if constexpr (TextValue<T>) {
        t.kind = Kind::Text;
        t.toText = [](const void* v) { return std::string(ToText(*static_cast<const T*>(v))); };
        t.fromText = [](std::string_view text, void* v) { return FromText(text, *static_cast<T*>(v)); };
    } else {
        t.fields = Fields<T>;
    }
    return t;
}

template<class B> struct BaseMark {};

template<class T, class B> FieldTable::Item ItemOf(BaseMark<B>)
{
    // Any address serves to see how far the base lies inside.
    alignas(T) static char place[sizeof(T)];
    auto* derived = reinterpret_cast<T*>(place);
    return {reinterpret_cast<char*>(static_cast<B*>(derived)) - place, nullptr, Fields<B>};
}

template<class T, class C, class M> FieldTable::Item ItemOf(M C::* member)
{
    const auto offset = std::bit_cast<std::ptrdiff_t>(static_cast<M T::*>(member));
    if constexpr (requires { typename M::LendsItsFields; }) return {offset, nullptr, Fields<M>};
    return {offset, TypeOf<M>, nullptr};
}

template<class T> bool Register()
{
    if constexpr (requires { RegisterComponent(static_cast<T*>(nullptr)); })
        RegisterComponent(static_cast<T*>(nullptr));
    return true;
}

}

// Stands beside Tag, because a friend belongs to the namespace around its class. Once inlined, a short list would have
// no symbol for the other files.
template<class T, class Names, auto... M> struct DefineFields {
    [[gnu::noinline]] friend const FieldTable& FieldsOf(Tag<T>)
    {
        static const FieldTable table(typeid(T), Names::text, {fields::ItemOf<T>(M)...});
        return table;
    }
};

template<class T> const Type& TypeOf()
{
    static const Type type = fields::Make<T>();
    return type;
}

}

#define ENGINE_CAT_(a, b) a##b
#define ENGINE_CAT(a, b) ENGINE_CAT_(a, b)

// Calls `one(T, item)` for each item, with commas between. Each scan of a line handles one item.
#define ENGINE_PARENS ()
#define ENGINE_SCAN(...) ENGINE_SCAN3(ENGINE_SCAN3(ENGINE_SCAN3(ENGINE_SCAN3(__VA_ARGS__))))
#define ENGINE_SCAN3(...) ENGINE_SCAN2(ENGINE_SCAN2(ENGINE_SCAN2(ENGINE_SCAN2(__VA_ARGS__))))
#define ENGINE_SCAN2(...) ENGINE_SCAN1(ENGINE_SCAN1(ENGINE_SCAN1(ENGINE_SCAN1(__VA_ARGS__))))
#define ENGINE_SCAN1(...) __VA_ARGS__
#define ENGINE_EACH(one, T, ...) __VA_OPT__(ENGINE_SCAN(ENGINE_EACH_(one, T, __VA_ARGS__)))
#define ENGINE_EACH_(one, T, item, ...) one(T, item) __VA_OPT__(, ENGINE_EACH_AGAIN ENGINE_PARENS(one, T, __VA_ARGS__))
#define ENGINE_EACH_AGAIN() ENGINE_EACH_

// `BASE(B)` becomes a mark, everything else a pointer to the member.
#define ENGINE_ITEM(T, item) ENGINE_SECOND(ENGINE_CAT_(ENGINE_ITEM_, item), &T::item, )
#define ENGINE_ITEM_BASE(B) \
    ~, engine::fields::BaseMark<B> {}
#define ENGINE_SECOND(...) ENGINE_SECOND_(__VA_ARGS__)
#define ENGINE_SECOND_(first, second, ...) second

#define FIELDS(...) ENGINE_FIELDS(ENGINE_CAT(Fields, __COUNTER__), __VA_ARGS__)
#define ENGINE_FIELDS(N, T, ...)                                                                     \
    namespace {                                                                                      \
    struct ENGINE_CAT(N, Names) {                                                                    \
        static constexpr const char* text = #__VA_ARGS__;                                            \
    };                                                                                               \
    template<auto... M> struct N : engine::DefineFields<T, ENGINE_CAT(N, Names), M...> {             \
        [[gnu::used]] static const engine::FieldTable& Keep() { return FieldsOf(engine::Tag<T>{}); } \
        [[gnu::used]] static inline const bool known = engine::fields::Register<T>();                \
    };                                                                                               \
    template struct N<ENGINE_EACH(ENGINE_ITEM, T __VA_OPT__(, ) __VA_ARGS__)>;                       \
    }
