/*
 * Tests what the things on a course do to a party, and the challenges set to it. Stroll loads,
 * spawns and sets up a run but leaves starting it to StartAt, so a test can look for a block and
 * subscribe to events first; StartAt then warps the party to that block, and the run goes on by
 * itself while time passes. Results are read from the run's events, its tallies and the objects
 * themselves. The tests that count challenges send each wave as a message, and one of them raises
 * the counted events by hand.
 */
#include <cmath>

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "game/data/models/stage.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/character.h"
#include "game/player/lifter.h"
#include "game/player/player_hits.h"
#include "game/run/challenge_quest_settings.h"
#include "game/run/layer.h"
#include "game/run/objects/gimmick.h"
#include "game/run/objects/movement_gimmick.h"
#include "game/run/skill_gifts.h"
#include "game/run/stage_timer.h"
#include "game/run/team_feats.h"
#include "game/session/messages.h"
#include "tests/enemies/course.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

std::int32_t Param(ChallengeType type) { return static_cast<std::int32_t>(type); }

// A run over a part of the course, with nobody at the controls.
class Stroll : public GameStage {
public:
    explicit Stroll(const std::string& stageID = "STG9000001") : member(stageID)
    {
        Pass(1s);
        RunMember::Spawn();
        Pass(0.5s);
        member.SetUp();
        Pass(0.5s);
    }
    static RunCoordinator& Run() { return RunMember::Run(); }
    // The event makes the course long enough to search. The first block with this template is
    // returned and still belongs to the stage; a missing one throws, so that no test goes on at a
    // wrong place.
    const Block& Find(const std::string& name)
    {
        Run().Events.PrepareWarpEvent.OnNext(4000);
        for (const auto& block : Run().Stage().ConnectedBlocks()) {
            if (block->Master->Template == name) return *block;
        }
        throw engine::KeyNotFoundException(name);
    }
    // The distance counts from the block's beginning and may be negative: -15 puts the party 15
    // before it. The two frames let the warp take effect.
    void StartAt(const std::string& name, float distance = 0)
    {
        const float at = Find(name).AbsoluteDistance + distance;
        RunMember::Start();
        Run().Events.WarpEvent.OnNext(at);
        Frames(2);
    }

    RunMember member;
};

}

TEST(Gimmicks, GiveCoinsOnceToEverybody)
{
    Stroll stroll;
    auto& run = stroll.Run();
    stroll.StartAt("block_coins", -15);
    run.MyPlayer()->LaneMovement().ForceChangeLane(1);
    stroll.Pass(3.8s);
    // A range is allowed for what is caught on the way, but the tally, the player's rewards and
    // the team's honours must agree on the number.
    const int coins = run.Tallies.CoinCount.Value();
    EXPECT_GE(coins, 4);
    EXPECT_LE(coins, 6);
    EXPECT_EQ(static_cast<int>(run.MyPlayer()->GetRewards().size()), coins);
    const int me = run.MyPlayer()->PlayerNum();
    EXPECT_EQ(Own<TeamFeats>().HonoursOf({me}).at(me).Amount, coins);
}

TEST(Gimmicks, HurtWhoRunsIntoThorns)
{
    Stroll stroll;
    auto& run = stroll.Run();
    int caught = 0;
    run.Events.CaughtGimmickEvent.Subscribe([&](engine::Unit) { ++caught; }).AddTo(stroll);
    const float thorns = stroll.Find("block_hop").AbsoluteDistance + 28;
    float hurtAt = 0;
    run.Events.DamageEvent.Subscribe([&](const auto&) { hurtAt = run.MyPlayer()->LaneMovement().Position(); })
        .AddTo(stroll);
    stroll.StartAt("block_hop", 15);
    const int own = run.MyPlayer()->GetPartyHP();
    // The damage has to be a tenth of the party's own life, not of the team's: with 1000 of its
    // own, the maximum is 4000 and the run goes from 2000 to 1900, not to 1600.
    run.MaxHp.Set(4 * own);  // in a team
    const int life = 2 * own;
    run.Hp.Set(life);
    stroll.Pass(2s);
    EXPECT_NEAR(life - run.Hp.Value(), 0.1f * static_cast<float>(own), 1);
    EXPECT_EQ(caught, 1);
    EXPECT_NEAR(hurtAt, thorns, 0.8);  // it isn't its blows that are hurt
}

