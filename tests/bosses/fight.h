#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>
#include <stdexcept>

#include <gtest/gtest.h>

#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/weakness_point.h"
#include "game/data/models/enemy.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/attacks/tracking_debuff_object.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/run/layer.h"
#include "game/run/warning_area.h"
#include "tests/enemies/team.h"

using namespace Orvane;

inline void StrikeNobody()
{
    for (const auto& hero : EnemyCourse::Run().MyPlayer()->AllCharacter()) {
        hero->Self().Find("AttackRangeParent/Front/AttackCollider")->layer = Layer::Default;
    }
}

// A heavy blow may take all that beginners have.
inline void LiveLong()
{
    for (auto* life : {&EnemyCourse::Run().MaxHp, &EnemyCourse::Run().Hp}) life->Set(1'000'000);
}
inline void Refill() { EnemyCourse::Run().Hp.Set(EnemyCourse::Run().MaxHp.Value()); }
inline bool HasLostLife() { return EnemyCourse::Run().Hp.Value() < EnemyCourse::Run().MaxHp.Value(); }

// Where one watches what a boss does for as long as it takes: no stage goes by, and the party neither strikes him nor
// falls. What comes along the lanes may meet the party at another time than on a course that runs.
class WatchedCourse : public EnemyCourse {
public:
    WatchedCourse()
    {
        Begin();
        Run().StopStage();
        StrikeNobody();
        LiveLong();
    }
};

// A boss before a party that stands still. What he does is counted: motions that he begins, and changes of his state.
class Fight {
public:
    Fight(EnemyCourse& course, const std::string& id) : Fight(Make(course, id), id) {}
    Fight(engine::net::NetplayView& view, const std::string& id)
        : boss(view.Get<EnemyController>()), _behaviour(view.Get<BossCustomizableBehaviour>())
    {
        auto& run = EnemyCourse::Run();
        view.Self().SetParent(&run.ObjectRoot());
        view.Self().SetActive(true);
        const float at = run.BasePosition() + 24;
        boss->Initialized(run.Stage().GetLane(at, Lane::FilterType::Enemy, 1), at,
                          MasterLoader::GetMaster<Models::Enemy>(id), true);
        EXPECT_TRUE(boss->IsUntouchable()) << "he hasn't come in yet";
        boss->StartBattle();
        EXPECT_FALSE(boss->IsUntouchable());
        OnMotion(
            [this](const std::string& motion) { acts += !motion.empty() && motion != "idle" && motion != "damage"; });
        _behaviour->CurrentState()
            .Subscribe([this](BehaviourState state) {
                states.insert(state);
                order.push_back(state);
            })
            .AddTo(_life);
        // Nobody leads a rush here: it is over after a while.
        run.Events.StartRushAttack.Delay(6)
            .Subscribe([&run](const InGameEvents::AlloutParameter&) { run.Events.EndRushAttack.OnNext(); })
            .AddTo(_life);
    }
    static engine::net::NetplayView& Make(EnemyCourse& course, const std::string& id)
    {
        const auto address = Address(id);
        Prepare(course, id);
        return EnemyCourse::Run().Netplay().Instantiate(address, {}, {}, {std::int32_t{0}});
    }
    static void Prepare(EnemyCourse& course, const std::string& id)
    {
        course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address(id)}));
    }
    static std::string Address(const std::string& id)
    {
        return InGameLoader::GetEnemyAddress(*MasterLoader::GetMaster<Models::Enemy>(id));
    }

    const Models::EnemySkillData& Skill(const std::string& trick) const
    {
        const auto& skills = boss->Emy()->Skills;
        const auto skill = std::ranges::find(skills, trick, &Models::EnemySkillData::SkillTemplateName);
        if (skill == skills.end()) throw std::invalid_argument("he knows no " + trick);
        return *skill;
    }

    // One of his tricks, at once; on ground that he draws himself unless it is told.
    void Play(const std::string& name, std::optional<ActionParam> ground = {}) const
    {
        const auto& skill = Skill(name);
        const auto action = _behaviour->GetSkillAction(name);
        const auto draw = action->CreateParamCreator(&skill);
        if (!ground) ground = draw ? draw() : ActionParam();
        const EnemySkillActionParam param{boss->GetSkillIndex(*skill.SkillData), *ground};
        _behaviour->CallEnemyAction(0, *action, param.Pack()).Subscribe().AddTo(_life);
    }

    // Tells each motion that he begins; none has no name.
    template<class F> void OnMotion(F tell) const
    {
        boss->Self()
            .GetInChildren<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([tell](const engine::MotionTrack::Entry& entry) { tell(entry ? entry->name : ""); })
            .AddTo(_life);
    }

    void WaitForPlay() const { _behaviour->Distract(true); }  // he does nothing of his own
    void WaitForPlayNear(EnemyCourse& course) const
    {
        while (Current() != BehaviourState::Infight) course.Pass(0.1s);
        WaitForPlay();
    }
    void WaitForPlayAtShields(EnemyCourse& course) const
    {
        while (!AreShieldsUp()) course.Pass(0.1s);
        WaitForPlay();
    }

    BehaviourState Current() const { return _behaviour->CurrentState().Value(); }
    BossCustomizableBehaviour& Behaviour() const { return *_behaviour; }
    engine::Vector3 Place() const { return boss->Place().WorldPosition(); }
    std::vector<engine::Ref<WeaknessPoint>> Shields() const { return boss->Self().GetAllInChildren<WeaknessPoint>(); }
    bool AreShieldsUp() const
    {
        return std::ranges::all_of(Shields(), [](const auto& one) { return one->IsShown(); });
    }
    void BreakShields() const
    {
        for (const auto& shield : Shields()) shield->ForceAddValue(10000);
    }
    std::vector<float> ShieldPlaces() const
    {
        std::vector<float> places;
        for (const auto& shield : boss->Self().GetAllInChildren<WeaknessPoint>()) {
            places.push_back(shield->Place().WorldPosition().x);
        }
        return places;
    }

    engine::Ref<EnemyController> boss;
    int acts = 0;
    std::set<BehaviourState> states;
    std::vector<BehaviourState> order;

