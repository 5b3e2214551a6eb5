/*
 * Loads each template through the real engine and reports what the engine complains of, fields
 * left open that look like slips, and names of ground and verge settings without a file.
 * Complaints arrive through the log, which is redirected while the check lives. Scenes are then
 * looked at as a whole, since a dialog sought by one template may stand in another, and having two
 * is as bad as having none. The raw JSON is read beside the loaded entities, for values that have
 * to be compared with files.
 */
#include <algorithm>
#include <filesystem>

#include "engine/app/engine.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/object/open_references.h"
#include "engine/object/template.h"
#include "game/ui/dialog_base.h"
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
    // Runs before the members are destroyed, so nothing the engine logs while closing reaches a
    // half-destroyed object.
    ~TemplateCheck() { SetLogSink(_former); }

    void Run()
    {
        const auto root = _tables.Folder() + "/templates";
        for (const auto& file : AddressesIn(root)) {
            // Asking for the open references also makes the engine read the template, and that is
            // when Note hears of its faults.
            CheckOpen(file, OpenReferencesOf(file));
            CheckLooks(file, Json::Parse(ReadFile(root + "/" + file + ".json"), file));
        }
        for (const auto& scene : AddressesIn(_tables.Folder() + "/scenes")) CheckScene(scene);
    }

private:
    static std::vector<std::string> AddressesIn(const std::string& folder)
    {
        std::vector<std::string> all;
        if (!std::filesystem::exists(folder)) return all;
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".json") continue;
            // Only the last ending goes: Run/X.template.json becomes Run/X.template, the form in
            // which the engine is asked for it.
            all.push_back(std::filesystem::relative(file.path(), folder).replace_extension());
        }
        std::ranges::sort(all);
        return all;
    }

    // What the engine says while it reads a template.
    void Note(std::string_view message)
    {
        // What stands before the first colon is taken as the file, the rest as the message. Lines
        // about anything but templates are dropped.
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

    // Many fields may be open. One is a slip when an object that would fit has nearly its name, or when nothing is
    // heard without it.
    void CheckOpen(const std::string& file, const std::vector<OpenReference>& all)
    {
        for (const auto& open : all) {
            if (open.owner->Class().name == "Orvane::ParticleSFXPlayer")
                Report(file, open, "it is silent without particles");
            // The search starts with the children of the owner, so its own object is never offered
            // as the one that was meant.
            const auto name = NearlyNamed(open, open.owner->Self());
            if (!name.empty()) Report(file, open, "\"" + name + "\" has another name");
        }
    }

    // A course names what its ground is painted with and what grows beside it.
    void CheckLooks(const std::string& file, const Json& object)
    {
        static constexpr struct {
            const char *component, *field, *folder;
        } looks[] = {{"Ground", "Paint", "settings/Grounds/"}, {"Verge", "Kind", "settings/Verges/"}};
        const auto* components = object.Find("components");
        for (const auto& look : looks) {
            const auto* component = components ? components->Find(look.component) : nullptr;
            const auto* name = component ? component->Find(look.field) : nullptr;
            if (!name) continue;
            const auto path = look.folder + name->AsString() + ".json";
            // An absent component or field was passed over above; a name that is given must have
            // its file.
            if (_tables.HasFile(path)) continue;
            _tables.Report({.File = "templates/" + file,
                            .Column = std::string(look.component) + "." + look.field,
                            .Message = "there is no " + path});
        }
        const auto* children = object.Find("children");
        if (!children) return;
        for (const auto& child : children->Items()) CheckLooks(file, child);
    }

    static std::string NearlyNamed(const OpenReference& open, const Entity& above)
    {
        for (const auto* child : above.Children()) {
            const auto& fields = open.owner->Class().fields();
            // An object that bears the name of another field belongs to that one. With fields
            // _button1 and _button2, the object button1 is one letter from _button2 and would
            // otherwise be reported as its misspelling.
            const bool isOwn = fields.Find(child->Name()) || fields.Find("_" + child->Name());
            if (!isOwn && AreNearlyEqual(open.field->name, child->Name()) && Fits(open.field->type(), *child)) {
                return child->Name();
            }
            // Goes on below a child that didn't fit, depth first; the first match is the one
            // reported.
            if (const auto deeper = NearlyNamed(open, *child); !deeper.empty()) return deeper;
        }
        return "";
    }

    // But for one letter that is missing, too much or another one, and for capitals.
    static bool AreNearlyEqual(std::string_view field, std::string_view object)
    {
        while (field.starts_with('_')) field.remove_prefix(1);
        const auto a = ToLower(field), b = ToLower(object);
        // Under five letters too many names are one letter apart. One is added rather than
        // subtracted because sizes are unsigned.
        if (a.size() < 5 || a.size() + 1 < b.size() || b.size() + 1 < a.size()) return false;
        const auto start = std::ranges::mismatch(a, b);
        const std::string_view restA(start.in1, a.end()), restB(start.in2, b.end());
        // One name is used up: they are equal, or the other has a single letter more at its end,
        // as the sizes differ by one at most.
        if (restA.empty() || restB.empty()) return true;
        if (a.size() == b.size()) return restA.substr(1) == restB.substr(1);
        // The odd letter of the longer name is skipped and the rest must agree: closebutton and
        // closebuton part at "ton" and "on", and without its first letter "ton" is "on". Two
        // letters that changed places count as two differences and don't pass.
        return a.size() < b.size() ? restA == restB.substr(1) : restA.substr(1) == restB;
    }

    static bool Fits(const Type& type, const Entity& entity)
    {
        return std::ranges::any_of(entity.Components(), [&](const auto& one) { return type.fits(one.get()); });
    }

    // A dialog may stand anywhere in the scene, but only once.
    void CheckScene(const std::string& scene)
    {
        const auto json = Json::Parse(ReadFile(_tables.Folder() + "/scenes/" + scene + ".json"), scene);
        // All roots are gathered before anything is counted, for the dialog may stand in a
        // template further down the list. One listed twice counts twice.
        std::vector<const Entity*> roots;
        for (const auto& address : json["templates"].Items()) {
            if (const auto* root = FindTemplate(address.AsString())) roots.push_back(root);
        }
        for (const auto& address : json["templates"].Items()) {
            for (const auto& open : OpenReferencesOf(address.AsString())) {
                int count = 0;
                for (const auto* root : roots) count += CountDialogs(open.field->type(), *root);
                // None at all is no slip here, as many fields may stay open; only a choice between
                // several is reported.
                if (count < 2) continue;
                Report(address.AsString(), open,
                       Format("the scene {0} has {1} of them, so it gets none", scene, count));
            }
        }
    }

    static int CountDialogs(const Type& type, const Entity& entity)
    {
        int count = 0;
        for (const auto& component : entity.Components()) {
            // Counts only for types marked as sought, and only components that are dialogs and
            // also fit the field.
            count += type.sought && dynamic_cast<DialogBase*>(component.get()) && type.fits(component.get());
        }
        for (const auto* child : entity.Children()) count += CountDialogs(type, *child);
        return count;
    }

    ContentTables& _tables;
    Engine _engine;
    // Declared after _engine, as members are initialized in this order and the engine has to come
    // first.
    LogSink _former;
};

}

void CheckTemplates(ContentTables& tables)
{
    // The check lives only for this statement, so the former log sink is back when it ends, even
    // by an exception.
    if (std::filesystem::exists(tables.Folder() + "/templates")) TemplateCheck(tables).Run();
}

}
