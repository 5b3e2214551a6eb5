/*
 * Brings sound banks to the CueSheetLoader: a local sheet hands its bank over at once, a remote
 * one when its download has arrived. Loading itself is left to the loader, so a sheet that has a
 * bank may still not be loaded.
 */
#include "game/sound/cue/cue_sheet.h"

#include "engine/core/files.h"
#include "framework/assets/catalog_assets_manager.h"
#include "game/sound/cue/cue_sheet_loader.h"

namespace Orvane::Cue {

namespace {

struct BankFile {
    std::string path;
};

}

}

template<> struct engine::AssetLoader<Orvane::Cue::BankFile> {
    static Asset<Orvane::Cue::BankFile> Load(const std::string& address)
    {
        const std::string path = ContentPath("sounds", address);
        // Reaches RemoteCueSheet as the text of its failure.
        if (!FileExists(path)) throw IOException("there is no sound bank " + address);
        return std::make_shared<Orvane::Cue::BankFile>(path);
    }
};

namespace Orvane::Cue {

LocalCueSheet::LocalCueSheet(std::shared_ptr<SoundBank> acbAsset) : _acbAsset(std::move(acbAsset))
{
    CueSheetLoader::Instance().AddCueSheet(_acbAsset);
}

void LocalCueSheet::Destroy() { CueSheetLoader::Instance().ReleaseCueSheet(_acbAsset); }

RemoteCueSheet::RemoteCueSheet(std::string sheetName) : _sheetName(std::move(sheetName))
{
    const auto arrived = [this](const Asset<BankFile>& file) {
        _acbAsset = std::make_shared<SoundBank>(_sheetName, file->path);
        CueSheetLoader::Instance().AddCueSheet(_acbAsset);
    };
    // The brackets keep the text from being empty even without a message, and HasFailed() goes by
    // that.
    const auto failed = [this](const std::exception_ptr& error) { _failure = "(" + MessageOf(error) + ")"; };
    GlobalCatalogAssetsManager::LoadAssetAsObservable<BankFile>(_sheetName + ".acb")
        .Subscribe(arrived, failed)
        .AddTo(_download);
}

// Without an arrived download the bank is null, which ReleaseCueSheet ignores.
void RemoteCueSheet::Destroy() { CueSheetLoader::Instance().ReleaseCueSheet(_acbAsset); }

}
