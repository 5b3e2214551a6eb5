#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_sprite.h"
#include "engine/scenery/world_text.h"
#include "game/bosses/actions/special_attack_action.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/hiruandon/lost_lamp.h"
#include "game/bosses/hiruandon/shine_action.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

struct SeekParam {
    std::vector<std::int16_t> Lamps;  // players' lanes on which his lamp lies, one after another
    std::int16_t Finds = 0;           // how often he comes up first, one time after the other
    bool Hurries = false;             // also the first time
};
void Write(net::Writer& writer, const SeekParam& param)
{
    WriteAll(writer, param.Lamps);
    writer.Int16(param.Finds);
    writer.Bool(param.Hurries);
}
void Read(net::Reader& reader, SeekParam& param)
{
    ReadAll(reader, param.Lamps);
    param.Finds = reader.Int16();
    param.Hurries = reader.Bool();
}

}

// ヒルアンドン, the anglerfish, is below the road, it is dark, and what juts out of it comes after each party. Where it
// stands still he comes up.
//
// The first time he loses his lamp by that, and from then on he has lost it already. Who waits beside it leads him
// there: it rolls on from under his nose, and whoever goes along with it leads him to where it lies still. So does who
// flees into its light when he comes up. It grows while somebody is there, and once it is all there it is worth twice
// the thanks. As long as it lies there blows glance off his shields. Then each counts several times.
//
// Among his shields, when his life runs low, he hurries, comes up twice, and holds his lamp fast.
class SeekAction final : public LineAttackAction {
public:
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] {
            constexpr std::int16_t often = 2;
            const auto boss = Parent().Get<BossCustomizableBehaviour>();
            if (boss && boss->IsInsanity() && boss->CurrentState().Value() == BehaviourState::Infight) {
                return ActionParam::Of(SeekParam{{}, often, true});
            }
            const auto lamps = DrawLamps();
            const bool hasLamp = TimesDone() == 0;
            const std::int16_t once = hasLamp ? 1 : 0;
            return ActionParam::Of(SeekParam{lamps, lamps.empty() ? often : once, false});
        };
    }

private:
    struct Spot {
        int first, width;  // the lanes below which he comes up
        float middle;      // where he is seen: beside somebody, never behind him
    };

    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override
    {
        return Seek(bytes.Read<SeekParam>(), skill);
    }
    Flow<bool> Seek(SeekParam param, Models::SkillData skill);
    Flow<Unit> SeekLamp(std::vector<std::int16_t> lamps, Models::SkillData skill);
    Flow<Unit> Follow(float seconds, Ref<Entity> fin, float speed);
    Flow<Unit> ComeUp(Models::SkillData skill, int time = 0);
    Subscription Tell(int time) const;
    Flow<Unit> GoTo(float middle, float seconds);
    void Look(float chosen) const;
    bool IsKnown() const override;
    void OnSent(LineAttackObject& blow, const EnemyAttackRange&) override { _blow = Ref<Entity>(&blow.Self()); }
    Flow<Unit> Sink(bool dives);

    Spot SpotAt(float lane) const;
    std::vector<std::int16_t> DrawLamps() const;
    int LaneOfParty() const;
    float EdgeBesideParty(bool isNear) const;
    bool IsAtLamp() const;
    void Place(const Ref<Entity>& thing, float lane, float ahead) const;
    void PlaceFin(const Ref<Entity>& fin) const;
    void Thank();
    Flow<Unit> BeGlad(Ref<BossCustomizableBehaviour> boss, Scoped inVain);
    void Begin();
    void End();

    Ref<Entity> Fin, BareFin;  // what juts out: as long as he hunts, and when he has lost his lamp
    std::vector<Ref<Entity>> Eyes;
    Ref<Orvane::LostLamp> LostLamp;
    Ref<Entity> Found;  // he has it again
    SFXParam FoundSFXParam;
    Ref<Entity> Dark;
    Ref<EnemySkillAction> Thanks;
    std::vector<std::string> MissedWords;  // when he has come up beside everybody, and once more
    float FirstTime = 1.2f;                // for which he comes after somebody,
    float HurryTime = 0.5f;                // or, in haste, only so long;
    float LampTime = 1.2f;                 // and after who may be in his lamp's light,
    float NextTime = 0.7f;                 // and once it has rolled on
    float Speed = 2.6f;                    // lanes in a second
    float Ahead = 2.7f;                    // of the party
    float UpTime = 0.9f;                   // from his blow until he is below again
    float FoundTime = 1.3f;                // for which both are seen
    float LampHitTime = 0.35f;             // by which he comes up later when there is a light to flee into
    float Depth = 9.5f;
    float GladBlows = 3;  // for which one counts once he has his lamp again,
    float GladTime = 4;   // as long as he is near,
    float RestTime = 2;   // and so long he rests there
    Ref<BossCustomizableBehaviour> _shielded;
    Scoped _inVain, _rest;  // blows glance off, and nobody strikes any, until he has his lamp again
    SerialSubscription _glad;
    float _lane = 0;    // where he is
    float _seenAt = 0;  // the middle of the two lanes that he means
    Ref<Entity> _blow;
    Ref<MotionControllerBase> _body;
    Ref<Entity> _aura;  // it doesn't dive
};

