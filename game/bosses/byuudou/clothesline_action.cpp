#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <sstream>
#include <utility>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/byuudou/morning_action.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

constexpr float Passing_Time = 0.3f;   // until a line is out of sight
constexpr float Heard_Before = 0.8f;   // its sound ends with the flap
constexpr float Chasing_Time = 0.25f;  // in which the ground of the one before is no longer red
constexpr float Read_Time = 1.4f;      // in which whoever looks up from his shields understands the next line
constexpr int Near = 2;                // so many lanes one gets across in time,
constexpr int Beside = 1;              // and so many at first

enum BirdPicture { Perched, Flapping, Asleep };  // who sleeps won't be blown anywhere

struct Row {
    // Players' lanes: where it is free at first, and after each breath. None: it hangs so low that one leaps.
    std::vector<std::int16_t> Gaps;
    bool IsLow() const { return Gaps.empty(); }
    bool IsChasing() const { return Gaps.size() == 1; }  // no breath of his: it comes right behind the one before
};
void Write(net::Writer& writer, const Row& row) { WriteAll(writer, row.Gaps); }
void Read(net::Reader& reader, Row& row) { ReadAll(reader, row.Gaps); }

struct ClotheslineParam {
    std::vector<Row> Rows;
    bool IsGentle = false;  // once more as slowly as at first
    bool IsNew = false;     // nobody has seen a line of it pass yet
};
void Write(net::Writer& writer, const ClotheslineParam& param)
{
    WriteAll(writer, param.Rows);
    writer.Bool(param.IsGentle);
    writer.Bool(param.IsNew);
}
void Read(net::Reader& reader, ClotheslineParam& param)
{
    ReadAll(reader, param.Rows);
    param.IsGentle = reader.Bool();
    param.IsNew = reader.Bool();
}

// The same breaths, from somewhere and to one side or the other.
ClotheslineParam RowsOf(const std::string& order, int first, int way)
{
    ClotheslineParam param;
    std::istringstream rows(order);
    int lane = first;
    for (std::string breaths; rows >> breaths;) {
        auto& gaps = param.Rows.emplace_back().Gaps;
        if (breaths == "_") continue;
        const bool chases = breaths == "+" || breaths == "-";
        if (chases) lane += breaths == "+" ? way : -way;
        gaps.push_back(static_cast<std::int16_t>(lane));
        if (chases) continue;
        for (const char breath : breaths) {
            lane += way * (breath == '!' ? 2 : breath == '<' ? -1 : 1);
            gaps.push_back(static_cast<std::int16_t>(lane));
        }
    }
    return param;
}

float Clock() { return static_cast<float>(std::fmod(Time().game, 100.0)); }

bool IsOnCourse(const ClotheslineParam& param, int lanes)
{
    return std::ranges::all_of(param.Rows, [lanes](const Row& row) {
        return std::ranges::all_of(row.Gaps, [lanes](int gap) { return gap >= 0 && gap < lanes; });
    });
}

// Where everybody already stands nobody would have to look. The later lines come quickly, and by then everybody may be
// anywhere.
bool IsInReach(const ClotheslineParam& param, int lanes, int own, int near)
{
    bool isFirst = true;
    for (const auto& row : param.Rows) {
        if (row.Gaps.empty()) continue;
        const int gap = row.Gaps.back(), away = std::abs(gap - own);
        const bool isNear = isFirst ? away > 0 && away <= near : std::max(gap, lanes - 1 - gap) <= Near;
        if (!isNear) return false;
        isFirst = false;
    }
    return true;
}

}

