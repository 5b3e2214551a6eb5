#include "engine/app/engine.h"
#include "engine/scenery/environment.h"
#include "engine/scenery/scenic.h"
#include "engine/ui/display.h"
#include "framework/names.h"
#include "game/run/backdrop.h"

namespace Orvane {

namespace {

struct Look {
    std::string sky;
    Color clouds, fog, sun;
    bool tints = false;
    bool operator==(const Look&) const = default;
};

Ref<DirectionalLight> SunOfScene()
{
    const auto suns = World::Current().FindAll<DirectionalLight>(false);
    return suns.empty() ? nullptr : suns.front();
}

Look Present()
{
    const auto& scene = Environment::Current();
    const auto sun = SunOfScene();
    return {scene.Sky, scene.AmbientColor, scene.FogColor, sun ? sun->Color : Color::White};
}

void Apply(const Look& look)
{
    auto& scene = Environment::Current();
    scene.Sky = look.sky;
    scene.AmbientColor = look.clouds;
    scene.FogColor = look.fog;
    if (const auto sun = SunOfScene()) sun->Color = look.sun;
}

// All moods of this moment. The last that came is seen, and when none is left, the light that was there before.
struct Moods {
    std::vector<std::pair<const Component*, Look>> all;
    Look before, given;

    void Change(const Component* who, const Look* look)
    {
        if (all.empty() || !(Present() == given)) before = Present();  // somebody else has changed the light
        std::erase_if(all, [who](const auto& one) { return one.first == who; });
        if (look) all.emplace_back(who, *look);
        auto next = before;
        for (const auto& [each, mood] : all) {
            const auto light = [&mood](const Color& now, const Color& own) { return mood.tints ? now * own : own; };
            next = {mood.sky.empty() ? next.sky : mood.sky, light(next.clouds, mood.clouds), light(next.fog, mood.fog),
                    light(next.sun, mood.sun)};
        }
        Apply(next);
        given = Present();
    }
};

}

// Weather is somebody's mood: as long as it is there, the world has this light. It comes and goes gently.
class MoodLight final : public Scenic {
public:
    void MakeDrawings() const override
    {
        if (!Sky.empty()) PrepareSky(Sky, Display::Current().Size());
    }

private:
    void OnShow() override
    {
        const Look look{Sky, Clouds, Fog, Sun, Tints};
        Own<Moods>().Change(this, &look);
    }
    void OnHide() override { Own<Moods>().Change(this, nullptr); }

    std::string Sky;  // of settings/Skies; none: as it is
    Color Sun{1, 1, 1, 1}, Fog{1, 1, 1, 1}, Clouds{1, 1, 1, 1};
    bool Tints = false;  // what light there is, and doesn't replace it
};

FIELDS(MoodLight, Sky, Sun, Fog, Clouds, Tints)

}
