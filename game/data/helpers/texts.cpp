/*
 * Turns times, sizes, counts and ids into the texts that screens show, and filters typed
 * characters. Apart from EndsSoon, which asks the game's clock, the time helpers work only with
 * the values handed in.
 */
#include "game/data/helpers/texts.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/input/clipboard.h"
#include "framework/core/strings.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/user/user_status.h"
#include "game/rules/writable.h"

namespace Orvane::EtcHelper {

std::string UIDisplayTimespan(TimeSpan sinceDeadline)
{
    // The input counts from the deadline, so its sign is turned to get what is left. 1 day, 3
    // hours and 20 minutes show as "1日3時間"; the smaller rest is dropped.
    const auto left = -sinceDeadline;
    if (left.Days() > 0) return Format("{0}日{1}時間", left.Days(), left.Hours());
    if (left.Hours() > 0) return Format("{0}時間{1}分", left.Hours(), left.Minutes());
    // After the deadline the minutes would be negative, so they stop at "0分". The last minute
    // before it shows the same.
    return Format("{0}分", std::max(left.Minutes(), 0));
}

bool EndsSoon(DateTime end) { return end < OrvaneDateTime::Now().AddDays(365); }

std::string GetLastLoginTimeText(DateTime time, DateTime nowTime)
{
    const auto past = nowTime - time;
    // A time that lies ahead of nowTime gives a negative span and falls in here too.
    if (past < TimeSpan(1, 0, 0)) return "1時間未満";
    if (past < TimeSpan(24, 0, 0)) return Format("{0}時間前", past.Hours());
    // Whole days only: 26 hours ago reads "1日前", and from exactly 7 days on the last text applies.
    if (past < TimeSpan(7, 0, 0, 0)) return Format("{0}日前", past.Days());
    return "7日以上";
}

std::string ByteToDataSizeString(std::uint64_t count)
{
    // The steps are powers of 1024: 1023 is still "1023B", while 1024 goes to ToKB.
    if (count < 1ull << 10) return std::to_string(count) + "B";
    if (count < 1ull << 20) return ToKB(count) + "KB";
    if (count < 1ull << 30) return ToMB(count) + "MB";
    if (count < 1ull << 40) return ToGB(count) + "GB";
    return ToTB(count) + "TB";
}

std::string CountText(std::int64_t count, std::int64_t most)
{
    // The plus appears only above the limit: 99,999 stands alone, 100,000 becomes "99,999+".
    return FormatNumber(std::min(count, most), "N0") + (count > most ? "+" : "");
}

std::string ProgressText(std::int64_t done, std::int64_t all) { return Format("{0:N0}/{1:N0}", done, all); }

std::string GetGText(const UserStatus& status) { return FormatNumber(status.G, "N0"); }

std::string GetSkillID(const std::string& baseID, int LV)
{
    // Levels outside the range are pulled to its ends, so 0 gives the id of level 1 and 120 that
    // of level 99.
    const int level = std::clamp(LV, 1, 99);
    const auto id = baseID + std::to_string(level);
    Log(LogLevel::Debug, "Level：" + std::to_string(level));
    Log(LogLevel::Debug, "ID 変更前：" + baseID);
    Log(LogLevel::Debug, "ID 変更後：" + id);
    return id;
}

char32_t OnValidateInput(const std::string&, int, char32_t addedChar)
{
    // Small letters are accepted as capitals, so 'b' becomes 'B'. Anything but ASCII letters and
    // digits is refused.
    if (addedChar >= U'a' && addedChar <= U'z') return addedChar - U'a' + U'A';
    const bool fits = (addedChar >= U'0' && addedChar <= U'9') || (addedChar >= U'A' && addedChar <= U'Z');
    return fits ? addedChar : U'\0';
}

char32_t OnValidateName(const std::string&, int, char32_t addedChar)
{
    return Rules::IsWritable(addedChar) ? addedChar : U'\0';
}

bool CanShowItemDialog(ItemType type)
{
    switch (type) {
        case ItemType::FreeOrb:
        case ItemType::PaidOrb:
        case ItemType::G:
        case ItemType::MaterialItem:
        case ItemType::GachaTicket:
        case ItemType::TreHun:
        case ItemType::ScoutTicket:
        case ItemType::TokenRecoverItem:
            return true;
        // A type that isn't listed above gets no dialog, so a new one has to be added there to
        // have it.
        default:
            return false;
    }
}

void CopyToClipboard(const std::string& text) { CopyText(text); }

void OutExceptionLog(const std::string& title, const std::exception_ptr& exception)
{
    LogError("[" + title + "]", exception);
}

std::string GetAccountBindPassword()
{
    // 32 letters that nobody confuses when he copies them by hand.
    constexpr std::string_view letters = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";
    std::string password;
    // 256 is a multiple of the 32 letters, so the remainder favours none of them. With another
    // number of letters some would come up more often.
    for (const auto byte : SecureRandom(10)) password += letters[byte % letters.size()];
    return password;
}

}