// Washing comes along all lanes on one line, with a gap in it. ビュウドウ blows, and everything hangs where the wind
// has blown it, the gap too: who goes along with the wind is always right. Some lines hang so low that one leaps over
// them. Whoever is in the last gap sees the last sheet come home to him, and then nothing guards his last shield.
class ClotheslineAction final : public LineAttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    struct Breath {
        float at = 0;
        int lanes = 0;
    };
    struct Flight {  // seconds since the attack began
        std::vector<std::int16_t> gaps;
        std::vector<Breath> breaths;
        float begins = 0, strikes = 0;
        float pace = 1;
        bool isNew = false;       // everything tells its way at once, the ground too
        bool isKind = false;      // the bird does
        bool passesOver = false;  // whoever is still wrapped up in one before
        Ref<Entity> line;
        bool IsLow() const { return gaps.empty(); }
        bool IsCalm() const { return gaps.size() == 1; }
        bool Clings() const { return !isKind && !breaths.empty(); }
    };
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    Flow<bool> Hang(std::vector<Flight> flights, Models::SkillData skill);
    float ToldAt(const Flight& flight) const;
    Stream<bool> Strike(const Flight& flight, const Models::SkillData& skill, float since);
    ActionParam Trips(const std::vector<EnemyAttackRange>& ranges, const std::vector<Flight>& flights) const;
    Flow<Unit> BeCovered();
    std::vector<Breath> BreathsOf(const std::vector<std::int16_t>& gaps, float begins, float pace) const;
    std::vector<EnemyAttackRange> Struck(const Flight& flight) const;
    void Show(const std::vector<Flight>& flights, float since) const;
    void Fly(const Flight& flight, float since) const;
    static void ShowBird(Entity& bird, float near, int picture);
    static void Swing(Entity& washing, float wind, float shown, float road);
    void Blow(int lanes);
    void End();
    bool IsThere(const Flight& flight) const;
    bool IsKnown() const override { return LineAttackAction::IsKnown() && !_isGentle; }
    bool IsMild() const { return IsOther(First) && _isNew; }
    const LineAttackAction& Striking() const
    {
        if (IsMild()) return *First;
        return *this;
    }

    // One for each time, then any of the later half: a word for each row, which comes with the gap that the one before
    // it had in the end. In it ">" blows one lane on, "<" one back, and "!" sneezes it two lanes on. "_" is a low one.
    // "+" and "-" come at once, with the gap one lane on or back.
    std::vector<std::string> Orders{">"};
    Ref<Entity> HighLine;  // with a gap in the middle
    Ref<Entity> LowLine;
    Ref<LineAttackAction> Low;     // what it strikes with
    Ref<LineAttackAction> First;   // what strikes instead the first time, since nobody knows it yet
    std::string BlowActionName;    // to which the side is added
    std::string SneezeActionName;  // likewise
    std::string ThankedActionName;
    Ref<MorningAction> Morning;  // when it is light again
    SFXParam PassSFXParam;
    Ref<Entity> Scene;        // there all the time
    float LeadTime = 0.4f;    // until the first is there,
    float HangTime = 0.9f;    // until he draws breath,
    float BreathTime = 1.3f;  // for each breath,
    float PuffTime = 0.8f;    // in which the wind comes so late,
    float RunTime = 1.1f;     // and then until it is at the party's feet;
    float ClingTime = 0.4f;   // so long before that the wind tears the bird off its place
    int SlowRows = 0;         // the very first ones go beside where one stands, and are as slow as if he were new
    float KnownPace = 1;      // all but the lead takes so much of it when everybody knows him
    float FrontPosition = -1.5f;
    float Beyond = 6;  // how far it runs on behind the party

    bool _wasWrapped = false;  // the last time: whoever was gets another chance to understand it
    bool _isGentle = false;
    bool _isNew = false, _hasPassed = false;  // a first line, which a rush may have cut off
};

FIELDS(ClotheslineAction, BASE(LineAttackAction), Orders, HighLine, LowLine, Low, First, BlowActionName,
       SneezeActionName, ThankedActionName, Morning, PassSFXParam, Scene, LeadTime, HangTime, BreathTime, PuffTime,
       RunTime, ClingTime, SlowRows, KnownPace, FrontPosition, Beyond)

ParamCreator ClotheslineAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        const auto& order = Orders[static_cast<std::size_t>(NextWay(static_cast<int>(Orders.size())))];
        const auto party = RunCoordinator::Instance().MyPlayer();
        const int lanes = PlayerLaneCount(LaneMovement()), own = party ? party->CurrentLaneIndex() : -1;
        const int near = SlowRows > 0 && !_hasPassed ? Beside : Near;
        std::vector<ClotheslineParam> all, better;
        for (const int way : {-1, 1}) {
            for (int first = 0; first < lanes; ++first) {
                const auto param = RowsOf(order, first, way);
                if (param.Rows.empty() || !IsOnCourse(param, lanes)) continue;
                all.push_back(param);
                if (IsInReach(param, lanes, own, near)) better.push_back(param);
            }
        }
        const auto& drawn = better.empty() ? all : better;
        if (drawn.empty()) return ActionParam::Of(ClotheslineParam());
        const auto which = SharedRandom().Range(0, static_cast<std::int32_t>(drawn.size()));
        auto param = drawn[static_cast<std::size_t>(which)];
        const auto washings = Enemy().Self().GetAllInChildren<ClotheslineAction>();
        param.IsGentle = std::ranges::any_of(washings, [](const auto& one) { return one->_wasWrapped; });
        param.IsNew = !_hasPassed;
        return ActionParam::Of(param);
    };
}

