/*
 * Lists the fields of the envelope records; InEnvelope, being a template, describes itself in the
 * header.
 */
#include "game/data/server/envelope.h"

namespace Orvane::Server {

FIELDS(ToServerBase, Version)
FIELDS(ToServer, BASE(ToServerBase), BackendID, Platform, Nonce, RequestID)
FIELDS(FromServer, Version)
FIELDS(InternalServerException, HResult, ExceptionMessage, ExceptionType)

}
