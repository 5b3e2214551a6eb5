#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class Image;
class Label;
class PaperFigure;
}

namespace Orvane {

class Character;
class PlayerController;

// One member's place where a rush is announced or counted: who leads his party, before the colour of the attribute.
class RushHero : public BrindleBehaviour {
public:
    void Show(const PlayerController& player);
    void Show(const PlayerController& player, const Character& hero);  // another of his party
    void Play(const std::string& action) const;

private:
    Ref<Image> Background;
    Ref<Image> Edge;  // of the member's colour, in a team
    Ref<PaperFigure> Figure;
    Ref<Label> Name;
};

}
