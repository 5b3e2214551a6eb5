/*
 * Keeps the shields in front of a boss: their lanes, the blows they take, and how long the last
 * one holds out against a trick. Step moves them, shows them and may brace the last. Blows come in
 * through Strike, which leaves a sliver of a last shield that may not break yet and starts
 * _heldSince; BreakHeld takes that sliver away later. What the last one shows is at least _bar,
 * which is kept apart from what is really left. Follow takes over counts, lanes and bar from
 * elsewhere.
 */
#include "game/bosses/boss_shields.h"

#include <algorithm>
#include <functional>

#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "framework/assets/template_factory.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/data/models/enemy.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(BossShields, WeaknessPointsParent, MadBlows, HoldTime, SpentTime, BracesAt, BracesTo, TurnTime, TellsBraced,
       BlowsAway, LastWanders)

namespace {

constexpr const char* Shield = "Templates/InGame/Boss/WeaknessPoint";
constexpr int Lane_Count = 4;  // of players: no boss has more shields

}

void BossShields::Create()
{
    const auto& master = *_boss.Master().BossInfo;
    // Without a parent he gets none, and 6 in the master still makes 4. Shuffle relies on that
    // bound, as it has just four lanes to hand out.
    const int count = WeaknessPointsParent ? Clamp(master.ShieldCount, 0, Lane_Count) : 0;
    for (int i = 0; i < count; ++i) {
        const auto shield = TemplateFactory::Clone<WeaknessPoint>(Shield, {.parent = WeaknessPointsParent.Get()});
        shield->Initialize(i, master.ShieldDurability);
        shield->SetAttributes(_boss.GetAttribute());
        shield->DoReset();
        WeaknessPoints.push_back(shield);
    }
    WeaknessPointPositions.assign(WeaknessPoints.size(), -1);
}

void BossShields::SetAttributes(Models::Attributes attributes)
{
    for (const auto& shield : WeaknessPoints) shield->SetAttributes(attributes);
}

void BossShields::Close()
{
    for (const auto& shield : WeaknessPoints) shield->Close();
}

// All of them have to break before he goes.
void BossShields::BeginState()
{
    _isOffGuard = false;
    // Shields that are up while he stays near outlast a change of state, and a hold on the last
    // one goes on with them.
    if (!_areShown || !_boss.IsNear()) {
        Close();
        _areShown = false;
        _heldSince = -1;
    }
    const auto state = _boss.CurrentState().Value();
    // A rush would cut his first trick off. Whoever has seen one strikes him meanwhile.
    const bool isFirst = state == BehaviourState::Infight && !std::exchange(_hasBeenNear, true);
    // Without lanes they stay away until BossTricks::OnOpened calls Raise. _hasBeenNear is set by
    // the first Infight, so this happens once at most.
    if (isFirst && _boss.Tricks().HasOpening()) std::ranges::fill(WeaknessPointPositions, -1);
    if (state == BehaviourState::Anger && _boss.IsNear() && !ArePlaced()) Shuffle();
}

void BossShields::Step()
{
    // Wander comes before Show so that a new lane is taken up in the same step, and Brace after
    // it, since Show clears _hasBraced when they come up anew.
    if (LastWanders && !_boss.IsRemote()) Wander();
    Show();
    if (!_boss.IsRemote()) Brace();
    const int owed = _boss.Tricks().Owed();
    if (std::exchange(_owed, owed) != owed || !Last()) _turnSince = Time().game;
    Tell();
    _isOffGuard &= _boss.IsDistracted();
}

// None come up while his mind is elsewhere: all look at that. Unless it is their moment, or each blow counts more.
void BossShields::Show()
{
    const bool mayCome = _areShown || _isOffGuard || BlowsCount() > 1 || !_boss.IsDistracted();
    // mayCome matters only for coming up, as _areShown is part of it: what distracts him later
    // doesn't send them away.
    const bool wereShown = std::exchange(_areShown, _boss.IsNear() && ArePlaced() && mayCome);
    if (_areShown && !wereShown) {
        _bar = 0;
        _hasBraced = false;
    }
    for (std::size_t i = 0; i < WeaknessPoints.size(); ++i) {
        auto& shield = *WeaknessPoints[i];
        _areShown && !wereShown ? shield.Show(WeaknessPointPositions[i]) : shield.GoTo(WeaknessPointPositions[i]);
    }
}

// ---- Which ones stand ----

bool BossShields::AreBroken() const
{
    return !WeaknessPoints.empty() && std::ranges::all_of(WeaknessPoints, &WeaknessPoint::IsBroken);
}

