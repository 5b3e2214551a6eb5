#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/byuudou/morning_action.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

constexpr float Flying_Time = 0.7f;  // of what is thrown back to him
constexpr float Rising_Time = 0.4f;  // of his shields

struct GatherParam {
    std::vector<std::int16_t> Lanes;  // players', where each piece comes down
    std::int16_t Breath = 0;          // so many lanes he blows on what is in the air
};
void Write(net::Writer& writer, const GatherParam& param)
{
    WriteAll(writer, param.Lanes);
    writer.Int16(param.Breath);
}
void Read(net::Reader& reader, GatherParam& param)
{
    ReadAll(reader, param.Lanes);
    param.Breath = reader.Int16();
}

}

// It begins to rain, and the washing of ビュウドウ comes down the lanes, piece after piece, each beside the one before:
// one doesn't flee, one gathers. Later he blows on it once, and what is in the air goes along with the wind. Where the
// last piece comes down it stays dry, and on all other lanes it pours. Whoever has any of it throws it back to him,
// right over his eyes: then nothing guards his last shield, the longer the more it was.
class GatherAction final : public AttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData&) override;
    Flow<bool> Gather(GatherParam param);
    Flow<Unit> ThrowBack(int caught);
    Flow<Unit> BeCovered(int caught);
    GatherParam Draw(int count, int lanes, int own, int breath) const;
    std::vector<EnemyAttackRange> Wet(int dry, float strikes) const;
    void Fly(Entity& piece, float lane, float share) const;
    void End();
    bool GoesOn() const;

    int Count() const { return static_cast<int>(Washing->Children().size()); }
    float Begins(int piece) const { return LeadTime + Beat * static_cast<float>(piece); }
    float Lands(int piece) const { return Begins(piece) + FlightTime; }
    float WindAt() const { return Begins(2) + FlightTime / 2; }
    bool IsBlown(int piece) const  // early enough to be followed
    {
        constexpr float readable = 0.85f;
        return Begins(piece) < WindAt() && Lands(piece) - WindAt() > readable;
    }

    Ref<Entity> Washing;  // a piece after another
    Ref<Entity> Heap;     // on the hero's head: one more for each that he has
    Ref<Entity> Alarm;    // what is said at first,
    Ref<Entity> Call;     // then,
    Ref<Entity> Sorry;    // and if all of it got wet
    Ref<Entity> Scene;    // the weather
    Ref<LineAttackAction> Rain;
    std::string BlowActionName;  // to which the side is added
    std::string ThankedActionName;
    Ref<MorningAction> Morning;             // when it is light again
    std::vector<SFXParam> CaughtSFXParams;  // for the first, the second and so on
    int KnownCount = 4;                     // so many of the last pieces come from the second time on
    float LeadTime = 0.6f;
    float Beat = 0.7f;        // from one piece to the next
    float FlightTime = 2.1f;  // of each
    float PuffTime = 0.7f;    // from his motion to the wind
    float FrontPosition = -1.5f;
    float CoveredTime = 1.3f;  // in which he sees nothing,
    float EachTime = 0.45f;    // and so much longer for each piece
    Vector3 Head{0, 4.2f, -0.4f};
    Scoped _spared;  // his last shield
};

FIELDS(GatherAction, BASE(AttackAction), Washing, Heap, Alarm, Call, Sorry, Scene, Rain, BlowActionName,
       ThankedActionName, Morning, CaughtSFXParams, KnownCount, LeadTime, Beat, FlightTime, PuffTime, FrontPosition,
       CoveredTime, EachTime, Head)

ParamCreator GatherAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] {
        const auto party = RunCoordinator::Instance().MyPlayer();
        const int breath = TimesDone() == 0 ? 0 : SharedRandom().Range(0, 2) * 2 - 1;
        const int count = TimesDone() == 0 ? Count() : std::min(Count(), KnownCount);
        const int own = party ? party->CurrentLaneIndex() : 0;
        return ActionParam::Of(Draw(count, PlayerLaneCount(LaneMovement()), own, breath));
    };
}

// Up and down the lanes, with a note held now and then.
GatherParam GatherAction::Draw(int count, int lanes, int own, int breath) const
{
    GatherParam param{.Breath = static_cast<std::int16_t>(breath)};
    int lane = own, way = SharedRandom().Range(0, 2) * 2 - 1;
    for (int i = 0; i < count; ++i) {
        const int blown = IsBlown(i) ? breath : 0;  // it comes from a lane, too
        const int first = std::max(0, blown), last = lanes - 1 + std::min(0, blown);
        const bool isHeld = i > 0 && i < count - 1 && SharedRandom().Range(0, 4) == 0;
        int next = isHeld ? lane : lane + way;
        if (next < first || next > last) {
            way = -way;
            next = std::clamp(lane + way, first, last);
        }
        lane = next;
        param.Lanes.push_back(static_cast<std::int16_t>(lane));
    }
    return param;
}

