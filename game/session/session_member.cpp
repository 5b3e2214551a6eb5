/*
 * Shows one player's room properties as observable values and lets the own device's member react
 * to the room. That member publishes its party and scene through the session's client, and goes
 * from NotReady to Ready together with the others. Members of other players run none of these
 * reactions; their values just follow what UpdateProperty brings in.
 */
#include "game/session/session_member.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "game/session/own_player.h"
#include "game/session/session.h"
#include "game/session/session_manager.h"

namespace Orvane {

namespace {

// The present scene goes first, so it is published without waiting for a change.
Stream<std::string> ActiveSceneNames()
{
    auto& world = World::Current();
    return world.activeSceneChanged.Map([](const World::ActiveChange& change) { return change.now; })
        .StartWith(world.ActiveScene().Name());
}

}

// The derived values read _property, and _isReady reads _currentReadyState, so the order of the
// fields in the class matters here.
SessionMember::SessionMember(std::shared_ptr<engine::net::Player> player, Session& session)
    : _player(std::move(player)),
      _session(&session),
      _property(_player->Properties),
      _currentReadyState(ChoicesUnder(Member_Property_Is_Ready, ReadyState::Ready, _property), ReadyState::NotReady),
      _playerDetail(ValuesUnder<std::string>(Member_Property_Current_Name, _property).Map([](const std::string& json) {
          return ReadPlayerDetail(json).value_or(Orvane::PlayerDetail{});
      })),
      _isReady(_currentReadyState.Map([](ReadyState state) { return state != ReadyState::NotReady; })),
      _isMatching(ValuesUnder<bool>(Member_Property_Is_Matching, _property), true),
      _hopedLimitType(ChoicesUnder(Member_Property_Hoped_Limit_Type, MatchmakeLimitType::Four, _property),
                      MatchmakeLimitType::One),
      _currentScene(IsLocal() ? ActiveSceneNames() : ValuesUnder<std::string>(Member_Property_Current_Scene, _property))
{
    if (!IsLocal()) return;
    AddPartyDataToCustomPropertires();
    _currentScene
        .Subscribe([this](const std::string& scene) { SetMemberProperty({{Member_Property_Current_Scene, scene}}); })
        .AddTo(this);
    AgreeOnReady();
    ObeyForcedCancel();
    // Another quest takes back a pressed ready, but not an agreed one, as ReadyCancel only acts on
    // MaybeReady.
    session.SelectedQuestID().Subscribe([this](const std::string&) { ReadyCancel(); }).AddTo(this);
}

void SessionMember::Dispose()
{
    life.Dispose();
    // From here on SetMemberProperty and UpdateReadyState do nothing.
    _session = nullptr;
}

// ---- Writing

void SessionMember::SetMemberProperty(const PropertyTable& table)
{
    if (IsLocal() && _session) _session->Client().ChangeSelf(table);
}

void SessionMember::AddPartyDataToCustomPropertires() { SetMemberProperty(OwnPlayer::Now().Properties()); }

void SessionMember::SetHopeLimitType(const MatchmakeSettings& settings)
{
    SetMemberProperty(
        {{Member_Property_Is_Matching, settings.IsMatching}, {Member_Property_Hoped_Limit_Type, settings.LimitType}});
}

// ---- Getting ready

void SessionMember::Ready()
{
    // A press after the agreement must not set Ready back to MaybeReady.
    if (_currentReadyState.Value() == ReadyState::NotReady) UpdateReadyState(ReadyState::MaybeReady, false);
}

void SessionMember::ReadyCancel()
{
    if (_currentReadyState.Value() == ReadyState::MaybeReady) UpdateReadyState(ReadyState::NotReady, false);
}

// While the host calls everybody back, only that call itself changes the state.
void SessionMember::UpdateReadyState(ReadyState readyState, bool isForce)
{
    if (!_session || (!isForce && _session->IsForceReadyCancel().Value())) return;
    SetMemberProperty({{Member_Property_Is_Ready, readyState}});
}

// The team gets ready together, as soon as everybody has pressed ready; who comes later follows the host. No guest can
// say that for others: anybody may enter, and write of himself what he likes.
void SessionMember::AgreeOnReady()
{
    // Judged anew when a member's state changes. MaybeReady, MaybeReady, NotReady moves nobody;
    // once the third presses, the count is 0 and each device sets its own member to Ready. A
    // newcomer at NotReady follows if the host is Ready.
    _session->OfAllMembers(&SessionMember::CurrentReadyState)
        .Subscribe([this](const std::vector<ReadyState>& states) {
            const auto host = _session->FindHost();
            const bool isAgreed = std::ranges::count(states, ReadyState::NotReady) == 0 ||
                                  (host && host->CurrentReadyState().Value() == ReadyState::Ready);
            if (!isAgreed || _session->IsQuestStart().Value()) return;
            if (_currentReadyState.Value() != ReadyState::Ready) UpdateReadyState(ReadyState::Ready, false);
        })
        .AddTo(this);
}

void SessionMember::ObeyForcedCancel()
{
    _session->IsForceReadyCancel()
        .IsTrue()
        .Subscribe([this](bool) {
            // Forced, because the very call that is obeyed here blocks other changes. Who isn't of
            // the team leaves the room instead.
            if (IsTeamMember()) return UpdateReadyState(ReadyState::NotReady, true);
            SessionManager::Instance().StartLeaving(Session::DestroyCause::LeftHost);
        })
        .AddTo(this);
}

}
