/*
 * Moves banks from a waiting queue into a short list of running loads, once a frame. A bank leaves
 * that list when its status is no longer Loading, whether it succeeded or not.
 */
#include "game/sound/cue/cue_sheet_loader.h"

#include "engine/app/engine.h"
#include "engine/core/log.h"

namespace Orvane::Cue {

CueSheetLoader& CueSheetLoader::Instance() { return Own<CueSheetLoader>(); }

CueSheetLoader::CueSheetLoader()
{
    EveryFrame().Subscribe([this](Unit) { Update(); }).AddTo(_subscriptions);
}

void CueSheetLoader::AddCueSheet(std::shared_ptr<SoundBank> acbAsset) { _acbAssets.push_back(std::move(acbAsset)); }

void CueSheetLoader::ReleaseCueSheet(const std::shared_ptr<SoundBank>& acbAsset)
{
    if (!acbAsset) return;
    // Taken out of both lists first, so that a bank still queued isn't loaded after its release.
    std::erase(_acbAssets, acbAsset);
    std::erase(_loadingAcbAssets, acbAsset);
    acbAsset->Unload();
}

void CueSheetLoader::Update()
{
    // Frees places before filling them: with 8 running and 3 finished, up to 3 more start in this
    // frame.
    std::erase_if(_loadingAcbAssets, [](const auto& bank) { return bank->Status() != BankStatus::Loading; });
    while (!_acbAssets.empty() && _loadingAcbAssets.size() < READABLE_COUNT) {
        const auto bank = _acbAssets.front();
        _acbAssets.pop_front();
        try {
            bank->Load();
            _loadingAcbAssets.push_back(bank);
        } catch (...) {
            LogError("[SOUNDKIT] load error  name:" + bank->Name() +
                     "  message:" + MessageOf(std::current_exception()));
        }
    }
}

}
