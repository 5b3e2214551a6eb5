#pragma once

#include <vector>

#include "framework/app/unique_component.h"

namespace Orvane {

// Something that may answer the phone's back key.
class IBackable {
public:
    virtual ~IBackable() = default;
    virtual Stream<Unit> TryBackAsObservable() = 0;   // yields when it is done
    virtual Stream<Unit> InactiveAsObservable() = 0;  // yields when it is no longer there
    virtual bool IsPin() const { return false; }      // takes the key from all others
};

// Gives the back key to the target that appeared last, or to the pinned one, and no further press until that is done.
class BackKeyManager : public UniqueComponent<BackKeyManager> {
public:
    void Add(const Ref<IBackable>& backable);  // each time that it appears

protected:
    void OnUpdate() override;

private:
    void Remove(const Ref<IBackable>& backable);

    std::vector<Ref<IBackable>> _objects;  // the oldest first
    Ref<IBackable> _pinedObject;
    bool _blocker = false;
};

}
