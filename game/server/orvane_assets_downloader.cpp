/*
 * Keeps the downloaded content up to date and reports on its progress. GetDownloadCount first
 * brings the catalogs up to date, then lists the locations of a label, and DownloadAsObservable
 * fetches such a list one by one. Meanwhile the bytes of each location go to the one subject in
 * Running, which OnGroupByDownloadProgress hands out, so downloads at the same time would mix
 * their reports.
 */
#include "game/server/orvane_assets_downloader.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/core/log.h"
#include "engine/rx/sequential.h"
#include "engine/rx/subject.h"
#include "engine/rx/time.h"

namespace Orvane {

FIELDS(DownloadSettings, TitleDownloadLabel, BatchDownloadLabel, TutorialDownloadLabel)

const DownloadSettings& DownloadSettings::Instance()
{
    return Settings<DownloadSettings>("Configurations/DownloadSettings");
}

namespace OrvaneAssetsDownloader {

namespace {

using Location = ContentStore::Location;

constexpr int tries = 5;
constexpr double pause = 1;  // seconds

struct Running {
    Subject<ContentProgress> progress;
};

// Each try asks anew.
template<class F> auto Persistently(F ask)
{
    return Defer(std::move(ask))
        .DoOnError([](const std::exception_ptr& error) { LogError("a download", error); })
        .Retry(tries, [](const std::exception_ptr&) { return std::optional(Timer(pause, Clock::Real).ToUnit()); });
}

// Locations that come with the same files are downloaded once.
std::vector<Location> DistinctOf(const std::vector<Location>& all)
{
    std::vector<Location> distinct;
    for (const auto& one : all) {
        // Compares whole lists of dependencies; locations that share only some files both stay.
        if (std::ranges::count(distinct, one.dependencies, &Location::dependencies) == 0) distinct.push_back(one);
    }
    return distinct;
}

// Ends with a unit when the location is there. The count of bytes goes on from one location to the next.
Stream<Unit> Fetch(const Location& location, const std::shared_ptr<std::uint64_t>& count)
{
    // Made outside the tries, so a retry still counts from the first start. If 100 of 400 bytes
    // were there, a second try that begins at 250 reports 150, and the end adds 300 to the count.
    const auto before = std::make_shared<std::optional<std::int64_t>>();  // what was there when the first try began
    return Persistently([location] { return Downloads().Download(location); })
        .Do([count, before](const ContentStore::Progress& now) {
            if (!*before) *before = now.done;
            // With nothing to load the share is 1, which also avoids a division by zero.
            const float share = now.total > 0 ? static_cast<float>(now.done) / static_cast<float>(now.total) : 1;
            Own<Running>().progress.OnNext({share, *count + static_cast<std::uint64_t>(now.done - **before)});
        })
        .Last()
        .Map([count, before](const ContentStore::Progress& end) { *count += end.done - **before; });
}

}

Stream<std::vector<std::string>> CheckCatalogUpdates()
{
    return Persistently([] {
        // The handler of errors has codes for CatalogDownloadException and compares its text, so
        // the message is kept.
        return Downloads().CheckForUpdates().Rethrow<CatalogException>(
            [](const CatalogException& e) { return CatalogDownloadException(e.Message()); });
    });
}

Stream<Unit> InnerUpdate()
{
    return Persistently([] { return Downloads().Update(); });
}

Stream<Unit> UpdateCatalogs()
{
    return CheckCatalogUpdates().FlatMap(
        [](const std::vector<std::string>& catalogs) { return catalogs.empty() ? ReturnUnit() : InnerUpdate(); });
}

Stream<std::int64_t> GetDownloadSize(const std::string& label)
{
    // Asks once, without retries and without updating the catalogs.
    return Defer([label] { return Downloads().SizeOf(label); });
}

Stream<std::vector<Location>> GetDownloadCount(const std::string& label)
{
    return UpdateCatalogs().FlatMap(
        [label](Unit) { return Persistently([label] { return Downloads().LocationsOf(label); }).Map(&DistinctOf); });
}

Stream<DownloadProgress> DownloadAsObservable(std::vector<Location> resourceLocations)
{
    return Defer([locations = std::move(resourceLocations)] {
        std::vector<DownloadProgress> steps;
        for (int place = 0, all = static_cast<int>(locations.size()); place < all; ++place) {
            steps.push_back({all, place});
        }
        // Made anew with each subscription, so the bytes start at zero again.
        const auto count = std::make_shared<std::uint64_t>(0);
        return FromList(steps).SequentialFlatten([locations, count](const DownloadProgress& step) {
            // The step is yielded once its location is there. Places count from 0, so the last of
            // three has CurrentCount 2.
            return Fetch(locations[step.CurrentCount], count).To(step);
        });
    });
}

Stream<ContentProgress> OnGroupByDownloadProgress() { return Own<Running>().progress; }

void ClearUnusedAssets()
{
    // Picks the keys that contain ".asset" nowhere, not just those that don't end in it.
    GlobalCatalogAssetsManager::Assets().ReleaseAll(
        [](const std::string& key) { return key.find(".asset") == std::string::npos; });
}

bool CacheClear()
{
    GlobalCatalogAssetsManager::Clear();
    // The result tells of the downloads alone, and LeaveFor ignores it.
    return Downloads().Clear();
}

}

}
