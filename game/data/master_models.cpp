/*
 * Builds all models from the raw tables, in an order set by what they refer to, and finds them
 * again by type and key. ImportForRun makes what a run needs, and Import starts from that and adds
 * what the rest of the game shows. Each GetModel or GetModels reads its own tables, and Put files
 * the result under its C++ type.
 */
#include "game/data/master_models.h"

#include "game/data/master_tables.h"
#include "game/data/models/character.h"
#include "game/data/models/enemy.h"
#include "game/data/models/event.h"
#include "game/data/models/gacha.h"
#include "game/data/models/growth_board.h"
#include "game/data/models/home.h"
#include "game/data/models/mission.h"
#include "game/data/models/quest.h"
#include "game/data/models/score.h"
#include "game/data/models/season_pass.h"
#include "game/data/models/shop.h"
#include "game/data/models/stage.h"
#include "game/data/models/tips.h"
#include "game/data/tables/mission_tables.h"

namespace Orvane {

using namespace Models;

MasterModels MasterModels::ImportForRun(const MasterTables& tables, const SpecialItemDetail& names)
{
    MasterModels models;
    // Items come first, because skills and enemies are built with them.
    const auto items = ItemCatalogue::GetModel(tables);
    models.Put(items);
    // Skills and voices must be made before the characters, which hold pointers to them; enemies
    // take the skills too.
    const auto skills = Skill::GetModels(tables, *items);
    models.Put(skills);
    const auto voices = CharacterVoice::GetModels(tables);
    models.Put(voices);
    models.Put(Character::GetModels(tables, skills, voices));
    models.Put(Enemy::GetModels(tables, skills, *items));
    models.Put(QuestCatalogue::GetModel(tables));
    models.Put(Stage::GetModels(tables));
    models.Put(Section::GetModels(tables));
    models.Put(Block::GetModels(tables));
    models.Put(Score::GetModel(tables));
    models.Put(MissionCatalogue::GetModel(tables, names));
    return models;
}

MasterModels MasterModels::Import(const MasterTables& tables, const SpecialItemDetail& names)
{
    auto models = ImportForRun(tables, names);
    // The catalogue that ImportForRun has just filed is used again rather than built twice. The
    // key must be its MasterName, as the result is used below without a check.
    const auto items = models.Find<ItemCatalogue>("ITMCatalogue");
    models.Put(LoginBonus::GetModel(tables, *items));
    models.Put(LoginAnnounce::GetModel(tables));
    models.Put(HomeBanner::GetModel(tables));
    models.Put(CharacterGrowthBoard::GetModel(tables));
    models.Put(CharacterGrowthBoardReward::GetModel(tables));
    models.Put(QuestRewardDetailCatalogue::GetModel(tables));
    models.Put(Tips::GetModel(tables.Get<TipsCatalogue>()));
    models.Put(Gacha::GetModel(tables));
    models.Put(SeasonPassCatalogue::GetModel(tables));
    models.Put(Shop::GetModel(tables, *items));
    models.Put(EventCatalogue::GetModel(tables, *items));
    return models;
}

std::shared_ptr<const MasterObject> MasterModels::Find(const std::type_info& type, std::string_view key) const
{
    // The type must be the very one under which Put filed the model, not a base of it; that is
    // what makes the cast in the template above this correct. The keys are views of each model's
    // MasterName and hold because the map keeps the models alive. A caller's pointer stays good
    // even after Put replaces the models of that type.
    const auto byKey = _all.find(type);
    if (byKey == _all.end()) return nullptr;
    const auto found = byKey->second.find(key);
    return found == byKey->second.end() ? nullptr : found->second;
}

}