bool BossShields::AreStruckThrough() const
{
    const auto isThrough = [](const auto& shield) { return shield->Left() <= WeaknessPoint::Sliver; };
    return !WeaknessPoints.empty() && std::ranges::all_of(WeaknessPoints, isThrough);
}

Ref<WeaknessPoint> BossShields::Last() const
{
    Ref<WeaknessPoint> last;
    for (const auto& shield : WeaknessPoints) {
        // exchange hands back the one found before. With two standing, the second finds the first
        // there and the answer is none; with all broken it is none as well.
        if (!shield->IsBroken() && std::exchange(last, shield)) return {};
    }
    return last;
}

bool BossShields::IsNearlyOpen() const
{
    const auto last = Last();
    if (!last || !_areShown) return false;
    // Of several shields, being the last is enough. A boss with a single one has to have its Count
    // above its Left first, or he would count as nearly open as soon as it is shown.
    return WeaknessPoints.size() > 1 || last->Count() > last->Left();
}

bool BossShields::IsFirstLeft(const WeaknessPoint& shield) const
{
    const auto first = std::ranges::find_if_not(WeaknessPoints, &WeaknessPoint::IsBroken);
    return first != WeaknessPoints.end() && first->Get() == &shield;
}

// Not while one counts what else is to be struck off him: then they stay where they are.
void BossShields::Tell()
{
    if (_toldSince >= 0 || !_areShown || _staying > 0 || !_boss.IsAtLeast()) return;
    _told = static_cast<int>(std::ranges::count_if(WeaknessPoints, std::not_fn(&WeaknessPoint::IsBroken)));
    if (_told > 0) _toldSince = Time().game;
}

int BossShields::Told() const
{
    constexpr double shown = 1.6;
    return _toldSince >= 0 && Time().game < _toldSince + shown ? _told : 0;
}

// ---- Their lanes ----

bool BossShields::ArePlaced() const
{
    return std::ranges::none_of(WeaknessPointPositions, [](std::int32_t lane) { return lane < 0; });
}

void BossShields::Shuffle()
{
    if (_boss.IsRemote() || RunCoordinator::Instance().IsStopMotion.Value()) return;
    // Held lanes are kept only once there are any: shields without lanes get them even while
    // somebody holds them in place.
    if ((_staying > 0 || (LastWanders && Last())) && ArePlaced()) return;
    std::vector<std::int32_t> lanes{0, 1, 2, 3};
    SharedRandom().Shuffle(lanes);
    lanes.resize(WeaknessPoints.size());
    WeaknessPointPositions = lanes;
}

void BossShields::HangFrom(const std::vector<std::int32_t>& lanes)
{
    if (_boss.IsRemote() || !ArePlaced()) return;
    auto lane = lanes.begin();
    // Two rounds, those that stand first. With shield 0 broken, 1 and 2 standing and lanes {1, 3},
    // shield 1 gets 1, shield 2 gets 3, and shield 0 keeps the lane it had.
    for (const bool isBroken : {false, true}) {
        for (std::size_t i = 0; i < WeaknessPoints.size() && lane != lanes.end(); ++i) {
            if (WeaknessPoints[i]->IsBroken() == isBroken) WeaknessPointPositions[i] = *lane++;
        }
    }
}

void BossShields::Raise()
{
    if (_boss.CurrentState().Value() == BehaviourState::Infight && !ArePlaced()) Shuffle();
}

void BossShields::Renew()
{
    // Hidden first, so that the next time they are shown counts as a new appearance, which clears
    // _bar and _hasBraced.
    Close();
    _areShown = false;
    _heldSince = -1;
    Shuffle();
}

// Whoever is safe there has something to do as well.
void BossShields::ComeTo(int lane)
{
    if (_boss.IsRemote()) return;
    const auto stands = [](const auto& shield) { return !shield->IsBroken(); };
    const auto first = std::ranges::find_if(WeaknessPoints, stands);
    if (first == WeaknessPoints.end()) return;
    auto& moved = WeaknessPointPositions[static_cast<std::size_t>(first - WeaknessPoints.begin())];
    const auto there = std::ranges::find(WeaknessPointPositions, lane);
    // Whoever hangs there changes places with it: from lanes {2, 0}, calling shield 0 to lane 0
    // gives {0, 2}.
    if (there != WeaknessPointPositions.end()) *there = moved;
    moved = lane;
}

