#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <sstream>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

constexpr float Passing_Time = 0.4f;  // until a line is out of sight

struct Gap {
    std::int16_t Lane = 0;  // of players' lanes
};
void Write(net::Writer& writer, const Gap& gap) { writer.Int16(gap.Lane); }
void Read(net::Reader& reader, Gap& gap) { gap.Lane = reader.Int16(); }

struct Row {
    std::vector<Gap> Gaps;  // where it is free at first, and after each breath
};
void Write(net::Writer& writer, const Row& row) { WriteAll(writer, row.Gaps); }
void Read(net::Reader& reader, Row& row) { ReadAll(reader, row.Gaps); }

struct ClotheslineParam {
    std::vector<Row> Rows;
};
void Write(net::Writer& writer, const ClotheslineParam& param) { WriteAll(writer, param.Rows); }
void Read(net::Reader& reader, ClotheslineParam& param) { ReadAll(reader, param.Rows); }

// The same breaths, from somewhere and to one side or the other.
ClotheslineParam RowsOf(const std::string& order, int first, int way)
{
    ClotheslineParam param;
    std::istringstream rows(order);
    int lane = first;
    for (std::string breaths; rows >> breaths;) {
        auto& gaps = param.Rows.emplace_back().Gaps;
        gaps.push_back({static_cast<std::int16_t>(lane)});
        for (const char breath : breaths) {
            if (breath == '|') continue;
            lane += way * (breath == '!' ? 2 : breath == '<' ? -1 : 1);
            gaps.push_back({static_cast<std::int16_t>(lane)});
        }
    }
    return param;
}

bool IsOnCourse(const ClotheslineParam& param, int lanes)
{
    return std::ranges::all_of(param.Rows, [lanes](const Row& row) {
        return std::ranges::all_of(row.Gaps, [lanes](const Gap& gap) { return gap.Lane >= 0 && gap.Lane < lanes; });
    });
}

}

// Washing comes along all lanes on one line, with a gap in it. He blows, and everything hangs where the wind has blown
// it, the gap too: who goes along with the wind is always right. Whoever was in every gap sees the last sheet come home
// to him.
class ClotheslineAction final : public LineAttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    struct Flight {  // seconds since the attack began
        std::vector<Gap> gaps;
        float begins = 0, strikes = 0;
    };
    struct Breath {
        float at = 0;
        int lanes = 0;
    };
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    Flow<bool> Hang(std::vector<Flight> flights, Models::SkillData skill);
    std::vector<Breath> BreathsOf(const Flight& flight) const;
    std::vector<EnemyAttackRange> AllBut(const Flight& flight) const;
    void Show(const std::vector<Flight>& flights, float since) const;
    void Fly(Entity& line, const Flight& flight, float since) const;
    void Blow(int lanes);
    void End();
    bool IsThere(const Gap& gap) const;
    float Paced(float seconds) const { return IsKnown() ? seconds * KnownPace : seconds; }

    // One for each time, the last for all later ones: a word for each row, which comes with the gap that the one before
    // it had in the end. In it ">" blows one lane on, "<" one back, "!" sneezes it two lanes on, and "|" does nothing.
    std::vector<std::string> Orders{">"};
    std::vector<Ref<Entity>> Lines;  // as many as are seen at a time, a gap in the middle of each
    std::string BlowActionName;      // to which the side is added
    std::string SneezeActionName;    // likewise
    std::string ThankedActionName;
    SFXParam PassSFXParam;
    Ref<Entity> Scene;        // there all the time
    float LeadTime = 0.4f;    // until the first is there,
    float HangTime = 0.9f;    // until he draws breath,
    float BreathTime = 1.3f;  // for each breath,
    float PuffTime = 0.7f;    // in which the wind comes so late,
    float RunTime = 1.1f;     // and then until it is at the party's feet;
    float KnownPace = 1;      // all but the lead takes so much of it when everybody knows him
    float FrontPosition = -1.5f;
    float Beyond = 6;  // how far it runs on behind the party
};

FIELDS(ClotheslineAction, BASE(LineAttackAction), Orders, Lines, BlowActionName, SneezeActionName, ThankedActionName,
       PassSFXParam, Scene, LeadTime, HangTime, BreathTime, PuffTime, RunTime, KnownPace, FrontPosition, Beyond)

// Where everybody already stands nobody would have to look, and all across the road nobody would get in time.
ParamCreator ClotheslineAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        const auto& order = Orders[std::min(static_cast<std::size_t>(TimesDone()), Orders.size() - 1)];
        const auto party = RunCoordinator::Instance().MyPlayer();
        const int lanes = PlayerLaneCount(LaneMovement()), own = party ? party->CurrentLaneIndex() : -1;
        constexpr int near = 2;
        std::vector<ClotheslineParam> all, better;
        for (const int way : {-1, 1}) {
            for (int first = 0; first < lanes; ++first) {
                const auto param = RowsOf(order, first, way);
                if (param.Rows.empty() || !IsOnCourse(param, lanes)) continue;
                all.push_back(param);
                const int away = std::abs(param.Rows.front().Gaps.back().Lane - own);
                if (away > 0 && away <= near) better.push_back(param);
            }
        }
        const auto& drawn = better.empty() ? all : better;
        if (drawn.empty()) return ActionParam::Of(ClotheslineParam());
        const auto which = SharedRandom().Range(0, static_cast<std::int32_t>(drawn.size()));
        return ActionParam::Of(drawn[static_cast<std::size_t>(which)]);
    };
}

