#include "engine/scenery/particle_renderer.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/skill_area.h"

namespace Orvane {

// What comes from a boss looks otherwise while he shows another attribute: it hangs on him, or he has thrown it.
class ElementPicture final : public BrindleBehaviour {
private:
    void OnEnable() override
    {
        const auto thrown = GetInParent<SkillArea>();
        const auto boss = thrown && thrown->Invoker() ? thrown->Invoker()->Get<BossCustomizableBehaviour>()
                                                      : GetInParent<BossCustomizableBehaviour>();
        const auto& picture = boss && boss->ShownAttribute() == Element ? Picture : Usual;
        if (const auto drawing = Get<WorldSprite>()) drawing->Picture = picture;
        if (const auto flying = Get<ParticleRenderer>()) flying->SetPictures({picture});
    }

    Models::Attributes Element = Models::Attributes::Nothing;
    std::string Picture, Usual;
};

FIELDS(ElementPicture, Element, Picture, Usual)

}
