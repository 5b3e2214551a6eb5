/*
 * Lets one enemy that carries many attacks strike at a party, and checks who is hurt, what the
 * ground shows beforehand and what is left afterwards. Most tests load the template, begin the
 * course and turn the new object into an enemy with BringOn; Attack then starts one of its
 * actions, and Struck counts the hits. Time moves just when a test lets it pass, and the party is
 * put back on its cell where it must stay there. The last two tests look at parameters and at the
 * choice of targets without a blow.
 */
#include <gtest/gtest.h>

#include "engine/physics/body.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/data/skill_effect_types.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/actions/shot_actions.h"
#include "game/enemies/actions/spawn_actions.h"
#include "game/enemies/ai/change_state_action.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attacks/flying_attack.h"
#include "game/enemies/attacks/line_attack_object.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/run/warning_area.h"
#include "tests/enemies/team.h"

using namespace Orvane;

namespace {

constexpr float Ahead = 12;
constexpr int OwnLane = 1;
constexpr const char* Address = "Samples/Attacker.template";

// Somebody who knows every attack, on a lane before a party that stands still.
std::shared_ptr<const Models::Enemy> Master()
{
    using SkillEffectFactory::EffectType, SkillEffectFactory::TriggerType;
    auto skill = std::make_shared<Models::SkillData>();
    skill->SkillType = SkillType::NormalATK;
    skill->Trigger = {{TriggerType::WhenHit, {"Player"}, 10000}};
    skill->SkillEffects = {{TargetType::Triggered, EffectType::Event_Damage_Normal, {"10000"}}};
    const auto master =
        std::make_shared<Models::Enemy>(*MasterLoader::GetMaster<Models::Enemy>(std::string("EMY7001001")));
    // The master is a copy, so the loaded one stays as it is. Its one skill stands at index 0,
    // where Attack looks for it.
    master->Skills = {{skill, "", ""}};
    return master;
}

// Takes an object fresh from Instantiate. It is hung into the run and switched on before the enemy
// is initialized, and lane and place are found from the same distance, so that they agree.
engine::Ref<EnemyController> BringOn(net::NetplayView& view)
{
    auto& run = RunMember::Run();
    run.StopStage();
    view.Self().SetParent(&run.ObjectRoot());
    view.Self().SetActive(true);
    const float at = run.BasePosition() + Ahead;
    const auto enemy = view.Get<EnemyController>();
    enemy->Initialized(run.Stage().GetLane(at, Lane::FilterType::Enemy, OwnLane), at, Master(), false);
    return enemy;
}

void PlaceParty(int lane, float line = 0)
{
    const auto party = RunMember::Run().MyPlayer();
    party->Movement().ForceChangeLane(lane);
    party->LaneMovement().ForceMove(RunMember::Run().BasePosition() + 2 * line);
    party->Movement().ForceMoveTransform();
}

// The name must be that of a child below Actions, with a component of type T. The reference is
// good for as long as the enemy lives.
template<class T = EnemySkillAction> T& ActionOf(EnemyController& enemy, const std::string& name)
{
    return *enemy.Self().Find("Actions/" + name)->Get<T>();
}

// Goes through the enemy's behaviour as a call with packed bytes: skill index 0 first, then what
// the action itself wants to know.
engine::Stream<bool> Attack(EnemyController& enemy, EnemySkillAction& action, const ActionParam& param)
{
    return enemy.Get<CustomizableBehaviour>()->CallEnemyAction(0, action, EnemySkillActionParam{0, param}.Pack());
}

// What each of them is told, so that it strikes its own lane where the party may be.
ActionParam ParamOf(EnemySkillAction& action)
{
    // No offsets: the attacker's own lane and the line at the base.
    const EnemyAttackRange cell{};
    if (auto* line = dynamic_cast<LineAttackAction*>(&action)) return line->CreateParam({cell});
    if (auto* laser = dynamic_cast<LaserAttackAction*>(&action)) {
        // A laser sweeps from one cell to the next. Two equal cells, 0.4 s apart, keep it on its
        // lane.
        auto later = cell;
        later.Time = 0.4f;
        return laser->CreateParam({cell, later});
    }
    if (dynamic_cast<SpawnBlackMistAction*>(&action)) {
        SpawnBlackMistAction::TrackingEffectParam mist;
        mist.HitTime = 1;
        mist.RandomLaneIndex = OwnLane;
        mist.RandomLineIndex = 0;
        mist.TrackingPlayerIndex = 9;  // nobody: it stays
        return ActionParam::Of(mist);
    }
    // The other actions make up their own parameter, and one that has no creator gets an empty
    // one.
    const auto create = action.CreateParamCreator(nullptr);
    return create ? create() : ActionParam();
}

class Struck {  // how often a party was hurt
public:
    explicit Struck(EnemyCourse& course)
    {
        // Events without damage don't count as hits.
        RunMember::Run()
            .Events.DamageEvent.Subscribe([this](const auto& hit) { count += hit.Damage > 0; })
            .AddTo(course);
    }
    int count = 0;
};

}

