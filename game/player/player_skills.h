#pragma once

#include "game/combat/passive_skill.h"
#include "game/combat/trigger_cutin_manager.h"
#include "game/player/player_part.h"

namespace Orvane {

class Character;
class State;

// The skills of a party: the action skill on the player's word, the boosts that he has brought, and the announcement of
// all that fire by themselves.
class PlayerSkills : public PlayerPart {
public:
    void Begin() override;
    bool IsCanUseActiveSkill() const;

    // The boosts of a climb, each so many times. They work from now on.
    void ApplyItemEffect(const std::vector<std::string>& itemIds, const std::vector<int>& itemCounts);

    // A state that one of its skills may have given, to itself or to others.
    void AnnounceWhenItShows(const std::shared_ptr<State>& state);

    void AdjustActionSkillTime(float rate, int characterIndex);
    void AdjustCharacterChangeTime(float rate, int characterIndex);

    // ---- To all members
    void FireActiveSkill(std::int32_t characterIndex);
    void AdjustActionSkillTimeInternal(float rate, std::int32_t targetCharacterIndex);
    void AdjustCharacterChangeTimeInternal(float rate, std::int32_t targetCharacterIndex);

protected:
    void OnUpdate() override;

private:
    void UniteEffectiveSkills() const;
    void Fire();
    void WatchCutins();
    void Announce(const State& state) const;
    void AnnounceTriggered(const TriggerCutinInfo& info) const;

    std::vector<Models::SkillData> _eventSkills;
    std::vector<std::unique_ptr<SkillEffect>> _eventEffects;
    SerialSubscription _late;  // what was asked for while the party was thrown back
    bool _isHovering = false;
};

}
