#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// The base of everything that is thrown: a message, a code that survives a trip to a server and back, and what caused
// it.
class Exception : public std::exception {
public:
    explicit Exception(std::string message = "", std::exception_ptr inner = {})
        : _message(std::move(message)), _inner(std::move(inner))
    {
    }

    const std::string& Message() const { return _message; }
    std::int32_t HResult() const { return _code; }
    const std::exception_ptr& Inner() const { return _inner; }
    std::string TypeName() const;  // the class, without its namespace

    const char* what() const noexcept override { return _message.c_str(); }

protected:
    void SetHResult(std::int32_t code) { _code = code; }

private:
    std::string _message;
    std::int32_t _code = 0;
    std::exception_ptr _inner;
};

#define ENGINE_EXCEPTION(Name, Base) \
    class Name : public Base {       \
        using Base::Base;            \
    };

ENGINE_EXCEPTION(ArgumentException, Exception)
ENGINE_EXCEPTION(ArgumentNullException, ArgumentException)
ENGINE_EXCEPTION(ArgumentOutOfRangeException, ArgumentException)
ENGINE_EXCEPTION(FormatException, Exception)
ENGINE_EXCEPTION(IndexOutOfRangeException, Exception)
ENGINE_EXCEPTION(InvalidCastException, Exception)
ENGINE_EXCEPTION(InvalidOperationException, Exception)
ENGINE_EXCEPTION(IOException, Exception)
ENGINE_EXCEPTION(KeyNotFoundException, Exception)
ENGINE_EXCEPTION(NotSupportedException, Exception)
ENGINE_EXCEPTION(NullReferenceException, Exception)
ENGINE_EXCEPTION(OverflowException, Exception)
ENGINE_EXCEPTION(TimeoutException, Exception)

// Several failures at once. The first counts as the inner one.
class AggregateException : public Exception {
public:
    explicit AggregateException(std::vector<std::exception_ptr> all)
        : Exception("One or more errors occurred.", all.empty() ? std::exception_ptr{} : all.front()),
          _all(std::move(all))
    {
    }
    const std::vector<std::exception_ptr>& All() const { return _all; }

private:
    std::vector<std::exception_ptr> _all;
};

// What a person can read of any error: "Type: message", then what caused it.
std::string Describe(const std::exception_ptr& error);
std::string MessageOf(const std::exception_ptr& error);

// The error as a T, or none if it is something else. Valid as long as the pointer is held.
template<class T> const T* As(const std::exception_ptr& error)
{
    if (!error) return nullptr;
    try {
        std::rethrow_exception(error);
    } catch (const T& e) {
        return std::addressof(e);
    } catch (...) {
        return nullptr;
    }
}

// "Orvane::Telop" from what the compiler calls it.
std::string TypeName(const std::type_info& type);

}
