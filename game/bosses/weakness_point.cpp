/*
 * Runs one shield of a boss, from the blow that lands on it to what is seen of it. OnHit turns a
 * blow into a value and hands it to the boss; the count rises in AddValue or Follow, and at
 * RequireAttackValue the shield breaks, falls apart for RushBreakTimer and is reset. OnUpdate
 * advances the timers from which the drawing methods take their sizes and colours. A blow from
 * afar sends a drop first, and effects and flashes wait until it has arrived.
 */
#include "game/bosses/weakness_point.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "engine/physics/collider.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/glancing_blows.h"
#include "game/combat/damage_calculator.h"
#include "game/combat/state_manager.h"
#include "game/data/models/character.h"
#include "game/enemies/interval_hit_manager.h"
#include "game/motions/effect_manager.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "game/rules/elements.h"
#include "game/run/in_picture.h"
#include "game/run/lane.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"
#include "game/session/messages.h"

namespace Orvane {

FIELDS(WeaknessPoint, BASE(LaneMark), WeaknessAttributesValue, NormalAttributesValue, StrongAttributesValue,
       MultiplayCounterRatio, RushBreakTimer, Glance, Braced)

namespace {

constexpr float Hit_Time = 0.2f;
constexpr float Flight_Time = 0.24f;
constexpr float Hold_Time = 0.06f;              // that whoever strikes it is held by its weight
constexpr float Highest = 2.1f, Lowest = 0.9f;  // it hangs above the heads, unless there is something to read
constexpr float Backward = 0.35f;               // how much is seen of what steps back
constexpr const char* Strong = "run/strong.svg";

struct Look {
    const char* picture;
    Color color;
};
// The table is read by the number of the attribute, so its order has to match the enum. A number
// outside it gets the first look, and so does a negative one, which the cast makes huge.
const Look& LookOf(Models::Attributes attribute)
{
    static constexpr Look looks[] = {{"run/shield_fire.svg", Color::FromBytes(0xF9, 0x60, 0x3F)},
                                     {"run/shield_water.svg", Color::FromBytes(0x3A, 0xA2, 0xFA)},
                                     {"run/shield_tree.svg", Color::FromBytes(0x4D, 0xC4, 0x6A)},
                                     {"run/shield_light.svg", Color::FromBytes(0xFF, 0xD2, 0x4A)},
                                     {"run/shield_darkness.svg", Color::FromBytes(0x8D, 0x5C, 0xD8)}};
    const auto index = static_cast<std::size_t>(attribute);
    return looks[index < std::size(looks) ? index : 0];
}

}

// With a base of 10 and a ratio of 1.5 it takes 15 in company and 10 alone. It is never below 1,
// or a fresh count of 0 would already have reached its goal.
void WeaknessPoint::Initialize(int index, int baseDurability)
{
    const bool isAlone = RunCoordinator::Instance().Players().size() <= 1;
    _index = index;
    RequireAttackValue = std::max(1.0f, static_cast<float>(baseDurability) * (isAlone ? 1 : MultiplayCounterRatio));
}

void WeaknessPoint::SetAttributes(Models::Attributes attributes) { _currentAttributes = attributes; }

// The count climbs from 0 while the bar falls from 1, so both start anew here. A drop still flying
// from its last time is forgotten.
void WeaknessPoint::Show(int laneIndex)
{
    _isOpen = true;
    _currentCount = 0;
    _sinceBreak = _flight = 0;
    _bar = 1;
    Spawn(laneIndex);
}

// One that falls apart may do so to the end.
void WeaknessPoint::Close()
{
    // The reset is then left to OnUpdate, which does it when RushBreakTimer is over.
    const bool isFallingApart = IsBroken() && _sinceBreak < RushBreakTimer;
    _isOpen = false;
    if (!isFallingApart) DoReset();
}

// Rests may overlap: each adds one to the count, and the tag returns only when the last holder
// lets go. The shield is tested first, since a holder may keep its Scoped for longer than the
// shield exists.
Scoped WeaknessPoint::Rest()
{
    ++_resting;
    Self().tag = "";
    return Scoped(Subscription::Of([shield = Ref<WeaknessPoint>(this)] {
        if (shield && --shield->_resting == 0) shield->Self().tag = "Attackable";
    }));
}

// ---- It is hit ----

void WeaknessPoint::OnStart()
{
    Get<IntervalHitManager>()
        ->HitAsObservable()
        .Subscribe([this](const Ref<Collider>& attack) { OnHit(attack); })
        .AddTo(this);
}

void WeaknessPoint::OnHit(const Ref<Collider>& attack)
{
    const int layer = attack->Self().layer;
    if (!_isOpen || IsBroken() || (layer != Layer::PlayerAttack && layer != Layer::AutoAttack)) return;
    const auto player = attack->GetInParent<Character>();
    // A remote party's blow has neither effect nor value here.
    if (!player || player->GetParty().IsRemote()) return;
    const Vector3 hero = ShownPlace(player->Self());
    constexpr float armsLength = 0.75f * LaneWidth;
    // The throw has to come before the effects and before the value, because PlayOnArrival looks
    // at the flight to know whether a hit or a break must wait.
    if (std::abs(hero.x - ShownAt().x) > armsLength) ThrowAt(hero, player->Status().GetAttributes());
    PlayCriticalOrHitEffect(player->Status().GetAttributes());
    player->Weight().Stop(Hold_Time);
    // Any blow breaks it now, but not the skill itself that has left him so.
    const bool breaks = Boss().Shields().AreDefenceless() && !player->IsActivatingSkill().Value();
    // The full requirement is enough whatever the count is, as SetCount cuts off what is too much.
    ForceAddValue(breaks ? RequireAttackValue : ApplyCounterValue(*player));
    _struck.OnNext();
}

// The elements choose the base value, a ShieldBreak state may add to it, and the boss's multiplier
// applies to the sum: 1 and 0.5 at a multiplier of 2 make 3. At 0 no blow counts, however strong
// the hero.
float WeaknessPoint::ApplyCounterValue(const Character& player) const
{
    float value = NormalAttributesValue;
    switch (DamageCalculator::GetDamageType(player.Status().GetAttributes(), _currentAttributes)) {
        case DamageType::Weak:
            value = WeaknessAttributesValue;
            break;
        case DamageType::Resist:
            value = StrongAttributesValue;
            break;
        default:
            break;
    }
    float more = 0;
    const bool applies = player.Status().GetStateManager().Apply(player.Status(), StateType::ShieldBreak, 0, more);
    return Boss().Shields().BlowsCount() * (applies ? value + more : value);
}

void WeaknessPoint::ThrowAt(const Vector3& from, Models::Attributes color)
{
    if (_flight > 0) return;  // a skill strikes again and again
    _thrownFrom = from + Vector3::Up;
    _thrownColor = color;
    _flight = Flight_Time;
}

// With no drop in the air the effect comes at once, else after what is left of the flight: 0.1 s
// into its 0.24 s, that is 0.14 s later.
void WeaknessPoint::PlayOnArrival(Function<void()> effect)
{
    if (_flight <= 0) return effect();
    Timer(_flight).Subscribe([effect = std::move(effect)](std::int64_t) { effect(); }).AddTo(this);
}

void WeaknessPoint::PlayCriticalOrHitEffect(Models::Attributes attribute)
{
    const bool resists = DamageCalculator::GetDamageType(attribute, _currentAttributes) == DamageType::Resist;
    const bool isInVain = Boss().Shields().BlowsCount() <= 0;  // whoever strikes
    const bool glances = Glance && (resists || isInVain) && !Boss().Shields().AreDefenceless();
    const bool isStrong = attribute == Rules::GetWeaknessAttribute(_currentAttributes);
    auto& glancing = Own<GlancingBlows>();
    // Only a blow that glances because of its element is added. One in vain clears the tally like
    // a good one, since no other hero would do better.
    glances && !isInVain ? glancing.Add(attribute, _currentAttributes, _index) : glancing.Clear(_index);
    // This is asked after the tally has changed, and its answer is kept for the arrival; whether
    // the shield steps back is asked only then.
    const bool isTold = glancing.AreEnough(attribute, _currentAttributes);  // by a face, which no word shall cover
    PlayOnArrival([=, this] {
        const Vector3 at = Place().WorldPosition() + Vector3::Up * Height();
        auto& effects = EffectManager::Instance();
        if (glances && (isTold || StepsBack())) return;  // no word covers what comes
        if (glances) return effects.PlayEffect(at, Glance, 0.3f);
        isStrong ? effects.PlayCriticalHitEffect(at) : effects.PlayHitEffect(at);
    });
}

void WeaknessPoint::TellBraced() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (party && party->IsUsingSkill()) return;  // that is what one wants to see
    constexpr float read = 1.2f;
    if (Braced) EffectManager::Instance().PlayEffect(Place().WorldPosition() + Vector3::Up * Height(), Braced, read);
}

