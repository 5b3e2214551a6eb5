#include "game/ingame/in_game.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/timeline.h"
#include "engine/app/content.h"
#include "engine/core/json.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/combine.h"
#include "engine/scenery/camera_rig.h"
#include "engine/ui/display.h"
#include "framework/app/quality_management.h"
#include "framework/core/logging.h"
#include "framework/rx/alarm.h"
#include "framework/rx/observable.h"
#include "game/bosses/boss_lines.h"
#include "game/data/models/quest.h"
#include "game/data/models/stage.h"
#include "game/ingame/announcement.h"
#include "game/ingame/boss_start_direction.h"
#include "game/ingame/drop_item_manager.h"
#include "game/ingame/run_display.h"
#include "game/ingame/run_theatre.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/ingame/rush/dusk_sky.h"
#include "game/ingame/state_icons.h"
#include "game/ingame/team_honours.h"
#include "game/ingame/tutorial_controller.h"
#include "game/motions/animation_event_observable.h"
#include "game/motions/effect_manager.h"
#include "game/player/character.h"
#include "game/player/character_strength.h"
#include "game/player/player_controller.h"
#include "game/quest/quest_helper.h"
#include "game/run/backdrop.h"
#include "game/run/lane.h"
#include "game/run/losses.h"
#include "game/run/pace_maker.h"
#include "game/run/patience.h"
#include "game/run/run_coordinator.h"
#include "game/run/run_view.h"
#include "game/run/team_feats.h"
#include "game/server/error_handler.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/session/session_manager.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/fade_controller.h"
#include "game/ui/fader.h"
#include "game/ui/screen_drawings.h"

