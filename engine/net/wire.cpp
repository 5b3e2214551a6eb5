/*
 * Sends and receives values of any type that has a description, by walking that description.
 * WriteAny and ReadAny go through the same kinds and call themselves for fields, elements and
 * optionals. Neither names nor kinds are written, so both ends need the same types with their
 * fields in the same order. Floats, choices and references are checked as they come in, and what
 * doesn't fit ends in a FormatException. TakePlain does the same for a Value that has already been
 * read.
 */
#include "engine/net/wire.h"

#include <cmath>

#include "engine/core/exception.h"
#include "engine/net/netplay.h"

namespace engine::net {

namespace {

// Nothing in a run is as large. What is can't be told from nonsense, and overflows in the next sum or conversion.
constexpr float largest = 1e9f;

// Asked the other way round because of NaN, for which every comparison is false: value > largest
// would let it through. Infinity fails too, while 1e9 itself passes.
float Sound(float value)
{
    if (!(std::abs(value) <= largest)) throw FormatException("no number to reckon with");
    return value;
}

// Only the size counts, not the sign, as the bits come back unchanged: an unsigned 65535 goes out
// as -1 and is 65535 again in ReadInt.
void WriteInt(Writer& writer, const Type& type, const void* value)
{
    switch (type.size) {
        case 1:
            return writer.Byte(*static_cast<const std::uint8_t*>(value));
        case 2:
            return writer.Int16(*static_cast<const std::int16_t*>(value));
        case 4:
            return writer.Int32(*static_cast<const std::int32_t*>(value));
        default:
            return writer.Int64(*static_cast<const std::int64_t*>(value));
    }
}

void ReadInt(Reader& reader, const Type& type, void* value)
{
    switch (type.size) {
        case 1:
            *static_cast<std::uint8_t*>(value) = reader.Byte();
            return;
        case 2:
            *static_cast<std::int16_t*>(value) = reader.Int16();
            return;
        case 4:
            *static_cast<std::int32_t*>(value) = reader.Int32();
            return;
        default:
            *static_cast<std::int64_t*>(value) = reader.Int64();
    }
}

// A type without names takes any number. The value is stored as four bytes, so the enum must be
// that large.
void TakeEnum(std::int32_t number, const Type& type, void* value)
{
    const auto* names = type.names();
    if (names && !names->Find(number)) throw FormatException("no such choice: " + std::to_string(number));
    *static_cast<std::int32_t*>(value) = number;
}

// A component is sent as the number of its object. 0 stands for null, which is why a view that
// still has 0 can't be referred to.
std::int32_t NumberOf(Object* object)
{
    if (!object) return 0;
    const auto* component = dynamic_cast<Component*>(object);
    const auto& entity = component ? component->Self() : dynamic_cast<Entity&>(*object);
    const auto view = entity.GetInParent<NetplayView>();
    if (!view || view->ID() == 0) throw InvalidOperationException("\"" + entity.Name() + "\" is no shared object");
    return view->ID();
}

// What the reference fits among the object's parts: itself or one of its components, the first that comes.
Object* FindPart(Entity& entity, const Type& type)
{
    if (type.fits(&entity)) return &entity;
    for (const auto& component : entity.GetAllInChildren<Component>()) {
        if (type.fits(component.Get())) return component.Get();
    }
    throw FormatException("the object has nothing of the kind");
}

// The number names just the object; which part is meant follows from the type of the reference. If
// an object has two components that fit, the first arrives, whichever was sent. A number that
// FindShared doesn't know gives null, not an exception.
void ReadReference(Reader& reader, const Type& type, void* value)
{
    const auto id = reader.Int32();
    if (!reader.Objects()) throw FormatException("a reference where there are no shared objects");
    auto* entity = id == 0 ? nullptr : reader.Objects()->FindShared(id);
    type.bind(value, entity ? FindPart(*entity, type) : nullptr);
}

[[noreturn]] void Refuse(const Type& type)
{
    throw NotSupportedException(TypeName(*type.info) + " can't be sent: give it a Write and a Read");
}

}

float ReadSound(Reader& reader) { return Sound(reader.Float()); }

void TakePlain(const Value& value, const Type& type, void* to)
{
    const auto* number = value.As<std::int32_t>();
    const auto* real = value.As<float>();
    // A Value holds an enum as an int32, so the comparison of types below would refuse it.
    if (number && type.kind == Kind::Enum) return TakeEnum(*number, type, to);
    if (type.kind == Kind::Optional) {
        type.clear(to);
        // NaN stands for an optional without content. This has to come before the check of floats,
        // which refuses NaN. Anything else must fit the element.
        if (!real || !std::isnan(*real)) TakePlain(value, type.element(), type.add(to));
        return;
    }
    if (real) Sound(*real);
    // The types must be exactly the same, nothing is converted: an int32 of 3 is refused for a
    // float. If none fits, the target stays untouched.
    const bool fits = std::visit(
        [&]<class T>(const T& plain) {
            if constexpr (std::is_same_v<T, std::monostate>) {
                return false;
            } else {
                if (*type.info != typeid(T)) return false;
                *static_cast<T*>(to) = plain;
                return true;
            }
        },
        value);
    if (!fits) throw FormatException("no " + TypeName(*type.info));
}

void WriteAny(Writer& writer, const Type& type, const void* value)
{
    switch (type.kind) {
        case Kind::Bool:
            return writer.Bool(*static_cast<const bool*>(value));
        case Kind::Int:
            return WriteInt(writer, type, value);
        case Kind::Float:
            // A double has the same kind but another size, and reading it as a float would give
            // nonsense.
            if (type.size != sizeof(float)) Refuse(type);
            return writer.Float(*static_cast<const float*>(value));
        case Kind::String:
            return writer.String(*static_cast<const std::string*>(value));
        case Kind::Enum:
            return writer.Int32(*static_cast<const std::int32_t*>(value));
        case Kind::Text:
            return writer.String(type.toText(value));
        case Kind::Record:
            // The order of the fields is the format: moving one in the type changes what the other
            // end reads.
            for (const auto& field : type.fields().All()) WriteAny(writer, field.type(), field.In(value));
            return;
        case Kind::List: {
            const auto count = type.count(value);
            writer.Count(count);
            for (std::size_t i = 0; i < count; ++i) {
                WriteAny(writer, type.element(), type.at(const_cast<void*>(value), i));
            }
            return;
        }
        case Kind::Optional:
            // Goes as a bool and, if that is true, the element, which is reached like the first
            // one of a list.
            writer.Bool(type.count(value) > 0);
            if (type.count(value) > 0) WriteAny(writer, type.element(), type.at(const_cast<void*>(value), 0));
            return;
        case Kind::Reference:
            return writer.Int32(NumberOf(type.bound(value)));
        case Kind::Map:
        case Kind::Pointer:
        case Kind::Tree:
            Refuse(type);
    }
}

// Each case must take exactly what WriteAny wrote for it, or everything after it is read from the
// wrong place. An exception may leave the value half filled.
void ReadAny(Reader& reader, const Type& type, void* value)
{
    switch (type.kind) {
        case Kind::Bool:
            *static_cast<bool*>(value) = reader.Bool();
            return;
        case Kind::Int:
            return ReadInt(reader, type, value);
        case Kind::Float:
            if (type.size != sizeof(float)) Refuse(type);
            *static_cast<float*>(value) = ReadSound(reader);
            return;
        case Kind::String:
            *static_cast<std::string*>(value) = reader.String();
            return;
        case Kind::Enum:
            return TakeEnum(reader.Int32(), type, value);
        case Kind::Text:
            if (!type.fromText(reader.String(), value)) throw FormatException("no " + TypeName(*type.info));
            return;
        case Kind::Record:
            for (const auto& field : type.fields().All()) ReadAny(reader, field.type(), field.In(value));
            return;
        case Kind::List:
            // Old elements would otherwise stay in front of the new ones. Each element is added
            // only when its turn comes and is read straight into its place, so the count alone
            // takes no memory.
            type.clear(value);
            for (auto left = reader.Count(); left > 0; --left) ReadAny(reader, type.element(), type.add(value));
            return;
        case Kind::Optional:
            // Cleared first, so that a false leaves it empty even if it held something before.
            type.clear(value);
            if (reader.Bool()) ReadAny(reader, type.element(), type.add(value));
            return;
        case Kind::Reference:
            return ReadReference(reader, type, value);
        case Kind::Map:
        case Kind::Pointer:
        case Kind::Tree:
            Refuse(type);
    }
}

}
