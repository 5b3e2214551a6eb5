#pragma once

#include "engine/web/http.h"

// The way of a request over the network.
namespace engine::net {

Stream<HttpReply> Transfer(const HttpRequest& request);

// Whether nobody can read along: https, or plain http that doesn't leave this device.
bool IsPrivate(const std::string& address);

}
