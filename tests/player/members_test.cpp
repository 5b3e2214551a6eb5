/*
 * Runs two games side by side in one process, joined through a room, and checks that what one of
 * them sees of a party agrees with what its owner does to it. A Member holds one game with its
 * client and its run, and TwoMembers takes both through creating, joining, spawning, setting up
 * and starting. Time has to pass between those steps so that each side hears of the other's before
 * the next. RunMember::Run() takes no argument that says whose run is meant, so it is asked for
 * within Member::Do. A test usually acts on one member, lets frames pass and then looks at both.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/scenery/world_figure.h"
#include "game/combat/state_manager.h"
#include "game/player/character.h"
#include "tests/rooms/room_stage.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

// Counts what goes on its way.
class CountingLink : public net::Link {
public:
    CountingLink(std::unique_ptr<net::Link> link, std::size_t& sent) : _link(std::move(link)), _sent(sent) {}
    void Send(ByteView message) override
    {
        _sent += message.size();
        _link->Send(message);
    }
    std::optional<Bytes> Receive() override { return _link->Receive(); }
    bool IsClosed() const override { return _link->IsClosed(); }

private:
    std::unique_ptr<net::Link> _link;
    std::size_t& _sent;
};

// One of those who run together: a game of its own in this process.
class Member {
public:
    // The turn lasts until the action has returned, and so covers the whole of it. The result
    // comes back by value: an action that ends in a reference hands out a copy.
    template<class F> auto Do(F action)
    {
        const Engine::Turn turn(stage.Engine());
        return action();
    }
    Member(RoomStage& rooms, const std::string& name) : client(Access(rooms, name)) { client.Connect(); }
    ~Member()
    {
        // Left to the implicit destruction of the members, the run would go after this body,
        // outside its own game's turn.
        Do([&] { run.reset(); });
    }

    void Frame()
    {
        Do([&] { client.Tick(RoomStage::frame); });
        stage.Frame(RoomStage::frame);
    }
    PlayerController& PartyOf(int number) const
    {
        // Asks for the run of whichever game has the turn, so it has to be called from within Do,
        // as Place does.
        for (const auto& one : RunMember::Run().Players()) {
            if (one->PlayerNum() == number) return *one;
        }
        throw KeyNotFoundException("no party of " + std::to_string(number));
    }
    Vector3 Place(int number)
    {
        return Do([&] { return PartyOf(number).Place().WorldPosition(); });
    }

    // Stands before the client because the client's links hold a reference to it: members are
    // destroyed from the last to the first, so the count outlives them. The stage likewise
    // outlives the client and the run.
    std::size_t sent = 0;
    GameStage stage;
    net::RoomClient client;
    std::optional<RunMember> run;

private:
    net::RoomAccess Access(RoomStage& rooms, const std::string& name)
    {
        auto access = rooms.Access(name);
        // The old Dial is copied into the new one before it is replaced, so the wrapper calls the
        // room's own and not itself. A link that is dialled later adds to the same count.
        access.Dial = [this, dial = access.Dial] { return std::make_unique<CountingLink>(dial(), sent); };
        return access;
    }
};

class TwoMembers {
public:
    TwoMembers()
    {
        Pass(0.3);
        first.client.Create({.Name = "Sky"});
        Pass(0.3);
        second.client.Join("Sky");
        Pass(0.3);
        // Both have finished a step before either begins the next, as each loop deals with the two
        // of them and then time passes for both.
        for (auto* one : {&first, &second}) one->Do([&] { one->run.emplace("STG9000002", &one->client); });
        Pass(0.5);
        for (auto* one : {&first, &second}) one->Do([&] { one->run->Spawn(); });
        Pass(0.5);
        for (auto* one : {&first, &second}) one->Do([&] { one->run->SetUp(); });
        Pass(0.5);
        for (auto* one : {&first, &second}) one->Do([&] { one->run->Start(); });
        Pass(1);
    }
    void Frame()
    {
        // The room moves on first, then the members, in the same order in each frame.
        rooms.Pass(RoomStage::frame);
        first.Frame();
        second.Frame();
    }
    void Pass(double seconds)
    {
        // Runs whole frames until the time is reached, so it may go beyond it by a part of one.
        for (double passed = 0; passed < seconds; passed += RoomStage::frame) Frame();
    }

    RoomStage rooms;
    Member first{rooms, "P1"};
    Member second{rooms, "P2"};
};

}

TEST(Members, SeeAPartyWhereItsOwnerDoes)
{
    TwoMembers all;
    // Set once both are running, so the start itself isn't slowed. The half second after it lets
    // the delay take effect before bytes are counted.
    all.rooms.service.Network().SetDelay(0.05);  // each way
    all.Pass(0.5);
    const auto before = all.second.sent;
    double off = 0;
    float most = 0;
    constexpr int frames = 600;
    for (int i = 0; i < frames; ++i) {
        all.second.Do([&] {
            auto& events = RunMember::Run().Events;
            using enum InGameEvents::InputDirection;
            // Frames 0, 45 and 90 swipe left, 135, 180 and 225 right, and then it begins again.
            // Jumps come at 10, 110 and so on, and the swipes up or down at 100, 340 and 580, so
            // that no two kinds of input share a frame with a jump.
            if (i % 45 == 0) events.SwipeEvent.OnNext(i % 270 < 135 ? Left : Right);
            if (i % 100 == 10) events.JumpEvent.OnNext();
            if (i % 240 == 100) events.SwipeEvent.OnNext(i % 480 < 240 ? Up : Down);
        });
        all.Frame();
        // Compares the party where its owner has it with the first member's picture of it, in the
        // same frame. The delay is therefore part of the distance.
        const float away = Distance(all.second.Place(2), all.first.Place(2));
        off += away;
        most = std::max(most, away);
    }
    RecordProperty("bytes a second", static_cast<int>((all.second.sent - before) / 10));
    EXPECT_LT(off / frames, 0.3);
    EXPECT_LT((all.second.sent - before) / 10, 2000u);
}

TEST(Members, HaveTheSameLeaderAndTheSameStates)
{
    TwoMembers all;
    all.second.Do([&] {
        auto& own = *RunMember::Run().MyPlayer();
        RunMember::Run().Events.CharaChangeEvent.OnNext(InGameEvents::InputDirection::Right);
        StateSerializeObject slow{.Time = 30, .StateType = StateType::BadStatus, .ParamType = 4};
        // Added and removed with no frame in between: what the other member hears must still end
        // with the party free of it.
        own.AddState(*own.CurrentStatus().Value(), slow);
        own.RemoveState(*own.CurrentStatus().Value(), RemoveStateInfo::OfBadStatus(BadStatusType::Freeze));
        slow.ParamType = static_cast<std::int16_t>(BadStatusType::Confusion);
        own.AddState(*own.CurrentStatus().Value(), slow);
    });
    all.Pass(0.5);
    for (auto* member : {&all.first, &all.second}) {
        member->Do([&] {
            auto& party = member->PartyOf(2);
            EXPECT_EQ(party.CurrentCharacterIndex().Value(), 1);
            const auto& status = *party.CurrentStatus().Value();
            EXPECT_FALSE(party.GetStateManager().IsFreeze(status));
            EXPECT_TRUE(party.GetStateManager().IsConfusion(status));
        });
    }
}

TEST(Members, SlowDownTogetherWhenTheirHostSaysSo)
{
    TwoMembers all;
    // The first member created the room. It slows the parties in its own list, the second one's
    // among them, and each has to be slow on both devices.
    all.first.Do([] {
        for (const auto& party : RunMember::Run().Players()) party->SetActionSpeed(0.5f);
    });
    all.Pass(0.3);
    for (auto* member : {&all.first, &all.second}) {
        for (const int number : {1, 2}) {
            member->Do([&] {
                const auto& motions = member->PartyOf(number).CurrentCharacter().MotionController();
                // A half has an exact form in a float, so it can be compared without a margin.
                EXPECT_EQ(motions.Get<WorldFigure>()->TimeScale, 0.5f) << number;
            });
        }
    }
}

// All have one life, and each device tells what its own party suffers.
TEST(Members, CostTheTeamNoMoreThanTheyHaveBrought)
{
    TwoMembers all;
    const auto lose = [&] {
        const auto life = [&] { return all.first.Do([] { return RunMember::Run().Hp.Value(); }); };
        const int before = life();
        // Far more than a party has, so that what is lost shows the limit and not the blow.
        all.second.Do([] { RunMember::Run().MyPlayer()->SyncDamage({.Infos = {{.Damage = 1'000'000}}}); });
        all.Pass(0.2);
        return before - life();
    };
    const int brought = all.first.Do([&] { return all.first.PartyOf(2).GetPartyHP(); });
    // Both brought the same, so one party's share is half of the team's life.
    EXPECT_EQ(all.first.Do([] { return RunMember::Run().MaxHp.Value(); }), 2 * brought);
    EXPECT_EQ(lose(), brought);
    // The share was used up a moment ago, and hardly anything of it has come back in 0.2 seconds.
    EXPECT_LT(lose(), brought / 10);
    all.Pass(5);  // a party is believed to be whole again after ten
    // Five of the ten seconds have given back about half of the share, hence the bounds of a third
    // and two thirds.
    const int half = lose();
    EXPECT_GT(half, brought / 3);
    EXPECT_LT(half, brought * 2 / 3);
}
