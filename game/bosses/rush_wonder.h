#pragma once

#include <string>

#include "framework/app/behaviour.h"

namespace Orvane {

// What comes down on a boss at the end of a rush: the great bell, unless he has something of his own below him. Of
// several, each rush brings the next one, and all after that the last. One may be kept for the rush that fells him. It
// may hang over him until somebody lets it fall.
class RushWonder final : public BrindleBehaviour {
public:
    const std::string& Sound() const { return Word; }  // as the screen writes it
    bool IsForLast() const { return IsLast; }

    void Hang(float size);  // 1: as ever
    void Fall();
    bool IsDown() const { return _isDown && Self().IsActiveSelf(); }

private:
    std::string Word;
    std::string SFX;
    float ImpactTime = 0.28f;  // until it is heard
    float Height = 6.6f;       // where it hangs
    bool IsLast = false;       // kept for the rush that fells him
    bool _isDown = false;
};

}
