#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "game/bosses/actions/leaping_figure.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/actions/pounce_aim.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/bounce.h"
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
constexpr float SeenTime = 0.6f;  // until one knows that he lies there

bool IsBeside(const PlayerController* party, const CourseArea& struck)
{
    return party && std::abs(party->Place().WorldPosition().x - struck.center.x) > struck.width / 2;
}

}

// A boss leaps onto the lanes that he strikes and sits there for a moment; then onto the next ones, and home. Each time
// that he does it he makes more of it, as his settings say one after the other, and the first time he has an excuse.
// PounceAim knows where he comes down, LeapingFigure how he gets there.
//
// Whom he lands on is flat for a moment; he may be sorry for that and leap no more. Whoever he comes down beside gets
// what the action under Thanks gives, and has something of it: until he leaps on he is stuck, and blows count more. If
// nothing but the last rush is left, that is its moment. When his life runs low, what the action under Besides does
// comes with his last landing. If he gets defenceless he drops where he is, hurts nobody, and forgets about the leaps
// that he hasn't begun.
//
// From the second time on he also startles those who sit on the other half: they leap, as the actions under Startles
// say, and the thanks are for who wasn't hurt at all. When he has met somebody twice he only thinks of a leap, onto
// lanes without a width, and they run there instead.
class PounceAction final : public LineAttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    void OnSent(LineAttackObject& strike, const EnemyAttackRange& range) override;
    bool IsKnown() const override;

    // ---- A row of leaps
    Flow<Unit> Pounce(std::vector<EnemyAttackRange> ranges);
    Scoped Tempt() const;
    Flow<bool> LeapOn(float landed);
    void Look(const CourseArea& ground) const;
    void HoldLastShield(bool does);
    Flow<Unit> ShowGround(CourseArea ground, float after, float seconds, float red);
    Flow<Unit> SitAndGoHome();
    Flow<bool> GoHome();
    Flow<bool> Leap(LeapingFigure::Stand to, float seconds, bool minds);
    Flow<Unit> Drop(float ground);
    void Forget(std::size_t first);  // that leap and all after it
    void End();                      // also when he himself is gone
    // By the share that has passed; false: he is stunned, or defenceless where he minds.
    Flow<bool> Pass(float seconds, Function<void(float)> place, bool minds = false);
    Flow<bool> WaitToLeap(float seconds);  // false: he won't
    bool IsDefenceless() const;
    bool IsOver() const { return Parent().CurrentState().Value() == BehaviourState::Stun || Enemy().IsDead(); }
    float Landing(const EnemyAttackRange& range) const { return Times().StartHitTime + range.Time; }
    bool IsLast() const { return _leap + 1 == _aim.Count(); }
    bool IsExcused() const { return TimesDone() == 1 && !ExcuseActionName.empty(); }

    // ---- What comes of a landing
    void Land(const CourseArea& ground);
    const std::string& Sitting() const;
    Subscription MindWhomHeMeets();
    void Meet(PlayerController& party);
    void Spring(const CourseArea& struck) const;
    void BeStuck(const CourseArea& struck);
    void GetLoose();
    void Thank();
    void AddBesides();

    // ---- Whom he startles
    std::vector<EnemyAttackRange> ThinkOfParty() const;  // no leap: only the half where it is
    Flow<Unit> LeaveItToThem(EnemyAttackRange thought);
    Flow<Unit> WaitForThem(int life);
    bool WillStartle(const EnemyAttackRange& struck) const;
    void Send(bool isLeft);
    bool IsLeft(const EnemyAttackRange& range) const { return LaneOffsetTo(0, LaneMovement()) == range.LaneOffset; }

    LeapingFigure _figure;
    PounceAim _aim;
    Ref<Entity> Stuck;  // what one sees while he is
    Ref<EnemySkillAction> Thanks, Besides;
    std::vector<Ref<EnemySkillAction>> Startles;  // on the left half, and on the right
    std::string LeapActionName, SitActionName, HomeActionName;
    std::string LookLeftActionName, LookRightActionName;  // when he has made up his mind, if that is so late
    std::string SitLeftActionName, SitRightActionName;    // before he leaps on to that side
    std::string ExcuseActionName;                         // instead of sitting, the first time
    std::string RollLeftActionName, RollRightActionName;  // home, for one who mustn't be taken to strike again
    std::string SorryActionName;                          // or when he has met somebody: then he goes home
    std::string DazedActionName;                          // or when he gets defenceless before he is home
    SFXParam LeapSFXParam;
    float ShadowTime = 1.2f;  // before he lands, or less if he has just landed elsewhere
    float LeapTime = 0.6f;    // likewise
    float SitTime = 0.7f;
    float FlatTime = 0.5f;    // of whom he sits on
    float DropTime = 0.2f;    // out of a leap,
    float DazedTime = 0.35f;  // and until he knows where he is
    float Springs = 0;        // what he lands on throws up who stands next to it: so much of a skill's rest is over
    float StuckBlows = 1;     // how often each counts on his shields while he is stuck
    double _began = 0;        // the row, on the game's clock
    std::size_t _leap = 0;    // of it
    LeapingFigure::Stand _stand;
    bool _isSorry = false;
    Scoped _spared, _stuck;  // his last shield; and so he is off his balance
    SerialSubscription _thanks, _besides, _givesIn, _settles;
    SerialSubscription _startled;
    bool _areStartled = false;
    int _met = 0;  // since they ran instead of him
    Subject<Unit> _forgets;
};

