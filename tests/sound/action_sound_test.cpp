/*
 * Checks sounds at the level of the game: delayed action sounds tied to an actor's life, clips
 * played without banks, and the template that the game itself uses. The first two write their own
 * short sounds and let the stage's time pass, so what is heard depends only on the delays and
 * lengths given here.
 */
#include "game/sound/engineaudio/sound_manager.h"
#include "game/sound/sfx_param.h"
#include "tests/sound/sounds.h"

using namespace Orvane;

TEST_F(SoundStage, AnActionsSoundComesAfterItsDelayUnlessTheActorIsGone)
{
    Have("se_hit");
    Life actor;
    // A blank name plays nothing. Its delay is over well before the first check at 250 ms, which
    // would notice a sound from it.
    PlaySFX({" ", 0.1f}, actor);
    PlaySFX({"se_hit", 0.3f}, actor);
    stage.Pass(250ms);
    EXPECT_FALSE(sounds.IsPlayingSFX());
    stage.Pass(100ms);
    EXPECT_TRUE(sounds.IsPlayingSFX("se_hit"));

    // The first hit has to be silenced, or it could be mistaken for the one that the actor's end
    // should prevent.
    sounds.StopSFX();
    PlaySFX({"se_hit", 0.3f}, actor);
    actor.Dispose();
    stage.Pass(1s);
    EXPECT_FALSE(sounds.IsPlayingSFX());
}

TEST_F(SoundStage, ClipsPlayWithoutBanks)
{
    Write("se_a", 0.5f);
    // Five seconds each, so that a voice missing after 100 ms was replaced and didn't simply run
    // out.
    for (int i = 0; i < 11; ++i) Write("voice_" + std::to_string(i), 5);
    auto& clips = SoundManager::Instance();
    clips.PlaySFX("se_a");
    for (int i = 0; i < 11; ++i) clips.PlayVoice("voice_" + std::to_string(i), "A");
    stage.Pass(100ms);
    EXPECT_TRUE(clips.IsPlayingSFX("se_a"));
    EXPECT_FALSE(clips.IsPlayingVoice("voice_0"));  // the eleventh came round to the first player
    EXPECT_TRUE(clips.IsPlayingVoice("voice_1"));
    EXPECT_EQ(clips.GetSoundLength("se_a"), 0.5f);

    EXPECT_THROW(stage.Run(clips.LoadAssetAsync("bgm_title")), KeyNotFoundException);  // built in, so never loaded
}

// The object that the first scene brings: the sounds of the menus are there before anybody taps.
TEST(SoundOfTheGame, IsReadyForTheFirstTap)
{
    TestStage stage;
    stage.Clone<SoundPlayer>("Templates/Sound");
    auto& sounds = SoundPlayer::Instance();
    stage.Pass(1s);
    for (const char* name : {"bgm_title", "se_menu_tap_ok", "se_menu_tap_matching"}) {
        EXPECT_GT(sounds.GetSoundLength(name), 0) << name;
    }
    sounds.PlaySFX("se_menu_tap_ok");
    EXPECT_TRUE(sounds.IsPlayingSFX("se_menu_tap_ok"));
    sounds.PlayTitleCall();
    EXPECT_TRUE(sounds.IsPlayingVoice());
}
