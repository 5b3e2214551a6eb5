#pragma once

#include "game/bosses/lane_mark.h"
#include "game/combat/combatants.h"

namespace Orvane {

class Character;
class IntervalHitManager;

// One of a boss's shields. Every member sees his own hits and tells the host, who counts them; the others hear the
// count. A shield that is full is broken, until it is closed.
class WeaknessPoint final : public LaneMark, public IWeaknessPoint {
public:
    void Initialize(int index, int baseDurability);
    void SetAttributes(Models::Attributes attributes);

    void Show(int laneIndex);    // whole again
    void AddValue(float value);  // the host's
    void Follow(float count);    // a copy's
    void TellBraced() const;
    void ForceAddValue(float value) override;  // asks the host; no hit is needed
    void Close();
    void ThrowAt(const Vector3& from, Models::Attributes color);  // one sees what reaches it from afar
    [[nodiscard]] Scoped Rest();                                  // pale, and nobody strikes it by himself
    void StepBack() { _backUntil = 0.1f; }  // this frame all look elsewhere: it is pale unless somebody strikes it

    const Stream<Unit>& Struck() const { return _struck; }  // by a blow of the own party
    float Count() const { return _isOpen ? _currentCount : 0; }
    float Left() const { return RequireAttackValue - _currentCount; }  // until it breaks
    float Needs() const { return RequireAttackValue; }                 // when it is whole
    static constexpr float Sliver = 1;                                 // of one that holds though it should break
    bool IsBroken() const { return _isOpen && _currentCount >= RequireAttackValue; }

    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;
    void DrawAbove(Scenery& scenery) override;
    void MakeDrawings() const override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void OnHit(const Ref<Collider>& attack);
    float ApplyCounterValue(const Character& player) const;
    void PlayCriticalOrHitEffect(Models::Attributes attribute);
    void PlayOnArrival(Function<void()> effect);
    void SetCount(float count);
    void ShieldBreak();
    void FollowBar();
    bool IsOwnLeaderStrong() const;
    void DrawBar(Scenery& scenery) const;
    void ShowWhoIsBetter(Scenery& scenery) const;
    void ShowWhatBlowsCount(Scenery& scenery) const;
    void ShowWhatIsLeft(Scenery& scenery) const;
    float Height() const;
    float Shown() const;
    bool StepsBack() const;
    bool IsNearest() const;
    float Flash() const;

    // What a hit counts, by how the striker's attribute stands to the boss's.
    float WeaknessAttributesValue = 100;
    float NormalAttributesValue = 60;
    float StrongAttributesValue = 30;
    float MultiplayCounterRatio = 2;  // more to break for several players
    float RushBreakTimer = 0.6f;      // seconds in which a broken one falls apart
    Ref<Entity> Glance;               // flies off when somebody strikes it whom it withstands
    Ref<Entity> Braced;               // that it holds out, as the last one

    Subject<Unit> _struck;
    int _index = 0;
    float RequireAttackValue = 1;
    float _currentCount = 0;
    float _bar = 1;  // that is seen
    bool _isOpen = false;
    Models::Attributes _currentAttributes = Models::Attributes::Nothing;
    float _sinceHit = 1;  // seconds
    float _sinceBreak = 0;
    float _counted = 1;       // how often a blow did when it last counted more than once,
    float _sinceCounted = 0;  // seconds ago
    int _resting = 0;         // so many hold that
    float _backUntil = 0;     // seconds
    float _paleness = 0;      // from 0 to 1
    float _lowness = 0;       // likewise
    Vector3 _thrownFrom;
    Models::Attributes _thrownColor = Models::Attributes::Nothing;
    float _flight = 0;  // seconds until what was thrown is there
};

}
