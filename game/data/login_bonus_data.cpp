/*
 * Decides whether a login bonus still has a day to show and remembers on the device which day was
 * shown last. The id of the bonus is the key in the preferences, and the day is the value.
 * SetReceivedLoginBonus finds the day in UserLoginBonus, so it has to run before ClearLoginBonus
 * empties that list.
 */
#include "game/data/login_bonus_data.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/home.h"

namespace Orvane {

namespace {

bool IsRunning(const Models::LoginBonusDetail& bonus)
{
    const auto now = OrvaneDateTime::Now();
    // Both ends count: a bonus still runs at the very moment of its EndDate.
    return bonus.StartDate <= now && now <= bonus.EndDate;
}

}

bool LoginBonusData::CanShowLoginBonus(const Models::LoginBonusDetail& bonus, std::uint32_t index) const
{
    // A bonus that is already waiting in the list isn't offered a second time.
    const bool isKnown =
        std::ranges::any_of(UserLoginBonus, [&](const Bonus& one) { return one.Detail->ID == bonus.ID; });
    // Days count from 1, so with 7 rewards 1 to 7 pass, while 0 and 8 don't. The default of -1
    // equals no day, so a bonus never shown before passes the last check.
    return !isKnown && IsRunning(bonus) && index > 0 && index <= bonus.LoginBonusReward.size() &&
           PlainPreferences().GetInt(bonus.ID, -1) != index;
}

void LoginBonusData::SetReceivedLoginBonus(const std::string& id) const
{
    const auto found = std::ranges::find_if(UserLoginBonus, [&](const Bonus& bonus) { return bonus.Detail->ID == id; });
    if (found != UserLoginBonus.end()) PlainPreferences().Set(id, std::int64_t{found->Index});
}

void LoginBonusData::ClearLoginBonus()
{
    for (const auto& bonus : UserLoginBonus) {
        // Only the record of a bonus that is over goes. While it runs the record must stay, or the
        // same day would be shown again.
        if (!IsRunning(*bonus.Detail)) PlainPreferences().Delete(bonus.Detail->ID);
    }
    UserLoginBonus.clear();
}

}
