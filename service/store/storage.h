#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/bytes.h"
#include "engine/core/exception.h"

// What keeps the rows of a Database: SQLite, and whatever else is linked into the program.
namespace service {

// What fills a hole of a statement. It refers to the value, so it lives no longer than the call.
using Value = std::variant<std::int64_t, std::string_view, engine::ByteView>;
using Values = std::initializer_list<Value>;

// Another process was in the way, or the connection broke. The same work may well succeed now.
struct DisturbedException : engine::IOException {
    using IOException::IOException;
};

// There is nothing to connect to for now. Whoever waits for it keeps all his callers waiting.
struct AbsentException : DisturbedException {
    using DisturbedException::DisturbedException;
};

// The answer to a question.
class Rows {
public:
    virtual ~Rows() = default;
    virtual bool Next() = 0;
    virtual std::int64_t Int(int column) const = 0;
    virtual std::string_view Text(int column) const = 0;
};

class Storage {
public:
    virtual ~Storage() = default;
    virtual std::unique_ptr<Rows> Ask(std::string_view sql, Values values) = 0;
    virtual std::unique_ptr<Rows> Glance(std::string_view sql, Values values) = 0;
    virtual int Do(std::string_view sql, Values values) = 0;
    virtual void Run(const char* script) = 0;
    virtual bool Empty(const std::string& table, const std::string& key) = 0;
    virtual void WriteThrough() = 0;
    virtual bool IsShared() const { return false; }
};

std::unique_ptr<Storage> OpenFile(const std::string& path);

// Whether players are kept at an address, such as "postgresql://HOST/NAME", which many processes may share.
bool IsShared(std::string_view place);

// Opens what has an address. Each kind has a file of its own, which says so by itself: a program keeps to files unless
// it is linked with more.
struct StorageKind {
    using Opener = std::unique_ptr<Storage> (*)(const std::string& address);
    StorageKind(std::string_view scheme, Opener open);
};

}