TEST(EnemyAttacks, HurtWhoStandsThereAndNobodyElse)
{
    EnemyCourse course;
    course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
    course.Begin();
    const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
    Struck struck(course);

    // Runs one attack from start to end and tells whether it hurt the party on that cell. The
    // count goes on through the whole test, so it is compared with what it was before.
    const auto strike = [&](const std::string& name, int lane, float line) {
        int ended = 0;
        const int before = struck.count;
        auto& action = ActionOf(*enemy, name);
        PlaceParty(lane, line);
        Attack(*enemy, action, ParamOf(action)).Subscribe([&](bool isDone) { ended += isDone; }).AddTo(course);
        // 3.2 s in steps, in which the attack has to report its end exactly once. The party is put
        // back after every step, so that it can't drift off the cell in question.
        for (int i = 0; i < 32; ++i) {
            course.Pass(0.1s);
            PlaceParty(lane, line);
        }
        // Full life again, so that the hits of many attacks don't add up.
        RunMember::Run().Hp.Set(RunMember::Run().MaxHp.Value());
        EXPECT_EQ(ended, 1) << name << " goes on for ever";
        return struck.count > before;
    };
    strike("Reload", 3, 0);  // it only loads
    for (const std::string name : {"Attack", "Snow", "Laser", "Wool", "Pokon", "Moon", "Thunder", "Shirt", "Tea",
                                   "Launch", "Dumpling", "Knitting", "Incense"}) {
        EXPECT_TRUE(strike(name, OwnLane, 0)) << name;
        // The first Launch has used up what was loaded. Without a new load the second would miss
        // for that reason and not because of the lane.
        if (name == "Launch") strike("Reload", 3, 0);
        EXPECT_FALSE(strike(name, OwnLane + 1, 0)) << name;
    }
    // The party stands 2 units ahead now, out of a cell that is one line deep and reaches 1 unit
    // to either side of the base.
    for (const std::string name : {"Attack", "Snow", "Laser"}) EXPECT_FALSE(strike(name, OwnLane, 1)) << name;
    // These don't hurt even on their own lane. Launch is here because nothing has been loaded
    // since its last turn.
    for (const std::string name : {"NorthWind", "Warmth", "Launch"}) EXPECT_FALSE(strike(name, OwnLane, 0)) << name;
}

TEST(EnemyAttacks, HurtNobodyWhereTheyOnlyLookIt)
{
    EnemyCourse course;
    course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
    course.Begin();
    const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
    Struck struck(course);
    for (const std::string name : {"Thunder", "Moon"}) {
        auto& action = ActionOf<LaneAttackAction>(*enemy, name);
        // The same attack with and without DisableHit: both run, but just the one that can hurt
        // may also warn.
        for (const bool isStruck : {true, false}) {
            const int before = struck.count;
            int marks = 0;
            Attack(*enemy, action, action.CreateParam({{.LaneOffset = 0, .DisableHit = !isStruck}}))
                .Subscribe()
                .AddTo(course);
            for (int i = 0; i < 32; ++i) {
                PlaceParty(OwnLane);
                course.Pass(0.1s);
                // Adds up the marks of the first 0.7 s. One mark is counted again in each step, so
                // the sum says no more than whether there was one.
                if (i < 7) marks += static_cast<int>(course.World().FindAll<WarningArea>(false).size());
            }
            EXPECT_EQ(struck.count > before, isStruck) << name;
            EXPECT_EQ(marks > 0, isStruck) << name;
            RunMember::Run().Hp.Set(RunMember::Run().MaxHp.Value());
        }
    }
}

