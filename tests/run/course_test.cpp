/*
 * Tests the parts a course is made of: how a section draws blocks, how a stage's layout is
 * published and rebuilt, how a position moves over blocks and lanes, how walls slow the pace, and
 * how agents wait for each other between acts. All tests but the last stand on a run that is
 * loaded, spawned and set up but not started; the one about walls starts it itself.
 */
#include <gmock/gmock.h>

#include "engine/core/exception.h"
#include "game/data/models/stage.h"
#include "game/run/pace_maker.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;
using testing::ElementsAre;

namespace {

// A run that stands at its beginning, with all pieces of the course loaded.
class Course : public GameStage {
public:
    Course()
    {
        Pass(1s);
        RunMember::Spawn();
        Pass(0.5s);
        member.SetUp();
        Pass(0.1s);
    }
    static RunCoordinator& Run() { return RunMember::Run(); }

    RunMember member{"STG9000001"};
};

// A limit of 0 means no limit, and a block with a ratio of 0 isn't drawn by weight. With an
// interval of 1, another block has to come between two of the same.
struct Lot {
    const char* id;
    int limit = 0, interval = 0, ratio = 1;
};

struct Draw {
    const char* name;
    Models::LotteryType lottery;
    std::vector<Lot> lots;
    std::string blocks;  // the first eight; fewer if the section ends before
    ClearType type = ClearType::Distance;
    // As a distance this is far more than eight blocks cover, so Ids stops at its own count.
    const char* value = "100000";
};

// Each ID is one letter, so the answer reads as the order of the draws. The blocks can share a
// template because only their IDs are compared. A null block means that the section is over.
std::string Ids(Course& course, const Draw& draw)
{
    auto master = std::make_shared<Models::Section>();
    master->ID = "SCT1";
    master->Conditions = draw.type;
    master->Value01 = draw.value;
    master->LotteryType = draw.lottery;
    auto param = std::make_shared<Section::InitializeParam>();
    param->Master = master;
    for (const auto& lot : draw.lots) {
        auto block = std::make_shared<Models::Block>();
        block->ID = lot.id;
        block->Template = "block_stroll";
        block->Limit = lot.limit;
        block->Interval = lot.interval;
        block->Ratio = lot.ratio;
        param->BlockMasters.push_back(block);
    }
    Section section(param, 0, course.member.Loader());
    std::string ids;
    for (int i = 0; i < 8; ++i) {
        const auto block = section.CreateNextBlock(std::nullopt);
        if (!block) break;
        ids += block->Master->ID;
    }
    return ids;
}

// The manager is given this very object, so a wall has to be gone before its run is: declare it
// after the course.
class FixedWall : public IWall {
public:
    explicit FixedWall(float tail) : _tail(tail) { RunMember::Run().WallManager.Add(*this); }
    ~FixedWall() override { RunMember::Run().WallManager.Remove(*this); }
    WallType Type() const override { return WallType::Enemy; }
    bool IsActive() const override { return isActive; }
    float HeadPosition() const override { return _tail + 1; }
    float TailPosition() const override { return _tail; }

    bool isActive = true;

private:
    float _tail;
};

}

TEST(Course, DrawsBlocksAsTheirSectionSays)
{
    Course course;
    using enum Models::LotteryType;
    // The limits decide where a row changes or ends: A is free twice and B once, then C goes on
    // without limit; two blocks with one use each leave nothing for a third draw.
    const Draw draws[] = {
        {"the first that is free", FirstFree, {{"A", 2}, {"B", 1}, {"C"}}, "AABCCCCC"},
        {"one after another", InTurn, {{"A"}, {"B"}, {"C"}}, "ABCABCAB"},
        {"one after another, some once", InTurn, {{"A", 1}, {"B", 1}}, "AB"},
        {"never the same twice", Weighted, {{"A", 0, 1}, {"B", 0, 1}}, "ABABABAB"},
        {"no weight at all", Weighted, {{"A", 0, 0, 0}, {"B", 0, 0, 0}}, ""},
        {"a number of blocks", FirstFree, {{"A"}}, "AAA", ClearType::BlockCount, "3"},
        {"a single one", FirstFree, {{"A"}}, "A", ClearType::None},
    };
    for (const auto& draw : draws) {
        auto ids = Ids(course, draw);
        // If B comes first the draw is BABABABA, and moving that letter to the end gives the
        // expected ABABABAB.
        if (ids.starts_with('B') && draw.blocks.starts_with("ABAB")) ids = ids.substr(1) + 'B';  // chance begins
        EXPECT_EQ(ids, draw.blocks) << draw.name;
    }
}