// The count doesn't change here. The boss gets the index and the value, and the count itself goes
// through SetCount.
void WeaknessPoint::ForceAddValue(float value) { Boss().ReduceShield(_index, value); }

// Since a broken shield is turned away at the start, its break is told to the boss and to the
// others just once.
void WeaknessPoint::AddValue(float value)
{
    if (!_isOpen || IsBroken()) return;
    SetCount(_currentCount + value);
    if (!IsBroken()) return;
    Boss().OnShieldBroken(_index);
    Messages::Tell(RunCoordinator::Instance().Netplay(), Messages::BrokenWeaknessPoint(), net::Receivers::All);
}

// Takes over a count instead of adding to it. A break is still seen, because SetCount starts it,
// but neither the boss nor the others are told of it from here.
void WeaknessPoint::Follow(float count)
{
    if (_isOpen) SetCount(count);
}

void WeaknessPoint::SetCount(float count)
{
    const bool wasBroken = IsBroken();
    // What goes beyond the requirement is lost: 8 of 10 and a blow of 5 make 10. So a count at the
    // requirement means broken, and OnUpdate relies on that.
    const float before = std::exchange(_currentCount, Clamp(count, 0.0f, RequireAttackValue));
    // Only a rise lights it up; a count that is followed downwards, or stays, leaves the flash
    // alone.
    if (_currentCount > before) _sinceHit = 0;
    if (IsBroken() && !wasBroken) ShieldBreak();
}

