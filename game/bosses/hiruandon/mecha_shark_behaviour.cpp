#include <span>
#include <string_view>

#include "engine/core/random.h"
#include "engine/object/world.h"
#include "game/bosses/actions/boon.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/special_attack_action.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/hiruandon/shine_action.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// What it begins with near the party is data; all else are blocks of its own, A to J, in patterns that are all drawn
// alike. Each leaves a lane out, and its lamp shines there: who stands in the light isn't struck. K goes without the
// lamp: it dives, and looks for somebody. So it does twice when it is far away, then every other time, and after each
// of its great attacks. When his life runs low he does so near the party, too, first of all and in haste; and once it
// is nearly gone his lamp goes out before he bites.
class MechaSharkBehaviour final : public BossCustomizableBehaviour {
private:
    BehaviourTreeBuilder CreateAttacks(State state) override;
    void OnStep() override;
    void OnStateChanged() override;
    void AddBlock(BehaviourTreeBuilder& tree, char block);
    void AddBites(BehaviourTreeBuilder& tree, const std::string& name, std::initializer_list<int> sides, float apart);
    void AddLaserImpact(BehaviourTreeBuilder& tree, int count);
    void AddLight(BehaviourTreeBuilder& tree, char block, bool isFirst, bool dithers);
    void AddPattern(BehaviourTreeBuilder& tree, std::string_view pattern, bool dithers);
    void AddTold(BehaviourTreeBuilder& tree, const std::string& name, Function<void()> act);
    int LaneBesideParty() const;
    bool IsInReach(char block) const;
    std::int16_t LitOffset(char block) const;
    float LitTime(char block) const;
    int SafeSide(char block) const;
    std::int16_t OffsetOf(int side) const;

    Ref<LineAttackAction> AttackBiteAction;
    Ref<LaserImpactAttackAction> AttackOutrangeLaserImpact;
    Ref<MechaSharkSpecialAttack> AttackSpecial;
    Ref<ShineAction> Shine;
    Ref<EnemySkillAction> Seek;
    Ref<Entity> Night;           // while he thinks that it is getting dark
    float laserInterval = 0.4f;  // seconds between the shots of one burst: one lane after another
    int _swingFrom = 1;          // or -1: the edge at which they begin, for a whole pattern
    int _litLane = 0;            // of players' lanes, while a burst comes
    int _dives = 0;              // in which it looked for somebody
    bool _hasDivedNear = false;  // in this visit
    bool _hasDived = false;      // when it was far away the last time
};

FIELDS(MechaSharkBehaviour, BASE(BossCustomizableBehaviour), AttackBiteAction, AttackOutrangeLaserImpact, AttackSpecial,
       Shine, Seek, Night, laserInterval)

namespace {

// It swims in the middle: -2 and -1 are the players' lanes to its left, 1 and 2 those to its right.
int LaneAt(int side) { return side < 0 ? side + 2 : side + 1; }

constexpr std::string_view Near_Patterns[] = {"A", "B", "C", "D", "E"};
constexpr std::string_view Late_Patterns[] = {"A", "B", "DE", "ED", "K"};  // near, and his life runs low
constexpr std::string_view Far_Patterns[] = {"F", "G", "H", "I", "J", "K"};

bool IsBurst(char block) { return block >= 'H' && block <= 'J'; }

}

// It would be lighter than the dark in which he looks for his lamp.
void MechaSharkBehaviour::OnStep()
{
    const bool begins = IsInsanity() && !Night->IsActive();
    if (!begins || !Seek->Self().Find("Dark")->IsActive()) Night->SetActive(IsInsanity());
}

// Whoever interrupts him finds him where he was.
void MechaSharkBehaviour::OnStateChanged()
{
    _hasDivedNear = false;
    AttackSpecial->Return();
}

std::int16_t MechaSharkBehaviour::OffsetOf(int side) const
{
    return LaneOffsetTo(LaneAt(side), *LaneMovement()).value_or(0);
}

