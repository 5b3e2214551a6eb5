#pragma once

#include <cstdint>
#include <string>
#include <tuple>

#include "engine/net/wire.h"
#include "engine/object/component.h"

namespace engine::net {

// Who said something, and when, in milliseconds of the room's clock. Without a room: the object's owner, at 0.
struct Sender {
    std::int32_t number = 0;
    std::int64_t time = 0;
};

enum class Rights : std::uint8_t { Anybody, Owner, Host };  // whose calls are obeyed

// An operation that other members may call. CALLS defines it; one that stands in no list is a link error that names it.
struct RemoteCall {
    bool (*run)(Component&, Reader&, const Sender&);  // false: not of this class
    std::string name;
    Rights rights = Rights::Owner;
    std::int16_t number = -1;  // on the way
};
template<auto M> struct Operation {
    friend RemoteCall& CallOf(Operation<M>);
};

void AddCalls(std::string_view type, std::string_view names, Rights rights, std::initializer_list<RemoteCall*> calls);
std::int16_t NumberOf(const RemoteCall& call);  // in the order of the names, so every build of a version has the same
const RemoteCall& CallWith(std::int16_t number);

template<class C, class... P> void RunCall(C& object, void (C::*operation)(P...), Reader& reader, const Sender& sender)
{
    std::tuple<std::remove_cvref_t<P>...> values;
    const auto take = [&]<class T>(T& value) {
        if constexpr (std::is_same_v<T, Sender>) {
            value = sender;
        } else {
            Read(reader, value);
        }
    };
    std::apply(
        [&](auto&... value) {
            (take(value), ...);
            reader.End();
            (object.*operation)(value...);
        },
        values);
}

template<class T, auto M> struct DefineCall {
    [[gnu::noinline]] friend RemoteCall& CallOf(Operation<M>)
    {
        static RemoteCall call{[](Component& component, Reader& reader, const Sender& sender) {
                                   auto* object = dynamic_cast<T*>(&component);
                                   if (object) RunCall(*object, M, reader, sender);
                                   return object != nullptr;
                               },
                               {}};
        return call;
    }
};

}

// Operations that other members may call, and by whom they may be:
//
//     CALLS(Owner, PlayerController, ChangeLaneLeft, ChangeLaneRight, Jump)
//     CALLS(Anybody, PlayerController, Damage)
//
// They return nothing, and take whatever can be sent (wire.h). Their last parameter may be a `const Sender&`. A
// reference comes as none if its object has just ended. What one of them throws drops the call.
#define CALLS(...) ENGINE_CALLS(ENGINE_CAT(Calls, __COUNTER__), __VA_ARGS__)
#define ENGINE_CALLS(N, R, T, ...)                                             \
    namespace {                                                                \
    template<auto... M> struct N : engine::net::DefineCall<T, M>... {          \
        [[gnu::used]] static inline const bool known =                         \
            (engine::net::AddCalls(#T, #__VA_ARGS__, engine::net::Rights::R,   \
                                   {&CallOf(engine::net::Operation<M>{})...}), \
             true);                                                            \
    };                                                                         \
    template struct N<ENGINE_EACH(ENGINE_ITEM, T, __VA_ARGS__)>;               \
    }