void WeaknessPoint::ShieldBreak()
{
    _sinceBreak = 0;
    // The place is taken at the moment of the break, so the effect appears there even if the
    // shield has moved by the time the drop arrives.
    PlayOnArrival([at = Place().WorldPosition() + Vector3::Up * Height()] {
        EffectManager::Instance().PlayCriticalHitEffect(at);
    });
}

void WeaknessPoint::OnUpdate()
{
    LaneMark::OnUpdate();
    _flight = std::max(_flight - Time().delta, 0.0f);
    // The time since the hit stands still during the flight, so that the flash begins when the
    // drop lands and not when it is thrown.
    if (_flight <= 0) _sinceHit += Time().delta;
    constexpr float busy = 0.8f, fading = 0.25f, sinking = 0.25f;
    _backUntil = std::max(_backUntil - Time().delta, 0.0f);
    // A shield that steps back stays clear for 0.8 s after a hit, so that one still sees what the
    // blow did. One at rest turns pale regardless.
    const bool isPale = _resting > 0 || (_backUntil > 0 && _sinceHit > busy);
    _paleness = MoveTowards(_paleness, isPale ? 1.0f : 0.0f, Time().delta / fading);
    _lowness = MoveTowards(_lowness, Boss().Shields().AreLow() ? 1.0f : 0.0f, Time().delta / sinking);
    const float times = Boss().Shields().BlowsCount();
    // The last multiplier above 1 is remembered, because its number is still drawn while it drops
    // off, when the boss's own value has already fallen.
    if (times > 1) _counted = times;
    _sinceCounted = times > 1 ? 0 : _sinceCounted + Time().delta;
    FollowBar();
    // From here on it concerns only a broken shield, whose time runs until the reset.
    if (_currentCount < RequireAttackValue) return;
    _sinceBreak += Time().delta;
    if (_sinceBreak >= RushBreakTimer) DoReset();
}

