/*
 * Registers the lists of stages, sections and blocks as tables and names their columns. A trap has
 * fields but no table here.
 */
#include "game/data/tables/stage_tables.h"

#include "game/data/tables/table.h"

namespace Orvane::Models {

FIELDS(StageCatalogue, BASE(Host::RecordObject), Stages)
static const Table<&StageCatalogue::Stages> stages("STGCatalogue");
FIELDS(StageCatalogue::MasterData, ID, Name, BGName, Environment, Difficulty, SectionIDs)

FIELDS(SectionCatalogue, BASE(Host::RecordObject), Sections)
static const Table<&SectionCatalogue::Sections> sections("SCTCatalogue");
// Value01 stays text because Conditions decides how to read it. BlockIDs is one string as well, to
// be split at its commas.
FIELDS(SectionCatalogue::MasterData, ID, Conditions, Value01, Value02, LotteryType, BlockIDs)

FIELDS(BlockCatalogue, BASE(Host::RecordObject), Blocks)
static const Table<&BlockCatalogue::Blocks> blocks("BLKCatalogue");
FIELDS(BlockCatalogue::MasterData, ID, Template, Limit, Interval, Ratio, GenerateID1, GenerateID2, GenerateID3,
       IsJunction, IsWarp)

FIELDS(Trap, BASE(Host::RecordObject), HP, ATK, Hit, Time, Damage, ActivateType, EffectType, Asset)

}
