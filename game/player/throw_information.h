#pragma once

#include "engine/core/geometry.h"
#include "engine/net/binary.h"
#include "framework/names.h"

namespace Orvane {

// Where and how fast a thing is thrown. Places count from the stage's root, so they mean the same to everybody.
struct ThrowInformation {
    Vector3 TargetPoint;
    float Speed = 0;            // ahead, units a second
    float TargetMoveSpeed = 0;  // of what it is thrown at
    bool IsLockOn = false;      // it is thrown at something, and tells when it arrives
};
void Write(net::Writer& writer, const ThrowInformation& info);
void Read(net::Reader& reader, ThrowInformation& info);

}