TEST(Gimmicks, HoldWhoWantsToLeaveHisLines)
{
    Stroll stroll;
    auto& run = stroll.Run();
    stroll.StartAt("block_stroll");
    const auto effect = run.Self().GetInChildren<engine::ParticleSystem>();
    const auto dash = [&] {
        run.Events.SwipeEvent.OnNext(InGameEvents::InputDirection::Up);
        stroll.Pass(0.2s);
    };
    dash();
    EXPECT_FALSE(effect->IsAlive());  // it isn't there yet
    // Together with the first dash this makes 0.8 s, enough for the party to stand at the front
    // line, where a further dash is held and the effect shows.
    stroll.Pass(0.6s);
    dash();
    EXPECT_TRUE(effect->IsAlive());
    EXPECT_EQ(effect->Self().Parent()->Name(), "FrontLine");
    EXPECT_NEAR(effect->Place().WorldPosition().z, run.MoveLimitForward() + 0.5f, 0.3);
}

TEST(Gimmicks, LetAKeyOpenItsChestOnly)
{
    Stroll stroll;
    auto& run = stroll.Run();
    // Stroll's own Run hides the one of its base, hence the qualified name. The ball's template
    // has to be loaded before put asks for it.
    stroll.GameStage::Run(stroll.member.Loader().NetworkObjectPool().PreLoadCatalog({"GMK421.template"}));
    stroll.StartAt("block_stroll");
    const auto put = [&](const char* id, float z) -> engine::Entity& {
        auto& view = run.Netplay().Instantiate(std::string(id) + ".template", {2.25f, 0.4f, z});
        view.Self().SetActive(true);
        view.Get<Gimmick>()->Initialize();
        return view.Self();
    };
    auto& chest = put("GMK411", 40);
    // The ball lies on the same spot as the chest, which shows that the chest doesn't lift for
    // just any gimmick near it.
    auto& ball = put("GMK421", 40);
    stroll.Pass(0.8s);
    EXPECT_FALSE(chest.Get<Lifter>()->IsLifted());
    ball.Destroy();
    auto& key = put("GMK410", 40);
    stroll.Pass(0.2s);
    EXPECT_TRUE(chest.Get<Lifter>()->IsLifted());
    stroll.Pass(0.6s);
    EXPECT_FALSE(key.IsActive());
    EXPECT_TRUE(chest.Get<engine::Animator>()->IsIn("Open"));
}

// What has been left behind is lent out again.
TEST(Gimmicks, OpenEachChestOfARun)
{
    Stroll stroll;
    auto& run = stroll.Run();
    stroll.StartAt("block_stroll");
    run.MyPlayer()->Hits().StayInvincible();
    engine::Ref<engine::Entity> made;
    run.Events.InitializedObjectEvent.Subscribe([&](const engine::Ref<engine::Entity>& one) { made = one; }).AddTo(run);
    const auto ask = [&](const char* id, float z) {
        run.Events.GenerateEvent.OnNext({.SpawnerID = 1,
                                         .SpawnPoint = Vector3(2.25f, 0, z) - run.StageRoot().place.WorldPosition(),
                                         .Type = InGameObjectType::Gimmick,
                                         .SpawnObjectType = InGameObjectType::Gimmick,
                                         .ObjectId = id});
        const auto name = std::string(id) + ".template";
        // Other objects may be initialised meanwhile, so the name decides. As chest and key are
        // asked for in turn, the one left from the last call has the wrong name and isn't taken
        // for the new one.
        for (int i = 0; i < 200 && !(made && made->Name() == name); ++i) stroll.Frames(1);
        return made;
    };
    for (int round = 0; round < 2; ++round) {
        const auto chest = ask("GMK411", 40);
        const auto key = ask("GMK410", chest->place.WorldPosition().z);
        stroll.Pass(1.2s);
        EXPECT_FALSE(key->IsActive()) << round;
        EXPECT_TRUE(chest->Get<engine::Animator>()->IsIn("Open")) << round;
        stroll.Pass(9s);
    }
}

