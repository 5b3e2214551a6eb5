#pragma once

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"
#include "game/player/character_attacks.h"

namespace Orvane {

struct DamageInfo;
class Character;
class PlayerController;

// The figure of an ordinary enemy as a blow throws it about, for the eye alone. Most are struck on the party's own
// lane, hidden behind its hero. So it bursts out beside him, both hold still for some frames, and then it flies: back
// to its lane if it lives, else up and aside into the sky. Its place, and all that others are told, stay as they are.
class StruckFigure : public BrindleBehaviour {
public:
    void Take(const std::vector<DamageInfo>& damages, const PlayerController& striker);
    bool IsStruck() const { return _age >= 0; }
    Stream<Unit> FlyOff();  // it has been felled; a unit when it is out of sight
    bool IsFelled() const { return _isFelled; }
    Vector3 NumberFrom(const PlayerController& striker) const;  // where its damage is read: below it,
    float FliesIn() const { return _held; }                     // as soon as the blow itself has been seen

protected:
    void OnLateUpdate() override;

private:
    struct Stand {
        Vector3 at;  // of its foot
        Vector2 stretch{1, 1};
        float turn = 0;
    };
    void PeepOut();
    void ComeOut(const Vector3& hero, bool isSwept, float swings);
    void Burst(const Vector3& hero, const Character& character, bool isSwept, int row) const;

    // Where it is after so many seconds.
    Stand Out(float since) const;
    Stand Home(float since, const Vector3& home) const;
    Stand Sky(float since) const;
    void Show(const Stand& stand, const Vector3& home) const;

    Ref<Entity> Row;      // template: what flies as well when several fall in a row
    Ref<Entity> Twinkle;  // template: the last that is seen of it

    BlowLook _look;
    Vector3 _from, _beside;
    float _behindHero = 0;  // whoever stands farther than that doesn't hide it
    float _side = 1;        // to which it flies
    float _force = 1;
    float _held = 0;  // seconds
    float _age = -1;  // since the blow; below 0: there was none
    bool _isFelled = false;
    Subject<Unit> _gone;
};

}
