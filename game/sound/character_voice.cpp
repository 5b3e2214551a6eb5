/*
 * Picks a character's lines and hands them to the SoundPlayer under the character's ID. Lookups go
 * through Lines(), whose null stands for a missing character as well as a missing voice.
 */
#include "game/sound/character_voice.h"

#include "engine/core/random.h"
#include "game/data/models/character.h"
#include "game/sound/sound_player.h"

namespace Orvane {

const Models::CharacterVoice* CharacterVoice::Lines() const
{
    return _characterMaster ? _characterMaster->CharacterVoice.get() : nullptr;
}

void CharacterVoice::Say(const std::string& cue) const
{
    // Reads the character's ID unchecked: callers come here only after Lines() gave a result,
    // which implies a character.
    if (!cue.empty()) SoundPlayer::Instance().PlayVoice(cue, _characterMaster->ID);
}

void CharacterVoice::Play(std::string Models::CharacterVoiceNames::* occasion) const
{
    if (const auto* lines = Lines()) Say(lines->*occasion);
}

void CharacterVoice::PlayTapCharacterVoice() const
{
    if (!ExistsCharacterTapVoice()) return;
    const auto& cues = Lines()->CharacterTapVoiceNames;
    Say(cues[SharedRandom().Range(0, static_cast<int>(cues.size()))]);
}

bool CharacterVoice::ExistsCharacterTapVoice() const
{
    const auto* lines = Lines();
    // The first entry decides: a list that begins with a blank counts as no tap voice, whatever
    // follows.
    return lines && !lines->CharacterTapVoiceNames.empty() && !lines->CharacterTapVoiceNames.front().empty();
}

}
