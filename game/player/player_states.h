#pragma once

#include <map>
#include <optional>

#include "game/combat/state_records.h"
#include "game/player/player_part.h"

namespace Orvane {

class Character;

// Lets every member have the same timed states on a party. Whoever adds or takes away one numbers what he says; each
// member does it in the order of these numbers, all of a frame together.
class PlayerStates : public PlayerPart {
public:
    void AddState(std::int32_t characterIndex, const StateSerializeObject& record);
    void RemoveState(std::int32_t characterIndex, const RemoveStateInfo& info);
    void AdjustStateTime(std::int32_t characterIndex, const ChangeTimeInfo& info);

    // ---- To all members
    void AddStateInternal(std::int32_t characterIndex, const StateSerializeObject& record, std::int32_t updateIndex,
                          const net::Sender& sender);
    void RemoveStateInternal(std::int32_t characterIndex, const RemoveStateInfo& info, std::int32_t updateIndex,
                             const net::Sender& sender);
    void AdjustStateTimeInternal(std::int32_t characterIndex, const ChangeTimeInfo& info);

protected:
    void OnUpdate() override;

private:
    struct UpdateStateInfo {  // one of the two
        std::int32_t CharacterIndex = 0;
        std::optional<StateSerializeObject> Obj;
        std::optional<RemoveStateInfo> Info;
    };
    struct PlayerUpdateStateInfo {
        std::int32_t CurrentUpdateStateIndex = 0;  // that comes next
        std::map<std::int32_t, UpdateStateInfo> UpdateStateInfoList;
    };
    void Keep(const net::Sender& sender, std::int32_t updateIndex, UpdateStateInfo update);
    void Apply(const UpdateStateInfo& update);
    Character& At(std::int32_t characterIndex) const;

    std::int32_t _updateStateIndex = 0;                                        // of what is said here
    std::map<std::int32_t, PlayerUpdateStateInfo> _playerUpdateStateInfoList;  // by the member that said it
};

}
