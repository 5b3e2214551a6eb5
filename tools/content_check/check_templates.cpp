#include <algorithm>
#include <filesystem>

#include "engine/app/engine.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/object/template.h"
#include "tools/content_check/checks.h"
#include "tools/content_check/content_tables.h"

namespace Orvane {

namespace {

class TemplateCheck {
public:
    explicit TemplateCheck(ContentTables& tables)
        : _tables(tables),
          _engine({.content = tables.Folder()}),
          _former(SetLogSink([this](LogLevel, std::string_view message) { Note(message); }))
    {
    }
    ~TemplateCheck() { SetLogSink(_former); }

    void Run()
    {
        const auto root = _tables.Folder() + "/templates";
        for (const auto& file : AddressesIn(root)) CheckOpen(file, OpenReferencesOf(file));
        for (const auto& scene : AddressesIn(_tables.Folder() + "/scenes")) CheckScene(scene);
    }

private:
    static std::vector<std::string> AddressesIn(const std::string& folder)
    {
        std::vector<std::string> all;
        if (!std::filesystem::exists(folder)) return all;
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".json") continue;
            all.push_back(std::filesystem::relative(file.path(), folder).replace_extension());
        }
        std::ranges::sort(all);
        return all;
    }

    // What the engine says while it reads a template.
    void Note(std::string_view message)
    {
        const auto end = message.find(':');
        if (!message.starts_with("templates/") || end == message.npos) return;
        _tables.Report({.File = std::string(message.substr(0, end)), .Message = std::string(message.substr(end + 1))});
    }

    void Report(const std::string& file, const OpenReference& open, std::string message)
    {
        _tables.Report({.File = "templates/" + file,
                        .Row = open.owner->Self().Name(),
                        .Column = open.owner->Class().name + "." + std::string(open.field->name),
                        .Message = std::move(message)});
    }

    void CheckOpen(const std::string& file, const std::vector<OpenReference>& all)
    {
        for (const auto& open : all) {
            const auto& type = open.field->type();
            if (!type.sought)
                Report(file, open, "no " + TypeName(*type.info) + " has this name; null if that is meant");
        }
    }

    // The game's own classes may stand anywhere in the scene, but only once.
    void CheckScene(const std::string& scene)
    {
        const auto json = Json::Parse(ReadFile(_tables.Folder() + "/scenes/" + scene + ".json"), scene);
        std::vector<const Entity*> roots;
        for (const auto& address : json["templates"].Items()) roots.push_back(FindTemplate(address.AsString()));
        for (const auto& address : json["templates"].Items()) {
            for (const auto& open : OpenReferencesOf(address.AsString())) {
                const auto& type = open.field->type();
                if (!type.sought) continue;
                int count = 0;
                for (const auto* root : roots) count += root ? CountFitting(type, *root) : 0;
                if (count == 1) continue;
                Report(address.AsString(), open,
                       Format("the scene {0} has {1} {2} and not one", scene, count, TypeName(*type.info)));
            }
        }
    }

    static int CountFitting(const Type& type, const Entity& entity)
    {
        int count = 0;
        for (const auto& component : entity.Components()) count += type.fits(component.get());
        for (const auto* child : entity.Children()) count += CountFitting(type, *child);
        return count;
    }

    ContentTables& _tables;
    Engine _engine;
    LogSink _former;
};

}

void CheckTemplates(ContentTables& tables)
{
    if (std::filesystem::exists(tables.Folder() + "/templates")) TemplateCheck(tables).Run();
}

}
