/*
 * Keeps the news still due as bits of one stored number, set together at a login with a bonus and
 * cleared one by one.
 */
#include "game/data/due_news.h"

#include "engine/app/preferences.h"
#include "game/data/server/account.h"

namespace Orvane::DueNews {

namespace {

constexpr const char* key = "DueHomeNews";
// 1 + 2 + 4, each value of HomeNews.
constexpr std::int64_t all = 7;

std::int64_t Due() { return PlainPreferences().GetInt(key, 0); }

}

void Add(const Server::LoginResponse& login)
{
    if (!login.IsReceivedLoginBonus) return;
    PlainPreferences().Set(key, all);
    PlainPreferences().Save();
}

bool Has(HomeNews news) { return Due() & static_cast<std::int64_t>(news); }

void SetShown(HomeNews news)
{
    if (!Has(news)) return;
    // Clears one bit: 7 without Announcements (2) leaves 5.
    PlainPreferences().Set(key, Due() & ~static_cast<std::int64_t>(news));
    PlainPreferences().Save();
}

}
