/*
 * Drives a single party through its events and checks how it moves, jumps, fights, suffers and
 * changes its leader. A test builds a stage on which the party already runs, sends input with
 * OnNext, lets frames or seconds pass, and reads the party or the run. What is read straight after
 * OnNext must have happened at once; what is read after a pause may have been kept until the party
 * was free. Many pauses lie just before and just after a limit, so their lengths add up to the
 * time that is being tested.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/scenery/scenic.h"
#include "engine/scenery/world_sprite.h"
#include "engine/scenery/world_text.h"
#include "game/combat/state_manager.h"
#include "game/enemies/interval_hit_manager.h"
#include "game/player/character.h"
#include "game/player/dash_and_brake.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/player/player_skills.h"
#include "game/player/player_switching.h"
#include "game/player/status_notification_manager.h"
#include "game/run/ground.h"
#include "game/run/layer.h"
#include "game/run/warning_area.h"
#include "tests/enemies/course.h"

using namespace Orvane;

namespace {

using Swipe = InGameEvents::InputDirection;

// One party on the first stage, running.
class RunningParty : public EnemyCourse {
public:
    RunningParty()
    {
        // The party has run for a second before a test begins, and that second counts towards
        // whatever rests or cools down from the start.
        Begin();
        Pass(1s);
    }

    InGameEvents& Events() { return Run().Events; }
    PlayerController& Player() { return *Run().MyPlayer(); }
    void OpenGap() { SetGround(false); }
    void CloseGap() { SetGround(true); }
    // The distance ahead doesn't grow as the party runs: a dash ends near 2 and a knock back near
    // -2. The tests can therefore compare it with fixed numbers.
    Vector3 At() { return ShownPlace(Player().Self()); }

    // A block of stone on a lane, between two distances from the party.
    void Build(int lane, float from, float to)
    {
        auto& stone = World().NewEntity("Stone", &Run().StageRoot());
        stone.layer = Orvane::Layer::Ground;
        const float x = Run().Stage().GetCoord(Run().BasePosition(), Lane::FilterType::Player, lane).x;
        // From 5 to 6 gives a centre at 5.5 and a length of 1. A height of 2 around a centre at 1
        // sets its foot at 0, and a width of 1.4 keeps it within its lane, since lanes lie 1.5
        // apart.
        stone.place.SetWorldPosition({x, 1, (from + to) / 2});
        stone.Add<BoxCollider>()->size = {1.4f, 2, to - from};
    }

private:
    void SetGround(bool isThere)
    {
        // Switches the land off and doesn't remove it, so that CloseGap can bring it back. Stones
        // from Build are on the same layer and go with it, while colliders that are added later
        // stay on.
        for (const auto& one : World().FindAll<BoxCollider>()) {
            if (one->Self().layer == Orvane::Layer::Ground) one->SetEnabled(isThere);
        }
    }
};

}

TEST(Party, ChangesLanesQuicklyAndWithoutSwingingBeyond)
{
    RunningParty stage;
    const float from = stage.At().x;
    stage.Events().SwipeEvent.OnNext(Swipe::Right);
    std::vector<float> way;
    for (int i = 0; i < 40; ++i) {
        stage.Frame();
        // Lanes are 1.5 apart, so this is the share of the way that is done: 0 at the start and 1
        // on the next lane.
        way.push_back((stage.At().x - from) / 1.5f);
    }
    const std::pair<int, float> expected[] = {{4, 0.43f}, {6, 0.63f}, {10, 0.84f}, {15, 0.94f}};
    // The first entry was taken after one frame, so the state after four frames is at index 3.
    // There the share may lie between 0.31 and 0.55.
    for (const auto& [frames, share] : expected) EXPECT_NEAR(way[static_cast<std::size_t>(frames - 1)], share, 0.12f);
    // A spring that swings would pass 1 before it settles; 2 percent is all that is allowed.
    EXPECT_LT(*std::ranges::max_element(way), 1.02f);
    EXPECT_NEAR(way.back(), 1, 0.02f);
}

TEST(Party, IsHeldFastByABadStatusUntilAHitShakesItOff)
{
    const struct {
        BadStatusType status;
        // What the party can still do under the status, and whether a hit ends it. Bind, for one,
        // leaves it its lanes and its skill but not the change of leader.
        bool canMove, canSwitch, canUseSkill, isShakenOff;
    } cases[] = {
        {BadStatusType::Freeze, false, false, false, true}, {BadStatusType::SpiderWeb, false, false, false, true},
        {BadStatusType::Vortex, false, false, false, true}, {BadStatusType::WaterFlow, true, true, true, false},
        {BadStatusType::Bind, true, false, true, false},    {BadStatusType::ActionSkillLock, true, true, false, false},
        {BadStatusType::Poison, true, true, true, false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.status));
        RunningParty stage;
        auto& party = stage.Player();
        const auto& status = *party.CurrentStatus().Value();
        // Thirty seconds are far longer than the case takes, so a status that is gone at the end
        // was struck off and didn't run out.
        party.AddState(
            status,
            {.Time = 30, .StateType = StateType::BadStatus, .ParamType = static_cast<std::int16_t>(one.status)});
        stage.Frames(2);
        EXPECT_EQ(party.Switching().IsAbleToChangeChara(), one.canSwitch);
        EXPECT_EQ(party.Skills().IsCanUseActiveSkill(), one.canUseSkill);
        const int lane = party.CurrentLaneIndex();
        // From lane 0 it goes right and from any other left, so there is a lane to go to, and
        // staying can only come from the status.
        stage.Events().SwipeEvent.OnNext(lane == 0 ? Swipe::Right : Swipe::Left);
        stage.Frames(2);
        EXPECT_EQ(party.CurrentLaneIndex() != lane, one.canMove);
        // The flow of water leaves the lanes free but allows neither a dash nor a jump, which is
        // why the table's first column isn't enough here.
        const bool canLeap = one.canMove && one.status != BadStatusType::WaterFlow;
        stage.Events().SwipeEvent.OnNext(Swipe::Up);
        EXPECT_EQ(party.Pace().IsDashed(), canLeap);
        stage.Events().JumpEvent.OnNext();
        EXPECT_EQ(party.Movement().JumpCount(), canLeap ? 1 : 0);
        // One point and no knock back: even the lightest hit has to shake the status off.
        party.Hits().SyncDamage({.Infos = {{.Damage = 1}}});
        stage.Frames(2);
        EXPECT_EQ(!party.GetStateManager().IsBadStatus(status, one.status), one.isShakenOff);
    }
}

TEST(Party, IsAsOpenToBlowsWhenPoisonGnawsAtIt)
{
    RunningParty stage;
    auto& party = stage.Player();
    const auto& status = *party.CurrentStatus().Value();
    const auto suffer = [&](BadStatusType type, float value) {
        // With an interval of 1 the poison bites within the 1.2 seconds that pass below, and its
        // 2.5 seconds aren't over by then.
        party.AddState(status, {.Time = 2.5f,
                                .Interval = 1,
                                .Value = value,
                                .StateType = StateType::BadStatus,
                                .ParamType = static_cast<std::int16_t>(type)});
    };
    suffer(BadStatusType::Poison, 15);
    suffer(BadStatusType::SpiderWeb, 0);
    const int life = stage.Run().Hp.Value();
    stage.Pass(1.2s);
    EXPECT_LT(stage.Run().Hp.Value(), life);
    EXPECT_FALSE(party.IsInvincible());
    // A hit would have ended the web, as the table of statuses above has it. Poison takes life
    // without counting as one, so it neither frees the party nor leaves it invincible.
    EXPECT_TRUE(party.GetStateManager().IsSpiderWeb(status)) << "nobody has struck it off";
}

TEST(Party, GoesTheOtherWayWhileItIsConfused)
{
    RunningParty stage;
    auto& party = stage.Player();
    party.AddState(*party.CurrentStatus().Value(), {.Time = 30,
                                                    .StateType = StateType::BadStatus,
                                                    .ParamType = static_cast<std::int16_t>(BadStatusType::Confusion)});
    stage.Frames(2);
    const int lane = party.CurrentLaneIndex();
    stage.Events().SwipeEvent.OnNext(Swipe::Left);
    stage.Frames(2);
    // Left led to the right. The next swipe says right and has to lead back to the first lane,
    // though it comes before the first move is over.
    EXPECT_EQ(party.CurrentLaneIndex(), lane + 1);
    stage.Events().SwipeEvent.OnNext(Swipe::Right);  // a little early
    stage.Pass(0.3s);
    EXPECT_EQ(party.CurrentLaneIndex(), lane);
    stage.Events().SwipeEvent.OnNext(Swipe::Up);
    // Up and down are exchanged as well, so what would be a dash is a brake.
    EXPECT_TRUE(party.Pace().IsBraked());
}

TEST(Party, JumpsAsHighAndLongAsItsCurve)
{
    RunningParty stage;
    const float ground = stage.At().y;
    stage.Events().JumpEvent.OnNext();
    float top = 0;
    int frames = 0;
    // At least three frames are run, because the party may still count as grounded just after the
    // jump is asked for, and the loop would end before it had begun.
    do {
        stage.Frame();
        top = std::max(top, stage.At().y - ground);
    } while (++frames < 3 || !stage.Player().IsGrounded());
    EXPECT_NEAR(top, 1.97f, 0.05f);
    // At 60 frames a second 0.7 seconds are 42 frames, with a margin of three.
    EXPECT_NEAR(frames / 60.0f, 0.7f, 0.05f);
}

TEST(Party, JumpsTwiceAndAlsoOffAnEdge)
{
    RunningParty stage;
    int jumps = 0;
    stage.Events().SuccessJumpEvent.Subscribe([&](Unit) { ++jumps; }).AddTo(stage);
    for (int i = 0; i < 3; ++i) {
        // Three jumps are asked for six frames apart, all before the party has come down. The
        // third finds both of its jumps used up.
        stage.Events().JumpEvent.OnNext();
        stage.Frames(6);
    }
    EXPECT_EQ(jumps, 2);
    while (stage.At().y > 0.7f || stage.Player().Movement().Velocity().y > 0) stage.Frame();
    // The loop above has waited until the party falls and is no higher than 0.7. The jump can't be
    // granted there, so it is kept and comes with the landing.
    stage.Events().JumpEvent.OnNext();  // a moment before it lands
    EXPECT_EQ(jumps, 2);
    stage.Pass(0.15s);
    EXPECT_EQ(jumps, 3);
    stage.Pass(1s);
    stage.OpenGap();
    stage.Pass(0.1s);
    EXPECT_FALSE(stage.Player().IsGrounded());
    // The land was switched off under a running party, so it is in the air without having jumped,
    // and a jump is still granted at once.
    stage.Events().JumpEvent.OnNext();
    EXPECT_EQ(jumps, 4);
}

TEST(Party, StaysInTheAirWhileALessonIsRead)
{
    RunningParty stage;
    const float ground = stage.At().y;
    stage.Events().JumpEvent.OnNext();
    stage.Pass(0.2s);
    stage.Run().IsStopMotion.Set(true);
    // The height, the clock and the skill's rest are read a moment after the stop, so that the two
    // seconds that follow are compared with a state that already stands still.
    stage.Pass(0.1s);
    const float height = stage.At().y;
    const float time = stage.Run().ElapsedTime();
    const auto& rest = stage.Player().CurrentCharacter().RemainSkillCoolTime();
    const float before = rest.Value();
    EXPECT_GT(height, ground + 0.5f);
    stage.Pass(2s);
    EXPECT_NEAR(stage.At().y, height, 0.01f);
    EXPECT_EQ(stage.Run().ElapsedTime(), time) << "the clock waits, too";
    EXPECT_EQ(rest.Value(), before) << "and so does the skill";
    stage.Run().IsStopMotion.Set(false);
    stage.Pass(1s);
    EXPECT_NEAR(stage.At().y, ground, 0.05f);
}

TEST(Party, KeepsASwipeThatComesALittleEarly)
{
    RunningParty stage;
    stage.Events().SwipeEvent.OnNext(Swipe::Right);
    stage.Frames(3);
    // Three frames are too few to finish the first move. The second swipe waits, the lane stays 1,
    // and five frames later it has become 2.
    stage.Events().SwipeEvent.OnNext(Swipe::Right);
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 1);
    stage.Frames(5);
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 2);
    stage.Pass(1s);
    // A kept swipe is spent when it is carried out; a whole second later it hasn't moved the party
    // again.
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 2);
    stage.Player().Get<IParty>()->ForceLaneMove(DirectionType::Left);  // by somebody's skill
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 1);
    stage.Events().ActivateSkillEvent.OnNext();
    // The swipe comes 0.2 seconds into the skill. At 0.5 seconds the party is still held, and at
    // 0.8 it has moved, so the swipe has to outlast more than 0.3 seconds of waiting.
    stage.Pass(0.2s);
    stage.Events().SwipeEvent.OnNext(Swipe::Left);  // he has seen something coming
    stage.Pass(0.3s);
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 1) << "his skill still holds him";
    stage.Pass(0.3s);
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 0);

    // Being thrown back holds the party in the same way, and the swipe is carried out when it
    // stands again.
    stage.Player().SyncDamage({.Infos = {{.Damage = 1, .IsActiveKnockBack = true}}});
    stage.Events().SwipeEvent.OnNext(Swipe::Right);
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 0) << "in flight";
    stage.Pass(1s);
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 1);

    // A skill that is asked for there comes as well.
    stage.Pass(18s);
    auto& leader = stage.Player().CurrentCharacter();
    ASSERT_FALSE(leader.IsSkillCoolTime());
    // The skill is ready, so only the flight can keep it from starting. That its rest has begun
    // 0.7 seconds later shows that it was used after all.
    stage.Player().SyncDamage({.Infos = {{.Damage = 1, .IsActiveKnockBack = true}}});
    stage.Events().ActivateSkillEvent.OnNext();
    EXPECT_FALSE(leader.IsActivatingSkill().Value());
    stage.Pass(0.7s);
    EXPECT_TRUE(leader.IsSkillCoolTime());
}

// So whoever sees in his skill what he has to leap over gets away from it.
TEST(Party, JumpsAfterASkillInWhichItWasAskedTo)
{
    RunningParty stage;
    int jumps = 0;
    stage.Events().SuccessJumpEvent.Subscribe([&](Unit) { ++jumps; }).AddTo(stage);
    stage.Pass(18s);
    stage.Events().ActivateSkillEvent.OnNext();
    stage.Pass(0.2s);
    stage.Events().JumpEvent.OnNext();
    EXPECT_EQ(jumps, 0) << "his skill still holds him";
    while (!stage.Player().CanControl()) stage.Frame();
    // Counted from the frame in which the party obeys again, and not from the start of the skill,
    // so the jump is looked at while it is near its height.
    stage.Pass(0.3s);
    EXPECT_EQ(jumps, 1);
    EXPECT_GT(stage.At().y, 1);
    // The wish to jump is spent with the one jump: after landing there is no second.
    stage.Pass(1s);
    EXPECT_EQ(jumps, 1);
}

TEST(Party, DashesALineForwardAndBrakesBackAgain)
{
    RunningParty stage;
    // In 0.8 seconds a dash or a brake is over, so the index is that of the line it has settled
    // on. Lines go from -1 to 1, and a swipe beyond the last one changes nothing.
    const auto line = [&](Swipe swipe) {
        stage.Events().SwipeEvent.OnNext(swipe);
        stage.Pass(0.8s);
        return stage.Player().CurrentLineIndex();
    };
    EXPECT_EQ(line(Swipe::Up), 1);
    EXPECT_NEAR(stage.At().z, 2, 0.1);
    EXPECT_EQ(line(Swipe::Up), 1);  // there is no further one
    EXPECT_EQ(line(Swipe::Down), 0);
    EXPECT_EQ(line(Swipe::Down), -1);
    EXPECT_EQ(line(Swipe::Up), 0);

    // One ends the other, and comes to nothing itself.
    const float before = stage.At().z;
    stage.Events().SwipeEvent.OnNext(Swipe::Up);
    // After six frames the dash is still under way. The swipe down stops it and is used up by
    // that, so no brake follows.
    stage.Frames(6);
    stage.Events().SwipeEvent.OnNext(Swipe::Down);
    EXPECT_FALSE(stage.Player().Pace().IsDashed());
    EXPECT_FALSE(stage.Player().Pace().IsBraked());
    stage.Pass(0.8s);
    // What was gained in those six frames isn't all lost again.
    EXPECT_GT(stage.At().z, before);
}

TEST(Party, IsThrownBackByAHitAndThenLeftAloneForAWhile)
{
    RunningParty stage;
    std::vector<std::pair<int, bool>> told;
    stage.Events()
        .DamageEvent.Subscribe([&](const auto& hit) { told.emplace_back(hit.Damage, hit.IsActiveKnockBack); })
        .AddTo(stage);
    const int life = stage.Run().Hp.Value();
    const DamageInfo blow{.Damage = 40, .SourceType = DamageSourceType::Zako, .IsActiveKnockBack = true};
    // Two blows in one message: both cost life, 2 times 40, but only the first throws the party
    // back, and the second is told without its knock back.
    stage.Player().SyncDamage({.Infos = {blow, blow}});
    EXPECT_EQ(told, (std::vector<std::pair<int, bool>>{{40, true}, {40, false}}));
    EXPECT_EQ(stage.Run().Hp.Value(), life - 80);
    EXPECT_FALSE(stage.Run().IsNoDamage);
    EXPECT_FALSE(stage.Player().CanControl());
    // The flight is over within 0.6 seconds and has taken it back by 2, as far as one line.
    stage.Pass(0.6s);
    EXPECT_TRUE(stage.Player().CanControl());
    EXPECT_NEAR(stage.At().z, -2, 0.2);

    stage.Player().SyncDamage({.Infos = {blow}});  // it is weighed even now, but the rest isn't prolonged
    // The first hit is now 1.9 seconds old and after the next pause 2.1, so the protection lasts
    // about two seconds from it. Had the second blow begun it anew, it would still hold at 2.1.
    stage.Pass(1.3s);
    EXPECT_TRUE(stage.Player().IsInvincible());
    stage.Pass(0.2s);
    EXPECT_FALSE(stage.Player().IsInvincible());

    told.clear();
    // A blow that takes nothing is told, but its knock back is dropped, and no protection comes of
    // it.
    stage.Player().SyncDamage({.Infos = {{.Damage = 0, .IsActiveKnockBack = true}}});
    EXPECT_EQ(told, (std::vector<std::pair<int, bool>>{{0, false}}));
    EXPECT_FALSE(stage.Player().IsInvincible());
    EXPECT_TRUE(stage.Player().CanControl());
}

TEST(Party, StrikesNoHarderWhereFramesAreLong)
{
    for (const double rate : {60, 30, 20}) {
        RunningParty stage;
        stage.Run().StopStage();
        // Raised before the enemy is put on the stage, so that it lives through two seconds of
        // blows and doesn't end the count early.
        const_cast<Models::Enemy&>(*MasterLoader::GetMaster<Models::Enemy>(std::string("EMY7001001"))).HP = 1'000'000;
        const auto target = stage.Put("EMY7001001", 2, stage.Player().CurrentLaneIndex(), true);
        int blows = 0, hits = 0;
        stage.Player()
            .OnAction()
            .Subscribe([&](ActionType done) { blows += done == ActionType::AutoAttack; })
            .AddTo(stage);
        target->Get<IntervalHitManager>()->HitAsObservable().Subscribe([&](const auto&) { ++hits; }).AddTo(stage);
        // Two seconds at each rate: 120, 60 and 40 frames.
        for (int i = 0; i < 2 * rate; ++i) {
            // Brought back to two ahead of the party in each frame, so that it stays within reach
            // whatever the blows do to it.
            target->LaneMovement()->ForceMove(stage.Run().BasePosition() + 2);
            stage.Frame(1 / rate);
        }
        // Makes sure that something was hit at all; otherwise the next check would hold with
        // nothing counted.
        EXPECT_GT(hits, 1) << rate;
        // A long frame must not let one blow land twice, so there can be no more hits than blows.
        EXPECT_LE(hits, blows) << rate;
    }
}

TEST(Party, ItsSkillBearsHalfOfABossesBlowButNotOfAFall)
{
    for (const auto& [isBoss, source, lost] :
         {std::tuple(true, DamageSourceType::Boss, 50), std::tuple(true, DamageSourceType::Fall, 100),
          std::tuple(false, DamageSourceType::Fall, 100)}) {
        RunningParty stage;
        auto& run = stage.Run();
        run.IsBossBattle.Set(isBoss);
        // The skill has been running for 0.3 seconds when the damage comes. A boss's 100 is then
        // halved to 50, while a fall costs the full 100 with or without a boss.
        run.Events.ActivateSkillEvent.OnNext();
        stage.Pass(0.3s);
        const int life = run.Hp.Value();
        stage.Player().SyncDamage({.Infos = {{.Damage = 100, .SourceType = source}}});
        EXPECT_EQ(life - run.Hp.Value(), lost);
    }
}

TEST(Party, HearsWhichElementHasHurtItMore)
{
    for (const auto& [hero, type, told] : {std::tuple("CHR2070003", DamageType::Weak, "火は 木に つよい！"),
                                           std::tuple("CHR3043005", DamageType::Weak, "光と闇は いたみわけ！"),
                                           std::tuple("CHR1073002", DamageType::Weak, "木は 水に つよい！"),
                                           std::tuple("CHR1073002", DamageType::Normal, "")}) {
        // The plain course and not RunningParty, which begins by itself and leaves no choice of
        // the leader, whose element decides the words here.
        EnemyCourse course;
        course.Begin({hero});
        course.Pass(1s);
        const auto& party = course.Run().MyPlayer();
        party->SyncDamage({.Infos = {{.Damage = 1, .DamageType = type, .SourceType = DamageSourceType::Boss}}});
        course.Pass(0.1s);
        const auto words = party->Self().Find("Weakness");
        // Words that aren't shown count as empty, whatever text they still hold. That is the case
        // for a normal hit.
        EXPECT_EQ(words->IsActive() ? words->Get<engine::WorldText>()->Text : "", told);
        course.Pass(1.5s);
        EXPECT_FALSE(words->IsActive());
    }
}

// There one looks at nothing else.
TEST(Party, HasRedGroundUnderItOrBesideIt)
{
    RunningParty stage;
    auto& ground = stage.World().NewEntity("Red");
    const auto red = ground.Add<WarningArea>();
    // As it is made, the area reaches the party from 2 behind it but not from 20 behind or 2
    // ahead. One lane aside, 1.5, is still near; two lanes, 3, are not.
    for (const auto& [aside, ahead, isNear] :
         {std::tuple(0.0f, -2.0f, true), std::tuple(1.5f, -2.0f, true), std::tuple(-1.5f, -2.0f, true),
          std::tuple(3.0f, -2.0f, false), std::tuple(0.0f, 2.0f, false), std::tuple(0.0f, -20.0f, false)}) {
        ground.place.SetWorldPosition(stage.At() + engine::Vector3{aside, 0, ahead});
        EXPECT_EQ(WarningArea::IsAtParty(), isNear) << aside << ' ' << ahead;
        // Under the party means on its very lane, so the neighbours that are near don't count.
        EXPECT_EQ(WarningArea::IsUnderParty(), isNear && aside == 0) << aside << ' ' << ahead;
    }
    // Now it also counts for a party that hasn't reached it yet: 2 ahead is within the 4, where
    // the same place failed above.
    red->Before = 4;
    ground.place.SetWorldPosition(stage.At() + engine::Vector3{0, 0, 2});
    EXPECT_TRUE(WarningArea::IsAtParty());
}

TEST(Party, ComesBackFromAFallWithSomeLifeLess)
{
    RunningParty stage;
    auto& run = stage.Run();
    // Half of its life leaves room to see both a loss and a wrongful gain.
    const int whole = run.MaxHp.Value(), life = whole / 2;
    run.Hp.Set(life);
    int caught = 0;
    run.Events.CaughtGimmickEvent.Subscribe([&](Unit) { ++caught; }).AddTo(stage);
    stage.OpenGap();
    double seconds = 0;
    // Ends with the first change of life, or after three seconds, so that a fall that costs
    // nothing fails the check and doesn't hang the test.
    for (; run.Hp.Value() == life && seconds < 3; seconds += 1 / 60.0) stage.Frame();
    EXPECT_NEAR(seconds, 0.5, 0.15);
    // A twentieth of the whole, of which the leader's first passive skill takes a fifth.
    EXPECT_NEAR(life - run.Hp.Value(), 0.8f * static_cast<float>(whole) / run.FallDamageRatio(), 1);
    EXPECT_TRUE(stage.Player().IsInvincible());
    // The land has to be back before the party is let down, or it would fall once more and be
    // caught twice.
    stage.CloseGap();
    stage.Pass(0.5s);
    EXPECT_NEAR(stage.At().y, 2, 0.2);  // one sees where it will land
    stage.Pass(0.7s);
    EXPECT_TRUE(stage.Player().IsGrounded());
    EXPECT_NEAR(stage.At().y, 0, 0.02);
    EXPECT_EQ(caught, 1);
}

TEST(Party, JumpsAgainWhereAFallHasBroughtItBack)
{
    RunningParty stage;
    const int life = stage.Run().Hp.Value();
    stage.OpenGap();
    // Both jumps are spent before a frame has passed, so the fall begins with none left.
    for (int i = 0; i < 2; ++i) stage.Events().JumpEvent.OnNext();
    EXPECT_FALSE(stage.Player().Movement().CanJump());
    // The loss of life marks the moment in which the fall brings the party back. It must then be
    // able to jump again, though it hasn't landed.
    for (int i = 0; i < 180 && stage.Run().Hp.Value() == life; ++i) stage.Frame();
    EXPECT_TRUE(stage.Player().Movement().CanJump());
}

TEST(Party, ThatLosesInTheAirComesDownToTheLandBelowIt)
{
    for (const bool isLand : {true, false}) {  // what merely stands there is taken out of sight
        RunningParty stage;
        stage.Events().JumpEvent.OnNext();
        stage.Pass(0.3s);
        auto& below = stage.World().NewEntity("Below", &stage.Run().StageRoot());
        below.layer = Orvane::Layer::Ground;
        // The height of the party cancels out, which leaves the centre at 0.75. With a thickness
        // of 0.5 the top is at 1, the height that is expected where the block counts as land.
        below.place.SetWorldPosition(stage.At() - Vector3{0, stage.At().y - 0.75f, 0});
        below.Add<BoxCollider>()->size = {1.4f, 0.5f, 4};
        if (isLand) below.Add<Ground>();
        stage.Events().OnEndQuest.OnNext(false);
        stage.Pass(1s);
        // Without the Ground component the block is no land to come down to, and the leader ends
        // at 0, on the stage itself.
        EXPECT_NEAR(stage.Player().CurrentCharacter().Place().WorldPosition().y, isLand ? 1 : 0, 0.03f);
    }
}

TEST(Party, LetsEachOfItsThreeLeadAfterARest)
{
    RunningParty stage;
    std::vector<ChangeCharacterRequestResult> results;
    stage.Player().OnChangeCharacterResult().Subscribe([&](auto result) { results.push_back(result); }).AddTo(stage);
    int skills = 0;
    stage.Events().SkillEvent.Subscribe([&](Unit) { ++skills; }).AddTo(stage);
    // The index is read before any frame passes, so a change that is granted shows at once and one
    // that is kept for later doesn't.
    const auto change = [&](Swipe to) {
        stage.Events().CharaChangeEvent.OnNext(to);
        return stage.Player().CurrentCharacterIndex().Value();
    };
    using enum ChangeCharacterRequestResult;
    EXPECT_EQ(change(Swipe::Right), 1);
    EXPECT_EQ(change(Swipe::Left), 1);  // who led a moment ago rests
    EXPECT_EQ(change(Swipe::Right), 2);
    stage.Pass(0.3s);
    EXPECT_EQ(skills, 0);
    for (int more = 0; more < 2; ++more) {
        // The direction is the same as that of the change 0.3 seconds ago, so the tap asks for the
        // new leader's skill. It isn't a request to change, hence still three results below.
        EXPECT_EQ(change(Swipe::Right), 2) << "a second tap means whoever came with the first";
        stage.Frame();
        EXPECT_EQ(skills, 1) << "and asks for her skill, once";
    }
    EXPECT_EQ(results.size(), 3);
    stage.Pass(0.5s);
    // By now the tap comes too late to belong to the change. It is an ordinary request again, and
    // fails because the first leader still rests.
    EXPECT_EQ(change(Swipe::Right), 2);
    EXPECT_EQ(results, (std::vector{RightSucceeded, LeftFailed, RightSucceeded, RightFailed}));
    EXPECT_EQ(stage.Player().CurrentCharacter().CurrentMode().Value(), CharacterMode::Main);
    EXPECT_EQ(stage.Player().AllCharacter()[0]->CurrentMode().Value(), CharacterMode::Assist);
    stage.Pass(3s);
    // The first leader has rested for about 3.8 seconds here and about 4.3 at the next try, so his
    // rest lies between them. Right of the last one is the first again.
    EXPECT_EQ(change(Swipe::Right), 2);
    stage.Pass(0.5s);
    EXPECT_EQ(change(Swipe::Right), 0);

    const auto& resting = *stage.Player().AllCharacter()[2];
    const float rest = resting.RemainChangeCoolTime().Value();
    // The number is a share of the whole rest and not seconds: a quarter of it goes at once. The
    // margin takes in the one frame that passes as well.
    stage.Player().Get<IParty>()->AdjustCharacterChangeTime(-0.25f, 2);
    stage.Frame();
    EXPECT_NEAR(rest - resting.RemainChangeCoolTime().Value(), 0.25f * resting.CharacterChangeCoolTime(), 0.05f);

    // Longer than a rest, so that nothing but the flag can refuse the change.
    stage.Pass(4.1s);
    stage.Player().IsCharacterChangeAllowed = false;
    EXPECT_EQ(change(Swipe::Right), 0);
    stage.Player().IsCharacterChangeAllowed = true;
    stage.Player().SyncDamage({.Infos = {{.Damage = 1, .IsActiveKnockBack = true}}});
    skills = 0;
    // Both taps are kept, and in their order: the first becomes the change after the landing, the
    // second the skill of whoever has come.
    for (int tap = 0; tap < 2; ++tap) EXPECT_EQ(change(Swipe::Right), 0) << "nobody changes in flight";
    stage.Pass(1s);
    EXPECT_EQ(stage.Player().CurrentCharacterIndex().Value(), 1) << "but as soon as they stand";
    EXPECT_EQ(skills, 1);
    stage.Pass(6s);  // all have rested
    stage.Player().SyncDamage({.Infos = {{.Damage = 1, .IsActiveKnockBack = true}}});
    // A flight without a tap brings no change, so the earlier wish wasn't left over.
    stage.Pass(1s);
    EXPECT_EQ(stage.Player().CurrentCharacterIndex().Value(), 1) << "which was asked for once";
    for (const int next : {2, 0}) {  // a skill asks nobody whether he has rested
        // Goes on to the next in order, from 1 to 2 and from there round to 0.
        stage.Player().Get<IParty>()->ForceChangeCharacter();
        EXPECT_EQ(stage.Player().CurrentCharacterIndex().Value(), next);
    }
    stage.Pass(4.1s);
    // Left of the first one is the last.
    EXPECT_EQ(change(Swipe::Left), 2);
}

TEST(Party, HoldsItsHeightInASkillAndRestsAfterwards)
{
    RunningParty stage;
    auto& leader = stage.Player().CurrentCharacter();
    EXPECT_TRUE(leader.IsSkillCoolTime());
    // A skill isn't ready at the start of a run; the leader's is after 18 more seconds.
    stage.Pass(18s);
    EXPECT_FALSE(leader.IsSkillCoolTime());
    stage.Events().JumpEvent.OnNext();
    stage.Pass(0.3s);
    const float height = stage.At().y;
    EXPECT_GT(height, 1);
    stage.Events().ActivateSkillEvent.OnNext();
    const float whole = leader.ActionSkillCoolTime();
    // Read before a frame passes: the rest begins with the skill and not with its end.
    EXPECT_EQ(leader.RemainSkillCoolTime().Value(), whole);
    EXPECT_LT(stage.Player().AllCharacter()[1]->RemainSkillCoolTime().Value(), 10) << "each has his own";
    stage.Pass(0.6s);
    EXPECT_FALSE(stage.Player().CanControl());
    // A jump alone would be over by now, 0.9 seconds after it began, so it is the skill that keeps
    // the party up.
    EXPECT_NEAR(stage.At().y, height, 0.15);
    stage.Player().SyncDamage({.Infos = {{.Damage = 1, .IsActiveKnockBack = true}}});
    EXPECT_FALSE(stage.Player().Hits().IsKnockbacking());
    EXPECT_TRUE(stage.Player().IsInvincible()) << "nor could he step aside";
    // At 1.1 seconds the skill has let go, but the protection goes on; at 1.8 it has ended as
    // well.
    stage.Pass(0.5s);
    EXPECT_TRUE(stage.Player().CanControl());
    EXPECT_TRUE(stage.Player().IsInvincible()) << "he has only just seen again what is coming";
    stage.Pass(0.7s);
    EXPECT_FALSE(stage.Player().IsInvincible());
    EXPECT_NEAR(stage.At().y, 0, 0.02);
    stage.Player().Get<IParty>()->AdjustActionSkillTime(-0.5f, 0);
    stage.Pass(0.2s);
    // Half of the whole was taken off at once, and 0.6, 0.5, 0.7 and 0.2 seconds have gone by
    // since the skill began, 2 in all.
    EXPECT_NEAR(leader.RemainSkillCoolTime().Value(), whole / 2 - 2, 0.1f);
}

TEST(Party, StrikesWhoeverIsAheadAndIsHitByWhomItMisses)
{
    RunningParty stage;
    const int lane = stage.Player().CurrentLaneIndex();
    const int life = stage.Run().Hp.Value();
    const auto target = stage.Put("EMY7001001", 12, lane);
    stage.Pass(1.5s);
    // The enemy may have died of the blows, in which case the pointer is empty. That counts as
    // struck, too.
    EXPECT_TRUE(!target || target->HP() < target->GetMaxHP());
    EXPECT_EQ(stage.Run().Hp.Value(), life);

    stage.Pass(2s);
    for (const auto who : {RunHolder::Act, RunHolder::Rush}) {
        const float time = stage.Run().ElapsedTime();
        // Each of these two holders takes the control away, makes the party invincible and stops
        // the clock, and gives all of it back when it lets go.
        stage.Run().PlayerControlForbid(who, true);
        EXPECT_TRUE(stage.Player().IsInvincible()) << "he can't step aside";
        stage.Frames(6);
        EXPECT_EQ(stage.Run().ElapsedTime(), time) << "nor does it cost him time";
        stage.Run().PlayerControlForbid(who, false);
        stage.Frames(6);
        EXPECT_GT(stage.Run().ElapsedTime(), time);
    }
    EXPECT_FALSE(stage.Player().IsInvincible());
    // This holder keeps the party from striking but doesn't protect it, unlike the two above. The
    // enemy gets through, and the protection seen at the end comes from its hit.
    stage.Run().PlayerControlForbid(RunHolder::Gimmick, true);  // nobody strikes now
    stage.Put("EMY7001001", 12, stage.Player().CurrentLaneIndex());
    stage.Pass(1.5s);
    EXPECT_LT(stage.Run().Hp.Value(), life);
    EXPECT_TRUE(stage.Player().IsInvincible());
}

TEST(Party, HitsAsideWhomeverItSwingsAt)
{
    RunningParty stage;
    const int lane = stage.Player().CurrentLaneIndex();
    // On the next lane, where it isn't struck as it comes past: only the swipe towards it brings
    // the blow.
    const auto target = stage.Put("EMY7001001", 12, lane + 1);
    const auto canStrike = [&] {
        return stage.Player().CurrentCharacter().IsInAttackableRange(AttackRangeType::Right);
    };
    while (target->Place().WorldPosition().z > -0.3f) stage.Frame();  // he has nearly gone by
    // Asserted before the swipe, since a miss from out of range would say nothing about the blow.
    ASSERT_TRUE(canStrike());
    stage.Events().SwipeEvent.OnNext(Swipe::Right);
    stage.Pass(0.2s);
    EXPECT_TRUE(!target || target->HP() < target->GetMaxHP());
}

TEST(Party, IsPushedOffAWallBesideItAndEndsAtOneBeforeIt)
{
    RunningParty stage;
    auto& run = stage.Run();
    const int life = run.Hp.Value();
    // Reaches from 6 behind to 12 ahead, so that it is beside the party for as long as the push
    // lasts.
    stage.Build(1, -6, 12);
    stage.Events().SwipeEvent.OnNext(Swipe::Right);
    stage.Pass(0.1s);
    // The lane is given back within 0.1 seconds, before the party itself has returned; its place
    // is checked after the next pause.
    EXPECT_EQ(stage.Player().LaneMovement().LaneIndex(), 0);
    stage.Pass(0.7s);
    EXPECT_NEAR(stage.At().x, run.Stage().GetCoord(run.BasePosition(), Lane::FilterType::Player, 0).x, 0.1);
    EXPECT_EQ(run.Hp.Value(), life);

    // This one stands in the party's own way. It can't be pushed aside from that, so it loses life
    // and is set down again from above, as after a fall.
    stage.Build(0, 5, 6);
    stage.Pass(0.6s);
    EXPECT_LT(run.Hp.Value(), life);
    EXPECT_GT(stage.At().y, 1);
    stage.Pass(1.5s);
    EXPECT_NEAR(stage.At().y, 0, 0.02);
}

TEST(Party, ShowsInTurnWhatItsLeaderSuffersFrom)
{
    RunningParty stage;
    auto& party = stage.Player();
    const auto bubble = party.Self().Find("NotifyObject");
    const auto suffer = [&](BadStatusType type, float seconds) {
        party.AddState(
            *party.CurrentStatus().Value(),
            {.Time = seconds, .StateType = StateType::BadStatus, .ParamType = static_cast<std::int16_t>(type)});
    };
    std::vector<std::int16_t> told;
    const auto manager = party.Get<StatusNotificationManager>();
    // Tells of each state that ends. The expected numbers are the two types in the order in which
    // they run out: 8 for the confusion, then 9.
    manager->RemoveDebuffSubject.Subscribe([&](const StatePtr& state) { told.push_back(state->ParamType); })
        .AddTo(stage);
    EXPECT_FALSE(bubble->IsActive());
    suffer(BadStatusType::Confusion, 1);
    suffer(BadStatusType::LiftLock, 3);
    stage.Pass(0.3s);
    EXPECT_TRUE(bubble->IsActive());
    EXPECT_TRUE(bubble->GetInChildren<Animator>()->IsIn("Open"));
    // After 1.8 seconds the confusion has ended and the other state has more than a second left,
    // so the bubble has to stay open. Two seconds later nothing is left, and it closes.
    stage.Pass(1.5s);
    EXPECT_EQ(told, (std::vector<std::int16_t>{8}));
    EXPECT_TRUE(bubble->GetInChildren<Animator>()->IsIn("Open"));
    stage.Pass(2s);
    EXPECT_EQ(told, (std::vector<std::int16_t>{8, 9}));
    EXPECT_TRUE(bubble->GetInChildren<Animator>()->IsIn("Close"));

    suffer(BadStatusType::Confusion, 1);
    stage.Pass(0.1s);
    party.OnChangeBuffIconActive.OnNext(false);  // it ends while something is staged
    // The state runs out while the bubble is hidden. The bubble must not come back for it.
    stage.Pass(1.5s);
    EXPECT_FALSE(bubble->IsActive());
    suffer(BadStatusType::Confusion, 3);  // or begins then
    stage.Pass(0.1s);
    EXPECT_FALSE(bubble->IsActive());
    // The state that began in the meantime still lasts, so it is shown as soon as bubbles are
    // allowed again.
    party.OnChangeBuffIconActive.OnNext(true);
    stage.Pass(0.1s);
    EXPECT_TRUE(bubble->IsActive());
    suffer(BadStatusType::LiftLock, 3);
    const auto picture = [&] { return bubble->GetInChildren<WorldSprite>()->Picture; };
    const auto first = picture();
    // Both states are still running after 1.5 seconds, so a different picture means that they take
    // turns and not that one has ended.
    stage.Pass(1.5s);
    EXPECT_NE(picture(), first);
}
