/*
 * Keeps in the player prefs one key for each opened notice and, apart from those, the newest start
 * date at the last look at the list, with which HasNews compares the present list.
 */
#include "game/home/seen_notices.h"

#include <algorithm>

#include "framework/prefs/player_prefs.h"

namespace Orvane::SeenNotices {

namespace Prefs = PlayerPrefsStaticInstance;

namespace {

constexpr const char* latestDate = "LatestNoticeDateTime";

std::string KeyOf(const std::string& id) { return "OpenedNoticeIdKey_" + id; }

DateTime Latest(const Notices& notices)
{
    // The maximum of an empty range is undefined, so callers check for that first.
    return std::ranges::max(notices, {}, &Server::InformationTitleData::StartDate).StartDate;
}

}

bool IsOpened(const std::string& id) { return Prefs::HasKey(KeyOf(id)); }

void SetOpened(const std::string& id)
{
    if (IsOpened(id)) return;
    Prefs::SetString(KeyOf(id), id);
    Prefs::Save();
}

void SaveLatest(const Notices& notices)
{
    if (notices.empty()) return;
    Prefs::SetString(latestDate, Latest(notices).ToIso());
    Prefs::Save();
}

bool HasNews(const Notices& notices)
{
    DateTime seen;
    return !notices.empty() && DateTime::TryParse(Prefs::GetString(latestDate), seen) && Latest(notices) > seen;
}

}
