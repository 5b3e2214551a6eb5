#include "engine/net/messages.h"

#include <array>
#include <utility>

#include "engine/core/exception.h"
#include "engine/net/binary.h"

namespace engine::net {

namespace {

// The highest member of each enumeration that travels as a byte.
constexpr Receivers Last(Receivers) { return Receivers::Host; }
constexpr Entry Last(Entry) { return Entry::JoinRandom; }

template<class T>
concept Record = requires(T& record) { record.Fields(); };

void Write(Writer& writer, bool value) { writer.Bool(value); }
void Write(Writer& writer, std::uint8_t value) { writer.Byte(value); }
void Write(Writer& writer, std::int32_t value) { writer.Int32(value); }
void Write(Writer& writer, std::int64_t value) { writer.Int64(value); }
void Write(Writer& writer, const std::string& value) { writer.String(value); }
void Write(Writer& writer, Bytes& value) { writer.String(TextOf(value)); }
void Write(Writer& writer, Receivers value) { writer.Byte(static_cast<std::uint8_t>(value)); }
void Write(Writer& writer, Entry value) { writer.Byte(static_cast<std::uint8_t>(value)); }
void Write(Writer& writer, Refusal value) { writer.Int32(static_cast<std::int32_t>(value)); }

void Read(Reader& reader, bool& value) { value = reader.Bool(); }
void Read(Reader& reader, std::uint8_t& value) { value = reader.Byte(); }
void Read(Reader& reader, std::int32_t& value) { value = reader.Int32(); }
void Read(Reader& reader, std::int64_t& value) { value = reader.Int64(); }
void Read(Reader& reader, std::string& value) { value = reader.String(); }
void Read(Reader& reader, Bytes& value)
{
    const auto bytes = reader.Part();
    value.assign(bytes.begin(), bytes.end());
}
void Read(Reader& reader, Refusal& value) { value = static_cast<Refusal>(reader.Int32()); }

template<class E>
    requires std::is_enum_v<E>
void Read(Reader& reader, E& value)
{
    value = static_cast<E>(reader.Byte());
    if (value > Last(value)) throw FormatException("no such choice: " + std::to_string(static_cast<int>(value)));
}

template<Record T> void Write(Writer& writer, T& record);
template<Record T> void Read(Reader& reader, T& record);

template<class T> void Write(Writer& writer, std::vector<T>& list)
{
    writer.Count(list.size());
    for (auto& element : list) Write(writer, element);
}

template<class T> void Read(Reader& reader, std::vector<T>& list)
{
    for (auto left = reader.Count(); left > 0; --left) Read(reader, list.emplace_back());
}

template<Record T> void Write(Writer& writer, T& record)
{
    std::apply([&](auto&... field) { (Write(writer, field), ...); }, record.Fields());
}

template<Record T> void Read(Reader& reader, T& record)
{
    std::apply([&](auto&... field) { (Read(reader, field), ...); }, record.Fields());
}

template<class Message> Bytes PackAny(Message& message)
{
    Writer writer;
    writer.Byte(static_cast<std::uint8_t>(message.index()));
    std::visit([&](auto& record) { Write(writer, record); }, message);
    return writer.Take();
}

template<class Message, std::size_t Kind> Message Make(Reader& reader)
{
    Message message(std::in_place_index<Kind>);
    Read(reader, std::get<Kind>(message));
    return message;
}

template<class Message, std::size_t... Kinds> Message UnpackAny(ByteView bytes, std::index_sequence<Kinds...>)
{
    static constexpr std::array makers{&Make<Message, Kinds>...};
    Reader reader(bytes);
    const auto kind = reader.Byte();
    if (kind >= makers.size()) throw FormatException("no kind of message: " + std::to_string(kind));
    auto message = makers[kind](reader);
    reader.End();
    return message;
}

}

Bytes Pack(Request request) { return PackAny(request); }
Bytes Pack(Report report) { return PackAny(report); }

Request UnpackRequest(ByteView bytes)
{
    return UnpackAny<Request>(bytes, std::make_index_sequence<std::variant_size_v<Request>>{});
}

Report UnpackReport(ByteView bytes)
{
    return UnpackAny<Report>(bytes, std::make_index_sequence<std::variant_size_v<Report>>{});
}

}
