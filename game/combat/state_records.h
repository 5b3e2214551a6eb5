#pragma once

#include "engine/net/binary.h"
#include "game/combat/state_types.h"
#include "game/data/skill_types.h"

// How members tell each other of timed states. Whoever owns the combatant sends the record; all of them, the owner
// too, do what it says. Readers throw a FormatException at whatever can't be such a record.
namespace Orvane {

class Status;

// Who added a state, in words that every member understands.
struct OwnerReference {
    std::int32_t OwnerID = -1;     // the number of its shared object; negative for nobody
    std::int16_t OwnerIndex = -1;  // in the party; -1 for an enemy

    static OwnerReference Of(const Status& status);
    bool IsSameOwner(const OwnerReference& other) const;  // nobody is not the same as nobody
};

constexpr std::int32_t GetSkillIDWithoutLevel(std::int32_t skillID) { return skillID / 10; }

// Everything that is needed to make the same state everywhere.
struct StateSerializeObject {
    OwnerReference Owner;
    std::int32_t SkillID = 0;  // its last digit is the level
    std::int16_t EffectIndex = 0;
    float Time = 0;  // seconds; 0 or less is for good
    float Interval = 0;
    float Value = 0;
    Orvane::StateType StateType = Orvane::StateType::None;
    std::int16_t ParamType =
        0;  // a ParamType, BadStatusType, Attributes, TrapType or DamageSourceType, by the StateType
    Orvane::RangeType RangeType = Orvane::RangeType::Party;
    Orvane::SkillType SkillType = Orvane::SkillType::None;
    Orvane::ShowIconType ShowIconType = Orvane::ShowIconType::None;
    std::int16_t SuccessRate = 10000;  // in ten-thousandths
    Orvane::LimitType LimitType = Orvane::LimitType::Unlimited;
    std::int16_t InvokerPlayerNum = -1;
    std::int16_t InvokerCharacterIndex = -1;
    bool IsPermanent = false;
};
void Write(net::Writer& writer, const StateSerializeObject& record);
void Read(net::Reader& reader, StateSerializeObject& record);

// Which states to take away: those of a kind, or those of a skill at any level.
struct RemoveStateInfo {
    std::int32_t SkillID = 0;
    std::int32_t TargetSkillId = 0;  // the same once more
    Orvane::InvalidationType InvalidationType = Orvane::InvalidationType::StateType;
    Orvane::StateType StateType = Orvane::StateType::None;
    std::int16_t ParamType = 0;

    static RemoveStateInfo OfSkill(std::int32_t skillID);
    static RemoveStateInfo OfBadStatus(BadStatusType type);
};
void Write(net::Writer& writer, const RemoveStateInfo& info);
void Read(net::Reader& reader, RemoveStateInfo& info);

// Lengthens states of a kind by a share of what is left of them; a negative one shortens them.
struct ChangeTimeInfo {
    Orvane::StateType StateType = Orvane::StateType::None;
    std::int16_t ParamType = 0;
    float Rate = 0;
};
void Write(net::Writer& writer, const ChangeTimeInfo& info);
void Read(net::Reader& reader, ChangeTimeInfo& info);

}