FIELDS(SeekAction, BASE(LineAttackAction), Fin, BareFin, Eyes, LostLamp, Found, FoundSFXParam, Dark, Thanks,
       MissedWords, FirstTime, HurryTime, LampTime, NextTime, Speed, Ahead, UpTime, FoundTime, LampHitTime, Depth,
       GladBlows, GladTime, RestTime)

Flow<bool> SeekAction::Seek(SeekParam param, Models::SkillData skill)
{
    constexpr float haste = 1.5f;
    const Scoped end(Subscription::Of([this] { End(); }));
    Begin();
    co_await Sink(true);
    for (int i = 0; i < param.Finds; ++i) {
        const auto party = RunCoordinator::Instance().MyPlayer();
        const bool isUnsettled = party && party->Hits().IsUnsettled();  // he begins anew, from afar
        if (isUnsettled) _lane = EdgeBesideParty(false);
        const bool hurries = !isUnsettled && (param.Hurries || i > 0);
        co_await Follow(hurries ? HurryTime : FirstTime, Fin, hurries ? haste * Speed : Speed);
        co_await ComeUp(skill, i);
    }
    if (!param.Lamps.empty()) co_await SeekLamp(param.Lamps, skill);
    co_await Sink(false);
    co_return true;
}

Flow<Unit> SeekAction::SeekLamp(std::vector<std::int16_t> lamps, Models::SkillData skill)
{
    if (_shielded) {
        _inVain = _shielded->Shields().BeOffBalance(0);
        _rest = _shielded->Shields().Rest();
    }
    LostLamp->Drop(lamps.front());
    _lane = EdgeBesideParty(true);  // not through his light
    _seenAt = _lane;
    co_await Follow(LampTime, BareFin, Speed);
    if (IsAtLamp()) {
        LostLamp->RollTo(lamps.back());
        co_await Follow(NextTime, BareFin, Speed);
    }
    if (!IsAtLamp()) {
        co_await ComeUp(skill);
        const bool hasFledThere = LaneOfParty() == LostLamp->Lane();
        if (!hasFledThere) co_return;
    }
    for (auto* gone : {BareFin.Get(), &LostLamp->Self(), Dark.Get()}) gone->SetActive(false);
    const int beside = lamps.back() * 2 < PlayerLaneCount(LaneMovement()) ? 1 : -1;
    Place(Found, static_cast<float>(lamps.back() + beside), Ahead);
    Found->SetActive(true);
    PlayAttackSFX(FoundSFXParam);
    _rest = {};
    if (_shielded) _glad = BeGlad(_shielded, std::move(_inVain)).Subscribe([](Unit) {});
    Thank();
    constexpr float apart = 0.85f;  // one word of thanks after the other
    co_await Timer(apart);
    if (LostLamp->IsGrown()) Thank();
    co_await Timer(FoundTime - apart);
}

// His guard is down, also if he has to come near for it first. Then he does nothing else for a moment: nobody has to
// choose between his thanks and a bite.
Flow<Unit> SeekAction::BeGlad(Ref<BossCustomizableBehaviour> boss, Scoped inVain)
{
    const Scoped end(Subscription::Of([boss] {
        if (boss) boss->Distract(false);
    }));
    constexpr float says = 0.7f;  // so: before anybody rushes at him
    co_await Timer(says);
    inVain = {};
    const Scoped glad = boss ? boss->Shields().BeOffBalance(GladBlows) : Scoped();
    bool rests = false;
    for (float seen = 0; boss && seen < GladTime; seen += boss->IsNear() ? Time().delta : 0) {
        const bool isBack = boss->CurrentState().Value() == BehaviourState::Infight && boss->IsInReach();
        if (std::exchange(rests, isBack && seen < RestTime) != rests) {
            boss->Distract(rests);
            if (rests) boss->Shields().DropGuard();
        }
        co_await NextFrame();
    }
}

void SeekAction::Thank()
{
    if (IsOther(Thanks)) Thanks->Action(EnemySkillActionParam{}.Pack()).Subscribe().AddTo(this);
}

bool SeekAction::IsAtLamp() const
{
    const int lamp = LostLamp->Lane();
    return LaneOfParty() == lamp && std::abs(_lane - static_cast<float>(lamp)) < 1;
}

// One has to look for the way to his lamp meanwhile.
bool SeekAction::IsKnown() const { return !LostLamp->Self().IsActive() && LineAttackAction::IsKnown(); }

