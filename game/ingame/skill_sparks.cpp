#include "game/ingame/skill_sparks.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/render/painter.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "engine/ui/display.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/ingame/my_player_info.h"
#include "game/ingame/skill_info.h"

namespace Orvane {

FIELDS(SkillSparks, BASE(Graphic), Ring, BossAngerGauge, Gain)

namespace {

constexpr float FlightTime = 0.45f;

}

void SkillSparks::OnStart()
{
    Own<SkillGifts>().OnGiven().Subscribe([this](const SkillGifts::Gift& gift) { Add(gift); }).AddTo(this);
}

void SkillSparks::Add(const SkillGifts::Gift& gift)
{
    const auto eye = CameraBrain::Main();
    if (!eye) return;
    const Vector3 at = eye->ToScreen(gift.From);
    _sparks.push_back({{at.x, at.y}, gift});
    if (const auto place = gift.Hero >= 0 ? Ring->PlaceOf(gift.Hero) : Ref<SkillInfo>()) place->Await(FlightTime);
}

Ref<Rectangle> SkillSparks::GoalOf(const SkillGifts::Gift& gift) const
{
    if (gift.Hero < 0) return BossAngerGauge;
    const auto place = Ring->PlaceOf(gift.Hero);
    return place ? place->Get<Rectangle>() : Ref<Rectangle>();
}

void SkillSparks::OnUpdate()
{
    constexpr float told = 1;
    for (auto& spark : _sparks) spark.age += Time().delta;
    std::erase_if(_sparks, [this](const Spark& spark) {
        if (spark.age < FlightTime) return false;
        if (spark.gift.Word.empty()) return true;
        Gain->SetText(spark.gift.Word);
        _told = told;
        return true;
    });
    _told -= Time().delta;
    Gain->Self().SetActive(_told > 0);
}

// With a tail of what it was a moment ago.
void SkillSparks::Draw(Painter& painter, const Rect& area)
{
    constexpr int tail = 6;
    constexpr float apart = 0.025f, large = 110, aside = 190;
    const float scale = Display::Current().PixelsPerUnit();
    for (const auto& spark : _sparks) {
        const auto goal = GoalOf(spark.gift);
        if (!goal) continue;
        const Vector2 from = spark.from / scale, to = goal->ToScreen({}) / scale;
        const Vector2 by{from.x + aside, (from.y + to.y) / 2};
        for (int i = tail; i >= 0; --i) {
            const float share = (spark.age - apart * static_cast<float>(i)) / FlightTime;
            if (share < 0) continue;
            const float way = share * share * (3 - 2 * share), left = 1 - way;
            const Vector2 at = from * (left * left) + by * (2 * left * way) + to * (way * way);
            const float size = large * (1 - 0.12f * static_cast<float>(i));
            painter.Picture("run/spark.svg", {area.x + at.x - size / 2, area.YMax() - at.y - size / 2, size, size});
        }
    }
}

}
