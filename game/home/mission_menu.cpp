/*
 * Shows the missions by category and hands out their rewards. Enabling the menu rebuilds the tabs
 * and opens one; Open selects the tab and Refresh fills the list and the marks from gv.
 * ReceiveMission serves both a single mission and the button for all: it asks the server, shows
 * the rewards, stores the reply and refreshes. The tabs carry the mission type as their key, which
 * ties them to the present category.
 */
#include "game/home/mission_menu.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/event.h"
#include "game/data/server/mail.h"
#include "game/home/mission_node.h"
#include "game/home/mission_unread.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/sound/character_voice.h"
#include "game/state/gv.h"
#include "game/state/schedule.h"
#include "game/state/user_config.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/message_box.h"
#include "game/ui/received_dialog.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(MissionCategoryButton, BASE(Tab), Sign, ClearImage, NotifyImage)
FIELDS(MissionMenu, CategoryTemplate, CategoryParent, MissionScroll, MissionParent, NoMission, ReceiveAllButton,
       RewardDialog)

namespace {

const char* SignOf(Models::MissionType type)
{
    switch (type) {
        case Models::MissionType::Daily:
            return "clock";
        case Models::MissionType::Weekly:
            return "mission";
        case Models::MissionType::Achievement:
            return "crown";
        case Models::MissionType::Campaign:
            return "gift";
        case Models::MissionType::LimitedCampaign:
            return "star";
        default:
            return "event";
    }
}

bool Is(const MissionData& mission, MissionState state) { return mission.UserMission.MissionStatus() == state; }

// An event can be seen for some days after nobody can play there any more. What is done by then still pays.
bool IsTooLate(const MissionData& mission, DateTime now)
{
    const auto& events = gv::Instance().CurrentEvents;
    const auto event = std::ranges::find(events, mission.MissionMaster->EventID, &Models::GameEvent::ID);
    // An event that isn't among the current ones makes no mission too late, nor does its end touch
    // one that is already cleared or claimed.
    return event != events.end() && (*event)->AchievableEndDate < now && Is(mission, MissionState::NotClear);
}

bool IsReceivable(const MissionData& mission, DateTime now)
{
    // Cleared means done but not yet paid; once the reward is taken the state is Claimed and this
    // no longer holds.
    return Is(mission, MissionState::Cleared) && mission.IsAvailableTime(now);
}

}

void MissionCategoryButton::Show(const Models::MissionCategory& category)
{
    // The type becomes the tab's key. ShowMarks and the menu turn it back into a type, so the
    // numbers must stay the same both ways.
    Initialize(static_cast<int>(category.Type));
    SetText(category.Name);
    const bool hasPicture = !Models::IsNone(category.IconAssets);
    // The drawn sign is only for categories without a picture of their own; otherwise it is
    // emptied and the picture is loaded in its place.
    Sign->SetIcon(hasPicture ? "" : SignOf(category.Type));
    if (hasPicture) ItemAssetLoader::LoadAndSetSprite(category.IconAssets + ".png", Sign);
}

void MissionCategoryButton::ShowMarks()
{
    const auto type = Models::MissionType{Key()};
    const auto missions = gv::Instance().GetMissionsByType(type);
    const auto waits = [](const auto& mission) { return Is(*mission, MissionState::Cleared); };
    const auto isTaken = [](const auto& mission) { return Is(*mission, MissionState::Claimed); };
    ClearImage->SetActive(std::ranges::all_of(missions, isTaken));
    // Two things raise this mark: a reward that waits, or a category the player hasn't opened
    // since it became new.
    NotifyImage->SetActive(std::ranges::any_of(missions, waits) || MissionSaveUnreadCategory::IsCategoryNew(type));
}

void MissionMenu::OnEnable()
{
    const auto asked = gv::Instance().SceneParameter.GetMissionSceneParameter();
    // The tabs must be there before Open, which goes through them to mark the selected one.
    ShowCategories();
    // The number of the asked scene is taken as the mission type, so the two enums have to agree.
    // Without a wish it is the daily ones.
    Open(asked == MissionSceneEnum::None ? Models::MissionType::Daily
                                         : Models::MissionType{static_cast<std::int32_t>(asked)});
}

void MissionMenu::OnStart()
{
    Bind(ReceiveAllButton, _canReceive, MenuButtonType::Common, [this] {
        // Gathered at the tap and not when binding, so it follows the open category and the time
        // of day.
        std::vector<std::string> ids;
        for (const auto& mission : ReceivableMissions()) ids.push_back(mission->MissionMaster->ID);
        return ReceiveMission(std::move(ids), true);
    });
    TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::Mission).Subscribe().AddTo(this);
}

