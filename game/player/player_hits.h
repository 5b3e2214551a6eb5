#pragma once

#include "game/combat/damage_event.h"
#include "game/player/player_part.h"

namespace engine {
class WorldSprite;
class WorldText;
}

namespace Orvane {

// What happens to a party: damage, being thrown back, falling off the course, and all that it touches. Its own device
// finds each hit and weighs it against the states that protect; what is left, every member sees.
class PlayerHits : public PlayerPart {
public:
    static constexpr int executionOrder = StepOrder::Players + 1;  // it looks where the party has come to

    void SyncDamage(const DamageEvent& event);
    bool IsInvincible() const;  // also while a lesson, a staging or its skill holds it: who can't step aside isn't hurt
    bool IsHurt(float rest = 0) const
    {
        return _invincibleRest > rest;
    }  // not long ago: it blinks for longer than that
    // Hit or put elsewhere a moment ago: it needs all the time there is to see what comes.
    bool IsUnsettled() const { return _unsettledRest > 0; }
    void Unsettle();
    bool IsJustHit() const { return _invincibleRest > InvincibleTime - 0.6f; }
    bool IsSpared() const { return _sparedRest > 0; }  // its leader's skill has saved it from a blow that may last
    void TellSpared();
    void TellDodged();  // it has left red ground at the last moment, and hears of that when the blow has passed
    bool IsKnockbacking() const { return _isKnockbacking; }
    Stream<Unit> OnceItStands() const;                                       // when it is no longer thrown back
    void StayInvincible(bool stays = true) { _isAlwaysInvincible = stays; }  // nobody may hurt it

    // ---- What its movement tells
    void OnGround();
    void RunIntoWall(const Vector3& at);

    // ---- To all members
    void Damage(const std::vector<DamageInfo>& damages, bool isLiftArmor, const net::Sender& sender);

protected:
    void OnPhysicsStep() override;
    void OnUpdate() override;

private:
    bool Bears(const DamageInfo& info) const;
    std::int32_t Weigh(const DamageInfo& info) const;
    bool IsBlocked(const DamageInfo& info) const;
    bool IsGuarded() const;
    bool TakeBlow(const std::vector<DamageInfo>& damages, bool isLiftArmor);  // true: it throws the party back
    bool TryKnockBack(const std::vector<DamageInfo>& damages);
    void ShowHit(bool isKnockedBack) const;
    void Tell(const std::vector<DamageInfo>& damages, bool isKnockedBack, const net::Sender& sender);
    std::int32_t Believe(std::int32_t damage, const net::Sender& sender);
    void ShakeOff();
    void ReturnToCourse();
    void TakeFallDamage();
    void FollowStatusSounds();
    void Praise(const Ref<Entity>& word);
    void TellWeakness(const std::vector<DamageInfo>& damages);

    float InvincibleTime = 2;
    float ReturnHeight = 2;              // above the course,
    float ReturnTime = 0.6f;             // where a fallen party hangs for so long
    Ref<Entity> Spared, Halved, Dodged;  // words of luck, each with a light
    Ref<WorldText> Weakness;             // of its leader, to what has just hurt it
    Ref<WorldSprite> Guarded;  // a bright rim, as long as its leader's skill saves it; before a boss it has gaps

    float _invincibleRest = 0;
    float _unsettledRest = 0;
    float _blindRest = -1;  // of its leader's skill and a moment after it; below 0: how long that is over
    float _sparedRest = 0;
    float _praisedRest = 0;
    float _weaknessRest = 0;
    float _dodgedRest = 0;  // until a blow that it has dodged is over
    float _lost = 0;        // of the life of somebody else's party, just now
    bool _isAlwaysInvincible = false;
    bool _isKnockbacking = false;
    bool _isFalling = false;
    bool _isInWeb = false;
    bool _isInWater = false;
};

}
