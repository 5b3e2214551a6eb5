#include "game/run/warning_area.h"

#include <algorithm>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "engine/object/world.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/clean_leaps.h"
#include "game/run/lane.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(WarningArea, Width, Length, Before, IsStruck, Blinks, StrikesAfter, SignTime, ShowsPastHero)

namespace {

constexpr Color Red = Color::FromBytes(0xD8, 0x2F, 0x2C), Glow = Color::FromBytes(0xFF, 0x44, 0x30);  // soon, and now
constexpr Color Light = Color::FromBytes(0xFF, 0x76, 0x42);
constexpr Color Border = Color::FromBytes(0xFF, 0xF3, 0xE4);
constexpr float Behind = -5;                  // nothing nearer to the eye is drawn,
constexpr float Heels = 1.3f;                 // nor what the party has left behind
constexpr float Step = 1.5f;                  // the ground may bend from one to the next
constexpr const char* Jump = "run/jump.svg";  // as on the button
constexpr const char* Heavy = "run/heavy.svg";
constexpr float ArrowApart = 2.4f, ArrowSpeed = 3, ArrowDepth = 0.45f, ArrowThick = 0.4f;

// None where one only looks at a place, without running through it.
Ref<PlayerController> MyParty()
{
    const auto run = RunCoordinator::TryInstance();
    return run ? run->MyPlayer() : Ref<PlayerController>();
}

}

void WarningArea::OnShow()
{
    _shownSince = Time().game;
    _wasLeapt = _hasStruck = false;
    _partyLeft = _wasHeavy = -1;
    _isKnown = IsLeaptOver() && Own<CleanLeaps>().IsKnown(Self());
}

// Whoever gets out just before the blow has done it on purpose.
void WarningArea::WatchForSteps(bool strikes)
{
    constexpr double justBefore = 0.25;
    const auto party = MyParty();
    if (!party || IsLeaptOver() || _hasStruck) return;
    const Vector3 way = party->Place().WorldPosition() - Place().WorldPosition();
    const bool isBeside = std::abs(way.x) > Width / 2, isAlong = way.z > 0 && way.z < Length;
    _hasStruck = strikes;
    if (!isBeside && isAlong) {
        _partyLeft = Time().game;
    } else if (strikes && isBeside && Time().game - _partyLeft < justBefore) {
        party->Hits().TellDodged();
    }
}

void WarningArea::OnUpdate()
{
    WatchForSteps(IsStruck);
    if (IsHeavy()) _wasHeavy = Time().game;
    constexpr float passes = 0.15f;
    const float left = Left();
    if (!IsLeaptOver() || std::abs(left) > passes) return;
    const auto party = MyParty();
    _wasLeapt = _wasLeapt || (party && !party->IsGrounded());
}

void WarningArea::OnHide()
{
    WatchForSteps(true);  // of many a blow this is the beginning
    constexpr float nearly = 0.1f;
    if (!IsLeaptOver() || Time().game - _shownSince < StrikesAfter - nearly) return;  // it came to nothing
    const auto party = MyParty();
    if (!party) return;
    if (party->Hits().IsHurt()) {
        Own<CleanLeaps>().Forget(Self());
    } else if (_wasLeapt) {
        Own<CleanLeaps>().Add(Self());
    }
}

bool WarningArea::Glows() const
{
    return IsStruck || (Blinks && StrikesAfter > 0 && Time().game - _shownSince >= StrikesAfter - Deep_Time);
}

// Never pale or dark: that would look as if it were over.
Color WarningArea::GroundColor() const
{
    if (Glows()) return Glow;
    if (!Blinks) return Red;
    const auto seconds = static_cast<float>(Time().game - _shownSince);
    const float steady = StrikesAfter - Deep_Time;
    constexpr float period = 0.5f, times = 4;
    const float blinks = StrikesAfter > 0 ? times * std::pow(seconds / steady, 1.8f) : seconds / period;
    return std::fmod(blinks, 1.0f) >= 0.5f ? Light : Red;
}

// There is nowhere to step aside.
bool WarningArea::IsLeaptOver() const
{
    constexpr float allLanes = 5.9f;
    return Blinks && StrikesAfter > 0 && Width > allLanes;
}

bool WarningArea::Covers(const Vector3& at, float around) const
{
    const Vector3 way = at - ShownAt();
    const float half = Width / 2 + around;
    return std::abs(way.x) < half && way.z > -Before && way.z < Length - Before && !IsSoft(way.x);
}

