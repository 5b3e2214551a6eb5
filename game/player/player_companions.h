#pragma once

#include "framework/names.h"

// What may stand on a party's object and take part in what happens to it. The controller looks for them by these faces,
// and does without whom it doesn't find.
namespace Orvane {

// Carries what the party has lifted.
class IPartyLifter {
public:
    virtual ~IPartyLifter() = default;
    virtual bool IsLifted() const = 0;
    virtual void Drop() = 0;           // on the spot: a hit has knocked it out of the hands
    virtual void LifterDisable() = 0;  // the run is over: it vanishes
};

// Piles snow onto the party until its leader is a snowman.
class IPartySnow {
public:
    virtual ~IPartySnow() = default;
    virtual void SetBlizzard(float allTime, float stepTime, int upLevel, int index) = 0;
    virtual void AccumulateSnow(int addLevel, int playerIndex, bool isBreak) = 0;
    virtual void ResetSnow() = 0;  // a hit has shaken it off; it may snow again
    virtual bool IsSnowLevelMax() const = 0;
};

}