void MissionMenu::ShowCategories()
{
    DestroyChildren(*CategoryParent);
    _categories.clear();
    const auto master = MasterLoader::GetMaster<Models::MissionCatalogue>("MISCatalogue");
    // Without the catalogue there are no tabs, and the loops over them later do nothing.
    if (!master) return;
    // Sorted as a copy, which leaves the master data in its own order.
    auto categories = master->MissionCategories;
    std::ranges::stable_sort(categories, {}, &Models::MissionCategory::Priority);
    const auto isThere = [now = OrvaneDateTime::Now()](const auto& mission) { return mission->IsAvailableTime(now); };
    for (const auto& category : categories) {
        const auto missions = gv::Instance().GetMissionsByType(category.Type);
        // A category that isn't permanent needs at least one mission within its time to get a tab.
        // A permanent one gets it even when empty.
        if (!category.IsPermanent && std::ranges::none_of(missions, isThere)) continue;
        const auto button =
            TemplateFactory::Clone<MissionCategoryButton>(*CategoryTemplate, {.parent = CategoryParent.Get()});
        button->Show(category);
        button->SubscribeClickButton(ButtonBlock(), MenuButtonType::Tab);
        button->OnTap()
            .Subscribe([this](int type) {
                // A tap on the open tab is ignored, or it would throw the list back to its top.
                if (type != static_cast<int>(_currentCategory)) Open(Models::MissionType{type});
            })
            .AddTo(this);
        _categories.push_back(button);
    }
}

void MissionMenu::Open(Models::MissionType type)
{
    _currentCategory = type;
    for (const auto& button : _categories) button->ChangeSelected(button->Key() == static_cast<int>(type));
    // Before Refresh, as that redraws the marks and this tab would otherwise still show as new.
    MissionSaveUnreadCategory::SetCategoryFlagDown(type);
    Refresh(true);
}

void MissionMenu::Refresh(bool toTop)
{
    const auto now = OrvaneDateTime::Now();
    const auto all = gv::Instance().GetMissionsByType(_currentCategory);
    Missions missions;
    // One pass for each state puts what can be taken first, then what is still to do, then what is
    // claimed. Missions that stand as NotClear, Claimed, Cleared come out as Cleared, NotClear,
    // Claimed; within one state the order is kept.
    for (const auto state : {MissionState::Cleared, MissionState::NotClear, MissionState::Claimed}) {
        std::ranges::copy_if(all, std::back_inserter(missions), [&](const auto& mission) {
            return Is(*mission, state) && mission->IsAvailableTime(now) && !IsTooLate(*mission, now);
        });
    }
    NoMission->SetActive(missions.empty());
    MissionParent->Show<MissionNode>(missions, [this](MissionNode& node, const auto& mission) {
        node.Initialize(mission, [this](const std::string& id) { return AsStream(ReceiveMission({id}, false)); });
    });
    if (toTop) MissionScroll->ScrollToTop();
    for (const auto& button : _categories) button->ShowMarks();
    // Looks at the present category alone, so rewards in other tabs don't enable the button.
    _canReceive.Set(!ReceivableMissions().empty());
}

MissionMenu::Missions MissionMenu::ReceivableMissions() const
{
    auto missions = gv::Instance().GetMissionsByType(_currentCategory);
    // Only the local list is thinned out; the missions in gv stay as they are.
    std::erase_if(missions, [now = OrvaneDateTime::Now()](const auto& one) { return !IsReceivable(*one, now); });
    return missions;
}

// Takes the rewards of the given missions. If the day has changed since the last scene it ends
// before the server is asked, and nothing is shown or stored.
Flow<Unit> MissionMenu::ReceiveMission(std::vector<std::string> ids, bool isReceiveAll)
{
    if (EtcHelper::CheckDayChangedSinceLastScene()) co_return;
    const auto reply = co_await AskServer([ids] { return ServerAPI::ReceiveMissionAsObservable({.MissionIDs = ids}); });
    std::vector<Gift> gifts;
    for (const auto& item : reply.Rewards) gifts.push_back(Gift::Of(*item));
    // Pass points are added from the master data to the rewards in the reply, one entry for each
    // asked mission that gives any. Missions worth 0, 50 and 100 points add two entries, of 50 and
    // 100.
    for (const auto& mission : gv::Instance().Missions) {
        const auto& master = *mission->MissionMaster;
        if (master.PassPoint == 0 || std::ranges::count(ids, master.ID) == 0) continue;
        // Whatever isn't the event pass is counted as the normal one.
        const bool isEvent = master.SeasonPassCategory == Models::SeasonPassType::Event;
        gifts.push_back({.Count = master.PassPoint,
                         .Pass = isEvent ? Models::SeasonPassType::Event : Models::SeasonPassType::Normal});
    }
    RewardDialog->Show(std::move(gifts));
    co_await gv::Instance().Store(reply);

    const auto& state = gv::Instance();
    if (const auto leader = state.CurrentParty().LeaderCharacter()) {
        CharacterVoice(leader->Character()).Play(&Models::CharacterVoiceNames::MissionReceiveVoiceName);
    }
    // Counted after the reply is stored, so the missions just claimed are no longer in it.
    UserConfig::SetClearedMissionCount(static_cast<int>(std::ranges::count_if(
        state.Missions, [](const auto& mission) { return Is(*mission, MissionState::Cleared); })));
    // After taking all the list goes back to its top; after a single one the player keeps his
    // place.
    Refresh(isReceiveAll);

    // The word about the limit waits until the rewards are closed, so that the two windows don't
    // cover each other.
    co_await RewardDialog->OnClose().First();
    if (reply.AnyOverLimitItem) {
        co_await MessageBox::Confirm("確認", "所持上限の為、メールボックスに送付しました");
    }
    co_await OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
}

}
