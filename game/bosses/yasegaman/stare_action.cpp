#include <algorithm>
#include <cmath>
#include <set>

#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/scenic.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/yasegaman/rolling_treat.h"
#include "game/data/helpers/texts.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// ---- How he looks at it ----

// The way of a look through the air, from both eyes to what they see: one thing, or one each. The hotter it gets, the
// further they look past it.
class Gaze final : public Scenic {
public:
    Gaze() { SortingOrder = 4; }  // before his face

    std::vector<Vector3> Seen;
    float Heat = 0;  // 0 to 1

    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;

private:
    void DrawLook(Scenery& scenery, Ink& ink, const Vector3& eye, const Vector3& spot) const;

    engine::Color Color{0.87f, 0.93f, 1, 1};
    float Apart = 0.8f;  // his eyes
};

FIELDS(Gaze, Color, Apart)

void Gaze::DrawMark(Scenery& scenery)
{
    const float trembling = 0.05f * Heat * std::sin(40 * static_cast<float>(std::fmod(Time().game, 100.0)));
    for (const auto& spot : Seen) scenery.Ring(spot, 0.95f + trembling, 0.12f, Color.WithAlpha(0.9f));
}

void Gaze::Draw(Scenery& scenery)
{
    constexpr float narrow = 0.3f, lean = 0.3f;  // his head goes along
    if (Seen.empty()) return;
    const auto [left, right] = std::minmax(Seen.front().x, Seen.back().x);
    const Vector3 head = ShownAt() + Vector3{lean * (left + right) / 2, 0, 0};
    Ink ink;
    for (const float side : {-1.0f, 1.0f}) {
        const auto& seen = (Seen.front().x < Seen.back().x) == (side < 0) ? Seen.front() : Seen.back();
        const float past = Seen.size() > 1 && std::abs(seen.x) > LaneWidth ? -side : side;  // the road ends there
        DrawLook(scenery, ink, head + Vector3{side * Apart / 2, 0, 0},
                 seen + Vector3{past * Lerp(narrow, LaneWidth, Heat), 0, 0});
    }
    ink.DrawTo(scenery.Paper());
}

// Short strokes run along it, as one draws a look.
void Gaze::DrawLook(Scenery& scenery, Ink& ink, const Vector3& eye, const Vector3& spot) const
{
    constexpr int strokes = 6;
    constexpr float narrow = 0.3f, wide = 0.7f, speed = 1.6f, length = 0.5f, thick = 0.09f;
    constexpr engine::Color dark = engine::Color::FromBytes(0x22, 0x30, 0x4F);
    const auto run = static_cast<float>(std::fmod(speed * Time().game, 1.0));
    const Vector3 half{Lerp(narrow, wide, Heat), 0, 0};
    ink.Area({scenery.Eye()(eye).at, scenery.Eye()(spot - half).at, scenery.Eye()(spot + half).at},
             Color.WithAlpha(Lerp(0.4f, 0.75f, Heat)));
    for (int i = 0; i < strokes; ++i) {
        const float from = (static_cast<float>(i) + run) / strokes, to = std::min(1.0f, from + length / strokes);
        const auto begin = scenery.Eye()(Lerp(eye, spot, from)), end = scenery.Eye()(Lerp(eye, spot, to));
        ink.Line({{begin.at, thick * begin.scale, dark}, {end.at, thick * end.scale, dark}});
    }
}

// ---- Who looks ----

namespace {

struct StareParam {
    std::int16_t Route = 0;
};
void Write(net::Writer& writer, const StareParam& param) { writer.Int16(param.Route); }
void Read(net::Reader& reader, StareParam& param) { param.Route = reader.Int16(); }

// Of where they rest the lanes at their sides, but none on which one of them lies.
std::vector<int> Beside(const std::vector<std::string>& routes)
{
    std::set<int> lanes;
    for (const auto& route : routes) lanes.insert({route.back() - '0' - 1, route.back() - '0' + 1});
    for (const auto& route : routes) lanes.erase(route.back() - '0');
    return {lanes.begin(), lanes.end()};
}

}

