#include <algorithm>
#include <cmath>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/actions/perform.h"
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
};
void Write(net::Writer& writer, const Stop& stop)
{
    writer.Int16(stop.Lane);
    writer.Bool(stop.IsMeant);
    writer.Bool(stop.IsPassed);
    writer.Bool(stop.IsLate);
    writer.Bool(stop.IsFar);
}
void Read(net::Reader& reader, Stop& stop)
{
    stop.Lane = reader.Int16();
    stop.IsMeant = reader.Bool();
    stop.IsPassed = reader.Bool();
    stop.IsLate = reader.Bool();
    stop.IsFar = reader.Bool();
}

struct PointParam {
    std::vector<Stop> Stops;
};
void Write(net::Writer& writer, const PointParam& param) { WriteAll(writer, param.Stops); }
void Read(net::Reader& reader, PointParam& param) { ReadAll(reader, param.Stops); }

constexpr char Doubt = '?', Late_Doubt = ',', Whirl = '~', Sky = '^';
constexpr std::int16_t Above = -1;

}

// He points at a lane, and all others are struck. Whoever has followed him to the end gets what the action under Thanks
// gives. Each time that he does it he makes more of it. Only the first time something else shows the lane as well: then
// one knows him, and reads his arrow.
class PointAction final : public LineAttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    int NextLane(int settled, int pointed) const;
    Flow<bool> Point(std::vector<Stop> stops, Models::SkillData skill);
    std::vector<EnemyAttackRange> AllBut(int lane) const;
    void Say(std::size_t stop, int lane) const;
    void ShowLanes(int lane) const;
    void ShowOn(const Ref<Entity>& thing, int lane) const;
    void Hide() const;
    bool IsThere(int lane) const;

    // One for each time, and then any of the later ones. He stops for each sign: "!" means it, after "?" he turns on,
    // after "," as well, but later than one expects, "~" he has only whirled past, and "^" is no lane at all: then
    // comes the action under Skyward.
    std::vector<std::string> Orders{"!"};
    std::string TurnActionName;        // from one lane to another; as to ActionName, the lane's number is added
    Ref<Entity> Glint;                 // what his arrow throws on the lane's ground
    Ref<Entity> Here;                  // what one sees where he points,
    std::vector<Ref<Entity>> Others;   // on the other lanes, one for each lane there is,
    std::vector<Ref<Entity>> Tips;     // of his arrow, before whoever runs there, likewise,
    std::vector<Ref<Entity>> Sayings;  // and beside his head, one for each stop,
    Ref<Entity> Muttering;             // or while he whirls
    Ref<EnemySkillAction> Thanks, Skyward;
    float PointTime = 0.85f;  // until he has come to rest,
    float TurnTime = 0.3f;    // also the next times
    float ReadTime = 0.55f;   // for who has to find out first
    float DoubtTime = 0.6f;
    float LateTime = 1;       // likewise, when one believes him already
    float HoldTime = 0.6f;    // longer, when he is late
    float FarTime = 0.3f;     // for a second step
    float SwingHaste = 0;     // sooner, when he swings on from where he has just struck
    float StrikeTime = 1.2f;  // when one has to be there
    float RestTime = 0.4f;
    float Ahead = 3;       // of the party
    float Beside = 3.55f;  // his head
    SerialSubscription _thanks;
};

FIELDS(PointAction, BASE(LineAttackAction), Orders, TurnActionName, Glint, Here, Others, Tips, Sayings, Muttering,
       Thanks, Skyward, PointTime, TurnTime, ReadTime, DoubtTime, LateTime, HoldTime, FarTime, SwingHaste, StrikeTime,
       RestTime, Ahead, Beside)

// Never where he has just pointed, nor where whoever hasn't believed him stands still.
ParamCreator PointAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        const auto all = static_cast<int>(Orders.size());
        const int next = NextWay(all);
        const auto party = RunCoordinator::Instance().MyPlayer();
        int settled = party ? party->CurrentLaneIndex() : 0, pointed = settled;
        PointParam param;
        for (const char sign : Orders[static_cast<std::size_t>(next)]) {
            if (sign == Sky) {
                param.Stops.push_back({.Lane = Above});
                continue;
            }
            const int from = pointed;
            pointed = NextLane(settled, pointed);
            const bool isMeant = sign != Doubt && sign != Late_Doubt && sign != Whirl;
            if (isMeant) settled = pointed;
            param.Stops.push_back({static_cast<std::int16_t>(pointed), isMeant, sign == Whirl, sign == Late_Doubt,
                                   std::abs(pointed - from) > 1});
        }
        return ActionParam::Of(param);
    };
}

// A step from where he has just pointed, if there is such a lane.
int PointAction::NextLane(int settled, int pointed) const
{
    std::vector<int> near, far;
    for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
        if (lane == settled || lane == pointed) continue;
        (std::abs(lane - pointed) > 1 ? far : near).push_back(lane);
    }
    const auto& lanes = near.empty() ? far : near;
    return lanes.empty() ? settled
                         : lanes[static_cast<std::size_t>(SharedRandom().Range(0, static_cast<int>(lanes.size())))];
}

Stream<bool> PointAction::SkillAction(const ActionParam& param, const Models::SkillData& skill)
{
    return Point(param.Read<PointParam>().Stops, skill);
}

Flow<bool> PointAction::Point(std::vector<Stop> stops, Models::SkillData skill)
{
    const Scoped end(Subscription::Of([this] { Hide(); }));
    std::size_t said = 0;
    for (std::size_t i = 0; i < stops.size(); ++i) {
        const int lane = stops[i].Lane;
        if (lane == Above) {
            Hide();
            if (IsOther(Skyward)) co_await Perform(*Skyward);
            continue;
        }
        PlayAttackSFX(ActionSFXParam);
        View()->PlayAction(Format("{0}{1}", i == 0 ? ActionName : TurnActionName, lane + 1), 1);
        co_await Timer(i == 0 ? PointTime : TurnTime);
        if (stops[i].IsPassed) {
            if (Muttering) Muttering->SetActive(true);
            continue;
        }
        if (Muttering) Muttering->SetActive(false);
        Say(said++, lane);
        if (const auto tip = static_cast<std::size_t>(lane); tip < Tips.size()) Tips[tip]->SetActive(true);
        TimesDone() == 1 ? ShowLanes(lane) : ShowOn(Glint, lane);
        if (!stops[i].IsMeant) {
            co_await Timer((i == 0 ? DoubtTime : LateTime) + (stops[i].IsLate ? HoldTime : 0));
            Hide();
            continue;
        }
        if (i == 0) co_await Timer(ReadTime);
        if (stops[i].IsFar) co_await Timer(FarTime);
        const bool swingsOn = i > 0 && stops[i - 1].IsMeant && !stops[i - 1].IsPassed && !stops[i].IsFar;
        const float haste = swingsOn ? SwingHaste : 0;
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
void PointAction::Say(std::size_t stop, int lane) const
{
    if (Sayings.empty()) return;
    auto& saying = *Sayings[std::min(stop, Sayings.size() - 1)];
    const bool isLeft = 2 * lane < PlayerLaneCount(LaneMovement());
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
    for (const auto& thing : {Glint, Here, Muttering}) {
        if (thing) thing->SetActive(false);
    }
    for (const auto* things : {&Others, &Tips, &Sayings}) {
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
