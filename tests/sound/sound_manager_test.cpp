/*
 * Drives the sound player through effects, loops, music, jingles and voices, and judges it by the
 * loudness of the mixed output, the names that are playing and the logged warnings. The tones are
 * steady, so one rendered block tells how much sounds together: two usual tones at full volume
 * give 2. Write only puts a tone on disk, so its first play has to load it, while Have loads it
 * beforehand. The tests choose between the two to act before or after a sound has arrived.
 */
#include "tests/sound/sounds.h"

using namespace Orvane;

TEST_F(SoundStage, AnEffectPlaysWithinItsCallAndTellsItsEndOnce)
{
    Have("se_a", 0.5f);
    int ended = 0;
    sounds.PlaySFX("se_a", 0.5f, 0, 1, false, [&] { ++ended; });
    EXPECT_TRUE(sounds.IsPlayingSFX("se_a"));
    EXPECT_NEAR(Loudness(), 0.5f, 0.01f);
    stage.Pass(1s);
    EXPECT_FALSE(sounds.IsPlayingSFX());
    EXPECT_EQ(ended, 1);

    // An effect that is stopped doesn't call back: the count stays at the 1 of the natural end.
    sounds.PlaySFX("se_a", 1, 0, 1, false, [&] { ++ended; });
    sounds.StopSFX("se_a");
    stage.Pass(1s);
    EXPECT_EQ(ended, 1);
    EXPECT_FLOAT_EQ(sounds.GetSoundLength("se_a"), 0.5f);
}

TEST_F(SoundStage, ARepeatedEffectIsSoftenedOrLeftOut)
{
    Have("se_a");
    // Gives what the second of two plays adds. The block thrown away flushes the sound just
    // stopped, and the first play's own 1 is taken off, so a sum of 1.8 after 30 ms comes back as
    // 0.8.
    const auto loudnessAfter = [&](std::chrono::duration<double> pause) {
        sounds.StopSFX();
        Loudness();
        sounds.PlaySFX("se_a");
        stage.Engine().Tick(pause.count());
        sounds.PlaySFX("se_a");
        return Loudness() - 1;
    };
    EXPECT_NEAR(loudnessAfter(10ms), 0, 0.01f);
    EXPECT_NEAR(loudnessAfter(30ms), 0.8f, 0.01f);
    EXPECT_NEAR(loudnessAfter(70ms), 0.9f, 0.01f);
    EXPECT_NEAR(loudnessAfter(200ms), 1, 0.01f);

    sounds.StopSFX();
    Loudness();
    // The pause counts from where the delayed sound begins. Counted from its call, 210 ms would be
    // late enough for full loudness and the sum would be 2.
    sounds.PlaySFX("se_a", 1, 0.2f);
    stage.Pass(210ms);  // its delay is over, and it has only just begun
    sounds.PlaySFX("se_a");
    EXPECT_NEAR(Loudness(), 1, 0.01f);
}

TEST_F(SoundStage, ALoopGoesOnUntilItsLastHolderLetsGo)
{
    Write("se_loop", 0.1f);
    sounds.PlayLoopSFX("se_loop");
    sounds.PlayLoopSFX("se_loop");  // the first one still loads
    stage.Pass(1s);
    // Loudness 1 after two calls means one shared loop with two holders, so each call needs a stop
    // of its own.
    EXPECT_NEAR(Loudness(), 1, 0.01f);
    sounds.StopLoopSFX("se_loop");
    EXPECT_TRUE(sounds.IsPlayingSFX("se_loop"));
    sounds.StopLoopSFX("se_loop");
    EXPECT_FALSE(sounds.IsPlayingSFX());

    // Letting go while the bank still loads has to cancel the start, or a loop without a holder
    // would run on.
    Write("se_late", 0.1f);
    sounds.PlayLoopSFX("se_late");
    sounds.StopLoopSFX("se_late");
    stage.Pass(1s);
    EXPECT_FALSE(sounds.IsPlayingSFX());
}