BehaviourTreeBuilder MechaSharkBehaviour::CreateAttacks(State state)
{
    auto tree = BehaviourTreeBuilder::Create();
    if (state == State::Anger) {
        tree.Sequence("必殺技");
        AddTold(tree, "始まり", [this] { Tricks().OnTrick(true); });
        tree.EnemyAction("必殺技", CreateEnemySkillExecutor(*AttackSpecial, *this, ParamCreator()));
        AddBlock(tree, 'K');
        AddTold(tree, "終わり", [this] { Tricks().OnTrick(false); });
        return tree.End();
    }
    const std::span<const std::string_view> near(Near_Patterns), late(Late_Patterns), far(Far_Patterns);
    const auto addTable = [&](bool isInsanity) {
        const auto patterns = state != State::Infight ? far : isInsanity ? late : near;
        const float seconds = GetRepeatTime(*EnemyController().Emy(), state, isInsanity);
        tree.RepeatTime("ステート時間", seconds).Sequence("行動のち待機").WeightedRandomSelector("攻撃抽選");
        for (const auto pattern : patterns) {
            const bool dives = pattern == "K", isFar = state == State::Outrange;
            tree.Weight("行動パターン", [=, this] {
                const bool isDue = isFar ? dives != (_hasDived && _dives > 1) : !isInsanity || dives != _hasDivedNear;
                return isDue && IsInReach(pattern.front()) ? 1 : 0;
            });
            AddPattern(tree, pattern, isInsanity && !isFar);
            tree.End();
        }
        tree.End().End().End();
    };
    const auto isStrong = [this] { return 2 * EnemyController().HP() >= EnemyController().GetMaxHP(); };
    tree.Sequence("初動のち攻撃").SubTree(CreateOpeningTree(Master().SkillPatterns, Tricks(), state));
    tree.Selector("HP50%以下で発狂モードに").Sequence("条件で実行").Condition("HPチェック", isStrong);
    addTable(false);
    tree.End();
    addTable(true);
    return tree.End().End();
}

void MechaSharkBehaviour::AddTold(BehaviourTreeBuilder& tree, const std::string& name, Function<void()> act)
{
    tree.Do(name, [act] {
        act();
        return BehaviourNodeStatus::Succeeded;
    });
}

void MechaSharkBehaviour::AddPattern(BehaviourTreeBuilder& tree, std::string_view pattern, bool dithers)
{
    tree.Sequence(std::string(pattern));
    AddTold(tree, "始まり", [this, pattern] {
        if (CurrentState().Value() == State::Outrange) _hasDived = pattern == "K";
        _hasDivedNear |= CurrentState().Value() == State::Infight && pattern == "K";
        Tricks().OnTrick(true);
    });
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        AddLight(tree, pattern[i], i == 0, dithers && i == 0);
        AddBlock(tree, pattern[i]);
    }
    AddTold(tree, "終わり", [this] { Tricks().OnTrick(false); });
    tree.End();
}

// Near enough to be reached in time, and never where it already is: there is something to do each time.
int MechaSharkBehaviour::LaneBesideParty() const
{
    const int lanes = PlayerLaneCount(*LaneMovement());
    const auto party = RunCoordinator::Instance().MyPlayer();
    const int here = party ? party->CurrentLaneIndex() : 0, there = here + _swingFrom;
    return there >= 0 && there < lanes ? there : here - _swingFrom;
}

std::int16_t MechaSharkBehaviour::LitOffset(char block) const
{
    return IsBurst(block) ? LaneOffsetTo(_litLane, *LaneMovement()).value_or(0) : OffsetOf(SafeSide(block));
}

// For ever, unless his life is nearly gone. Then it is out a moment before the first mouth shuts.
float MechaSharkBehaviour::LitTime(char block) const
{
    constexpr float lit = 0.95f;
    const bool isWeak = 3 * EnemyController().HP() < EnemyController().GetMaxHP();
    return isWeak && !IsBurst(block) ? lit : 0;
}

// The last lanes of a sweep, or those beside a bite.
int MechaSharkBehaviour::SafeSide(char block) const
{
    switch (block) {
        case 'A':
        case 'G':
            return -2;
        case 'B':
        case 'F':
            return 2;
        case 'D':
            return 1;
        case 'E':
            return -1;
        default:
            return 2 * _swingFrom;
    }
}

// Nobody has to run over all of the road to be in its light.
bool MechaSharkBehaviour::IsInReach(char block) const
{
    constexpr int furthest = 2;
    const auto party = RunCoordinator::Instance().MyPlayer();
    return !party || std::string_view("ABFG").find(block) == std::string_view::npos ||
           std::abs(party->CurrentLaneIndex() - LaneAt(SafeSide(block))) <= furthest;
}