TEST(EnemyAttacks, SpareWhoHasOneFootOutOfThem)
{
    EnemyCourse course;
    course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
    course.Begin();
    const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
    const auto strike = [&](float aside) {
        Struck struck(course);
        auto& action = ActionOf(*enemy, "Attack");
        Attack(*enemy, action, ParamOf(action)).Subscribe().AddTo(course);
        for (int i = 0; i < 180; ++i) {
            PlaceParty(OwnLane);
            const auto party = RunMember::Run().MyPlayer();
            // Shifts the body alone, after PlaceParty has set it on the middle of the lane. It has
            // to be done again before each frame, which is why the time goes by in single frames
            // here.
            party->Get<engine::Body>()->PlaceAt(party->Place().WorldPosition() + engine::Vector3{aside, 0, 0});
            course.Frame();
        }
        return struck.count > 0;
    };
    // The middle of the body decides: a lane is 1.5 wide, so 0.65 aside is still hit and 0.85
    // isn't, though part of the body is over the edge.
    constexpr float half = LaneWidth / 2;
    EXPECT_TRUE(strike(half - 0.1f));
    EXPECT_FALSE(strike(half + 0.1f));
}

// Who has grown sees it: the same ground says so no longer, unless it would take all that is left.
TEST(EnemyAttacks, TellByTheirGroundWhatTheyWillCost)
{
    EnemyCourse course;
    course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
    course.Begin();
    const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
    for (const std::string name : {"Attack", "Laser", "Moon"}) {
        // Greatest life, life left, and whether the ground must look heavy. The same blow is heavy
        // for 10 of 10, light for a million of a million, and heavy again when 1 is left.
        for (const auto& [life, left, isHeavy] :
             {std::tuple(10, 10, true), {1'000'000, 1'000'000, false}, {1'000'000, 1, true}}) {
            RunMember::Run().MaxHp.Set(life);
            RunMember::Run().Hp.Set(left);
            auto& action = ActionOf(*enemy, name);
            const auto strike = Attack(*enemy, action, ParamOf(action)).Subscribe();
            std::vector<engine::Ref<WarningArea>> marks;
            // The attacks don't warn equally soon, so this waits for the first mark, up to 2 s.
            for (int i = 0; i < 20 && marks.empty(); ++i) {
                course.Pass(0.1s);
                marks = course.World().FindAll<WarningArea>(false);
            }
            EXPECT_FALSE(marks.empty()) << name;
            for (const auto& mark : marks) EXPECT_EQ(mark->IsHeavy(), isHeavy) << name << ' ' << left;
            // Long enough for the attack to be over; a mark left from it would be taken for one of
            // the next round.
            course.Pass(4s);
        }
    }
}

TEST(EnemyAttacks, LasersSweepAtTheirOwnSpeed)
{
    EnemyCourse course;
    course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
    course.Begin();
    const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
    auto& laser = ActionOf<LaserAttackAction>(*enemy, "Laser");
    // From the own lane to two lanes aside within 1 s.
    Attack(*enemy, laser, laser.CreateParam({{}, {.LaneOffset = 2, .Time = 1}})).Subscribe().AddTo(course);
    course.Pass(0.1s);
    const auto attacks = engine::World::Current().FindAll<MarkedAttack>();
    ASSERT_EQ(attacks.size(), 1u);
    const float start = attacks[0]->Place().WorldPosition().x;
    const auto way = [&] { return attacks[0]->Place().WorldPosition().x - start; };
    // The laser stands still before it sweeps. The time is taken from the first frame in which it
    // has moved, with an end to the waiting in case it never does.
    for (int i = 0; i < 300 && way() == 0; ++i) course.Frame();
    course.Pass(0.5s);
    ASSERT_TRUE(attacks[0]);
    // Two lanes are 2 * 1.5 = 3 units, and 0.5 s of the 1 s make 1.5. The margin allows for the
    // frame already gone.
    EXPECT_NEAR(way(), 1.5f, 0.15f) << "half of its time, half of its two lanes";
}

