#include "framework/assets/ref_countable_entity.h"

#include "engine/rx/time.h"

namespace Brindle::Host {

FIELDS(RefCountableEntity)

Subscription RefCountableEntity::AddRef()
{
    ++_references;
    return Subscription::Of([self = Ref<RefCountableEntity>(this)] {
        if (self && --self->_references == 0) self->GoIfUnused();
    });
}

void RefCountableEntity::GoIfUnused()
{
    EndOfFrame()
        .Subscribe([this](Unit) {
            if (_references == 0) Destroy();
        })
        .AddTo(this);
}

Subscription AddRef(const Entity& entity) { return entity.Get<RefCountableEntity>()->AddRef(); }

}
