#include "game/player/status_notification_manager.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "game/combat/state_manager.h"
#include "game/player/player_controller.h"
#include "game/player/status_notification.h"

namespace Orvane {

FIELDS(StatusNotificationManager, BASE(PlayerPart), NotifyObject, ShowTime)

void StatusNotificationManager::Begin()
{
    Player->CurrentStatus().Subscribe([this](const Ref<Status>& leader) { Follow(leader); }).AddTo(this);
    Player->OnChangeBuffIconActive.Subscribe([this](bool isSet) { SetDebuffActive(isSet); }).AddTo(this);
}

void StatusNotificationManager::Follow(const Ref<Status>& leader)
{
    _changedCharacter.Clear();
    _debuffStates.clear();
    if (!leader) return;
    Player->GetStateManager()
        .OnAddState(*leader, true)
        .Filter([](const StatePtr& state) {
            return state->StateType == StateType::Debuff || state->StateType == StateType::BadStatus;
        })
        .Subscribe([this](const StatePtr& state) { Add(state); })
        .AddTo(_changedCharacter);
}

std::vector<StatusNotificationManager::StatesCount>::iterator StatusNotificationManager::Find(const State& state)
{
    return std::ranges::find_if(
        _debuffStates, [&](const StatesCount& one) { return one.state->Is(state.StateType, state.ParamType); });
}

void StatusNotificationManager::Add(const StatePtr& state)
{
    const auto known = Find(*state);
    if (known == _debuffStates.end()) {
        _debuffStates.push_back({state, 1});
    } else {
        ++known->count;
    }
    if (_debuffStates.size() == 1 && _isDebuffActive) NotifyObject->Show(*_debuffStates.front().state);
    AddDebuffSubject.OnNext(state);
    state->OnRemove()
        .Subscribe([this, weak = std::weak_ptr<State>(state)](State::RemoveCause) {
            if (const auto removed = weak.lock()) Remove(removed);
        })
        .AddTo(_changedCharacter);
}

void StatusNotificationManager::Remove(const StatePtr& state)
{
    const auto known = Find(*state);
    if (known != _debuffStates.end() && --known->count < 1) _debuffStates.erase(known);
    CheckClearDebuff();
    RemoveDebuffSubject.OnNext(state);
}

bool StatusNotificationManager::CheckClearDebuff()
{
    if (!_debuffStates.empty()) return false;
    NotifyObject->Hide();
    _totalAddTime = 0;
    return true;
}

void StatusNotificationManager::SetDebuffActive(bool isSet)
{
    _isDebuffActive = isSet;
    if (!isSet) return NotifyObject->SetActive(false);
    _debuffStates.empty() ? NotifyObject->Hide() : NotifyObject->Show(*_debuffStates.front().state);
}

void StatusNotificationManager::OnUpdate()
{
    if (CheckClearDebuff() || !_isDebuffActive) return;
    _totalAddTime += Time().delta;
    if (_totalAddTime < ShowTime) return;
    _totalAddTime = 0;
    _indexDebuffStates = (_indexDebuffStates + 1) % _debuffStates.size();
    NotifyObject->Show(*_debuffStates[_indexDebuffStates].state);
}

}
