#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/fields.h"
#include "framework/names.h"
#include "game/data/server/refusal.h"

// What the player is told when something fails, by code. Codes of the game server come as the error's message; all
// others are chosen by error_handler.h or by the screen that notices something.
namespace Orvane {

// What follows once the message is closed.
ENUM(ErrorServerity, Recoverable = 0, UnRecoverable = 1, CashClearAndRebootRequired = 2, UnHandled = 3)
ENUM(ErrorCodeDisplayType, Show = 0, Hide = 1)

namespace ErrorMessages {

// What several places tell apart. The refusals of the game server are Server::Refusal.
inline constexpr int NoNetwork = 1000;
inline constexpr int DayChanged = 11000;
inline constexpr int TimedOut = 21000;
inline constexpr int DiskFull = 41000;
inline constexpr int AccountNotFound = 63002;
inline constexpr int InvalidAccount = 63005;
inline constexpr int Unexpected = 90000;

struct ErrorInfomation {
    std::string Message;
    ErrorServerity Serverity = {};
    ErrorCodeDisplayType DisplayType = {};
    std::string Title;
    int Code = 0;  // whose message it is
};

// Shows the message of another code instead. It then says nothing of the way to the title.
struct Overrider {
    int BaseCode = 0;
    int OverrideCode = 0;
};

// As it is shown, with what belongs below the text. Unknown codes and texts that are no number give that of Unexpected.
ErrorInfomation Get(int code, std::optional<Overrider> overrider = {});
ErrorInfomation Get(std::string_view code, std::optional<Overrider> overrider = {});
inline ErrorInfomation Get(Server::Refusal why) { return Get(static_cast<int>(why)); }

}

}
