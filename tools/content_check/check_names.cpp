/*
 * Holds the names of sounds and menus against their uses, in both directions. For each of the two
 * it first gathers what exists, from the sound sheets or the templates of the scene Home, then
 * goes through content and the game's code, reports names that lead nowhere and collects those
 * that are used. What is left over is reported last, so every source of uses must have been read
 * by then. Code is searched as text with regular expressions, not parsed.
 */
#include <filesystem>
#include <regex>
#include <set>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "tools/content_check/checks.h"
#include "tools/content_check/content_tables.h"
#include "tools/content_check/never_met.h"

// Sounds and menus are called by their names alone, in content and in code. A wrong one is silent, or a button that
// does nothing; one that nobody calls has been forgotten.

namespace Orvane {

namespace {

using Names = std::set<std::string>;
using std::filesystem::path;

std::vector<path> FilesIn(const path& folder, std::string_view ending)
{
    // A folder that isn't there gives no files rather than an exception. Sorting makes the reports
    // come in the same order each time, which the directory iterator does not promise.
    std::vector<path> files;
    if (!std::filesystem::exists(folder)) return files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.path().extension() == ending) files.push_back(file.path());
    }
    std::ranges::sort(files);
    return files;
}

Json Read(const path& file) { return Json::Parse(ReadFile(file), file.string()); }

// Each value with the name that it stands under, alone or in a list.
template<class F> void Visit(const Json& json, const std::string& name, const F& visit)
{
    // Items of a list keep the name of the list, members take their own key. Visitors are called
    // for lists and objects too, not only for plain values, and must cope with them.
    visit(name, json);
    for (const auto& item : json.Items()) Visit(item, name, visit);
    for (const auto& [key, value] : json.Members()) Visit(value, key, visit);
}

// ---- Sounds

using Pieces = std::vector<std::vector<std::string>>;  // each by all of its names

Pieces SoundsIn(const path& folder)
{
    Pieces sounds;
    for (const auto& file : FilesIn(folder, ".json")) {
        const auto sheet = Read(file);
        for (const auto& [names, piece] : sheet["sounds"].Members()) sounds.push_back(Split(names, " ", true));
        for (const auto& [speaker, voice] : sheet["speakers"].Members()) {
            // A speaker has the lines that all share and those of their own. Speaker "a" with the
            // line "b" gives the sound "voice_a_b".
            for (const auto* lines : {&sheet["lines"], &voice["lines"]}) {
                for (const auto& [line, notes] : lines->Members()) sounds.push_back({"voice_" + speaker + "_" + line});
            }
        }
    }
    return sounds;
}

bool IsSound(std::string_view text)
{
    // Decides only what is reported as missing. A sound with another beginning still counts as
    // played when its name is found in content.
    return text.starts_with("se_") || text.starts_with("voice_") || text.starts_with("bgm_");
}

// Code names a sound, or how several begin: `PlaySFX("se_character_special_move_" + number)`. Lists of beginnings only
// say what is loaded.
void ListenToCode(const path& folder, const Names& sounds, Names& played)
{
    // The first group is the name, the second a comma or closing brace behind it, which marks an
    // entry in a list.
    static const std::regex named(R"re("((?:se|SE|voice|bgm|jingle)_\w+)"(\s*[,}])?)re");
    for (const auto& file : FilesIn(folder, ".cpp")) {
        const auto code = ReadFile(file);
        for (std::sregex_iterator found(code.begin(), code.end(), named), end; found != end; ++found) {
            const auto name = (*found)[1].str();
            if (sounds.contains(name)) played.insert(name);
            // A full name has been dealt with, and an unknown one in a list is no use of a sound.
            // Anything else is taken as a beginning: "se_hit_" + number plays se_hit_1, se_hit_2
            // and whatever else begins so.
            if (sounds.contains(name) || (*found)[2].matched) continue;
            for (const auto& sound : sounds) {
                if (sound.starts_with(name)) played.insert(sound);
            }
        }
    }
}

void MissSounds(ContentTables& tables, const Pieces& pieces, const Names& played)
{
    for (const auto& names : pieces) {
        // One name played or excused is enough for a piece with several. Otherwise it is reported
        // once, under its first name.
        const auto isPlayed = [&](const std::string& name) { return played.contains(name) || IsExcused(name); };
        if (std::ranges::any_of(names, isPlayed)) continue;
        tables.Report({.File = "sounds", .Row = names.front(), .Message = "nobody plays it"});
    }
}