// What makes it stronger comes from him.
void WeaknessPoint::FollowBar()
{
    constexpr float stronger = 0.1f;
    const float speed = IsBroken() ? 5 : 3;
    const float bar = Boss().Shields().BarOf(*this);
    // A small gain just slides along the bar, while a leap brings a drop from the boss: shown 0.4
    // and now 0.6 throws one, 0.45 doesn't. A drop already in the air has to land first.
    if (_isOpen && bar > _bar + stronger && _flight <= 0) {
        ThrowAt(Boss().Place().WorldPosition(), _currentAttributes);
        _sinceHit = 0;
    }
    // A full bar needs a third of a second to empty, and a fifth once the shield is broken.
    _bar = MoveTowards(_bar, bar, speed * Time().delta);
}

// ---- It is seen ----

float WeaknessPoint::Height() const { return Lerp(Highest, Lowest, _lowness); }

bool WeaknessPoint::IsOwnLeaderStrong() const
{
    const auto mine = RunCoordinator::Instance().MyPlayer();
    const auto leader = mine ? mine->CurrentStatus().Value() : Ref<Status>();
    return leader && leader->GetAttributes() == Rules::GetWeaknessAttribute(_currentAttributes);
}

float WeaknessPoint::Shown() const
{
    constexpr float pale = 0.45f;
    return Lerp(1.0f, pale, _paleness);
}

// All that is said about it.
bool WeaknessPoint::StepsBack() const { return _backUntil > 0 || WarningArea::IsAtParty(); }

// Nothing else of him gives way any more. Like a heart, from 0 to 1.
float WeaknessPoint::Flash() const
{
    constexpr double beat = 0.6;
    if (!_isOpen || IsBroken() || _paleness > 0 || !Boss().IsAtLeast()) return 0;
    // It leaps to 1 and falls evenly to 0 within each beat: 0.15 s after the leap it is 0.75. The
    // remainder is taken in double, as a long game time in a float would lose its fractions.
    return 1 - static_cast<float>(std::fmod(Time().game, beat) / beat);
}

// On its lane lie a ring and what is left of it.
void WeaknessPoint::DrawMark(Scenery& scenery)
{
    if (IsBroken() || !_isOpen) return;
    const Vector3 at = ShownAt();
    const Color color = LookOf(_currentAttributes).color.WithAlpha(Shown());
    scenery.Ring(at, 0.62f, 0.06f, color);
    if (const float flash = Flash(); flash > 0) scenery.Ring(at, 0.75f, 0.16f * flash, Color::White);
}

// Above the heads, so that whoever strikes it sees what his blows do.
void WeaknessPoint::DrawBar(Scenery& scenery) const
{
    if (!_isOpen || _paleness > 0) return;
    constexpr float half = 0.5f, above = 0.66f, thick = 0.2f, frame = 0.055f;
    const float alpha = IsBroken() ? Clamp01(1 - _sinceBreak / RushBreakTimer) : 1;  // one sees it run empty
    const Vector3 at = ShownAt() + Vector3::Up * (Height() + above);
    Ink ink;
    // Each end goes through the eye by itself, so that its width fits its own distance.
    const auto line = [&](float from, float to, float width, const Color& paint) {
        const auto left = scenery.Eye()({at.x + from, at.y, at.z}), right = scenery.Eye()({at.x + to, at.y, at.z});
        const Color color = paint.WithAlpha(alpha);
        ink.Line({{left.at, width * left.scale, color}, {right.at, width * right.scale, color}});
    };
    const float hit = Clamp01(1 - _sinceHit / Hit_Time);
    line(-half - frame, half + frame, thick + 2 * frame, Color::FromBytes(0x22, 0x30, 0x4F));
    line(-half, half, thick, Color::FromBytes(0xCF, 0xDD, 0xEA));
    // This comes last, over the frame and the empty ground. It grows from the left end: a bar of
    // 0.25 reaches from -0.5 to -0.25.
    line(-half, -half + 2 * half * _bar, thick, Lerp(LookOf(_currentAttributes).color, Color::White, 0.7f * hit));
    ink.DrawTo(scenery.Paper());
}

