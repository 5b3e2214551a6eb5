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

void SkillGifts::Fill(PlayerController& party, const std::string& word)
{
    const int hero = Receiver(party);
    party.AdjustActionSkillTime(-1, hero);
    Show(party, hero, word);
}

void SkillGifts::Share(PlayerController& party, float share)
{
    const int hero = Receiver(party);
    for (int i = 0; i < static_cast<int>(party.AllCharacter().size()); ++i) party.AdjustActionSkillTime(-share, i);
    Show(party, hero);
}

void SkillGifts::Show(const PlayerController& party, int hero, const std::string& word)
{
    _last = Time().game;
    _given.OnNext({hero, party.Place().WorldPosition() + Vector3::Up, word});
}

void SkillGifts::Soothe(const PlayerController& party)
{
    _given.OnNext({Anger, party.Place().WorldPosition() + Vector3::Up, {}});
}

bool SkillGifts::IsJoyful() const { return Time().game - _last < Joy; }

}
