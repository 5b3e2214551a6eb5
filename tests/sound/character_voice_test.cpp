/*
 * Checks that a voice made for a character row is heard through the shared player, while one made
 * for null has no tap voice and stays silent.
 */
#include "game/sound/character_voice.h"

#include <gtest/gtest.h>

#include "game/data/models/character.h"
#include "game/sound/sound_player.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

TEST(CharacterVoice, SpeaksForWhoHasAVoice)
{
    GameStage stage;
    const CharacterVoice bell(MasterLoader::GetMaster<Models::Character>("CHR1008001")), nobody(nullptr);
    EXPECT_TRUE(bell.ExistsCharacterTapVoice());
    EXPECT_FALSE(nobody.ExistsCharacterTapVoice());
    // The silent one goes first, since bell's voice would spoil the check that nothing plays.
    nobody.PlayTapCharacterVoice();
    nobody.Play(&Models::CharacterVoiceNames::LoginBonusVoiceName);
    stage.Pass(0.2s);
    EXPECT_FALSE(SoundPlayer::Instance().IsPlayingVoice());
    bell.PlayTapCharacterVoice();
    stage.Pass(0.2s);
    EXPECT_TRUE(SoundPlayer::Instance().IsPlayingVoice());
}
