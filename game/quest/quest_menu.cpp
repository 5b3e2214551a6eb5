/*
 * Turns a group of quests offered by the list into banners, and the banner that the player looks
 * at into a filled sheet. The list calls Offer, which stores the group and its opening place.
 * SetQuestBanners hands both to the carousel, and the carousel answers through Select. Select
 * stores the quest and starts the sheet's exit, and Show writes the new texts when that animation
 * reports its entry. What passes between these steps lies in members, so they have to be set
 * before an animation is started.
 */
#include "game/quest/quest_menu.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "engine/core/json.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/character.h"
#include "game/quest/quest_asset_loader.h"
#include "game/quest/quest_helper.h"
#include "game/quest/view/quest_banner.h"
#include "game/quest/view/quest_bg.h"
#include "game/quest/view/quest_details.h"
#include "game/sound/character_voice.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(QuestMenu, BackToHomeButton, OpenToDeckSelect, QuestBannerController, QuestName, Description, QuestInformations,
       ReleaseConditions, RewardGroup, MissionGroup, QuestInformationObject, QuestBG, BannerAnimation,
       InformationAnimation, QuestList)

Stream<Unit> QuestMenu::Loaded(const Stream<Unit>& list)
{
    // Both Load overloads come through here. The greeting waits until the list has loaded, and a
    // party without a leader stays silent.
    return list.Do([](Unit) {
        const auto leader = gv::Instance().CurrentParty().LeaderCharacter();
        if (leader) CharacterVoice(leader->Character()).Play(&Models::CharacterVoiceNames::MatchingStartVoiceName);
    });
}

Stream<ILoadableMenu::LoadList> QuestMenu::GetPreLoaders()
{
    return Return(QuestListSceneLoader::GetPreLoaders(QuestListSceneLoader::OpenQuests(OrvaneDateTime::Now())));
}

void QuestMenu::OnEnable() { BackToHomeButton->Self().SetActive(!gv::Instance().IsTeamPlay); }

void QuestMenu::OnStart()
{
    // No quest and a locked quest both give false. Start reads the selected quest without asking
    // whether there is one, so it relies on this condition.
    const auto canStart = _selectedQuest.Map(
        [](const Quest::Models::QuestPtr& quest) { return quest && quest->ReleaseConditions.IsUnlocked; });
    Bind(OpenToDeckSelect, canStart, MenuButtonType::Common, [this] { return Start(); });
    FollowCarousel();
    FollowList();
}

void QuestMenu::FollowCarousel()
{
    // The handlers read the members when the animation enters, not when it was started. If a
    // second choice comes in between, the newest one is shown.
    BannerAnimation->Initialize("SlideIn", "SlideOut");
    BannerAnimation->OnEnter().Subscribe([this](Unit) { SetQuestBanners(); }).AddTo(this);
    InformationAnimation->Initialize("Fadein", "FadeOut");
    InformationAnimation->OnEnter().Subscribe([this](Unit) { Show(); }).AddTo(this);
    QuestBannerController->OnSelectedQuest().Subscribe([this](const auto& quest) { Select(quest); }).AddTo(this);
    QuestBannerController->OnSelectedError().Subscribe([this](Unit) { Select(nullptr); }).AddTo(this);
}

void QuestMenu::FollowList()
{
    QuestList->OnSelectedQuestMasters().Subscribe([this](const Quests& quests) { Offer(quests, 0); }).AddTo(this);
    QuestList->OnSelectedLastQuest()
        .Subscribe([this](const auto& last) {
            const auto& [quests, id] = last;
            Offer(quests, PlaceOf(quests, id));
        })
        .AddTo(this);
    // Comes after all subscriptions, those of the carousel included, so that a choice which the
    // list announces at once finds its listeners.
    QuestList->Initialize(ButtonBlock());
}

int QuestMenu::PlaceOf(const Quests& quests, const std::string& id)
{
    const auto found = std::ranges::find(quests, id, [](const auto& quest) { return quest->ID; });
    return found == quests.end() ? 0 : static_cast<int>(found - quests.begin());
}

// Quests of the same kind take each other's place where they stand. Others slide in.
void QuestMenu::Offer(Quests quests, int cellIndex)
{
    const auto isKnown = [this](const Models::QuestPtr& quest) {
        return std::ranges::count(_selectedQuestMasters, quest->Type, [](const auto& one) { return one->Type; }) > 0;
    };
    // One shared kind is enough. This has to be worked out before the move below, since isKnown
    // reads the former group. At first that group is empty, so the first offer takes the animated
    // way.
    const bool isInPlace = std::ranges::any_of(quests, isKnown);
    _selectedQuestMasters = std::move(quests);
    _selectedCellIndex = cellIndex;
    if (isInPlace) {
        SetQuestBanners();
    } else {
        BannerAnimation->PlayExit();
    }
}

void QuestMenu::SetQuestBanners()
{
    std::vector<Quest::Models::QuestPtr> quests;
    // The shown quests are built anew each time, so locks, clears and remaining times are those of
    // this moment.
    for (const auto& quest : _selectedQuestMasters)
        quests.push_back(std::make_shared<const Quest::Models::Quest>(quest));
    QuestBannerController->Initialize(std::move(quests), _selectedCellIndex);
}

void QuestMenu::Select(const Quest::Models::QuestPtr& quest)
{
    _selectedQuest.Set(quest);
    // An error of the carousel comes in as null and leaves the place as it was.
    if (quest) _selectedCellIndex = PlaceOf(_selectedQuestMasters, quest->Master->ID);  // where it opens again
    InformationAnimation->PlayExit();
}

void QuestMenu::Show()
{
    const auto& quest = _selectedQuest.Value();
    // A locked quest hides the information but still shows its conditions. Without a quest both
    // are hidden, and the texts below keep their former content unseen.
    QuestInformationObject->SetActive(quest && quest->ReleaseConditions.IsUnlocked);
    if (!quest) return ReleaseConditions->SetActive(false);
    QuestHelper::SelectQuest(quest->Master);
    QuestName->SetText(quest->Master->Name);
    Description->SetText(quest->Master->Description);
    QuestInformations->Show(quest->Informations);
    ReleaseConditions->Show(quest->ReleaseConditions);
    RewardGroup->Show(quest->RewardGroup);
    MissionGroup->Show(quest->MissionGroup);
    QuestList->Show(*quest);
    if (QuestBG) QuestBG->Show(quest->Master);
}

Stream<Unit> QuestMenu::Start()
{
    // This refers into the object that the property holds. Setting _selectedQuest before the last
    // use could leave it dangling.
    const auto& quest = _selectedQuest.Value()->Master;
    PlainPreferences().Set(gv::Saved_Quest, Json(quest->ID));
    QuestHelper::SelectQuest(quest);
    auto& menus = MenuTransitionController::Instance();
    return gv::Instance().IsTeamPlay ? menus.BackTransitionTo("TeamDetailInformation") : menus.Open("DeckSelect");
}

}