TEST(EnemyAttacks, MistFollowsWhomItIsSentFor)
{
    const struct {
        int from, to;
        bool isFollowed;
    } ways[] = {{1, 3, true}, {2, 0, true}, {1, 3, false}};
    // Lane of the mist, lane of the party, and whether the mist is sent after it. The third case
    // has the same lanes as the first, so the following alone makes the difference.
    for (const auto& [from, to, isFollowed] : ways) {
        EnemyCourse course;
        course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
        course.Begin();
        const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
        const Struck struck(course);
        PlaceParty(to);
        SpawnBlackMistAction::TrackingEffectParam mist;
        mist.HitTime = 3;
        mist.MoveTimePerSquare = 0.5f;
        mist.RandomLaneIndex = static_cast<std::int16_t>(from);
        mist.RandomLineIndex = -1;
        mist.TrackingPlayerIndex = isFollowed ? RunMember::Run().MyPlayer()->MemberIndex() : 9;
        Attack(*enemy, ActionOf(*enemy, "Incense"), ActionParam::Of(mist)).Subscribe().AddTo(course);
        // The way is at least two squares of 0.5 s each, so after 0.9 s the mist can't have
        // arrived; after 2.9 s it must have.
        course.Pass(0.9s);
        EXPECT_EQ(struck.count, 0) << "there is time to get away";
        course.Pass(2s);
        EXPECT_EQ(struck.count > 0, isFollowed);
    }
}

TEST(EnemyAttacks, MistHurtsAgainWhoeverComesBackIntoIt)
{
    EnemyCourse course;
    course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
    course.Begin();
    const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
    const Struck struck(course);
    auto& action = ActionOf(*enemy, "Incense");
    auto mist = ParamOf(action).Read<SpawnBlackMistAction::TrackingEffectParam>();
    // Longer than the three stays of 3 s below, so the mist is still there at the last one.
    mist.HitTime = 12;
    Attack(*enemy, action, ActionParam::Of(mist)).Subscribe().AddTo(course);
    // Standing in the mist for 3 s hurts once, being away adds nothing, and coming back hurts a
    // second time.
    for (const auto& [lane, count] : {std::pair(OwnLane, 1), {3, 1}, {OwnLane, 2}}) {
        PlaceParty(lane);
        course.Pass(3s);
        EXPECT_EQ(struck.count, count);
    }
}