TEST(Gimmicks, CalmABossWithTheScentThatHeHasLost)
{
    Stroll stroll("STG5001003");
    auto& run = stroll.Run();
    const auto master = MasterLoader::GetMaster<Models::Enemy>(std::string("EMY9003002"));
    const_cast<Models::BossEnemy&>(*master->BossInfo).NormalInfightStateTime = 1;  // he soon moves on
    run.MyPlayer()->Hits().StayInvincible();
    for (const auto& hero : run.MyPlayer()->AllCharacter()) {  // who breaks his shields keeps him there
        hero->Self().Find("AttackRangeParent/Front/AttackCollider")->layer = Orvane::Layer::Default;
    }
    float anger = 0;
    int taken = 0;
    run.Events.AngerValueUpdateEvent.Subscribe([&](float now) { anger = now; }).AddTo(stroll);
    run.Events.OfferedEvent.Subscribe([&](float) { ++taken; }).AddTo(stroll);
    std::string word;
    engine::Own<SkillGifts>()
        .OnGiven()
        .Subscribe([&](const SkillGifts::Gift& gift) { word = gift.Word; })
        .AddTo(stroll);
    stroll.StartAt("block_door", 40);
    const auto& boss = EnemyManager::Instance().Target;
    for (int i = 0; i < 20 && !run.IsBossBattle.Value(); ++i) stroll.Pass(0.5s);
    ASSERT_TRUE(boss.Value());
    // Looked up anew at each call, as the scent appears only during the fight; until then the
    // reference is empty.
    const auto scent = [] {
        const auto all = engine::World::Current().FindAll<Gimmick>(false);
        const auto one =
            std::ranges::find(all, "GMK500.template", [](const auto& gimmick) { return gimmick->Self().Name(); });
        return one == all.end() ? engine::Ref<Gimmick>() : *one;
    };
    for (int i = 0; i < 200 && !scent(); ++i) {
        // A hundredth of his life at a time wakes his anger without felling him, and the blows
        // stop as soon as he has some.
        if (anger == 0) boss.Value()->ForceDamage(boss.Value()->GetMaxHP() / 100);
        stroll.Pass(0.2s);
    }
    ASSERT_TRUE(scent());
    const float before = anger;
    // Lanes lie 1.5 apart and the first is at -2.25, so a scent at x = 0.75 is in lane 2. Rounding
    // takes care of small errors in the position.
    const float lane = (scent()->Place().WorldPosition().x + 2.25f) / 1.5f;
    run.MyPlayer()->LaneMovement().ForceChangeLane(static_cast<int>(std::lround(lane)));
    for (int i = 0; i < 20 && !taken; ++i) stroll.Pass(0.2s);
    EXPECT_EQ(taken, 1);
    EXPECT_LT(anger, before);
    EXPECT_FALSE(word.empty()) << "one hears what it was good for";
}

// On lane 0 the party presses the first plate down by 0.4, and the second rises by as much. Once
// the party has walked on, the first returns to its place.
TEST(Gimmicks, TiltUnderWhoStandsOnThem)
{
    Stroll stroll;
    const auto& block = stroll.Find("block_seesaw");
    const auto plates = block.Self().GetAllInChildren<MovementGimmick>();
    ASSERT_EQ(plates.size(), 2);
    stroll.StartAt("block_seesaw", 28);
    stroll.Run().MyPlayer()->LaneMovement().ForceChangeLane(0);
    stroll.Pass(1.2s);
    EXPECT_NEAR(plates[0]->Place().position.y, -0.4, 0.01);
    EXPECT_NEAR(plates[1]->Place().position.y, 0.4, 0.01);
    stroll.Pass(3s);
    EXPECT_NEAR(plates[0]->Place().position.y, 0, 0.01);
}

TEST(Gimmicks, LetEveryPieceOfTheCourseBeRunToItsDoor)
{
    Stroll stroll;
    auto& run = stroll.Run();
    bool isOpen = false;
    run.Events.OpenDoreEvent.Subscribe([&](const auto&) { isOpen = true; }).AddTo(stroll);
    stroll.StartAt("block_stroll");
    // Nobody steers, so the party meets whatever lies on its way. Filling its life after each hit
    // and renewing the timer before each 10 s keep both from ending the run before the course
    // does.
    run.IsNoDamage = true;
    run.Events.DamageEvent.Subscribe([&](const auto&) { run.Hp.Set(run.MaxHp.Value()); }).AddTo(stroll);
    for (int i = 0; i < 200 && !run.IsAllCompleted.Value(); ++i) {
        run.StageTimer().SetupTimer(RunCoordinator::Time_Limit, true);  // it is longer than any quest's
        stroll.Pass(10s);
    }
    EXPECT_TRUE(isOpen);
    EXPECT_TRUE(run.IsAllCompleted.Value());
    EXPECT_FALSE(run.IsGameOver());
    EXPECT_GT(run.Tallies.CoinCount.Value(), 20);
}