void WeaknessPoint::Draw(Scenery& scenery)
{
    const Vector3 at = ShownAt() + Vector3::Up * Height();
    const bool isComing = _flight > 0;  // what struck it
    // While a drop is on its way the shield looks untouched, although its count may have changed
    // already.
    const float hit = isComing ? 0 : Clamp01(1 - _sinceHit / Hit_Time);
    const float broken = isComing ? 0 : Clamp01(_sinceBreak / RushBreakTimer);
    // It swings by up to 9 to either side and calms down within Hit_Time.
    const float shake = 9 * hit * std::sin(60 * _sinceHit);
    const char* picture = LookOf(_currentAttributes).picture;
    const float flash = Flash();
    if (flash > 0) {  // a wave goes out from it
        // As the flash falls from 1 to 0, the wave grows from 0.75 to 1.5 of the size and fades
        // out. It is drawn first, so it lies behind the shield.
        scenery.Picture(picture, at,
                        {.size = Size() * (0.75f + 0.75f * (1 - flash)),
                         .alpha = 0.75f * flash,
                         .pivot = {0.5f, 0.5f},
                         .glows = true});
    }
    // A breaking shield grows from 0.62 to 1.12 of its size, turns by 30 and is gone when
    // RushBreakTimer ends.
    scenery.Picture(picture, at,
                    {.size = Size() * (0.62f + 0.08f * hit + 0.5f * broken + 0.14f * flash),
                     .turn = shake + 30 * broken,
                     .alpha = Shown() * (1 - broken),
                     .pivot = {0.5f, 0.5f},
                     .glows = true});
    if (IsBroken() || !_isOpen || _paleness > 0 || !IsOwnLeaderStrong()) return;
    const float bob = 0.08f * std::sin(6 * static_cast<float>(std::fmod(Time().game, 100.0)));
    scenery.Picture(Strong, at + Vector3{0.52f, 0.1f + bob, 0}, {.size = Size(), .pivot = {0.5f, 0.5f}, .glows = true});
}

// Where one looks while one's blows glance off: one great face, above the shield that was struck last.
void WeaknessPoint::ShowWhoIsBetter(Scenery& scenery) const
{
    constexpr float shown = 1, coming = 0.12f, size = 0.85f, above = 0.85f;
    const auto party = RunCoordinator::Instance().MyPlayer();
    // A face needs a recent hit, so it goes by itself one second after the last blow.
    if (!party || IsBroken() || !_isOpen || _paleness > 0 || StepsBack() || _sinceHit > shown) return;
    if (Own<GlancingBlows>().LastShield() != _index) return;
    const auto better = BetterThanLeader(_currentAttributes, *party);
    if (!better) return;
    scenery.Picture(
        "run/" + better->Master()->ID + "_face.svg", ShownAt() + Vector3::Up * (Height() + above),
        {.size = size * std::min(1.0f, (shown - _sinceHit) / coming), .pivot = {0.5f, 0.5f}, .glows = true});
}

// Once, where one strikes. Between shields that stand side by side one couldn't read it.
bool WeaknessPoint::IsNearest() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) return true;
    const auto way = [x = party->Place().WorldPosition().x](const WeaknessPoint& one) {
        // Distances are compared in tenths, and at equal ones the lower index wins: 0.98 and 1.02
        // both give 10. Without that, the number would jump between two shields at the slightest
        // step.
        return std::pair(std::lround(10 * std::abs(one.ShownAt().x - x)), one._index);
    };
    return std::ranges::none_of(Boss().Shields().All(), [&](const auto& other) {
        return other->_isOpen && !other->IsBroken() && way(*other) < way(*this);
    });
}