// Nobody strikes him from one spot until he falls.
void BossShields::Wander()
{
    const auto marks = World::Current().FindAll<WarningArea>(false);
    const bool wasStriking =
        std::exchange(_isStriking, std::ranges::any_of(marks, [](const auto& mark) { return mark->IsStruck; }));
    // Set when no mark is striking any more after one was, and kept while _staying forbids a move,
    // so that the move is made later.
    _isToWander |= wasStriking && !_isStriking;
    if (!_isToWander || _staying > 0) return;
    _isToWander = false;
    const auto last = std::ranges::find(WeaknessPoints, Last());
    if (last == WeaknessPoints.end() || !ArePlaced()) return;
    const int lane = WeaknessPointPositions[static_cast<std::size_t>(last - WeaknessPoints.begin())];
    ComeTo((lane < Lane_Count / 2 ? Lane_Count / 2 : 0) + SharedRandom().Range(0, Lane_Count / 2));
}

// ---- Who stops him ----

void BossShields::Strike(std::size_t index, float value)
{
    if (_boss.Tricks().IsMadVisit()) value *= MadBlows;
    auto& shield = *WeaknessPoints[index];
    const bool isLast = Last() == WeaknessPoints[index];
    const bool stands = isLast && MayNotBreak();
    const bool holds = stands && value >= shield.Left();
    const float shown = BarOf(shield);
    // A blow that would break a last shield too early is cut down: with 3 left, one of 5 adds 3
    // less a Sliver. AreStruckThrough counts that as done, and BreakHeld needs to add just the
    // Sliver.
    shield.AddValue(holds ? shield.Left() - WeaknessPoint::Sliver : value);
    if (isLast) _bar = stands ? shown - std::min(value / shield.Needs(), shown * ShareOfABlow()) : 0;
    if (holds && _heldSince < 0) _heldSince = Time().game;
}

// As if the party struck on at its usual pace until he has shown what he still has to.
float BossShields::ShareOfABlow() const
{
    constexpr float beat = 0.33f, soon = 1.5f, some = 5;  // seconds
    constexpr float usual = 0.75f;                        // of the time that it may hold at most
    const float held = IsLastHeld() ? static_cast<float>(Time().game - _heldSince) : 0;
    const float owed = TurnTime * static_cast<float>(_owed) - static_cast<float>(Time().game - _turnSince);
    const bool isKnown = _owed > 0 || (IsLimited() && !MustLastHold());
    // With the default times, no strike owed, and a limited hold that hasn't begun, left is 0.75 *
    // 3.5 = 2.625, so a blow takes at most 0.33 / 2.955, about 11 percent, of what shows. As left
    // is at least 1.5, the share stays below 1 and no blow empties the bar.
    const float left = std::max({owed, usual * HoldsAtMost() - held, isKnown ? soon : some});
    const float weight = beat * std::max(BlowsCount(), 1.0f);
    return weight / (weight + left);
}

float BossShields::BarOf(const WeaknessPoint& shield) const
{
    const float left = shield.Left() / shield.Needs();
    return Last().Get() == &shield ? std::max(left, _bar) : left;
}

float BossShields::Whole() const
{
    float sum = 0;
    for (const auto& shield : WeaknessPoints) sum += std::max(BarOf(*shield), 0.0f);
    return sum / static_cast<float>(std::max<std::size_t>(WeaknessPoints.size(), 1));
}

void BossShields::BreakAll()
{
    for (const auto& shield : WeaknessPoints) shield->AddValue(shield->Left() + WeaknessPoint::Sliver);
}

// A rush would hide from whoever has just been struck that he was.
bool BossShields::MustLastHold() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    const bool isFelt = BlowsAway && party && party->Hits().IsJustHit();
    return _sparing > 0 || isFelt || _boss.Tricks().OwesStrikes();
}

// MustLastHold outweighs the rest: even a defenceless boss keeps his last shield while somebody
// spares it or strikes are owed.
bool BossShields::MayNotBreak() const { return MustLastHold() || !(AreDefenceless() || MayStopHim()); }

// Little may be left of it when it is the only one, and he isn't through yet. He makes it stronger before all eyes,
// once, or it would stand there for long with hardly anything left.
void BossShields::Brace()
{
    const auto last = _areShown && !_hasBraced ? Last() : Ref<WeaknessPoint>();
    if (!last || BarOf(*last) > BracesAt || !MayNotBreak()) return;
    _hasBraced = true;
    // Only the bar rises, not what is left of the shield. A bar of 0.28 goes to 0.6, and Strike
    // lowers it from there, as BarOf takes the larger value.
    _bar = BracesTo;
    if (TellsBraced) last->TellBraced();
}