TEST(Course, IsBuiltFromItsLayoutOnceHoweverOftenThatComes)
{
    Course course;
    std::vector<net::Table> layouts;
    Stage host(150, course.member.Loader());
    host.OnPublish().Subscribe([&](const net::Table& layout) { layouts.push_back(layout); }).AddTo(course);
    host.CreateUpTo(0);
    host.CreateUpTo(200);
    host.CreateUpTo(100000);
    ASSERT_EQ(layouts.size(), 3);

    Stage copy(150, course.member.Loader());
    const auto ids = [](const Stage& stage) {
        std::vector<std::string> all;
        for (const auto& block : stage.ConnectedBlocks()) all.push_back(block->Master->ID);
        return all;
    };
    // The first layout comes again after the second, and its blocks must not be added twice, or
    // the copy would differ from the host at the end.
    copy.OnReceiveSerializedStage(layouts[0]);
    copy.OnReceiveSerializedStage(layouts[1]);
    copy.OnReceiveSerializedStage(layouts[0]);
    EXPECT_FALSE(copy.IsAllCreated());
    const auto before = ids(copy);
    for (const char* damaged : {"", "SCT1", "SCT1:BLK1,BLK2,BLK3,BLK4,BLK5", "a:b:c"}) {
        EXPECT_THROW(copy.OnReceiveSerializedStage({{std::int32_t{0}, std::string(damaged)}}), engine::Exception);
        EXPECT_EQ(ids(copy), before) << damaged;
    }
    copy.OnReceiveSerializedStage(layouts[2]);
    EXPECT_EQ(ids(copy), ids(host));
    EXPECT_TRUE(copy.IsAllCreated());
    EXPECT_EQ(copy.ConnectedBlockTotalDistance(), host.ConnectedBlockTotalDistance());
}

TEST(Course, IsWalkedForwardsAndBackwardsOverItsBlocks)
{
    Course course;
    LaneMovement movement(course.Run().Stage(), 0, Lane::FilterType::Player, 1);
    // The ways add up: 95 and 8 make 103, already in the second block; 8 back is 95, in the first
    // again; 200 back stops at 0 and doesn't go below it.
    const struct {
        float way, position;
        int block;
    } steps[] = {{95, 95, 0}, {8, 103, 1}, {-8, 95, 0}, {-200, 0, 0}, {150, 150, 1}};
    for (const auto& step : steps) {
        movement.Update(step.way);
        EXPECT_NEAR(movement.Position(), step.position, 0.01);
        EXPECT_EQ(movement.Progress.TraversingBlock()->BlockIndex, step.block);
    }
    EXPECT_FALSE(movement.ForceChangeLane(7));
    EXPECT_TRUE(movement.ChangeLane(LaneGroupAnchor::Direction::Left));
    EXPECT_FALSE(movement.ChangeLane(LaneGroupAnchor::Direction::Left));
    EXPECT_NEAR(movement.CurrentCoord().x, -2.25, 0.01);
}

TEST(Course, SlowsItsPaceBeforeWalls)
{
    Course course;
    RunMember::Start();
    const auto& run = course.Run();
    const auto mine = run.PaceMakerManager().MyPaceMaker();
    const float front = mine->BasePosition() + run.MoveLimitForward();
    EXPECT_EQ(mine->GetVelocity(), run.BaseSpeed());
    // The pace becomes the way from the front to the tail of the nearest active wall: the one that
    // stands 1 behind the front gives -1, and without it the one 2 ahead gives 2.
    FixedWall far(front + 2), near(front - 1);
    EXPECT_NEAR(mine->GetVelocity(), -1, 0.01);
    near.isActive = false;
    EXPECT_NEAR(mine->GetVelocity(), 2, 0.01);
}

TEST(Acts, WaitForEverybodyWhoIsStillThere)
{
    struct Agent : IActSyncAgent {
        std::string AgentID() const override { return "1"; }
        int CurrentActIndex() const override { return index; }
        void StartSync(int next) override { index = next; }
        int index = 0;
    };
    TestStage stage;
    Agent own, slow, gone;
    std::vector<IActSyncAgent*> agents{&own, &slow, &gone};
    // The manager gets the list anew from this function, so taking out the agent that has gone is
    // enough for the act to complete, and it does so once.
    ActSyncManager manager([&] { return agents; });
    int completed = 0;
    manager.Sync();
    manager.OnCompleteSync().Subscribe([&](engine::Unit) { ++completed; }).AddTo(stage);
    stage.Frames(3);
    slow.index = own.index;
    stage.Frames(3);
    EXPECT_EQ(completed, 0);
    agents.pop_back();
    stage.Frames(3);
    EXPECT_EQ(completed, 1);
}
