/*
 * Finds what the content still holds but no player can come to: kinds of attack, status and
 * effect, blocks of a course and spawned things. The search goes out from the quests to enemies,
 * their patterns and their skills, and gathers names in one set, which must be full before the
 * samples and the enums are held against it. Excuses are checked both ways. Courses are followed
 * apart from that, from stage to section to block to template, and the record of files read tells
 * what was reached.
 */
#include <algorithm>
#include <filesystem>

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "game/combat/state_types.h"
#include "game/data/skill_effect_types.h"
#include "tools/content_check/checks.h"
#include "tools/content_check/content_tables.h"
#include "tools/content_check/never_met.h"

// A fight is changed, and the last of a kind has gone from the game without anybody noticing. Here it is missed.

namespace Orvane {

namespace {

constexpr const char* Shelf = "Samples/Attacker.template";  // has an example of each attack

class MetCheck {
public:
    explicit MetCheck(ContentTables& tables) : _tables(tables) {}

    void Run()
    {
        // A row can be judged only when the table that names it has been read through, hence one
        // table after another: enemies give patterns, patterns give skills, skills give effects.
        std::set<std::string> patterns, skills;
        for (const auto& enemy : _tables.Rows("EMY")) {
            if (!IsMet(enemy)) continue;
            for (const auto& id : enemy.List("SkillPatterns")) patterns.insert(id);
            ReadTemplate(enemy.Text("TemplateID") + ".template", _met);
        }
        for (const auto& pattern : _tables.Rows("ESP")) {
            if (!patterns.contains(pattern.Name())) continue;
            for (const auto& id : pattern.List("SkillIDs")) skills.insert(id);
        }
        for (const auto& skill : _tables.Rows("ESK")) {
            if (skills.contains(skill.Name())) ReadEffects(skill);
        }
        // Rows of SKL count as met whoever has them; those of ESK need a pattern that leads to
        // them.
        for (const auto& skill : _tables.Rows("SKL")) ReadEffects(skill);

        // Kept apart from _met, or the samples would count as met merely by being read.
        std::set<std::string> attacks;
        ReadTemplate(Shelf, attacks);
        for (const auto& attack : attacks) Miss(attack);
        MissAll(NamesOf(Tag<BadStatusType>{}));
        MissAll(NamesOf(Tag<SkillEffectFactory::EffectType>{}));
        for (const auto& one : _met) {
            if (IsExcused(one)) Report(one, "is met again: it needs no excuse");
        }
        CheckCourses();
    }

private:
    // What stands on the courses of quests: each block, and each thing that is made for them.
    void CheckCourses()
    {
        // The kinds that gather in things are not looked at. Its address is what counts, as _read
        // files each path under it.
        std::set<std::string> sections, blocks, things;
        for (const auto& stage : _tables.Rows("STG")) {
            if (!_tables.Values("QST.StageID").contains(stage.Name())) continue;
            for (const auto& id : stage.List("SectionIDs")) sections.insert(id);
        }
        for (const auto& section : _tables.Rows("SCT")) {
            if (!sections.contains(section.Name())) continue;
            for (const auto& id : section.List("BlockIDs")) blocks.insert(id);
        }
        for (const auto& block : _tables.Rows("BLK")) {
            const bool isMet = blocks.contains(block.Name());
            if (!isMet && !IsExcused(block.Name())) _tables.Report(block, "ID", "no quest's journey comes to it");
            if (!isMet) continue;
            ReadTemplate(block.Text("Template") + ".template", things);
            for (const auto* column : block.Family("GenerateID*"))
                ReadTemplate(block.Text(*column) + ".template", things);
        }
        const std::string spawned = "templates/Run/Spawn";
        for (const auto& file : std::filesystem::directory_iterator(_tables.Folder() + "/" + spawned)) {
            // Must be spelled as ReadTemplate spells it: the address Run/Spawn/X.template and the
            // file X.template.json both give templates/Run/Spawn/X.template.json.
            const auto path = spawned + "/" + file.path().filename().string();
            if (!_read.contains({&things, path})) _tables.Report({.File = path, .Message = "it stands on no course"});
        }
    }

