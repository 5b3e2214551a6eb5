/*
 * Reads the JSON texts that members publish and gives nothing for those that are empty, too long,
 * malformed or, for characters, out of range.
 */
#include "game/session/team_member.h"

#include <algorithm>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Orvane {

namespace {

template<class T> std::optional<T> ReadForeign(const std::string& json)
{
    // The length is checked before parsing, so an oversized text costs no work.
    if (json.empty() || json.size() > longestMemberText) return {};
    try {
        return FromJson<T>(json, "text of a member");
    } catch (const Exception& error) {
        LogWarning("a member's text can't be read: " + error.Message());
        return {};
    }
}

// Whoever adds up what a party has gained must not run over.
bool IsSound(const UserCharacter& character)
{
    // Six gains of at most 10,000,000 add up to 60,000,000 for a character, far below the
    // 2,147,483,647 that a 32-bit int holds.
    constexpr int most = 10'000'000;
    const auto gained = {character.BonusHP,     character.BonusATK,     character.BonusDEF,
                         character.AwakeningHP, character.AwakeningATK, character.AwakeningDEF};
    return !character.ID.empty() && std::ranges::all_of(gained, [](int n) { return n >= 0 && n <= most; });
}

}

std::optional<PlayerDetail> ReadPlayerDetail(const std::string& json)
{
    constexpr std::size_t longestName = 25;  // as the account service takes it
    auto detail = ReadForeign<PlayerDetail>(json);
    // A longer name is cut to 25 UTF-16 units instead of refusing the whole detail.
    if (detail) detail->Name = Utf16Part(detail->Name, 0, longestName);
    return detail;
}
std::optional<LobbyTeamMember> ReadLobbyTeamMember(const std::string& json)
{
    return ReadForeign<LobbyTeamMember>(json);
}

OwnedCharacter ReadCharacter(const std::string& json)
{
    const auto character = ReadForeign<UserCharacter>(json);
    return character && IsSound(*character) ? std::make_shared<const UserCharacter>(*character) : nullptr;
}

}
