/*
 * Fills the icon of one owned character and passes on its taps. UpdateUI stores the character and
 * its ID; the sort value, the badge, the event bonus and the tap in a menu read one of these
 * later, so it has to run before them. The menu tap and the sort stream have a life each, cleared
 * before a new subscription, so that a reused node doesn't go on answering for what it showed
 * before.
 */
#include "game/ui/character_node.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/character.h"
#include "game/data/models/event.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/button_block.h"
#include "game/ui/character_face.h"
#include "game/ui/character_opener.h"

namespace Orvane {

FIELDS(CharacterNode, CharacterButton, Face, SortTextParent, SortTitle, SortText, BadgeIcon, EventBonusText, Empty,
       AttackObject, SelectObject)

void CharacterNode::Initialize(const OwnedCharacter& userCharacter, const Ref<ICharacterOpener>& characterMenu)
{
    UpdateUI(userCharacter);
    // Cleared even when no menu is given, so a node that stood in a menu before no longer opens
    // anything there.
    _subscriptCharaMenu.Clear();
    if (!characterMenu) return;
    CharacterButton->OnClick()
        .Filter([this](Unit) { return !ID.empty(); })
        .SwitchMap([this, characterMenu](Unit) {
            SoundPlayer::Instance().PlaySFX("se_menu_tap_common");
            return characterMenu->OpenDetail(ID);
        })
        .Subscribe(
            [this](const std::string& changed) { UpdateUserCharacterUI(gv::Instance().GetUserCharacter(changed)); })
        .AddTo(_subscriptCharaMenu);
}

void CharacterNode::UpdateUI(const OwnedCharacter& userCharacter)
{
    _currentCharacter = userCharacter;
    ID = userCharacter->ID;
    Face->Show(userCharacter->Character(), userCharacter->LV, userCharacter->Evolution);
}

void CharacterNode::UpdateUserCharacterUI(const OwnedCharacter& userCharacter)
{
    Face->ShowGrowth(userCharacter->LV, userCharacter->Evolution);
}

void CharacterNode::ShowSortText(const Stream<GameConfig::SortType>& sort)
{
    // Without this the former stream would go on writing to the labels beside the new one.
    _subscriptSort.Clear();
    sort.Subscribe([this](GameConfig::SortType type) { ShowSortValue(type); }).AddTo(_subscriptSort);
}

void CharacterNode::ShowSortValue(GameConfig::SortType sort)
{
    // All four values are worked out before one is picked, so the character must be set even for a
    // sort that shows nothing.
    const struct {
        GameConfig::SortType sort;
        const char* title;
        int value;
    } shown[] = {
        {GameConfig::SortType::HP, "HP", _currentCharacter->ModifiedTotalHP()},
        {GameConfig::SortType::ATK, "攻撃力", _currentCharacter->ModifiedTotalATK()},
        {GameConfig::SortType::DEF, "防御力", _currentCharacter->ModifiedTotalDEF()},
        {GameConfig::SortType::CP, "戦力", _currentCharacter->CP()},
    };
    const auto found = std::ranges::find(shown, sort, [](const auto& one) { return one.sort; });
    // A sort outside the table empties both labels and hides their parent; found may not be read
    // then.
    const bool isShown = found != std::end(shown);
    if (SortTitle) SortTitle->SetText(isShown ? found->title : "");
    if (SortText) SortText->SetText(isShown ? FormatNumber(found->value, "N0") : "");
    if (SortTextParent) SortTextParent->SetActive(isShown);
}

void CharacterNode::ShowBadgeIcon(bool set)
{
    BadgeIcon->SetActive(set && EtcHelper::CanGrowth(*_currentCharacter, gv::Instance().CurrentUser));
}

void CharacterNode::SwitchEventBonusIcon(bool set)
{
    const auto event = gv::Instance().CurrentEvent;
    if (!event || !EventBonusText) return;
    // Only a boss battle loses its bonus at AchievableEndDate; an event of another type keeps it
    // as long as it is the current one.
    const bool isOver =
        event->EventType == Models::GameEventType::BossBattle && OrvaneDateTime::Now() > event->AchievableEndDate;
    const auto& worthMore = event->EventBonusCharacterList;
    const auto found = std::ranges::find(worthMore, ID, &Models::EventCharacterData::ID);
    const bool isShown = set && !isOver && found != worthMore.end();
    if (isShown) EventBonusText->SetText(found->EventBonusRateText());
    EventBonusText->Self().SetActive(isShown);
}

Stream<Unit> CharacterNode::OnLongTapAsObservable() const { return Orvane::OnLongTapAsObservable(CharacterButton, 1); }
Stream<Unit> CharacterNode::OnButtonClickObservable() const { return CharacterButton->OnClick(); }

}
