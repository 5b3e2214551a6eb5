#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <utility>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/bounce.h"
#include "game/bosses/pounce_shadow.h"
#include "game/data/models/enemy.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ranges/range_settings.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/figure_weight.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

constexpr std::int16_t Half = 2;  // lanes of the road

bool IsBeside(const PlayerController* party, const CourseArea& struck)
{
    return party && std::abs(party->Place().WorldPosition().x - struck.center.x) > struck.width / 2;
}

}

// A boss leaps onto the lanes that he strikes and sits there for a moment; then onto the next ones, and home. Lanes
// without a width he only thinks of. Each time that he does it he makes more of it, as his settings say one after the
// other, and the first time he has an excuse. Whoever he comes down beside gets what the action under Thanks gives.
// From the second time on he also startles those who sit on the other half: they leap, as the actions under Startles
// say, and the thanks are for who wasn't hurt at all. Whom he lands on is flat for a moment. If he gets defenceless he
// drops where he is, hurts nobody, and forgets about the leaps that he hasn't begun. When he has met somebody twice he
// only thinks of a leap, and the little ones run there instead. So near he is drawn smaller: he covers those lanes and
// no others, and all of him stays in the picture. Only his figure moves; he is still where he was. Whoever stuns him
// finds him there. Who got away from him has something of it: until he leaps on he is stuck, and blows count more. The
// first time the nearest free lane is shown. When his life runs low, what the action under Besides does comes with his
// last landing. One who follows begins each leap over the half where the party is. With the last one of a row he comes
// after it once, and then stays: one lures him away and steps back. Whoever has seen one of those leaps can read him.
class PounceAction final : public LineAttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override;

private:
    struct Stand {
        Vector3 at;  // from his place
        float size = 1;
    };

    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override
    {
        _strikes.clear();
        _begun = 0;
        const Stream<Unit> strikes = LineAttackAction::SkillAction(param, skill).ToUnit();
        return Together({strikes.TakeUntil(Stream<Unit>(_forgets)), Pounce(param.Read<LineAttackParam>())});
    }

    void OnSent(LineAttackObject& strike, const EnemyAttackRange&) override
    {
        _strikes.emplace_back(&strike);
        ++_begun;
    }
    bool IsKnown() const override
    {
        return LineAttackAction::IsKnown() || (FollowTime > 0 && KnownTime > 0 && _begun > 0);
    }
    Flow<Unit> Pounce(LineAttackParam times);
    void AimAtParty(EnemyAttackRange& range);  // the leap that is next, or has begun
    Flow<Unit> FollowWithLast(float after);
    Flow<bool> Leap(Stand from, Stand to, float seconds, bool minds = false);
    Flow<Stand> Drop(float ground);
    void Land(const Vector3& at) const;
    // By the share that has passed; false: he is stunned, or defenceless where he minds.
    Flow<bool> Pass(float seconds, Function<void(float)> place, bool minds = false);
    Flow<bool> WaitToLeap(float seconds);  // false: he won't
    bool IsDefenceless() const;
    bool IsOver() const { return Parent().CurrentState().Value() == BehaviourState::Stun || Enemy().IsDead(); }
    void Forget(std::size_t begun);  // all but his first leaps
    void Spring(const CourseArea& struck) const;
    Subscription FlattenWhomHeMeets(float first);  // seconds until he lands
    const std::string& SitBefore(const EnemyAttackRange& range) const;
    const std::string& SitBeforeThem(const EnemyAttackRange& struck) const;
    bool WillStartle(const EnemyAttackRange& struck) const;
    void Take(const Stand& stand) const;
    void GoHome();  // also when he himself is gone
    void Thank();
    void AddBesides();
    void ShowFreeWay(const CourseArea& struck);
    void BeStuck(const CourseArea& struck) const;
    void GetLoose() const;
    std::vector<EnemyAttackRange> ThinkOfParty() const;  // no leap: only the half where it is
    Flow<Unit> LeaveItToThem(EnemyAttackRange thought);
    Flow<Unit> WaitForThem(int life);
    void Startle(const EnemyAttackRange& struck);
    void Send(bool isLeft);
    bool IsLeft(const EnemyAttackRange& range) const { return LaneOffsetTo(0, LaneMovement()) == range.LaneOffset; }

    Ref<PounceShadow> Shadow;
    Ref<Entity> Landing;     // what one sees where he lands
    Ref<Entity> FreeWay;     // the lane to go to
    Ref<Entity> Stuck;       // what one sees while he is
    Ref<Entity> Companions;  // leap along, each on its own lane: nobody reaches them in the air
    Ref<EnemySkillAction> Thanks, Besides;
    std::vector<Ref<EnemySkillAction>> Startles;  // on the left half, and on the right
    std::string LeapActionName, SitActionName, HomeActionName;
    std::string SitLeftActionName, SitRightActionName;  // before he leaps on to that side
    std::string ExcuseActionName;                       // instead of sitting, the first time
    std::string DazedActionName;                        // or when he gets defenceless before he is home
    SFXParam LeapSFXParam;
    float ShadowTime = 1.2f;  // before he lands, or less if he has just landed elsewhere
    float LeapTime = 0.6f;    // likewise
    float SitTime = 0.7f;
    float FlatTime = 0.5f;    // of whom he sits on
    float DropTime = 0.2f;    // out of a leap,
    float DazedTime = 0.35f;  // and until he knows where he is
    float Springs = 0;        // what he lands on throws up who stands next to it: so much of a skill's rest is over
    float Height = 3;         // of a leap
    float Breadth = 6;        // of his figure
    float FollowTime = 0;     // before he lands he comes after the party. 0: he leaps where he meant to
    float StuckBlows = 1;     // how often each counts on his shields while he is stuck
    Ref<WorldFigure> _figure;
    float _shadow = 0;  // its own
    std::vector<Ref<LineAttackObject>> _strikes;
    std::vector<EnemyAttackRange> _ranges;  // of his leaps
    std::size_t _begun = 0;                 // of them
    float _aside = 0;                       // so far he has turned in the air
    SerialSubscription _thanks, _besides;
    SerialSubscription _startled;
    bool _areStartled = false;
    int _met = 0;  // since they ran instead of him
    Subject<Unit> _forgets;
};

