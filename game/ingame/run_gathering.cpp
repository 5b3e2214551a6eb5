/*
 * Brings the members of a session to a common point before a run goes on. Each member writes its
 * own properties, and the waits read them on everybody. A wait ends when its question holds for
 * all who aren't given up; when real time runs out first, the late ones are put into _givenUp, and
 * later waits pass over them. Parties waits for the common scene before it waits for the party
 * lists, and only then collects the characters.
 */
#include "game/ingame/run_gathering.h"

#include <algorithm>

#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "framework/core/logging.h"
#include "framework/rx/observable.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/run/patience.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

// A missing table and an empty one both come back as null, so a party emptied by
// ResetLoadTemplateComplete counts as not told yet.
const PropertyTable* PartyOf(const SessionMember& member)
{
    const auto* party = net::Find<net::Table>(member.Property().Value(), RunGathering::Member_Property_Party);
    return party && !party->empty() ? party : nullptr;
}

// What another member writes may be anything: whom this game doesn't know stays at home.
void AddCharacters(const PropertyTable& party, std::vector<StageLoadParameter>& all)
{
    for (const auto& [place, text] : party) {
        // The try stands inside the loop, so an entry that can't be read costs only itself and a
        // warning; the rest of that party still comes along.
        try {
            const auto* ids = text.As<std::string>();
            auto one = StageLoadParameterConverter::StringToStringParameter(ids ? *ids : "");
            if (!MasterLoader::GetMaster<Models::Character>(one.CharacterID)) throw FormatException(one.CharacterID);
            all.push_back(std::move(one));
        } catch (const Exception& exception) {
            Logging::LogWarning("編成を読めません。({0})", exception.what());
        }
    }
}

}

// ---- What it tells the others

void RunGathering::TellParty() const
{
    PropertyTable party;
    // The key is the place in the party, counted from 0: three characters stand under 0, 1 and 2,
    // each as a text that AddCharacters turns back into a parameter.
    int place = 0;
    for (const auto& character : gv::Instance().CurrentParty().Characters()) {
        party[place++] = StageLoadParameterConverter::ParameterToString(*character);
    }
    _session->LocalMember().Value()->SetMemberProperty({{Member_Property_Party, party}});
}

void RunGathering::SetLoadTemplateComplete() const
{
    _session->LocalMember().Value()->SetMemberProperty({{Member_Property_Resource_Loaded, true}});
}

// Both properties go back together. Were the old ones left standing, the next Parties and
// HaveAllLoaded would take them for fresh answers.
void RunGathering::ResetLoadTemplateComplete() const
{
    _session->LocalMember().Value()->SetMemberProperty(
        {{Member_Property_Party, PropertyTable()}, {Member_Property_Resource_Loaded, false}});
}

// ---- What it waits for

bool RunGathering::IsSoForAll(const Question& isSo) const
{
    // Asks the members of this moment, so whoever has left no longer counts. With nobody in the
    // list the answer is true.
    return std::ranges::all_of(_session->Members().Items(),
                               [&](const auto& one) { return _givenUp.contains(one.first) || isSo(*one.second); });
}

// Looks at each single change: who is done takes his word back, and both may arrive within one frame.
Flow<Unit> RunGathering::WaitForEach(Question isSo, double longest)
{
    // Each new member count drops the old subscriptions and merges the property changes of those
    // now in the room, so a newcomer is listened to as well.
    const auto areAll = _session->Members()
                            .Count()
                            .SwitchMap([session = _session](int) {
                                std::vector<Stream<Unit>> changes;
                                for (const auto& [number, member] : session->Members().Items()) {
                                    changes.push_back(member->Property().ToUnit());
                                }
                                return Merge(std::move(changes));
                            })
                            .First([this, isSo](Unit) { return IsSoForAll(isSo); })
                            .To(true);
    // Whichever comes first decides: true when all are ready, false when the time is up.
    const bool isInTime = co_await Race<bool>({areAll, Timer(longest, Clock::Real).To(false)});
    if (!isInTime) co_await GiveUpWhoIsLate(isSo);
    co_await NextFrame();
}

