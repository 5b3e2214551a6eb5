#include <span>
#include <string_view>

#include "engine/core/random.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/shine_action.h"
#include "game/bosses/actions/special_attack_action.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// What it begins with near the party is data; all else are blocks of its own, A to J, in patterns that are all drawn
// alike. Each leaves a lane out, and its lamp shines there: who stands in the light isn't struck. K goes without the
// lamp: it dives, and looks for somebody. From afar it does so every other time. After its great attack it
// has already been for a walk, and begins with nothing else.
class MechaSharkBehaviour final : public BossCustomizableBehaviour {
private:
    using Range = EnemyAttackRange;

    BehaviourTreeBuilder CreateAttacks(State state) override;
    void OnStep() override { Night->SetActive(IsInsanity()); }
    void AddBlock(BehaviourTreeBuilder& tree, char block);
    void AddLaser(BehaviourTreeBuilder& tree, const std::string& name, const Ref<LaserAttackAction>& action, Range from,
                  Range to);
    void AddLaserImpact(BehaviourTreeBuilder& tree, int count);
    void AddLight(BehaviourTreeBuilder& tree, char block, bool isFirst);
    void AddPattern(BehaviourTreeBuilder& tree, std::string_view pattern);
    void AddTold(BehaviourTreeBuilder& tree, const std::string& name, Function<void()> act);
    int LaneBesideParty() const;
    std::int16_t LitOffset(char block) const;
    int SafeSide(char block) const;
    std::int16_t OffsetOf(int side) const;
    Range Aimed(Range range) const
    {
        range.LaneOffset = OffsetOf(range.LaneOffset);
        return range;
    }

    Ref<LineAttackAction> AttackBiteAction;
    Ref<LaserAttackAction> AttackInfightCleaveL, AttackInfightCleaveR, AttackInfightLaser;
    Ref<LaserAttackAction> AttackOutrangeCleaveL, AttackOutrangeCleaveR;
    Ref<LaserImpactAttackAction> AttackOutrangeLaserImpact;
    Ref<SpecialAttackAction> AttackSpecial;
    Ref<ShineAction> Shine;
    Ref<EnemySkillAction> Seek;
    Ref<EnemySkillAction> Reunion;  // after his great attack
    Ref<Entity> Night;              // while he thinks that it is getting dark
    float laserInterval = 0.4f;     // seconds between the shots of one burst: one lane after another
    int _swingFrom = 1;             // or -1: the edge at which they begin, for a whole pattern
    int _litLane = 0;               // of players' lanes, while a burst comes
    bool _hasWalked = false;        // in its light, after its great attack
    bool _hasDived = false;         // when it was far away the last time
};

FIELDS(MechaSharkBehaviour, BASE(BossCustomizableBehaviour), AttackBiteAction, AttackInfightCleaveL,
       AttackInfightCleaveR, AttackInfightLaser, AttackOutrangeCleaveL, AttackOutrangeCleaveR,
       AttackOutrangeLaserImpact, AttackSpecial, Shine, Seek, Reunion, Night, laserInterval)

namespace {

constexpr std::string_view Near_Patterns[] = {"A", "B", "C", "DE", "ED", "DDE", "EED", "DC", "EC", "EAC", "DBC"};
constexpr std::string_view Far_Patterns[] = {"F", "G", "H", "I", "J", "K"};

bool IsBurst(char block) { return block >= 'H' && block <= 'J'; }

}

// It swims in the middle: -2 and -1 are the players' lanes to its left, 1 and 2 those to its right.
std::int16_t MechaSharkBehaviour::OffsetOf(int side) const
{
    return LaneOffsetTo(side < 0 ? side + 2 : side + 1, *LaneMovement()).value_or(0);
}

