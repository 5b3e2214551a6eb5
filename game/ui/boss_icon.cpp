/*
 * Puts a picture into one image, found either by the boss's ID or by a skill.
 */
#include "game/ui/boss_icon.h"

#include "game/data/models/skill.h"
#include "game/ui/enemy_asset_loader.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(BossIcon, IconImage, RootBossIndex)

void BossIcon::Show(const std::string& bossID)
{
    const auto name = EnemyAssetLoader::IconName(bossID);
    // Without a name the image is emptied, so that it doesn't keep the boss shown before.
    if (name.empty()) return ImageAsset::Set(IconImage, {});
    ImageAsset::LoadAndSet(IconImage, name, LoadingSizeRate::Small);
}

void BossIcon::Show(const Models::SkillDataPtr& skill) { SkillAssetLoader::LoadAndSetIcon(skill, IconImage); }

}