// Asks once more, since somebody may have become ready just as the time ran out. The local member
// is never given up here.
Flow<Unit> RunGathering::GiveUpWhoIsLate(Question isSo)
{
    for (const auto& [number, member] : _session->Members().Items()) {
        if (member->IsLocal() || isSo(*member)) continue;
        Logging::LogWarning("{0}を待たずに始めます。",
                            member->PlayerDetail().HasValue() ? member->PlayerDetail().Value().Name : "仲間");
        _givenUp.insert(number);
        if (!member->IsHost()) continue;
        SessionManager::Instance().LeaveLostHost();
        // Never completes, so whoever awaits this flow doesn't go on with a run whose room is
        // being left.
        co_await Never<Unit>();
    }
}

Flow<std::vector<StageLoadParameter>> RunGathering::Parties()
{
    co_await AreAllHere();
    // This second wait has its own, separate limit. Whoever is given up in it may still have no
    // party, which is why the loop below looks again before adding.
    co_await WaitForEach([](const SessionMember& member) { return PartyOf(member) != nullptr; }, Patience::WithMember);
    std::vector<StageLoadParameter> all;
    for (const auto& [number, member] : _session->Members().Items()) {
        if (const auto* party = PartyOf(*member)) AddCharacters(*party, all);
    }
    co_return all;
}

Flow<Unit> RunGathering::AreAllHere()
{
    // The name is taken once, when the wait is asked for, and not again at each change.
    const auto scene = World::Current().ActiveScene().Name();
    return WaitForEach(
        [scene](const SessionMember& member) {
            return member.CurrentScene().HasValue() && member.CurrentScene().Value() == scene;
        },
        Longest_Wait);
}

Flow<Unit> RunGathering::HaveAllLoaded()
{
    return WaitForEach(
        [](const SessionMember& member) {
            // A flag that was never written counts as not loaded, just like a false one.
            const auto* hasLoaded = net::Find<bool>(member.Property().Value(), Member_Property_Resource_Loaded);
            return hasLoaded && *hasLoaded;
        },
        Longest_Wait);
}

Flow<Unit> RunGathering::HaveAllSpawned(Function<bool(int)> hasSpawned)
{
    const Question isSo = [hasSpawned](const SessionMember& member) {
        return hasSpawned(member.NetplayPlayer().Number);
    };
    // Spawning is asked of the caller's function and not read from a property, so this wait
    // watches the answer itself instead of the members' changes.
    const auto areAll = Observable::WaitForTrue([this, isSo] { return IsSoForAll(isSo); }).To(true);
    const bool isInTime = co_await Race<bool>({areAll, Timer(Patience::WithMember, Clock::Real).To(false)});
    if (!isInTime) co_await GiveUpWhoIsLate(isSo);
}

// ---- Who takes part

std::vector<ResultPlayerParam> RunGathering::Participants() const
{
    constexpr const char* characters[] = {SessionMember::Member_Property_Current_Character1,
                                          SessionMember::Member_Property_Current_Character2,
                                          SessionMember::Member_Property_Current_Character3};
    std::vector<ResultPlayerParam> all;
    for (const auto& [number, member] : _session->Members().Items()) {
        ResultPlayerParam one{.Mine = member->IsLocal(), .Index = number, .BackendID = member->UserID()};
        if (member->PlayerDetail().HasValue()) one.Name = member->PlayerDetail().Value().Name;
        for (const char* key : characters) {
            // A key that yields no character is skipped, so the list may hold fewer than three and
            // its places needn't match the keys.
            if (auto character = ReadCharacter(TextUnder(key, member->Property().Value()))) {
                one.Characters.push_back(std::move(character));
            }
        }
        all.push_back(std::move(one));
    }
    return all;
}

}