FIELDS(PounceAction, BASE(LineAttackAction), Shadow, Landing, Companions, Thanks, Besides, Startles, LeapActionName,
       SitActionName, HomeActionName, SitLeftActionName, SitRightActionName, ExcuseActionName, DazedActionName,
       LeapSFXParam, ShadowTime, LeapTime, SitTime, FlatTime, DropTime, DazedTime, Springs, Height, Breadth, FreeWay,
       Stuck, FollowTime, StuckBlows)

ParamCreator PounceAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    const bool isNamed = skill && !skill->AttackParamName.empty();
    if (isNamed || !GetInChildren<LineAttackRangeSettingProvider>()) return LineAttackAction::CreateParamCreator(skill);
    return [this] {
        constexpr int often = 2;
        if (_met >= often && Startles.size() == 2) return CreateParam(ThinkOfParty());
        const auto settings = Self().GetAllInChildren<LineAttackRangeSettingProvider>();
        const auto all = static_cast<int>(settings.size());
        const int next = NextWay(all);
        return CreateParam(settings.at(static_cast<std::size_t>(next))->Create(LaneMovement()));
    };
}

std::vector<EnemyAttackRange> PounceAction::ThinkOfParty() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    const bool isLeft = !party || party->CurrentLaneIndex() < Half;
    const auto offset = LaneOffsetTo(isLeft ? 0 : Half, LaneMovement()).value_or(0);
    return {{.LaneOffset = offset, .Width = 0, .ActionIndex = static_cast<std::int16_t>(isLeft ? 0 : 1)}};
}

Flow<Unit> PounceAction::LeaveItToThem(EnemyAttackRange thought)
{
    _met = 0;
    const int before = RunCoordinator::Instance().Hp.Value();
    const Scoped end(Subscription::Of([this] { _startled.Clear(); }));
    Send(IsLeft(thought));
    co_await WaitForThem(before);
}

// Thanks are for who wasn't hurt since then.
Flow<Unit> PounceAction::WaitForThem(int life)
{
    while (_areStartled) {
        if (!co_await Pass(physicsStep, {})) co_return;
    }
    if (RunCoordinator::Instance().Hp.Value() >= life) Thank();
}

