/*
 * Checks the game's small helpers: display texts, the way to the store, random pickers, the job
 * queue, stream endings and entity tools. Text helpers are run over tables of input and expected
 * output. Tests that need a running engine make their own TestStage and step its frames by hand,
 * and the picker tests seed SharedRandom first so that their draws repeat.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/app/open_address.h"
#include "engine/core/exception.h"
#include "engine/core/random.h"
#include "engine/rx/subject.h"
#include "game/data/helpers/clonable_behaviour.h"
#include "game/data/helpers/entities.h"
#include "game/data/helpers/observable_queue_worker.h"
#include "game/data/helpers/pickers.h"
#include "game/data/helpers/streams.h"
#include "game/data/helpers/texts.h"
#include "game/data/helpers/util.h"
#include "game/data/information_type.h"
#include "game/server/backend_api.h"
#include "game/state/title_data.h"
#include "game/ui/navigation.h"
#include "tests/server/scripted_server.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(Texts, TellTheTimeLeftAndTheTimePast)
{
    // Time left is a negative span. It shows days with hours, hours with minutes, or minutes
    // alone, and drops the rest, so 59 seconds are 0 minutes. A positive span is already over and
    // shows 0 minutes as well.
    const std::pair<TimeSpan, const char*> left[] = {
        {{-1, -3, 0, 0}, "1日3時間"}, {{0, -2, -5, 0}, "2時間5分"}, {{0, 0, -7, -30}, "7分"},
        {{0, 0, 0, -59}, "0分"},      {{0, 1, 0, 0}, "0分"},        {{3, 0, 0, 0}, "0分"},
    };
    for (const auto& [span, text] : left) EXPECT_EQ(EtcHelper::UIDisplayTimespan(span), text);

    const DateTime now(2024, 5, 10, 12, 0, 0);
    // Units are rounded down, so 6 days and 23 hours are still 6 days; from 7 days on the text
    // stays the same.
    const std::pair<TimeSpan, const char*> past[] = {
        {{0, 59, 59}, "1時間未満"}, {{1, 0, 0}, "1時間前"}, {{6, 23, 0, 0}, "6日前"}, {{7, 0, 0, 0}, "7日以上"}};
    for (const auto& [span, text] : past) EXPECT_EQ(EtcHelper::GetLastLoginTimeText(now - span, now), text);
}

TEST(Texts, TellSizes)
{
    // Units step by 1024, not 1000: 1'572'864 is 1.5 * 1024 * 1024. Plain bytes get no decimals.
    const std::pair<std::uint64_t, const char*> sizes[] = {{1023, "1023B"},
                                                           {1024, "1.00KB"},
                                                           {1'572'864, "1.50MB"},
                                                           {1'073'741'824, "1.00GB"},
                                                           {1'099'511'627'776, "1.00TB"}};
    for (const auto& [size, text] : sizes) EXPECT_EQ(EtcHelper::ByteToDataSizeString(size), text);
}

TEST(Texts, CountWithCommasAsFarAsThereIsRoom)
{
    EXPECT_EQ(EtcHelper::CountText(99'999), "99,999");
    // Without a second argument the limit is 99,999, and a larger count shows the limit with a
    // plus. ProgressText below isn't held to it.
    EXPECT_EQ(EtcHelper::CountText(100'000), "99,999+");
    EXPECT_EQ(EtcHelper::CountText(100'000, 999'999), "100,000");
    EXPECT_EQ(EtcHelper::CountText(-1'200), "-1,200");
    EXPECT_EQ(EtcHelper::ProgressText(96'930, 104'520), "96,930/104,520");
}

TEST(Texts, AcceptLettersAndDigitsOfACode)
{
    EXPECT_EQ(EtcHelper::OnValidateInput("", 0, U'a'), U'A');
    EXPECT_EQ(EtcHelper::OnValidateInput("", 0, U'7'), U'7');
    // The returned character is the one to insert, and a zero character refuses the input.
    EXPECT_EQ(EtcHelper::OnValidateInput("", 0, U'-'), U'\0');
    EXPECT_EQ(EtcHelper::OnValidateInput("", 0, U'あ'), U'\0');
}

TEST(Texts, NameNoticesAndRefuseUnknownKinds)
{
    EXPECT_EQ(ConvertToCategoryName(InformationType::Another), "その他");
    EXPECT_THROW(ConvertToColor(static_cast<InformationType>(6)), ArgumentException);
}

TEST(Texts, KeepTheirJapaneseBehindAnEscape)
{
    // Raw strings keep the backslashes, so the helper sees the escapes themselves. A carriage
    // return is dropped, and the two halves d83d and de00 have to be joined into one character, as
    // neither is valid alone.
    const std::pair<const char*, const char*> cases[] = {
        {"あ", "あ"}, {R"(a\u3042b)", "aあb"}, {R"(\u3042い\r\nc)", "あい\nc"}, {R"(\ud83d\ude00!)", "😀!"}};
    for (const auto& [text, expected] : cases) EXPECT_EQ(Util::checkUtf16(text), expected);
    EXPECT_THROW(Util::checkUtf16(R"(\u30)"), FormatException);
}

TEST(Navigation, LeadsToTheStoreAndNowhereElse)
{
    TestStage stage;
    ScriptedServer server;
    BackendAPI::Current().SessionTicket = "ticket";
    std::string opened;
    // Addresses are recorded instead of opened. Of the four, only the https and market ones may
    // get here.
    SetAddressOpener([&](const std::string& address) { opened += address + " "; });
    for (const char* address : {"https://store", "HTTP://store", "file:///store", "market://game"}) {
        const Accounts::GetTitleDataResult data{{{"GOOGLEPLAY_STORE_SITE_URL", address}}};
        server.answers = {{.Body = ToJson(data)}};
        const auto leading = EtcHelper::TransitionToStore();
        stage.Frames(5);
    }
    EXPECT_EQ(opened, "https://store market://game ");
}

TEST(TitleData, LeavesOutTheOtherPlatform)
{
    const auto articles = AllTitleDataBase::GetDataByJson<OthersData>(
        R"({"List":[{"Platform":2,"Category":1},{"Platform":0,"Category":2,"UpdateDate":"2024-01-01T00:00:00",
            "Article":{"Layout":[{"Values":["Text","利用規約","24","0"]}]}},{"Platform":1,"Category":7}]})");
    // The entry with platform 2 is dropped, while 0 and 1 stay in their order, so the entry of
    // category 7 moves up to index 1.
    ASSERT_EQ(articles.size(), 2u);
    EXPECT_EQ(articles[0].Article.Layout[0].Values[1], "利用規約");
    EXPECT_EQ(articles[1].Category, OthersCategory::FundSettlement);
}

TEST(Pickers, NeverRepeatTheLastIndex)
{
    SharedRandom() = RandomSource(1);
    NonOverlappingRandom picker;
    std::set<int> seen;
    // Starting from -1, which is outside the range, lets the first draw pass whatever it is.
    for (int i = 0, last = -1; i < 100; ++i) {
        const int next = picker.Next(0, 3);
        EXPECT_NE(next, last);
        seen.insert(last = next);
    }
    EXPECT_EQ(seen, std::set({0, 1, 2}));
    EXPECT_EQ(picker.Next(4, 5), 4);
    // A range of one value has to repeat it, as there is nothing else to pick.
    EXPECT_EQ(picker.Next(4, 5), 4);
}

TEST(Pickers, RepeatWithTheirRatio)
{
    SharedRandom() = RandomSource(1);
    const auto repeats = [](int count, float ratio) {
        // The ratio is the chance of drawing the last index again: 0.1 of 2000 draws is 200, while
        // an even pick among 4 would repeat about 500 times.
        RefrainOverlappingRandom picker(count, ratio);
        int repeated = 0;
        for (int i = 0, last = picker.Draw(); i < 2000; ++i) {
            const int next = picker.Draw();
            repeated += next == last;
            last = next;
        }
        return repeated;
    };
    EXPECT_EQ(repeats(3, 0), 0);
    EXPECT_EQ(repeats(3, 1), 2000);
    EXPECT_NEAR(repeats(4, 0.1f), 200, 60);
    EXPECT_EQ(RefrainOverlappingRandom(0, 0.5f).Draw(), 0);
}

TEST(ObservableQueueWorker, RunsOneJobAfterTheOther)
{
    ObservableQueueWorker worker;
    std::string begun;
    Subject<Unit> a, c;
    const auto job = [&](char name, Stream<Unit> stream) {
        // The job runs after this lambda has returned, so it copies name and stream; begun is
        // shared by reference because each job adds to it.
        worker.Enqueue([&begun, name, stream] {
            begun += name;
            return stream;
        });
    };
    job('a', a);
    job('b', Throw<Unit>(Exception("a failed job doesn't stop the queue")));
    job('c', c);
    job('d', ReturnUnit());
    EXPECT_EQ(begun, "a");
    a.OnCompleted();
    // The end of a starts b, which fails at once and makes way for c. As c is still open, d has to
    // wait.
    EXPECT_EQ(begun, "abc");

    worker.Dispose();
    // After Dispose the end of c no longer starts d, and the newly added e isn't started either.
    c.OnCompleted();
    job('e', ReturnUnit());
    EXPECT_EQ(begun, "abc");
}

TEST(StreamHelpers, TellTheEnd)
{
    const auto count = [](const auto& stream) {
        int values = 0;
        // The empty error handler takes the failure, so that a failing stream simply counts the
        // values it gave.
        stream.Subscribe([&](const auto&) { ++values; }, [](const std::exception_ptr&) {}).Detach();
        return values;
    };
    EXPECT_EQ(count(EtcHelper::WaitComplete(FromList<int>({}))), 1);
    EXPECT_EQ(count(EtcHelper::WaitComplete(FromList<int>({1, 2}))), 1);
    EXPECT_EQ(count(EtcHelper::EndWith(FromList<int>({1, 2}), 3)), 3);
    // The closing value is added only after a proper end, so a failed stream yields nothing.
    EXPECT_EQ(count(EtcHelper::EndWith(Throw<int>(Exception("")), 3)), 0);
}

TEST(Entities, FadeOverTheirTimeAndSwitchLayersOneStepDown)
{
    TestStage stage;
    std::vector<float> shares;
    EtcHelper::GetTweener(0.5f).Subscribe([&](float share) { shares.push_back(share); }).AddTo(stage);
    for (int i = 0; i < 3; ++i) stage.Frame(0.25);
    // Two frames of 0.25 fill the 0.5 seconds, and the share is held at 1 in the third instead of
    // reaching 1.5.
    EXPECT_EQ(shares, std::vector({0.5f, 1.0f, 1.0f}));

    auto& top = stage.World().NewEntity("top");
    auto& child = stage.World().NewEntity("child", &top);
    auto& grandchild = stage.World().NewEntity("grandchild", &child);
    EtcHelper::SetLayer(top, 5);
    EXPECT_EQ(child.layer, 5);
    EXPECT_EQ(grandchild.layer, 0);
}

TEST(ClonableBehaviour, PutsItsCopyWhereItIsAsked)
{
    TestStage stage;
    auto& original = stage.World().NewEntity("block");
    original.place.position = {1, 0, 0};
    auto& parent = stage.World().NewEntity("course");
    parent.place.position = {10, 0, 0};
    const auto clonable = original.Add<ClonableBehaviour>();

    EXPECT_EQ(clonable->Clone({}, &parent).place.WorldPosition().x, 11);
    auto& fixed = clonable->Clone("new", &parent, false, true);
    // The last argument keeps the world position, so the copy stays at 1 instead of moving to 10 +
    // 1 = 11 under its parent.
    EXPECT_EQ(fixed.place.WorldPosition().x, 1);
    EXPECT_EQ(fixed.Name(), "new");
    EXPECT_FALSE(fixed.IsActiveSelf());
}
