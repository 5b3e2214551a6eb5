/*
 * Sends a user's ID and text to the server's Validate function through Exchange and parses the
 * reply into a Response.
 */
#include "game/server/ng_word.h"

#include "engine/core/json.h"
#include "game/server/exchange.h"

namespace Orvane {

Stream<NGWord::Response> NGWord::Validate(const std::string& userID, const std::string& text)
{
    return Exchange("/NGWord", "Validate", "", ToJson(Request{userID, text})).Map([](const std::string& reply) {
        return FromJson<Response>(reply, "reply");
    });
}

}
