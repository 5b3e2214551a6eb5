/*
 * Loads the selected home stage, starts the runners in it and counts what they gather. LoadAnew
 * finds or makes a scene that hasn't begun and calls Show, which picks a stage if there is none,
 * loads it, opens the coordinator, spawns the runners and leaves the start to Begin; this order
 * matters, as the later steps use what the earlier ones have made. The counts in _rewards come
 * from the preferences on creation, grow through event subscriptions, shrink in Claim and are
 * saved after a claim and on disable.
 */
#include "game/home/course/home_course_editor.h"

#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/app/content.h"
#include "engine/core/json.h"
#include "engine/core/random.h"
#include "engine/object/template.h"
#include "engine/scenery/camera_rig.h"
#include "framework/prefs/player_prefs.h"
#include "framework/rx/observable.h"
#include "game/data/helpers/notifications.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/quest.h"
#include "game/data/models/stage.h"
#include "game/data/tables/home_tables.h"
#include "game/home/course/home_player_get_reward_trigger.h"
#include "game/motions/effect_manager.h"
#include "game/player/character_strength.h"
#include "game/player/player_controller.h"
#include "game/run/in_game_loader.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"
#include "game/run/run_view.h"
#include "game/run/stage_load_parameter.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/state/progress.h"

namespace Orvane {

FIELDS(AutoPlayRewards, _coinCount, _itemCount)
FIELDS(HomeCourseEditor, Coordinator, View, Sun, WorldBend, MixedCamera)

namespace {

constexpr const char* Prefs_Key = "AutoPlayRewards";
constexpr const char* Runner = "Home/Runner";
constexpr const char* Pace_Maker = "Templates/InGame/PaceMaker";
constexpr const char* Notification_Title = "ソラボル";
constexpr const char* Notification_Text = "ステージ周回ボーナスが最大になりました。";

// Counts that are absent or can't be parsed become zero, so a damaged entry doesn't stop the
// course.
AutoPlayRewards Saved()
{
    const auto text = PlayerPrefsStaticInstance::GetString(Prefs_Key);
    if (text.empty()) return {};
    try {
        return FromJson<AutoPlayRewards>(text, Prefs_Key);
    } catch (const Exception& damaged) {
        LogWarning(damaged.Message());
        return {};
    }
}

// The same three heroes each time, with another one in front.
net::List PartyLedBy(std::size_t first)
{
    const auto members = gv::Instance().CurrentParty().Characters();
    net::List party;
    for (std::size_t i = 0; i < members.size(); ++i) {
        // The index wraps: members A, B, C with first = 1 give B, C, A. An empty party never
        // enters the loop, so nothing is divided by zero.
        CharacterStrength strength(*members[(first + i) % members.size()]);
        strength.EffectiveSkillLv = 1;
        party.emplace_back(ToJson(strength));
    }
    return party;
}

}

// ---- Its life

Flow<Ref<HomeCourseEditor>> HomeCourseEditor::LoadAnew()
{
    auto course = World::Current().Find<HomeCourseEditor>();
    // Only a course whose Show has never started can be used as it is; otherwise its scene is
    // replaced.
    if (course->_hasBegun) {
        co_await NextFrame();  // it may be the present one that asks
        World::Current().UnloadScene(*World::Current().FindScene(SceneName));
        course = LoadSceneFile(SceneName, LoadMode::Additive).Find<HomeCourseEditor>();
    }
    co_await course->Show();
    co_return course;
}

void HomeCourseEditor::OnCreate()
{
    BrindleBehaviour::OnCreate();
    EtcHelper::RegisterNotificationChannel(Notification_Title, Notification_Text,
                                           NotificationID::Retention_Reward_Full);
    _rewards = Saved();
}

void HomeCourseEditor::OnDisable() { Save(); }

void HomeCourseEditor::OnDestroy()
{
    if (_environmentApplier) _environmentApplier->Dispose();
    if (const auto effects = EffectManager::TryInstance()) effects->ResetPool();
}

void HomeCourseEditor::Save() const { PlayerPrefsStaticInstance::SetString(Prefs_Key, ToJson(_rewards)); }

// ---- The stroll begins

bool HomeCourseEditor::IsCurrent() const
{
    const auto& state = gv::Instance();
    // The check of _party comes before _currentHomeStage is read, which is null until FindStage
    // has run.
    return !_isOver && !_party.empty() && _party == state.CurrentParty().IDs &&
           _currentHomeStage->ID == state.CurrentUser.HomeStage.SelectedStageID;
}

Flow<Unit> HomeCourseEditor::Show()
{
    // Set before the first wait, so a Show that fails halfway also marks its scene as used and the
    // next LoadAnew replaces it.
    _hasBegun = true;
    co_await MasterHelper::LoadMaster<Models::HomeStage>("HomeStage");
    if (gv::Instance().CurrentUser.HomeStage.SelectedStageID.empty()) co_await ChooseFirstStage();

    std::vector<StageLoadParameter> party;
    for (const auto& one : gv::Instance().CurrentParty().Characters()) {
        const auto text = StageLoadParameterConverter::ParameterToString(*one);
        party.push_back(StageLoadParameterConverter::StringToStringParameter(text));
    }
    _loader = std::make_unique<InGameLoader>(FindStage().StageID, FromList(std::move(party)));
    co_await _loader->OnLoaded();
    // Waiting here has the runner's template loaded before SpawnRunners asks for it three times.
    co_await _loader->NetworkObjectPool().PreLoad({Runner});

    Coordinator->Open(_loader->NetworkObjectPool(), nullptr);
    Coordinator->Netplay().Instantiate(Pace_Maker, {});
    SpawnRunners();
    Begin();
}

// The player doesn't wait for that: he is at home already, and may touch whatever he likes.
Flow<Unit> HomeCourseEditor::ChooseFirstStage()
{
    const auto& first = MasterHelper::GetMaster<Models::HomeStage>("HomeStage")->HomeStages.at(0);
    // FindStage reads the choice from gv, so the reply must be stored first. No counts are sent
    // and _rewards stays as it is, ready for the next claim.
    co_await ServerAPI::UpdateHomeStageAsObservable({.StageID = first.ID})
        .FlatMap([](const Server::UpdateHomeStageResponse& reply) { return gv::Instance().Store(reply); });
}

const Models::Quest& HomeCourseEditor::FindStage()
{
    const auto& selected = gv::Instance().CurrentUser.HomeStage.SelectedStageID;
    // The selected ID leads to a home stage, whose StageID leads to the quest. _currentHomeStage
    // points into the master and isn't owned here.
    _currentHomeStage = MasterHelper::GetMaster<Models::HomeStage>("HomeStage")->HomeStages.Find(selected);
    if (!_currentHomeStage) throw KeyNotFoundException("no home stage " + selected);
    const auto& quests = MasterLoader::GetMaster<Models::QuestCatalogue>(MasterHelper::Quest_Catalogue)->Quests;
    const auto found = std::ranges::find(quests, _currentHomeStage->StageID, &Models::Quest::StageID);
    if (found == quests.end()) throw KeyNotFoundException("no quest leads to " + _currentHomeStage->StageID);
    return **found;
}

void HomeCourseEditor::SpawnRunners()
{
    for (std::size_t i = 0; i < Player_Count; ++i) {
        auto& runner = Coordinator->Netplay().Instantiate(Runner, {}, {}, PartyLedBy(i)).Self();
        runner.Get<HomePlayerGetRewardTrigger>()
            ->OnGetCoin()
            .Subscribe(
                [this](Unit) { _rewards._coinCount = std::min(_rewards._coinCount + 1, AutoPlayRewards::Most_Coins); })
            .AddTo(this);
        _players.push_back(runner.Get<PlayerController>());
    }
}

void HomeCourseEditor::Begin()
{
    _environmentApplier = std::make_shared<StageEnvironmentSettings::EnvironmentApplier>(
        Settings<StageEnvironmentSettings>(_loader->Stage()->Environment + ".asset"), Sun, WorldBend);
    _environmentApplier->ChangeNormalEnvironment();
    Coordinator->Initialize(*_loader, *this);
    for (int i = 0; i < Player_Count; ++i) {
        _players[i]->Initialized(i);
        _players[i]->AllReadyPlayerRotation();
    }
    View->SetStageRoot(&Coordinator->StageRoot());
    _loader->MakeDrawings();
    // Subscribed before Run, so that nothing from the first moment is missed.
    WatchCourse();
    Coordinator->Run();
    for (const auto& player : _players) player->StartRun();
    // Set last, since IsCurrent takes an empty _party for a course that doesn't run yet.
    _party = gv::Instance().CurrentParty().IDs;
}

void HomeCourseEditor::WatchCourse()
{
    Coordinator->Events.DefeatEnemyEvent
        .Subscribe([this](const EnemyController*) {
            // A roll at or above the rate gives nothing: with a rate of 2500 the rolls 0 to 2499
            // win, about one in four.
            if (SharedRandom().Range(0, 10000) >= _currentHomeStage->DropItemRate) return;
            _rewards._itemCount = std::min(_rewards._itemCount + 1, AutoPlayRewards::Most_Items);
        })
        .AddTo(this);
    Coordinator->Events.ChangeRunPauseState
        .Subscribe([this](bool isHeld) {
            // The two weights add up to 1 throughout. A quarter of the way into a hold the first
            // camera has 0.75 and the second 0.25; on release the same blend runs backwards.
            Count(this, 0.0f, 1.0f, 1, [this, isHeld](float share) {
                MixedCamera->SetWeight(0, isHeld ? 1 - share : share);
                MixedCamera->SetWeight(1, isHeld ? share : 1 - share);
            });
        })
        .AddTo(this);
    Coordinator->WasRunning.Changes()
        .IsFalse()
        .Subscribe([this](bool) {
            // Set before _ended fires: the home screen answers by asking IsCurrent, which must
            // already be false for it to load a new scene.
            _isOver = true;
            _ended.OnNext();
        })
        .AddTo(this);
}

// ---- What they have gathered

template<class Reply, class Ask> Flow<Reply> HomeCourseEditor::Claim(Ask ask)
{
    // The copy keeps what goes to the server apart from what the runners add while it answers:
    // with 40 coins sent and 43 counted by then, 3 remain. If the request throws, the flow ends
    // before anything is subtracted.
    const auto sent = _rewards;
    const Reply reply = co_await AskServer(
        [ask, sent] { return ask(sent).FlatMap([](const Reply& answer) { return gv::Instance().Store(answer); }); });
    _rewards._coinCount -= sent._coinCount;  // they have gone on meanwhile
    _rewards._itemCount -= sent._itemCount;
    Save();
    // Read from gv after the reply was stored. If that time lies 10 seconds back, the notification
    // is set for 28790 seconds from now.
    const auto full = gv::Instance().CurrentUser.HomeStage.LastRewardAcquisitionTime + TimeSpan(8, 0, 0);
    EtcHelper::SetLocalPushTime(Notification_Title, Notification_Text, false,
                                std::floor((full - OrvaneDateTime::Now()).TotalSeconds()),
                                NotificationID::Retention_Reward_Full);
    co_return reply;
}

Flow<Server::ReceiveHomeStageRewardResponse> HomeCourseEditor::ReceiveRewards()
{
    return Claim<Server::ReceiveHomeStageRewardResponse>([](const AutoPlayRewards& found) {
        return ServerAPI::ReceiveHomeStageRewardAsObservable(
            {.DropItemCount = found._itemCount, .DropCoinCount = found._coinCount});
    });
}

// Changing the stage is a claim too: the counts travel in the same request. The running course
// keeps its stage, and IsCurrent turns false once the selected ID differs.
Flow<Server::UpdateHomeStageResponse> HomeCourseEditor::ChangeStage(std::string stageID)
{
    return Claim<Server::UpdateHomeStageResponse>([stageID](const AutoPlayRewards& found) {
        return ServerAPI::UpdateHomeStageAsObservable(
            {.StageID = stageID, .DropItemCount = found._itemCount, .DropCoinCount = found._coinCount});
    });
}

}
