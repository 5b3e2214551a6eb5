/*
 * Sets up a run in code, without the game's own way into it, and warps the party to a chosen spot
 * of the course. Everything happens in one flow that starts with the component: tables, loader,
 * stage and environment come first, then the party is made, and only after a further frame is the
 * run initialised and started. The order matters, since each step uses what the ones before it
 * have put in place.
 */
#include "engine/app/content.h"
#include "engine/rx/flow.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/stage.h"
#include "game/data/user/user_character.h"
#include "game/player/character_strength.h"
#include "game/player/player_controller.h"
#include "game/run/in_game_loader.h"
#include "game/run/quiet_director.h"
#include "game/run/run_coordinator.h"
#include "game/run/run_view.h"
#include "game/run/stage_environment_settings.h"
#include "game/run/stage_load_parameter.h"
#include "game/state/gv.h"
#include "tools/scenes/all_tables.h"

// A block of the course as the party sees it, with all that its spawners bring. The party runs by itself, from Start
// on.
namespace tools {

using namespace engine;
using namespace Orvane;

class CourseSample : public Component {
private:
    void OnStart() override { Begin().Subscribe().AddTo(this); }
    Flow<Unit> Begin();
    float Where() const;

    std::string Stage = "STG9000001";  // has every block
    std::string Block = "block_stroll";
    // Counted from the beginning of the block, not of the course.
    float Start = 0;
    int Lane = 1;
    std::string Environment = "environment_prairie";
    Ref<RunCoordinator> Run;
    Ref<RunView> View;
    Ref<VirtualCamera> MainVirtualCamera;
    Ref<DirectionalLight> Sun;
    Ref<WorldBendController> Bend;
    std::unique_ptr<InGameLoader> _loader;
    QuietDirector _director;
    std::shared_ptr<StageEnvironmentSettings::EnvironmentApplier> _applier;
};

FIELDS(CourseSample, Stage, Block, Start, Lane, Environment, Run, View, MainVirtualCamera, Sun, Bend)

float CourseSample::Where() const
{
    // The first block made from the template counts: if it begins at 240 and Start is 15, the
    // party goes to 255. Without such a block, Start is counted from the beginning of the course.
    for (const auto& block : Run->Stage().ConnectedBlocks()) {
        if (block->Master->Template == Block) return block->AbsoluteDistance + Start;
    }
    return Start;
}

Flow<Unit> CourseSample::Begin()
{
    co_await LoadAllTables();
    _loader = std::make_unique<InGameLoader>(Stage, Stream<StageLoadParameter>());
    Run->Open(_loader->NetworkObjectPool(), nullptr);
    co_await _loader->OnLoaded();
    // A copy, so that the other environment doesn't get into the master data.
    const auto stage = std::make_shared<Models::Stage>(*MasterLoader::GetMaster<Models::Stage>(Stage));
    stage->Environment = Environment;
    gv::Instance().SelectedStage = stage;  // blocks look at it for their place

    _applier = std::make_shared<StageEnvironmentSettings::EnvironmentApplier>(
        Settings<StageEnvironmentSettings>(Environment + ".asset"), Sun, Bend);
    _applier->ChangeNormalEnvironment();
    Run->Netplay().Instantiate("Templates/InGame/PaceMaker", {});
    net::List party;
    for (const char* id : {"CHR1008001", "CHR1073002", "CHR1071003"}) {
        // Each member travels as JSON in the data that the player is made with, in the order of
        // this list.
        party.emplace_back(ToJson(CharacterStrength(UserCharacter(MasterLoader::GetMaster<Models::Character>(id)))));
    }
    Run->Netplay().Instantiate("Templates/InGame/Player", {}, {}, party);
    // The player made above gets a frame before Initialize and MyPlayer() are called.
    co_await NextFrame();

    Run->Initialize(*_loader, _director);
    const auto player = Run->MyPlayer();
    player->Initialized(Lane);
    player->Ready();
    View->SetStageRoot(&Run->StageRoot());
    MainVirtualCamera->Follow = &player->Self();
    Run->Events.DamageEvent.Subscribe([this](const auto&) { Run->Hp.Set(Run->MaxHp.Value()); })
        .AddTo(this);                            // for ever
    Run->Events.PrepareWarpEvent.OnNext(12000);  // beyond the last block
    co_await Timer(0.2);
    Run->Run();
    player->StartRun();
    // Asked for only here, because Where() searches the blocks that the run has connected by now.
    Run->Events.WarpEvent.OnNext(Where());
}

}