private:
    engine::Ref<BossCustomizableBehaviour> _behaviour;
    mutable engine::Life _life;
};

inline int LaneAt(float x) { return static_cast<int>(std::floor(x / LaneWidth)) + 2; }

// On which lanes there are some of these.
template<class T> std::set<int> LanesOf()
{
    std::set<int> lanes;
    for (const auto& one : engine::World::Current().FindAll<T>(false)) {
        lanes.insert(LaneAt(one->Place().WorldPosition().x));
    }
    return lanes;
}

inline void StandOn(int lane)
{
    auto& movement = EnemyCourse::Run().MyPlayer()->Movement();
    movement.ForceChangeLane(lane);
    movement.ForceMoveTransform();
}

// Seconds from now; then it goes on until the last one.
inline void LeapAt(EnemyCourse& course, const std::vector<double>& leaps, double until)
{
    double now = 0;
    const auto passUntil = [&](double time) {
        course.Pass(std::chrono::duration<double>(time - std::exchange(now, time)));
    };
    for (const double leap : leaps) {
        passUntil(leap);
        course.Run().Events.JumpEvent.OnNext();
    }
    passUntil(until);
}

// Runs up to his first shield and strikes. Whoever isn't there in time has to try again.
inline void StrikeFirstShield(const Fight& fight)
{
    const auto& run = EnemyCourse::Run();
    const auto party = run.MyPlayer();
    party->LaneMovement().ForceMove(run.BasePosition() + run.MoveLimitForward());
    StandOn(LaneAt(fight.ShieldPlaces().front()));
    party->CurrentCharacter().Attacks().Charge();
}

// Whether the ground there shows at this moment that it hurts: it is red, lit, or somebody with a red ring stands on
// it.
inline bool ShowsDanger(const engine::Vector3& at)
{
    const auto covers = [&at](const engine::Component& mark, float width, float before, float length) {
        constexpr float party = 0.5f;  // it isn't a point
        const auto start = mark.Place().WorldPosition();
        const float ahead = at.z - start.z + before;
        return std::abs(at.x - start.x) < width / 2 + party && ahead > -party && ahead < length + party;
    };
    auto& world = engine::World::Current();
    return std::ranges::any_of(world.FindAll<WarningArea>(false),
                               [&](const auto& one) { return covers(*one, one->Width, one->Before, one->Length); }) ||
           std::ranges::any_of(world.FindAll<Beam>(false),
                               [&](const auto& one) { return covers(*one, one->Width, 0, one->Length); }) ||
           std::ranges::any_of(world.FindAll<TrackingDebuffObject>(false),
                               [&](const auto& one) { return covers(*one, LaneWidth, 1.2f, 2.4f); });
}
inline bool IsPartyWarned() { return ShowsDanger(EnemyCourse::Run().MyPlayer()->Place().WorldPosition()); }
