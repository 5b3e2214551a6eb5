/*
 * Builds a behaviour tree for each state and registers it: Ready leads to Infight, Infight to
 * Outrange and back, Stun to Outrange and Anger to Infight. The helpers append shared parts to the
 * builder that they are given. Each End closes what was opened last, so a helper has to close just
 * what it opened itself. The lambdas capture this and ask his anger, shields and tricks while the
 * tree runs, not while it is built.
 */
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/bosses/actions/spawn_rest_aroma_action.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/data/helpers/pickers.h"
#include "game/data/models/enemy.h"
#include "game/enemies/ai/boss_state_actions.h"
#include "game/enemies/ai/change_state_action.h"
#include "game/enemies/ai/move_actions.h"
#include "game/enemies/enemy_controller.h"

// What a boss does in each of his states. Its attacks are data: patterns of his master's skills.

namespace Orvane {

void BossCustomizableBehaviour::BuildTrees()
{
    SetBehaviour(State::Ready, CreateInitializeState());
    SetBehaviour(State::Infight, CreateInFightBehaviour());
    SetBehaviour(State::Outrange, CreateOutRangeBehaviour());
    SetBehaviour(State::Stun, CreateStunBehaviour());
    if (_anger.IsKnown()) SetBehaviour(State::Anger, CreateAngerBehaviour());
}

BehaviourTreeBuilder BossCustomizableBehaviour::CreateInitializeState()
{
    auto tree = BehaviourTreeBuilder::Create();
    tree.Sequence("初回処理").Wait("生成されてからの待機", firstWaitTime);
    AddMove(tree, "初期位置へ", MoveInitial);
    AddNextWeakness(tree);
    AddMoment(tree, Moment::Announced);
    AddStateChange(tree, State::Infight);
    return tree.End();
}

BehaviourTreeBuilder BossCustomizableBehaviour::CreateInFightBehaviour()
{
    auto tree = BehaviourTreeBuilder::Create();
    // The markers' half repeats for ever, so this parallel doesn't come to an end by itself: the
    // state change in the other half takes him out of it.
    tree.Parallel("弱点移動させつつ行動", ParallelPolicy::BothMust).Sequence("移動のち行動");
    AddMove(tree, "前進", MoveForward);
    AddAction(tree, "属性切り替え演出", ChangeAttributeEffect);
    AddMoment(tree, Moment::Near);
    constexpr float outOfBreath = 4;
    // The inner parallel is done as soon as one of its two is. With several shields left its
    // condition holds at once; with one left he stands there for up to 4 seconds, then waits on
    // while that one is held. Owed strikes skip both waits.
    tree.SubTree(CreateAttacks(State::Infight))
        .Parallel("あと一つなら息切れ", ParallelPolicy::OnlyOneMust)
        .WaitCondition("弱点が残っている", [this] { return _tricks.OwesStrikes() || !_shields.IsNearlyOpen(); })
        .Wait("息切れ", outOfBreath)
        .End()
        .WaitCondition("最後の弱点が割れるまで待機",
                       [this] { return _tricks.OwesStrikes() || !_shields.IsLastHeld(); });
    AddWayTo(tree, State::Outrange);
    tree.End();
    AddMarkerMoves(tree);
    return tree.End();
}

BehaviourTreeBuilder BossCustomizableBehaviour::CreateOutRangeBehaviour()
{
    auto tree = BehaviourTreeBuilder::Create();
    tree.Sequence("移動のち行動");
    AddMove(tree, "後退", MoveRear);
    AddMoment(tree, Moment::Far);
    tree.SubTree(CreateAttacks(State::Outrange));
    AddNextWeakness(tree);
    AddMoment(tree, Moment::Returning);
    AddStateChange(tree, State::Infight);
    return tree.End();
}

BehaviourTreeBuilder BossCustomizableBehaviour::CreateAngerBehaviour()
{
    auto tree = BehaviourTreeBuilder::Create();
    tree.Sequence("怒りステート行動");
    RagesNear ? AddMove(tree, "前進", MoveForward) : AddMove(tree, "後退", MoveRear);
    // Forget stands behind the attacks, so his anger lasts until they are through. If he leaves
    // this state before that, the step isn't reached.
    tree.Wait("待機", angerWaitTime).SubTree(CreateAttacks(State::Anger)).Do("必殺技後の後処理", [this] {
        _anger.Forget();
        return BehaviourNodeStatus::Succeeded;
    });
    AddNextWeakness(tree);
    AddStateChange(tree, State::Infight);
    return tree.End();
}

BehaviourTreeBuilder BossCustomizableBehaviour::CreateStunBehaviour()
{
    auto tree = BehaviourTreeBuilder::Create();
    tree.Sequence("気絶ステート行動");
    // The index is read when the executor asks for its parameters, so it is that of the stun at
    // hand and not of the time when the tree was built.
    AddAction(tree, "気絶演出完了待機", Allout,
              [this] { return AlloutAction::CreateParam(static_cast<std::int16_t>(StunCausePointIndex)); });
    tree.Do("ラッシュの恨み", [this] {
        _anger.MindRush();
        return BehaviourNodeStatus::Succeeded;
    });
    AddMoment(tree, Moment::Awake);
    AddWayTo(tree, State::Outrange);
    return tree.End();
}

// ---- Parts of them ----

void BossCustomizableBehaviour::AddMoment(BehaviourTreeBuilder& tree, Moment moment)
{
    // Here only Announced adds a node; for the other moments the tree stays as it was, and the
    // sequence goes on with its next step.
    if (moment == Moment::Announced) tree.WaitCondition("戦闘開始まで待機", [this] { return wasStartBattle; });
}

BehaviourTreeBuilder BossCustomizableBehaviour::CreateAttacks(State state)
{
    const auto& patterns = Master().SkillPatterns;
    return state == State::Anger ? CreateAngerPatternTree(patterns, _tricks)
                                 : CreateSkillPatternTree(patterns, _tricks, state);
}

// One that his template doesn't have is left out, so that he goes on.
BehaviourTreeBuilder& BossCustomizableBehaviour::AddAction(BehaviourTreeBuilder& tree, const std::string& name,
                                                           const Ref<EnemyAction>& action, ParamCreator createParam)
{
    if (action) return tree.EnemyAction(name, CreateExecutor(*action, *this, std::move(createParam)));
    LogWarning(Format("{0} has no action for {1}", Master().ID, name));
    // The builder comes back all the same, since callers such as AddWayTo chain End to it.
    return tree;
}

void BossCustomizableBehaviour::AddMove(BehaviourTreeBuilder& tree, const std::string& name,
                                        const Ref<MoveActionBase>& move)
{
    // An empty move doesn't get as far as this lambda: AddAction tests it first and drops the
    // lambda with it.
    AddAction(tree, name, move, [move] { return move->CreateParam(); });
}

void BossCustomizableBehaviour::AddNextWeakness(BehaviourTreeBuilder& tree)
{
    // ChangeNextAttribute is called inside the lambda, so the attribute is picked when the
    // parameters are made and isn't fixed with the tree.
    AddAction(tree, "弱点変更", ChangeWeakness,
              [this] { return ChangeWeaknessAction::CreateParam(ChangeNextAttribute()); });
}

void BossCustomizableBehaviour::AddStateChange(BehaviourTreeBuilder& tree, State state)
{
    AddAction(tree, state == State::Infight ? "近距離状態へ" : "遠距離状態へ", ChangeStateAction,
              [state] { return ChangeStateAction::To(state); });
}

// Who is angry loses scents on the way.
void BossCustomizableBehaviour::AddWayTo(BehaviourTreeBuilder& tree, State state)
{
    if (!SpawnRestAroma) return AddStateChange(tree, state);
    tree.Parallel("移動しながらレストアロマを生成する", ParallelPolicy::OnlyOneMust).Sequence("移動");
    AddStateChange(tree, state);
    // This End closes the walk alone. The two at the end of the method close the scents' sequence
    // and then the parallel around both.
    tree.End().Sequence("レストアロマを生成する").Condition("怒りゲージが 0 より大きい時のみ生成", [this] {
        return _anger.Rate() > 0;
    });
    AddMoment(tree, Moment::Aroma);
    AddAction(tree, "レストアロマを生成する", SpawnRestAroma).End().End();
}

void BossCustomizableBehaviour::AddMarkerMoves(BehaviourTreeBuilder& tree)
{
    constexpr int forEver = -1, lanes = 4;
    constexpr float longRest = 100;  // one time in five his anger stays where it is
    tree.Parallel("弱点マーカーと怒りマーカーをランダムで移動", ParallelPolicy::BothMust)
        .Repeat("Repeat", forEver)
        .Sequence("Random")
        .Wait("待機", weaknessInterval)
        .Do("弱点シャッフル",
            [this] {
                // Shields without lanes may be waiting for his opening to be done; a shuffle would
                // give them lanes and bring them up too early.
                if (_shields.ArePlaced()) ShuffleWeakness();
                return BehaviourNodeStatus::Succeeded;
            })
        .End()
        .End();
    if (_anger.IsKnown()) {
        const auto random = std::make_shared<NonOverlappingRandom>();
        tree.Repeat("Repeat", forEver)
            .Sequence("怒りマーカーの移動")
            .WaitCondition("怒りゲージが 0 より大きくなるまで待機", [this] { return _anger.Rate() > 0; })
            .CustomRandomSelector("ランダムで怒りマーカー移動", [random](int count) { return random->Next(0, count); });
        for (int lane = 0; lane < lanes; ++lane) {
            tree.Do("怒りマーク移動", [this, lane] {
                _anger.GoTo(lane);
                return BehaviourNodeStatus::Succeeded;
            });
        }
        // The first End closes the selector, so the short wait follows whichever child was picked;
        // the other two close the sequence and the repeat.
        tree.Wait("待機", longRest).End().Wait("待機", weaknessInterval).End().End();
    }
    tree.End();
}

}
