#include <algorithm>
#include <cmath>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

struct Stop {
    std::int16_t Lane = 0;  // of players' lanes, or Above
    bool IsMeant = true;    // or he thinks better of it,
    bool IsPassed = false;  // or has only whirled past
    bool IsLate = false;    // what he thinks better of, only when everybody believes him
    bool IsFar = false;     // it takes more than a step from where who follows him stands
    bool IsTurned = false;  // his tail shows it
};
void Write(net::Writer& writer, const Stop& stop)
{
    writer.Int16(stop.Lane);
    writer.Bool(stop.IsMeant);
    writer.Bool(stop.IsPassed);
    writer.Bool(stop.IsLate);
    writer.Bool(stop.IsFar);
    writer.Bool(stop.IsTurned);
}
void Read(net::Reader& reader, Stop& stop)
{
    stop.Lane = reader.Int16();
    stop.IsMeant = reader.Bool();
    stop.IsPassed = reader.Bool();
    stop.IsLate = reader.Bool();
    stop.IsFar = reader.Bool();
    stop.IsTurned = reader.Bool();
}

struct PointParam {
    std::vector<Stop> Stops;
};
void Write(net::Writer& writer, const PointParam& param) { WriteAll(writer, param.Stops); }
void Read(net::Reader& reader, PointParam& param) { ReadAll(reader, param.Stops); }

constexpr char Doubt = '?', Late_Doubt = ',', Whirl = '~', Sky = '^', Head = '>', Tail = '<';
constexpr std::int16_t Above = -1;

}

// キタムキ points at a lane, and all others are struck. Whoever has followed him to the end gets what the action under
// Thanks gives. Each time that he does it he makes more of it. Only the first time something else shows the lane as
// well: then one knows him, and reads his arrow. A rush may turn him round: from then on its tail shows the lane, and
// that, too, is shown once.
class PointAction final : public LineAttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    void SkillInitialize() override;
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    int NextLane(int settled, int pointed, bool isMeant) const;
    Flow<bool> Point(PointParam param, Models::SkillData skill);
    std::vector<EnemyAttackRange> AllBut(int lane) const;
    void Say(const std::vector<Ref<Entity>>& sayings, std::size_t stop, bool isLeft) const;
    void ShowLanes(int lane) const;
    void ShowOn(const Ref<Entity>& thing, int lane) const;
    void Hide() const;
    bool IsThere(int lane) const;

    // One for each time, and then any of the later ones. He stops for each sign: "!" means it, after "?" he turns on,
    // after "," as well, but later than one expects, "~" he has only whirled past, and "^" is no lane at all: then
    // comes the action under Skyward.
    std::vector<std::string> Orders{"!"};
    // Once he has shown the best of his madness, each time: with ">" and "<" he means it as well, and it is his arrow's
    // head or its tail, whichever way he was turned.
    std::string LastOrder;
    std::string RageOrder;             // in his rage, if that is to be short
    std::string TurnActionName;        // from one lane to another; as to ActionName, the lane's number is added
    Ref<Entity> Here;                  // what one sees where he points,
    std::vector<Ref<Entity>> Others;   // on the other lanes, one for each lane there is,
    std::vector<Ref<Entity>> Tips;     // of his arrow, before whoever runs there, likewise,
    std::vector<Ref<Entity>> Sayings;  // and beside his head, one for each stop,
    Ref<Entity> Muttering;             // or while he whirls
    // Once a rush has turned him round: his motions' names begin so, and instead of Tips and Sayings come these.
    std::string TurnedName;
    std::vector<Ref<Entity>> Tails, TurnedSayings;
    Ref<EnemySkillAction> Thanks, Skyward;
    float PointTime = 0.85f;  // until he has come to rest,
    float TurnTime = 0.3f;    // also the next times
    float ReadTime = 0.55f;   // for who has to find out first
    float DoubtTime = 0.6f;
    float LateTime = 1;       // likewise, when one believes him already
    float HoldTime = 0.6f;    // longer, when he is late
    float FarTime = 0.3f;     // later, when it takes a second step
    float SwingHaste = 0;     // sooner, when he swings on from where he has just struck
    float SwingTime = 0;      // for who reads where, before the ground tells of it
    float StrikeTime = 1.2f;  // when one has to be there
    float RestTime = 0.4f;
    float Ahead = 3;       // of the party
    float Beside = 3.55f;  // his head
    SerialSubscription _thanks;
    bool _isTurned = false;
    bool _hasShownTail = false;
};

