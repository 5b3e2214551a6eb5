#include <algorithm>
#include <cmath>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/scenic.h"
#include "framework/names.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// A boss who has given in holds something out, and it ends in the hero's hand, on whatever lane he stands. With a color
// one sees the arm that brings it: then it is his own hand.
class HandOver final : public Scenic {
public:
    HandOver() { SortingOrder = 20; }  // before both of them

    void Draw(Scenery& scenery) override;

private:
    void OnShow() override { _age = 0; }
    void OnUpdate() override;

    Ref<Entity> Gift;
    float Seconds = 0.45f;  // on its way
    float Arch = 0;         // how high it flies
    Color Arm;
    float _age = 0;
};

FIELDS(HandOver, Gift, Seconds, Arch, Arm)

void HandOver::OnUpdate()
{
    _age += Time().delta;
    const auto mine = RunCoordinator::Instance().MyPlayer();
    if (!mine) return;
    const Vector3 from = Place().WorldPosition(), hero = mine->CurrentCharacter().Place().WorldPosition();
    const float side = hero.x > 0 ? -1.0f : 1.0f;  // of the road's middle
    const float share = Eased(Ease::OutCubic, Clamp01(_age / Seconds));
    const Vector3 hand = hero + Vector3{0.56f * side, 0.62f, -0.2f};
    Gift->place.SetWorldPosition(Lerp(from, hand, share) + Vector3{0, 4 * Arch * share * (1 - share), 0});
}

void HandOver::Draw(Scenery& scenery)
{
    if (Arm.a <= 0) return;
    constexpr int parts = 10;
    constexpr float thick = 0.42f, rim = 0.05f;
    constexpr engine::Color outline = engine::Color::FromBytes(0x22, 0x30, 0x4F);
    const Vector3 from = ShownAt(), to = ShownPlace(*Gift), elbow{to.x > 0 ? -0.55f : 0.55f, -0.2f, 0};
    Ink ink;
    for (const auto& [width, color] :
         {std::pair(thick + rim, outline), std::pair(thick - rim, Arm * scenery.Light().color)}) {
        Ink::Point points[parts + 1];
        for (int i = 0; i <= parts; ++i) {
            const float share = static_cast<float>(i) / parts;
            const auto spot = scenery.Eye()(Lerp(from, to, share) + elbow * (4 * share * (1 - share)));
            points[i] = {spot.at, width * spot.scale, color};
        }
        ink.Line(points);
    }
    ink.DrawTo(scenery.Paper());
}

}