Stream<bool> ClotheslineAction::SkillAction(const ActionParam& bytes, const Models::SkillData& skill)
{
    const auto param = bytes.Read<ClotheslineParam>();
    _isGentle = param.IsGentle;
    _isNew = param.IsNew;
    std::vector<Flight> flights;
    float begins = LeadTime;
    int slow = _isNew ? SlowRows : 0;
    for (const auto& row : param.Rows) {
        const bool isLow = row.IsLow();
        if (isLow ? !LowLine || !Low : !HighLine) continue;
        const float breaths = isLow ? 0 : static_cast<float>(row.Gaps.size() - 1);
        const float hangs = row.IsChasing() ? Chasing_Time : HangTime;
        const float pace = IsKnown() && (isLow || slow-- <= 0) ? KnownPace : 1;
        const float comes = pace * (hangs + BreathTime * breaths + RunTime);
        // Only the very first shows its way. Later ones are read by the wind.
        const bool isNew = flights.empty() && _isNew;
        const float strikes = begins + (flights.empty() ? comes : std::max(comes, Read_Time));
        flights.push_back({.gaps = row.Gaps,
                           .breaths = BreathsOf(row.Gaps, begins, pace),
                           .begins = begins,
                           .strikes = strikes,
                           .pace = pace,
                           .isNew = isNew,
                           .isKind = flights.empty() && (_isNew || _isGentle),
                           .line = isLow ? LowLine : HighLine});
        begins = strikes + Passing_Time;  // never two orders at once
    }
    if (flights.empty()) return Return(false);
    return Hang(std::move(flights), skill);
}

Flow<bool> ClotheslineAction::Hang(std::vector<Flight> flights, Models::SkillData skill)
{
    const Scoped end(Subscription::Of([this] { End(); }));
    if (Scene) Scene->SetActive(true);
    std::vector<Breath> breaths;
    std::vector<EnemyAttackRange> leapt;
    for (const auto& flight : flights) {
        std::ranges::copy(flight.breaths, std::back_inserter(breaths));
        if (flight.IsLow()) std::ranges::copy(Struck(flight), std::back_inserter(leapt));
    }
    std::vector<Scoped> strikes;
    Scoped trips;
    if (!leapt.empty()) trips = Scoped(Perform(*Low, Trips(leapt, flights)).Subscribe([](bool) {}));
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);

    // Nobody rushes at him before he has seen what his washing does.
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    Scoped spared = boss && _isNew ? boss->Shields().SpareLast() : Scoped();
    if (Morning) Morning->BeginNext();
    // By now little is left of those that he had when his rage began.
    if (boss && boss->CurrentState().Value() == BehaviourState::Anger) boss->Shields().Renew();
    const auto shields = Enemy().Self().GetAllInChildren<WeaknessPoint>();
    std::size_t begun = 0, blown = 0, heard = 0, passed = 0, followed = 0;
    bool isRight = false, isWrapped = false;
    for (float since = 0; since < flights.back().strikes + Passing_Time; since += Time().delta) {
        Show(flights, since);
        for (; begun < flights.size() && since >= ToldAt(flights[begun]); ++begun) {
            if (flights[begun].IsLow()) continue;
            flights[begun].passesOver = isWrapped;
            if (isWrapped) continue;
            strikes.emplace_back(Strike(flights[begun], skill, since).Subscribe([](bool) {}));
        }
        for (const auto& shield : shields) shield->StepBack();
        if (blown < breaths.size() && since >= breaths[blown].at) Blow(breaths[blown++].lanes);
        if (heard < flights.size() && since >= flights[heard].strikes - Heard_Before) {
            ++heard;
            PlayAttackSFX(PassSFXParam);
        }
        if (passed < flights.size() && since >= flights[passed].strikes) {
            const auto& flight = flights[passed++];
            _hasPassed = true;
            if (!flight.IsLow()) isRight = !isWrapped && IsThere(flight);
            isWrapped |= !(flight.IsLow() || isRight);
            followed += flight.IsLow() || isRight;
        }
        co_await NextFrame();
    }
    End();
    spared = {};
    _wasWrapped = followed < flights.size();
    if (isRight) co_await BeCovered();
    co_return true;
}

// Nobody can know before where it will be free.
float ClotheslineAction::ToldAt(const Flight& flight) const
{
    if (flight.breaths.empty()) return flight.begins;
    return std::min(flight.breaths.back().at + PuffTime, flight.strikes - Striking().Times().StartHitTime);
}