Flow<Unit> PounceAction::Pounce(LineAttackParam times)
{
    if (times.Ranges.size() == 1 && times.Ranges.front().Width == 0) {
        co_await LeaveItToThem(times.Ranges.front());
        co_return;
    }
    _figure = View()->Get<WorldFigure>();
    _shadow = _figure->Shadow;
    const Scoped end(Subscription::Of([this] { GoHome(); }));
    const Vector3 home = _figure->Place().WorldPosition();
    const bool isExcused = TimesDone() == 1 && !ExcuseActionName.empty();
    Stand stand;
    float now = 0;
    const double start = Time().game;
    const int before = RunCoordinator::Instance().Hp.Value();
    _begun = 0;
    _ranges = times.Ranges;
    const Scoped felt(FlattenWhomHeMeets(times.StartHitTime));
    for (auto& range : _ranges) {
        auto area = AreaOf(range, LaneMovement());
        if (!area) continue;
        const bool isLast = &range == &_ranges.back();
        const float landing = times.StartHitTime + range.Time;
        const float shadow = std::clamp(landing - now, LeapTime, ShadowTime);
        const float wait = landing - shadow - now;
        const float red = times.StartHitTime - MarkAfter(times.StartAoETime, times.StartHitTime);
        if (!co_await WaitToLeap(wait)) break;
        if (FollowTime > 0) {
            AimAtParty(range);
            area = AreaOf(range, LaneMovement());
            if (!area) break;
        }
        Shadow->Grow(area->center, area->width, shadow, red);
        ShowFreeWay(*area);
        if (!co_await WaitToLeap(shadow - LeapTime)) break;
        GetLoose();
        Stand next{area->center - home, area->width / Breadth};
        PlayAttackSFX(LeapSFXParam);
        View()->PlayAction(LeapActionName, 1);
        SerialSubscription following;
        if (isLast && FollowTime > 0) {
            const auto passed = static_cast<float>(Time().game - start);
            following = Stream<Unit>(FollowWithLast(landing - FollowTime - passed)).Subscribe([](Unit) {});
        }
        const bool hasLanded = co_await Leap(stand, next, LeapTime, true);
        following.Clear();
        const float aside = std::exchange(_aside, 0.0f);
        if (!hasLanded) {
            if (IsOver()) co_return;
            Forget(_begun++);
            stand = co_await Drop(next.at.y);
            break;
        }
        ++_begun;
        area->center.x += aside;
        next.at.x += aside;
        Shadow->Self().SetActive(false);
        if (FreeWay) FreeWay->SetActive(false);
        Land(area->center);
        Spring(*area);
        BeStuck(*area);
        const std::string& lastSit = isExcused ? ExcuseActionName : SitBeforeThem(range);
        View()->PlayAction(isLast ? lastSit : SitBefore(*std::next(&range)), 1);
        if (isLast) AddBesides();
        if (isLast && !IsDefenceless()) Startle(range);
        if (isLast && !_areStartled && IsBeside(RunCoordinator::Instance().MyPlayer().Get(), *area)) Thank();
        stand = next;
        now = landing;
    }
    if (IsDefenceless()) Forget(_begun);
    if (IsOver() || _begun == 0) co_return;
    if (!co_await Pass(isExcused ? 1.5f * SitTime : SitTime, {}, true)) {
        if (IsOver()) co_return;
        View()->PlayAction(DazedActionName, 1);
        if (!co_await Pass(DazedTime, {})) co_return;
    }
    GetLoose();
    View()->PlayAction(LeapActionName, 1);
    constexpr float back = 0.7f;  // nobody waits for that
    if (!co_await Leap(stand, {}, std::min(LeapTime, back))) co_return;
    View()->PlayAction(HomeActionName, -1);
    if (_areStartled) co_await WaitForThem(before);
}

void PounceAction::AimAtParty(EnemyAttackRange& range)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party || _begun >= _strikes.size() || !_strikes[_begun]) return;
    const auto offset = LaneOffsetTo(party->CurrentLaneIndex() < Half ? 0 : Half, LaneMovement());
    if (!offset) return;
    range.LaneOffset = *offset;
    const auto area = AreaOf(range, LaneMovement());
    if (!area) return;
    auto& place = _strikes[_begun]->Place();
    const Vector3 at = place.WorldPosition();
    place.SetWorldPosition({area->center.x, at.y, at.z});
}

