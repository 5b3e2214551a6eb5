#include "game/run/in_game_loader.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "engine/scenery/scenic.h"
#include "framework/core/logging.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/enemy.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/models/skill.h"
#include "game/data/models/stage.h"
#include "game/data/tables/stage_tables.h"
#include "game/run/objects/gate_gimmick.h"
#include "game/run/spawner.h"
#include "game/run/stage_load_parameter.h"
#include "game/sound/sound_names.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

constexpr const char* Rest_Aroma = "GMK500";

template<class T> std::shared_ptr<const T> Need(const std::string& id)
{
    auto master = MasterLoader::GetMaster<T>(id);
    if (!master) throw KeyNotFoundException("a stage needs " + id);
    return master;
}

void AddOnce(std::vector<std::string>& list, const std::string& one)
{
    if (std::ranges::find(list, one) == list.end()) list.push_back(one);
}

}

InGameLoader::InGameLoader(std::string stageID, Stream<StageLoadParameter> characterIDs)
{
    Load(std::move(stageID), std::move(characterIDs))
        .Subscribe([this](Unit) { _onLoaded.OnNext({}); },
                   [this](const std::exception_ptr& error) { _onLoaded.OnError(error); },
                   [this] { _onLoaded.OnCompleted(); })
        .AddTo(life);
}

InGameLoader::~InGameLoader() { life.Dispose(); }  // before what the loading would tell

// ---- Loading ----

Flow<Unit> InGameLoader::Load(std::string stageID, Stream<StageLoadParameter> characterIDs)
{
    FindCourse(stageID);
    FindBoostItems();

    std::vector<std::string> blocks, contents;
    for (const auto& [id, block] : _blocks) {
        AddOnce(blocks, block->Template);
        for (const auto& content : block->GenerateIDs) AddOnce(contents, content);
    }
    co_await WaitAll(_templatePool.Load(blocks), _templatePool.Load(contents));
    contents.insert(contents.end(), blocks.begin(), blocks.end());
    const auto spawned = ReadSpawners(contents);
    for (const auto& id : spawned.enemies) _enemies[id] = Need<Models::Enemy>(id);
    for (const auto& id : spawned.traps) {
        const auto trap = co_await MasterHelper::LoadMaster<Models::Trap>(id).ToList();
        if (!trap.empty()) _traps[id] = trap.front();  // one that is disabled stays away
    }

    const auto parties = co_await characterIDs.ToList();
    for (const auto& one : parties) _characters[one.CharacterID] = Need<Models::Character>(one.CharacterID);
    co_await PreLoadBuiltIn();
    co_await WaitAll(PreLoadCatalog(spawned), PreLoadEffects());
}

void InGameLoader::FindCourse(const std::string& stageID)
{
    _stage = Need<Models::Stage>(stageID);
    gv::Instance().SelectedStage = _stage;
    for (const auto& section : _stage->SectionIDs) {
        _sections[section] = Need<Models::Section>(section);
        for (const auto& block : _sections[section]->BlockIDs) _blocks[block] = Need<Models::Block>(block);
    }
}

void InGameLoader::FindBoostItems()
{
    const auto items = Need<Models::ItemCatalogue>(MasterHelper::Item_Catalogue);
    for (const auto& item : items->ItemData) {
        if (item->Type != ItemType::TowerBoostItem) continue;
        _boostItems[item->ID] = item;
        const auto skill = Need<Models::Skill>("SKL" + std::to_string(item->Value));
        _boostSkills[skill->ID] = skill;
    }
}

InGameLoader::Spawned InGameLoader::ReadSpawners(const std::vector<std::string>& contents) const
{
    Spawned spawned;
    for (const auto& [id, section] : _sections) {
        if (section->Conditions == ClearType::DefeatBoss) AddOnce(spawned.enemies, section->Value01);
    }
    for (const auto& content : contents) {
        for (const auto& spawner : _templatePool.Find(content).GetAllInChildren<Spawner>()) {
            if (spawner->ObjectID().empty()) continue;
            const auto type = spawner->ObjectType();
            auto& list = type == InGameObjectType::Trap      ? spawned.traps
                         : type == InGameObjectType::Gimmick ? spawned.gimmicks
                                                             : spawned.enemies;
            AddOnce(list, spawner->ObjectID());
        }
    }
    return spawned;
}

Stream<Unit> InGameLoader::PreLoadBuiltIn()
{
    std::vector<std::string> paths{"Templates/InGame/Player", "Templates/InGame/PaceMaker",
                                   GateGimmickSynchronizer::Address};
    for (const auto& [id, trap] : _traps) paths.push_back(GetTrapAddress(*trap));
    return _networkObjectPool.PreLoad(paths);
}

Stream<Unit> InGameLoader::PreLoadCatalog(const Spawned& spawned)
{
    std::vector<std::string> parties, things{GetGimmickAddress(Rest_Aroma)};  // a boss may ask for one
    for (const auto& [id, character] : _characters) AddOnce(parties, GetCharacterAddress(*character));
    for (const auto& [id, enemy] : _enemies) AddOnce(things, GetEnemyAddress(*enemy));
    for (const auto& id : spawned.gimmicks) AddOnce(things, GetGimmickAddress(id));

    std::vector<Stream<Unit>> loads{_networkObjectPool.PreLoadCatalog(parties)};
    for (const auto& address : things) {  // without one of them the run goes on
        loads.push_back(_networkObjectPool.PreLoadCatalog({address}).Catch([address](const std::exception& error) {
            Logging::LogError("コースの物を読み込めません。({0}: {1})", address, error.what());
            return ReturnUnit();
        }));
    }
    return WaitAll(std::move(loads));
}

// Loaded when it is first asked for, a blow would be heard two frames after it is seen.
Stream<Unit> InGameLoader::PreLoadEffects()
{
    return SoundPlayer::Instance().LoadAudios(
        SoundsNamed({"se_character_", "se_stage_", "se_enemy_", "se_ui_boss_", "SE_Ingame_"}),
        std::vector<std::string>());
}

void InGameLoader::MakeDrawings() const
{
    _networkObjectPool.ForEach([](const Entity& original) { engine::MakeDrawings(original); });
    for (const auto& [id, block] : _blocks) {
        engine::MakeDrawings(_templatePool.Find(block->Template));
        for (const auto& content : block->GenerateIDs) engine::MakeDrawings(_templatePool.Find(content));
    }
}

// ---- Addresses ----

std::string InGameLoader::GetCharacterAddress(const Models::Character& character) { return character.ID + ".template"; }

std::string InGameLoader::GetEnemyAddress(const Models::Enemy& enemy)
{
    return (Trim(enemy.TemplateID).empty() ? enemy.ID : enemy.TemplateID) + ".template";
}

std::string InGameLoader::GetTrapAddress(const Models::Trap& trap) { return "Traps/" + trap.ID + "/" + trap.Asset; }

std::string InGameLoader::GetGimmickAddress(const std::string& gimmickId) { return gimmickId + ".template"; }

}
