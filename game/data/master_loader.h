#pragma once

#include "engine/app/engine.h"
#include "engine/core/log.h"
#include "game/data/master_helper.h"
#include "game/data/master_models.h"

namespace Orvane {

// What the tables mean to the game: models that never change, found by type and key. The key is the id of a row, or the
// name of the table where one model stands for all of it:
//
//     MasterLoader::GetMaster<Models::Character>("CHR1008001")
//     MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue")
namespace MasterLoader {

// Make all models anew from the tables that are loaded; a table that is missing throws a KeyNotFoundException. A run
// needs only some of them.
void ImportMaster();
void ImportForInGame();
Stream<Unit> LoadMastersForInGame();

void LogMissing(std::string_view key);

// None, and an error in the log, for an unknown key; before the import just none.
template<class T> std::shared_ptr<const T> GetMaster(std::string_view key)
{
    const auto& models = Own<MasterModels>();
    auto model = models.Find<T>(key);
    if (!model && models.Has<T>()) LogMissing(key);
    return model;
}

template<class T> Stream<std::shared_ptr<const T>> LoadMaster(std::string_view ID) { return Return(GetMaster<T>(ID)); }

// Each id once. What is unknown is left out.
template<class T> Stream<std::shared_ptr<const T>> LoadMasters(const Stream<std::string>& IDs)
{
    return MasterHelper::Distinct(IDs)
        .Map([](const std::string& ID) { return GetMaster<T>(ID); })
        .Filter([](const std::shared_ptr<const T>& model) { return model != nullptr; });
}
template<class T> Stream<std::shared_ptr<const T>> LoadMasters(const std::vector<std::string>& IDs)
{
    return LoadMasters<T>(FromList(IDs));
}

// Puts other models in place of those of a type.
template<class T> void UpdateMaster(const std::vector<std::shared_ptr<const T>>& list)
{
    Own<MasterModels>().Put(list);
}

}

}
