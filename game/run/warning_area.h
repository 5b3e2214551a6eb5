#pragma once

#include <cstdint>
#include <optional>

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

class PlayerController;

// Warns of a blow: red ground between white borders, on which arrows run towards the party. It begins at its object's
// place and lies ahead of it, also over hills. On what comes along a lane it lies before that, so that who runs right
// behind somebody's back still sees it at his feet.
class WarningArea final : public Scenic {
public:
    static constexpr float Deep_Time = 0.8f;  // before the blow
    static constexpr float Leap_Time = 0.5f;  // whoever leaps at once when the sign comes isn't down again yet

    float Width = 1.5f;  // a lane
    float Length = 12;
    float Before = 0;  // how much of it lies before its place, towards the party
    // The heroes of one's party, a bit each: while one of them runs, exclamation marks stand on it.
    std::uint32_t HeavyFor = 0;
    bool IsStruck = false;       // the blow is on its way: it glows
    bool Blinks = false;         // between two reds: something great is coming
    float StrikesAfter = 0;      // seconds from when it is first seen. It blinks faster and faster, and then glows
    float SignTime = Leap_Time;  // before the blow, that the sign to leap comes
    // Narrow, so that the party's own back would hide it: it is drawn further towards the eye, and an exclamation mark
    // stands over whoever is in it, whatever it costs.
    bool ShowsPastHero = false;
    int SoftLane = -1;  // of players', if it lies over all: it isn't red, and nobody has to jump there

    // One looks ahead, and only wants to know whether one stands in it: no mark needs to lie nearer to the eye than
    // this.
    static float SeenFrom();

    // Under one's own party or beside it: now one looks at nothing else, and all that isn't urgent steps back.
    static bool IsAtParty();
    static bool IsUnderParty();
    static bool LiesAt(const Vector3& place);  // any of them
    static std::optional<float> UntilLeap();   // seconds until one strikes that the own party has to learn to leap over

    WarningArea() { SortingOrder = -40; }  // below all other marks, and what it says above them
    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;
    void DrawAbove(Scenery& scenery) override;
    void MakeDrawings() const override;
    double ShownSince() const { return _shownSince; }  // on the game's clock
    bool IsHeavy() const;
    bool AsksToLeap() const { return IsLeaptOver() && !_isKnown; }
    float Left() const;  // seconds until it strikes

private:
    void OnShow() override;
    void OnHide() override;
    void OnUpdate() override;
    bool Glows() const;
    Color GroundColor() const;
    bool Covers(const Vector3& at, float around = 0) const;
    static bool IsAround(float lanes);
    static bool IsAround(const Vector3& place, float lanes);
    bool IsTimeToLeap(const PlayerController& party) const;
    bool IsLeaptOver() const;
    float Relief() const;
    float SoftSide() const;
    bool IsSoft(float aside) const;  // from its middle
    struct Span {
        float near = 0, far = 0;
    };
    Span Seen() const;
    static float Wandered(float apart);

    void WatchForSteps(bool strikes);

    double _shownSince = 0;
    double _partyLeft = -1;  // when the own party was last in it
    double _wasHeavy = -1;   // when it was last heavy for who runs
    bool _hasStruck = false;
    bool _wasLeapt = false;  // the own party was in the air when it struck
    bool _isKnown = false;   // it has leapt over such ones: no sign tells it to
};

}