// He comes from the far edge, and lags a little behind whoever runs away. His fin is seen beside the party.
Flow<Unit> SeekAction::Follow(float seconds, Ref<Entity> fin, float speed)
{
    fin->SetActive(true);
    const bool isLost = fin == BareFin;
    constexpr float patience = 0.6f, there = 0.3f;  // seconds, lanes
    const auto isThere = [=, this] {
        const bool isOutside = isLost && LaneOfParty() != LostLamp->Lane();  // he snaps at once
        return isOutside || std::abs(_lane - static_cast<float>(LaneOfParty())) < there;
    };
    Look(0);
    if (!isLost) _seenAt = SpotAt(_lane).middle;
    for (float since = 0; since < seconds || (since < seconds + patience && !isThere()); since += Time().delta) {
        _lane = MoveTowards(_lane, static_cast<float>(LaneOfParty()), speed * Time().delta);
        if (isLost) LostLamp->Move(LaneMovement(), LaneOfParty());
        _seenAt = MoveTowards(_seenAt, SpotAt(_lane).middle, 2 * speed * Time().delta);
        PlaceFin(fin);
        // His back is always turned to the party, so that nothing of it is hidden.
        fin->Get<WorldSprite>()->Flip = _seenAt < static_cast<float>(LaneOfParty());
        co_await NextFrame();
    }
}

// It is one step to where he doesn't bite, and whoever sees him knows which: he takes an outer lane alone, coming from
// beside the road, or those in the middle. Never the light: who only sees red ground goes there. So he keeps to that
// side of somebody which is away from it.
SeekAction::Spot SeekAction::SpotAt(float lane) const
{
    const int last = PlayerLaneCount(LaneMovement()) - 1, party = LaneOfParty();
    const bool isOutside = party == 0 || party == last;
    const bool isBeside = std::abs(lane - static_cast<float>(party)) < 1.5f;
    const int here = isOutside && isBeside ? party : Clamp(static_cast<int>(std::lround(lane)), 0, last);
    if (!LostLamp->Self().IsActive()) {
        if (here == 0) return {here, 1, -0.5f};
        const int first = here == last ? last : std::min(here, std::max(1, last - 2));
        return {first, here == last ? 1 : std::min(2, last - 1), static_cast<float>(first) + 0.5f};
    }
    const int lamp = LostLamp->Lane();
    const bool wasLeft = lamp == last || (lamp > 0 && _seenAt < static_cast<float>(lamp));
    const bool isLeft = here == lamp ? wasLeft : here < lamp;
    const int next = here == lamp ? (isLeft ? lamp - 1 : lamp + 1) : here, beyond = isLeft ? next - 1 : next + 1;
    const bool isEdge = beyond < 0 || beyond > last;
    return {isEdge ? next : std::min(next, beyond), isEdge ? 1 : 2, static_cast<float>(next + beyond) / 2};
}

Flow<Unit> SeekAction::ComeUp(Models::SkillData skill, int time)
{
    const auto [first, width, middle] = SpotAt(_lane);
    const auto offset = LaneOffsetTo(first, LaneMovement());
    if (!offset) co_return;
    const EnemyAttackRange under{
        .LaneOffset = *offset, .LineOffset = 2, .Width = static_cast<std::int16_t>(width), .Depth = 4};
    auto param = CreateParam({under}).Read<LineAttackParam>();
    const float later = LostLamp->Self().IsActive() ? LampHitTime : 0;
    param.StartEffectTime += later;
    param.StartHitTime += later;
    co_await LineAttackAction::SkillAction(ActionParam::Of(param), skill).ToUnit();
    co_await GoTo(middle, param.StartEffectTime);
    for (const auto& fin : {Fin, BareFin}) fin->SetActive(false);
    const Scoped told(Tell(time));
    co_await Timer(Times().StartHitTime - Times().StartEffectTime + UpTime);
}

// He comes up without his lamp, which he has just lost down there, and only who is hit has been found.
Subscription SeekAction::Tell(int time) const
{
    if (!_blow || MissedWords.empty()) return {};
    if (const auto fish = _blow->GetInChildren<WorldFigure>()) fish->Slip = {.joint = "lantern", .wide = 0};
    const auto word = _blow->GetInChildren<WorldText>();
    if (!word) return {};
    const std::string found =
        std::exchange(word->Text, MissedWords[static_cast<std::size_t>(time) % MissedWords.size()]);
    return RunCoordinator::Instance().Events.DamageEvent.Subscribe([word, found](const auto& damage) {
        const bool isOwn = damage.Sender == RunCoordinator::Instance().MyPlayer().Get();
        if (word && isOwn && damage.Damage > 0) word->Text = found;
    });
}

