#include "framework/records/record_object.h"

#include "engine/core/fields.h"

namespace Brindle::Host {

FIELDS(RecordObject, ID, Disable)

}