void BossShields::BreakHeld()
{
    constexpr double patience = 12;
    if (_waitsForBlow && Time().game < _heldSince + patience) return;
    const bool isOver = IsLimited() && Time().game >= _heldSince + HoldsAtMost();
    const bool blowsAway = BlowsAway && _boss.Tricks().IsAtHand();
    // What MustLastHold names can't be outwaited. A trick alone can, by the time limit or, with
    // BlowsAway, by a blow about to land; once it is over the Sliver goes at once.
    if (!IsLastHeld() || (MayNotBreak() && (MustLastHold() || !(isOver || blowsAway)))) return;
    _heldSince = -1;
    if (const auto last = Last()) last->AddValue(WeaknessPoint::Sliver);
}

bool BossShields::IsLimited() const
{
    return !_boss.IsDistracted() && !_boss.Tricks().IsToOpenMad() && BlowsCount() > 0;
}

float BossShields::HoldsAtMost() const { return _boss.IsAtLeast() ? std::min(HoldTime, SpentTime) : HoldTime; }

void BossShields::LetGo()
{
    // Dated back so that the limit has passed already. It stops at 0, since less means not held:
    // at 2 seconds on the clock with 3.5 to hold, it lasts until 3.5.
    if (IsLastHeld()) _heldSince = std::max(0.0, Time().game - HoldTime);
}

// What takes his mind off his tricks is the party's moment, and his own temper cuts it off no more than a rush may.
bool BossShields::MayStopHim(double unread) const
{
    return _boss.IsDistracted() ? _isOffGuard && _sparing == 0 : !_boss.Tricks().IsPlaying(unread);
}

// ---- What leaves him open ----

void BossShields::DropGuard()
{
    _isOffGuard = _boss.IsNear();
    Raise();
}

// The highest wins, so 0 makes blows vain only while nobody holds more: {0, 2} gives 2.
float BossShields::BlowsCount() const { return _offBalance.empty() ? 1 : std::ranges::max(_offBalance); }

// ---- What his tricks hold ----

// Who holds it may outlive him.
Scoped BossShields::Hold(int BossShields::* holders)
{
    // Counted and not a flag, since several may hold the same thing. The caller has to keep the
    // result: dropping it gives the hold back.
    ++(this->*holders);
    return Scoped(Subscription::Of([boss = Ref<BossCustomizableBehaviour>(&_boss), holders] {
        if (boss) --(boss->Shields().*holders);
    }));
}

Scoped BossShields::StayPut() { return Hold(&BossShields::_staying); }

Scoped BossShields::SpareLast() { return Hold(&BossShields::_sparing); }

Scoped BossShields::HangLow() { return Hold(&BossShields::_low); }

Scoped BossShields::Rest()
{
    std::vector<Scoped> all;
    for (const auto& shield : WeaknessPoints) all.push_back(shield->Rest());
    return Scoped(Subscription::Of([all = std::move(all)] {}));
}

// Once he strikes again, his temper has to wait for that.
Scoped BossShields::BeDefenceless()
{
    DropGuard();
    // Only the last of several holders to let go ends his being off guard.
    ++_defenceless;
    return Scoped(Subscription::Of([boss = Ref<BossCustomizableBehaviour>(&_boss)] {
        if (boss && --boss->Shields()._defenceless == 0) boss->Shields()._isOffGuard = false;
    }));
}

Scoped BossShields::BeOffBalance(float times)
{
    _offBalance.push_back(times);
    return Scoped(Subscription::Of([boss = Ref<BossCustomizableBehaviour>(&_boss), times] {
        if (!boss) return;
        auto& all = boss->Shields()._offBalance;
        all.erase(std::ranges::find(all, times));
    }));
}

// ---- Copies ----

std::vector<float> BossShields::Counts() const
{
    std::vector<float> counts;
    for (const auto& shield : WeaknessPoints) counts.push_back(shield->Count());
    return counts;
}

void BossShields::Follow(const std::vector<float>& counts, const std::vector<std::int32_t>& lanes, float bar)
{
    _bar = bar;
    WeaknessPointPositions = lanes;
    // The counts have to come from a boss with as many shields in the same order, and lanes needs
    // an entry for each, as Show reads them by index.
    for (std::size_t i = 0; i < counts.size(); ++i) WeaknessPoints[i]->Follow(counts[i]);
}

}
