#include <algorithm>
#include <cmath>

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

struct SeekParam {
    std::vector<std::int16_t> Lamps;  // players' lanes on which his lamp lies, one after another
    bool HasLamp = false;             // until he comes up
};
void Write(net::Writer& writer, const SeekParam& param)
{
    WriteAll(writer, param.Lamps);
    writer.Bool(param.HasLamp);
}
void Read(net::Reader& reader, SeekParam& param)
{
    ReadAll(reader, param.Lamps);
    param.HasLamp = reader.Bool();
}

}

// He is below the road, it is dark, and what juts out of it comes after each party. Where it stands still he comes up.
//
// The first time he loses his lamp by that, and from then on he has lost it already. Who waits beside it leads him
// there: it rolls on from under his nose, and whoever goes along with it leads him to where it lies still.
class SeekAction final : public LineAttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] { return ActionParam::Of(SeekParam{DrawLamps(), TimesDone() == 0}); };
    }

private:
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override
    {
        return Seek(bytes.Read<SeekParam>(), skill);
    }
    Flow<bool> Seek(SeekParam param, Models::SkillData skill);
    Flow<Unit> SeekLamp(std::vector<std::int16_t> lamps, Models::SkillData skill);
    Flow<Unit> Follow(float seconds, Ref<Entity> fin);
    Flow<Unit> ComeUp(Models::SkillData skill);
    Flow<Unit> Sink(bool dives);

    std::vector<std::int16_t> DrawLamps() const;
    int LaneOfParty() const;
    bool IsAtLamp() const;
    void Place(const Ref<Entity>& thing, float lane, float ahead) const;
    static float Towards(float from, float to, float speed);
    void ShowLamp();
    void Begin();
    void End();

    Ref<Entity> Fin, BareFin;  // what juts out: with his lamp, and without it
    Ref<Entity> LostLamp;
    Ref<LampLight> Pool;  // its light
    Ref<Entity> Rolling;  // is there while it rolls on
    Ref<Entity> Found;    // he has it again
    SFXParam FoundSFXParam;
    Ref<Entity> Dark;
    Ref<EnemySkillAction> Thanks;
    float FirstTime = 1.8f;  // for which he comes after somebody,
    float NextTime = 0.7f;   // and once more
    float Speed = 2.6f;      // lanes in a second
    float Ahead = 2.7f;      // of the party
    float LampAhead = 1.2f;  // as he does, so that one sees who waits there
    float UpTime = 0.9f;     // from his blow until he is below again
    float FoundTime = 1.3f;  // for which both are seen
    float Depth = 9.5f;
    float _lane = 0;      // where he is,
    float _lampLane = 0;  // where his lamp is to be,
    float _lampAt = 0;    // and where it is
    Ref<MotionControllerBase> _body;
    Ref<Entity> _aura;  // it doesn't dive
    SerialSubscription _thanks;
};

FIELDS(SeekAction, BASE(LineAttackAction), Fin, BareFin, LostLamp, Pool, Rolling, Found, FoundSFXParam, Dark, Thanks,
       FirstTime, NextTime, Speed, Ahead, LampAhead, UpTime, FoundTime, Depth)

Flow<bool> SeekAction::Seek(SeekParam param, Models::SkillData skill)
{
    const Scoped end(Subscription::Of([this] { End(); }));
    Begin();
    co_await Sink(true);
    if (param.HasLamp || param.Lamps.empty()) {
        co_await Follow(FirstTime, Fin);
        co_await ComeUp(skill);
    }
    if (!param.Lamps.empty()) co_await SeekLamp(param.Lamps, skill);
    co_await Sink(false);
    co_return true;
}

Flow<Unit> SeekAction::SeekLamp(std::vector<std::int16_t> lamps, Models::SkillData skill)
{
    _lampAt = _lampLane = lamps.front();
    co_await Follow(FirstTime, BareFin);
    if (IsAtLamp()) {
        // As long as he would have been up, so that it ends for everybody at about the same time.
        const float each = (Times().StartHitTime + UpTime) / static_cast<float>(lamps.size() - 1);
        for (std::size_t i = 1; i < lamps.size(); ++i) {
            _lampLane = lamps[i];
            co_await Follow(each, BareFin);
        }
    } else {
        co_await ComeUp(skill);
    }
    _lampLane = lamps.back();
    co_await Follow(NextTime, BareFin);
    if (!IsAtLamp()) {
        co_await ComeUp(skill);
        co_return;
    }
    for (const auto& gone : {BareFin, LostLamp, Dark}) gone->SetActive(false);
    const int beside = lamps.back() * 2 < PlayerLaneCount(LaneMovement()) ? 1 : -1;
    Place(Found, static_cast<float>(lamps.back() + beside), Ahead);
    Found->SetActive(true);
    PlayAttackSFX(FoundSFXParam);
    if (Thanks && Thanks.Get() != this) _thanks = Thanks->Action(EnemySkillActionParam{}.Pack()).Subscribe();
    co_await Timer(FoundTime);
}

