#include <algorithm>
#include <set>
#include <utility>

#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Teaches the first fight. What is new he shows once, and gives the player time for it; while the tutorial explains, he
// waits. His shields stay on their lanes until the first rush, so that one can dash at them. Nobody rushes at him
// before he has struck twice.
class TutorialBossBehaviour final : public BossCustomizableBehaviour {
private:
    using Step = InGameTutorialType;
    static constexpr int Strikes = 2;  // before anybody rushes at him

    void OnInitialize() override;
    void AddMoment(BehaviourTreeBuilder& tree, Moment moment) override;
    BehaviourTreeBuilder CreateAttacks(State state) override;
    bool MindsBlows() override;

    void AddTeaching(BehaviourTreeBuilder& tree, Step step, float delay);
    void AddPause(BehaviourTreeBuilder& tree, Step until, float seconds);
    float RestOfPause(Step until, float rest);
    void Raise(Step step, float delay);
    void BringShields();
    bool HasTried(Step step);
    bool IsKnown(Step step) const { return _raised.contains(step); }

    float InfightAttackInterval = 0;  // seconds before each pattern
    float OutrangeAttackInterval = 0;
    float InfightWaitTime = 6;  // for trying out what was taught
    float PracticeTime = 1;     // for trying again what has just been done
    float ReadTime = 1.7f;      // a line, before he does what it warns of
    float InfightTextDelayTime = 0;
    float OutRangeTextDelayTime = 0;
    float ChanceTextDelayTime = 0;
    float AromaTextDelayTime = 0;

    std::set<Step> _raised;
    Scoped _stay;             // his shields
    bool _hasFallen = false;  // to a rush
    bool _isFirstBossSheldGesture = true;
};

FIELDS(TutorialBossBehaviour, BASE(BossCustomizableBehaviour), InfightAttackInterval, OutrangeAttackInterval,
       InfightWaitTime, PracticeTime, ReadTime, InfightTextDelayTime, OutRangeTextDelayTime, ChanceTextDelayTime,
       AromaTextDelayTime)

void TutorialBossBehaviour::OnInitialize()
{
    Tricks().Owe(Strikes);
    Shields().WaitForBlow();
    RunCoordinator::Instance()
        .Events.EndRushAttack
        .Subscribe([this](Unit) {
            _hasFallen = true;
            _stay = {};
            Raise(Step::BossChance, ChanceTextDelayTime);
        })
        .AddTo(this);
}

// His greatest attack shan't be the first that one sees of him.
bool TutorialBossBehaviour::MindsBlows()
{
    constexpr float half = 0.5f;
    return Tricks().Owed() < Strikes || AngerRateValue() < half;
}

void TutorialBossBehaviour::BringShields()
{
    Shields().Raise();
    if (!_hasFallen) _stay = Shields().StayPut();
}

void TutorialBossBehaviour::Raise(Step step, float delay)
{
    if (IsKnown(step)) return;
    Timer(delay)
        .Subscribe([this, step](std::int64_t) {
            if (_raised.insert(step).second) RunCoordinator::Instance().Events.TutorialEvent.OnNext(step);
        })
        .AddTo(this);
}

// ---- Lessons between his actions ----

void TutorialBossBehaviour::AddTeaching(BehaviourTreeBuilder& tree, Step step, float delay)
{
    tree.Do("チュートリアル表示", [this, step, delay] {
        Raise(step, delay);
        return BehaviourNodeStatus::Succeeded;
    });
}

// Only as long as the step is new; and until the tutorial has said what it says. He doesn't count while one reads.
void TutorialBossBehaviour::AddPause(BehaviourTreeBuilder& tree, Step until, float seconds)
{
    tree.Selector("チュートリアル表示待機")
        .Condition("表示済み", [this, until] { return IsKnown(until); })
        .WaitCondition("待機",
                       [this, until, left = seconds]() mutable { return (left = RestOfPause(until, left)) <= 0; })
        .End()
        .WaitCondition("説明文表示中だと停止", [] { return !RunCoordinator::Instance().IsStopMotion.Value(); });
}

// Whoever is quick needn't wait long. And nobody reads while a skill plays.
float TutorialBossBehaviour::RestOfPause(Step until, float rest)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (party && party->IsUsingSkill()) return rest;
    return (HasTried(until) ? std::min(rest, PracticeTime) : rest) - Time().delta;
}

bool TutorialBossBehaviour::HasTried(Step step)
{
    const auto isBroken = [](const auto& shield) { return shield->IsBroken(); };
    return step == Step::BossShield && std::ranges::any_of(Shields().All(), isBroken);
}

void TutorialBossBehaviour::AddMoment(BehaviourTreeBuilder& tree, Moment moment)
{
    BossCustomizableBehaviour::AddMoment(tree, moment);
    switch (moment) {
        case Moment::Near:
            tree.Do("シールドを出す", [this] {
                BringShields();
                return BehaviourNodeStatus::Succeeded;
            });
            AddTeaching(tree, Step::BossDash, ChanceTextDelayTime);
            AddTeaching(tree, Step::BossShield, InfightTextDelayTime);
            AddPause(tree, Step::BossShield, 2 * InfightWaitTime);
            tree.Selector("ジェスチャー終了待ち")
                .Condition("二回目から", [this] { return !std::exchange(_isFirstBossSheldGesture, false); })
                .Wait("待機", 0.8f)
                .End()
                .Do("チュートリアル表示", [this] {
                    Raise(IsKnown(Step::BossBrake) ? Step::BossRush : Step::BossBrake, InfightTextDelayTime);
                    return BehaviourNodeStatus::Succeeded;
                });
            AddPause(tree, Step::BossBrake, ReadTime);
            break;
        case Moment::Far:
            AddPause(tree, Step::BossEndure, 0);
            AddTeaching(tree, Step::BossEndure, OutRangeTextDelayTime);
            AddPause(tree, Step::BossEndure, 0);
            break;
        case Moment::Returning:
            tree.Do("レストアロマ投げるチュートリアル表示", [this] {
                if (IsKnown(Step::BossAroma)) Raise(Step::BossAromaThrow, InfightTextDelayTime);
                return BehaviourNodeStatus::Succeeded;
            });
            break;
        case Moment::Awake:
            AddTeaching(tree, Step::BossAroma, AromaTextDelayTime);
            AddPause(tree, Step::BossAroma, AromaTextDelayTime);
            break;
        case Moment::Aroma:
            AddTeaching(tree, Step::BossAroma, AromaTextDelayTime);
            break;
        case Moment::Announced:
            break;
    }
}

BehaviourTreeBuilder TutorialBossBehaviour::CreateAttacks(State state)
{
    auto attacks = BossCustomizableBehaviour::CreateAttacks(state);
    if (state == State::Anger) return attacks;
    const float interval = state == State::Infight ? InfightAttackInterval : OutrangeAttackInterval;
    return BehaviourTreeBuilder::Create()
        .RepeatTime("Repeat", GetRepeatTime(*EnemyController().Emy(), state, false))
        .Sequence("待機のち行動")
        .Wait("待機", interval)
        .SubTree(attacks)
        .End()
        .End();
}

}
