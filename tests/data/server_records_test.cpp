/*
 * Turns the records exchanged with the game's server into JSON and back. One test runs through the
 * lists of functions, the others pin down single rules: where the envelope stands, what counts as
 * absent, which defaults fill a gap and how the kind of an item is found. The last test reckons
 * with the medals of an event and needs no JSON.
 */
#include <gtest/gtest.h>

#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "game/data/event_results.h"
#include "game/data/server/functions.h"

using namespace Orvane;
using namespace Orvane::Server;

namespace {

// Compares the JSON texts before and after, so the records need no equality of their own. Requests
// travel inside their envelope, responses by themselves.
template<class Request, class Response> void ExpectToTravel(const char* function)
{
    const auto request = ToJson(InEnvelope<Request>({}, {}));
    EXPECT_EQ(ToJson(FromJson<InEnvelope<Request>>(request)), request) << function;
    const auto reply = ToJson(Response{});
    EXPECT_EQ(ToJson(FromJson<Response>(reply)), reply) << function;
}

}

TEST(ServerRecords, OfEveryFunctionTravelThereAndBack){
// The lists call this once for each name they hold. ReadMail, for one, gives ReadMailRequest and
// ReadMailResponse, so a function added to a list is checked without a change here.
#define CHECK(Function) ExpectToTravel<Function##Request, Function##Response>(#Function);
    GAME_FUNCTIONS(CHECK) INVITE_FUNCTIONS(CHECK)
#undef CHECK
}

TEST(ServerRecords, PutTheEnvelopeBesideTheFieldsOfTheRequest)
{
    ToServer envelope;
    envelope.Version = "1.2.3";
    envelope.BackendID = "P1";
    envelope.Nonce = "n";
    envelope.RequestID = "r";

    // The fields of the envelope come first and on the same level as MailID. Platform is written
    // though the test doesn't set it.
    EXPECT_EQ(ToJson(InEnvelope<ReadMailRequest>(envelope, {.MailID = "M1"})),
              R"({"Version":"1.2.3","BackendID":"P1","Platform":2,"Nonce":"n","RequestID":"r","MailID":"M1"})");
}

TEST(ServerRecords, TellAbsentPartsFromEmptyOnes)
{
    const auto reply =
        FromJson<BuyResponse>(R"({"Version":"1.0","Orb":{"Paid":1,"Free":2},"Mails":[],"Missions":null})");

    EXPECT_EQ(reply.Orb->Total(), 3);
    EXPECT_TRUE(reply.Mails && reply.Mails->empty());
    // A null and a key that is left out both read as absent, while the empty list above is there.
    EXPECT_FALSE(reply.Missions);
    EXPECT_FALSE(reply.Status);
}

TEST(ServerRecords, ReadAPlayer)
{
    const auto login = FromJson<LoginResponse>(R"({"Data":{
        "MetaData":{"Platform":2,"Nonce":"n1"},
        "Status":{"LV":3,"TutorialStep":-1,"TokenRecoverTime":"2024-05-01T13:00:00"},
        "Characters":[{"ID":"CHR1008001","LV":5}],
        "Quest":{"EntryQuestID":"","QuestRecords":{"QST1":{"ClearCount":2,"QuestMissions":[{"ID":"QMI1","Status":1}]}}},
        "LoginBonus":{"Indexes":{"LGB1":7}},
        "Mails":[{"ID":"M1","Attachments":[{"Limit":99,"$type":"MaterialItem","Value":3,"MaterialID":"ITM1"}]}]}})");

    const auto& user = *login.Data;
    EXPECT_EQ(user.Status.TutorialStep, TutorialStep::Skip);
    EXPECT_EQ(user.Status.ParsedTokenRecoverTime(), DateTime(2024, 5, 1, 13, 0, 0));
    // The text has no PassiveLV, so this is what the record starts with.
    EXPECT_EQ(user.Characters[0]->PassiveLV, std::vector({1, 1, 1}));
    EXPECT_EQ(user.Quest.QuestRecords.at("QST1").QuestMissions[0].Status, MissionState::Cleared);
    EXPECT_EQ(user.LoginBonus.Indexes.at("LGB1"), 7u);

    // "$type" stands behind Limit in the text, so the reader can't count on meeting it first.
    const auto item = std::dynamic_pointer_cast<const MaterialItem>(user.Mails[0].Attachments[0]);
    ASSERT_TRUE(item);
    EXPECT_EQ(item->MaterialID, "ITM1");
    EXPECT_EQ(item->Value, 3);
    EXPECT_EQ(item->Type(), "MaterialItem");
}

TEST(ServerRecords, RefuseAnItemOfUnknownKind)
{
    // A wrong capital, a name that is no item here and no type at all: each refuses the whole
    // reply instead of leaving the item out.
    for (const char* type : {R"("$type":"characteritem")", R"("$type":"ProductItem")", R"("Value":1)"}) {
        const auto reply = std::string(R"({"RetentionCoinReward":{)") + type + "}}";
        EXPECT_THROW(FromJson<UpdateHomeStageResponse>(reply), FormatException) << type;
    }
}

TEST(EventResults, PartTheMedalsForTreasuresFromTheBonus)
{
    const TreasureHunterResultData hunt{
        {1, 2, 0}, {.TotalMedalCount = 10, .BaseMedalCounts = {3, 4}, .ClearTimeBonus = 0, .EventBonus = 50}};
    // 3 + 4 = 7 medals belong to the treasures, and 10 - 7 = 3 are left as the bonus. An
    // EventBonus of 50 is a percentage on top: 1 + 50 / 100 = 1.5.
    EXPECT_EQ(hunt.TotalMedalItemCount(), 7);
    EXPECT_EQ(hunt.TotalBonusMedalCount(), 3);
    EXPECT_EQ(hunt.RankCoefficient(), 1);
    EXPECT_EQ(hunt.EventCoefficient(), 1.5f);
}
