#include "engine/object/world.h"
#include "engine/render/painter.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/world_figure.h"
#include "engine/scenery/world_sprite.h"
#include "engine/ui/display.h"
#include "engine/ui/graphic.h"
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
        if (!tells || !IsThere()) return;
        scenery.Figure(Pose(), whole->ShownAt(), whole->Height,
                       {.turn = whole->Turn,
                        .stretch = whole->Stretch,
                        .alpha = whole->Color.a,
                        .tint = whole->Color.WithAlpha(1),
                        .ownLight = whole->OwnLight});
    }

    // Right on the screen, as large as it stands in the world.
    void Shine(Painter& painter, const Rect& screen) const
    {
        const auto whole = Get<WorldFigure>();
        const auto eye = CameraBrain::Main();
        if (!eye || !IsThere()) return;
        const Vector3 at = whole->ShownAt(), foot = eye->ToScreen(at);
        const float pixels = Display::Current().PixelsPerUnit();
        const float scale = (eye->ToScreen(at + Vector3{1, 0, 0}).x - foot.x) / pixels / Scenery::PerUnit;
        if (foot.z <= 0 || scale <= 0) return;
        const auto scope = painter.Keep();
        painter.Move({screen.x + foot.x / pixels, screen.YMax() - foot.y / pixels});
        painter.Turn(whole->Turn);
        painter.Scale(whole->Stretch * scale);
        painter.Shrink(scale);
        painter.Figure(Pose(), {}, whole->Height * Scenery::PerUnit);
    }

private:
    bool IsThere() const { return Get<WorldFigure>()->IsVisible && Get<WorldFigure>()->Figure == Of; }

    FigurePose Pose() const
    {
        const auto whole = Get<WorldFigure>();
        return {Figure, whole->Motions().Name(), whole->Motions().Seconds(), whole->Slip};
    }

    std::string Figure, Of;
};

FIELDS(Foremost, Figure, Of)

// While a rush counts taps it is dusk, and what tells of a boss's leaps at other times shines through that.
class ShinesThrough final : public Graphic {
public:
    ShinesThrough() { _touch = false; }

    void Draw(Painter& painter, const Rect& area) override
    {
        for (const auto& light : World::Current().FindAll<Foremost>(false)) light->Shine(painter, area);
    }
};

FIELDS(ShinesThrough)

// The same for a picture that stands by itself: it lies before everything.
class ForemostPicture final : public Scenic {
public:
    ForemostPicture() { SortingOrder = 40; }
    void DrawAbove(Scenery& scenery) override { Get<WorldSprite>()->Draw(scenery); }
};

FIELDS(ForemostPicture)

}
