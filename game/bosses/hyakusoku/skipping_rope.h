#pragma once

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

class GreatWave;

// A rope that somebody turns for whoever skips before him. It comes down ahead of the feet, and after each turn it is
// below them. Who is in the air then is the fresher for it; round the feet of who came too late it winds itself. As
// long as it comes round again it is shown that one may leap once more.
class SkippingRope final : public Scenic {
public:
    void Draw(Scenery& scenery) override;
    void DrawAbove(Scenery& scenery) override;
    void MakeDrawings() const override;
    float UntilFeet() const { return -_moving; }  // seconds, as far as one sees; below 0 it has been there
    float Lasts() const
    {
        return Again * static_cast<float>(Rounds);
    }  // from then on, until it has passed them for good
    bool IsAtFeet() const;  // then it strikes, and only then: it is seen there
    bool HasPassed() const { return _hasPassed; }
    bool HasWaited() const { return HoldTime > 0 && _age > FeetTime - TurnTime / 2; }  // now it really comes

private:
    void OnShow() override;
    void OnUpdate() override;
    float Twitching(float untilFall) const;
    void Pass();
    void ShowAtFeet(Entity& thing) const;
    float UntilNextTurn() const;

    float FeetTime = 1.5f;
    float TurnTime = 2;             // for all of a turn,
    float HoldTime = 0;             // besides what it stays above the heads, and nobody knows for how long
    float Twitch = 0;               // at the end of that it seems to come, for so long, and doesn't
    float Again = 0;                // so soon it comes round once more: one has to stay up there. 0: it doesn't
    int Rounds = 1;                 // and so often
    float Reach = 3.6f;             // ahead of the feet,
    float Height = 6.4f;            // and over them
    float Width = 4.6f;             // half of it, where it turns: over all lanes
    Vector3 Hands{2.2f, 3, -0.6f};  // which hold its ends, from who turns it
    engine::Color Color{0.9f, 0.48f, 1, 1};
    Ref<Entity> Thanks;    // at the feet that it has passed
    Ref<Entity> Tangle;    // or at those that it hasn't, for a moment
    Ref<GreatWave> Wave;   // which strikes for it
    float Charge = 0.12f;  // the share of a skill's rest that is over at once
    float _age = 0;
    float _moving = 0;  // seconds of its turn: below 0 it is on its way to the feet
    bool _hasPassed = false, _isOver = false, _isComing = false;
    Vector3 _middle;
};

}
