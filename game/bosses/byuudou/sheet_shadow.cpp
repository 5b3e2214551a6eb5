/*
 * Lays a shadow with wavy hems over the warning area of the attack it belongs to. OnShow notes the
 * game time, and DrawMark measures from it how far the shadow has grown, so showing it again
 * starts the growth anew. Outline turns a rectangle on the ground into drawable points, once for
 * the full extent and once for the grown part; both are filled, and the full one is edged.
 */
#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/run/warning_area.h"

namespace Orvane {

// Something will come down on the ground that is red next, and on nothing else: its shadow lies there and grows until
// then.
class SheetShadow final : public Scenic {
public:
    void DrawMark(Scenery& scenery) override
    {
        const auto attack = GetInParent<MarkedAttack>();
        const auto ground = attack ? attack->Self().GetInChildren<WarningArea>() : Ref<WarningArea>();
        if (!ground) return;
        const Vector3 start = ground->Place().WorldPosition();
        // Ground nearer than SeenFrom is cut off, and the middle and depth below come from what
        // remains.
        const float near = std::max(start.z, WarningArea::SeenFrom()), far = start.z + ground->Length;
        const float share = Clamp01(static_cast<float>(Time().game - _since) / GrowTime);
        const float half = ground->Width / 2 - Rim;
        const Vector3 middle{start.x, 0, (near + far) / 2};
        const auto outline = Outline(scenery, middle, half, (far - near) / 2 - Rim);
        // With a GrowTime of 1.1 it is 0.35 at first, 0.675 after 0.55 seconds, and stays 1 once
        // the time is up.
        const float inside = Lerp(Least, 1, share);
        const auto grown = Outline(scenery, middle, inside * half, inside * ((far - near) / 2 - Rim));
        auto& ink = scenery.Marks();
        for (const auto& [edge, alpha] : {std::pair(&outline, 0.28f), std::pair(&grown, 0.42f)}) {
            std::vector<Vector2> area;
            for (const auto& point : *edge) area.push_back(point.at);
            ink.Area(area, Tint.WithAlpha(alpha));
        }
        ink.Line(outline, true);
    }

private:
    void OnShow() override { _since = Time().game; }

    // Its far and its near hem wave.
    std::vector<Ink::Point> Outline(const Scenery& scenery, const Vector3& middle, float half, float deep) const
    {
        constexpr int parts = 16;
        constexpr float wave = 0.13f, waves = 2.5f, thick = 0.13f;
        std::vector<Ink::Point> points;
        for (const int end : {1, -1}) {
            for (int i = 0; i <= parts; ++i) {
                // With end 1 this runs from -1 to 1, with end -1 back again, so both hems join
                // into one loop.
                const float along = static_cast<float>(i) / parts, across = static_cast<float>(end) * (2 * along - 1);
                const float hem = wave * std::sin(2 * std::numbers::pi_v<float> * waves * along);
                const auto spot =
                    scenery.SpotOnGround(middle.x + half * across, middle.z + static_cast<float>(end) * deep + hem);
                if (spot) points.push_back({spot->at, thick * spot->scale, Tint});
            }
        }
        return points;
    }

    static constexpr float Rim = 0.08f, Least = 0.35f;

    float GrowTime = 1.1f;
    Color Tint = Color::FromBytes(0x16, 0x20, 0x4A);
    double _since = 0;
};

FIELDS(SheetShadow, GrowTime, Tint, SortingOrder)

}
