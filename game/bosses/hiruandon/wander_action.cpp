#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/bosses/hiruandon/shine_action.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

struct WanderParam {
    std::vector<EnemyAttackRange> Way;  // where it stops, and when it sets out for there
    bool Dithers = false;               // it first sets out for the wrong side
    float Sooner = 0;                   // seconds by which everything comes earlier at each stop
};
void Write(net::Writer& writer, const WanderParam& param)
{
    WriteAll(writer, param.Way);
    writer.Bool(param.Dithers);
    writer.Float(param.Sooner);
}
void Read(net::Reader& reader, WanderParam& param)
{
    ReadAll(reader, param.Way);
    param.Dithers = reader.Bool();
    param.Sooner = net::ReadSound(reader);
}

}

// The light of ヒルアンドン goes from lane to lane, somebody walks along with it, and at each stop all other lanes are
// struck. Whoever stayed in it all the way gets something.
//
// Every other walk of a fight hurries and may skip a lane; in between he isn't sure of the way.
class WanderAction final : public LineAttackAction {
private:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] {
            const int walk = Lamp()->walks++;
            const bool hurries = walk % 2 == 1, isFirst = walk == 0;
            const float sooner = hurries ? Hurry : 0;
            const auto way = DrawWay(std::max<int>(Aside, isFirst ? 0 : 1), hurries ? 2 : 1, StopTime - sooner);
            return ActionParam::Of(WanderParam{way, Doubt && !isFirst && !hurries, sooner});
        };
    }
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override;

    std::vector<EnemyAttackRange> DrawWay(int aside, int furthest, float stopTime) const;
    std::vector<EnemyAttackRange> Struck(const std::vector<EnemyAttackRange>& way) const;
    Flow<Unit> Wander(WanderParam param);
    void Show(const WanderParam& param, float since);
    bool IsAlong(const EnemyAttackRange& stop) const;
    Ref<ShineAction> Lamp() const { return Enemy().Self().GetInChildren<ShineAction>(); }
    void End();

    Ref<Entity> Dark;   // is there meanwhile
    Ref<Entity> Doubt;  // and this while he isn't sure
    Ref<EnemySkillAction> Thanks;
    std::int16_t Stops = 2;
    std::int16_t Aside = 0;  // lanes from the party to where his light begins
    float StopTime = 1.7f;   // from one to the next,
    float GlideTime = 0.5f;  // and how much of that it is on its way
    float StayTime = 1.9f;   // since it set out for the last one
    float EndTime = 1.9f;    // until he is himself again
    float Hurry = 0.3f;      // seconds that he saves at each stop
    Ref<ShineAction> _lamp;
    SerialSubscription _thanks;
};

FIELDS(WanderAction, BASE(LineAttackAction), Dark, Doubt, Thanks, Stops, Aside, StopTime, GlideTime, StayTime, EndTime,
       Hurry)

Stream<bool> WanderAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<WanderParam>();
    if (param.Way.empty()) return Return(true);
    auto strikes = CreateParam(Struck(param.Way)).Read<LineAttackParam>();
    for (auto* time : {&strikes.StartEffectTime, &strikes.StartAoETime, &strikes.StartHitTime}) {
        *time = std::max(0.0f, *time - param.Sooner);
    }
    return Together({LineAttackAction::SkillAction(ActionParam::Of(strikes), skill).ToUnit(), Wander(param)});
}