FIELDS(PounceAction, BASE(LineAttackAction), _figure, _aim, Stuck, Thanks, Besides, Startles, LeapActionName,
       SitActionName, HomeActionName, LookLeftActionName, LookRightActionName, SitLeftActionName, SitRightActionName,
       RollLeftActionName, RollRightActionName, ExcuseActionName, SorryActionName, DazedActionName, LeapSFXParam,
       ShadowTime, LeapTime, SitTime, FlatTime, DropTime, DazedTime, Springs, StuckBlows)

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

Stream<bool> PounceAction::SkillAction(const ActionParam& param, const Models::SkillData& skill)
{
    _aim.Clear();
    _leap = 0;
    const Stream<Unit> strikes = LineAttackAction::SkillAction(param, skill).ToUnit();
    return Together({strikes.TakeUntil(Stream<Unit>(_forgets)), Pounce(param.Read<LineAttackParam>().Ranges)});
}

void PounceAction::OnSent(LineAttackObject& strike, const EnemyAttackRange& range)
{
    _aim.Add(range, strike);
    ++_leap;
}

// Whoever has seen one leap of somebody who looks first can read him.
bool PounceAction::IsKnown() const
{
    return LineAttackAction::IsKnown() || (_aim.LooksBefore() > 0 && KnownTime > 0 && _leap > 0);
}

// ---- A row of leaps ----

Flow<Unit> PounceAction::Pounce(std::vector<EnemyAttackRange> ranges)
{
    if (ranges.size() == 1 && ranges.front().Width == 0) {
        co_await LeaveItToThem(ranges.front());
        co_return;
    }
    const Scoped end(Subscription::Of([this] { End(); }));
    _began = Time().game;
    const Scoped met(MindWhomHeMeets());
    const Scoped tempting = Tempt();
    const int life = RunCoordinator::Instance().Hp.Value();
    _figure.Begin(View()->Get<engine::WorldFigure>());
    _stand = {};
    _isSorry = false;
    float landed = 0;
    for (_leap = 0; _leap < _aim.Count(); ++_leap) {
        if (!co_await LeapOn(landed)) break;
        landed = Landing(_aim.At(_leap));
    }
    if (IsOver()) co_return;
    if (IsDefenceless() || _isSorry) Forget(_leap);
    if (_leap == 0) co_return;
    const float missed = ranges.back().Time - ranges[_leap - 1].Time;
    co_await SitAndGoHome();
    if (_isSorry && RunCoordinator::Instance().Players().size() > 1) {
        co_await Pass(missed, {});  // the others may still see him leap
    }
    if (_areStartled) co_await WaitForThem(life);
}

// His shields stay as well, for whoever wants to strike on.
Scoped PounceAction::Tempt() const
{
    const auto boss = Parent().Get<BossCustomizableBehaviour>();
    return StuckBlows > 1 && boss ? boss->Shields().StayPut() : Scoped();
}

