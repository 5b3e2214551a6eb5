#pragma once

#include <memory>

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"
#include "game/data/models/quest.h"
#include "game/run/act.h"
#include "game/run/in_game_loader.h"
#include "game/run/stage_environment_settings.h"
#include "tools/scenes/character_select_window.h"
#include "tools/scenes/quest_select_node.h"

namespace engine {
class Animator;
class VirtualCamera;
}

namespace Orvane {

class AlloutDirection;
class AppearExtraBossDirector;
class BonusStageDirector;
class BossStartDirection;
class Character;
class Fader;
class PlayerController;
class RunCoordinator;
class RunTheatre;
class RunView;

// Any quest's stage, run alone by any three, without quest menus, room and server:
//
//     Standby           the tables are read, quests and characters can be chosen
//     Select            until Start is pressed
//     Load              the stage and the three
//     Run               until the player leaves
//
// It stages the run's turning points as a quest does, only shorter.
class CourseEditor : public BrindleBehaviour, public ActDirector {
public:
    const Property<Ref<PlayerController>>& ControlPlayer() const { return _controlPlayer; }
    InGameLoader& Loader() const { return *_loader; }

    Stream<Unit> PlayBeginJourneyActDirection() override { return ReturnUnit(); }
    Stream<Unit> PlayEndJourneyActDirection() override;
    Stream<Unit> PlayBeginBossActDirection(EnemyController& boss) override;
    Stream<Unit> PlayEndBossActDirection(EnemyController&) override { return EndBoss(); }
    Stream<Unit> PlayBeginExtraBossActDirection(EnemyController& boss) override;
    Stream<Unit> PlayEndExtraBossActDirection(EnemyController&) override { return EndBoss(); }
    Stream<Unit> PlayBeginBonusActDirection(const Models::TreasureHunterMission& mission) override;
    Stream<Unit> PlayEndBonusActDirection() override;

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    Flow<Unit> PlayAll();
    void OfferQuests();
    void OfferCharacters();
    Flow<Unit> Load();
    void Run();
    void ShowPlayer();
    void Bind(const Character& character, std::size_t place);
    void WatchRush();
    Flow<Unit> EndBoss();
    Flow<Unit> CloseRush();
    Flow<Unit> Exit();

    Ref<RunCoordinator> Coordinator;
    Ref<RunView> View;
    Ref<RunTheatre> Theatre;
    Ref<AlloutDirection> Rush;
    Ref<Fader> WhiteFader;
    Ref<engine::Animator> LetterBoxAnimator;
    Ref<BossStartDirection> BossStart;
    Ref<AppearExtraBossDirector> ExtraBoss;
    Ref<BonusStageDirector> BonusStage;
    Ref<Entity> QuestSelectNodeTemplate;
    Ref<Entity> QuestSelection;
    Ref<Entity> SelectUI;
    Ref<engine::Button> BackButton, StartRun;
    Ref<Entity> InGameMenu;
    Ref<engine::Label> HPText, DamageText;
    std::vector<Ref<CharacterSelectWindow>> CharacterSelections;
    std::vector<Ref<engine::Label>> CoolTimes;  // of the three, below the run
    std::vector<std::string> Default_IDs;

    std::unique_ptr<InGameLoader> _loader;
    std::shared_ptr<StageEnvironmentSettings::EnvironmentApplier> _environmentApplier;
    Property<Ref<PlayerController>> _controlPlayer;
    Models::QuestPtr _currentQuest;
    Ref<QuestSelectNode> _oldSelect;
};

}