Stream<bool> GatherAction::SkillAction(const ActionParam& bytes, const Models::SkillData&)
{
    auto param = bytes.Read<GatherParam>();
    const int lanes = PlayerLaneCount(LaneMovement());
    const bool isOnCourse = std::ranges::all_of(param.Lanes, [lanes](int lane) { return lane >= 0 && lane < lanes; });
    if (param.Lanes.empty() || static_cast<int>(param.Lanes.size()) > Count() || !isOnCourse) return Return(false);
    return Gather(std::move(param));
}

Flow<bool> GatherAction::Gather(GatherParam param)
{
    constexpr float slide = 0.35f, alarmed = 0.8f, called = 2, reach = 1.5f, passing = 0.3f, sorry = 1.4f;
    // Nobody rushes at him before he has got back what one gathers, and whoever gathers strikes nothing.
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    Scoped rest = boss ? boss->Shields().Rest() : Scoped();
    _spared = boss ? boss->Shields().SpareLast() : Scoped();
    if (Morning) Morning->BeginNext();
    const Scoped end(Subscription::Of([this] {
        End();
        Scoped spared = std::move(_spared);
        if (Morning && GoesOn()) Morning->SpareUntilNext(std::move(spared));
    }));
    const int count = static_cast<int>(param.Lanes.size());
    const auto left = Washing->Children().size() - param.Lanes.size();  // on his line
    const float rains = Lands(count - 1) + passing;
    const float reddens = rains - (Rain->Times().StartHitTime - Rain->Times().StartAoETime);
    const Scoped rain(Perform(*Rain, Rain->CreateParam(Wet(param.Lanes.back(), rains))).Subscribe([](bool) {}));
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
    Heap->SetActive(true);
    Scene->SetActive(true);
    const bool isNew = TimesDone() == 1;
    bool hasBlown = param.Breath == 0;
    int caught = 0;
    std::vector<bool> isCaught(param.Lanes.size());
    for (float since = 0; since < rains + passing; since += Time().delta) {
        Alarm->SetActive(since < alarmed);
        Call->SetActive(since >= alarmed && since < called);
        if (!hasBlown && since >= WindAt() - PuffTime) {
            hasBlown = true;
            View()->PlayAction(BlowActionName + (param.Breath < 0 ? "left" : "right"), 1);
        }
        const auto party = RunCoordinator::Instance().MyPlayer();
        for (int i = 0; i < count; ++i) {
            const auto index = static_cast<std::size_t>(i);
            Entity& piece = *Washing->Children()[left + index];
            const float lands = Lands(i);
            const bool isThere = piece.IsActive() && party && party->CurrentLaneIndex() == param.Lanes[index] &&
                                 std::abs(piece.place.WorldPosition().z - party->Place().WorldPosition().z) < reach;
            if (isThere && !isCaught[index]) {
                isCaught[index] = true;
                const auto had = static_cast<std::size_t>(caught++);
                if (had < Heap->Children().size()) Heap->Children()[had]->SetActive(true);
                if (had < CaughtSFXParams.size()) PlayAttackSFX(CaughtSFXParams[had]);
            }
            const bool isSeen = since >= Begins(i) && since < lands + passing && !isCaught[index];
            if (isSeen) {
                const float stays = IsBlown(i) ? 1 - Eased(Ease::InOutSine, Clamp01((since - WindAt()) / slide)) : 0;
                const float lane = static_cast<float>(param.Lanes[index]) - stays * static_cast<float>(param.Breath);
                Fly(piece, lane, (since - Begins(i)) / FlightTime);
                // At first the ground tells of the next one. Later one reads them.
                const bool isNext = since < lands && since >= lands - Beat;
                const bool isRed = since >= reddens && param.Lanes[index] != param.Lanes.back();
                if (const auto way = piece.Find("Way")) way->SetActive(isNew && isNext && !isRed);
            }
            piece.SetActive(isSeen);
        }
        co_await NextFrame();
    }
    rest = {};
    if (caught > 0) {
        Scene->SetActive(false);
        const Scoped thrown(ThrowBack(caught).Subscribe([](Unit) {}));
        co_await Timer(Flying_Time);
        co_await BeCovered(caught);
    } else {
        Sorry->SetActive(true);
        co_await Timer(sorry);
    }
    co_return true;
}

