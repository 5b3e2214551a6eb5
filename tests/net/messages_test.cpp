/*
 * Packs room messages into bytes and unpacks them again, first whole, then cut short, lengthened,
 * nested too deeply and randomly damaged. Unpacking must either give a message or throw
 * FormatException.
 */
#include "engine/net/messages.h"

#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "engine/core/random.h"

using namespace engine;
using namespace engine::net;

namespace {

// Fills the report with nested tables and lists, keys of both numbers and strings, an empty value,
// an empty nickname and text beyond ASCII, so one round trip covers many kinds of value.
RoomEntered Everything()
{
    const Table nested{{7, List{1, 2.5f, "three", true, Value()}}, {"inner", Table{{"a", -1}}}};
    const Table properties{{"C0", "1.0"}, {"IsQuestStart", false}, {"CreateBlocks", nested}};
    return {true, "AB234567", 4,
            true, false,      properties,
            2,    1,          {{1, "P1", "ソラボル", {}}, {2, "P2", "", {{"1", "Home"}}}}};
}

}

TEST(Messages, ArriveAsTheyWereSent)
{
    const auto sent = Everything();
    const auto report = UnpackReport(Pack(sent));
    const auto& got = std::get<RoomEntered>(report);
    EXPECT_EQ(got.Name, sent.Name);
    EXPECT_FALSE(got.IsOpen);
    EXPECT_EQ(got.Properties, sent.Properties);
    ASSERT_EQ(got.Members.size(), 2u);
    EXPECT_EQ(got.Members[0].Nickname, "ソラボル");
    EXPECT_EQ(got.Members[1].Properties, sent.Members[1].Properties);

    const auto request = UnpackRequest(Pack(RaiseEvent{5, Receivers::Host, 3}));
    EXPECT_EQ(std::get<RaiseEvent>(request).To, Receivers::Host);
}

TEST(Messages, WhatIsNotWholeIsRefused)
{
    const auto whole = Pack(Everything());
    // Tries every proper beginning, from no bytes to all but the last, so a cut inside any field
    // has to be noticed.
    for (std::size_t length = 0; length < whole.size(); ++length) {
        EXPECT_THROW(UnpackReport(ByteView(whole).first(length)), FormatException) << length;
    }
    auto longer = whole;
    longer.push_back(0);
    EXPECT_THROW(UnpackReport(longer), FormatException);

    Value deep;
    for (int i = 0; i < 100; ++i) deep = List{deep};
    EXPECT_THROW(UnpackRequest(Pack(RaiseEvent{1, Receivers::All, deep})), FormatException);
}

// Under the sanitizers this also shows that nothing outside the bytes is touched.
TEST(Messages, AnyBytesAreReadOrRefused)
{
    // The fixed seed makes each run damage the same bytes, so a failure can be repeated.
    RandomSource random(1);
    const auto whole = Pack(Everything());
    int refused = 0;
    for (int i = 0; i < 3000; ++i) {
        auto bytes = whole;
        for (int flips = random.Range(1, 4); flips > 0; --flips) {
            // The size itself is no valid index, so this relies on Range leaving out its upper
            // bound; by the same rule there are one to three changes a round.
            bytes[random.Range(0, static_cast<int>(bytes.size()))] = static_cast<std::uint8_t>(random.Next());
        }
        try {
            UnpackReport(bytes);
            // Reached only if the damaged bytes still passed as a report. A round therefore counts
            // as refused once at most, and any other exception fails the test.
            UnpackRequest(bytes);
        } catch (const FormatException&) {
            ++refused;
        }
    }
    EXPECT_GT(refused, 1000);
}