namespace Orvane {

FIELDS(InGame, Coordinator, View, Display, Theatre, Rush, WhiteFader, LetterBoxAnimator, Dusk, DropItems,
       QuestReadyAnimation, QuestStartAnimation, QuestOverAnimation, QuestEndAnimation, StartAnimationObservable,
       BossStart, ExtraBoss, BonusStage, Speech, Tutorial, Honours)

namespace {

constexpr float ArrowHeight = 0.5f;    // over the own party in a team; what else stands there makes room for it
constexpr double Longest_Drawing = 2;  // of what the first frames need; the rest comes when it shows

// The own party, as the others need to know it.
net::List PartyData()
{
    net::List data;
    for (const auto& character : gv::Instance().CurrentParty().Characters()) {
        data.emplace_back(ToJson(CharacterStrength(*character)));
    }
    return data;
}

}

void InGame::OnStart()
{
    BrindleBehaviour::OnStart();
    gv::Instance().NoCheckLeaveHome = false;
    EffectManager::Instance().ResetPool();
    SoundPlayer::Instance().ClearPlayingLoopSFXList();
    OrvaneAssetsDownloader::ClearUnusedAssets();
    PlayStageBGM();

    const auto& session = SessionManager::Instance().CurrentSession();
    _room = session.First([](const SessionPtr& now) { return !now; })
                .FlatMap([this](const SessionPtr&) { return OnSessionLost(); })
                .Subscribe();
    if (!session.Value()) return;
    GetReady(session.Value())
        .Subscribe({}, [this](const std::exception_ptr& error) { GiveUpStart(error); })
        .AddTo(this);
    session.Value()
        ->OnReceiveChangeSceneRequest()
        .SwitchMap([room = session.Value()](const std::string& scene) { return room->LoadSceneAsync(scene); })
        .Subscribe()
        .AddTo(this);
}

void InGame::OnDestroy()
{
    _room.Dispose();
    if (_environmentApplier) _environmentApplier->Dispose();
    DrawingsAhead::Current().Forget();
    QualityManagement::Refresh();
}

void InGame::PlayStageBGM() const
{
    SoundPlayer::Instance().CrossFadeBGM(gv::Instance().SelectedQuest->BGM, 1, 1, 0, 1, true);
}

// ---- The members gather ----

Flow<Unit> InGame::GetReady(SessionPtr session)
{
    _gathering = std::make_unique<RunGathering>(session);
    const auto parties = AsStream(_gathering->Parties()).FlatMap([](auto all) { return FromList(std::move(all)); });
    _loader = std::make_unique<InGameLoader>(gv::Instance().SelectedQuest->StageID, parties);
    Coordinator->Open(_loader->NetworkObjectPool(), &session->Client());
    _gathering->TellParty();
    co_await Load();
    Spawn();
    _gathering->ResetLoadTemplateComplete();
    co_await _gathering->HaveAllSpawned([this](int number) { return HasSpawned(number); });
    RestartPhysicsStep();  // how long things took to load must not decide in which frames the run takes its steps
    Coordinator->Initialize(*_loader, *this);
    // The host's course may still be on its way. Who stood anywhere before it comes would stand in a heap.
    co_await Patience::ForHost(
        Observable::WaitForTrue([this] { return Coordinator->Stage().NewerBlock() != nullptr; }));
    SetUp();
    co_await PlayStartDirection();
}

Flow<Unit> InGame::Load()
{
    co_await _gathering->AreAllHere();
    co_await _loader->OnLoaded().Timeout(RunGathering::Longest_Load);
    _gathering->SetLoadTemplateComplete();
    co_await _gathering->HaveAllLoaded();
}

void InGame::Spawn() const
{
    auto& netplay = Coordinator->Netplay();
    netplay.Instantiate("Templates/InGame/PaceMaker", {});
    netplay.Instantiate("Templates/InGame/Player", {}, {}, PartyData());
}

bool InGame::HasSpawned(int number) const
{
    return Coordinator->PaceMakerManager().IsSpawned(number) &&
           std::ranges::any_of(Coordinator->Players(),
                               [&](const auto& one) { return one && one->PlayerNum() == number; });
}

// ---- The run stands ----

void InGame::SetUp()
{
    const auto environment = _loader->Stage()->Environment + ".asset";
    _environmentApplier = std::make_shared<StageEnvironmentSettings::EnvironmentApplier>(
        Settings<StageEnvironmentSettings>(environment), Theatre->Sun, Theatre->WorldBend);
    _environmentApplier->ChangeNormalEnvironment();
    _participants = _gathering->Participants();
    Own<TeamFeats>().Clear();
    Own<Losses>().Clear();

    for (const auto& player : Coordinator->Players()) {
        if (player) SetUp(*player);
    }
    _questMissionManager = std::make_unique<QuestMission::QuestMissionManager>(*Coordinator);
    View->SetStageRoot(&Coordinator->StageRoot());
    const Ref<Entity> party = &Coordinator->MyPlayer()->Self();
    for (const auto& camera : Theatre->Self().GetAllInChildren<VirtualCamera>()) camera->Follow = party;
    DropItems->Initialize(*Coordinator, party);
    Display->Bind(*Coordinator);
    BossStart->Initialize(Theatre, WhiteFader, LetterBoxAnimator);
    if (gv::Instance().CurrentUser.Status.TutorialStep == TutorialStep::Run) Tutorial->Standby(*Coordinator, _pause);
    MakeDrawings();
    WatchCourse();
    WatchRush();
    PlayToEnd().Subscribe().AddTo(this);
}

// Whatever may come up on the way must not halt the run.
void InGame::MakeDrawings() const
{
    _loader->MakeDrawings();
    for (const auto& logo : {QuestReadyAnimation, QuestStartAnimation, QuestOverAnimation, QuestEndAnimation}) {
        PrepareScreen(logo->Self());
    }
    for (const Entity* screen : {&BossStart->Self(), &ExtraBoss->Self(), &BonusStage->Self(), &Speech->Self()}) {
        PrepareScreen(*screen);
    }
    for (const auto& boss : QuestHelper::BossesOf(*gv::Instance().SelectedQuest)) BossStart->Prepare(boss);
    PrepareSky(_environmentApplier->BossSky(), Display::Current().Size());
}

void InGame::SetUp(PlayerController& player) const
{
    player.Initialized(player.MemberIndex());
    if (gv::Instance().CurrentUser.Status.TutorialStep == TutorialStep::Run) return;  // one thing after another
    const auto icons = player.Self().Find("BuffIcons");
    player.Get<PlayerUIStateIconController>()->Initialize(player, icons,
                                                          PlayerUIStateIconController::ParentType::Character);
    if (IsTeam() && !player.IsRemote()) icons->place.position.y += ArrowHeight;
    player.OnChangeBuffIconActive.Subscribe([icons](bool isShown) { icons->SetActive(isShown); }).AddTo(player);
}

// The eye is before the party until all are ready. Then the first act lets the bell ring.
Flow<Unit> InGame::PlayStartDirection()
{
    NextStart().Subscribe([this](Unit) { StartRun(); }).AddTo(this);
    co_await Race<Unit>({Observable::WaitForTrue([] { return DrawingsAhead::Current().IsEmpty(); }),
                         Timer(Longest_Drawing, Clock::Real).ToUnit()});
    co_await Alarm::Timer(0.5f);
    FadeController::Instance().IrisIn().Subscribe().AddTo(this);
    SoundPlayer::Instance().FadeOut(0.5f);  // the bell alone, and with its last stroke the music from its first bar
    SoundPlayer::Instance().PlayBGM("jingle_quest_start", 1, 0, 1, false, true);
    if (const auto mine = Coordinator->MyPlayer()) mine->CurrentCharacter().PlayQuestStartVoice();
    const auto start = Theatre->StartDirection;
    start->Bind("Eye", start->Self().Find(Coordinator->Players().size() > 1 ? "TeamCamera" : "StartCamera"));
    start->Play();
    co_await start->OnStopped();
    for (const auto& player : Coordinator->Players()) {
        if (player) player->AllReadyPlayerRotation();
    }
    if (const auto mine = Coordinator->MyPlayer()) mine->Ready();
}

void InGame::StartRun()
{
    Coordinator->PlaySFX("se_stage_start_smoke");
    SoundPlayer::Instance().PlayBGM(gv::Instance().SelectedQuest->BGM, 1, 0, 1, true, true);
    Coordinator->Run();
    for (const auto& player : Coordinator->Players()) {
        if (player) player->StartRun();
    }
    PlayStartEffect(Coordinator->MyPlayer()->CurrentLaneIndex());
}

// Dust under the feet of who starts on this lane.
void InGame::PlayStartEffect(int index) const
{
    Theatre->StartEffect->place.position.x = MiddleOfLane(index);
    for (const auto& dust : Theatre->StartEffect->GetAllInChildren<ParticleSystem>()) dust->Play();
}

// Nothing here can be mended by waiting: the player reads what is wrong, and the others go on without him.
void InGame::GiveUpStart(const std::exception_ptr& error)
{
    LogError("the run can't begin", error);
    _room.Dispose();
    SessionManager::Instance().StartLeaving(Session::DestroyCause::LeftSelf);
    FadeController::Instance().HideIris(true);
    OnErrorTransitionToTitle(Throw<Unit>(error)).Subscribe().AddTo(this);
}

}
