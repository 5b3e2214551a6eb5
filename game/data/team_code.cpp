/*
 * Draws team codes, checks their form and keeps the player's own in the preferences. Each 32-bit
 * number has one code of seven characters.
 */
#include "game/data/team_code.h"

#include "engine/core/guid.h"
#include "framework/prefs/player_prefs.h"

namespace Orvane {

namespace {

constexpr char Charset1[] = "ABCD";
constexpr char Charset2[] = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";
constexpr const char* TeamCodeKey = "TeamCode";

}

std::uint32_t TeamCodeGenerator::Xorshift32::Next()
{
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return state;
}

std::string TeamCodeGenerator::Generate()
{
    // Seeded once per run; later calls carry on the same sequence.
    static Xorshift32 random(static_cast<std::uint32_t>(Guid::NewGuid().GetHashCode()));
    return Code(random.Next());
}

std::string TeamCodeGenerator::Code(std::uint32_t drawn)
{
    std::string code{Charset1[drawn >> 30]};
    // The first letter takes the top 2 bits and six characters take 5 each, 32 in all. Drawn 1
    // gives "A222223".
    for (int shift = 25; shift >= 0; shift -= 5) code += Charset2[drawn >> shift & 31];
    return code;
}

bool TeamCodeGenerator::IsCode(std::string_view text)
{
    // The first letter passes the second test too, since Charset2 contains A to D.
    return text.size() == 7 && text.substr(0, 1).find_first_not_of(Charset1) == text.npos &&
           text.find_first_not_of(Charset2) == text.npos;
}

std::string TeamCodeHolder::Get() { return PlayerPrefsStaticInstance::GetString(TeamCodeKey); }
void TeamCodeHolder::Set(const std::string& teamCode) { PlayerPrefsStaticInstance::SetString(TeamCodeKey, teamCode); }
void TeamCodeHolder::Delete() { PlayerPrefsStaticInstance::DeleteKey(TeamCodeKey); }

}
