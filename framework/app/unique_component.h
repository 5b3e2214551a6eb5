#pragma once

#include "engine/app/engine.h"
#include "engine/object/template.h"
#include "framework/app/behaviour.h"
#include "framework/core/logging.h"

namespace Brindle::Host {

// A component of which there is one: T derives from UniqueComponent<T>, and everybody reaches it by T::Instance(). One
// that needs more than itself says its template:
//
//     static constexpr const char* Template = "Templates/UI/FadeController";
template<class T> class UniqueComponent : public BrindleBehaviour {
public:
    // The one that lives, found or made.
    static T& Instance()
    {
        if (const auto living = TryInstance()) return *living;
        const auto& name = ComponentTypeOf<T>().name;
        Logging::LogInformation("{0} が見つかりませんでしたので生成します。", name);
        if constexpr (requires { T::Template; }) {
            return *(Known() = Instantiate(T::Template).template GetInChildren<T>());
        } else {
            return *(Known() = World::Current().NewEntity(name).template Add<T>());
        }
    }

    // The one that lives, or none. Whatever runs at an end uses this, so that nothing is made anew while all is ending.
    static Ref<T> TryInstance()
    {
        if (!Engine::IsRunning()) return {};
        if (Known()) return Known();
        const auto all = World::Current().FindAll<T>();
        if (all.size() > 1) {
            Logging::LogWarning(
                "{0} のインスタンスが2つ以上見つかりました。\n意図した動作であればこのメッセージは無視してください。",
                ComponentTypeOf<T>().name);
        }
        return Known() = all.empty() ? Ref<T>() : all.front();
    }

protected:
    void OnDestroy() final
    {
        OnEnd();
        if (Engine::Current().HasQuit() || !World::Current().IsLoaded(Self().Scene())) return;  // with all around it
        Logging::LogWarning("UniqueComponent::OnDestory: UniqueComponent が破棄されました。(Component={0})",
                            Self().Name());
    }
    virtual void OnEnd() {}

private:
    struct Found {
        Ref<T> one;
    };
    static Ref<T>& Known() { return Own<Found>().one; }
};

}
