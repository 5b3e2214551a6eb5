#include "framework/assets/ref_countable_entity.h"

namespace Brindle::Host {

FIELDS(RefCountableEntity)

Subscription RefCountableEntity::AddRef()
{
    ++_references;
    return Subscription::Of([self = Ref<RefCountableEntity>(this)] {
        if (self && --self->_references == 0) self->Destroy();
    });
}

Subscription AddRef(const Entity& entity) { return entity.Get<RefCountableEntity>()->AddRef(); }

}