// Something good rolls over the lanes, and ヤセガマン, who is always hungry, can't take his eyes off it. Where it comes
// to rest he stares until the lanes beside it are hot: its own he would never burn. Whoever takes it gives him
// something else to think of.
class StareAction final : public AttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    Flow<bool> Stare(std::vector<std::string> routes, Models::SkillData skill);
    std::vector<Vector3> WayOf(const std::string& route) const;

    // Of players' lanes, each a digit; on the last it rests. For two at once with a comma between, equally long.
    std::vector<std::string> Routes;
    std::string LookActionName;  // to which the lane's digit is added, or of two both
    std::string TakenActionName;
    std::string LostActionName;  // it has rolled away, and nobody has taken it
    Ref<Entity> SpawnPoint;
    Ref<Orvane::Gaze> Gaze;
    Ref<LaneAttackAction> Blow;
    float ServeTime = 0.4f;  // from the motion until it rolls
    float HopTime = 0.55f;   // from one lane to the next
    float HeatTime = 0.7f;   // from its rest to the blow
    SFXParam StareSFXParam;
};

FIELDS(StareAction, BASE(AttackAction), Routes, LookActionName, TakenActionName, LostActionName, SpawnPoint, Gaze, Blow,
       ServeTime, HopTime, HeatTime, StareSFXParam)

ParamCreator StareAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        const auto route = SharedRandom().Range(0, static_cast<std::int32_t>(Routes.size()));
        return ActionParam::Of(StareParam{static_cast<std::int16_t>(route)});
    };
}

Stream<bool> StareAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto route = static_cast<std::size_t>(bytes.Read<StareParam>().Route);
    if (route >= Routes.size() || Routes[route].empty()) return Return(false);
    return Stare(Split(Routes[route], ","), skill);
}

// From his hand over the lanes, nearer with each hop, until it lies right before the party.
std::vector<Vector3> StareAction::WayOf(const std::string& route) const
{
    constexpr float first = 6, rest = 0.5f;  // ahead of the party
    std::vector<Vector3> way{SpawnPoint->place.WorldPosition()};
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) return way;
    const float own = party->LaneMovement().Position(), here = party->Place().WorldPosition().z;
    for (std::size_t i = 0; i < route.size(); ++i) {
        const float share = static_cast<float>(i + 1) / static_cast<float>(route.size());
        const float ahead = Lerp(first, rest, share);
        const auto offset = LaneOffsetTo(route[i] - '0', LaneMovement());
        const auto lane = offset ? MiddleOf(own + ahead, LaneIndex(LaneMovement()) + *offset, 1) : std::nullopt;
        if (lane) way.push_back({lane->x, lane->y, here + ahead});
    }
    return way;
}

Flow<bool> StareAction::Stare(std::vector<std::string> routes, Models::SkillData skill)
{
    const Scoped end(Subscription::Of([gaze = Gaze] {
        if (gaze) gaze->Self().SetActive(false);
    }));
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    co_await Timer(ServeTime);

    std::vector<Ref<RollingTreat>> treats;
    for (const auto& route : routes) {
        auto& rolled = SpawnAttack<RollingTreat>(SpawnObject, skill, Enemy());
        EndWithFight(rolled);
        rolled.Roll(WayOf(route), HopTime);
        treats.emplace_back(&rolled);
    }
    const auto isTaken = [&treats] {
        return std::ranges::any_of(treats, [](const auto& treat) { return treat && treat->IsTaken(); });
    };

    constexpr float burning = 0.7f;  // after which it has rolled away, and he thinks better of it
    const std::size_t last = routes.front().size() - 1;
    std::size_t seen = last + 1;
    float rested = 0;
    SerialSubscription blow;
    const double begun = Time().game;
    while (std::ranges::all_of(treats, [](const auto& treat) { return bool(treat); }) && !isTaken() &&
           rested < HeatTime + burning) {
        const auto hop = std::min(static_cast<std::size_t>((Time().game - begun) / HopTime), last);
        if (std::exchange(seen, hop) != hop) {
            std::string look = LookActionName;
            for (const auto& route : routes) look += route[hop];
            View()->PlayAction(look, 1);
        }
        if (treats.front()->HasArrived()) {
            if (rested == 0) {
                PlayAttackSFX(StareSFXParam);
                blow = Blow->StrikeLanes(Beside(routes)).Subscribe([](bool) {});
            }
            rested += Time().delta;
        }
        Gaze->Seen.clear();
        for (const auto& treat : treats) Gaze->Seen.push_back(treat->Place().WorldPosition());
        Gaze->Heat = Clamp01(rested / HeatTime);
        Gaze->Self().SetActive(true);
        co_await NextFrame();
    }
    const bool wasTaken = isTaken();
    for (const auto& treat : treats) {
        if (treat && !treat->IsTaken()) treat->Destroy();
    }
    blow.Clear();
    Gaze->Self().SetActive(false);
    co_await PlayAndWait(wasTaken ? TakenActionName : LostActionName, 1);
    co_return true;
}

}
