/*
 * Runs a chosen quest's stage with a chosen party and stages the changes between its acts. PlayAll
 * is the thread through it: tables, choice, Load, then Run, which hands this object to the
 * coordinator as the director of the acts. The directions share the white fader and the rush
 * attack: EndBoss leaves a suspended rush standing, and CloseRush ends it when the extra boss or
 * the bonus stage begins. The loader exists only from Load on, the environment and the controlled
 * player only from Run on.
 */
#include "tools/scenes/course_editor.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "engine/scenery/camera_rig.h"
#include "framework/app/scenes.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/observable.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/stage.h"
#include "game/data/user/user_character.h"
#include "game/enemies/enemy_controller.h"
#include "game/ingame/announcement.h"
#include "game/ingame/boss_start_direction.h"
#include "game/ingame/run_theatre.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/motions/effect_manager.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"
#include "game/run/run_view.h"
#include "game/run/time_scaler.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/fade_controller.h"
#include "game/ui/fader.h"
#include "tools/scenes/all_tables.h"

namespace Orvane {

FIELDS(CourseEditor, Coordinator, View, Theatre, Rush, WhiteFader, LetterBoxAnimator, BossStart, ExtraBoss, BonusStage,
       QuestSelectNodeTemplate, QuestSelection, SelectUI, BackButton, StartRun, InGameMenu, HPText, DamageText,
       CharacterSelections, CoolTimes, Default_IDs)

using engine::Format;

namespace {

constexpr float Fade_Out_Time = 3;
constexpr double Damage_Time = 2;  // that the last damage is read

}

void CourseEditor::OnStart()
{
    BrindleBehaviour::OnStart();
    LetterBoxAnimator->Self().SetActive(false);  // as long as nothing is staged
    // Subscribed before PlayAll, so that the player can leave while the tables are still being
    // read. Take(1) ignores further presses while the transition is under way.
    BackButton->OnClick().Take(1).FlatMap([this](Unit) { return AsStream(Exit()); }).Subscribe().AddTo(this);
    PlayAll().Subscribe().AddTo(this);
}

void CourseEditor::OnDestroy()
{
    // Still null if the scene is left before Run has made it.
    if (_environmentApplier) _environmentApplier->Dispose();
    if (const auto effects = EffectManager::TryInstance()) effects->ResetPool();
}

Flow<Unit> CourseEditor::PlayAll()
{
    // Both lists below are filled from the tables, so these have to be there first.
    co_await tools::LoadAllTables();
    OfferCharacters();
    OfferQuests();
    co_await StartRun->OnClick().First();
    // Load and Run read the choice from the windows and from _currentQuest, so it is closed to
    // changes before they start.
    StartRun->SetInteractable(false);
    SelectUI->SetActive(false);
    co_await Load();
    Run();
}

// ---- Choosing ----

void CourseEditor::OfferCharacters()
{
    std::vector<std::string> ids;
    for (const auto& row : MasterHelper::GetMaster<Models::CharacterCatalogue>("CHRCatalogue")->Characters) {
        ids.push_back(row.ID);
    }
    for (std::size_t i = 0; i < CharacterSelections.size(); ++i) {
        // Each window needs its own entry in Default_IDs; at() throws if there are fewer.
        CharacterSelections[i]->CreateSelection(ids, Default_IDs.at(i));
        // All windows but this one: for the second of three, the first and the third.
        auto others = CharacterSelections;
        others.erase(others.begin() + static_cast<std::ptrdiff_t>(i));
        CharacterSelections[i]->LinkOtherSelections(others);
    }
}

void CourseEditor::OfferQuests()
{
    const auto quests = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue");
    for (const auto& quest : quests->Quests) {
        const auto node =
            TemplateFactory::Clone<QuestSelectNode>(*QuestSelectNodeTemplate, {.parent = QuestSelection.Get()});
        node->SetQuest(quest);
        // Serves the default and the clicks alike. _oldSelect is the one node that is marked;
        // picking it again skips Deselect.
        const auto choose = [this, node](const Models::QuestPtr& chosen) {
            if (_oldSelect && _oldSelect != node) _oldSelect->Deselect();
            node->Select();
            _oldSelect = node;
            _currentQuest = chosen;
        };
        // Only the first quest finds nothing chosen yet, so there is a quest to run even if Start
        // is pressed without a click on the list.
        if (!_currentQuest) choose(quest);
        node->OnClickAsObservable().Subscribe(choose).AddTo(this);
    }
}

// ---- The run ----

Flow<Unit> CourseEditor::Load()
{
    gv::Instance().SelectedQuest = _currentQuest;
    _loader = std::make_unique<InGameLoader>(_currentQuest->StageID, Stream<StageLoadParameter>());
    Coordinator->Open(_loader->NetworkObjectPool(), nullptr);
    // The stage has to be loaded before it is published as SelectedStage and before the pace maker
    // and the player are instantiated.
    co_await _loader->OnLoaded();
    gv::Instance().SelectedStage = _loader->Stage();

    Coordinator->Netplay().Instantiate("Templates/InGame/PaceMaker", {});
    net::List party;
    // One JSON entry per window, in the order of the windows: the character's master data with the
    // levels that were picked there.
    for (const auto& selection : CharacterSelections) {
        UserCharacter character(MasterLoader::GetMaster<Models::Character>(selection->CurrentCharacterID()));
        character.LV = selection->CurrentLV();
        character.ActionLV = selection->CurrentActionLV();
        character.PassiveLV = {selection->CurrentPassive1LV(), selection->CurrentPassive2LV(),
                               selection->CurrentPassive3LV()};
        character.Evolution = selection->CurrentEvolutionCount();
        party.emplace_back(ToJson(CharacterStrength(character)));
    }
    Coordinator->Netplay().Instantiate("Templates/InGame/Player", {}, {}, party);
    // Run uses MyPlayer without a check, so it must not begin before the player is there and the
    // pace makers have all spawned.
    co_await Observable::WaitForTrue(
        [this] { return Coordinator->MyPlayer() && Coordinator->PaceMakerManager().IsAllSpawned(); });
}

void CourseEditor::Run()
{
    SoundPlayer::Instance().CrossFadeBGM(_currentQuest->BGM, 1, 1, 0, 1, true);
    // Shared, because the boss's direction is given it too.
    _environmentApplier = std::make_shared<StageEnvironmentSettings::EnvironmentApplier>(
        Settings<StageEnvironmentSettings>(_loader->Stage()->Environment + ".asset"), Theatre->Sun, Theatre->WorldBend);
    _environmentApplier->ChangeNormalEnvironment();

    Coordinator->Initialize(*_loader, *this);
    const auto player = Coordinator->MyPlayer();
    player->Initialized(0);
    player->Ready();
    View->SetStageRoot(&Coordinator->StageRoot());
    for (const auto& camera : Theatre->Self().GetAllInChildren<VirtualCamera>()) camera->Follow = &player->Self();
    Theatre->FollowCourse(*Coordinator);
    BossStart->Initialize(Theatre, WhiteFader, LetterBoxAnimator);
    // This and ShowPlayer subscribe before the coordinator runs, so that the start of a rush or a
    // change of HP is not missed.
    WatchRush();
    InGameMenu->SetActive(true);
    ShowPlayer();
    Coordinator->Run();
    player->StartRun();
    // Set last: whoever watches ControlPlayer gets a player whose run has been started.
    _controlPlayer.Set(player);
}

void CourseEditor::ShowPlayer()
{
    // Goes by the number of labels; a party with fewer characters makes at() throw.
    for (std::size_t i = 0; i < CoolTimes.size(); ++i) Bind(*Coordinator->MyPlayer()->AllCharacter().at(i), i);
    auto& hp = Coordinator->Hp;
    // HP below zero are shown as 0, so -5 of 100 reads "0 / 100".
    hp.Subscribe([this](int now) {
          HPText->SetText(Format("{0} / {1}", std::max(now, 0), Coordinator->MaxHp.Value()));
      }).AddTo(this);
    // A fall from 100 to 70 shows 30. SwitchMap drops the timer that is running at each new
    // change, so the text is cleared Damage_Time seconds after the last one and not in the middle
    // of it.
    hp.Pairwise()
        .SwitchMap([this](const std::pair<int, int>& change) {
            DamageText->SetText(Format("{0}", change.first - change.second));
            return Timer(Damage_Time);
        })
        .Subscribe([this](std::int64_t) { DamageText->SetText(""); })
        .AddTo(this);
}

void CourseEditor::Bind(const Character& character, std::size_t place)
{
    const auto text = CoolTimes[place];
    // Written anew when either time changes, with the latest value of the other. The handler keeps
    // the label and the name, as it outlives this call, but not the reference to the character.
    CombineLatest(character.RemainSkillCoolTime(), character.RemainChangeCoolTime())
        .Subscribe([text, name = character.Self().Name()](const auto& rest) {
            const auto& [skill, change] = rest;
            text->SetText(Format("{0}  CT:{1:F1}  CCT:{2:F1}", name, skill, change));
        })
        .AddTo(this);
}

// ---- Its turning points ----

void CourseEditor::WatchRush()
{
    Rush->Initialize({}, LetterBoxAnimator);
    // If a rush starts while another is still being played, SwitchMap lets go of the earlier
    // stream.
    Coordinator->Events.StartRushAttack.SwitchMap([this](const auto& param) { return Rush->Play(param); })
        .Subscribe()
        .AddTo(this);
}

Stream<Unit> CourseEditor::PlayEndJourneyActDirection()
{
    // Defer begins the fade when the stream is subscribed to, not when it is asked for.
    return Defer([this] { return WhiteFader->FadeOut(Fade_Out_Time); });
}

Stream<Unit> CourseEditor::PlayBeginBossActDirection(EnemyController& boss)
{
    // The master data are taken at once, so that the deferred part holds no reference to the boss.
    return Defer([this, master = boss.Emy()] { return AsStream(BossStart->Show(master, _environmentApplier)); });
}

Flow<Unit> CourseEditor::EndBoss()
{
    Rush->HoldTime();
    // Goes on once the rush is over or suspended. Without a rush the screen is faded out here; a
    // suspended one is left as it is for CloseRush. The speed goes back to 1 in both cases, after
    // the wait.
    co_await Observable::WaitForTrue([this] { return !Rush->IsRush() || Rush->WasSuspend().Value(); });
    if (!Rush->IsRush()) co_await WhiteFader->FadeOut(-1);
    TimeScaler::SetInGameSpeed(1);
}

Flow<Unit> CourseEditor::CloseRush()
{
    // Without a rush the next direction follows at once. Otherwise it is held back until the rush
    // is closed, the fade is done and the rush no longer forbids control.
    if (!Rush->IsRush()) co_return;
    Rush->Close(true);
    co_await WhiteFader->FadeIn(-1);
    co_await Observable::WaitForFalse([this] { return Coordinator->IsControlForbiddenBy(RunHolder::Rush); });
}

Stream<Unit> CourseEditor::PlayBeginExtraBossActDirection(EnemyController&)
{
    return Defer([this] { return AsStream(CloseRush()); }).Then([this](Unit) { return ExtraBoss->Show(WhiteFader); });
}

Stream<Unit> CourseEditor::PlayBeginBonusActDirection(const Models::TreasureHunterMission&)
{
    return Defer([this] { return AsStream(CloseRush()); }).Then([this](Unit) { return BonusStage->Show(WhiteFader); });
}

Stream<Unit> CourseEditor::PlayEndBonusActDirection()
{
    return Defer([this] { return WhiteFader->FadeOut(-1); });
}

Flow<Unit> CourseEditor::Exit()
{
    co_await SceneTransitionController::Transition("Startup", std::make_shared<FadeWhiteColorTransitionController>());
}

}
