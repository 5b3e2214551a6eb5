#include "game/data/models/character.h"
#include "game/player/character.h"
#include "game/run/run_coordinator.h"

// What a character says and sounds like.

namespace Orvane {

using Names = Models::CharacterVoiceNames;

bool Character::IsInGame() const { return RunCoordinator::Instance().IsInGame(); }
void Character::PlaySFX(const std::string& path) const { RunCoordinator::Instance().PlaySFX(path); }

std::string Character::GetSkillSEPath() const
{
    static constexpr std::string_view own[] = {
        "3042001", "3064004", "3062001", "1073002", "1071003", "2067005", "2069001", "1072001",
        "3066002", "2070003", "3065003", "3063004", "3045002", "2068004", "3043005",
    };
    const auto number = _master->ID.substr(3);
    const bool hasOwn = std::ranges::find(own, number) != std::end(own);
    return "se_character_special_move_" + (hasOwn ? number : "3044004");
}

void Character::Speak(Occasion occasion) const
{
    if (IsInGame()) CharacterVoice(_master).Play(occasion);
}

void Character::SpeakEachFifthTime(int& count, Occasion occasion) const
{
    if (IsInGame() && ++count % 5 == 0) Speak(occasion);
}

void Character::PlayQuestStartVoice() const { Speak(&Names::QuestStartVoiceName); }
void Character::PlayQuestClearVoice() const { Speak(&Names::QuestClearVoiceName); }
void Character::PlaySkillCutinVoice() const { Speak(&Names::SkillCutinVoiceName); }
void Character::PlayChangeCharacterVoice() const { Speak(&Names::CharacterChangeVoiceName); }
void Character::PlayAttackVoice() { SpeakEachFifthTime(_attackCount, &Names::AttackVoiceName); }
void Character::PlayDamageVoice() { SpeakEachFifthTime(_damageCount, &Names::DamageVoiceName); }
void Character::PlayJumpVoice() { SpeakEachFifthTime(_jumpCount, &Names::JumpVoiceName); }
void Character::PlayDoubleJumpVoice() { SpeakEachFifthTime(_doubleJumpCount, &Names::DoubleJumpVoiceName); }

}
