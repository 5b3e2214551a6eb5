#include "game/run/skill_gifts.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"

namespace Orvane {

int SkillGifts::Receiver(const PlayerController& party)
{
    const int leader = std::max(party.CurrentCharacterIndex().Value(), 0);
    if (party.CurrentCharacter().IsSkillCoolTime()) return leader;
    const auto& all = party.AllCharacter();
    const auto rest = [](const auto& hero) { return hero->RemainSkillCoolTime().Value(); };
    const auto longest = std::ranges::max_element(all, {}, rest);
    return rest(*longest) > 0 ? static_cast<int>(longest - all.begin()) : leader;
}

namespace {

// Nothing grows where there is no more room.
std::string Truly(const std::string& word, const PlayerController& party, int hero)
{
    const bool isFull = !word.empty() && !party.AllCharacter()[static_cast<std::size_t>(hero)]->IsSkillCoolTime();
    return isFull ? "スキルは もう まんたん！" : word;
}

}

void SkillGifts::Fill(PlayerController& party, const std::string& word)
{
    const int hero = Receiver(party);
    const auto told = Truly(word, party, hero);
    party.AdjustActionSkillTime(-1, hero);
    Show(party, hero, told);
}

void SkillGifts::Share(PlayerController& party, float share)
{
    const int hero = Receiver(party);
    const auto told = Truly(Usual, party, hero);
    for (int i = 0; i < static_cast<int>(party.AllCharacter().size()); ++i) party.AdjustActionSkillTime(-share, i);
    Show(party, hero, told);
}

void SkillGifts::Show(const PlayerController& party, int hero, const std::string& word)
{
    _last = Time().game;
    _given.OnNext({hero, party.Place().WorldPosition() + Vector3::Up, word});
}

void SkillGifts::Soothe(const PlayerController& party, bool isAngry)
{
    _given.OnNext({Anger, party.Place().WorldPosition() + Vector3::Up,
                   isAngry ? "いかり、しゅーん！" : "もう おこって ないよ！"});
}

bool SkillGifts::IsJoyful() const { return Time().game - _last < Joy; }

}