// The first of all begins with somebody, later ones beside him.
std::vector<EnemyAttackRange> WanderAction::DrawWay(int aside, int furthest, float stopTime) const
{
    const int last = PlayerLaneCount(LaneMovement()) - 1;
    if (last < 0) return {};
    auto& random = SharedRandom();
    const auto party = RunCoordinator::Instance().MyPlayer();
    const int home = Clamp(party ? party->CurrentLaneIndex() : 0, 0, last);
    const auto beside = [&](int from, int by) {
        const int side = random.Range(0, 2) == 0 ? by : -by;
        return Clamp(from + side, 0, last) == from ? Clamp(from - side, 0, last) : Clamp(from + side, 0, last);
    };
    std::vector<int> lanes{aside > 0 ? beside(home, aside) : home};
    while (static_cast<int>(lanes.size()) < Stops) lanes.push_back(beside(lanes.back(), random.Range(1, furthest + 1)));
    std::vector<EnemyAttackRange> way;
    for (const int lane : lanes) {
        const auto offset = LaneOffsetTo(lane, LaneMovement());
        if (!offset) return {};
        const float time = stopTime * static_cast<float>(way.size());
        way.push_back({.LaneOffset = *offset, .LineOffset = 2, .Depth = 4, .Time = time});
    }
    return way;
}

std::vector<EnemyAttackRange> WanderAction::Struck(const std::vector<EnemyAttackRange>& way) const
{
    std::vector<EnemyAttackRange> struck;
    for (const auto& lit : way) {
        for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
            const auto offset = LaneOffsetTo(lane, LaneMovement());
            if (!offset || *offset == lit.LaneOffset) continue;
            struck.push_back(lit);
            struck.back().LaneOffset = *offset;
        }
    }
    return struck;
}

Flow<Unit> WanderAction::Wander(WanderParam param)
{
    const auto& way = param.Way;
    _lamp = Lamp();
    const Scoped end(Subscription::Of([this] { End(); }));
    _lamp->PutOut();
    _lamp->BeginTelling();
    if (Dark) Dark->SetActive(true);
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    const float all = way.back().Time + EndTime;
    std::size_t accompanied = 0, passed = 0;
    for (float since = 0; since < all; since += Time().delta) {
        Show(param, since);
        if (passed < way.size() && since >= way[passed].Time + Times().StartHitTime - param.Sooner) {
            accompanied += IsAlong(way[passed++]);
        }
        co_await NextFrame();
    }
    const bool isThankful = IsOther(Thanks) && accompanied == way.size();
    if (isThankful) _thanks = Thanks->Action(EnemySkillActionParam{}.Pack()).Subscribe();
}

bool WanderAction::IsAlong(const EnemyAttackRange& stop) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    return party && LaneOffsetTo(party->CurrentLaneIndex(), LaneMovement()) == stop.LaneOffset;
}

void WanderAction::Show(const WanderParam& param, float since)
{
    const auto& way = param.Way;
    const auto next = std::ranges::find_if(way, [since](const auto& stop) { return stop.Time > since; });
    const auto& stop = next == way.begin() ? *next : *std::prev(next);
    const auto& before = &stop == &way.front() ? stop : *(&stop - 1);
    constexpr float dithering = 0.5f, wrong = 0.45f;  // seconds, and lanes to the other side
    const float gone = since - stop.Time, ditheringFor = param.Dithers ? dithering : 0;
    const float share = Eased(Ease::InOutSine, Clamp01((gone - ditheringFor) / GlideTime));
    const bool dithers = gone < ditheringFor;
    const float away = dithers ? wrong * std::sin(std::numbers::pi_v<float> * gone / ditheringFor) : 0;
    const auto from = static_cast<float>(before.LaneOffset), to = static_cast<float>(stop.LaneOffset);
    if (Doubt) Doubt->SetActive(dithers && &stop != &way.front());
    if (since >= way.back().Time + StayTime) return _lamp->PutOut();
    constexpr float sooner = 0.25f;  // seconds, by which his lamp is there before the first lane lights up
    if (since < sooner) return _lamp->Swing(to);
    _lamp->Shine(Lerp(from, to, share) - away * (to - from), dithers ? from - wrong * (to - from) : to);
}

// Also when he is interrupted, and when he himself is gone before his walk is.
void WanderAction::End()
{
    if (_lamp) _lamp->PutOut();
    for (const auto& seen : {Dark, Doubt}) {
        if (seen) seen->SetActive(false);
    }
}

}
