/*
 * Reads characters, name and id out of the property table of a room's member, and turns the
 * changes of that table into a stream of just its party entries.
 */
#include "game/session/home_helper.h"

#include <algorithm>

#include "game/session/session.h"
#include "game/session/session_manager.h"

namespace Orvane {

namespace {

// Name and id stand together in one text. If it can't be read, both come from an empty
// PlayerDetail.
PlayerDetail DetailOf(const PropertyTable& table)
{
    return ReadPlayerDetail(TextUnder(SessionMember::Member_Property_Current_Name, table)).value_or(PlayerDetail{});
}

}

OwnedCharacter HomeHelper::GetMainCharacter(const PropertyTable& table)
{
    return ReadCharacter(TextUnder(SessionMember::Member_Property_Current_Character1, table));
}

// The numbers are shifted by one: Character1 is the main character, so the first assist is
// Character2 and the second Character3.
OwnedCharacter HomeHelper::GetAssist1Character(const PropertyTable& table)
{
    return ReadCharacter(TextUnder(SessionMember::Member_Property_Current_Character2, table));
}

OwnedCharacter HomeHelper::GetAssist2Character(const PropertyTable& table)
{
    return ReadCharacter(TextUnder(SessionMember::Member_Property_Current_Character3, table));
}

std::string HomeHelper::GetPlayerName(const PropertyTable& table) { return DetailOf(table).Name; }
std::string HomeHelper::GetPlayerID(const PropertyTable& table) { return DetailOf(table).ID; }

Stream<PropertyTable> HomeHelper::PartyOf(const SessionMember& member)
{
    // The table is cut down to the party's keys before it is compared, so a change to another
    // property emits nothing. A party key that is absent still gets an entry.
    return member.Property()
        .Filter(&GotKey)
        .Map([](const PropertyTable& all) {
            PropertyTable party;
            for (const char* key : SessionMember::Member_Properties_Party) party[key] = TextUnder(key, all);
            return party;
        })
        .DistinctUntilChanged();
}

int HomeHelper::GetPlayerIndex(int number)
{
    const auto& session = SessionManager::Instance().CurrentSession().Value();
    // With members 2, 5 and 7 in the room, 5 gives 1.
    return session ? session->IndexOf(number) : 0;
}

bool HomeHelper::GotKey(const PropertyTable& table)
{
    return std::any_of(std::begin(SessionMember::Member_Properties_Party),
                       std::end(SessionMember::Member_Properties_Party),
                       [&](const char* key) { return table.contains(key); });
}

}