TEST(Challenges, AskForWhatTheBlocksHold)
{
    TestStage stage;
    const auto& settings = ChallengeQuestSettings::Instance();
    // The draw is random, so it is repeated. With no enemy in the blocks that challenge must not
    // come up, and one for coins may ask for at most the 7 there are.
    for (int i = 0; i < 50; ++i) {
        for (const auto& one : settings.GetRandomChallenges({.Enemy = 0, .Coin = 7})) {
            EXPECT_NE(one.ChallengeType, ChallengeType::Enemy);
            if (one.ChallengeType == ChallengeType::Coin) EXPECT_TRUE(one.Norma >= 1 && one.Norma <= 7) << one.Norma;
        }
    }
    for (const auto& one : settings.GetRandomChallenges({.Enemy = 1, .Coin = 1})) {
        const bool isToReach = one.ChallengeType == ChallengeType::Enemy || one.ChallengeType == ChallengeType::Coin;
        if (isToReach) EXPECT_EQ(one.Norma, 1);
    }
    // A jump limit of 0 is shown by its two texts alone, without a number.
    EXPECT_EQ(settings.CreateNormaText({ChallengeType::NoJump, 0}),
              settings.JumpLimits.LeftText + settings.JumpLimits.RightText);
}

// A red coin counts as five, and a hit only if it throws the party back. What is forbidden has been kept when the
// blocks are over.
TEST(Challenges, CountForWhatTheyAsk)
{
    using enum ChallengeType;
    // In the first row a coin and a red one make 6 of 6, one enemy is enough, and the lane is
    // kept: two are achieved at once and the third at the end. In the second, 6 of 7 coins and one
    // of two enemies fall short, and a single jump already breaks a limit of 1. In the others a
    // limit of 2 bears the one jump or throw, so all three are kept to the end.
    const struct {
        Messages::Challenges wave;
        int atOnce, atTheEnd;
        const char* first;  // as it is shown
    } cases[] = {
        {{Param(Coin), 6, Param(Enemy), 1, Param(NoLane), 1, 1}, 2, 3, "6/6"},
        {{Param(Coin), 7, Param(Enemy), 2, Param(NoJump), 1, 1}, 0, 0, "6/7"},
        {{Param(NoJump), 2, Param(NoDash), 1, Param(NoBrake), 1, 1}, 0, 3, "1/2"},
        {{Param(NoKnockback), 2, Param(NoDash), 1, Param(NoBrake), 1, 1}, 0, 3, "1/2"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.wave.FirstNorma);
        EnemyCourse course;
        engine::Instantiate("InGame/Challenges");
        course.Begin();
        auto& events = course.Run().Events;
        const auto enemy = course.Put("EMY7001001", 300);
        // The count of achievements goes on over both waves while the progress starts again: in
        // the first row it is 2 and 3, then 5 and 6.
        for (const int before : {0, one.atTheEnd}) {  // the second wave begins anew
            Messages::Tell(course.Run().Netplay(), one.wave, engine::net::Receivers::All);
            course.Frames(3);
            events.CountUpDownCoinEvent.OnNext(1);
            events.CountUpDownRedCoinEvent.OnNext(1);
            events.SuccessJumpEvent.OnNext();
            for (const bool isThrown : {true, false}) {
                events.DamageEvent.OnNext({.Damage = 1, .IsActiveKnockBack = isThrown});
            }
            events.DefeatEnemyEvent.OnNext(enemy.Get());
            EXPECT_EQ(course.World().FindByName("Challenge1")->Find("ProgressText")->Get<engine::Label>()->Text(),
                      one.first);
            course.Pass(8s);
            EXPECT_EQ(events.ChallengeAchieveCount.Value(), before + one.atOnce);
            course.Pass(3s);
            EXPECT_EQ(events.ChallengeAchieveCount.Value(), before + one.atTheEnd);
        }
    }
}

TEST(Challenges, TellHowTheyEndedUntilTheNextOnes)
{
    using enum ChallengeType;
    EnemyCourse course;
    engine::Instantiate("InGame/Challenges");
    course.Begin();
    const auto row = course.World().FindByName("Challenge1"), mark = row->Find("ResultAnimator");
    const auto isSeen = [](const auto& one) { return one->template Get<engine::CanvasGroup>()->Alpha() > 0.9f; };
    // Three challenges that forbid something, and nobody does it: all three are achieved when the
    // blocks are over, which the loop below waits for.
    const Messages::Challenges wave{Param(NoLane), 9, Param(NoDash), 3, Param(NoBrake), 1, 1};
    const auto start = [&] { Messages::Tell(course.Run().Netplay(), wave, engine::net::Receivers::All); };
    start();
    while (course.Run().Events.ChallengeAchieveCount.Value() < 3) course.Frames(1);
    course.Pass(0.5s);
    EXPECT_TRUE(isSeen(mark));
    EXPECT_FALSE(row->Find("ProgressText")->IsActive()) << "it lies where the mark is";
    course.Pass(0.5s);
    start();
    // For 3 s the new row has to stay in view without the mark of the old one.
    for (int i = 0; i < 6; ++i) {
        course.Pass(0.5s);
        EXPECT_TRUE(isSeen(row));
        EXPECT_FALSE(isSeen(mark));
    }
}