// Since he has landed the last time. False: he has given it up.
Flow<bool> PounceAction::LeapOn(float landed)
{
    const float seconds = Landing(_aim.At(_leap)) - landed;
    const float red = Times().StartHitTime - MarkAfter(Times().StartAoETime, Times().StartHitTime);
    const bool looks = _aim.LooksBefore() > 0;
    const float shown = looks ? std::max(red, LeapTime) : std::clamp(seconds, LeapTime, ShadowTime);
    const float chosen = looks ? std::min(seconds, _aim.LooksBefore()) : shown;
    if (!co_await WaitToLeap(seconds - chosen)) co_return false;
    const auto ground = _aim.Choose(_leap, LaneMovement());
    if (!ground) co_return false;
    if (looks) Look(*ground);
    const Scoped telling(ShowGround(*ground, chosen - shown, shown, red).Subscribe([](Unit) {}));
    if (!co_await WaitToLeap(chosen - LeapTime)) co_return false;
    GetLoose();
    PlayAttackSFX(LeapSFXParam);
    View()->PlayAction(LeapActionName, 1);
    const auto to = _figure.StandOn(*ground);
    HoldLastShield(true);
    const bool hasLanded = co_await Leap(to, LeapTime, true);
    if (hasLanded) {
        Land(*ground);
    } else if (!IsOver()) {
        HoldLastShield(false);
        Forget(_leap++);
        co_await Drop(to.at.y);
    }
    co_return hasLanded;
}

void PounceAction::Look(const CourseArea& ground) const
{
    View()->PlayAction(ground.center.x < 0 ? LookLeftActionName : LookRightActionName, 1);
}

// Nobody rushes at him before his last leap, and then one sees first where he lies, or hears that he is sorry.
void PounceAction::HoldLastShield(bool does)
{
    const auto boss = does && StuckBlows > 1 ? Parent().Get<BossCustomizableBehaviour>() : nullptr;
    _spared = boss ? boss->Shields().SpareLast() : Scoped();
}

Flow<Unit> PounceAction::ShowGround(CourseArea ground, float after, float seconds, float red)
{
    if (after > 0 && !co_await Pass(after, {}, true)) co_return;
    _aim.Show(ground, seconds, red);
    if (TimesDone() == 1 && _leap == 0) _aim.ShowFreeWay(ground);
}

Flow<Unit> PounceAction::SitAndGoHome()
{
    constexpr float unaware = 0.35f;  // he has come down on somebody, and feels it now
    const float sits = IsExcused() ? 1.5f * SitTime : SitTime;
    bool isWell = co_await Pass(unaware, {}, true);
    if (isWell && _isSorry) View()->PlayAction(SorryActionName, 1);
    isWell = isWell && co_await Pass(sits - unaware, {}, true);
    if (!isWell) {
        if (IsOver()) co_return;
        View()->PlayAction(DazedActionName, 1);
        if (!co_await Pass(DazedTime, {})) co_return;
    }
    GetLoose();
    if (co_await GoHome()) View()->PlayAction(HomeActionName, -1);
}

Flow<bool> PounceAction::GoHome()
{
    constexpr float back = 0.7f;  // nobody waits for that
    const auto& rolls = _stand.at.x > 0 ? RollLeftActionName : RollRightActionName;
    View()->PlayAction(rolls.empty() ? LeapActionName : rolls, 1);
    if (rolls.empty()) co_return co_await Leap({}, std::min(LeapTime, back), false);
    co_return co_await Pass(back, [this](float share) { _figure.Roll(_stand, {}, share); });
}

// Whoever has just got defenceless hurries home.
Flow<bool> PounceAction::Leap(LeapingFigure::Stand to, float seconds, bool minds)
{
    constexpr float hurry = 0.6f;
    return Pass(
        IsDefenceless() ? hurry * seconds : seconds, [=, this](float share) { _figure.Fly(_stand, to, share); }, minds);
}

// Out of the air, onto whatever is below him.
Flow<Unit> PounceAction::Drop(float ground)
{
    const auto from = _figure.Now();
    _stand = {{from.at.x, ground, from.at.z}, from.size};
    if (co_await Pass(DropTime, [=, this](float share) { _figure.Drop(from, _stand, share); })) _figure.Land();
}

void PounceAction::Forget(std::size_t first)
{
    if (first >= _aim.Count()) return;
    _aim.Forget(first);
    if (first == 0) View()->PlayAction(HomeActionName, -1);
    _forgets.OnNext();
}

void PounceAction::End()
{
    _startled.Clear();
    _givesIn.Clear();
    _settles.Clear();
    HoldLastShield(false);
    GetLoose();
    _figure.GoHome();
    _aim.Forget(0);  // somebody has called him off: nothing comes down there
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
    const auto wants = [this] { return !IsDefenceless() && !_isSorry; };
    for (float elapsed = 0; elapsed < seconds; elapsed += physicsStep) {
        co_await EveryPhysicsStep();
        if (IsOver() || !wants()) co_return false;
    }
    co_return wants();
}

bool PounceAction::IsDefenceless() const
{
    const auto boss = Parent().Get<BossCustomizableBehaviour>();
    return boss && boss->Shields().AreDefenceless();
}

