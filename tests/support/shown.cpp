/*
 * Turns values into Json by their type description, and tells in short lines how two such pictures
 * differ. Shown and its helpers walk records, maps, lists and pointers by calling each other until
 * they reach plain values. Compare walks two results side by side and uses Brief for the values it
 * names. Lists with IDs go to CompareLists, which calls Compare again for each pair and gathers
 * equal changes.
 */
#include "tests/support/shown.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/core/text.h"

using engine::Json, engine::Kind, engine::Type;

namespace {

Json ShownFields(const Type& type, const void* record)
{
    Json::Object fields;
    for (const auto& field : type.fields().All()) {
        fields.emplace_back(std::string(field.name), Shown(field.type(), field.In(record)));
    }
    return fields;
}

Json ShownMap(const Type& type, const void* map)
{
    struct Context {
        const Type& type;
        Json::Object members{};
    } context{type};
    // The callback captures nothing, so the key and element types and the result travel through
    // the context pointer.
    type.each(map, &context, [](void* c, const void* key, const void* element) {
        auto& [type, members] = *static_cast<Context*>(c);
        const auto name = Shown(type.key(), key);
        members.emplace_back(name.IsString() ? name.AsString() : name.Text(), Shown(type.element(), element));
    });
    return std::move(context.members);
}

Json ShownTarget(const Type& type, const void* pointer)
{
    std::string_view kind;
    const Type* actual = nullptr;
    const auto* target = type.target(pointer, &kind, &actual);
    // A null pointer becomes null, which Compare later tells as gone if an object was there.
    if (!target) return {};
    auto shown = ShownFields(*actual, target);
    if (!kind.empty()) shown.Set("$type", Json(std::string(kind)));
    return shown;
}

const Json* IDOf(const Json& value)
{
    const auto* id = value.Find("ID");
    return id && id->IsString() ? id : nullptr;
}

// Every item needs an ID, as the result of IDOf is dereferenced; Compare checks that before it
// calls CompareLists.
std::string OrderOf(const Json& list)
{
    std::string order;
    for (const auto& one : list.Items()) order += " " + IDOf(one)->AsString();
    return order;
}

// What changes in the same way for several is told once: "Missions.Login+Feed.Progress 1 > 0".
void CompareLists(const std::string& where, const Json& before, const Json& now,
                  const std::function<void(const std::string&)>& tell)
{
    // Only lists of equal length tell their order. From A, B to A, C this speaks too, besides B
    // gone and C new.
    if (before.Items().size() == now.Items().size() && OrderOf(before) != OrderOf(now)) {
        tell(where + " now are" + OrderOf(now));
    }
    const auto find = [](const Json& list, const Json& one) {
        return std::ranges::find_if(
            list.Items(), [&](const Json& other) { return IDOf(other)->AsString() == IDOf(one)->AsString(); });
    };
    for (const auto& one : before.Items()) {
        if (find(now, one) == now.Items().end()) tell(where + "." + IDOf(one)->AsString() + " is gone");
    }
    std::vector<std::pair<std::string, std::string>> changes;  // and who has changed so
    for (const auto& one : now.Items()) {
        const auto& id = IDOf(one)->AsString();
        const auto former = find(before, one);
        if (former == before.Items().end()) {
            tell(where + "." + id + " is new: " + Brief(one));
            continue;
        }
        // The empty place makes a change begin with its member, as in .Progress 1 > 2; ids that
        // share that text are joined, and the list's name and the ids are put in front at the end.
        Compare("", *former, one, [&](const std::string& change) {
            const auto same = std::ranges::find(changes, change, &std::pair<std::string, std::string>::first);
            if (same == changes.end()) {
                changes.emplace_back(change, id);
            } else {
                same->second += "+" + id;
            }
        });
    }
    for (const auto& [change, ids] : changes) tell(where + "." + ids + change);
}

}

Json Shown(const Type& type, const void* value)
{
    switch (type.kind) {
        case Kind::Record:
            return ShownFields(type, value);
        case Kind::Map:
            return ShownMap(type, value);
        case Kind::Pointer:
            return ShownTarget(type, value);
        case Kind::Optional:
            return type.count(value) ? Shown(type.element(), type.at(const_cast<void*>(value), 0)) : Json();
        case Kind::List: {
            Json::List items;
            for (std::size_t i = 0; i < type.count(value); ++i) {
                items.push_back(Shown(type.element(), type.at(const_cast<void*>(value), i)));
            }
            return items;
        }
        case Kind::Enum:
            if (const auto* names = type.names()) {
                const auto* member = names->Find(*static_cast<const std::int32_t*>(value));
                if (member) return Json(std::string(member->name));
            }
            // A number without a name is shown as the plain value.
            [[fallthrough]];
        default: {
            std::string text;
            // Plain values go through text, so they look just as WriteJson writes them.
            WriteJson(text, type, value);
            return Json::Parse(text);
        }
    }
}

std::string Brief(const Json& value)
{
    if (value.IsString()) {
        // The first day of the calendar counts as an unset date.
        return value.AsString().starts_with("0001-01-01") ? "" : engine::Replace(value.AsString(), "\n", " / ");
    }
    if (value.IsList()) {
        std::string text;
        for (const auto& item : value.Items()) {
            const auto one = Brief(item);
            // An empty item keeps its place as a dash: 3, 0, 5 becomes [3, -, 5].
            text += (text.empty() ? "" : ", ") + (one.empty() ? "-" : one);
        }
        return text.empty() ? "" : "[" + text + "]";
    }
    if (value.IsObject()) {
        std::string text;
        for (const auto& [name, member] : value.Members()) {
            const auto one = Brief(member);
            // Members without a value drop out: Level 3 with Coins 0 becomes {Level 3}, and an
            // object with none left becomes empty.
            if (!one.empty()) text += (text.empty() ? "" : ", ") + name + " " + one;
        }
        return text.empty() ? "" : "{" + text + "}";
    }
    const auto text = value.Text();
    return text == "0" || text == "false" || text == "null" || text == "0.0" ? "" : text;
}

void Compare(const std::string& where, const Json& before, const Json& now,
             const std::function<void(const std::string&)>& tell)
{
    if (before.Text() == now.Text()) return;
    if (before.IsObject() && now.IsNull()) return tell(where + " is gone");
    // An empty list passes too, so one that gains its first item has that item told as new instead
    // of being printed whole.
    const auto haveIDs = [](const Json& list) { return list.IsList() && std::ranges::all_of(list.Items(), IDOf); };
    if (haveIDs(before) && haveIDs(now)) return CompareLists(where, before, now, tell);
    if (before.IsObject() && now.IsObject()) {
        for (const auto& [name, value] : before.Members()) {
            if (!now.Find(name)) tell(where + "." + name + " is gone");
        }
        for (const auto& [name, value] : now.Members()) Compare(where + "." + name, before[name], value, tell);
        return;
    }
    const auto text = [](const Json& value) {
        const auto brief = Brief(value);
        return brief.empty() ? "-" : brief;
    };
    // A change from 0 to 5 reads - > 5, as Brief yields nothing for 0.
    tell(where + " " + text(before) + " > " + text(now));
}
