#include <utility>

#include "engine/scenery/world_figure.h"
#include "game/bosses/boss_customizable_behaviour.h"

namespace Orvane {

// One sees on a boss himself that he has taken on another attribute: as long as he shows it, he looks like this.
class ElementFigure final : public BrindleBehaviour {
private:
    void OnStart() override { _usual = Get<WorldFigure>()->Figure; }

    void OnUpdate() override
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const bool isElement = boss && boss->ShownAttribute() == Element;
        if (std::exchange(_isElement, isElement) != isElement) Get<WorldFigure>()->Figure = isElement ? Figure : _usual;
    }

    Models::Attributes Element = Models::Attributes::Nothing;
    std::string Figure, _usual;
    bool _isElement = false;
};

FIELDS(ElementFigure, Element, Figure)

}