Stream<bool> ClotheslineAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    std::vector<Flight> flights;
    float begins = LeadTime;
    for (const auto& row : bytes.Read<ClotheslineParam>().Rows) {
        if (row.Gaps.empty()) continue;
        const float strikes =
            begins + Paced(HangTime) + Paced(BreathTime) * static_cast<float>(row.Gaps.size() - 1) + Paced(RunTime);
        flights.push_back({row.Gaps, begins, strikes});
        begins = strikes - Paced(RunTime) / 2;
    }
    if (flights.empty() || Lines.empty()) return Return(false);
    return Hang(std::move(flights), skill);
}

Flow<bool> ClotheslineAction::Hang(std::vector<Flight> flights, Models::SkillData skill)
{
    const Scoped end(Subscription::Of([this] { End(); }));
    if (Scene) Scene->SetActive(true);
    std::vector<Breath> breaths;
    std::vector<EnemyAttackRange> struck;
    for (const auto& flight : flights) {
        std::ranges::copy(BreathsOf(flight), std::back_inserter(breaths));
        std::ranges::copy(AllBut(flight), std::back_inserter(struck));
    }
    const Scoped strikes(LineAttackAction::SkillAction(CreateParam(struck), skill).Subscribe([](bool) {}));
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);

    std::size_t blown = 0, passed = 0, followed = 0;
    for (float since = 0; since < flights.back().strikes + Passing_Time; since += Time().delta) {
        Show(flights, since);
        if (blown < breaths.size() && since >= breaths[blown].at) Blow(breaths[blown++].lanes);
        if (passed < flights.size() && since >= flights[passed].strikes) {
            PlayAttackSFX(PassSFXParam);
            followed += IsThere(flights[passed++].gaps.back());
        }
        co_await NextFrame();
    }
    End();
    if (followed == flights.size()) co_await PlayAndWait(ThankedActionName, 1);
    co_return true;
}

std::vector<ClotheslineAction::Breath> ClotheslineAction::BreathsOf(const Flight& flight) const
{
    std::vector<Breath> breaths;
    for (std::size_t i = 1; i < flight.gaps.size(); ++i) {
        const float at = flight.begins + Paced(HangTime) + Paced(BreathTime) * static_cast<float>(i - 1);
        breaths.push_back({at, flight.gaps[i].Lane - flight.gaps[i - 1].Lane});
    }
    return breaths;
}

std::vector<EnemyAttackRange> ClotheslineAction::AllBut(const Flight& flight) const
{
    std::vector<EnemyAttackRange> ranges;
    for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
        const auto offset = lane == flight.gaps.back().Lane ? std::nullopt : LaneOffsetTo(lane, LaneMovement());
        const float time = flight.strikes - Times().StartHitTime;
        if (offset) ranges.push_back({.LaneOffset = *offset, .LineOffset = 1, .Depth = 3, .Time = time});
    }
    return ranges;
}

void ClotheslineAction::Show(const std::vector<Flight>& flights, float since) const
{
    for (std::size_t i = 0; i < Lines.size(); ++i) {
        const Flight* seen = nullptr;
        for (std::size_t one = i; one < flights.size(); one += Lines.size()) {
            const auto& flight = flights[one];
            if (since >= flight.begins && since < flight.strikes + Passing_Time) seen = &flight;
        }
        if (seen) Fly(*Lines[i], *seen, since);
        Lines[i]->SetActive(seen);
    }
}

// It hovers towards the party as long as he blows, above the heads, and then it flies.
void ClotheslineAction::Fly(Entity& line, const Flight& flight, float since) const
{
    constexpr float slide = 0.35f, hovering = 0.3f, lifted = 1.1f;
    constexpr float sway = 4, lean = 24;  // degrees
    float lane = flight.gaps.front().Lane, wind = 0;
    for (const auto& breath : BreathsOf(flight)) {
        const float gone = (since - breath.at - PuffTime) / slide;
        lane += static_cast<float>(breath.lanes) * Eased(Ease::InOutSine, Clamp01(gone));
        const float blowing = std::sin(std::numbers::pi_v<float> * Clamp01((gone + 1) / 3));
        wind += breath.lanes < 0 ? -blowing : blowing;
    }
    const float far = LaneMovement().Position() + FrontPosition, feet = RunCoordinator::Instance().BasePosition();
    const float run = Paced(RunTime), runs = flight.strikes - run;
    const float share = since < runs ? hovering * InverseLerp(flight.begins, runs, since)
                                     : hovering + (1 - hovering) * (since - runs) / run;
    const float at = std::max(feet - Beyond, LerpUnclamped(far, feet, share));
    const auto first = LaneOffsetTo(0, LaneMovement());
    const auto spot = first ? SpotBetween(LaneMovement(), at, static_cast<float>(*first) + lane) : std::nullopt;
    if (!spot) return;
    const float high = lifted * Clamp01(1 - (since - runs) / run);
    line.place.SetWorldPosition(*spot + Vector3::Up * high);
    if (const auto hint = line.Find("Hint")) hint->SetActive(!IsKnown());
    const auto clock = static_cast<float>(std::fmod(Time().game, 100.0));
    for (int i = 0; auto* piece : line.Find("Washing")->Children()) {
        const float swinging = sway * std::sin(5 * clock + static_cast<float>(i++));
        piece->place.rotation = Quaternion::Euler(0, 0, swinging + lean * wind);
    }
}

void ClotheslineAction::Blow(int lanes)
{
    const auto& name = std::abs(lanes) > 1 ? SneezeActionName : BlowActionName;
    View()->PlayAction(name + (lanes < 0 ? "left" : "right"), 1);
}

void ClotheslineAction::End()
{
    for (const auto& line : Lines) {
        if (line) line->SetActive(false);
    }
    if (Scene) Scene->SetActive(false);
}

bool ClotheslineAction::IsThere(const Gap& gap) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    return party && party->CurrentLaneIndex() == gap.Lane;
}

}
