#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/rx/flow.h"
#include "engine/rx/subject.h"
#include "framework/names.h"
#include "game/run/network_object_pool.h"
#include "game/run/template_pool.h"

namespace Orvane {

namespace Models {
struct Block;
struct Character;
struct Enemy;
struct MaterialItemData;
struct Section;
struct Skill;
struct Stage;
struct Trap;
}
struct StageLoadParameter;

// Everything that one run needs, loaded before it begins: nothing is read from a file afterwards. It starts at once,
// and its maps are there when OnLoaded has told.
class InGameLoader {
public:
    template<class T> using Masters = std::map<std::string, std::shared_ptr<const T>>;  // by their ids

    // The parameters end when those of every member have come.
    InGameLoader(std::string stageID, Stream<StageLoadParameter> characterIDs);
    ~InGameLoader();

    const Stream<Unit>& OnLoaded() const { return _onLoaded; }  // once, also for who comes late; or the first error

    const std::shared_ptr<const Models::Stage>& Stage() const { return _stage; }
    const Masters<Models::Section>& Sections() const { return _sections; }
    const Masters<Models::Block>& Blocks() const { return _blocks; }
    const Masters<Models::Enemy>& Enemies() const { return _enemies; }
    const Masters<Models::Character>& Characters() const { return _characters; }
    const Masters<Models::Trap>& Traps() const { return _traps; }
    const Masters<Models::MaterialItemData>& BoostItems() const { return _boostItems; }
    const Masters<Models::Skill>& BoostSkills() const { return _boostSkills; }
    Orvane::NetworkObjectPool& NetworkObjectPool() { return _networkObjectPool; }
    Orvane::TemplatePool& TemplatePool() { return _templatePool; }

    // Of all that will stand in the run, so that no frame of it waits for them.
    void MakeDrawings() const;

    static std::string GetCharacterAddress(const Models::Character& character);
    static std::string GetEnemyAddress(const Models::Enemy& enemy);
    static std::string GetTrapAddress(const Models::Trap& trap);
    static std::string GetGimmickAddress(const std::string& gimmickId);

    Life life;

private:
    struct Spawned {  // what the spawners of the course will ask for
        std::vector<std::string> enemies, traps, gimmicks;
    };
    Flow<Unit> Load(std::string stageID, Stream<StageLoadParameter> characterIDs);
    void FindCourse(const std::string& stageID);
    void FindBoostItems();
    Spawned ReadSpawners(const std::vector<std::string>& contents) const;
    Stream<Unit> PreLoadBuiltIn();
    Stream<Unit> PreLoadCatalog(const Spawned& spawned);
    static Stream<Unit> PreLoadEffects();

    ResultSubject<Unit> _onLoaded;
    std::shared_ptr<const Models::Stage> _stage;
    Masters<Models::Section> _sections;
    Masters<Models::Block> _blocks;
    Masters<Models::Enemy> _enemies;
    Masters<Models::Character> _characters;
    Masters<Models::Trap> _traps;
    Masters<Models::MaterialItemData> _boostItems;
    Masters<Models::Skill> _boostSkills;
    Orvane::NetworkObjectPool _networkObjectPool;
    Orvane::TemplatePool _templatePool;
};

}