bool WarningArea::IsAtParty() { return IsAround(1); }

bool WarningArea::IsUnderParty() { return IsAround(0); }

bool WarningArea::LiesAt(const Vector3& place) { return IsAround(place, 0); }

bool WarningArea::IsAround(float lanes)
{
    const auto party = MyParty();
    return party && IsAround(ShownPlace(party->Self()), lanes);
}

bool WarningArea::IsAround(const Vector3& place, float lanes)
{
    return std::ranges::any_of(World::Current().FindAll<WarningArea>(false),
                               [&](const auto& area) { return area->Covers(place, lanes * LaneWidth); });
}

std::optional<float> WarningArea::UntilLeap()
{
    const auto party = MyParty();
    if (!party) return {};
    for (const auto& area : World::Current().FindAll<WarningArea>(false)) {
        const bool isMeant = area->AsksToLeap() && !area->IsStruck && party->CurrentLaneIndex() != area->SoftLane;
        if (isMeant && area->Left() >= 0) return area->Left();
    }
    return {};
}

float WarningArea::Left() const { return StrikesAfter - static_cast<float>(Time().game - _shownSince); }

// His skill holds whoever is in it, but he may ask for his jump already.
bool WarningArea::IsTimeToLeap(const PlayerController& party) const
{
    const bool canAsk = party.IsGrounded() || party.IsUsingSkill();
    if (!AsksToLeap() || IsStruck || !canAsk || party.CurrentLaneIndex() == SoftLane) return false;
    const float left = Left();
    return left >= 0 && left <= SignTime;
}

// Over his head, so that the road ahead stays free. The sign to leap looks as on the button, hops as one should, and
// has done its work when he does. Else an exclamation mark stands there for the one that his back hides.
void WarningArea::DrawAbove(Scenery& scenery)
{
    const auto party = MyParty();
    if (!party) return;
    constexpr float beat = 0.5f;
    const Vector3 at = ShownPlace(party->Self());
    const float left = Left();
    const float phase = std::fmod(std::abs(left), beat) / beat;
    const float swing = 4 * phase * (1 - phase);
    if (IsTimeToLeap(*party)) {
        constexpr float overBadges = 3.2f, size = 0.7f, hop = 0.4f;
        scenery.Picture(Jump, at + Vector3::Up * (overBadges + hop * swing),
                        {.size = size, .pivot = {0.5f, 0.5f}, .glows = true});
    } else if (const float relief = ShowsPastHero ? 0 : Relief(); relief < 1 && Covers(at)) {
        constexpr float overHat = 2.15f;
        scenery.Picture(Heavy, at + Vector3::Up * overHat,
                        {.size = 1 + 0.15f * swing + relief, .alpha = 1 - relief, .glows = true});
    }
}

void WarningArea::MakeDrawings() const
{
    DrawingsAhead::Current().Picture(Heavy);
    if (Blinks) DrawingsAhead::Current().Picture(Jump);
}

// The left side of its soft lane, from its middle.
float WarningArea::SoftSide() const
{
    constexpr int middle = 2;
    return static_cast<float>(SoftLane - middle) * LaneWidth;
}

float WarningArea::SeenFrom()
{
    const auto party = MyParty();
    return party ? std::max(Behind, party->Place().WorldPosition().z - Heels) : Behind;
}

WarningArea::Span WarningArea::Seen() const
{
    constexpr float pastHero = 2.2f;
    const float start = ShownAt().z - Before, near = std::max(SeenFrom(), start);
    return {ShowsPastHero ? std::max(Behind, near - pastHero) : near, start + Length};
}

bool WarningArea::IsSoft(float aside) const
{
    constexpr float half = LaneWidth / 2;
    return SoftLane >= 0 && std::abs(aside - SoftSide() - half) < half;
}

// How far arrows and signs have come towards the party.
float WarningArea::Wandered(float apart)
{
    return std::fmod(static_cast<float>(std::fmod(Time().game, 1000.0)) * ArrowSpeed, apart);
}

bool WarningArea::IsHeavy() const
{
    if (HeavyFor == 0) return false;
    const auto party = MyParty();
    return party && (HeavyFor >> std::max(party->CurrentCharacterIndex().Value(), 0) & 1) != 0;
}