// The ground never knows more than the bird.
Stream<bool> ClotheslineAction::Strike(const Flight& flight, const Models::SkillData& skill, float since)
{
    constexpr float seen = 0.4f;  // first one sees the washing, then the ground
    auto ranges = Struck(flight);
    for (auto& range : ranges) range.Time -= since;
    auto param = Striking().CreateParam(std::move(ranges)).Read<LineAttackParam>();
    const float blown = flight.breaths.empty() ? flight.begins + seen : flight.breaths.back().at + PuffTime + seen;
    const float marked = flight.Clings() ? ClingTime : flight.strikes - blown;
    if (!flight.isNew) param.StartAoETime = std::max(param.StartAoETime, param.StartHitTime - marked);
    if (IsMild()) return Perform(*First, ActionParam::Of(param));
    return LineAttackAction::SkillAction(ActionParam::Of(param), skill);
}

// As long as the line before is on its way, its gap is never red.
ActionParam ClotheslineAction::Trips(const std::vector<EnemyAttackRange>& ranges,
                                     const std::vector<Flight>& flights) const
{
    auto param = Low->CreateParam(ranges).Read<LineAttackParam>();
    for (const auto& flight : flights) {
        const float marked = param.StartHitTime - (flight.strikes - flight.begins);
        if (flight.IsLow()) param.StartAoETime = std::max(param.StartAoETime, marked);
    }
    return ActionParam::Of(param);
}

// He sees nothing: as soon as everybody has heard what he makes of it, his last shield may break.
Flow<Unit> ClotheslineAction::BeCovered()
{
    constexpr float heard = 1.2f;
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    const Scoped end(Subscription::Of([boss] {
        if (boss) boss->Distract(false);
    }));
    Parent().Distract(true);
    Scoped spared = boss ? boss->Shields().SpareLast() : Scoped();
    const auto open = After(heard, [boss, &spared, isLesson = Morning && Morning->IsLesson()] {
        if (!isLesson) spared = {};
        if (boss) boss->Shields().DropGuard();
    });
    const Scoped opening(open.Subscribe([](Unit) {}));
    co_await PlayAndWait(ThankedActionName, 1);
    if (Morning) co_await Morning->Wake(std::move(spared));
}

std::vector<ClotheslineAction::Breath> ClotheslineAction::BreathsOf(const std::vector<std::int16_t>& gaps, float begins,
                                                                    float pace) const
{
    std::vector<Breath> breaths;
    for (std::size_t i = 1; i < gaps.size(); ++i) {
        const float at = begins + pace * (HangTime + BreathTime * static_cast<float>(i - 1));
        breaths.push_back({at, gaps[i] - gaps[i - 1]});
    }
    return breaths;
}

// One blow for all that hangs side by side: whoever steps aside in it isn't struck again.
std::vector<EnemyAttackRange> ClotheslineAction::Struck(const Flight& flight) const
{
    std::vector<EnemyAttackRange> ranges;
    const float time = flight.strikes - (flight.IsLow() ? std::as_const(*Low) : Striking()).Times().StartHitTime;
    bool isBeside = false;
    for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
        const bool isFree = !flight.IsLow() && lane == flight.gaps.back();
        const auto offset = isFree ? std::nullopt : LaneOffsetTo(lane, LaneMovement());
        if (offset && isBeside) {
            ++ranges.back().Width;
        } else if (offset) {
            ranges.push_back({.LaneOffset = *offset, .LineOffset = 1, .Depth = 3, .Time = time});
        }
        isBeside = offset.has_value();
    }
    return ranges;
}

void ClotheslineAction::Show(const std::vector<Flight>& flights, float since) const
{
    const auto isSeen = [since](const Flight& one) {
        return since >= one.begins && since < one.strikes + Passing_Time;
    };
    for (const auto& flight : flights) {
        if (!isSeen(flight)) flight.line->SetActive(false);
    }
    for (const auto& flight : flights) {
        if (!isSeen(flight)) continue;
        Fly(flight, since);
        flight.line->SetActive(true);
    }
}