TEST(EnemyAttacks, WarnExactlyWhereTheyStrikeAndEndWithTheirEnemy)
{
    EnemyCourse course;
    course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
    course.Begin();
    const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
    const auto attacks = [] { return engine::World::Current().FindAll<MarkedAttack>(); };
    auto& line = ActionOf<LineAttackAction>(*enemy, "Attack");
    // Lanes 0 to 2, as the enemy is on lane 1, and two lines from the front one back to the base:
    // 3 * 1.5 = 4.5 wide and 2 * 2 = 4 deep.
    const EnemyAttackRange wide{.LaneOffset = -1, .LineOffset = 1, .Width = 3, .Depth = 2};

    const auto strike = [&] { Attack(*enemy, line, line.CreateParam({wide})).Subscribe().AddTo(course); };
    strike();
    // The time of the warning: the mark is to be seen, but the box that hurts is still off.
    course.Pass(0.4s);
    ASSERT_EQ(attacks().size(), 1u);
    const auto mark = attacks().front()->GetInChildren<WarningArea>();
    const auto box = attacks().front()->GetInChildren<engine::BoxCollider>();
    EXPECT_TRUE(mark->Self().IsActive());
    EXPECT_FALSE(box->IsEnabled());
    EXPECT_NEAR(mark->Width, 4.5f, 0.01f);
    EXPECT_NEAR(mark->Length, 4 + 5.5f, 0.01f) << "it goes on ahead, where nobody can stand";
    const auto start = mark->Place().WorldPosition();
    // The near edge of the line at the base, 1 unit behind its middle.
    EXPECT_NEAR(start.z, -1, 0.01f);
    course.Pass(0.5s);
    EXPECT_TRUE(mark->Self().IsActive()) << "red until the blow is over";
    EXPECT_TRUE(box->IsEnabled());
    // The box has the width of the mark, 2.25 to either side, but ends after its 4 units at z = 3,
    // without the piece the mark goes on ahead.
    EXPECT_NEAR(box->Bounds().Min().x, start.x - 2.25f, 0.01f);
    EXPECT_NEAR(box->Bounds().Max().x, start.x + 2.25f, 0.01f);
    EXPECT_NEAR(box->Bounds().Min().z, -1, 0.01f);
    EXPECT_NEAR(box->Bounds().Max().z, 3, 0.01f);
    const auto blow = engine::World::Current().FindAll<LineAttackObject>().front();
    // The middle between -1 and 3 is 1. A hair less puts the near edge just behind -1, and the
    // mark must keep its length all the same.
    blow->Initialize({{0, 0, 0.999996f}, 4.5f, 4}, {}, {}, 0.1f);
    EXPECT_NEAR(mark->Length, 4 + 5.5f, 0.01f) << "far along a course numbers are rounded";

    course.Pass(2s);
    EXPECT_TRUE(attacks().empty());
    strike();
    auto& wool = ActionOf<LaneAttackAction>(*enemy, "Wool");
    Attack(*enemy, wool, wool.CreateParam({{}})).Subscribe().AddTo(course);
    course.Pass(0.4s);
    const auto marks = [] { return engine::World::Current().FindAll<WarningArea>(false).size(); };
    // One for the line and one for the wool, both still warning when the enemy falls.
    EXPECT_EQ(marks(), 2u);
    for (const auto& one : engine::World::Current().FindAll<WarningArea>(false)) {
        EXPECT_GT(one->Place().WorldPosition().z, -6) << "what begins behind the eye isn't drawn";
    }
    auto& mist = ActionOf(*enemy, "Incense");
    Attack(*enemy, mist, ParamOf(mist)).Subscribe().AddTo(course);
    course.Pass(0.1s);
    // The enemy falls in the middle of three attacks; a moment later no mark may be left.
    enemy->ForceDamage(100000);
    course.Pass(0.1s);
    EXPECT_EQ(marks(), 0u);
    PlaceParty(OwnLane);
    course.Pass(5s);  // it has gone, and with it whatever it had sent
    EXPECT_FALSE(enemy);
    // Other enemies of the course may have areas of their own. One without an enemy above it would
    // be left over from the fallen one.
    for (const auto& area : engine::World::Current().FindAll<SkillArea>()) {
        EXPECT_TRUE(area->GetInParent<EnemyController>()) << area->Self().Name() << " is left";
    }
}

TEST(EnemyAttacks, LeaveNothingHangingWhenALaunchIsInterrupted)
{
    EnemyCourse course;
    course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
    course.Begin();
    const auto enemy = BringOn(RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}));
    for (const std::string name : {"Reload", "Launch"}) {
        auto& action = ActionOf(*enemy, name);
        Attack(*enemy, action, ParamOf(action)).Subscribe().AddTo(course);
        course.Pass(0.3s);
    }
    const auto eggs = [] { return engine::World::Current().FindAll<StayAndGoAttackObject>().size(); };
    EXPECT_EQ(eggs(), 2u);  // one has left, the other waits for its time
    auto& stun = *enemy->Self().Find("Actions/ChangeStateAction")->Get<ChangeStateAction>();
    // Nothing here waits for the end of the stun, so the stream it gives is dropped.
    std::ignore =
        enemy->Get<CustomizableBehaviour>()->CallEnemyAction(1, stun, ChangeStateAction::To(BehaviourState::Stun));
    course.Pass(0.1s);
    // The one still waiting goes with the interrupted launch. The other is on its way and needs
    // its own time to end.
    EXPECT_EQ(eggs(), 1u);
    course.Pass(3s);
    EXPECT_EQ(eggs(), 0u);
}