// Before the ground is red: that stays where it is.
Flow<Unit> PounceAction::FollowWithLast(float after)
{
    constexpr float takes = 0.12f;
    if (!co_await Pass(after, {}, true)) co_return;
    auto& range = _ranges.back();
    const auto before = AreaOf(range, LaneMovement());
    AimAtParty(range);
    const auto now = AreaOf(range, LaneMovement());
    if (!before || !now || before->center.x == now->center.x) co_return;
    ShowFreeWay(*now);
    const float all = now->center.x - before->center.x;
    co_await Pass(
        takes,
        [=, this](float share) {
            _aside = share * all;
            const Vector3 at = Shadow->Place().WorldPosition();
            Shadow->Place().SetWorldPosition({before->center.x + _aside, at.y, at.z});
        },
        true);
}

// He sits, and shows already which half of the road is next, also if it is the one where he sits.
const std::string& PounceAction::SitBefore(const EnemyAttackRange& range) const
{
    const auto next = AreaOf(range, LaneMovement());
    if (!next || next->center.x == 0) return SitActionName;
    return next->center.x < 0 ? SitLeftActionName : SitRightActionName;
}

// It leans as well for those whom he startles.
const std::string& PounceAction::SitBeforeThem(const EnemyAttackRange& struck) const
{
    if (!WillStartle(struck) || IsDefenceless()) return SitActionName;
    return IsLeft(struck) ? SitRightActionName : SitLeftActionName;
}

// Whoever has just got defenceless hurries home.
Flow<bool> PounceAction::Leap(Stand from, Stand to, float seconds, bool minds)
{
    constexpr float hurry = 0.6f;
    return Pass(
        IsDefenceless() ? hurry * seconds : seconds,
        [=, this](float share) {
            const Vector3 end = to.at + Vector3(_aside, 0, 0);
            Take({Lerp(from.at, end, share) + Vector3::Up * (4 * Height * share * (1 - share)),
                  Lerp(from.size, to.size, share)});
        },
        minds);
}

// Out of the air, onto whatever is below him.
Flow<PounceAction::Stand> PounceAction::Drop(float ground)
{
    const Stand from{_figure->Place().position, _figure->Stretch.x};
    const Stand to{{from.at.x, ground, from.at.z}, from.size};
    const bool isDown =
        co_await Pass(DropTime, [=, this](float share) { Take({Lerp(from.at, to.at, share * share), from.size}); });
    if (isDown) Land(_figure->Place().WorldPosition());
    co_return to;
}

void PounceAction::Land(const Vector3& at) const
{
    Landing->place.SetWorldPosition(at);
    Landing->SetActive(false);
    Landing->SetActive(true);
}

Flow<bool> PounceAction::Pass(float seconds, Function<void(float)> place, bool minds)
{
    for (float elapsed = 0; elapsed < seconds;) {
        co_await EveryPhysicsStep();
        if (IsOver() || (minds && IsDefenceless())) co_return false;
        elapsed += physicsStep;
        if (place) place(Clamp01(elapsed / seconds));
    }
    co_return true;
}

Flow<bool> PounceAction::WaitToLeap(float seconds)
{
    for (float elapsed = 0; elapsed < seconds; elapsed += physicsStep) {
        co_await EveryPhysicsStep();
        if (IsOver() || IsDefenceless()) co_return false;
    }
    co_return !IsDefenceless();
}

bool PounceAction::IsDefenceless() const
{
    const auto boss = Parent().Get<BossCustomizableBehaviour>();
    return boss && boss->Shields().AreDefenceless();
}

// Whoever has got away by no more than a lane flies against a shield.
void PounceAction::Spring(const CourseArea& struck) const
{
    constexpr float shield = 120;
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (Springs <= 0 || IsDefenceless() || !IsBeside(party.Get(), struck)) return;
    const float aside = std::abs(party->Place().WorldPosition().x - struck.center.x) - struck.width / 2;
    if (aside < LaneWidth) Bounce(*this, Springs, shield);
}

void PounceAction::Forget(std::size_t begun)
{
    if (FreeWay) FreeWay->SetActive(false);
    if (begun >= _strikes.size()) return;
    for (; _strikes.size() > begun; _strikes.pop_back()) {
        if (_strikes.back()) _strikes.back()->ResetAttack();
    }
    Shadow->Self().SetActive(false);
    if (begun == 0) View()->PlayAction(HomeActionName, -1);
    _forgets.OnNext();
}