// ---- What comes of a landing ----

void PounceAction::Land(const CourseArea& ground)
{
    _aim.Hide();
    _figure.Land();
    _stand = _figure.Now();
    Spring(ground);
    BeStuck(ground);
    const auto settle = [this, isLast = IsLast()] { HoldLastShield(!isLast || _isSorry); };
    _settles = After(SeenTime, settle).Subscribe([](Unit) {});
    View()->PlayAction(Sitting(), 1);
    if (!IsLast()) return;
    const bool isMissed = IsBeside(RunCoordinator::Instance().MyPlayer().Get(), ground);
    if (isMissed) AddBesides();
    const auto& struck = _aim.At(_leap);
    if (!IsDefenceless() && WillStartle(struck)) Send(!IsLeft(struck));
    if (isMissed && !_areStartled) Thank();
}

// He shows already which half of the road is next, also if it is the one where he sits, and also for those whom he
// startles.
const std::string& PounceAction::Sitting() const
{
    if (!IsLast()) {
        const auto next = AreaOf(_aim.At(_leap + 1), LaneMovement());
        if (!next || next->center.x == 0) return SitActionName;
        return next->center.x < 0 ? SitLeftActionName : SitRightActionName;
    }
    if (IsExcused()) return ExcuseActionName;
    const auto& struck = _aim.At(_leap);
    if (!WillStartle(struck) || IsDefenceless()) return SitActionName;
    return IsLeft(struck) ? SitRightActionName : SitLeftActionName;
}

Subscription PounceAction::MindWhomHeMeets()
{
    return RunCoordinator::Instance().Events.DamageEvent.Subscribe(
        [=, this](const InGameEvents::DamageEventParam& hit) {
            constexpr double about = 0.2;
            const auto isHis = [&](const EnemyAttackRange& range) {
                const auto ground = AreaOf(range, LaneMovement());
                const double since = Time().game - _began - Landing(range);
                return ground && std::abs(since) < about && !IsBeside(hit.Sender, *ground);
            };
            if (hit.Damage > 0 && hit.Sender && std::ranges::any_of(_aim.Ranges(), isHis)) Meet(*hit.Sender);
        });
}

// Nobody is beaten twice for one mistake.
void PounceAction::Meet(PlayerController& party)
{
    party.CurrentCharacter().Weight().Flatten(FlatTime);
    ++_met;
    _isSorry = !SorryActionName.empty();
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

void PounceAction::BeStuck(const CourseArea& struck)
{
    const auto boss = Parent().Get<BossCustomizableBehaviour>();
    if (StuckBlows <= 1 || !boss || IsDefenceless()) return;
    if (!IsBeside(RunCoordinator::Instance().MyPlayer().Get(), struck)) return;
    // The next one hangs from him on the lane beside him, the others on his own: what one wants to strike is him.
    boss->Shields().HangFrom(struck.center.x < 0 ? std::vector{2, 1, 0, 3} : std::vector{1, 2, 3, 0});
    _stuck = boss->Shields().BeOffBalance(StuckBlows);
    const auto giveIn = [boss] {
        if (boss->IsAtLeast()) boss->GiveIn();
    };
    _givesIn = After(SeenTime, giveIn).Subscribe([](Unit) {});
    if (!Stuck) return;
    constexpr float outmost = 0.6f;  // where it can be read
    const Vector3& at = struck.center;
    Stuck->place.SetWorldPosition({std::clamp(at.x, -outmost, outmost), at.y, at.z});
    Stuck->SetActive(true);
}

void PounceAction::GetLoose()
{
    _stuck = {};
    if (Stuck) Stuck->SetActive(false);
}

void PounceAction::Thank()
{
    if (IsOther(Thanks)) _thanks = Perform(*Thanks).Subscribe([](bool) {});
}

void PounceAction::AddBesides()
{
    const auto boss = Parent().Get<BossCustomizableBehaviour>();
    if (!IsOther(Besides) || !boss || IsDefenceless() || !(boss->IsInsanity() || TimesDone() > 1)) return;
    _besides = Perform(*Besides).Subscribe([](bool) {});
}

// ---- Whom he startles ----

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

bool PounceAction::WillStartle(const EnemyAttackRange& struck) const
{
    return TimesDone() > 1 && Startles.size() == 2 && struck.Width <= Half;
}

void PounceAction::Send(bool isLeft)
{
    _areStartled = true;
    _startled = Perform(*Startles[isLeft ? 0 : 1]).Finally([this] { _areStartled = false; }).Subscribe([](bool) {});
}

}
