#pragma once

#include <optional>
#include <string>

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

// The one giant thing that an action skill lets happen: a bell falls from the sky, a whale comes by. Where it comes
// down the ground trembles, or a boss has it on his head. Then it leaps off, and is seen for longer than the skill
// lasts. What falls on a boss at the end of a rush is one, too: it may hang over him before.
class SkillWonder : public Scenic {
public:
    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;
    void DrawAbove(Scenery& scenery) override;
    void MakeDrawings() const override;

    void Begin();                                           // called by the skill's staging, too
    void SetBreadth(float breadth) { _breadth = breadth; }  // of the ground over which its rings run
    float ReachesIn(const Vector3& place) const;            // seconds until its first ring is there

    static bool IsAnySeen();  // of what heroes have called

    void Hang(float height, float size);  // over where it comes down, until it falls; 1: as large as ever
    void Fall();

protected:
    void OnShow() override;
    void OnUpdate() override;

private:
    void DrawRings(Scenery& scenery, float after, float shown) const;
    bool KeepsToLane() const;
    float Speed() const;  // of what runs from it
    void LightLane(Scenery& scenery, float after, float shown) const;
    bool IsOfHero() const;
    bool IsBeforeBoss() const;
    bool GivesWay() const;
    float Left(float fading) const;  // of its rings
    Vector3 WhereNow() const;        // from the party, like the places below
    std::optional<Vector3> HeadOfBoss() const;
    struct Leap {
        Vector3 way;
        float turn, alpha;
    };
    Leap LeapOff() const;
    float LeavesAt() const;

    std::string Picture;
    Color Light{1, 1, 1, 1};  // of the rings that run over the ground
    float Size = 1;
    Vector3 From{0, 10, 9};
    Vector3 To{0, 0, 7};
    Vector3 Beyond{0, 0, 7};  // where it is when it has gone
    std::string Word;         // how it sounds
    float ImpactTime = 0.3f;
    float LifeTime = 0.7f;  // as the skill itself; then it clears the way

    float _age = 0;
    Vector3 _party;     // where it stood when the skill ended: what leaps off doesn't follow it to other lanes
    float _height = 0;  // above where it comes down, from which it falls; 0: it comes from afar
    bool _hangs = false;
    float _hung = 0;    // seconds
    float _growth = 1;  // of its size
    float _breadth = 1e9f;
};

}
