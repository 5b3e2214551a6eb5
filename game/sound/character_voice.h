#pragma once

#include <memory>
#include <string>

#include "game/data/tables/character_tables.h"

namespace Orvane {

namespace Models {
struct Character;
struct CharacterVoice;
}

// Speaks for one character:
//
//     CharacterVoice(character).Play(&Models::CharacterVoiceNames::LoginBonusVoiceName);
//
// Without a character, a voice or a line for the occasion it stays silent.
class CharacterVoice {
public:
    explicit CharacterVoice(std::shared_ptr<const Models::Character> master) : _characterMaster(std::move(master)) {}

    void Play(std::string Models::CharacterVoiceNames::* occasion) const;
    void PlayTapCharacterVoice() const;  // one of several lines
    bool ExistsCharacterTapVoice() const;

private:
    const Models::CharacterVoice* Lines() const;
    void Say(const std::string& cue) const;

    std::shared_ptr<const Models::Character> _characterMaster;
};

}
