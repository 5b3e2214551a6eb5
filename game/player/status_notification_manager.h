#pragma once

#include <vector>

#include "game/combat/state.h"
#include "game/player/player_part.h"

namespace Orvane {

class StatusNotification;

// Shows in turn what the party's leader suffers from: debuffs and bad statuses, each kind once.
class StatusNotificationManager : public PlayerPart {
public:
    void Begin() override;
    void SetDebuffActive(bool isSet);  // false while something is staged

    Subject<StatePtr> AddDebuffSubject;
    Subject<StatePtr> RemoveDebuffSubject;

protected:
    void OnUpdate() override;

private:
    struct StatesCount {
        StatePtr state;  // the first of its kind
        int count = 0;
    };
    void Follow(const Ref<Status>& leader);
    void Add(const StatePtr& state);
    void Remove(const StatePtr& state);
    std::vector<StatesCount>::iterator Find(const State& state);
    bool CheckClearDebuff();

    Ref<StatusNotification> NotifyObject;
    float ShowTime = 1.2f;  // of each kind

    std::vector<StatesCount> _debuffStates;
    Life _changedCharacter;  // what was subscribed for the present leader
    float _totalAddTime = 0;
    std::size_t _indexDebuffStates = 0;
    bool _isDebuffActive = true;
};

}
