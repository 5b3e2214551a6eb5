/*
 * Fills the home screen from gv each time it is enabled and drives the course behind it. Enabling
 * shows name, level, party and stage and then starts Stroll, which waits for the course scene,
 * replaces it if it is outdated and uncovers it; disabling cancels that flow and switches the
 * course off. The end of a course and a change of stage start Stroll again. Claims, by the receive
 * button or by changing the stage, go through _course and do nothing while it is empty.
 */
#include "game/home/course/home_ui_for_self.h"

#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/observable.h"
#include "game/data/master_helper.h"
#include "game/data/models/character.h"
#include "game/data/tables/home_tables.h"
#include "game/home/course/home_course_editor.h"
#include "game/home/course/home_receive_reward_button.h"
#include "game/home/course/home_stage_list_dialog.h"
#include "game/sound/character_voice.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"
#include "game/ui/common_sprite.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/message_box.h"
#include "game/ui/received_dialog.h"

namespace Orvane {

FIELDS(HomeUIForSelf, ToPlayer, PlayerIcon, PlayerNameText, PlayerLevel, Locations, Taps, AttributeBG, StillSky,
       ChangeStage, ReceiveButton, StageName, Countdown, StageListDialog, RewardResultDialog)

namespace {

// All together, whether it was found on the way or kept for the player.
std::vector<Gift> GiftsOf(const Server::HomeStageRewards& rewards)
{
    std::vector<Gift> gifts;
    // Both coin rewards become one gift: 120 found and 300 kept give a single entry of 420. Items
    // aren't merged, so the same one may be listed twice.
    const int coins = rewards.DropCoinReward->Value + rewards.RetentionCoinReward->Value;
    if (coins > 0) gifts.push_back({.Type = ItemType::G, .Count = coins});
    for (const auto* items : {&rewards.DropItemRewards, &rewards.RetentionItemRewards}) {
        for (const auto& item : *items) gifts.push_back(Gift::Of(*item));
    }
    return gifts;
}

}

void HomeUIForSelf::OnCreate()
{
    ScreenPart::OnCreate();
    for (std::size_t place = 0; place < Taps.size(); ++place) {
        Taps[place]->OnClick().Subscribe([this, place](Unit) { Play(place); }).AddTo(this);
    }
    Bind(ChangeStage, MenuButtonType::Common, [this] { return StageListDialog->Open(); });
    Bind(ReceiveButton, MenuButtonType::Common, [this] { return Receive(); });
    StageListDialog->OnChange()
        .SwitchMap([this](const std::string& stage) { return ChangeTo(stage); })
        .Subscribe()
        .AddTo(this);
}

void HomeUIForSelf::OnEnable()
{
    const auto& state = gv::Instance();
    const auto& favorite = state.GetUserFavoriteCharacter();
    // A favorite that the player doesn't own leaves the icon as it was.
    if (state.HasUserCharacter(favorite)) PlayerIcon->Initialize(state.GetUserCharacter(favorite));
    ShowName(state.CurrentUser.Name());
    PlayerLevel->SetText(state.CurrentUser.Status.LV);
    SetPlayerData();
    ShowStage();
    BeginStroll();
}

// A short name leaves the sky to the belfry.
void HomeUIForSelf::ShowName(const std::string& name)
{
    constexpr float around = 130, shortest = 250, longest = 402;
    PlayerNameText->SetText(name);
    // A text 100 wide gives 230 and is raised to 250, one of 200 gives 330, and one of 300 gives
    // 430 and is cut to 402.
    ToPlayer->SetWidth(std::clamp(PlayerNameText->WantedSize(longest).x + around, shortest, longest));
}

void HomeUIForSelf::OnDisable()
{
    // The flow is ended first, or it could switch the course on again behind a hidden home.
    _stroll.Clear();
    if (_course) _course->SetEnable(false);
}

// ---- The party

void HomeUIForSelf::SetPlayerData()
{
    // Ends loads still under way, as a late one would put its figure into a place that has been
    // filled anew.
    _figures.Clear();
    for (auto& figure : SpawnedCharacter) {
        if (const auto gone = std::exchange(figure, {})) gone->Destroy();
    }
    // Forgets the actions of the old figures, so that Play doesn't wait for one whose figure is
    // gone.
    _actions = {};
    const auto& party = gv::Instance().CurrentParty();
    const OwnedCharacter members[] = {party.LeaderCharacter(), party.AssistCharacter01(), party.AssistCharacter02()};
    for (std::size_t place = 0; place < Places; ++place) {
        if (!members[place]) continue;
        AttributeBG[place]->SetPicture(CommonSprite::GetAttributeBG(members[place]->Character()->Attributes));
        InstantiatePlayer(place, members[place]->ID).Subscribe().AddTo(_figures);
    }
}

Flow<Unit> HomeUIForSelf::InstantiatePlayer(std::size_t place, std::string characterID)
{
    const auto original = co_await CharacterAssetLoader::LoadUITemplate(characterID);
    auto& figure = TemplateFactory::Clone(*original, {.parent = Locations[place].Get()});
    // The leader stands twice as large as the other two.
    const float scale = place == 0 ? 0.75f : 0.375f;
    figure.place.scale = {scale, scale, scale};
    SpawnedCharacter[place] = &figure;
    figure.Get<SkeletonGraphicAnimationController>()->ForcePlayAction("launch_home", 0);
}

// While a figure is still at it a further tap does nothing.
void HomeUIForSelf::Play(std::size_t place)
{
    const auto& figure = SpawnedCharacter[place];
    auto& action = _actions[place];
    // A place has no figure until its template has loaded, and a tap there is ignored.
    if (!figure || (action && !action->IsCompleted.Value())) return;
    action = figure->Get<SkeletonGraphicAnimationController>()->ForcePlayAction("ResultUI_Win", 1);
    const auto& state = gv::Instance();
    CharacterVoice(state.GetUserCharacter(state.CurrentParty().IDs[place])->Character()).PlayTapCharacterVoice();
}

// ---- The stroll

// A failed one leaves the sky still, and is tried again when home shows the next time.
void HomeUIForSelf::BeginStroll()
{
    // Assigning to _stroll ends the flow it held, so two of them never work on the sky and the
    // course at once.
    _stroll =
        Stroll().Subscribe({}, [](const std::exception_ptr& error) { LogError("the stroll behind home", error); });
}

// Home is there before its course, which comes in from behind a still sky as soon as it has been drawn.
Flow<Unit> HomeUIForSelf::Stroll()
{
    co_await Observable::WaitForTrue([] { return World::Current().FindScene(HomeCourseEditor::SceneName) != nullptr; });
    _course = World::Current().Find<HomeCourseEditor>();
    // A course that still fits is just switched on. Otherwise the still sky goes up before
    // LoadAnew takes the old scene away.
    if (!_course->IsCurrent()) {
        StillSky->Self().SetActive(true);
        StillSky->SetAlpha(1);
        _course = co_await HomeCourseEditor::LoadAnew();
        ShowStage();  // the first stage is chosen with the first stroll
        // Tied to the course and not to home, so it goes with its scene. Made only after a reload,
        // it gives each course one subscription, however often home is shown.
        _course->OnEnded().Subscribe([this](Unit) { BeginStroll(); }).AddTo(*_course);
    }
    _course->SetEnable(true);
    // Asks the sky itself, because an earlier flow may have been cut off before its fade; then the
    // sky must still be cleared although this one reloaded nothing.
    if (!StillSky->Self().IsActiveSelf()) co_return;
    constexpr double longestDrawing = 2;  // seconds; the rest comes when it shows
    co_await Race<Unit>({Observable::WaitForTrue([] { return DrawingsAhead::Current().IsEmpty(); }),
                         Timer(longestDrawing, Clock::Real).ToUnit()});
    co_await WaitForCompleted(Count(this, 1.0f, 0.0f, 0.4f, [this](float alpha) { StillSky->SetAlpha(alpha); }));
    StillSky->Self().SetActive(false);
}

void HomeUIForSelf::ShowStage()
{
    const auto& home = gv::Instance().CurrentUser.HomeStage;
    Countdown->Show(home.LastRewardAcquisitionTime);
    MasterHelper::LoadMaster<Models::HomeStage>("HomeStage")
        .Subscribe([this, id = home.SelectedStageID](const auto& master) {
            // The master may arrive after this call has returned, so the ID was copied into the
            // lambda. One that the master doesn't know clears the label.
            const auto* stage = master->HomeStages.Find(id);
            StageName->SetText(stage ? stage->Name : "");
        })
        .AddTo(this);
}

Flow<Unit> HomeUIForSelf::ChangeTo(std::string stageID)
{
    if (!_course) co_return;
    const auto reply = co_await _course->ChangeStage(stageID);
    ShowStage();
    // With another stage selected IsCurrent is false, so this loads a new scene. It starts before
    // the rewards are shown, and the loading goes on while the player reads them.
    BeginStroll();
    co_await ShowRewards(reply);
}

Flow<Unit> HomeUIForSelf::Receive()
{
    if (!_course) co_return;
    const auto reply = co_await _course->ReceiveRewards();
    // Restarts the countdown from the time that the claim has stored, also when there is no gift
    // to show.
    ShowStage();
    if (GiftsOf(reply).empty()) {
        co_await MessageBox::Confirm("おみやげ", "まだ、なにもありません。\nもう少し走らせてあげてください。");
    } else {
        co_await ShowRewards(reply);
    }
}

Stream<Unit> HomeUIForSelf::ShowRewards(const Server::HomeStageRewards& rewards)
{
    auto gifts = GiftsOf(rewards);
    if (gifts.empty()) return ReturnUnit();
    RewardResultDialog->Show(std::move(gifts), Format("散歩で{0}、留守番で{1}ゴールド", rewards.DropCoinReward->Value,
                                                      rewards.RetentionCoinReward->Value));
    if (!rewards.AnyOverLimitItem) return ReturnUnit();
    // The note about the mailbox waits for the first end of the opening animation, so it doesn't
    // cover the gifts while they appear.
    return RewardResultDialog->OnCompleteStartAnimation().First().FlatMap(
        [](Unit) { return MessageBox::Confirm("確認", "所持上限の為、メールボックスに送付しました"); });
}

}
