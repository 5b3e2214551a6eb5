/*
 * Runs the downloader against a store whose failures are scripted, and reads from the store's log
 * which calls were made. The test sets how many calls fail; the downloader repeats them, so the
 * log shows the retries and the stage's clock the pauses between them. The last test checks what
 * the clearing calls forget and what survives through handles still held.
 */
#include <gtest/gtest.h>

#include "game/server/orvane_assets_downloader.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using Location = ContentStore::Location;

namespace {

// A store far away that fails as often as the test says.
struct FarStore : ContentStore {
    int failures = 0;
    int asked = 0;
    bool isNewer = true;
    bool isCleared = false;
    std::string log;

    // The outcome is fixed when the method is called, not on subscription, so a retry has to call
    // it again to get another answer. With failures at 4 the counter passes 3, 2, 1 and 0, and the
    // fifth call succeeds.
    template<class T> Stream<T> Answer(const std::string& what, T value)
    {
        log += what + " ";
        ++asked;
        return --failures >= 0 ? Throw<T>(CatalogException("offline")) : Return(value);
    }
    Stream<std::vector<std::string>> CheckForUpdates() override
    {
        return Answer("check", isNewer ? std::vector<std::string>{"catalog"} : std::vector<std::string>());
    }
    Stream<Unit> Update() override { return Answer("update", Unit{}); }
    Stream<std::vector<Location>> LocationsOf(const std::string&) override
    {
        return Answer("list", std::vector<Location>{{"a", 1}, {"b", 2}, {"c", 1}, {"d", 3}});
    }
    // 100 bytes in three frames, of which 20 were there before.
    Stream<Progress> Download(const Location& location) override
    {
        log += location.address + " ";
        const bool fails = --failures >= 0;
        return Interval(0, 0.01, Clock::Real).Take(3).Map([fails](std::int64_t step) {
            if (fails && step == 1) throw RemoteProviderException("Request timeout");
            return Progress{100, 20 + 40 * step};
        });
    }
    bool Clear() override { return isCleared; }
};

struct DownloadTest : testing::Test {
    TestStage stage;
    // Owned by the downloads once the constructor has run; the bare pointer is kept to script the
    // store and read its log.
    FarStore* store = new FarStore;

    DownloadTest() { SetDownloads(std::unique_ptr<ContentStore>(store)); }
};

}

TEST_F(DownloadTest, BringTheListUpToDateWithPatience)
{
    store->failures = 4;
    const auto start = Time().real;
    stage.Run(OrvaneAssetsDownloader::UpdateCatalogs());
    EXPECT_EQ(store->log, "check check check check check update ");
    EXPECT_NEAR(Time().real - start, 4, 0.2);

    // Five tries are the limit. They bring the counter down to 0, so the check further down gets
    // its answer at once.
    store->failures = 5;
    try {
        stage.Run(OrvaneAssetsDownloader::CheckCatalogUpdates());
        FAIL();
    } catch (const CatalogDownloadException& e) {
        EXPECT_EQ(e.Error, "offline");
    }

    store->log.clear();
    store->isNewer = false;
    std::string distinct;
    stage.Run(OrvaneAssetsDownloader::GetDownloadCount("title").Do([&](const std::vector<Location>& locations) {
        for (const auto& one : locations) distinct += one.address;
    }));
    EXPECT_EQ(store->log, "check list ");
    // c has the same number as a and is dropped as a repetition.
    EXPECT_EQ(distinct, "abd");
}

TEST_F(DownloadTest, FetchOneAfterTheOtherAndCountWhatIsNew)
{
    std::string steps;
    std::vector<std::uint64_t> bytes;
    OrvaneAssetsDownloader::OnGroupByDownloadProgress()
        .Subscribe([&](const auto& progress) { bytes.push_back(progress.CurrentBytes); })
        .AddTo(stage);
    store->failures = 1;
    stage.Run(OrvaneAssetsDownloader::DownloadAsObservable({{"a", 1}, {"b", 2}}).Do([&](const auto& step) {
        steps += std::to_string(step.CurrentCount) + "/" + std::to_string(step.MaxCount) + " ";
    }));
    EXPECT_EQ(store->log, "a a b ");
    EXPECT_EQ(steps, "0/2 1/2 ");
    // The 20 bytes already there are not counted. The first try of a reports 0 and fails, the
    // second 0, 40 and 80, and b continues from 80 up to 160.
    EXPECT_EQ(bytes, (std::vector<std::uint64_t>{0, 0, 40, 80, 80, 120, 160}));
}

TEST_F(DownloadTest, ClearingLeavesMasterDataAndWhatIsInUse)
{
    const auto load = [&]<class T>(const std::string& address, Asset<T>& asset) {
        stage.Run(
            OrvaneAssetsDownloader::LoadAssetAsObservable<T>(address).Do([&](const Asset<T>& got) { asset = got; }));
    };
    Asset<Entity> used;
    Asset<std::string> table;
    load("Templates/Sound", used);
    load("CHRCatalogue.asset", table);
    OrvaneAssetsDownloader::ClearUnusedAssets();
    EXPECT_FALSE(OrvaneAssetsDownloader::IsLoadedAsset("Templates/Sound"));
    EXPECT_TRUE(OrvaneAssetsDownloader::IsLoadedAsset("CHRCatalogue.asset"));
    EXPECT_EQ(used->Name(), "Sound");

    // The return value is the store's; what was loaded is forgotten either way, while table keeps
    // its text alive.
    EXPECT_FALSE(OrvaneAssetsDownloader::CacheClear());
    EXPECT_FALSE(OrvaneAssetsDownloader::IsLoadedAsset("CHRCatalogue.asset"));
    EXPECT_FALSE(table->empty());
    store->isCleared = true;
    EXPECT_TRUE(OrvaneAssetsDownloader::CacheClear());
}