TEST_F(SoundStage, EffectsTakeTheirPlayersInTurnAndPassOverLoops)
{
    Have("se_loop", 5);
    Have("se_a", 5);
    sounds.PlaySFX("se_loop", 1, 0, 1, true);
    // The last of these starts after 45 × 0.11 = 4.95 s, before a 5 s tone has run out, so 46
    // sounds compete for 20 players. Effects take players from one another, and the loop keeps its
    // own.
    for (int i = 0; i < 45; ++i) {
        stage.Pass(110ms);  // late enough not to be softened
        sounds.PlaySFX("se_a");
    }
    EXPECT_TRUE(sounds.IsPlayingSFX("se_loop"));
    EXPECT_EQ(Cue::SoundManager::Instance().SFX().CurrentNames().size(), 20u);
}

TEST_F(SoundStage, TheMusicAskedForLastIsTheOneThatPlays)
{
    Write("bgm_long", 40);  // takes several frames to load
    Write("bgm_short", 1);
    sounds.PlayBGM("bgm_long");
    // The short bank is ready first; the long one arriving later must not take the music over.
    sounds.PlayBGM("bgm_short");
    stage.Pass(1s);
    EXPECT_TRUE(sounds.IsPlayingBGM("bgm_short"));
    EXPECT_FALSE(sounds.IsPlayingBGM("bgm_long"));

    // A jingle that was asked for after the music, but came first, is not cut by it.
    Write("bgm_other", 40);
    Have("jingle_a", 2);
    sounds.PlayBGM("bgm_other");
    sounds.PlayBGM("jingle_a", 1, 0, 1, false, true);
    stage.Pass(1s);
    EXPECT_EQ(Cue::SoundManager::Instance().BGM().CurrentNames(), (std::vector<std::string>{"bgm_other", "jingle_a"}));

    Write("bgm_late", 1);
    sounds.PlayBGM("bgm_late");
    // Stopping also drops a request that is still loading.
    sounds.StopBGM();
    stage.Pass(1s);
    EXPECT_FALSE(sounds.IsPlayingBGM());
}

TEST_F(SoundStage, MusicCrossFadesAlsoIntoWhatMustBeLoadedFirst)
{
    // Twice the usual level, so that the pieces can be told apart: halfway through the fade the
    // sum is half of 2 plus half of 1.
    Have("bgm_a", 10, 16384);
    sounds.PlayBGM("bgm_a");
    Write("bgm_b", 10);
    sounds.CrossFadeBGM("bgm_b", 1);
    stage.Pass(500ms);
    EXPECT_NEAR(Loudness(), 0.5f * 2 + 0.5f, 0.1f);
    stage.Pass(1s);
    EXPECT_NEAR(Loudness(), 1, 0.01f);
    EXPECT_EQ(Cue::SoundManager::Instance().BGM().CurrentNames(), std::vector<std::string>{"bgm_b"});

    int faded = 0;
    // Here the fades follow one another, so at 480 ms of a 500 ms fade-out the old piece still
    // plays. The callback comes once for the whole switch.
    sounds.SwitchFadeOutInBGM("bgm_a", 0.5f, 0.5f, 1, 0, 1, true, [&] { ++faded; });
    stage.Pass(480ms);
    EXPECT_TRUE(sounds.IsPlayingBGM("bgm_b"));
    stage.Pass(1s);
    EXPECT_TRUE(sounds.IsPlayingBGM("bgm_a"));
    EXPECT_NEAR(Loudness(), 2, 0.01f);
    EXPECT_EQ(faded, 1);

    sounds.CrossFadeBGM("bgm_a", 0.5f);  // into itself
    stage.Pass(1s);
    EXPECT_NEAR(Loudness(), 2, 0.01f);
}

