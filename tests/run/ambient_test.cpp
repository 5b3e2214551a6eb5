/*
 * Checks when a run's ambient sound and the sound of a particle effect are heard. The fixture
 * writes two templates into the content folder, and the tests bring them to life by name. The
 * windmill needs a run to sound, the fountain splashes once in each round of its particles, and
 * both keep silent while the boss is announced.
 */
#include "engine/animation/particle_system.h"
#include "engine/object/template.h"
#include "game/run/particle_sfx_player.h"
#include "game/run/run_coordinator.h"
#include "game/run/stage_ambient_sfx_player.h"
#include "tests/sound/sounds.h"

using namespace Orvane;

namespace {

struct Ambience : SoundStage {
    Ambience()
    {
        engine::CreateFolder(content.path + "/templates");
        engine::WriteFile(content.path + "/templates/windmill.json",
                          R"({"components": {"StageAmbientSFXPlayer": {"SFXFileName": "se_wind", "IsStop": true}}})");
        engine::WriteFile(content.path + "/templates/fountain.json",
                          R"({"components": {"ParticleSFXPlayer": {"SFXFileName": "se_splash", "DelayTime": 0.5},
                                             "ParticleSystem": {"Duration": 2, "Loop": true}}})");
        Have("se_wind", 0.5f);
        Have("se_splash", 0.1f);
    }
    // Counts the changes from silent to playing, with 60 frames to a second. A splash already
    // sounding at the start is left out, and one that starts again without a silent frame in
    // between is not counted anew.
    int SplashesWithin(std::chrono::duration<double> time)
    {
        int count = 0;
        bool before = sounds.IsPlayingSFX("se_splash");
        for (double left = time.count(); left > 0; left -= 1.0 / 60) {
            stage.Frame();
            const bool now = sounds.IsPlayingSFX("se_splash");
            count += now && !before;
            before = now;
        }
        return count;
    }
};

}

TEST_F(Ambience, BelongsToTheRunAndComesBackAfterTheBossWasAnnounced)
{
    engine::Instantiate("windmill");
    stage.Pass(100ms);
    EXPECT_FALSE(sounds.IsPlayingSFX());

    stage.World().LoadScene("InGame", LoadMode::Single, [] {});
    auto& run = RunCoordinator::Instance();
    Have("se_wind", 0.5f);
    auto& first = engine::Instantiate("windmill");
    auto& second = engine::Instantiate("windmill");
    stage.Pass(1s);
    EXPECT_NEAR(Loudness(), 1, 0.01f);
    // Both windmills share one sound, which goes on as long as one of them is active.
    first.SetActive(false);
    EXPECT_TRUE(sounds.IsPlayingSFX("se_wind"));

    run.OnShowBossStartUI();
    sounds.FadeOut(0.1f);
    stage.Pass(1s);
    EXPECT_FALSE(sounds.IsPlayingSFX());
    run.OffShowBossStartUI();
    EXPECT_TRUE(sounds.IsPlayingSFX("se_wind"));

    second.Destroy();
    stage.Frame();
    EXPECT_FALSE(sounds.IsPlayingSFX());
}

TEST_F(Ambience, AnEffectSoundsOncePerRound)
{
    auto& run = RunCoordinator::Instance();
    auto& fountain = engine::Instantiate("fountain");
    // A delay of 0.5 in rounds of 2 seconds puts splashes at 0.5, 2.5 and 4.5: none by 0.4, one by
    // 1.9, two more by 5.9.
    EXPECT_EQ(SplashesWithin(400ms), 0);
    EXPECT_EQ(SplashesWithin(1500ms), 1);
    EXPECT_EQ(SplashesWithin(4s), 2);

    run.OnShowBossStartUI();
    EXPECT_EQ(SplashesWithin(2s), 0);
    run.OffShowBossStartUI();
    EXPECT_EQ(SplashesWithin(2s), 1);

    fountain.Get<engine::ParticleSystem>()->Loop = false;
    EXPECT_EQ(SplashesWithin(5s), 0);  // it has ended and stands still
}
