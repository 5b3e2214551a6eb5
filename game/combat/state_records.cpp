/*
 * Turns the records about timed states into bytes and back, and builds the common removal records.
 * Each Write and its Read must name the same fields in the same order and width, because the bytes
 * carry no labels: a field added to one alone shifts all that follow. Enumerations pass through
 * WriteEnum and ReadEnum, so a number without a name throws.
 */
#include "game/combat/state_records.h"

#include "engine/net/wire.h"
#include "game/combat/status.h"
#include "game/combat/wire_enum.h"

namespace Orvane {

OwnerReference OwnerReference::Of(const Status& status)
{
    // The status must have joined its group by now. An enemy joins with index -1, so its shared
    // object's number alone tells it from others.
    return {status.Group()->NetplayID(), static_cast<std::int16_t>(status.GetCharacterIndex())};
}

bool OwnerReference::IsSameOwner(const OwnerReference& other) const
{
    // Testing one side for a negative number is enough, since the equality then covers the other.
    return OwnerID >= 0 && OwnerID == other.OwnerID && OwnerIndex == other.OwnerIndex;
}

void Write(net::Writer& writer, const StateSerializeObject& record)
{
    writer.Int32(record.Owner.OwnerID);
    writer.Int16(record.Owner.OwnerIndex);
    writer.Int32(record.SkillID);
    writer.Int16(record.EffectIndex);
    writer.Float(record.Time);
    writer.Float(record.Interval);
    WriteEnum(writer, record.StateType);
    writer.Int16(record.ParamType);
    WriteEnum(writer, record.RangeType);
    writer.Float(record.Value);
    WriteEnum(writer, record.SkillType);
    WriteEnum(writer, record.ShowIconType);
    writer.Int16(record.SuccessRate);
    WriteEnum(writer, record.LimitType);
    writer.Int16(record.InvokerPlayerNum);
    writer.Int16(record.InvokerCharacterIndex);
    writer.Int16(record.IsPermanent);
}

void Read(net::Reader& reader, StateSerializeObject& record)
{
    record.Owner.OwnerID = reader.Int32();
    record.Owner.OwnerIndex = reader.Int16();
    // Any negative number becomes the one form of nobody: -7 with index 2 ends as -1 and -1.
    if (record.Owner.OwnerID < 0) record.Owner = {};
    record.SkillID = reader.Int32();
    record.EffectIndex = reader.Int16();
    record.Time = net::ReadSound(reader);
    record.Interval = net::ReadSound(reader);
    // A throw here leaves the record half filled, so a caller must drop it.
    ReadEnum(reader, record.StateType);
    // Passes without a check for a name, because the StateType decides which enumeration it
    // belongs to.
    record.ParamType = reader.Int16();
    ReadEnum(reader, record.RangeType);
    record.Value = net::ReadSound(reader);
    ReadEnum(reader, record.SkillType);
    ReadEnum(reader, record.ShowIconType);
    record.SuccessRate = reader.Int16();
    ReadEnum(reader, record.LimitType);
    record.InvokerPlayerNum = reader.Int16();
    record.InvokerCharacterIndex = reader.Int16();
    record.IsPermanent = reader.Int16() != 0;
}

RemoveStateInfo RemoveStateInfo::OfSkill(std::int32_t skillID)
{
    return {.SkillID = skillID, .TargetSkillId = skillID, .InvalidationType = Orvane::InvalidationType::SkillId};
}

RemoveStateInfo RemoveStateInfo::OfBadStatus(BadStatusType type)
{
    // InvalidationType keeps its default, StateType, so the two fields set here do the choosing.
    // Freeze, for example, gives BadStatus with ParamType 4.
    return {.StateType = Orvane::StateType::BadStatus, .ParamType = static_cast<std::int16_t>(type)};
}

void Write(net::Writer& writer, const RemoveStateInfo& info)
{
    writer.Int32(info.SkillID);
    writer.Int32(info.TargetSkillId);
    WriteEnum(writer, info.InvalidationType);
    WriteEnum(writer, info.StateType);
    writer.Int16(info.ParamType);
}

void Read(net::Reader& reader, RemoveStateInfo& info)
{
    info.SkillID = reader.Int32();
    info.TargetSkillId = reader.Int32();
    ReadEnum(reader, info.InvalidationType);
    ReadEnum(reader, info.StateType);
    info.ParamType = reader.Int16();
}

void Write(net::Writer& writer, const ChangeTimeInfo& info)
{
    WriteEnum(writer, info.StateType);
    writer.Int16(info.ParamType);
    writer.Float(info.Rate);
}

void Read(net::Reader& reader, ChangeTimeInfo& info)
{
    ReadEnum(reader, info.StateType);
    info.ParamType = reader.Int16();
    info.Rate = net::ReadSound(reader);
}

}