Subscription PounceAction::FlattenWhomHeMeets(float first)
{
    const double begun = Time().game;
    return RunCoordinator::Instance().Events.DamageEvent.Subscribe(
        [=, this](const InGameEvents::DamageEventParam& hit) {
            constexpr double about = 0.2;
            for (const auto& range : _ranges) {
                const auto area = AreaOf(range, LaneMovement());
                const double landing = begun + first + range.Time;
                const bool isHis = area && std::abs(Time().game - landing) < about;
                if (!isHis || hit.Damage < 1 || !hit.Sender || IsBeside(hit.Sender, *area)) continue;
                hit.Sender->CurrentCharacter().Weight().Flatten(FlatTime);
                ++_met;
                break;
            }
        });
}

// The party is always seen before him.
void PounceAction::Take(const Stand& stand) const
{
    constexpr float field = 4;  // units on which it moves back and forth
    _figure->Place().position = stand.at;
    _figure->Stretch = {stand.size, stand.size};
    _figure->Shadow = _shadow * stand.size;
    _figure->SortingOrder = stand.size < 1 ? -field : 0;
    if (Companions) Companions->place.position.y = stand.at.y;
}

void PounceAction::Thank()
{
    if (IsOther(Thanks)) _thanks = Perform(*Thanks).Subscribe([](bool) {});
}

void PounceAction::AddBesides()
{
    const auto boss = Parent().Get<BossCustomizableBehaviour>();
    if (!IsOther(Besides) || !boss || !boss->IsInsanity() || IsDefenceless()) return;
    _besides = Perform(*Besides).Subscribe([](bool) {});
}

void PounceAction::ShowFreeWay(const CourseArea& struck)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!FreeWay || !party || TimesDone() > 1) return;
    const float own = party->Place().WorldPosition().x;
    Vector3 at = struck.center;
    float least = std::numeric_limits<float>::max();
    for (int lane = 0; lane < 2 * Half; ++lane) {
        const float x = (static_cast<float>(lane) + 0.5f - Half) * LaneWidth;
        if (std::abs(x - struck.center.x) < struck.width / 2 || std::abs(x - own) >= least) continue;
        least = std::abs(x - own);
        at.x = x;
    }
    FreeWay->place.SetWorldPosition(at);
    FreeWay->SetActive(true);
}

void PounceAction::BeStuck(const CourseArea& struck) const
{
    const auto boss = Parent().Get<BossCustomizableBehaviour>();
    if (StuckBlows <= 1 || !boss || IsDefenceless()) return;
    if (!IsBeside(RunCoordinator::Instance().MyPlayer().Get(), struck)) return;
    boss->Shields().BeOffBalance(StuckBlows);
    if (!Stuck) return;
    constexpr float outmost = 0.6f;  // where it can be read
    const Vector3& at = struck.center;
    Stuck->place.SetWorldPosition({std::clamp(at.x, -outmost, outmost), at.y, at.z});
    Stuck->SetActive(true);
}

void PounceAction::GetLoose() const
{
    const auto boss = Parent().Get<BossCustomizableBehaviour>();
    if (StuckBlows > 1 && boss) boss->Shields().BeOffBalance(1);
    if (Stuck) Stuck->SetActive(false);
}

void PounceAction::Startle(const EnemyAttackRange& struck)
{
    if (WillStartle(struck)) Send(!IsLeft(struck));
}

bool PounceAction::WillStartle(const EnemyAttackRange& struck) const
{
    return TimesDone() > 1 && Startles.size() == 2 && struck.Width <= Half;
}

void PounceAction::Send(bool isLeft)
{
    _areStartled = true;
    _startled = Perform(*Startles[isLeft ? 0 : 1]).Finally([this] { _areStartled = false; }).Subscribe([](bool) {});
}

void PounceAction::GoHome()
{
    _startled.Clear();
    _aside = 0;
    if (_figure) GetLoose(), Take({});
    if (FreeWay) FreeWay->SetActive(false);
    for (const auto& strike : _strikes) {
        if (strike) strike->ResetAttack();  // somebody has called him off: nothing comes down there
    }
    if (Shadow) Shadow->Self().SetActive(false);
    if (Landing) Landing->SetActive(false);
}

}
