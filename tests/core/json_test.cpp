/*
 * Reads and writes a sample User whose fields cover the supported kinds: numbers, enums, lists,
 * maps, optional values, nested types and pointers to derived ones. FIELDS names the fields of
 * each type, and KindsOf the types that may stand behind a Reward. The tests then cover exact
 * round trips, lenient reading, the wording of faults and reading on past them.
 */
#include "engine/core/json.h"

#include <gtest/gtest.h>

#include "engine/core/exception.h"

using namespace engine;

namespace sample {

// SR has no value of its own and follows R as 11, and SSR is 32. Reading by number depends on
// both.
ENUM(Rarity, None, R = 10, SR, SSR = 1 << 5)

struct Point {
    float x = 0, y = 0;
};

struct Reward {
    // Makes the type polymorphic, without which the dynamic_cast below wouldn't compile.
    virtual ~Reward() = default;
    int Count = 0;
};
struct CoinReward : Reward {
    std::string Coin;
};
struct TicketReward : Reward {
    std::uint64_t Serial = 0;
};
const engine::Kinds& KindsOf(engine::Tag<Reward>);

class Base {
public:
    std::string ID = "none";
};

class User : public Base {
public:
    const std::string& Secret() const { return _secret; }

    Rarity Rarity = Rarity::None;  // named like its type
    // Not zero, so that a field left alone can be told from one that was read as nothing.
    std::int64_t Gold = 7;
    std::uint8_t Small = 0;
    std::vector<User> Friends;
    std::map<int, std::string> Notes;
    std::optional<double> Ratio;
    std::vector<std::pair<std::string, int>> Counts;
    std::vector<std::shared_ptr<Reward>> Rewards;
    Point Place;
    Json Extra;

private:
    // Private, yet listed in FIELDS like the others.
    std::string _secret;
};

// In any order.
FIELDS(User, BASE(Base), Rarity, Gold, Small, Friends, Notes, Ratio, Counts, Rewards, Place, Extra, _secret)
FIELDS(Base, ID)
FIELDS(Point, x, y)
FIELDS(Reward, Count)
FIELDS(CoinReward, BASE(Reward), Coin)
FIELDS(TicketReward, BASE(Reward), Serial)

const engine::Kinds& KindsOf(engine::Tag<Reward>)
{
    // The names go with the types by position: "Coin" in "$type" means CoinReward, "Ticket" means
    // TicketReward. A new kind needs its name at the same place as its type.
    static const auto kinds = engine::MakeKinds<Reward, CoinReward, TicketReward>({"Coin", "Ticket"});
    return kinds;
}

}

using namespace sample;

TEST(Json, ReadsAndWritesEveryKindOfFieldAlike)
{
    // Written as ToJson does it, with the base's fields first, then those of the type in the order
    // of FIELDS, as the whole text is compared. Gold is 2 to the 53rd plus 1, which a double can't
    // hold, so integers must not pass through one.
    const std::string text =
        R"({"ID":"U1","Rarity":11,"Gold":9007199254740993,"Small":255,"Friends":[{"ID":"U2","Rarity":0,"Gold":7,)"
        R"("Small":0,"Friends":[],"Notes":{},"Ratio":null,"Counts":[],"Rewards":[],"Place":{"x":0,"y":0},"Extra":null,)"
        R"("_secret":""}],"Notes":{"-3":"a\"b\n"},"Ratio":0.1,"Counts":[{"Key":"x","Value":1}],)"
        R"("Rewards":[{"$type":"Coin","Count":2,"Coin":"gold"},null,{"$type":"Ticket","Count":0,)"
        R"("Serial":9223372036854775807}],"Place":{"x":0.1,"y":-2},"Extra":{"b":[1,2.5,"c"],"a":true},"_secret":"s"})";

    const auto user = FromJson<User>(text);

    EXPECT_EQ(ToJson(user), text);
    EXPECT_EQ(user.Secret(), "s");
    EXPECT_EQ(user.Rarity, Rarity::SR);
}

