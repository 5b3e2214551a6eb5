#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/audio/sound_bank.h"
#include "engine/rx/subscription.h"
#include "framework/names.h"

namespace Orvane::Cue {

// Loads banks in the order in which they were handed over, a few at a time, so that a burst of new sounds doesn't hold
// up a frame.
class CueSheetLoader {
public:
    static constexpr std::size_t READABLE_COUNT = 8;

    static CueSheetLoader& Instance();
    CueSheetLoader();

    void AddCueSheet(std::shared_ptr<SoundBank> acbAsset);
    void ReleaseCueSheet(const std::shared_ptr<SoundBank>& acbAsset);

private:
    void Update();

    std::deque<std::shared_ptr<SoundBank>> _acbAssets;
    std::vector<std::shared_ptr<SoundBank>> _loadingAcbAssets;
    Life _subscriptions;
};

}