TEST(EnemyAttacks, AreTheSameForAllMembers)
{
    Team team;
    std::int32_t id = 0;
    team.Each([&](EnemyCourse& course) {
        course.Run(course.member->Loader().NetworkObjectPool().PreLoadCatalog({Address}));
        // The first member alone makes the object. The others get it over the net, which is what
        // the time after this is for, and find it by the same ID.
        if (id == 0) id = RunMember::Run().Netplay().Instantiate(Address, {}, {}, {std::int32_t{0}}).ID();
    });
    team.Pass(0.3);
    std::vector<engine::Ref<EnemyController>> copies;
    // Held by pointer, as each subscription keeps the address of its Struck, and a growing vector
    // would move the objects.
    std::vector<std::unique_ptr<Struck>> struck;
    team.Each([&](EnemyCourse& course) {
        copies.push_back(BringOn(*RunMember::Run().Netplay().Find(id)));
        struck.push_back(std::make_unique<Struck>(course));
        // The first member's party goes to lane 0, the guest's to lane 2.
        PlaceParty(copies.size() == 1 ? 0 : 2);
    });
    {
        // RunMember and World answer for the engine whose turn it is. Each takes care of that
        // inside its callback; out here it has to be asked for.
        const engine::Engine::Turn turn(team.courses.front()->Engine());
        auto& line = ActionOf<LineAttackAction>(*copies[0], "Attack");
        // One lane aside from lane 1 is lane 2, the guest's. The attack is started on the first
        // copy alone and has to appear on both.
        Attack(*copies[0], line, line.CreateParam({{.LaneOffset = 1}})).Subscribe().AddTo(*team.courses.front());
    }
    team.Pass(0.5);
    std::vector<float> places;
    team.Each([&](EnemyCourse&) {
        const auto attacks = engine::World::Current().FindAll<MarkedAttack>();
        ASSERT_EQ(attacks.size(), 1u);
        places.push_back(attacks.front()->Place().WorldPosition().x);
    });
    EXPECT_EQ(places[0], places[1]);
    team.Pass(1);
    // Whoever is hurt, all hear of it: each device has found the guest on that lane, and nobody else.
    EXPECT_EQ(struck[0]->count, 1);
    EXPECT_EQ(struck[1]->count, 1);
}

TEST(EnemyAttacks, TravelAsTheirBytes)
{
    LineAttackParam line;
    line.Ranges.resize(2);
    LaserAttackParam laser;
    laser.Ranges.resize(3);
    LaneAttackParam lane;
    lane.OffsetAndDelays.resize(2);
    ReloadAttackAction::AttackActionParam volley;
    volley.Ranges = {{-1, 1, 2, 1, 0, 0.5f}, {}};
    const std::pair<ActionParam, std::size_t> all[] = {
        {ActionParam::Of(line), 46},
        {ActionParam::Of(laser), 56},
        {ActionParam::Of(lane), 36},
        {ActionParam::Of(volley), 34},
        {ActionParam::Of(ShotAttackParam{12, 0.3f, 0.5f}), 16},
        {ActionParam::Of(MountingAttackAction::SyncParam{120.5f, 1}), 6},
        {ActionParam::Of(SpawnBlackMistAction::TrackingEffectParam()), 24}};
    // A field added, dropped or widened changes the size and shows here. SyncParam, for one, is a
    // float of 4 bytes and a number of 2.
    for (const auto& [param, size] : all) EXPECT_EQ(param.Bytes.size(), size);
    EXPECT_EQ(ActionParam::Of(volley).Read<ReloadAttackAction::AttackActionParam>().Ranges, volley.Ranges);

    auto cut = ActionParam::Of(line);
    // One byte short is refused as a whole, not read as far as it goes.
    cut.Bytes.pop_back();
    EXPECT_THROW(cut.Read<LineAttackParam>(), engine::FormatException);
    auto endless = ActionParam::Of(line);
    endless.Bytes[0] = 0x7F;  // that many ranges
    // The count stands in front of the ranges; one that the bytes can't hold must be refused.
    EXPECT_THROW(endless.Read<LineAttackParam>(), engine::FormatException);
}

