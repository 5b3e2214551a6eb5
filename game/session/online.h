#pragma once

namespace Orvane::EtcHelper {

bool IsOnline();  // the player is in a room, with others or waiting for them; asked by nobody yet

}
