#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/app/assets.h"
#include "engine/app/content_store.h"
#include "framework/assets/catalog_assets_manager.h"
#include "framework/core/exceptions.h"

namespace Orvane {

// The list of what there is to download couldn't be brought up to date.
class CatalogDownloadException : public BrindleException {
public:
    explicit CatalogDownloadException(std::string error) : Error(std::move(error)) {}
    std::string Error;  // what the catalog says
};

// The labels under which content is downloaded: "Configurations/DownloadSettings".
struct DownloadSettings {
    std::string TitleDownloadLabel;     // before the home screen
    std::string BatchDownloadLabel;     // everything
    std::string TutorialDownloadLabel;  // before the tutorial

    static const DownloadSettings& Instance();
    static const std::string& GetTitleDownloadLabel() { return Instance().TitleDownloadLabel; }
    static const std::string& GetBatchDownloadLabel() { return Instance().BatchDownloadLabel; }
    static const std::string& GetTutorialDownloadLabel() { return Instance().TutorialDownloadLabel; }
};

// Downloaded content: brings it up to date, measures and fetches what a label needs, and loads single assets, which all
// screens share.
namespace OrvaneAssetsDownloader {

struct ContentProgress {
    float Value = 0;                 // of the location in hand, from 0 to 1
    std::uint64_t CurrentBytes = 0;  // since the start of this download, over all its locations
};
struct DownloadProgress {
    int MaxCount = 0;
    int CurrentCount = 0;  // the place of the location that has come, from 0
};

// ---- What fails is tried five times, a second apart.

Stream<std::vector<std::string>> CheckCatalogUpdates();  // the catalogs that have news
Stream<Unit> InnerUpdate();
Stream<Unit> UpdateCatalogs();                                   // both, if there are any
Stream<std::int64_t> GetDownloadSize(const std::string& label);  // bytes still missing; tried once
Stream<std::vector<ContentStore::Location>> GetDownloadCount(const std::string& label);

// One after another, with a value after each. The second tells each frame how far the one in hand has come.
Stream<DownloadProgress> DownloadAsObservable(std::vector<ContentStore::Location> resourceLocations);
Stream<ContentProgress> OnGroupByDownloadProgress();

// ---- Assets. Who uses one holds it, so clearing takes nothing from under anybody.

template<class T> Stream<Asset<T>> LoadAssetAsObservable(const std::string& addressOrLabel)
{
    return GlobalCatalogAssetsManager::LoadAssetAsObservable<T>(addressOrLabel);
}
template<class T> Stream<Asset<T>> LoadAssetAsObservable(const std::string& addressOrLabel, CatalogAssetsManager& cache)
{
    return cache.LoadAssetAsObservable<T>(addressOrLabel);
}
inline bool IsLoadedAsset(const std::string& addressOrLabel) { return GlobalCatalogAssetsManager::Has(addressOrLabel); }
void ClearUnusedAssets();  // all but the master data
bool CacheClear();         // also what lies on the device; false if that is refused

}

}
