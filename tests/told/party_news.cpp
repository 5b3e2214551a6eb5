/*
 * Compares each ready party, and each of its heroes, with what was noted at the look before, and
 * tells the diary the changes. Pace and jumps are gathered over several frames and told once they
 * are over; rests are told when they do not simply run down. The notes lie under the party's
 * number and the hero's index, and looks must come once a frame for the time limits to fit.
 */
#include "tests/told/party_news.h"

#include "engine/core/text.h"
#include "game/data/models/character.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/run/run_coordinator.h"

using namespace Orvane;
using engine::Format;

std::string PartyNews::NameOf(const PlayerController& party)
{
    return RunCoordinator::Instance().Players().size() > 1 ? party.Name() + ": " : "";
}

void PartyNews::Look()
{
    for (const auto& party : RunCoordinator::Instance().Players()) {
        if (party && party->IsReady()) Look(*party, _parties[party->PlayerNum()]);
    }
}

void PartyNews::Look(const PlayerController& party, Party& known)
{
    const auto who = NameOf(party);
    if (IsNews(known.lane, party.CurrentLaneIndex())) _diary.Tell(Format("{0}to lane {1}", who, known.lane));
    if (IsNews(known.leader, party.CurrentCharacterIndex().Value())) {
        _diary.Tell(who + party.CurrentCharacter().Master()->Name + " leads");
    }
    if (IsNews(known.isCarrying, party.IsLifted())) {
        _diary.Tell(who + (known.isCarrying ? "picks something up" : "lets go of it"));
    }
    // IsNews comes first so that the beginning is noted as well, though only the end is told.
    if (IsNews(known.isThrownBack, party.Hits().IsKnockbacking()) && !known.isThrownBack) {
        _diary.Tell(who + "stands again");
    }
    if (IsNews(known.isSafe, party.IsInvincible())) {
        // Must stand before safeSince is set again, or the time told would be zero.
        if (!known.isSafe) _diary.Tell(Format("{0}was safe for {1:F2} s", who, _diary.Now() - known.safeSince));
        known.safeSince = _diary.Now();
    }
    FollowPace(party, known);
    FollowJumps(party, known);
    for (const auto& hero : party.AllCharacter()) {
        Look(who + hero->Master()->Name, *hero, known.heroes[hero->GetIndex()]);
    }
    _states.Look(party, who);
}

// A dash or a brake, once it is over.
void PartyNews::FollowPace(const PlayerController& party, Party& known)
{
    const float ahead = party.LaneMovement().Position() - RunCoordinator::Instance().BasePosition();
    // Restarts the wait whenever the party has moved by more than 0.02 against the base since the
    // last noted place.
    if (std::abs(ahead - known.ahead) > 0.02f) {
        known.ahead = ahead;
        known.aheadSince = _diary.Now();
    }
    // Waits until the place has held for 0.2 s and lies at least 0.2 from the one told last. A
    // dash from 0 to 1.5 thus gives one line, "1.5 ahead", and not one for each frame.
    if (std::abs(ahead - known.aheadTold) < 0.2f || _diary.Now() - known.aheadSince < 0.2f) return;
    known.aheadTold = ahead;
    _diary.Tell(Format("{0}{1:F1} ahead", NameOf(party), ahead));
}

void PartyNews::FollowJumps(const PlayerController& party, Party& known)
{
    const float height = party.Place().WorldPosition().y, now = _diary.Now();
    // Told on landing, and only after more than 0.2 s in the air, so that small bumps stay quiet.
    // From ground 0 with a peak of 2.1 to a landing at 1 it reads "jumps 2.1 high", with " to 1.0"
    // at the end.
    if (IsNews(known.isGrounded, party.IsGrounded()) && known.isGrounded && now - known.grounded > 0.2f) {
        _diary.Tell(Format("{0}{1} {2:F1} high for {3:F2} s{4}", NameOf(party),
                           known.jumps == 0   ? "falls"
                           : known.jumps == 1 ? "jumps"
                                              : "jumps twice",
                           known.peak - known.ground, now - known.grounded,
                           std::abs(height - known.ground) < 0.3f ? "" : Format(" to {0:F1}", height - known.ground)));
    }
    // Resets after the line above has used the old values. While in the air these stay, and only
    // the peak and the jump count grow.
    if (known.isGrounded) {
        known.ground = known.peak = height;
        known.grounded = now;
        known.jumps = 0;
    }
    known.jumps = std::max(known.jumps, party.Movement().JumpCount());
    known.peak = std::max(known.peak, height);
}

void PartyNews::Look(const std::string& who, const Character& hero, Hero& known)
{
    if (IsNews(known.isSkilled, hero.IsActivatingSkill().Value())) {
        _diary.Tell(who + (known.isSkilled ? " uses " + hero.ActionSkill()->Name : " has done so"));
    }
    FollowRest(who, known.skillRest, hero.RemainSkillCoolTime().Value(), "for the next skill");
    FollowRest(who, known.changeRest, hero.RemainChangeCoolTime().Value(), "before leading again");
}

// It passes by itself; all else is news.
void PartyNews::FollowRest(const std::string& who, float& known, float now, std::string_view what)
{
    // A frame takes about 0.017 s off, which lies within the limits. From 0 to 8 gives -8, a new
    // rest; from 4 to 1 gives 3, a rest cut short. Both are told.
    const float passed = known - now;
    if (passed < -0.01f || passed > 0.05f) _diary.Tell(Format("{0} rests {1:F1} s {2}", who, now, what));
    known = now;
}