TEST(Json, IsGenerousWithOrderAbsenceAndNames)
{
    // The "$type" comes after a field that needs it, a Point is given as a list, and an enum by
    // name. A null ID and a missing Gold leave the defaults in place.
    const auto user = FromJson<User>(
        R"({"Unknown":{"deep":[1,{"x":2}]},"Rewards":[{"Coin":"late","$type":"Coin"}],"Place":[3,4],"Rarity":"SSR","ID":null})");

    EXPECT_EQ(user.ID, "none");
    EXPECT_EQ(user.Gold, 7);
    EXPECT_EQ(user.Place.y, 4);
    EXPECT_EQ(user.Rarity, Rarity::SSR);
    EXPECT_EQ(dynamic_cast<CoinReward&>(*user.Rewards[0]).Coin, "late");
}

TEST(Json, WritesDamagedTextSoThatItCanBeRead)
{
    User user;
    // The bytes E9 9B begin a character of three bytes that never ends, and each becomes a mark of
    // its own; FF becomes a third. The literal is split because the "a" would otherwise count as a
    // hex digit of \x9B.
    user.ID =
        "\"雲\\\x01\n\xE9\x9B"
        "a\xFF😀";
    EXPECT_EQ(FromJson<User>(ToJson(user)).ID, "\"雲\\\x01\n\uFFFD\uFFFDa\uFFFD😀");
}

TEST(Json, NamesFilePathAndExpectedTypeOfAFault)
{
    // The path leads through list positions and field names to the faulty value, such as 256, one
    // more than Small can hold. An unknown "$type" is told at the object, a bad key at its entry.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Friends":[{},{"Small":256}]})", "u.json:.Friends[1].Small: expected an integer in range"},
        {R"({"Friends":3})", "u.json:.Friends: expected a list"},
        {R"({"Gold":{"a":1}})", "u.json:.Gold: expected an integer in range"},
        {R"({"Rarity":"Best"})", "u.json:.Rarity: expected a member of sample::Rarity"},
        {R"({"Rewards":[{"$type":"Coin","Count":"x"}]})", "u.json:.Rewards[0].Count: expected an integer in range"},
        {R"({"Rewards":[{"$type":"Gem"}]})", "u.json:.Rewards[0]: Unknown type name 'Gem'"},
        {R"({"Notes":{"x":""}})", "u.json:.Notes.x: expected an integer in range as the key"},
    };
    for (const auto& [text, message] : cases) {
        try {
            FromJson<User>(text, "u.json");
            ADD_FAILURE() << text;
        } catch (const FormatException& e) {
            EXPECT_EQ(e.Message(), message);
        }
    }
    EXPECT_THROW(FromJson<User>("{\"ID\":"), FormatException);
    // Nesting this deep has to end in an exception and not exhaust the stack.
    EXPECT_THROW(Json::Parse(std::string(100000, '[')), FormatException);
}

TEST(Json, GoesOnWithWhatItCanWhenProblemsAreNoted)
{
    std::vector<User> users;
    std::vector<JsonProblem> problems;
    // Given a list for problems, reading goes on past each fault and leaves that field at its
    // default. Gold and Ratio of item 1 and the ID of item 2 make three.
    ReadJson(R"([{"ID":"a"},{"Gold":[1,2],"ID":"b","Ratio":"x"},{"ID":3}])", "table", TypeOf<std::vector<User>>(),
             &users, &problems);

    ASSERT_EQ(users.size(), 3u);
    EXPECT_EQ(users[1].ID, "b");
    EXPECT_EQ(users[1].Gold, 7);
    EXPECT_FALSE(users[1].Ratio);
    ASSERT_EQ(problems.size(), 3u);
    EXPECT_EQ(problems[0].item, 1);
    EXPECT_EQ(problems[2].path, "[2].ID");
}

TEST(Enum, ReadsNamesAndNumbersAndKeepsUnknownOnes)
{
    EXPECT_EQ(Parse("SR", Rarity::None), Rarity::SR);
    EXPECT_EQ(Parse("32", Rarity::None), Rarity::SSR);
    // Case matters: "sr" is no member, so the given fallback comes back.
    EXPECT_EQ(Parse("sr", Rarity::R), Rarity::R);
    EXPECT_EQ(Name(Rarity::SSR), "SSR");
    // A value without a name is written as its number, so nothing is lost.
    EXPECT_EQ(Name(static_cast<Rarity>(77)), "77");
}
