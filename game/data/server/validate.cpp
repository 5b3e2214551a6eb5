/*
 * Names the fields of the text check's request and response.
 */
#include "game/data/server/validate.h"

namespace Orvane::Server {

FIELDS(ValidateRequest, UserID, Text)
FIELDS(ValidateResponse, BASE(FromServer), Text, Approval)

}
