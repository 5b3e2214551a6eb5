/*
 * Matches the stored read and unread IDs of a badge type to a new response. With 1,2 read, 3
 * unread and a response of 2,3,4, it leaves 2 read and 3,4 unread.
 */
#include "game/state/badge_state.h"

#include <algorithm>

#include "engine/core/text.h"
#include "framework/prefs/player_prefs.h"

namespace Orvane {

void BadgeStateSaveData::UpdateData(BadgeType badgeType, const std::vector<std::string>& responseIDs)
{
    const auto readKey = "Read_" + Name(badgeType);
    const auto unreadKey = "Unread_" + Name(badgeType);
    auto read = Split(PlayerPrefsStaticInstance::GetString(readKey), ",", true);
    auto unread = Split(PlayerPrefsStaticInstance::GetString(unreadKey), ",", true);

    const auto isGone = [&](const std::string& id) { return std::ranges::count(responseIDs, id) == 0; };
    std::erase_if(read, isGone);
    std::erase_if(unread, isGone);
    for (const auto& id : responseIDs) {
        // Looking in `unread` too keeps an ID that the response repeats from being added twice.
        if (std::ranges::count(read, id) == 0 && std::ranges::count(unread, id) == 0) unread.push_back(id);
    }

    PlayerPrefsStaticInstance::SetString(readKey, Join(",", read));
    PlayerPrefsStaticInstance::SetString(unreadKey, Join(",", unread));
}

}
