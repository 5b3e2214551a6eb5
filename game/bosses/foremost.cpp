#include "engine/scenery/scenery.h"
#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_sprite.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"

namespace Orvane {

// By what a figure tells what comes next: neither heroes nor shields may cover it. It is drawn once more before them,
// as a figure of which there is nothing else.
class Foremost final : public Scenic {
public:
    void DrawAbove(Scenery& scenery) override
    {
        const auto whole = Get<WorldFigure>();
        const auto boss = GetInParent<CustomizableBehaviour>();
        const bool tells =
            boss && boss->CurrentState().Value() != BehaviourState::Stun && !boss->EnemyController().IsDead();
        if (!tells || !whole->IsVisible || whole->Figure != Of) return;
        const FigurePose pose(Figure, whole->Motions().Name(), whole->Motions().Seconds(), whole->Slip);
        scenery.Figure(pose, whole->ShownAt(), whole->Height,
                       {.turn = whole->Turn,
                        .stretch = whole->Stretch,
                        .alpha = whole->Color.a,
                        .tint = whole->Color.WithAlpha(1),
                        .ownLight = whole->OwnLight});
    }

private:
    std::string Figure, Of;
};

FIELDS(Foremost, Figure, Of)

// The same for a picture that stands by itself: it lies before everything.
class ForemostPicture final : public Scenic {
public:
    ForemostPicture() { SortingOrder = 40; }
    void DrawAbove(Scenery& scenery) override { Get<WorldSprite>()->Draw(scenery); }
};

FIELDS(ForemostPicture)

}