BehaviourTreeBuilder MechaSharkBehaviour::CreateAttacks(State state)
{
    auto tree = BehaviourTreeBuilder::Create();
    if (state == State::Anger) {
        tree.Sequence("必殺技").EnemyAction("必殺技", CreateEnemySkillExecutor(*AttackSpecial, *this, ParamCreator()));
        tree.EnemyAction("再会", CreateEnemySkillExecutor(*Reunion, *this, Reunion->CreateParamCreator(nullptr)));
        AddTold(tree, "灯りの中", [this] { _hasWalked = true; });
        return tree.End();
    }
    const std::span<const std::string_view> near(Near_Patterns), far(Far_Patterns);
    const auto patterns = state == State::Infight ? near : far;
    const auto addTable = [&](bool isInsanity) {
        const float seconds = GetRepeatTime(*EnemyController().Emy(), state, isInsanity);
        tree.RepeatTime("ステート時間", seconds).Sequence("行動のち待機").WeightedRandomSelector("攻撃抽選");
        for (const auto pattern : patterns) {
            const bool dives = pattern == "K", isFar = state == State::Outrange;
            tree.Weight("行動パターン", [=, this] { return isFar && dives == _hasDived ? 0 : 1; });
            AddPattern(tree, pattern);
            tree.End();
        }
        tree.End().End().End();
    };
    const auto isStrong = [this] { return 2 * EnemyController().HP() >= EnemyController().GetMaxHP(); };
    tree.Sequence("初動のち攻撃").Selector("初動");
    tree.Sequence("散歩のあと").Condition("散歩してきた", [this, state] {
        return state == State::Infight && _hasWalked;
    });
    AddTold(tree, "初動なし", [this] {
        _hasWalked = false;
        OnOpened();
    });
    tree.End().SubTree(CreateOpening(state)).End();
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

void MechaSharkBehaviour::AddPattern(BehaviourTreeBuilder& tree, std::string_view pattern)
{
    tree.Sequence(std::string(pattern));
    AddTold(tree, "始まり", [this, pattern] {
        if (CurrentState().Value() == State::Outrange) _hasDived = pattern == "K";
        OnTrick(true);
    });
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        AddLight(tree, pattern[i], i == 0);
        AddBlock(tree, pattern[i]);
    }
    AddTold(tree, "終わり", [this] { OnTrick(false); });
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

// What he has sent off before may still be on its way to where he would shine.
void MechaSharkBehaviour::AddLight(BehaviourTreeBuilder& tree, char block, bool isFirst)
{
    tree.WaitCondition("前の攻撃が通り過ぎるまで", [this] { return HasPassed(); });
    if (block == 'K') return;
    AddAction(tree, "灯り", Shine, [this, block, isFirst] {
        if (isFirst) _swingFrom = SharedRandom().Range(0, 2) == 0 ? 1 : -1;
        _litLane = LaneBesideParty();
        return ShineAction::CreateParam(LitOffset(block), isFirst);
    });
}

void MechaSharkBehaviour::AddBlock(BehaviourTreeBuilder& tree, char block)
{
    const auto bite = [&](const std::string& name, Range first, Range second) {
        const auto aim = [=, this] { return AttackBiteAction->CreateParam({Aimed(first), Aimed(second)}); };
        tree.EnemyAction(name, CreateEnemySkillExecutor(*AttackBiteAction, *this, aim));
    };
    switch (block) {
        case 'A':
            return AddLaser(tree, "右近距離薙ぎ払い", AttackInfightCleaveR, {2, 1, 1, 3, 0, 0}, {-1, 1, 1, 3, 0, 0.6f});
        case 'B':
            return AddLaser(tree, "左近距離薙ぎ払い", AttackInfightCleaveL, {-2, 1, 1, 3, 0, 0}, {1, 1, 1, 3, 0, 0.6f});
        case 'C':
            return AddLaser(tree, "中央レーザー", AttackInfightLaser, {-1, 1, 2, 3, 0, 0}, {-1, 1, 2, 3, 0, 2});
        case 'D':
            return bite("右噛みつき", {-2, 1, 1, 3, 0, 0}, {-1, 1, 1, 3, -1, 0});
        case 'E':
            return bite("左噛みつき", {1, 1, 1, 3, 0, 0}, {2, 1, 1, 3, -1, 0});
        case 'F':
            return AddLaser(tree, "遠距離薙ぎ払い", AttackOutrangeCleaveR, {-2, 1, 1, 3, 0, 0}, {1, 1, 1, 3, 0, 0.5f});
        case 'G':
            return AddLaser(tree, "遠距離薙ぎ払い", AttackOutrangeCleaveL, {2, 1, 1, 3, 0, 0}, {-1, 1, 1, 3, 0, 0.5f});
        case 'H':
            return AddLaserImpact(tree, 3);
        case 'I':
            return AddLaserImpact(tree, 4);
        case 'K':
            tree.EnemyAction("もぐって探す", CreateEnemySkillExecutor(*Seek, *this, Seek->CreateParamCreator(nullptr)));
            return;
        default:
            return AddLaserImpact(tree, 5);
    }
}

void MechaSharkBehaviour::AddLaser(BehaviourTreeBuilder& tree, const std::string& name,
                                   const Ref<LaserAttackAction>& action, Range from, Range to)
{
    const auto aim = [=, this] { return action->CreateParam({Aimed(from), Aimed(to)}); };
    tree.EnemyAction(name, CreateEnemySkillExecutor(*action, *this, aim));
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
