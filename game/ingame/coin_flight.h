#pragma once

#include <vector>

#include "engine/rx/subject.h"
#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace engine {
class Rectangle;
}

namespace Orvane {

// Coins that an enemy has dropped, on their way to the purse. They go around the course, so that nothing on it is
// hidden.
class CoinFlight final : public Graphic {
public:
    CoinFlight() { _touch = false; }

    void Add(const Vector3& from, int count, bool areRed);                        // a place in the world
    const Property<int>& Missing(bool areRed) const { return _missing[areRed]; }  // not yet in the purse

    void Draw(Painter& painter, const Rect& area) override;

private:
    struct Coin {
        Vector2 from;  // pixels, as all places on the screen
        int worth = 0;
        bool isRed = false;
        float age = 0;  // below 0 it waits
    };
    void OnUpdate() override;

    Ref<Rectangle> CoinIcon, RedCoinIcon;  // where they go

    std::vector<Coin> _coins;
    Property<int> _missing[2];  // ordinary and red ones
};

}
