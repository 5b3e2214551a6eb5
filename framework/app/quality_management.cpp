#include "framework/app/quality_management.h"

#include <malloc.h>

namespace Brindle::Host {

// Assets need no search: each is freed with the last who holds it.
void QualityManagement::Refresh() { malloc_trim(0); }

}
