#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/shine_action.h"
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
};
void Write(net::Writer& writer, const WanderParam& param)
{
    WriteAll(writer, param.Way);
    writer.Bool(param.Dithers);
}
void Read(net::Reader& reader, WanderParam& param)
{
    ReadAll(reader, param.Way);
    param.Dithers = reader.Bool();
}

}

// Something goes over the lanes, and who watches it knows what comes. Either it is his light: it goes from lane to
// lane, somebody walks along with it, and at each stop all other lanes are struck. Or he himself is below the road, and
// only what juts out tells where he comes up.
//
// Each walk of a fight goes further than the one before, and whoever stayed in the light all the way gets something.
class WanderAction final : public LineAttackAction {
private:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] {
            const int walk = Guide ? 0 : Lamp()->walks++;
            const auto stops = std::min<int>(Stops + walk, std::max(Stops, MostStops));
            return ActionParam::Of(WanderParam{DrawWay(stops), Doubt && walk >= 2});
        };
    }
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override;

    std::vector<EnemyAttackRange> DrawWay(int stops) const;
    std::vector<EnemyAttackRange> Struck(const std::vector<EnemyAttackRange>& way) const;
    Flow<Unit> Wander(WanderParam param);
    void Show(const WanderParam& param, float since);
    bool IsAlong(const EnemyAttackRange& stop) const;
    Ref<ShineAction> Lamp() const { return Enemy().Self().GetInChildren<ShineAction>(); }
    void Sink(float share);
    void End();

    Ref<Entity> Guide;  // what juts out; none: his light goes
    Ref<Entity> Dark;   // is there meanwhile
    Ref<Entity> Doubt;  // and this while it dithers, as it does from the third walk on
    Ref<EnemySkillAction> Thanks;
    std::int16_t Stops = 3;
    std::int16_t MostStops = 0;  // of later walks: each has one more
    std::int16_t Aside = 0;      // lanes from the party to where its light begins
    std::int16_t Width = 1;      // lanes on which it stops
    float StopTime = 1.7f;       // from one to the next,
    float GlideTime = 0.5f;      // and how much of that it is on its way
    float StayTime = 1.9f;       // since it set out for the last one
    float EndTime = 1.9f;        // until he is himself again
    float Ahead = 1.5f;          // of the party
    float Depth = 0;             // to which he dives
    Ref<ShineAction> _lamp;
    Ref<MotionControllerBase> _body;
    Ref<Entity> _aura;  // it doesn't dive
    SerialSubscription _thanks;
};

FIELDS(WanderAction, BASE(LineAttackAction), Guide, Dark, Doubt, Thanks, Stops, MostStops, Aside, Width, StopTime,
       GlideTime, StayTime, EndTime, Ahead, Depth)

Stream<bool> WanderAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<WanderParam>();
    if (param.Way.empty()) return Return(true);
    const auto strikes = LineAttackAction::SkillAction(CreateParam(Struck(param.Way)), skill).ToUnit();
    return Together({strikes, Wander(param)});
}

// His light begins with somebody and never leaves him more than one lane behind; who looks for somebody ends there.
std::vector<EnemyAttackRange> WanderAction::DrawWay(int stops) const
{
    const int last = PlayerLaneCount(LaneMovement()) - Width;
    if (last < 0) return {};
    auto& random = SharedRandom();
    const auto party = RunCoordinator::Instance().MyPlayer();
    const int home = Clamp(party ? party->CurrentLaneIndex() - (Width > 1 ? random.Range(0, Width) : 0) : 0, 0, last);
    const auto beside = [&](int from, int by) {
        const int side = random.Range(0, 2) == 0 ? by : -by;
        return Clamp(from + side, 0, last) == from ? Clamp(from - side, 0, last) : Clamp(from + side, 0, last);
    };
    std::vector<int> lanes{Aside > 0 ? beside(home, Aside) : home};
    while (static_cast<int>(lanes.size()) < stops) lanes.push_back(beside(lanes.back(), 1));
    if (Guide) std::ranges::reverse(lanes);
    std::vector<EnemyAttackRange> way;
    for (const int lane : lanes) {
        const auto offset = LaneOffsetTo(lane, LaneMovement());
        if (!offset) return {};
        const float time = StopTime * static_cast<float>(way.size());
        way.push_back({.LaneOffset = *offset, .LineOffset = 1, .Width = Width, .Depth = 3, .Time = time});
    }
    return way;
}

std::vector<EnemyAttackRange> WanderAction::Struck(const std::vector<EnemyAttackRange>& way) const
{
    if (Guide) return {way.back()};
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
    _body = View();
    _aura = Enemy().Self().Find("AuraParent");
    const Scoped end(Subscription::Of([this] { End(); }));
    _lamp->PutOut();
    if (Dark) Dark->SetActive(true);
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    const float all = way.back().Time + EndTime;
    std::size_t accompanied = 0, passed = 0;
    for (float since = 0; since < all; since += Time().delta) {
        Show(param, since);
        if (passed < way.size() && since >= way[passed].Time + Times().StartHitTime) {
            accompanied += IsAlong(way[passed++]);
        }
        constexpr float dive = 0.4f;
        Sink(std::min(since, all - since) / dive);
        co_await NextFrame();
    }
    const bool isThankful = Thanks && Thanks.Get() != this && accompanied == way.size();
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
    const float away = gone < ditheringFor ? wrong * std::sin(std::numbers::pi_v<float> * gone / ditheringFor) : 0;
    const auto from = static_cast<float>(before.LaneOffset), to = static_cast<float>(stop.LaneOffset);
    const float lane = Lerp(from, to, share) - away * (to - from) + static_cast<float>(Width - 1) / 2;
    if (Doubt) Doubt->SetActive(gone < ditheringFor && &stop != &way.front());
    const bool isThere = since < way.back().Time + StayTime;
    if (!Guide) return isThere ? _lamp->Shine(lane) : _lamp->PutOut();
    Guide->SetActive(isThere);
    const auto spot = SpotBetween(LaneMovement(), RunCoordinator::Instance().BasePosition() + Ahead, lane);
    if (spot) Guide->place.SetWorldPosition(*spot);
}

void WanderAction::Sink(float share)
{
    if (Depth <= 0) return;
    if (_body) _body->Place().position.y = -Depth * Eased(Ease::InOutSine, Clamp01(share));
    if (_aura) _aura->SetActive(share <= 0);
}

// Also when he is interrupted, and when he himself is gone before his walk is.
void WanderAction::End()
{
    Sink(0);
    if (_lamp) _lamp->PutOut();
    if (Dark) Dark->SetActive(false);
    for (const auto& seen : {Guide, Doubt}) {
        if (seen) seen->SetActive(false);
    }
}

}
