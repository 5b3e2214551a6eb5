#include <cmath>

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/rx/combine.h"
#include "engine/rx/run_to_end.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/world_sprite.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/rx/alarm.h"
#include "game/bosses/lane_mark.h"
#include "game/enemies/enemy_attackable.h"
#include "game/enemies/enemy_manager.h"
#include "game/home/home_transitions.h"
#include "game/ingame/drop_item_manager.h"
#include "game/ingame/in_game.h"
#include "game/ingame/run_display.h"
#include "game/ingame/run_report.h"
#include "game/ingame/run_theatre.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/ingame/rush/dusk_sky.h"
#include "game/ingame/team_honours.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/quest/quest_helper.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"
#include "game/run/verge.h"
#include "game/run/warning_area.h"
#include "game/server/error_messages.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/session/session_manager.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/fade_controller.h"
#include "game/ui/fader.h"
#include "game/ui/message_box.h"

// How a run ends: staged, told to the server once, and on to the result. Without its room what isn't won ends at home.

namespace Orvane {

namespace {

constexpr int Host_Lost = 36000;
constexpr int Room_Lost = 36001;

// The eye comes near, and neither a bush nor a wall may stand between it and the hero.
void ClearSight(const Vector3& hero)
{
    constexpr float behind = 1.2f, aside = 1.6f;
    for (const auto& verge : World::Current().FindAll<Verge>()) {
        for (auto* plant : verge->Self().Children()) {
            if (plant->place.WorldPosition().z < hero.z + behind) plant->SetActive(false);
        }
    }
    for (const auto& thing : World::Current().FindAll<WorldSprite>(false)) {
        const Vector3 way = thing->Place().WorldPosition() - hero;
        if (way.z < behind && std::abs(way.x) < aside) thing->SetEnabled(false);
    }
}

// Nobody strikes at who sits on the ground.
void HideAttacks()
{
    for (const auto& area : World::Current().FindAll<WarningArea>(false)) area->Self().SetActive(false);
    for (const auto& attack : World::Current().FindAll<EnemyAttackable>(false)) attack->Self().SetActive(false);
    for (const auto& mark : World::Current().FindAll<LaneMark>(false)) mark->DoReset();
}

}

Flow<Unit> InGame::PlayToEnd()
{
    Coordinator->OnComplete.Subscribe([this](Unit) { KeepRun(Report()); }).AddTo(this);
    co_await Race<Unit>({Coordinator->IsAllCompleted.IsTrue().ToUnit(),
                         Coordinator->GameOverReason
                             .Filter([](GameOverReasonType reason) { return reason != GameOverReasonType::None; })
                             .ToUnit()});
    if (Coordinator->IsGameOver()) {
        co_await GameOverAnimation();
    } else {
        co_await FinishAnimation();
    }
    const auto told = Finish();
    if (Coordinator->GameOverReason.Value() == GameOverReasonType::Retire) LeaveTheOthers();
    co_await told;
    const auto session = SessionManager::Instance().CurrentSession().Value();
    if (session) co_await session->LoadSceneAsync("Result");
}

// Who gives up may stay in the room for long, and read. Nobody waits for him at the next gate.
void InGame::LeaveTheOthers() const
{
    if (const auto pace = Coordinator->PaceMakerManager().MyPaceMaker()) pace->View().Destroy();
    if (const auto mine = Coordinator->MyPlayer()) mine->View().Destroy();
}

bool InGame::IsTeam() const { return Coordinator->Players().size() > 1; }

// A team ends together: side by side in the order of its badges, and all in sight.
void InGame::LineUp(VirtualCamera& eye) const
{
    constexpr float apart = 1.5f, width = 6.7f;
    eye.Following.x = 0;
    eye.Width = width;
    const auto& run = *Coordinator;
    const auto laneAt = [&](int lane) {
        return run.Stage().GetCoord(run.BasePosition(), Lane::FilterType::Player, lane);
    };
    const Vector3 middle = (laneAt(0) + laneAt(3)) / 2;
    const auto last = static_cast<float>(run.Players().size() - 1);
    for (const auto& player : run.Players()) {
        if (!player) continue;
        const float place = static_cast<float>(player->MemberIndex()) - last / 2;
        player->Get<Body>()->PlaceAt(middle + Vector3{place * apart, 0, 0});
    }
}

Flow<Unit> InGame::FinishAnimation()
{
    co_await Alarm::Timer(0.5f);
    auto& sounds = SoundPlayer::Instance();
    sounds.FadeOut(0.5f);
    sounds.PlayBGM("jingle_quest_clear", 1, 0, 1, false, true);
    Coordinator->MyPlayer()->CurrentCharacter().PlayQuestClearVoice();
    Coordinator->Events.OnEndQuest.OnNext(true);
    if (Rush->IsRush()) Rush->CloseFinishDirection();
    Display->SetActive(false);
    Theatre->ClearStage->place.position = Coordinator->MyPlayer()->Place().WorldPosition();
    ClearSight(Theatre->ClearStage->place.position);
    // Behind the white light the eye is there at once. Weather is somebody's mood: he feels better now.
    if (const auto brain = CameraBrain::Main()) brain->DefaultStyle = BlendStyle::Cut;
    if (IsTeam()) {
        LineUp(*Theatre->ClearStage->GetInChildren<VirtualCamera>(true));
        Honours->Show(*Coordinator);
    }
    Theatre->ClearStage->SetActive(true);
    _environmentApplier->ChangeNormalEnvironment();
    for (const auto& player : Coordinator->Players()) {
        if (!player) continue;
        player->OnChangeBuffIconActive.OnNext(false);
        player->OnChangeBuffEffectActive.OnNext(false);
        player->Clear();
        player->PlayQuestClearAnimation();
    }
    co_await WhiteFader->FadeIn(-1);
    co_await PlayLogo(QuestEndAnimation, "InGameLogo_QuestClear");
}

Flow<Unit> InGame::GameOverAnimation()
{
    if (IsTeam() && Coordinator->GameOverReason.Value() != GameOverReasonType::Retire) {
        constexpr float wide = 690;
        LineUp(*Theatre->ComfortCamera);  // first: from there they sink to the ground, also who was in the air
        const auto words = QuestOverAnimation->Self().Find("Words");
        words->Get<Rectangle>()->SetWidth(wide);
        words->Find("Text")->Get<Label>()->SetText("もういちど、みんなで！");
    }
    Coordinator->Events.OnEndQuest.OnNext(false);
    Rush->StopRush();
    Display->SetActive(false);
    ClearSight(Coordinator->MyPlayer()->Place().WorldPosition());
    if (const auto brain = CameraBrain::Main()) brain->DefaultStyle = BlendStyle::EaseInOut;
    // He may come down beside a stair, lower than where his party stands.
    Theatre->ComfortCamera->Follow = &Coordinator->MyPlayer()->CurrentCharacter().Self();
    Theatre->ComfortCamera->Self().SetActive(true);  // and rain
    constexpr float fallTime = 0.8f;
    Dusk->Begin(fallTime, DuskSky::Mood::Sad);
    EveryLateFrame().Subscribe([](Unit) { HideAttacks(); }).AddTo(this);  // volleys have begun that nobody calls back
    for (const auto& player : Coordinator->Players()) {
        if (player) player->OnChangeBuffIconActive.OnNext(false);
    }
    EnemyManager::Instance().PlayBossVoice(BossVoiceType::GameOver);
    auto& sounds = SoundPlayer::Instance();
    sounds.FadeOut(0.5f);
    sounds.PlayBGM("jingle_game_over", 1, 0, 1, false, true);
    co_await PlayLogo(QuestOverAnimation, "InGameLogo_GameOver");
}

// Who gave up or was lost doesn't stand among the winners.
std::vector<ResultPlayerParam> InGame::WhoIsThere() const
{
    auto there = _participants;
    std::erase_if(there, [this](const ResultPlayerParam& one) {
        return !one.Mine && std::ranges::none_of(Coordinator->Players(), [&](const auto& player) {
            return player && player->PlayerNum() == one.Index;
        });
    });
    return there;
}

RunEnd InGame::Report() const
{
    auto run = ReportOf(*Coordinator);
    run.Participants = WhoIsThere();
    run.Counts.EnemyDrops = DropsOf(DropItems->Materials());
    if (_questMissionManager) AddMissions(*_questMissionManager, run.Counts);
    return run;
}

// The room may be lost while the server is still told: there is one report for a run, whoever waits for it, and it goes
// on without the scene.
Stream<Unit> InGame::Finish()
{
    if (!_finish) {
        _finish = std::make_shared<ResultSubject<Unit>>();
        FinishRun(Report())
            .Subscribe([finish = _finish](Unit) { finish->OnNext({}); },
                       [finish = _finish](const std::exception_ptr& error) { finish->OnError(error); })
            .Detach();
    }
    return *_finish;
}

// Only the host declares a victory, and after the last boss there may be half a minute of treasure until then. Whoever
// has felled him doesn't lose that with the host.
void InGame::KeepVictory()
{
    const auto& run = *Coordinator;
    const auto bosses = QuestHelper::BossesOf(*gv::Instance().SelectedQuest).size();
    if (run.Complete.ClearTime != 0 || bosses == 0 || _felledBosses < bosses) return;
    Coordinator->Complete = {.ClearTime = run.ElapsedTime(),
                             .ClearMemberCount = static_cast<int>(run.Players().size()),
                             .ClearRushCount = static_cast<int>(run.Tallies.RushDamageList.size()),
                             .ClearHP = run.Hp.Value(),
                             .ClearMaxHP = run.MaxHp.Value()};
}

Flow<Unit> InGame::OnSessionLost()
{
    gv::Instance().IsTeamPlay = false;
    if (Coordinator->IsOpen() && Coordinator->IsInitialized.Value()) Coordinator->Stop();
    KeepVictory();
    const bool isHostLost = SessionManager::Instance().IsHostDisconnect();
    const bool isWon = Coordinator->Complete.ClearTime > 0;
    if (isHostLost && isWon) static_cast<void>(Finish());  // while the others who have won still stand here
    FadeController::Instance().HideIris(true);
    co_await MessageBox::Error(ErrorMessages::Get(isHostLost ? Host_Lost : Room_Lost).Message, "エラー");
    if (isHostLost || Coordinator->Complete.ClearTime != 0) co_await Finish();
    const auto style = std::make_shared<FadeAnimationTransitionController>();
    if (!isHostLost) {
        co_await SceneTransitionController::Transition("Caution", style);
    } else if (isWon) {  // what it has brought is shown as if nobody had gone
        co_await SceneTransitionController::Transition("Result", style);
    } else {
        const auto clear = [] { OrvaneAssetsDownloader::ClearUnusedAssets(); };
        co_await SceneTransitionController::Transition("Home",
                                                       std::make_shared<ToHomeTransitionController>(clear, style));
    }
}

}
