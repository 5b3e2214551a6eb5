/*
 * Pins the exact bytes of the combat records and how reading treats bytes that describe no
 * possible record. Written turns a record into hex, and Again carries it through net::Writer and
 * back through net::Reader. The tests compare the hex, look at the record after the round trip, or
 * expect the FormatException that refuses a value. The last two run a call from written records
 * and add up large amounts.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/core/encoding.h"
#include "engine/core/exception.h"
#include "engine/core/random.h"
#include "engine/net/remote_call.h"
#include "game/combat/damage_info.h"
#include "game/combat/state.h"

using namespace Orvane;

namespace {

template<class T> std::string Written(const T& record)
{
    net::Writer writer;
    Write(writer, record);
    return ToHex(writer.Written());
}

// The T is made first and then filled by Read, so a record type needs a default constructor to be
// used here.
template<class T> T Again(const T& record)
{
    net::Writer writer;
    Write(writer, record);
    net::Reader reader(writer.Written());
    T read;
    Read(reader, read);
    reader.End();
    return read;
}

}

TEST(CombatRecords, KeepTheirBytes)
{
    const DamageInfo blow{1234, DamageType::Weak, DamageSourceType::Character, true};
    EXPECT_EQ(Written(blow), "000004d20000000800000001");
    // A list is led by its count in two bytes: an empty one is 0000, and a single hit follows
    // 0001.
    EXPECT_EQ(Written(std::vector<DamageInfo>{}), "0000");
    EXPECT_EQ(Written(std::vector{blow}), "0001000004d20000000800000001");
    EXPECT_EQ(Written(ChangeTimeInfo{StateType::BadStatus, 1, -0.5f}), "00030001bf000000");
    EXPECT_EQ(Written(RemoveStateInfo::OfSkill(7)), "0000000700000007000100000000");
    // The rows follow the order of the fields: owner 1001 is 0x3e9, skill 256 is 0x100, and 12.5
    // is the float 0x41480000. The 0x2710 in the last row is the success rate of 10000, a default
    // that is written although it is not set here. Together they make 44 bytes.
    EXPECT_EQ(Written(StateSerializeObject{.Owner = {1001, 2},
                                           .SkillID = 256,
                                           .EffectIndex = 1,
                                           .Time = 12.5f,
                                           .Interval = 1,
                                           .Value = 2,
                                           .StateType = StateType::BadStatus,
                                           .ParamType = 2,
                                           .RangeType = RangeType::Member,
                                           .SkillType = SkillType::Passive,
                                           .ShowIconType = ShowIconType::Applied,
                                           .IsPermanent = true}),
              "000003e90002"
              "000001000001"
              "414800003f800000"
              "000300020001"
              "40000000"
              "00020002"
              "27100002ffffffff0001");
}

TEST(CombatRecords, ComeBackWhole)
{
    const std::vector<DamageInfo> hits{
        {5, DamageType::Resist, DamageSourceType::SpecialAttack, false, true, TrapType::Spark},
        {0, DamageType::Normal, DamageSourceType::None, true, true}};
    EXPECT_EQ(Again(hits), hits);
    const auto nobodys = Again(StateSerializeObject{.StateType = StateType::Buff});
    // An owner that was never set is not even the same as itself, so two states without an owner
    // do not pass for one owner's.
    EXPECT_FALSE(nobodys.Owner.IsSameOwner(nobodys.Owner));
    EXPECT_EQ(nobodys.SuccessRate, 10000);
    const auto owned = Again(StateSerializeObject{.Owner = {1001, 2}, .StateType = StateType::Buff});
    EXPECT_TRUE(owned.Owner.IsSameOwner({1001, 2}));
    EXPECT_FALSE(owned.Owner.IsSameOwner({1001, 1}));
}

// What another member sends may be anything.
TEST(CombatRecords, RefuseWhatCannotBe)
{
    // Write takes the bad value without complaint; the check sits in Read, where a record from
    // another member arrives.
    const auto refuses = [](auto record) {
        net::Writer writer;
        Write(writer, record);
        net::Reader reader(writer.Written());
        EXPECT_THROW(Read(reader, record), FormatException);
    };
    constexpr float infinite = std::numeric_limits<float>::infinity();
    constexpr float none = std::numeric_limits<float>::quiet_NaN();
    refuses(DamageInfo{-1});
    refuses(DamageInfo{.DamageType = static_cast<DamageType>(3)});
    refuses(DamageInfo{.SourceType = static_cast<DamageSourceType>(256)});
    refuses(DamageInfo{.TrapType = static_cast<TrapType>(-1)});
    refuses(StateSerializeObject{.Time = infinite});
    refuses(StateSerializeObject{.Interval = none});
    refuses(StateSerializeObject{.Value = none});
    refuses(StateSerializeObject{.StateType = static_cast<StateType>(20)});
    refuses(StateSerializeObject{.RangeType = static_cast<RangeType>(2)});
    refuses(RemoveStateInfo{.InvalidationType = static_cast<InvalidationType>(2)});
    refuses(ChangeTimeInfo{.Rate = none});

    // The first two claim more hits than their bytes hold, and the last breaks off inside the
    // two-byte count.
    for (const Bytes& bytes : {Bytes{0xff, 0xff}, Bytes{0x7f, 0xff, 0, 0}, Bytes{0}}) {
        net::Reader reader(bytes);
        std::vector<DamageInfo> hits;
        EXPECT_THROW(Read(reader, hits), FormatException);
    }
}

TEST(CombatRecords, SurviveAnyBytes)
{
    RandomSource random(7);
    int whole = 0;
    for (int i = 0; i < 100'000; ++i) {
        Bytes bytes(static_cast<std::size_t>(random.Range(0, 60)));
        // About three of four bytes are zero, which lets some records through the checks; evenly
        // random ones would nearly all be refused.
        for (auto& byte : bytes) byte = static_cast<std::uint8_t>(random.Range(0, 4) ? 0 : random.Range(0, 256));
        try {
            net::Reader reader(bytes);
            StateSerializeObject record;
            Read(reader, record);
            ++whole;
            // An infinity or NaN in one of the three would carry over into the sum.
            EXPECT_TRUE(std::isfinite(record.Time + record.Interval + record.Value));
            const auto state = State::CreateState(record);
            if (state) state->CutinValue();
        } catch (const FormatException&) {
        }
        try {
            net::Reader reader(bytes);
            std::vector<DamageInfo> hits;
            Read(reader, hits);
            EXPECT_GE(TotalDamage(hits), 0);
        } catch (const FormatException&) {
        }
    }
    // Without this the test would pass even if each read threw.
    EXPECT_GT(whole, 0);
}

// Calls between members find the records' own bytes.
TEST(CombatRecords, TravelWithCalls)
{
    struct Listener {
        std::vector<DamageInfo> hits;
        StateSerializeObject state;
        void Hear(const std::vector<DamageInfo>& newHits, const StateSerializeObject& newState)
        {
            hits = newHits;
            state = newState;
        }
    } listener;
    const std::vector<DamageInfo> hits{{12, DamageType::Weak, DamageSourceType::Boss}};
    net::Writer writer;
    Write(writer, hits);
    Write(writer, StateSerializeObject{.SkillID = 77, .StateType = StateType::Shield});
    // 2 for the count of the list, 12 for its one hit and 44 for the state.
    EXPECT_EQ(writer.Written().size(), 2u + 12 + 44);
    net::Reader reader(writer.Written());
    // The arguments are read in the order of Hear's parameters, so they have to be written in that
    // order.
    net::RunCall(listener, &Listener::Hear, reader, {});
    EXPECT_EQ(listener.hits, hits);
    EXPECT_EQ(listener.state.SkillID, 77);
}

TEST(CombatRecords, AddUpWithoutOverflow)
{
    constexpr auto most = std::numeric_limits<std::int32_t>::max();
    // The sum stops at the largest value, where wrapping would make it negative.
    EXPECT_EQ(TotalDamage({{most}, {most}}), most);
}
