/*
 * Starts the game at home on a copy of the content in which the rows of last_day.json are laid
 * over the tables, then lets a Walker try the menus named below and record what they show.
 */
#include <filesystem>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "tests/home/at_home.h"
#include "tests/menus/walker.h"

using engine::Json;

namespace {

// The project's tables, in which some rows begin or end today or are just over.
std::string ContentOfTheLastDay(const std::string& folder)
{
    const std::string file = "tests/menus/last_day.json";
    const auto tables = Json::Parse(engine::ReadFile(file), file);
    std::string content;
    for (const auto& [table, rows] : tables.Members()) {
        const auto path = "tables/" + table + ".asset.json";
        auto changed = Json::Parse(engine::ReadFile("content/" + path), path);
        for (auto& member : std::get<Json::Object>(changed.Raw())) {
            if (!member.second.IsList()) continue;
            for (auto& row : std::get<Json::List>(member.second.Raw())) {
                // Rows are matched by their ID, and only the fields named in last_day.json are
                // replaced; the others keep their values.
                for (const auto& [field, value] : rows[row["ID"].AsString()].Members()) row.Set(field, value);
            }
        }
        // The copy is made once, with the first table; later tables are written into the same
        // folder.
        if (content.empty()) content = ContentWith(folder, path, "");
        std::filesystem::remove(content + "/" + path);
        engine::WriteFile(content + "/" + path, changed.Text());
    }
    return content;
}

}

TEST_F(AtHome, IsToldOnTheLastDayOfManyThings)
{
    // The stage that the fixture has made ends here, before Start begins anew with the changed
    // content.
    stage.reset();
    Start(ContentOfTheLastDay(folder.path));
    ComeHome();
    Walker walker(stage->hand, "menus/last_day");
    walker.Look("home");
    walker.TryEverything({"Menu_Shop", "Menu_Gacha", "Menu_Mission", "Menu_SeasonPass", "Menu_Quest", "Menu_BossBattle",
                          "Menu_Challenge"});
}
