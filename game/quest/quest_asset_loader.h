#pragma once

#include <vector>

#include "game/data/models/quest.h"
#include "game/ui/image_asset.h"

namespace Orvane {

inline constexpr LoadingSizeRate QuestAssetSetting = LoadingSizeRate::Middle;

// The pictures of quests. An image shows what it was told last, and one that has no name leaves it as it is.
namespace QuestAssetLoader {

void LoadThumb(const std::string& thumbName, const Ref<Image>& image);
void LoadThumb(const Models::QuestPtr& quest, const Ref<Image>& image);
void LoadBG(const std::string& bgName, const Ref<Image>& image);
Stream<Sprite> LoadThumb(const Models::QuestPtr& quest);  // an empty one without a quest or a name

}

// What a menu of quests wants to have on the device before it shows.
namespace QuestListSceneLoader {

std::vector<Models::QuestPtr> OpenQuests(DateTime now);
Stream<std::vector<Models::QuestPtr>> LoadMasterObservable();                          // those open at the call
std::vector<Stream<Unit>> GetPreLoaders(const std::vector<Models::QuestPtr>& quests);  // of what is still missing

}

}
