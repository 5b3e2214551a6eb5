/*
 * Makes the models that the game looks up out of the tables loaded so far. The tables have to be
 * there first: LoadMastersForInGame only loads them, and ImportForInGame is a separate step after
 * it.
 */
#include "game/data/master_loader.h"

#include "game/data/master_tables.h"
#include "game/data/special_item_detail.h"

namespace Orvane {

void MasterLoader::ImportMaster()
{
    // The new set is complete before it replaces the old one, so a missing table throws and leaves
    // the old models in place. A success also drops whatever UpdateMaster had put in.
    Own<MasterModels>() = MasterModels::Import(Own<MasterTables>(), SpecialItemDetail::Instance());
}

void MasterLoader::ImportForInGame()
{
    // Replaces the full set as well: models that only ImportMaster makes, such as Gacha, are gone
    // until it runs again.
    Own<MasterModels>() = MasterModels::ImportForRun(Own<MasterTables>(), SpecialItemDetail::Instance());
}

Stream<Unit> MasterLoader::LoadMastersForInGame()
{
    return MasterHelper::LoadTables({"CHR", "CHV", "SKL", "GIG", "GRW", "ITM", "EMY", "ESK",
                                     "ESP", "BEN", "QST", "QRW", "QRD", "MLB", "QCT", "QMI",
                                     "STG", "SCT", "BLK", "SCR", "MIS", "MSC", "MRD", "EVN"});
}

void MasterLoader::LogMissing(std::string_view key) { LogError("読み込みエラー：" + std::string(key)); }

}
