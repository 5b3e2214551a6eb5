#include "game/player/player_states.h"

#include "engine/core/exception.h"
#include "game/combat/state_manager.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"

namespace Orvane {

FIELDS(PlayerStates, BASE(PlayerPart))
CALLS(Anybody, PlayerStates, AddStateInternal)
CALLS(Owner, PlayerStates, RemoveStateInternal, AdjustStateTimeInternal)

namespace {

constexpr std::size_t Most_Waiting = 64;  // of one member: behind a number that never comes

}

// ---- Saying it ----

void PlayerStates::AddState(std::int32_t characterIndex, const StateSerializeObject& record)
{
    if (!Player->GetStateManager().Accepts(At(characterIndex).Status(), record)) return;
    Call<&PlayerStates::AddStateInternal>(net::To::All, characterIndex, record, ++_updateStateIndex);
}

void PlayerStates::RemoveState(std::int32_t characterIndex, const RemoveStateInfo& info)
{
    if (IsRemote()) return;
    Call<&PlayerStates::RemoveStateInternal>(net::To::All, characterIndex, info, ++_updateStateIndex);
}

void PlayerStates::AdjustStateTime(std::int32_t characterIndex, const ChangeTimeInfo& info)
{
    if (!IsRemote()) Call<&PlayerStates::AdjustStateTimeInternal>(net::To::All, characterIndex, info);
}

// ---- Hearing it ----

Character& PlayerStates::At(std::int32_t characterIndex) const
{
    const auto& all = Player->AllCharacter();
    if (characterIndex < 0 || characterIndex >= static_cast<std::int32_t>(all.size())) {
        throw IndexOutOfRangeException("a party has no character " + std::to_string(characterIndex));
    }
    return *all[static_cast<std::size_t>(characterIndex)];
}

void PlayerStates::AddStateInternal(std::int32_t characterIndex, const StateSerializeObject& record,
                                    std::int32_t updateIndex, const net::Sender& sender)
{
    Keep(sender, updateIndex, {characterIndex, record, {}});
}

void PlayerStates::RemoveStateInternal(std::int32_t characterIndex, const RemoveStateInfo& info,
                                       std::int32_t updateIndex, const net::Sender& sender)
{
    Keep(sender, updateIndex, {characterIndex, {}, info});
}

void PlayerStates::AdjustStateTimeInternal(std::int32_t characterIndex, const ChangeTimeInfo& info)
{
    Player->GetStateManager().ChangeTimeRate(At(characterIndex).Status(), info);
}

// The first that a member says begins the count.
void PlayerStates::Keep(const net::Sender& sender, std::int32_t updateIndex, UpdateStateInfo update)
{
    At(update.CharacterIndex);
    const auto [found, isFirst] = _playerUpdateStateInfoList.try_emplace(sender.number);
    auto& said = found->second;
    if (isFirst) said.CurrentUpdateStateIndex = updateIndex;
    if (updateIndex < said.CurrentUpdateStateIndex) return;
    said.UpdateStateInfoList.emplace(updateIndex, std::move(update));
    if (said.UpdateStateInfoList.size() > Most_Waiting) {
        said.CurrentUpdateStateIndex = said.UpdateStateInfoList.begin()->first;
    }
}

void PlayerStates::OnUpdate()
{
    if (!Player->IsInitialized()) return;
    for (auto& [member, said] : _playerUpdateStateInfoList) {
        auto& waiting = said.UpdateStateInfoList;
        while (!waiting.empty() && waiting.begin()->first == said.CurrentUpdateStateIndex) {
            const auto next = waiting.extract(waiting.begin());  // what it does may say more
            ++said.CurrentUpdateStateIndex;
            Apply(next.mapped());
        }
    }
}

void PlayerStates::Apply(const UpdateStateInfo& update)
{
    auto& states = Player->GetStateManager();
    if (update.Info) return states.RemoveState(*update.Info);
    if (const auto state = State::CreateState(*update.Obj)) states.AddState(At(update.CharacterIndex).Status(), state);
}

}