FIELDS(PointAction, BASE(LineAttackAction), Orders, LastOrder, RageOrder, TurnActionName, Here, Others, Tips, Sayings,
       Muttering, TurnedName, Tails, TurnedSayings, Thanks, Skyward, PointTime, TurnTime, ReadTime, DoubtTime, LateTime,
       HoldTime, FarTime, SwingHaste, SwingTime, StrikeTime, RestTime, Ahead, Beside)

void PointAction::SkillInitialize()
{
    LineAttackAction::SkillInitialize();
    if (TurnedName.empty()) return;
    RunCoordinator::Instance().Events.EndRushAttack.Subscribe([this](Unit) { _isTurned = true; }).AddTo(this);
}

// Never where he has just pointed, nor where whoever hasn't believed him stands still.
ParamCreator PointAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const bool isLast = !LastOrder.empty() && boss && boss->Tricks().HasOpenedMad();
        const bool rages = !RageOrder.empty() && boss && boss->CurrentState().Value() == BehaviourState::Anger;
        const auto& order = rages    ? RageOrder
                            : isLast ? LastOrder
                                     : Orders[static_cast<std::size_t>(NextWay(static_cast<int>(Orders.size())))];
        const auto party = RunCoordinator::Instance().MyPlayer();
        int settled = party ? party->CurrentLaneIndex() : 0, pointed = settled;
        PointParam param;
        for (const char sign : order) {
            if (sign == Sky) {
                param.Stops.push_back({.Lane = Above});
                continue;
            }
            const int from = pointed;
            const bool isMeant = sign != Doubt && sign != Late_Doubt && sign != Whirl;
            pointed = NextLane(settled, pointed, isMeant);
            if (isMeant) settled = pointed;
            param.Stops.push_back({static_cast<std::int16_t>(pointed), isMeant, sign == Whirl, sign == Late_Doubt,
                                   std::abs(pointed - from) > 1, sign == Tail || (_isTurned && sign != Head)});
        }
        return ActionParam::Of(param);
    };
}

// A step from where he has just pointed, if there is such a lane. What he doesn't mean leaves one for the next step.
// The first time nobody has far to go, wherever he has run meanwhile.
int PointAction::NextLane(int settled, int pointed, bool isMeant) const
{
    const int count = PlayerLaneCount(LaneMovement());
    std::vector<int> near, far;
    for (int lane = 0; lane < count; ++lane) {
        if (lane == settled || lane == pointed) continue;
        constexpr int farthest = 2;
        if (TimesDone() == 0 && std::max(lane, count - 1 - lane) > farthest) continue;
        const bool isEdge = lane == 0 || lane == count - 1, isDeadEnd = isEdge && std::abs(lane - settled) == 1;
        const bool isFar = std::abs(lane - pointed) > 1 || (isDeadEnd && !isMeant);
        (isFar ? far : near).push_back(lane);
    }
    const auto& lanes = near.empty() ? far : near;
    return lanes.empty() ? settled
                         : lanes[static_cast<std::size_t>(SharedRandom().Range(0, static_cast<int>(lanes.size())))];
}

Stream<bool> PointAction::SkillAction(const ActionParam& param, const Models::SkillData& skill)
{
    return Point(param.Read<PointParam>(), skill);
}

