/*
 * Names the fields of a player's data and answers questions about the mails and materials in it.
 * It also derives the growth boards from the characters and the badge.
 */
#include "game/data/user/user_data.h"

#include <algorithm>
#include <iterator>

#include "game/rules/game_time.h"

namespace Orvane {

FIELDS(UserMetaData, Platform, Nonce)
FIELDS(UserData, MetaData, Status, Orb, TokenRecover, Characters, Parties, Materials, TreHun, BuyCounts, Passes, Quest,
       Score, Gacha, Mails, Missions, GachaTickets, ScoutTickets, LoginBonus, GrowthBoards, Badge, HomeStage,
       CreationDate, LastLoginDate)

DateTime UserData::ParsedCreationDate() const { return Rules::ToFakeJST(CreationDate); }

std::vector<UserMail> UserData::GetAvailableMails(DateTime now) const
{
    std::vector<UserMail> available;
    // These are copies, so they outlast a change of Mails.
    std::ranges::copy_if(Mails, std::back_inserter(available),
                         [&](const UserMail& mail) { return mail.IsAvailable(now); });
    return available;
}

std::vector<std::string> UserData::GetNoticeableMails(DateTime now) const
{
    std::vector<std::string> ids;
    for (const auto& mail : Mails) {
        if (mail.IsAvailable(now) && !mail.IsRead()) ids.push_back(mail.ID);
    }
    return ids;
}

const UserMaterial* UserData::GetMaterial(const std::string& itemID) const
{
    // The pointer leads into Materials and holds only until that list changes.
    const auto found = std::ranges::find(Materials, itemID, &UserMaterial::ID);
    return found == Materials.end() ? nullptr : &*found;
}

// Characters and Badge must be up to date first, as the boards copy from both. No entry of
// Characters may be null.
void UserData::UpdateGrowthBoards()
{
    GrowthBoards.clear();
    for (const auto& character : Characters) GrowthBoards.emplace_back(*character, Badge);
}

}
