#include "framework/assets/template_factory.h"

#include "engine/rx/run_to_end.h"

namespace Brindle::Host::TemplateFactory {

Entity& Clone(const Entity& original, const Placing& placing)
{
    auto& copy = World::Current().Clone(original, placing.worldPositionStays ? nullptr : placing.parent);
    if (placing.worldPositionStays && placing.parent) copy.SetParent(placing.parent);
    if (placing.name) copy.SetName(*placing.name);
    copy.SetActive(placing.active);
    return copy;
}

Entity& Clone(const std::string& path, const Placing& placing)
{
    const auto* original = FindTemplate(path);
    if (!original) throw ArgumentException("there is no template \"" + path + "\"");
    return Clone(*original, placing);
}

Stream<Ref<Entity>> CloneAsync(const std::string& address, const Placing& placing)
{
    const Ref<Entity> parent(placing.parent);
    return RunToEnd(LoadAsset<Entity>(address))
        .FlatMap([placing, parent](const Asset<Entity>& original) -> Stream<Ref<Entity>> {
            if (parent.IsSet() && !parent) return {};  // nobody needs it any more
            return Return(Ref<Entity>(&Clone(*original, placing)));
        });
}

Entity& Unique(const Entity& original, const Placing& placing)
{
    const auto living = World::Current().FindByName(placing.name.value_or(original.Name()));
    return living ? *living : Clone(original, placing);
}

}