bool SeekAction::IsAtLamp() const
{
    return LaneOfParty() == static_cast<int>(_lampLane) && std::abs(_lane - _lampLane) < 1;
}

// He comes from the far edge, and lags a little behind whoever runs away. His fin is seen beside the party.
Flow<Unit> SeekAction::Follow(float seconds, Ref<Entity> fin)
{
    fin->SetActive(true);
    const bool isLost = fin == BareFin;
    constexpr float patience = 0.6f, there = 0.3f, rolling = 3;  // seconds, lanes, and lanes in a second
    const auto lastPair = static_cast<float>(PlayerLaneCount(LaneMovement()) - 2);
    const auto isThere = [this] { return std::abs(_lane - static_cast<float>(LaneOfParty())) < there; };
    for (float since = 0; since < seconds || (since < seconds + patience && !isThere()); since += Time().delta) {
        _lane = Towards(_lane, static_cast<float>(LaneOfParty()), Speed);
        _lampAt = Towards(_lampAt, _lampLane, rolling);
        Place(fin, std::min(_lane, lastPair) + 0.5f, Ahead);
        if (isLost) ShowLamp();
        co_await NextFrame();
    }
}

float SeekAction::Towards(float from, float to, float speed)
{
    const float step = speed * Time().delta;
    return from + Clamp(to - from, -step, step);
}

// It floats over its lane and shines down on it.
void SeekAction::ShowLamp()
{
    constexpr float high = 4;
    Place(LostLamp, _lampAt, LampAhead);
    Pool->Lamp = LostLamp->place.WorldPosition() + Vector3::Up * high;
    LostLamp->SetActive(true);
    Rolling->SetActive(_lampAt != _lampLane);
}

// Never in the light: who only sees red ground goes there.
Flow<Unit> SeekAction::ComeUp(Models::SkillData skill)
{
    constexpr std::int16_t wide = 2;
    const int last = PlayerLaneCount(LaneMovement()) - wide;
    int first = Clamp(static_cast<int>(std::floor(_lane)), 0, std::max(0, last));
    const int lamp = LostLamp->IsActive() ? static_cast<int>(_lampLane) : -1;
    const bool isLit = lamp == first || lamp == first + 1;
    if (lamp == first) ++first;
    const auto offset = LaneOffsetTo(first, LaneMovement());
    if (!offset) co_return;
    const std::int16_t width = isLit ? 1 : wide;
    const EnemyAttackRange under{.LaneOffset = *offset, .LineOffset = 1, .Width = width, .Depth = 3};
    co_await LineAttackAction::SkillAction(CreateParam({under}), skill).ToUnit();
    co_await Timer(Times().StartHitTime);
    for (const auto& fin : {Fin, BareFin}) fin->SetActive(false);
    co_await Timer(UpTime);
}

Flow<Unit> SeekAction::Sink(bool dives)
{
    constexpr float seconds = 0.4f;
    for (float since = 0; since < seconds; since += Time().delta) {
        const float share = dives ? since / seconds : 1 - since / seconds;
        if (_body) _body->Place().position.y = -Depth * Eased(Ease::InOutSine, share);
        co_await NextFrame();
    }
}

// Each time a lane or two away, so that there is a way to lead him.
std::vector<std::int16_t> SeekAction::DrawLamps() const
{
    const int lanes = PlayerLaneCount(LaneMovement());
    std::vector<std::int16_t> lamps;
    constexpr std::size_t places = 3;
    for (int from = LaneOfParty(); lanes > 3 && lamps.size() < places; from = lamps.back()) {
        const int side = from < lanes / 2 ? 1 : -1;
        lamps.push_back(static_cast<std::int16_t>(from + side * SharedRandom().Range(1, 3)));
    }
    return lamps;
}

int SeekAction::LaneOfParty() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    return party ? party->CurrentLaneIndex() : 0;
}

void SeekAction::Place(const Ref<Entity>& thing, float lane, float ahead) const
{
    const auto first = LaneOffsetTo(0, LaneMovement());
    if (!first) return;
    const float offset = static_cast<float>(*first) + lane;
    const auto spot = SpotBetween(LaneMovement(), RunCoordinator::Instance().BasePosition() + ahead, offset);
    if (spot) thing->place.SetWorldPosition(*spot);
}

void SeekAction::Begin()
{
    Enemy().Self().GetInChildren<ShineAction>()->PutOut();
    _body = View();
    _aura = Enemy().Self().Find("AuraParent");
    if (_aura) _aura->SetActive(false);
    _lane = LaneOfParty() * 2 < PlayerLaneCount(LaneMovement())
                ? static_cast<float>(PlayerLaneCount(LaneMovement()) - 1)
                : 0;
    Dark->SetActive(true);
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
}

// Also when he is interrupted, and when he himself is gone before he has found anybody.
void SeekAction::End()
{
    if (_body) _body->Place().position.y = 0;
    if (_aura) _aura->SetActive(true);
    for (const auto& seen : {Fin, BareFin, LostLamp, Found, Dark}) {
        if (seen) seen->SetActive(false);
    }
}

}
