#include "engine/scenery/environment.h"
#include "engine/scenery/scenic.h"
#include "engine/ui/display.h"
#include "framework/names.h"
#include "game/run/backdrop.h"

namespace Orvane {

// Weather is somebody's mood: as long as it is there, the world has this light. It comes and goes gently, and whoever
// has changed the light since then is left alone.
class MoodLight final : public Scenic {
public:
    void MakeDrawings() const override
    {
        if (!Sky.empty()) PrepareSky(Sky, Display::Current().Size());
    }

private:
    struct Look {
        std::string sky;
        Color clouds, fog, sun;
        bool operator==(const Look&) const = default;
    };

    void OnShow() override
    {
        _before = Present();
        Apply({Sky.empty() ? _before.sky : Sky, Clouds, Fog, Sun});
        _given = Present();
    }
    void OnHide() override
    {
        if (Present() == _given) Apply(_before);
    }

    static Ref<DirectionalLight> SunOfScene()
    {
        const auto suns = World::Current().FindAll<DirectionalLight>(false);
        return suns.empty() ? nullptr : suns.front();
    }
    static Look Present()
    {
        const auto& scene = Environment::Current();
        const auto sun = SunOfScene();
        return {scene.Sky, scene.AmbientColor, scene.FogColor, sun ? sun->Color : Color::White};
    }
    static void Apply(const Look& look)
    {
        auto& scene = Environment::Current();
        scene.Sky = look.sky;
        scene.AmbientColor = look.clouds;
        scene.FogColor = look.fog;
        if (const auto sun = SunOfScene()) sun->Color = look.sun;
    }

    std::string Sky;  // of settings/Skies; none: as it is
    Color Sun{1, 1, 1, 1}, Fog{1, 1, 1, 1}, Clouds{1, 1, 1, 1};
    Look _before, _given;
};

FIELDS(MoodLight, Sky, Sun, Fog, Clouds)

}
