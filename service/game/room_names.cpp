/*
 * Builds a proofreader that replaces names for which mayBeRead says no, in a bare name or in a
 * table of properties. In the table the names sit inside JSON texts: a detail holds the name
 * itself, and a team slot holds the text of a whole detail. Each layer is read, changed and
 * written back only if something in it was covered.
 */
#include "service/game/room_names.h"

#include "engine/core/json.h"
#include "game/data/server/room_texts.h"
#include "service/names.h"

namespace service {

namespace {

using engine::net::Table;
using Orvane::LobbyTeamMember, Orvane::PlayerDetail;
using MayBeRead = std::function<bool(const std::string& name)>;

void Cover(const MayBeRead& mayBeRead, std::string& name)
{
    if (!name.empty() && !mayBeRead(name)) name = "ソラボル";
}

// Changes the record that a text holds. One that can't be read here can't be read by any game either.
template<class T, class F> void Edit(std::string& text, F edit)
{
    // A text over the limit is left as it is, without being parsed.
    if (text.empty() || text.size() > Orvane::longestMemberText) return;
    try {
        auto record = FromJson<T>(text);
        // A record without a change isn't written anew, so its text stays the same to the letter.
        if (edit(record)) text = ToJson(record);
    } catch (const Exception&) {
    }
}

void CoverDetail(const MayBeRead& mayBeRead, std::string& text)
{
    Edit<PlayerDetail>(text, [&](PlayerDetail& detail) {
        const auto written = detail.Name;
        Cover(mayBeRead, detail.Name);
        return detail.Name != written;
    });
}

void CoverSlot(const MayBeRead& mayBeRead, std::string& text)
{
    Edit<LobbyTeamMember>(text, [&](LobbyTeamMember& member) {
        const auto written = member.PlayerName;
        // PlayerName holds JSON here, not a plain name, so it goes through CoverDetail; Cover
        // would judge and replace the whole text.
        CoverDetail(mayBeRead, member.PlayerName);
        return member.PlayerName != written;
    });
}

void CoverAll(const MayBeRead& mayBeRead, Table& written)
{
    const auto cover = [&](const char* key, auto how) {
        const auto found = written.find(key);
        if (found == written.end()) return;
        // A property that is missing or isn't a string is passed over.
        if (auto* text = std::get_if<std::string>(&found->second)) how(mayBeRead, *text);
    };
    cover(PlayerDetail::Key, &CoverDetail);
    for (const char* key : LobbyTeamMember::Keys) cover(key, &CoverSlot);
}

}

Proofreader CoverNames(MayBeRead mayBeRead)
{
    // Both functions hold their own copy of mayBeRead, since they live on after this call.
    return {.Name = [mayBeRead](std::string& name) { Cover(mayBeRead, name); },
            .Properties = [mayBeRead](Table& written) { CoverAll(mayBeRead, written); }};
}

}
