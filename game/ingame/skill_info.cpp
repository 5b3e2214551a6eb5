#include "game/ingame/skill_info.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/models/character.h"
#include "game/ingame/character_icon.h"
#include "game/player/character.h"
#include "game/ui/common_sprite.h"

namespace Orvane {

FIELDS(SkillInfo, Icon, AttributeIcon, ChangeCoolTimeRate, SkillGaugeMax, Unselectable)

namespace {

// How much of a cool time has passed.
float Passed(float left, float all) { return all > 0 ? 1 - left / all : 1; }

}

void SkillInfo::SetCharacter(const Ref<Orvane::Character>& character)
{
    if (_character == character) return;
    _character = character;
    _charge = 1;
    _awaited = 0;
    Icon->ChangeIcon(character->Master()->ID);
    AttributeIcon->SetPicture(CommonSprite::GetAttributeIcon(character->Master()->Attributes));
}

void SkillInfo::UpdateSkillInfo(const Moment& now)
{
    if (!_character) return;
    const bool isResting = _character->IsChangeCoolTime();
    const float charge = Passed(_character->RemainSkillCoolTime().Value(), _character->ActionSkillCoolTime());
    Fill(charge);
    const bool isBarred = !now.IsSelectable || now.AreHandsFull;
    _canLead = !isBarred && !isResting;
    Unselectable->SetActive(!now.IsSelectable);
    Icon->SetIsResting(isResting || (isBarred && !SkillGaugeMax));  // who leads is there in any case
    Icon->SetCanFire(_canLead);
    Icon->SetReaches(now.IsSkillWorthIt);
    if (!now.IsSelectable) Icon->SetCharge(0);
    if (SkillGaugeMax) SkillGaugeMax->SetActive(charge >= 1 && _awaited <= 0 && _canLead);
    if (!ChangeCoolTimeRate) return;
    ChangeCoolTimeRate->Self().SetActive(isResting);
    const float rested = Passed(_character->RemainChangeCoolTime().Value(), _character->CharacterChangeCoolTime());
    UpdateChangeCoolTimeRate(static_cast<int>(rested * 100));
}

void SkillInfo::Fill(float charge)
{
    constexpr float given = 0.1f;  // more than passes by itself from frame to frame
    constexpr float speed = 3;     // rings a second
    const bool arrives = _awaited > 0 && (_awaited -= Time().delta) <= 0;
    if (_awaited > 0) return Icon->SetCharge(_charge = std::min(_charge, charge));
    const bool isGiven = charge - _charge > given;
    if (arrives || (isGiven && !_isFilling)) Icon->Flash();
    _isFilling = charge > _charge && (isGiven || _isFilling);
    _charge = _isFilling ? std::min(charge, _charge + speed * Time().delta) : charge;
    Icon->SetCharge(_charge);
}

void SkillInfo::ShowIfSuits(Models::Attributes wanted) const
{
    Icon->SetSuits(_canLead && wanted != Models::Attributes::Nothing && _character->Master()->Attributes == wanted);
}

void SkillInfo::UpdateChangeCoolTimeRate(int rate)
{
    if (std::exchange(_rate, rate) != rate) ChangeCoolTimeRate->SetText(std::to_string(rate) + "%");
}

}