// They narrow, and turn as red as the ground will be.
void SeekAction::Look(float chosen) const
{
    constexpr float narrow = 0.65f;
    constexpr engine::Color red(1, 0.3f, 0.25f, 1);
    for (const auto& eye : Eyes) {
        eye->place.scale = {1, Lerp(1.0f, narrow, chosen), 1};
        eye->Get<WorldSprite>()->Color = engine::Lerp({1, 1, 1, 1}, red, chosen);
    }
}

// What is seen of him stops where he is going to come up, and his eyes tell it: he has chosen.
Flow<Unit> SeekAction::GoTo(float middle, float seconds)
{
    constexpr float choosing = 0.1f, quick = 3;
    for (float since = 0; since < seconds; since += Time().delta) {
        Look(Clamp01(since / choosing));
        _seenAt = MoveTowards(_seenAt, middle, quick * Speed * Time().delta);
        for (const auto& fin : {Fin, BareFin}) PlaceFin(fin);
        co_await NextFrame();
    }
}

Flow<Unit> SeekAction::Sink(bool dives)
{
    constexpr float seconds = 0.4f;
    for (float since = 0; since < seconds; since += Time().delta) {
        const float share = dives ? since / seconds : 1 - since / seconds;
        const float deep = -Depth * Eased(Ease::InOutSine, share);
        if (_body) _body->Place().position.y = dives ? std::min(deep, _body->Place().position.y) : deep;
        co_await NextFrame();
    }
}

// A lane or two away, so that there is a way to lead him, and then one on. The next time it rolls further.
std::vector<std::int16_t> SeekAction::DrawLamps() const
{
    const int lanes = PlayerLaneCount(LaneMovement());
    std::vector<std::int16_t> lamps;
    constexpr std::size_t places = 2;
    for (int from = LaneOfParty(); lanes > 3 && lamps.size() < places; from = lamps.back()) {
        const int side = from < lanes / 2 ? 1 : -1;
        const int away = lamps.empty() ? SharedRandom().Range(1, 3) : TimesDone() == 0 ? 1 : 2;
        lamps.push_back(static_cast<std::int16_t>(from + side * away));
    }
    return lamps;
}

int SeekAction::LaneOfParty() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    return party ? party->CurrentLaneIndex() : 0;
}

float SeekAction::EdgeBesideParty(bool isNear) const
{
    const int lanes = PlayerLaneCount(LaneMovement());
    const bool isLeft = LaneOfParty() * 2 < lanes;
    return isLeft == isNear ? 0 : static_cast<float>(lanes - 1);
}

void SeekAction::Place(const Ref<Entity>& thing, float lane, float ahead) const
{
    const float on = std::clamp(lane, 0.0f, static_cast<float>(PlayerLaneCount(LaneMovement()) - 1));
    const auto spot = SpotOnLane(LaneMovement(), RunCoordinator::Instance().BasePosition() + ahead, on);
    if (spot) thing->place.SetWorldPosition(*spot + Vector3::Right * ((lane - on) * LaneWidth));  // beside the road
}

// It may swim beside the road, but what he says stays in sight.
void SeekAction::PlaceFin(const Ref<Entity>& fin) const
{
    Place(fin, _seenAt, Ahead);
    const auto last = static_cast<float>(PlayerLaneCount(LaneMovement()) - 1);
    const float read = std::clamp(_seenAt, std::min(0.5f, last / 2), std::max(last - 0.5f, last / 2));
    if (const auto words = fin->GetInChildren<WorldText>()) words->Place().position.x = (read - _seenAt) * LaneWidth;
    for (const auto& eye : Eyes) {
        const float lane = _seenAt + eye->place.position.x / LaneWidth;
        eye->SetActive(lane > -0.5f && lane < last + 0.5f);
    }
}

void SeekAction::Begin()
{
    Enemy().Self().GetInChildren<ShineAction>()->PutOut();
    _body = View();
    _glad.Clear();
    _shielded = Parent().Get<BossCustomizableBehaviour>();
    Dark->SetActive(true);
    // After his great attack he is still down there.
    const float deep = _body->Place().position.y;
    if (const auto great = Enemy().Self().GetInChildren<MechaSharkSpecialAttack>()) great->Return();
    _body->Place().position.y = deep;
    _aura = Enemy().Self().Find("AuraParent");
    if (_aura) _aura->SetActive(false);
    _lane = EdgeBesideParty(false);
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ActionName, 1);
}

// Also when he is interrupted, and when he himself is gone before he has found anybody.
void SeekAction::End()
{
    if (_body) _body->Place().position.y = 0;
    if (_aura) _aura->SetActive(true);
    for (const auto& seen : {Fin, BareFin, Found, Dark}) {
        if (seen) seen->SetActive(false);
    }
    if (LostLamp) LostLamp->Self().SetActive(false);
    _inVain = {};
    _rest = {};
}

}
