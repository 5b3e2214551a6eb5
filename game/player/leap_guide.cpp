#include "game/player/leap_guide.h"

#include <algorithm>
#include <cmath>

#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "framework/prefs/player_prefs.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(LeapGuide)

namespace {

constexpr const char* Key = "CleanLeaps";
constexpr const char* Jump = "run/jump.svg";  // as on the button
constexpr int Enough = 6;
constexpr float Sure = 0.07f;    // seconds, in which what comes may roll a little further
constexpr float Radius = 0.66f;  // of the ring around a hero,
constexpr float InDanger = 1;    // and when it beats on red ground
constexpr Color Gold = Color::FromBytes(0xFF, 0xD3, 0x4A), Outline = Color::FromBytes(0x22, 0x30, 0x4F);

// Seconds in which a slow thumb sees it coming, and at first finds the words for it.
float Notice()
{
    constexpr int first = 2;
    return PlayerPrefsStaticInstance::GetInt(Key) < first ? 1.5f : 0.95f;
}

bool IsLearned() { return PlayerPrefsStaticInstance::GetInt(Key) >= Enough; }

void Learn(bool isClean)
{
    constexpr int lost = 2;
    const int known = PlayerPrefsStaticInstance::GetInt(Key) + (isClean ? 1 : -lost);
    PlayerPrefsStaticInstance::SetInt(Key, std::clamp(known, 0, Enough));
}

}

bool LeapGuide::IsNow() const { return _next && _next->From <= -Sure; }

void LeapGuide::OnUpdate()
{
    const auto party = Get<PlayerController>();
    const auto run = RunCoordinator::TryInstance();
    const bool isMine = run && run->IsInGame() && party->IsInitialized() && !party->IsRemote();
    if (!isMine) return;
    Watch(*party);
    _next.reset();
    if (!party->IsGrounded() || !party->CanControl() || (IsLearned() && !WarningArea::UntilLeap())) return;
    _next = FindLeap(*party);
    if (_next && _next->Best() > Notice()) _next.reset();
}

void LeapGuide::Watch(const PlayerController& party)
{
    if (!party.IsGrounded()) {
        _isLeaping = _isLeaping || _next;
    } else if (std::exchange(_isLeaping, false)) {
        Learn(!party.Hits().IsJustHit());
    }
}

void LeapGuide::DrawMark(Scenery& scenery)
{
    if (!_next) return;
    constexpr float wide = 2, late = 0.7f;  // so that nobody takes it for closed before it is
    constexpr float thin = 0.13f, thick = 0.2f, rim = 0.09f;
    const float left = std::max(0.0f, _next->Best());
    const float far = left / Notice();
    const float radius = (WarningArea::IsUnderParty() ? InDanger : Radius) + wide * std::pow(far, late);
    const float width = IsNow() ? thick : thin;
    const float alpha = IsNow() ? 1 : 0.75f - 0.5f * far;
    scenery.Ring(ShownAt(), radius, width + rim, Outline.WithAlpha(alpha));
    scenery.Ring(ShownAt(), radius, width, Gold.WithAlpha(alpha));
}

// Over his hat, where he has just lost sight of it. A wave has a sign of its own.
void LeapGuide::DrawAbove(Scenery& scenery)
{
    if (!IsNow() || WarningArea::UntilLeap()) return;
    constexpr float overBadges = 3, size = 0.6f;
    scenery.Picture(Jump, ShownAt() + Vector3::Up * overBadges, {.size = size, .pivot = {0.5f, 0.5f}, .glows = true});
}

void LeapGuide::MakeDrawings() const { DrawingsAhead::Current().Picture(Jump); }

}
