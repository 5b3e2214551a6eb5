/*
 * Loads tables and single records by name and keeps them for later use. Load takes an asset from
 * the catalog manager if it is there and otherwise reads it, then files it under its address; a
 * table also goes into MasterTables, from which the models are made. LoadTables does this for many
 * tables at once.
 */
#include "game/data/master_helper.h"

#include <set>

#include "engine/core/log.h"
#include "engine/rx/combine.h"
#include "engine/rx/run_to_end.h"
#include "game/data/master_tables.h"
#include "game/data/tables/table.h"

namespace Orvane::MasterHelper {

namespace {

constexpr std::string_view Ending = ".asset";

AnyAsset ReadTable(const std::string& address)
{
    // Cuts the ending off again: "CHRCatalogue.asset" is looked up as "CHRCatalogue". The result
    // isn't checked, since Load picks this function only for names that FindTable knows.
    const auto& table = *Models::FindTable(std::string_view(address).substr(0, address.size() - Ending.size()));
    return {Models::ReadTable(table, ReadContent("tables", address)), *table.Type().info};
}

}

Stream<AnyAsset> Load(const std::string& ID, std::type_index type, AnyAsset (*loadRecord)(const std::string&))
{
    const auto address = ID + std::string(Ending);
    const bool isTable = Models::FindTable(ID) != nullptr;
    auto load = GlobalCatalogAssetsManager::Has(address)
                    ? Return(GlobalCatalogAssetsManager::Assets().Find(address))
                    : LoadAnyAsset(address, type, isTable ? ReadTable : loadRecord);
    // This step runs for an asset that was already held too, so its table reaches MasterTables in
    // either case. The lambda copies what it needs, as it may run after Load has returned.
    return RunToEnd(load.Do([=](const AnyAsset& asset) {
        Log(LogLevel::Debug, ID + " Loaded.");
        GlobalCatalogAssetsManager::Add(address, asset);
        if (isTable) Own<MasterTables>().Put(asset.type, asset.held);
    }));
}

Stream<Unit> LoadTables(const std::vector<std::string>& codes)
{
    std::vector<Stream<Unit>> loads;
    for (const auto& code : codes) {
        const auto name = code + "Catalogue";
        const auto* table = Models::FindTable(name);
        // Tables earlier in the list have begun to load by now; an unknown code fails the result
        // but doesn't take them back.
        if (!table) return Throw<Unit>(KeyNotFoundException("there is no table " + name));
        // No loader for records is needed, because the name has just been found to be a table.
        loads.push_back(Load(name, *table->Type().info, nullptr).ToUnit());
    }
    return WaitAll(std::move(loads));
}

Stream<std::string> Distinct(const Stream<std::string>& IDs)
{
    // Defer makes a new set for each subscriber; with a shared one, a second subscriber would miss
    // all that the first had seen. From "A", "", "A", "B" each gets "A" and "B".
    return Defer([IDs] {
        const auto known = std::make_shared<std::set<std::string>>();
        return IDs.Filter([known](const std::string& ID) { return !ID.empty() && known->insert(ID).second; });
    });
}

}
