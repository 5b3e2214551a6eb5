/*
 * Takes one player through delay, fade, pause and stop, and checks its state together with the
 * loudness that comes out. The times of a test add up, so each wait is chosen to end inside a
 * certain phase.
 */
#include "game/sound/audio_player.h"

#include "tests/sound/sounds.h"

using namespace Orvane;
using State = AudioPlayer::State;

namespace {

// 96,000 samples at 48,000 a second last two seconds, longer than either test needs, and their
// constant level makes the loudness depend on the volume alone.
const engine::Sound tone = engine::Sound::Of("tone", 48000, 1, std::vector<std::int16_t>(96000, 8192));

}

TEST_F(SoundStage, APlayerRunsItsDelayBeforeItsFade)
{
    AudioPlayer player;
    std::string told;
    player.Play(tone, 1, 1, 0.5f, 1, false, [&] { told += "end "; });
    player.Fade(1, 1, 0, [&] { told += "fade "; });
    stage.Pass(400ms);
    EXPECT_EQ(player.CurrentState(), State::Delaying);
    EXPECT_NEAR(player.ElapsedDelay(), 0.4f, 0.01f);
    EXPECT_EQ(Loudness(), 0);
    // One second in all: half of it went to the delay, so the fade of one second is half done.
    stage.Pass(600ms);
    EXPECT_EQ(player.CurrentState(), State::Fading);
    EXPECT_NEAR(Loudness(), 0.5f, 0.05f);

    player.Pause();
    stage.Pass(1s);
    player.UnPause();
    EXPECT_EQ(player.CurrentState(), State::Fading);
    EXPECT_EQ(told, "");
    // 0.5 s before the pause and 0.6 s after it complete the fade. Fading to 0 ends the sound too,
    // though the tone has not run out, and the end is told before the fade.
    stage.Pass(600ms);
    EXPECT_EQ(player.CurrentState(), State::Wait);
    EXPECT_EQ(told, "end fade ");
}

TEST_F(SoundStage, APlayerFadesInFromTheFirstSample)
{
    AudioPlayer player;
    player.Play(tone, 0.5f, 1, 0, 1, true);
    player.Fade(0.5f, 0, 1);
    EXPECT_EQ(Loudness(), 0);
    stage.Pass(600ms);
    EXPECT_EQ(player.CurrentState(), State::Playing);
    // This reading is thrown away; only the next one is held to the narrow 0.01.
    Loudness();
    EXPECT_NEAR(Loudness(), 0.5f, 0.01f);

    player.Stop("another");
    EXPECT_EQ(player.CurrentAudioName(), "tone");
    player.Stop("tone");
    // Once stopped, a player must not be woken by a pause, a fade or their end.
    player.Pause();
    player.Fade(1, 1, 0);
    player.UnPause();
    EXPECT_EQ(player.CurrentState(), State::Wait);
}