TEST(EnemyAttacks, ChooseTheirGroundAmongWhatTheCourseHas)
{
    EnemyCourse course;
    course.Begin();
    auto& run = RunMember::Run();
    // The attacker is on lane 0, so a lane offset below is the number of the lane itself.
    const LaneMovement attacker(run.Stage(), run.BasePosition() + Ahead, Lane::FilterType::Enemy, 0);
    PlaceParty(2);
    course.Pass(0.1s);
    const auto aimed = PlayerTargeter(3, 1).GetAttackRanges(attacker);
    ASSERT_EQ(aimed.size(), 1u);
    // Three lanes from lane 1 on, with the party's lane 2 in the middle.
    EXPECT_EQ(aimed.front(), (EnemyAttackRange{1, 0, 3, 1, 0, 0}));

    // As many cells as are asked for, the party's first; never more than there are.
    for (const auto& [asked, got] : {std::pair(0, 1u), std::pair(3, 3u), std::pair(99, 12u)}) {
        // Asking for 0 still gives the party's own cell, and 99 gives the 4 * 3 = 12 there are.
        const auto cells = PlayerTargeterV2(1, 1, static_cast<std::int16_t>(asked)).GetAttackRanges(attacker);
        ASSERT_EQ(cells.size(), got);
        EXPECT_EQ(cells.front().LaneOffset, 2);
    }
    // Counts the areas of the given size that fit into the grid, and checks their times on the
    // way: the whole-number division gives 0, 0, 1, 1 and so on, by their place in the order. The
    // first alone carries action index 0, the others -1.
    const auto count = [&](RandomizedTargeter::Grid grid, std::int16_t width, std::int16_t depth) {
        const auto timing = [](int place) { return static_cast<float>(place / 2); };
        const auto ranges =
            RandomizedTargeter(width, depth, std::move(grid), timing, 99, true).GetAttackRanges(attacker);
        for (std::size_t i = 0; i < ranges.size(); ++i) {
            EXPECT_EQ(ranges[i].ActionIndex, i == 0 ? 0 : -1);
            EXPECT_EQ(ranges[i].Time, static_cast<float>(i / 2));
        }
        return ranges.size();
    };
    // Two lanes wide fits in 3 ways among 4 lanes, two lines deep in 2 ways among 3 lines: 3 * 2 =
    // 6, so areas may overlap.
    EXPECT_EQ(count(RandomizedTargeter::Default_Attackable_Range(), 2, 2), 6u);
    // The closed line in the middle leaves no place that is two lines deep.
    EXPECT_EQ(count({"xxxx", "....", "xxxx"}, 1, 2), 0u);
    EXPECT_EQ(count({"x..x", "....", ".xx."}, 1, 1), 4u);
    RandomizedLineAttackRangeSetting pairs;
    pairs.Count = 4;
    pairs.SetCount = 2;
    pairs.SetInterval = 0.5f;
    float time = 0;
    // Four ranges in pairs, 0.5 s from one pair to the next: 0, 0, 0.5, 0.5. The counter also
    // shows afterwards that there were four.
    for (const auto& range : pairs.Create(attacker)) EXPECT_EQ(range.Time, std::floor(time++ / 2) / 2);
    EXPECT_EQ(time, 4);

    FixedLineAttackRangeSetting fixed;
    fixed.lotteryCandidates = {{{{.laneIndex = 2, .lineIndex = 0, .delay = 0.5f}, {.laneIndex = 0, .lineIndex = 2}}}};
    EXPECT_EQ(fixed.Create(attacker), (std::vector<EnemyAttackRange>{{2, 1, 1, 1, 0, 0.5f}, {0, -1, 1, 1, 0, 0}}));

    // He who aims first leans, and his first blow is for the party on the third lane.
    fixed.lotteryCandidates = {{{{.laneIndex = 2, .width = 0}, {.laneIndex = 0, .width = 2}}},
                               {{{.laneIndex = 0, .width = 0}, {.laneIndex = 2, .width = 2}}}};
    fixed.aimsAtParty = true;
    // Just the second candidate ends on lane 2. The choice is repeated, as a blind one between two
    // would be right eight times in a row but once in 256.
    for (int i = 0; i < 8; ++i) EXPECT_EQ(fixed.Create(attacker).back().LaneOffset, 2);

    // Beside the course there is nothing to strike; what lies half on it is struck so far.
    EXPECT_FALSE(AreaOf({.LaneOffset = 4}, attacker));
    // Lanes -1 to 1, of which -1 lies beside the course: two lanes are left, 2 * 1.5 = 3.
    EXPECT_NEAR(AreaOf({.LaneOffset = -1, .Width = 3}, attacker)->width, 3, 0.01f);
}
