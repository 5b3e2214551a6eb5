/*
 * Gets an object from TemplateFactory::Unique for each listed template when the component is
 * created; the relation loader also remembers these objects and destroys them when it is destroyed
 * itself.
 */
#include "framework/app/object_lives.h"

#include "framework/assets/template_factory.h"

namespace Brindle::Host {

FIELDS(DestroyOnStart)
FIELDS(DontDestroyOnLoad)
FIELDS(UniqueObjectLoader, Objects)
FIELDS(UniqueRelationObjectLoader, Templates)

void UniqueObjectLoader::OnCreate()
{
    for (const auto& original : Objects) TemplateFactory::Unique(*original);
}

void UniqueRelationObjectLoader::OnCreate()
{
    for (const auto& original : Templates) Objects.push_back(&TemplateFactory::Unique(*original));
}

void UniqueRelationObjectLoader::OnDestroy()
{
    for (const auto& object : Objects) {
        if (object) object->Destroy();
    }
}

}
