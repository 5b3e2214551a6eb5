/*
 * Maps names to sheets, shared by local banks and downloads. A request registers its sheet at
 * once, so later requests for the name join the same download.
 */
#include "game/sound/cue/cue_sheets.h"

#include "engine/core/log.h"
#include "engine/rx/time.h"

namespace Orvane::Cue {

void CueSheets::AddCueSheet(std::shared_ptr<SoundBank> acbAsset)
{
    auto& sheet = _cueSheets[acbAsset->Name()];
    if (sheet) return LogWarning("既に追加済みです");
    sheet = std::make_shared<LocalCueSheet>(std::move(acbAsset));
}

// What is still on its way stays: somebody waits for it, and the scene that asked may be the one that comes.
void CueSheets::RemoveCueSheet(const std::string& sheetName)
{
    const auto found = _cueSheets.find(sheetName);
    if (found == _cueSheets.end() || found->second->DontRelease() || !found->second->IsDone()) return;
    found->second->Destroy();
    _cueSheets.erase(found);
}

void CueSheets::RemoveCueSheets()
{
    // Names are copied first, since RemoveCueSheet erases from the map that the loop would be
    // walking.
    std::vector<std::string> names;
    for (const auto& [name, sheet] : _cueSheets) names.push_back(name);
    for (const auto& name : names) RemoveCueSheet(name);
}

std::shared_ptr<ICueSheet> CueSheets::GetAcb(const std::string& sheetName) const
{
    const auto found = _cueSheets.find(sheetName);
    return found == _cueSheets.end() ? nullptr : found->second;
}

Stream<std::shared_ptr<ICueSheet>> CueSheets::LoadAssetAsObservable(const std::string& sheetName)
{
    auto& sheet = _cueSheets[sheetName];
    const auto* remote = dynamic_cast<const RemoteCueSheet*>(sheet.get());
    // Only a failed download is tried anew; a bank that arrived but is in error keeps its sheet.
    if (!sheet || (remote && remote->HasFailed())) sheet = std::make_shared<RemoteCueSheet>(sheetName);
    if (sheet->IsDone()) return Return(sheet);
    // The stream holds its own pointer to the sheet, and looks each frame until it is done.
    return EveryFrame().Filter([sheet](Unit) { return sheet->IsDone(); }).To(sheet).First();
}

}