// Somebody has come who can take it: one sees the marks burst. From 0 to 1, where none are left.
float WarningArea::Relief() const
{
    constexpr double bursts = 0.35;
    if (IsHeavy()) return 0;
    return _wasHeavy < 0 ? 1 : Clamp01(static_cast<float>((Time().game - _wasHeavy) / bursts));
}

// Exclamation marks, over every shadow on the ground.
void WarningArea::Draw(Scenery& scenery)
{
    const float relief = Relief();
    if (relief >= 1) return;
    constexpr float apart = 2 * ArrowApart, stroke = 1.5f, gap = 0.3f, dot = 0.42f;
    const float grown = 1 + 1.6f * relief, wide = 0.26f * grown, narrow = 0.14f * grown;
    const auto [near, far] = Seen();
    // Where there is room for only one it stands still: there is never red without it.
    constexpr float size = stroke + gap + dot;
    const bool isShort = far - near < apart + size;
    const float first = isShort ? (near + far + size) / 2 - stroke : far - Wandered(apart) - stroke;
    const float last = isShort ? first - apart / 2 : near + gap + dot;
    const float x = ShownAt().x, left = x - Width / 2 + LaneWidth / 2;
    Ink signs;
    const auto paint = [&](float middle, float from, float to, float before, float behind) {
        const auto a = scenery.SpotOnGround(middle - before, from), b = scenery.SpotOnGround(middle + before, from);
        const auto c = scenery.SpotOnGround(middle + behind, to), d = scenery.SpotOnGround(middle - behind, to);
        if (a && b && c && d) signs.Area({a->at, b->at, c->at, d->at}, Border.WithAlpha(1 - relief));
    };
    for (float z = first; z > last; z -= apart) {
        for (float lane = left; lane < x + Width / 2; lane += LaneWidth) {
            if (IsSoft(lane - x)) continue;
            paint(lane, z, z + stroke, narrow, wide);
            paint(lane, z - gap - dot, z - gap, narrow, narrow);
        }
    }
    signs.DrawTo(scenery.Paper());
}

void WarningArea::DrawMark(Scenery& scenery)
{
    const auto [near, far] = Seen();
    if (near >= far) return;
    const float middle = ShownAt().x, half = Width / 2;
    const auto seconds = static_cast<float>(std::fmod(Time().game, 1000.0));
    const float pulse = 0.93f + 0.05f * std::sin(4 * seconds);
    const auto at = [&](float x, float z) { return scenery.SpotOnGround(middle + x, z); };
    const Color ground = GroundColor().WithAlpha(pulse);
    const float rim = Glows() ? 0.16f : 0.09f;
    auto& ink = scenery.Marks();
    const auto paint = [&](float left, float right) {
        if (right - left < LaneWidth / 2) return;
        for (float z = near; z < far; z += Step) {
            const float end = std::min(far, z + Step);
            const auto a = at(left, z), b = at(left, end), c = at(right, end), d = at(right, z);
            if (!a || !b || !c || !d) continue;              // a gap
            ink.Area({a->at, b->at, c->at, d->at}, ground);  // in any light
            for (const auto& [from, to] : {std::pair(a, b), std::pair(d, c)}) {
                ink.Line({{from->at, rim * from->scale, Border}, {to->at, rim * to->scale, Border}});
            }
        }
        for (const float end : {near, far}) {
            const auto from = at(left, end), to = at(right, end);
            if (from && to) ink.Line({{from->at, rim * from->scale, Border}, {to->at, rim * to->scale, Border}});
        }
    };
    const float soft = SoftSide();
    paint(-half, SoftLane < 0 ? half : soft);
    if (SoftLane >= 0) paint(soft + LaneWidth, half);
    if (Relief() < 1 || IsLeaptOver()) return;
    for (float z = far - Wandered(ArrowApart); z > near + ArrowDepth + ArrowThick; z -= ArrowApart) {
        const auto tip = at(0, z - ArrowDepth), inner = at(0, z - ArrowDepth + ArrowThick);
        if (!tip || !inner) continue;
        for (const float side : {-0.7f * half, 0.7f * half}) {
            const auto wing = at(side, z), upper = at(side, z + ArrowThick);
            if (wing && upper) ink.Area({tip->at, inner->at, upper->at, wing->at}, Border.WithAlpha(0.7f));
        }
    }
}

}