    // Dangers of the course are built as enemies, and no quest names them.
    bool IsMet(const TableRow& enemy)
    {
        const auto& id = enemy.Name();
        // Value01 of any section will do here, whatever its Conditions say.
        const bool isBoss =
            _tables.Values("QST.BossEnemyID").contains(id) || _tables.Values("SCT.Value01").contains(id);
        return isBoss || id.starts_with("EMY6") || std::ranges::any_of(_tables.Rows("QST"), [&](const auto& quest) {
                   return std::ranges::count(quest.List("Enemy"), id) > 0;
               });
    }

    void ReadEffects(const TableRow& skill)
    {
        for (const auto* column : skill.Family("EffectType*")) {
            const auto effect = skill.Text(*column);
            _met.insert(effect);
            if (effect != Name(SkillEffectFactory::EffectType::State_BadStatus)) continue;
            // Values stand under the same ending as their type: EffectType2 has its own in
            // EffectValue2. The second value names the status, so a shorter list adds none.
            const auto values = skill.List(Replace(column->name, "Type", "Value"));
            if (values.size() > 1) _met.insert(Name(Parse(values[1], BadStatusType::None)));
        }
    }

    // All kinds of components in it, and in whatever it names.
    void ReadTemplate(const std::string& address, std::set<std::string>& kinds)
    {
        const auto path = "templates/" + address + ".json";
        // The path is noted before the file is parsed, so templates that name each other come to
        // an end. An address without a file is passed over in silence.
        if (!_tables.HasFile(path) || !_read.emplace(&kinds, path).second) return;
        ReadObject(Json::Parse(ReadFile(_tables.Folder() + "/" + path), path), kinds);
    }
    void ReadObject(const Json& object, std::set<std::string>& kinds)
    {
        // A template is named either by a string with @ before it, which is cut off here, or by
        // the bare address under the key "template".
        if (object.IsString() && object.AsString().starts_with('@')) ReadTemplate(object.AsString().substr(1), kinds);
        if (object.IsList()) {
            for (const auto& one : object.Items()) ReadObject(one, kinds);
        }
        if (!object.IsObject()) return;
        for (const auto& [key, value] : object.Members()) {
            if (key == "template") ReadTemplate(value.AsString(), kinds);
            if (key == "$type") kinds.insert(value.AsString());
            if (key == "components") {
                for (const auto& [kind, fields] : value.Members()) kinds.insert(kind);
            }
            ReadObject(value, kinds);
        }
    }

    void MissAll(const EnumTable& names)
    {
        for (const auto& one : names.All()) {
            if (one.value != 0) Miss(std::string(one.name));
        }
    }
    void Miss(const std::string& what)
    {
        if (!_met.contains(what) && !IsExcused(what)) Report(what, "no player meets it any more");
    }
    void Report(std::string_view what, std::string message)
    {
        _tables.Report(
            {.File = "templates/" + std::string(Shelf), .Row = std::string(what), .Message = std::move(message)});
    }

    ContentTables& _tables;
    std::set<std::string> _met;
    // The gathering set is part of the key, so a template read for the enemies can be read again
    // for the samples or the courses. Such a set must live as long as its entries are asked for,
    // or another could take its address.
    std::set<std::pair<const void*, std::string>> _read;  // for whom
};

}

void CheckMet(ContentTables& tables)
{
    // Without quests few enemies would count as met, and nearly everything would be reported, so
    // content in part is left alone.
    const bool isWhole = !tables.Rows("QST").empty() && tables.HasFile("templates/" + std::string(Shelf) + ".json");
    if (isWhole) MetCheck(tables).Run();
}

}