// From the hero's head onto his, one after the other, and then the sheet falls over it: one sees what it was good for.
Flow<Unit> GatherAction::ThrowBack(int caught)
{
    constexpr float apart = 0.05f, lands = 0.25f, high = 1.2f, wide = 0.5f, higher = 0.3f, grown = 2.8f;
    const auto& pieces = Heap->Children();
    const auto thrown = std::min(pieces.size(), static_cast<std::size_t>(caught));
    std::vector<Vector3> places, from;
    for (const auto* piece : pieces) {
        places.push_back(piece->place.position);
        from.push_back(piece->place.WorldPosition());
    }
    const Scoped back(Subscription::Of([heap = Heap, places] {
        for (std::size_t i = 0; heap && i < places.size(); ++i) {
            Entity& piece = *heap->Children()[i];
            piece.SetActive(false);
            piece.place.position = places[i];
            piece.place.scale = {1, 1, 1};
        }
    }));
    for (float since = 0; since < Flying_Time + Rising_Time + lands; since += Time().delta) {
        for (std::size_t i = 0; i < thrown; ++i) {
            const auto place = static_cast<float>(i),
                       order = static_cast<float>(thrown - 1 - i);  // the uppermost first
            const float share = Clamp01((since - apart * order) / (Flying_Time - apart * static_cast<float>(thrown)));
            const Vector3 to =
                Enemy().Place().WorldPosition() + Head + Vector3{i % 2 ? wide : -wide, higher * place, -0.02f * place};
            const float arc = high * std::sin(std::numbers::pi_v<float> * share), size = Lerp(1.0f, grown, share);
            pieces[i]->place.SetWorldPosition(Lerp(from[i], to, share) + Vector3::Up * arc);
            pieces[i]->place.scale = {size, size, 1};
        }
        co_await NextFrame();
    }
}

// His shields stand before the sheet lands: one has all of his night to strike them. As soon as everybody has heard
// what he makes of it, the last may break, too.
Flow<Unit> GatherAction::BeCovered(int caught)
{
    const Scoped end(Subscription::Of([boss = Ref<CustomizableBehaviour>(&Parent()), view = View()] {
        if (view) view->SetActionSpeed(1);
        if (boss) boss->Distract(false);
    }));
    Parent().Distract(true);
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    if (boss) boss->Shields().DropGuard();
    co_await Timer(Rising_Time);
    const float seconds = CoveredTime + EachTime * static_cast<float>(caught);
    View()->PlayAction(ThankedActionName, 1);
    View()->SetActionSpeed(View()->GetActionDuration(ThankedActionName) / seconds);
    constexpr float heard = 1;
    co_await Timer(heard);
    if (!(GoesOn() || (Morning && Morning->IsLesson()))) _spared = {};
    co_await Timer(seconds - heard);
    View()->SetActionSpeed(1);
    if (Morning) co_await Morning->Wake(GoesOn() ? Scoped() : std::move(_spared));
}

// His great washing is still to come, and no rush shall cut that off.
bool GatherAction::GoesOn() const { return Parent().CurrentState().Value() == BehaviourState::Anger; }

// On both sides of the dry lane.
std::vector<EnemyAttackRange> GatherAction::Wet(int dry, float strikes) const
{
    std::vector<EnemyAttackRange> ranges;
    const int lanes = PlayerLaneCount(LaneMovement());
    for (const auto& [first, width] : {std::pair(0, dry), std::pair(dry + 1, lanes - 1 - dry)}) {
        const auto offset = width > 0 ? LaneOffsetTo(first, LaneMovement()) : std::nullopt;
        if (!offset) continue;
        ranges.push_back({.LaneOffset = *offset,
                          .LineOffset = 1,
                          .Width = static_cast<std::int16_t>(width),
                          .Depth = 3,
                          .Time = strikes - Rain->Times().StartHitTime});
    }
    return ranges;
}

// From his line down to the hero's hands, swaying as washing does.
void GatherAction::Fly(Entity& piece, float lane, float share) const
{
    constexpr float high = 2.6f, hands = 0.9f, sway = 16, behind = 1;
    const auto& run = RunCoordinator::Instance();
    const auto party = run.MyPlayer();
    const float feet = party ? party->LaneMovement().Position() : run.BasePosition();
    const float far = LaneMovement().Position() + FrontPosition;
    const auto spot = SpotOnLane(LaneMovement(), LerpUnclamped(far, feet, share), lane);
    if (!spot) return;
    piece.place.SetWorldPosition(*spot);
    if (const auto way = piece.Find("Way")) {
        way->place.position.z = feet - behind - LerpUnclamped(far, feet, share);
    }
    auto& shown = piece.Find("Shown")->place;
    shown.position.y = Lerp(high, hands, Clamp01(share));
    shown.rotation = Quaternion::Euler(0, 0, sway * std::sin(9 * share));
}

void GatherAction::End()
{
    for (const auto& all : {Washing, Heap}) {
        for (auto* piece : all->Children()) piece->SetActive(false);
    }
    for (const auto& one : {Heap, Alarm, Call, Sorry, Scene}) one->SetActive(false);
}

}