void CheckSounds(ContentTables& tables)
{
    const auto pieces = SoundsIn(tables.Folder() + "/sounds");
    if (pieces.empty()) return;
    Names sounds, played;
    for (const auto& names : pieces) sounds.insert(names.begin(), names.end());
    // Does two things: it notes a known sound as played and tells whether the text is a sound that
    // doesn't exist. It has to be called for every text, even where no report is expected, or
    // MissSounds would complain of sounds that content plays.
    const auto isMissing = [&](const std::string& text) {
        if (sounds.contains(text)) played.insert(text);
        return IsSound(text) && !sounds.contains(text);
    };
    for (const char* folder : {"animations", "settings", "templates"}) {
        for (const auto& file : FilesIn(path(tables.Folder()) / folder, ".json")) {
            Visit(Read(file), "", [&](const std::string& name, const Json& value) {
                if (!isMissing(value.AsString())) return;
                tables.Report({.File = std::filesystem::relative(file, tables.Folder()),
                               .Column = name,
                               .Message = "there is no sound " + value.AsString()});
            });
        }
    }
    for (const auto* row : tables.AllRows()) {
        for (const auto& column : row->Columns()) {
            const auto text = column.type().kind == Kind::String ? row->Text(column) : std::string();
            if (isMissing(text)) tables.Report(*row, column.name, "there is no sound " + text);
        }
    }
    const auto game = path(tables.Folder()) / "../game";
    // Without the code beside the content nobody can say what is never played, so only the missing
    // sounds are reported.
    if (!std::filesystem::exists(game)) return;
    ListenToCode(game, sounds, played);
    MissSounds(tables, pieces, played);
}

// ---- Menus

Names MenusOfHome(const std::string& content)
{
    constexpr std::string_view beginning = "Menu_";
    Names menus;
    const auto home = Read(content + "/scenes/Home.json");
    for (const auto& address : home["templates"].Items()) {
        const auto file = content + "/templates/" + address.AsString() + ".json";
        const auto name = FileExists(file) ? Read(file)["name"].AsString() : std::string();
        // The name inside the template decides, not its address: "Menu_Mail" is opened as "Mail".
        if (name.starts_with(beginning)) menus.insert(name.substr(beginning.size()));
    }
    return menus;
}

// Code names the menu where it opens it: `Open("Mail")`, or `{SceneType::Mission, "Mission"`.
Names CheckCode(ContentTables& tables, const Names& menus)  // those that it opens
{
    // The word boundary keeps out longer names, such as Reopen("Mail"). Only one of the last two
    // groups can match, so joining them below gives the name whichever form was found.
    static const std::regex opened(
        R"re((::)?\b(?:[Oo]pen|Transition|BackTransitionTo)\("(\w+)"|SceneType::\w+, "(\w+)")re");
    const auto root = path(tables.Folder()) / "..";
    Names open;
    for (const auto& file : FilesIn(root / "game", ".cpp")) {
        const auto code = ReadFile(file);
        for (std::sregex_iterator found(code.begin(), code.end(), opened), end; found != end; ++found) {
            // With :: before the call the name is that of a scene, which needs a file of its own
            // and does not count as an opened menu.
            const bool isScene = (*found)[1].matched;  // SceneTransitionController::Transition("Title")
            const auto name = (*found)[2].str() + (*found)[3].str();
            if (!isScene) open.insert(name);
            if (isScene ? tables.HasFile("scenes/" + name + ".json") : menus.contains(name)) continue;
            tables.Report({.File = std::filesystem::relative(file, root),
                           .Message = Format("there is no {0} \"{1}\"", isScene ? "scene" : "menu", name)});
        }
    }
    return open;
}

void CheckMenus(ContentTables& tables)
{
    if (!tables.HasFile("scenes/Home.json")) return;
    const auto menus = MenusOfHome(tables.Folder());
    Names open;
    for (const auto& file : FilesIn(tables.Folder() + "/templates", ".json")) {
        Visit(Read(file), "", [&](const std::string& name, const Json& value) {
            // Buttons are known by the key MenuEntrance; one without a Menu is passed over.
            const auto* menu = name == "MenuEntrance" ? value.Find("Menu") : nullptr;
            if (menu) open.insert(menu->AsString());
            if (!menu || menus.contains(menu->AsString())) return;
            tables.Report({.File = std::filesystem::relative(file, tables.Folder()),
                           .Column = "MenuEntrance.Menu",
                           .Message = "the scene Home has no \"Menu_" + menu->AsString() + "\""});
        });
    }
    // Must come before the loop, since a menu may be opened by code alone.
    open.merge(CheckCode(tables, menus));
    for (const auto& menu : menus) {
        if (!open.contains(menu))
            tables.Report({.File = "scenes/Home.json", .Row = menu, .Message = "no button opens it"});
    }
}

}

void CheckNames(ContentTables& tables)
{
    CheckSounds(tables);
    CheckMenus(tables);
}

}
