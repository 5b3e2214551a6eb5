/*
 * Checks that the pictures, templates and settings which the tables and settings name are in the
 * content folder. Most names follow a pattern, and for these CheckNamedFile fills each entry of
 * Files with the cells of its table. The rest, whose names depend on a second cell, on part of an
 * ID or on the inside of a settings file, have steps of their own in CheckFiles. Nearly all of
 * them end in CheckFile, which decides under which endings a file may exist and reports it if it
 * is missing.
 */
#include <regex>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "tools/content_check/checks.h"
#include "tools/content_check/content_tables.h"

namespace Orvane {

namespace {

// Files that are named after a cell: {column}. With a count there is one for each number from 1 on, in place of #.
struct NamedFile {
    std::string_view table;
    // Holds one {column}, as only the first pair of braces is filled in. Paths other than pictures
    // are written without their .json, which CheckFile adds.
    std::string_view path;
    // The column of the same row that says how many numbered files there are. Empty means a single
    // file without a number.
    std::string_view count = "";  // a column
};

constexpr NamedFile Files[] = {
    {"BBE", "pictures/event_bg_{ResourceID}.png"},
    {"BBE", "pictures/event_homeicon_{ResourceID}.png"},
    {"BBE", "pictures/event_info_{ID}.png"},
    {"BLK", "templates/{Template}.template"},
    {"BLK", "templates/{GenerateID1}.template"},
    {"BLK", "templates/{GenerateID2}.template"},
    {"BLK", "templates/{GenerateID3}.template"},
    {"CHE", "pictures/event_bg_{ResourceID}.png"},
    {"CHE", "pictures/event_homeicon_{ResourceID}.png"},
    {"CHE", "pictures/event_info_{ID}.png"},
    {"CHR", "pictures/{ID}_InGame_CutIn.png"},
    {"CHR", "pictures/{ID}_select_square.png"},
    {"CHR", "pictures/{ID}_select_square_s.png"},
    {"CHR", "templates/{ID}.template"},
    {"CHR", "templates/{ID}_UI.template"},
    {"EMY", "templates/{TemplateID}.template"},
    {"ESK", "pictures/{Icon}.png"},
    {"GAH", "pictures/{DoorAsset}.png"},
    {"GAH", "pictures/{ResourceID}_bg_#.png", "ResourceNo"},
    {"GAH", "pictures/{ResourceID}_bnr.png"},
    {"HBN", "pictures/{BackgroundAsset}.png"},
    {"ITM", "pictures/{Asset}.png"},
    {"LAN", "pictures/{BackgroundAsset}.png"},
    {"LGB", "pictures/loginBonus_bnr_{ResourceID}.png"},
    {"MSC", "pictures/{IconAssets}.png"},
    {"QST", "pictures/{Icon}.png"},
    {"QST", "pictures/{ResourceThumb}.png"},
    {"SKL", "pictures/{Icon}.png"},
    {"SPT", "pictures/{IconAssetPath}.png"},
    {"SPT", "pictures/{RecommendBannerAsset}.png"},
    {"SPT", "pictures/{RecommendSmallBannerAsset}.png"},
    {"SPT", "pictures/{SeasonPassBannerAsset}.png"},
    {"STG", "pictures/{BGName}.png"},
    {"STG", "settings/{Environment}.asset"},
    {"THE", "pictures/event_bg_{ResourceID}.png"},
    {"THE", "pictures/event_homeicon_{ResourceID}.png"},
    {"THE", "pictures/event_wheel_{UIResourceID}.png"},
    {"THE", "pictures/event_info_#_{ResourceID}.png", "EventInfoCount"},
    {"TIP", "pictures/{BackgroundAsset}.png"},
    {"TWG", "pictures/event_bg_{ResourceID}.png"},
    {"TWG", "pictures/event_homeicon_{ResourceID}.png"},
    {"TWG", "pictures/event_info_{ID}.png"},
};

void CheckFile(ContentTables& tables, const TableRow& row, std::string_view column, const std::string& path)
{
    // A picture may be drawn from shapes instead of pixels.
    const bool isPicture = path.ends_with(".png");
    const auto drawing = Replace(path, ".png", ".svg");
    // For pictures/a.png either that file or pictures/a.svg will do. Other paths have just one
    // form: templates/b.template has to exist as templates/b.template.json.
    if (isPicture ? tables.HasFile(path) || tables.HasFile(drawing) : tables.HasFile(path + ".json")) return;
    tables.Report(row, column, "there is no " + path + (isPicture ? " or .svg" : ".json"));
}

void CheckNamedFile(ContentTables& tables, const NamedFile& file)
{
    // In "pictures/event_bg_{ResourceID}.png" the braces are at 18 and 29, so the column is the 10
    // characters from 19 on.
    const auto open = file.path.find('{'), close = file.path.find('}');
    const auto column = file.path.substr(open + 1, close - open - 1);
    for (const auto& row : tables.Rows(file.table)) {
        // The cell is read as a list, so it may name several files, and each is looked for.
        for (const auto& name : row.List(column)) {
            if (IsNone(name)) continue;
            const std::string path =
                std::string(file.path.substr(0, open)) + name + std::string(file.path.substr(close + 1));
            if (file.count.empty()) CheckFile(tables, row, column, path);
            // With a count of 3 the files 1, 2 and 3 are looked for, with a count of 0 none.
            // Without a count column the loop does not run, as the line above has done the work.
            for (int i = 1; !file.count.empty() && i <= row.Number(file.count); ++i) {
                CheckFile(tables, row, column, Replace(path, "#", std::to_string(i)));
            }
        }
    }
}

// A place has one sky for the way and one for the boss.
void CheckSkies(ContentTables& tables, const TableRow& stage)
{
    const auto place = "settings/" + stage.Text("Environment") + ".asset.json";
    // Nothing is reported here, because Files has an entry for the stage's Environment that tells
    // of a missing place.
    if (!tables.HasFile(place)) return;
    const auto json = Json::Parse(ReadFile(tables.Folder() + "/" + place), place);
    for (const char* part : {"NormalEnvironment", "BossEnvironment"}) {
        const auto* environment = json.Find(part);
        // A place may lack either part, or a part its sky. Only a sky that is named has to exist.
        const auto* sky = environment ? environment->Find("SkyBox") : nullptr;
        if (sky) CheckFile(tables, stage, "Environment", "settings/Skies/" + sky->AsString());
    }
}

// Settings name drawings anywhere: what hangs on a boss in a rush, what flies off him.
void CheckDrawings(ContentTables& tables)
{
    // The pattern itself contains a bracket followed by a quote, which would end a plain raw
    // string, hence the re delimiter. Group 1 is the name without its quotes.
    static const std::regex drawing(R"re("([^"]+\.svg)")re");
    const auto settings = tables.Folder() + "/settings";
    if (!FolderExists(settings)) return;
    for (const auto& file : ListFiles(settings, true)) {
        // The iterator below points into this string, so it has to be a variable that outlives the
        // loop.
        const auto text = ReadFile(file);
        for (std::sregex_iterator found(text.begin(), text.end(), drawing), end; found != end; ++found) {
            const auto path = "pictures/" + (*found)[1].str();
            if (tables.HasFile(path)) continue;
            // Cuts off the folder and the slash after it, so that the report names the file as the
            // others do: content/settings/a.json in the folder content becomes settings/a.json.
            tables.Report({.File = file.substr(tables.Folder().size() + 1), .Message = "there is no " + path});
        }
    }
}

// What is told of a boss outside his fight, and what he says in it.
void CheckBoss(ContentTables& tables, const TableRow& boss, const Json& lines)
{
    CheckFile(tables, boss, "TemplateID", "templates/" + boss.Text("TemplateID") + "_UI.template");
    // Lines are kept by the first seven characters of the ID, so EMY1010001 and EMY1010002 would
    // both speak as EMY1010.
    const auto kind = boss.Name().substr(0, 7);
    // Null lines mean that there is no speech to compare with, and then silence is not reported
    // for each boss.
    if (!lines.IsNull() && !lines.Find(kind)) {
        tables.Report(boss, "ID", "settings/Configurations/BossLines.json has no " + kind + ", so he says nothing");
    }
}

}

void CheckFiles(ContentTables& tables)
{
    for (const auto& file : Files) CheckNamedFile(tables, file);
    CheckDrawings(tables);
    for (const auto& stage : tables.Rows("STG")) CheckSkies(tables, stage);
    for (const auto& row : tables.Rows("EMY")) {  // the strong form of an enemy wears the icon of the plain one
        std::string digits = row.Name().substr(3);
        // Only the first digit after the three letters changes: EMY8010001 looks for
        // enemy_icon_7010001, and so does EMY7010001.
        if (digits.starts_with('8')) digits[0] = '7';
        CheckFile(tables, row, "ID", "pictures/enemy_icon_" + digits + ".png");
    }
    const std::string speech = "settings/Configurations/BossLines";
    // Without the file the lines stay null, which CheckBoss takes as a sign to leave speech alone.
    const auto lines = tables.HasFile(speech + ".json")
                           ? Json::Parse(ReadFile(tables.Folder() + "/" + speech + ".json"), speech)["Bosses"]
                           : Json();
    for (const auto& row : tables.Rows("EMY")) {
        // Only a row with a BossEnemyID is a boss. Other enemies need neither a _UI template nor
        // lines.
        if (!IsNone(row.Text("BossEnemyID"))) CheckBoss(tables, row, lines);
    }
    for (const auto& row : tables.Rows("SEP")) {
        // The start of the name depends on another column, which a pattern in Files cannot
        // express. A BannerImage of 01 means eventPass_bnr_01 for an event pass and
        // shop_banner_recommend_01 for the others.
        const std::string start = row.Text("PassType") == "Event" ? "eventPass_bnr_" : "shop_banner_recommend_";
        CheckFile(tables, row, "BannerImage", "pictures/" + start + row.Text("BannerImage") + ".png");
    }
}

}
