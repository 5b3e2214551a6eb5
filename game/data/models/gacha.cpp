/*
 * Builds the list of gachas that the game can show. GetModel copies each row's texts, costs, roll
 * limits and dates, derives the image names from its resource names, and calls CharactersOf for
 * each distinct rarity table to list the characters in it. Both work from the same table and
 * character catalogues, fetched once before the rows are read.
 */
#include "game/data/models/gacha.h"

#include "game/data/master_tables.h"
#include "game/data/models/building.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/gacha_tables.h"
#include "game/rules/limits.h"

namespace Orvane::Models {

namespace {

// Lists the entries of one table with their character names. The rarity comes from the caller,
// that is from the column that names the table, and not from the character's own data.
std::vector<GachaCharacter> CharactersOf(const std::string& tableID, Rarity rarity, const GachaTableCatalogue& entries,
                                         const CharacterCatalogue& characters)
{
    return MakeEach("GATCatalogue", entries.GachaTables.All(tableID), [&](const auto& entry) {
        const auto& character = Need(characters.GetCharacter(entry.ContentID), entry.ContentID);
        return GachaCharacter{entry.ContentID, character.Name, rarity, entry.Pickup};
    });
}

}

std::shared_ptr<const Gacha> Gacha::GetModel(const MasterTables& tables)
{
    const auto& entries = tables.Get<GachaTableCatalogue>();
    const auto& characters = tables.Get<CharacterCatalogue>();
    const auto& rows = tables.Get<GachaCatalogue>().Gachas;
    const auto model = std::make_shared<Gacha>();
    model->MasterName = "GAHCatalogue";
    model->Gachas = ShareEach<GachaDetail>("GAHCatalogue", rows, [&](const auto& row, GachaDetail& gacha) {
        gacha.Name = row.Name;
        gacha.Description = row.Description;
        gacha.ShowLimitPoint = row.IsLimitPoint;
        gacha.LowestRarity = row.DrawsLastLowRarity;
        gacha.Type = row.Type;
        gacha.DrawType = row.DrawType;
        // The row's own price counts only for the paid type; the others use the common cost from
        // the rules.
        gacha.CostPerDraw = row.Type == GachaType::PaidOrb ? row.PaidOrbPerDraw : Rules::DrawCost;
        gacha.OneGachaTicket = row.UseTicket1;
        gacha.TenGachaTicket = row.UseTicket10;
        gacha.OrbOneRollCount = row.Draw1LimitCount;
        gacha.OrbTenRollCount = row.Draw10LimitCount;
        gacha.FreeOneRollCount = row.Draw1FreeLimitCount;
        gacha.FreeTenRollCount = row.Draw10FreeLimitCount;

        // A table that is named for two rarities counts for the lower one.
        const auto& r = row.RarityRGachaTableID;
        const auto& sr = row.RaritySRGachaTableID;
        const auto& ssr = row.RaritySSRGachaTableID;
        gacha.RarityRGachaTable = CharactersOf(r, Rarity::R, entries, characters);
        // With R and SR both naming table A and SSR naming B, A is listed under R, the SR list
        // stays empty and B goes under SSR. If SR and SSR share a table, it is listed under SR.
        if (sr != r) gacha.RaritySRGachaTable = CharactersOf(sr, Rarity::SR, entries, characters);
        if (ssr != r && ssr != sr) gacha.RaritySSRGachaTable = CharactersOf(ssr, Rarity::SSR, entries, characters);

        gacha.Priority = row.Priority;
        gacha.TabSpriteName = row.ResourceID + "_bnr.png";
        // Images are numbered from 1 up to and including ResourceNo: 2 gives "_bg_1.png" and
        // "_bg_2.png" after the resource id, and 0 gives none.
        for (int n = 1; n <= row.ResourceNo; ++n) {
            gacha.CharacterSpriteNames.push_back(Format("{0}_bg_{1}.png", row.ResourceID, n));
        }
        gacha.DoorSpriteName = row.DoorAsset + ".png";
        gacha.ShowLimitedTimeAfterLogin = row.FirstLoginDrawLimitHour;
        gacha.StartDate = DateTime::Parse(row.StartDate);
        gacha.EndDate = DateTime::Parse(row.EndDate);
    });
    return model;
}

}