Flow<bool> PointAction::Point(PointParam way, Models::SkillData skill)
{
    const auto& stops = way.Stops;
    const Scoped end(Subscription::Of([this] { Hide(); }));
    const bool isFirstTail = !_hasShownTail;
    _hasShownTail |= std::ranges::any_of(stops, &Stop::IsTurned);
    std::size_t said = 0;
    for (std::size_t i = 0; i < stops.size(); ++i) {
        const int lane = stops[i].Lane;
        if (lane == Above) {
            Hide();
            if (IsOther(Skyward)) co_await Perform(*Skyward);
            continue;
        }
        const bool isTurned = stops[i].IsTurned;
        const auto& ends = isTurned ? Tails : Tips;
        PlayAttackSFX(ActionSFXParam);
        View()->PlayAction(
            Format("{0}{1}{2}", isTurned ? TurnedName : "", i == 0 ? ActionName : TurnActionName, lane + 1), 1);
        co_await Timer(i == 0 ? PointTime : TurnTime);
        if (stops[i].IsPassed) {
            if (Muttering) Muttering->SetActive(true);
            continue;
        }
        if (Muttering) Muttering->SetActive(false);
        const bool isLeft = 2 * lane < PlayerLaneCount(LaneMovement());
        Say(isTurned ? TurnedSayings : Sayings, said++, isLeft != isTurned);
        if (const auto end = static_cast<std::size_t>(lane); end < ends.size()) {
            ends[end]->SetActive(true);
            if (const auto sign = ends[end]->Find("Heavy")) sign->SetActive(IsHeavy(skill, Enemy()));
        }
        if (stops[i].IsMeant && (TimesDone() == 1 || (isTurned && isFirstTail))) ShowLanes(lane);
        if (!stops[i].IsMeant) {
            co_await Timer((i == 0 ? DoubtTime : LateTime) + (stops[i].IsLate ? HoldTime : 0));
            Hide();
            continue;
        }
        if (i == 0) co_await Timer(ReadTime);
        const bool swingsOn =
            TimesDone() > 1 && i > 0 && stops[i - 1].IsMeant && !stops[i - 1].IsPassed && !stops[i].IsFar;
        const float haste = swingsOn ? SwingHaste : stops[i].IsFar ? -FarTime : 0;
        if (swingsOn) co_await Timer(SwingTime);
        auto param = CreateParam(AllBut(lane)).Read<LineAttackParam>();
        param.StartHitTime -= haste;
        param.StartEffectTime -= haste;
        co_await LineAttackAction::SkillAction(ActionParam::Of(param), skill);
        co_await Timer(StrikeTime - haste);
        if (i + 1 == stops.size() && IsThere(lane) && IsOther(Thanks))
            _thanks = Perform(*Thanks).Subscribe([](bool) {});
        if (i + 1 == stops.size() || stops[i + 1].Lane != Above) co_await Timer(RestTime);
        Hide();
    }
    co_return true;
}

std::vector<EnemyAttackRange> PointAction::AllBut(int lane) const
{
    std::vector<EnemyAttackRange> ranges;
    for (int other = 0; other < PlayerLaneCount(LaneMovement()); ++other) {
        const auto offset = other == lane ? std::nullopt : LaneOffsetTo(other, LaneMovement());
        if (offset)
            ranges.push_back({.LaneOffset = *offset, .LineOffset = 2, .Depth = 5});  // all around who strikes him
    }
    return ranges;
}

void PointAction::ShowLanes(int lane) const
{
    ShowOn(Here, lane);
    for (std::size_t i = 0; i < Others.size(); ++i) {
        if (static_cast<int>(i) != lane) ShowOn(Others[i], static_cast<int>(i));
    }
}

// On the side from which he has turned away.
void PointAction::Say(const std::vector<Ref<Entity>>& sayings, std::size_t stop, bool isLeft) const
{
    if (sayings.empty()) return;
    auto& saying = *sayings[std::min(stop, sayings.size() - 1)];
    saying.place.position.x = isLeft ? Beside : -Beside;
    saying.Get<WorldSprite>()->Flip = isLeft;
    saying.SetActive(true);
}

void PointAction::ShowOn(const Ref<Entity>& thing, int lane) const
{
    if (!thing) return;
    const float ahead = RunCoordinator::Instance().BasePosition() + Ahead;
    const auto spot = SpotOnLane(LaneMovement(), ahead, static_cast<float>(lane));
    if (!spot) return;
    thing->place.SetWorldPosition(*spot);
    thing->SetActive(true);
}

void PointAction::Hide() const
{
    for (const auto& thing : {Here, Muttering}) {
        if (thing) thing->SetActive(false);
    }
    for (const auto* things : {&Others, &Tips, &Sayings, &Tails, &TurnedSayings}) {
        for (const auto& thing : *things) {
            if (thing) thing->SetActive(false);
        }
    }
}

bool PointAction::IsThere(int lane) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    return party && party->CurrentLaneIndex() == lane;
}

}
