#include "framework/app/quality_management.h"

#include <malloc.h>

#include "engine/core/large_memory.h"

namespace Brindle::Host {

// Assets need no search: each is freed with the last who holds it.
void QualityManagement::Refresh()
{
    malloc_trim(0);
    engine::LargeMemory::Trim();
}

}
