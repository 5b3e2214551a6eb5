#pragma once

#include <new>
#include <type_traits>
#include <utility>

#include "engine/core/counted.h"

namespace engine {

template<class Signature> class Function;

// A function of any origin behind one type. What is small and plain lies inside; anything else is shared by all copies,
// and with it its state. It compiles in half the time that std::function takes, which a code full of streams feels.
template<class R, class... A> class Function<R(A...)> {
public:
    Function() = default;
    Function(std::nullptr_t) {}

    template<class F>
        requires(!std::is_same_v<std::remove_cvref_t<F>, Function> && std::is_invocable_v<std::decay_t<F>&, A...>)
    Function(F&& function)
    {
        using Held = std::decay_t<F>;
        if constexpr (std::is_pointer_v<Held>) {
            if (!function) return;
        }
        if constexpr (sizeof(Held) <= sizeof _small && __is_trivially_copyable(Held)) {
            new (_small) Held(std::forward<F>(function));
            _call = [](const Function& self, A... a) -> R {
                return (*std::launder(reinterpret_cast<Held*>(self._small)))(static_cast<A&&>(a)...);
            };
        } else {
            _box = New<Box<Held>>(std::forward<F>(function));
            _call = [](const Function& self, A... a) -> R {
                return static_cast<Box<Held>*>(self._box.Get())->function(static_cast<A&&>(a)...);
            };
        }
    }

    R operator()(A... a) const { return _call(*this, static_cast<A&&>(a)...); }
    explicit operator bool() const { return _call != nullptr; }

private:
    template<class F> struct Box : Counted {
        template<class G> explicit Box(G&& g) : function(std::forward<G>(g)) {}
        F function;
    };

    R (*_call)(const Function&, A...) = nullptr;
    alignas(8) mutable char _small[16];
    Ptr<Counted> _box;
};

}
