#pragma once

#include <string>

#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace Orvane {

// A hero's face in a ring. The ring tells how far his skill is charged, and turns gold when he can fire it.
class CharacterIcon : public Graphic {
public:
    CharacterIcon() { _touch = false; }

    void ChangeIcon(const std::string& characterID);
    void SetCharge(float charge) { _charge = charge; }             // 0 to 1
    void Flash();                                                  // somebody has charged it
    void SetSuits(bool suits) { _suits = suits; }                  // he is strong against the boss
    void SetIsResting(bool isResting) { _isResting = isResting; }  // he can't take the lead yet
    void SetCanFire(bool canFire) { _canFire = canFire; }
    void SetReaches(bool reaches) { _reaches = reaches; }  // if he fires it now, it strikes somebody

    void Draw(Painter& painter, const Rect& area) override;

private:
    bool HasCharge = true;
    std::string RingColor = "soft-ink";  // of the theme, without a charge

    std::string _picture;
    float _charge = 1;
    double _flashed = -1;  // when, on the clock that never stops
    bool _suits = false;
    bool _isResting = false;
    bool _canFire = true;
    bool _reaches = true;
};

}