// What he has sent off before may still be on its way to where he would shine. When he dithers his light falls beside
// the lane first, and hops there just before eyes open.
void MechaSharkBehaviour::AddLight(BehaviourTreeBuilder& tree, char block, bool isFirst, bool dithers)
{
    tree.WaitCondition("前の攻撃が通り過ぎるまで", [this] { return Tricks().HasPassed(); });
    if (block == 'K') {
        tree.WaitCondition("お礼の言葉が消えるまで", [] { return World::Current().FindAll<Boon>(false).empty(); });
        return;
    }
    AddAction(tree, "灯り", Shine, [this, block, isFirst, dithers] {
        if (isFirst) _swingFrom = SharedRandom().Range(0, 2) == 0 ? 1 : -1;
        _litLane = LaneBesideParty();
        const int lit = LitOffset(block), inwards = lit < OffsetOf(1) ? 1 : -1;
        const float seconds = dithers ? 0 : LitTime(block);
        return ShineAction::CreateParam(static_cast<std::int16_t>(dithers ? lit + inwards : lit), isFirst, seconds);
    });
    if (!dithers) return;
    constexpr float wrong = 0.4f;
    tree.Wait("あれ？", wrong);
    AddAction(tree, "灯り", Shine,
              [this, block] { return ShineAction::CreateParam(LitOffset(block), false, LitTime(block)); });
}

void MechaSharkBehaviour::AddBlock(BehaviourTreeBuilder& tree, char block)
{
    constexpr float quick = 0.3f, slow = 0.45f;
    switch (block) {
        case 'A':
            return AddBites(tree, "右から噛みつき", {2, 1, -1}, quick);
        case 'B':
            return AddBites(tree, "左から噛みつき", {-2, -1, 1}, quick);
        case 'C':
            return AddBites(tree, "中央噛みつき", {-1, 1}, 0);
        case 'D':
            return AddBites(tree, "右噛みつき", {-2, -1}, 0);
        case 'E':
            return AddBites(tree, "左噛みつき", {2, 1}, 0);
        case 'F':
            return AddBites(tree, "遠距離噛みつき", {-2, -1, 1}, slow);
        case 'G':
            return AddBites(tree, "遠距離噛みつき", {2, 1, -1}, slow);
        case 'H':
            return AddLaserImpact(tree, 3);
        case 'I':
            return AddLaserImpact(tree, 4);
        case 'K':
            AddTold(tree, "もぐる", [this] { ++_dives; });
            tree.EnemyAction("もぐって探す", CreateEnemySkillExecutor(*Seek, *this, Seek->CreateParamCreator(nullptr)));
            return;
        default:
            return AddLaserImpact(tree, 5);
    }
}

// A mouth on each lane, one after another or all at once. He snaps with the first.
void MechaSharkBehaviour::AddBites(BehaviourTreeBuilder& tree, const std::string& name,
                                   std::initializer_list<int> sides, float apart)
{
    const auto aim = [=, this, sides = std::vector(sides)] {
        std::vector<EnemyAttackRange> bites;
        for (const int side : sides) {
            const auto number = static_cast<std::int16_t>(bites.size());
            bites.push_back({.LaneOffset = OffsetOf(side),
                             .LineOffset = 2,
                             .Depth = 4,
                             .ActionIndex = static_cast<std::int16_t>(number == 0 ? 0 : -1),
                             .Time = apart * static_cast<float>(number)});
        }
        return AttackBiteAction->CreateParam(bites);
    };
    tree.EnemyAction(name, CreateEnemySkillExecutor(*AttackBiteAction, *this, aim));
}

// One after the other, over all lanes but the one in the light. The first comes to where the party was.
void MechaSharkBehaviour::AddLaserImpact(BehaviourTreeBuilder& tree, int count)
{
    const auto aim = [this, count] {
        std::vector<OffsetAndDelay> shots;
        const int lanes = PlayerLaneCount(*LaneMovement());
        const auto party = RunCoordinator::Instance().MyPlayer();
        int lane = party ? party->CurrentLaneIndex() : 0;
        while (lanes > 1 && static_cast<int>(shots.size()) < count) {
            const auto offset = LaneOffsetTo(lane, *LaneMovement());
            const float delay = laserInterval * static_cast<float>(shots.size());
            if (lane != _litLane && offset) shots.push_back({*offset, delay, false});
            lane = (lane + 1) % lanes;
        }
        return AttackOutrangeLaserImpact->CreateParam(shots);
    };
    tree.EnemyAction(std::to_string(count) + "連続レーザー",
                     CreateEnemySkillExecutor(*AttackOutrangeLaserImpact, *this, aim));
}

}
