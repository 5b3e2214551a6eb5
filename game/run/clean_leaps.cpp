#include "game/run/clean_leaps.h"

#include "engine/object/entity.h"

namespace Orvane {

namespace {

void ListParts(const Entity& entity, std::string& list)
{
    for (const auto& part : entity.Children()) {
        list += part->Name() + ' ';
        ListParts(*part, list);
    }
}

// Where it stands, and of what parts: an attack may come in several copies, as each turn of a rope.
std::string KindOf(const Entity& mark)
{
    const auto* attack = mark.Parent();
    if (!attack) return {};
    std::string kind;
    for (const auto* at = attack->Parent(); at; at = at->Parent()) kind += at->Name() + '/';
    ListParts(*attack, kind);
    return kind;
}

}

bool CleanLeaps::IsKnown(const Entity& mark) const { return _known.contains(KindOf(mark)); }

void CleanLeaps::Add(const Entity& mark) { _known.insert(KindOf(mark)); }
void CleanLeaps::Forget(const Entity& mark) { _known.erase(KindOf(mark)); }

}