// It drops off when that is over, so that one sees it end.
void WeaknessPoint::ShowWhatBlowsCount(Scenery& scenery) const
{
    constexpr float dropping = 0.6f, below = 1.6f;
    const float gone = _sinceCounted / dropping;
    if (_counted <= 1 || gone >= 1 || IsBroken() || !_isOpen || !IsNearest()) return;
    const float hit = Clamp01(1 - _sinceHit / Hit_Time);
    // It falls ever faster and drifts to the left: after 0.3 s it is 0.4 lower and 0.25 further
    // aside, and still nearly opaque, since its fading goes by the cube.
    const Vector3 at = ShownAt() + Vector3{-0.95f - 0.5f * gone, Height() - below * gone * gone, 0};
    scenery.Letters(
        "×" + std::to_string(static_cast<int>(_counted)), "shout", at,
        {.size = 0.9f + 0.5f * hit, .alpha = (StepsBack() ? Backward : 1) * (1 - gone * gone * gone), .glows = true});
}

// Over the first of them, at the side where his face isn't.
void WeaknessPoint::ShowWhatIsLeft(Scenery& scenery) const
{
    constexpr std::array counts{"ひとつ", "ふたつ", "みっつ", "よっつ"};
    const auto told = static_cast<std::size_t>(Boss().Shields().Told());
    // There are words for one to four, and the number less one picks the word. Any other number
    // shows nothing, and a negative one becomes huge in the cast and is turned away too.
    if (told < 1 || told > counts.size() || !_isOpen || IsBroken() || !Boss().Shields().IsFirstLeft(*this)) return;
    constexpr float above = 0.8f, aside = 2.6f, half = 1.7f;
    const Vector3 at = ShownAt();
    // The x is a fixed place on the shield's side and no distance from it: a shield at 0.3 has its
    // words at 2.6, one at 0 or -0.3 at -2.6.
    const Vector3 beside{at.x > 0 ? aside : -aside, at.y + Height() + above, at.z};
    scenery.Letters("あと " + std::string(counts[told - 1]) + "！", "shout", InPicture(beside, half),
                    {.size = 0.75f, .alpha = StepsBack() ? Backward : 1, .glows = true});
}

// A drop of the hero's colour with a tail, in a bow.
void WeaknessPoint::DrawAbove(Scenery& scenery)
{
    DrawBar(scenery);
    ShowWhoIsBetter(scenery);
    ShowWhatBlowsCount(scenery);
    ShowWhatIsLeft(scenery);
    // The drop is drawn after the bar and the words, and so passes over them.
    if (_flight <= 0) return;
    constexpr std::size_t links = 9;
    constexpr float length = 0.5f, bow = 1.6f;
    const Vector3 to = ShownAt() + Vector3::Up * Height();
    const float head = 1 - _flight / Flight_Time;
    std::array<Ink::Point, links> rim, tail, core;
    for (std::size_t i = 0; i < links; ++i) {
        // The share runs from 0 at the tail's end to 1 at the head, and the tail trails by half
        // the way: with the head at 0.6 its end is at 0.1. Links that would lie behind the start
        // wait there, so the tail unrolls from the thrower.
        const float share = static_cast<float>(i) / (links - 1), way = std::max(head - length * (1 - share), 0.0f);
        // The factor 4 makes the bow's curve 1 at half way, so the drop is 1.6 higher there and
        // exactly on the line at both ends.
        const auto spot =
            scenery.Eye()(LerpUnclamped(_thrownFrom, to, way) + Vector3::Up * (bow * 4 * way * (1 - way)));
        const float width = 0.42f * share * spot.scale;
        rim[i] = {spot.at, 1.5f * width, Color::FromBytes(0x22, 0x30, 0x4F)};
        tail[i] = {spot.at, width, LookOf(_thrownColor).color};
        core[i] = {spot.at, 0.4f * width, Color::White};
    }
    Ink ink;
    // The widest goes first, so that each narrower line leaves an edge of the one below.
    for (const auto& line : {rim, tail, core}) ink.Line(line);
    ink.DrawTo(scenery.Paper());
}

void WeaknessPoint::MakeDrawings() const
{
    // The bound has to keep up with the table in LookOf: a look beyond it wouldn't be asked for
    // ahead of its first drawing.
    for (int i = 0; i < 5; ++i) DrawingsAhead::Current().Picture(LookOf(static_cast<Models::Attributes>(i)).picture);
    DrawingsAhead::Current().Picture(Strong);
}

}
