#pragma once

#include <string>

#include "engine/rx/stream.h"
#include "framework/names.h"

namespace Orvane {

// One call of the game's server, as all of them go: sent again while nobody answers, and refused if the reply is of a
// server that is too new for this app. What the server itself refuses isn't repeated. Yields the reply's text.
//
// The family is the part of the address that groups functions: "" or "/Invite". The request is a JSON object of the
// function's own fields; who asks is added to it. An id, new with each subscription, tells the server which requests
// are repeats: it carries a call out once, however often that is sent.
Stream<std::string> Exchange(std::string family, std::string function, std::string nonce, std::string request);

// The next exchange repeats the one of that id, as far as the server is concerned. Said right before it is subscribed.
void RepeatRequest(const std::string& id);

std::string LastRequestID(const std::string& function);  // under which it was last called

}