// It hovers towards the party as long as he blows, above the heads, and then it flies. Its place is where the wind will
// have blown the gap. What hangs there leans that way at once, but once one knows him it clings on until the end.
void ClotheslineAction::Fly(const Flight& flight, float since) const
{
    constexpr float slide = 0.35f, hovering = 0.3f, lifted = 1.1f, overHeads = 4;
    constexpr float settling = 1.5f;  // the bird goes on flapping, of the time that it took to get there
    const float middle = static_cast<float>(PlayerLaneCount(LaneMovement()) - 1) / 2;
    float lane = flight.IsLow() ? middle : flight.gaps.front(), hung = lane, wind = 0;
    bool flaps = false, isSettled = true;
    for (const auto& breath : flight.breaths) {
        const float gone = (since - breath.at - PuffTime) / slide;
        const bool clings = flight.Clings() && &breath == &flight.breaths.back();
        const float torn = clings ? (since - flight.strikes + ClingTime) / slide : gone;
        lane += static_cast<float>(breath.lanes) * Eased(Ease::InOutSine, Clamp01(gone));
        hung += static_cast<float>(breath.lanes) * Eased(Ease::InOutSine, Clamp01(torn));
        flaps |= gone > 0 && torn < 1 + settling;
        isSettled &= gone >= 1;
        const float rising = Clamp01((gone + 1) / 1.5f), falling = Clamp01((torn - 0.5f) / 1.5f);
        const float blowing = std::sin(std::numbers::pi_v<float> / 2 * (rising - falling));
        wind += breath.lanes < 0 ? -blowing : blowing;
    }
    const float far = LaneMovement().Position() + FrontPosition, feet = RunCoordinator::Instance().BasePosition();
    const float run = flight.pace * RunTime, runs = flight.strikes - run;
    const float share = since < runs ? hovering * InverseLerp(flight.begins, runs, since)
                                     : hovering + (1 - hovering) * (since - runs) / run;
    const float at = std::max(feet - Beyond, LerpUnclamped(far, feet, share));
    const auto spot = SpotOnLane(LaneMovement(), at, lane);
    const auto hangs = SpotOnLane(LaneMovement(), at, hung);
    if (!spot || !hangs) return;
    const float near = Clamp01((since - runs) / run);
    const float high = flight.IsLow() ? 0 : Lerp(lifted, flight.passesOver ? overHeads : 0.0f, near);
    Entity& line = *flight.line;
    line.place.SetWorldPosition(*spot + Vector3::Up * high);
    if (const auto bird = line.Find("Bird"); bird && !flight.IsLow()) {
        constexpr float beat = 0.16f;
        const bool isWingUp = flaps && std::fmod(Clock(), beat) < beat / 2;
        ShowBird(*bird, near, flight.IsCalm() ? Asleep : isWingUp ? Flapping : Perched);
        bird->place.position.x = hangs->x - spot->x;
    }
    if (const auto way = line.Find("Way")) way->SetActive(isSettled && flight.isNew);  // it stays free
    constexpr float seenThrough = 0.7f;  // when it is near, for then it hides heroes
    const float shown = since < flight.strikes ? Lerp(1.0f, seenThrough, near)
                                               : seenThrough * (1 - (since - flight.strikes) / Passing_Time);
    const auto road = SpotOnLane(LaneMovement(), at, middle);
    if (!road) return;
    if (const auto rope = line.Find("Rope")) rope->place.position.x = road->x - spot->x;
    const auto washing = line.Find("Washing");
    washing->place.position.x = hangs->x - spot->x;
    Swing(*washing, wind, flight.IsLow() ? 1 : Clamp01(shown), road->x);
}

// In the gap, as wide as what hangs beside it. Near the party it has hopped up, and covers no hero.
void ClotheslineAction::ShowBird(Entity& bird, float near, int picture)
{
    constexpr float hanging = 0.3f, perched = 2;
    bird.Get<WorldSprite>()->SetPicture(picture);
    bird.place.position.y = Lerp(hanging, perched, near);
}

// One piece hangs over each lane, and none beside the road.
void ClotheslineAction::Swing(Entity& washing, float wind, float shown, float road)
{
    constexpr float sway = 4, lean = 24;  // degrees
    constexpr float outermost = 1.5f * LaneWidth, fading = 0.4f * LaneWidth;
    for (int i = 0; auto* piece : washing.Children()) {
        const float swinging = sway * std::sin(5 * Clock() + static_cast<float>(i++));
        piece->place.rotation = Quaternion::Euler(0, 0, swinging + lean * wind);
        const float beside = std::abs(piece->place.WorldPosition().x - road) - outermost;
        piece->GetInChildren<WorldSprite>()->Color.a = shown * Clamp01(1 - beside / fading);
    }
}

void ClotheslineAction::Blow(int lanes)
{
    const auto& name = std::abs(lanes) > 1 ? SneezeActionName : BlowActionName;
    View()->PlayAction(name + (lanes < 0 ? "left" : "right"), 1);
}

void ClotheslineAction::End()
{
    if (HighLine) HighLine->SetActive(false);
    if (LowLine) LowLine->SetActive(false);
    if (Scene) Scene->SetActive(false);
}

bool ClotheslineAction::IsThere(const Flight& flight) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    return party && party->CurrentLaneIndex() == flight.gaps.back();
}

}