TEST_F(SoundStage, JinglesLowerTheMusicAndGiveItBack)
{
    Have("bgm_a", 10);
    Have("jingle_a", 0.5f);
    sounds.ChangeBaseBGMVolume(0.4f);
    sounds.PlayBGM("bgm_a");
    sounds.ChangeBackVolumeAfterStrenghten();  // nothing was lowered
    EXPECT_NEAR(Loudness(), 0.4f, 0.01f);

    sounds.PlayStrengthenJingle("jingle_a", 0.25f);
    Loudness();
    // The music is at 0.4 × 0.25 = 0.1, the jingle at the base volume of 0.4.
    EXPECT_NEAR(Loudness(), 0.1f + 0.4f, 0.01f);
    stage.Pass(1s);
    // Lowering doesn't add up: a second factor would leave 0.1 × 0.25 = 0.025.
    sounds.PlayStrengthenJingle("jingle_a", 0.25f);  // a second one before the music is back
    stage.Pass(1s);
    EXPECT_NEAR(Loudness(), 0.1f, 0.01f);

    sounds.PlayStrengthenJingle("jingle_a", 0.25f);
    sounds.ChangeBackVolumeAfterStrenghten();  // the jingle doesn't grow with the music that comes back
    Loudness();
    EXPECT_NEAR(Loudness(), 0.4f + 0.4f, 0.01f);
}

TEST_F(SoundStage, ACharactersNewLineCutsTheOneBefore)
{
    Have("voice_a1", 5);
    Have("voice_a2", 5);
    Have("voice_b", 5);
    sounds.PlayVoice("voice_a1", "A");
    sounds.PlayVoice("voice_b", "B");
    sounds.PlayVoice("voice_a2", "A");
    // An empty name cuts nothing.
    sounds.PlayVoice("", "A");
    EXPECT_FALSE(sounds.IsPlayingVoice("voice_a1"));
    EXPECT_TRUE(sounds.IsPlayingVoice("voice_a2"));
    EXPECT_TRUE(sounds.IsPlayingVoice("voice_b"));

    // This leaves the voices alone: a2 still speaks at the end, and b goes by its own fade.
    sounds.Stop();
    sounds.FadeOutVoice("voice_b", 0.5f);
    stage.Pass(600ms);
    EXPECT_EQ(Cue::SoundManager::Instance().Voice().CurrentNames(), std::vector<std::string>{"voice_a2"});
}

TEST_F(SoundStage, WhatIsMissingGivesOneWarningAndMayComeLater)
{
    for (int i = 0; i < 3; ++i) {
        sounds.PlaySFX("se_missing");
        sounds.PlayBGM("../../secret");
        stage.Pass(100ms);
    }
    ASSERT_EQ(warnings.size(), 2u);  // each says why
    EXPECT_TRUE(warnings[0].starts_with("se_missingという名前のSEの読み込みに失敗しました(")) << warnings[0];
    EXPECT_TRUE(warnings[1].starts_with("../../secretという名前のBGMの読み込みに失敗しました(")) << warnings[1];
    EXPECT_EQ(sounds.GetSoundLength("se_missing"), 0);

    // A failure isn't remembered for good: once the bank exists, the next play loads it.
    Write("se_missing");
    sounds.PlaySFX("se_missing");
    stage.Pass(100ms);
    EXPECT_TRUE(sounds.IsPlayingSFX("se_missing"));
}

TEST_F(SoundStage, SoundsGoOnFromSceneToSceneAndTheirBanksAreFreed)
{
    stage.World().LoadScene("HomeCourseEditor", LoadMode::Single, [] {});
    Have("bgm_a", 5);
    sounds.PlayBGM("bgm_a");
    stage.World().LoadScene("Home", LoadMode::Single, [] {});
    EXPECT_EQ(sounds.GetSoundLength("bgm_a"), 5);  // the course editor's way out keeps what is loaded
    Write("bgm_b", 40);
    sounds.PlayBGM("bgm_b", 1, 0, 1, true, true);  // still loads when the scene changes
    stage.World().LoadScene("InGame", LoadMode::Single, [] {});
    // The bank is gone, so the length is 0, yet the tone that was already playing goes on.
    EXPECT_EQ(sounds.GetSoundLength("bgm_a"), 0);
    EXPECT_NEAR(Loudness(), 1, 0.01f);
    stage.Pass(1s);
    EXPECT_TRUE(sounds.IsPlayingBGM("bgm_b"));
}
