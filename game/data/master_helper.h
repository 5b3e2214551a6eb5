#pragma once

#include <string>

#include "engine/app/assets.h"
#include "framework/assets/catalog_assets_manager.h"

namespace Orvane {

// The tables as they were written, by the name of their file. They are loaded before they are used; who wants to know
// what they mean asks MasterLoader.
namespace MasterHelper {

inline constexpr const char* Quest_Catalogue = "QSTCatalogue";
inline constexpr const char* Mission_Catalogue = "MISCatalogue";
inline constexpr const char* Season_Pass_Catalogue = "SEPCatalogue";
inline constexpr const char* Item_Catalogue = "ITMCatalogue";
inline constexpr const char* Shop_Catalogue = "SHPCatalogue";
inline constexpr const char* Event_Catalogue = "EVNCatalogue";
inline constexpr const char* QuestRewardDetail_Catalogue = "QRDCatalogue";
inline constexpr const char* Grow_Board_Catalogue = "CGBCatalogue";
inline constexpr const char* Grow_Board_Material_Catalogue = "CGMCatalogue";
inline constexpr const char* Grow_Board_Reward_Catalogue = "CGRCatalogue";
inline constexpr const char* Login_Announce_Catalogue = "LANCatalogue";

// Loads tables side by side: {"CHR", "SKL"}. One unit when all of them are there.
Stream<Unit> LoadTables(const std::vector<std::string>& codes);

Stream<AnyAsset> Load(const std::string& ID, std::type_index type, AnyAsset (*loadRecord)(const std::string&));

// One that was loaded; throws a KeyNotFoundException for any other.
template<class T> Asset<T> GetMaster(const std::string& ID)
{
    return GlobalCatalogAssetsManager::Get<T>(ID + ".asset");
}

// The load begins with the call, and all who subscribe get its result. One that is disabled counts as not there.
template<class T> Stream<Asset<T>> LoadMaster(const std::string& ID)
{
    return Load(ID, typeid(T), [](const std::string& at) { return AnyAsset{AssetLoader<T>::Load(at), typeid(T)}; })
        .Map([ID](const AnyAsset& asset) { return asset.As<T>(ID); })
        .Filter([](const Asset<T>& record) { return !record->Disable; });
}

// Each id once, in the order in which they arrive.
Stream<std::string> Distinct(const Stream<std::string>& IDs);
template<class T> Stream<Asset<T>> LoadMasters(const Stream<std::string>& IDs)
{
    return Distinct(IDs).FlatMap([](const std::string& ID) { return LoadMaster<T>(ID); });
}

}

}
