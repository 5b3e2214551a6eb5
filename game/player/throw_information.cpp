/*
 * Sends a throw over the net and reads it back. Both functions must keep the same fields in the
 * same order, since no names or tags are written here.
 */
#include "game/player/throw_information.h"

#include "engine/net/wire.h"

namespace Orvane {

// The last number is 0 for a throw at something.
void Write(net::Writer& writer, const ThrowInformation& info)
{
    net::Write(writer, info.TargetPoint);
    writer.Float(info.Speed);
    writer.Float(info.TargetMoveSpeed);
    writer.Int32(info.IsLockOn ? 0 : 1);
}

void Read(net::Reader& reader, ThrowInformation& info)
{
    net::Read(reader, info.TargetPoint);
    info.Speed = net::ReadSound(reader);
    info.TargetMoveSpeed = net::ReadSound(reader);
    info.IsLockOn = reader.Int32() == 0;
}

}
