#include "engine/app/content.h"
#include "engine/object/template.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/world_figure.h"
#include "game/run/run_view.h"
#include "game/run/stage_environment_settings.h"

// One place of the world to look at: a party runs over a course that passes by for ever. It plays nothing.
namespace tools {

using namespace engine;
using namespace Orvane;

class ScenerySample : public Component {
private:
    void OnCreate() override;
    void OnUpdate() override;

    std::string Environment = "environment_prairie.asset";
    bool AtBoss = false;
    float Speed = 10;
    float Length = 60;  // after which the course is the same again
    Ref<Entity> StageRoot;
    Ref<Entity> Party;
    Ref<RunView> View;
    Ref<VirtualCamera> MainVirtualCamera;
    Ref<DirectionalLight> Sun;
    Ref<WorldBendController> Bend;
    std::shared_ptr<StageEnvironmentSettings::EnvironmentApplier> _applier;
};

FIELDS(ScenerySample, Environment, AtBoss, Speed, Length, StageRoot, Party, View, MainVirtualCamera, Sun, Bend)

void ScenerySample::OnCreate()
{
    const auto& settings = Settings<StageEnvironmentSettings>(Environment);
    _applier = std::make_shared<StageEnvironmentSettings::EnvironmentApplier>(settings, Sun, Bend);
    AtBoss ? _applier->ChangeBossEnvironment() : _applier->ChangeNormalEnvironment();
    View->SetStageRoot(StageRoot);
    MainVirtualCamera->Follow = Party;
}

void ScenerySample::OnUpdate()
{
    float& z = StageRoot->place.position.z;
    z -= Speed * Time().delta;
    if (z < -Length) z += Length;
}

}
