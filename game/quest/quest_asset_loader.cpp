/*
 * Loads quest pictures, either straight into an image or as a stream, and works out which quests
 * are open and which of their thumbnails still have to be fetched. A menu can pass the quests from
 * LoadMasterObservable on to GetPreLoaders and wait for the streams it returns.
 */
#include "game/quest/quest_asset_loader.h"

#include <algorithm>

#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/quest/quest_helper.h"
#include "game/server/orvane_assets_downloader.h"

namespace Orvane {

void QuestAssetLoader::LoadThumb(const std::string& thumbName, const Ref<Image>& image)
{
    ImageAsset::LoadAndSet(image, thumbName, QuestAssetSetting);
}

void QuestAssetLoader::LoadThumb(const Models::QuestPtr& quest, const Ref<Image>& image)
{
    if (quest) LoadThumb(quest->ThumbName, image);
}

void QuestAssetLoader::LoadBG(const std::string& bgName, const Ref<Image>& image)
{
    ImageAsset::LoadAndSet(image, bgName, QuestAssetSetting);
}

Stream<Sprite> QuestAssetLoader::LoadThumb(const Models::QuestPtr& quest)
{
    return quest && !quest->ThumbName.empty() ? ImageAsset::Load(quest->ThumbName) : Return(Sprite{});
}

std::vector<Models::QuestPtr> QuestListSceneLoader::OpenQuests(DateTime now)
{
    std::vector<Models::QuestPtr> open;
    const auto master = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue");
    // Without a loaded catalogue the result is empty, just as when no quest is open.
    if (!master) return open;
    std::ranges::copy_if(master->Quests, std::back_inserter(open), [now](const Models::QuestPtr& quest) {
        return QuestHelper::QuestIsInTimeAndNotTutotail(*quest, now);
    });
    return open;
}

Stream<std::vector<Models::QuestPtr>> QuestListSceneLoader::LoadMasterObservable()
{
    // The time is fixed at the call, while the catalogue is read when somebody subscribes.
    return Defer([now = OrvaneDateTime::Now()] { return Return(OpenQuests(now)); });
}

std::vector<Stream<Unit>> QuestListSceneLoader::GetPreLoaders(const std::vector<Models::QuestPtr>& quests)
{
    std::vector<Stream<Unit>> loads;
    for (const auto& quest : quests) {
        // If nothing is missing the list comes back empty, which whoever waits for it must allow
        // for.
        if (quest->ThumbName.empty() || OrvaneAssetsDownloader::IsLoadedAsset(quest->ThumbName)) continue;
        loads.push_back(QuestAssetLoader::LoadThumb(quest).ToUnit());
    }
    return loads;
}

}
