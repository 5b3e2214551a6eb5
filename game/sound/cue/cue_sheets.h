#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/rx/stream.h"
#include "game/sound/cue/cue_sheet.h"

namespace Orvane::Cue {

// Which bank holds the sound of a name. Whatever isn't known is downloaded when it is first asked for.
class CueSheets {
public:
    void AddCueSheet(std::shared_ptr<SoundBank> acbAsset);  // under the bank's name
    void RemoveCueSheet(const std::string& sheetName);
    void RemoveCueSheets();

    std::shared_ptr<ICueSheet> GetAcb(const std::string& sheetName) const;  // none if nobody asked for it yet

    // The sheet as soon as it is loaded or in error. It is registered, and its download begins, with the call.
    Stream<std::shared_ptr<ICueSheet>> LoadAssetAsObservable(const std::string& sheetName);

private:
    std::map<std::string, std::shared_ptr<ICueSheet>> _cueSheets;
};

}
