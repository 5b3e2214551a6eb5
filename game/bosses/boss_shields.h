#pragma once

#include <vector>

#include "game/bosses/weakness_point.h"

namespace Orvane {

class BossCustomizableBehaviour;

// What stands before a boss while he is near. Who breaks all of his shields stuns him. But a trick isn't cut off, or
// nobody would ever get to know it: the last shield holds until it is over. Some things leave him open all the same.
// The host counts the hits and places the shields, the others follow.
class BossShields {
public:
    using LendsItsFields = void;

    explicit BossShields(BossCustomizableBehaviour& boss) : _boss(boss) {}
    void Create();
    void BeginState();
    void Step();
    void Close();
    void SetAttributes(Models::Attributes attributes);

    // ---- Which ones stand
    const std::vector<Ref<WeaknessPoint>>& All() const { return WeaknessPoints; }
    bool AreShown() const { return _areShown; }
    bool AreBroken() const;
    bool AreStruckThrough() const;  // though the last may still hold
    bool IsNearlyOpen() const;      // who has nearly done it isn't left with nothing
    bool IsFirstLeft(const WeaknessPoint& shield) const;
    bool AreLow() const { return _low > 0; }
    int Told() const;  // how many are left, said for a moment, once: when blows take no more of his life. 0: nothing

    // What its bar shows, from 0 to 1: the blows that it takes until it breaks. So it is never empty while the last one
    // holds, and each blow moves it.
    float BarOf(const WeaknessPoint& shield) const;
    float Whole() const;  // likewise, all of them together

    // ---- Their lanes
    bool ArePlaced() const;
    void Shuffle();
    void HangFrom(const std::vector<std::int32_t>& lanes);  // those that stand, on the first of these
    void Raise();                                           // if he is near, and they haven't come up yet
    void ComeTo(int lane);                                  // the first that stands
    void Renew();                                           // all of them are whole again: something new begins

    // ---- Who stops him
    void Strike(std::size_t index, float value);  // the host's
    void BreakAll();                              // the host's
    void BreakHeld();                             // the host's, as soon as it may be
    void WaitForBlow() { _waitsForBlow = true; }  // with that, for whoever wants to have done it himself
    void LetGo();                                 // if the last one holds, it does no longer
    bool IsLastHeld() const { return _heldSince >= 0; }
    // Before anybody can have read what comes, seconds after he has begun, he may still be stopped.
    bool MayStopHim(double unread = 0.5) const;

    // ---- What leaves him open
    void DropGuard();  // near the party they come up at once, whatever he has in mind
    bool AreDefenceless() const { return _defenceless > 0; }
    float BlowsCount() const;  // each so often; 0: in vain

    // ---- What his tricks hold: each for as long as it keeps what it gets here, whatever others do
    [[nodiscard]] Scoped StayPut();                  // each on its lane
    [[nodiscard]] Scoped Rest();                     // heroes leave them alone
    [[nodiscard]] Scoped SpareLast();                // it doesn't break
    [[nodiscard]] Scoped HangLow();                  // below what one has to read above them
    [[nodiscard]] Scoped BeDefenceless();            // he drops his guard, and any blow breaks one
    [[nodiscard]] Scoped BeOffBalance(float times);  // each blow counts so often; the most that anybody holds

    // ---- Copies
    std::vector<float> Counts() const;
    float Bar() const { return _bar; }
    const std::vector<std::int32_t>& Lanes() const { return WeaknessPointPositions; }
    void Follow(const std::vector<float>& counts, const std::vector<std::int32_t>& lanes, float bar);

private:
    Scoped Hold(int BossShields::* holders);
    Ref<WeaknessPoint> Last() const;  // none while there are more
    bool MustLastHold() const;
    bool MayNotBreak() const;  // the last one, yet
    void Brace();
    bool IsLimited() const;      // for how long it holds
    float HoldsAtMost() const;   // seconds, then
    float ShareOfABlow() const;  // of what the last one shows while it holds
    void Show();
    void Tell();
    void Wander();

    BossCustomizableBehaviour& _boss;
    Ref<Entity> WeaknessPointsParent;
    float MadBlows = 1;        // how often each blow counts once his life runs low
    float HoldTime = 3.5f;     // seconds that the last one holds at most, until his trick is over,
    float SpentTime = 60;      // and once blows take no more of his life
    float BracesAt = 0.3f;     // as soon as so little of the last one is left, and he isn't through yet,
    float BracesTo = 0.6f;     // he makes it stronger, once
    float TurnTime = 3;        // seconds that each strike takes him which he still owes
    bool TellsBraced = true;   // which stands over it
    bool BlowsAway = false;    // the last one breaks when a blow comes down, and nobody is struck by it
    bool LastWanders = false;  // to the other half of the road after each blow, and only then

    std::vector<Ref<WeaknessPoint>> WeaknessPoints;
    std::vector<std::int32_t> WeaknessPointPositions;  // a lane for each; -1: none yet
    bool _areShown = false;
    bool _hasBeenNear = false;
    bool _waitsForBlow = false;
    double _heldSince = -1;  // the last one, on the game's clock; below 0: it isn't
    float _bar = 0;          // that the last one shows, though less is left of it
    bool _hasBraced = false;
    int _owed = 0;          // strikes,
    double _turnSince = 0;  // and since when as many, while one shield is left
    bool _isStriking = false, _isToWander = false;
    bool _isOffGuard = false;
    int _staying = 0, _sparing = 0, _low = 0, _defenceless = 0;  // so many hold that
    std::vector<float> _offBalance;                              // what each holds
    double _toldSince = -1;  // on the game's clock; below 0: it hasn't been told yet
    int _told = 0;
};

}
