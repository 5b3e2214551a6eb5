/*
 * Makes the markers and the clip of a rush known by name, and lets the clip drive the leap. Its
 * moments pass through AlloutDirection on the staged object: SetOut at the start, MoveToBoss each
 * frame, and ReachBoss at a full end.
 */
#include "game/ingame/rush/rush_markers.h"

#include "game/ingame/rush/allout_direction.h"

namespace Orvane {

FIELDS(RushLetterBoxMarker, isOpen)
FIELDS(RushCameraChangeMarker, CamID, style)
FIELDS(StartRushMarker)
FIELDS(RushSkillCutinMarker)
FIELDS(RushTapMaker)
FIELDS(AlloutDamageMarker)
FIELDS(ShotRushCutInSESignal, CutinIndex, SEName)
FIELDS(CharactersMoveToPosClip, JumpHeight, Before)

namespace {

// Filled in at start-up for the sake of the calls. Because of the &&, a kind that fails to be
// added would keep those after it from being added.
[[maybe_unused]] const bool areKnown = AddKind<Marker, RushLetterBoxMarker>("RushLetterBoxMarker") &&
                                       AddKind<Marker, RushCameraChangeMarker>("RushCameraChangeMarker") &&
                                       AddKind<Marker, StartRushMarker>("StartRushMarker") &&
                                       AddKind<Marker, RushSkillCutinMarker>("RushSkillCutinMarker") &&
                                       AddKind<Marker, RushTapMaker>("RushTapMaker") &&
                                       AddKind<Marker, AlloutDamageMarker>("AlloutDamageMarker") &&
                                       AddKind<Marker, ShotRushCutInSESignal>("ShotRushCutInSESignal") &&
                                       AddKind<ClipBehaviour, CharactersMoveToPosClip>("CharactersMoveToPosClip");

}

void CharactersMoveToPosClip::OnStart(const Moment& moment)
{
    if (moment.object) moment.object->Get<AlloutDirection>()->SetOut();
}

void CharactersMoveToPosClip::OnFrame(const Moment& moment)
{
    // A parabola, 0 at both ends: with JumpHeight 4 it is 3 at a quarter of the way and 4 in the
    // middle.
    const float height = 4 * JumpHeight * moment.share * (1 - moment.share);
    if (moment.object) moment.object->Get<AlloutDirection>()->MoveToBoss(moment.share, height, Before);
}

void CharactersMoveToPosClip::OnEnd(const Moment& moment)
{
    // A leap that is cut short, or that stops before him, doesn't count as reaching him.
    if (moment.object && moment.share >= 1 && Before == 0) moment.object->Get<AlloutDirection>()->ReachBoss();
}

}
