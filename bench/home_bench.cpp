#include <benchmark/benchmark.h>

#include "engine/object/template.h"
#include "engine/render/screen.h"
#include "engine/ui/display.h"
#include "game/data/models/character.h"
#include "game/home/course/home_course_editor.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

// The stroll behind home: a frame's own work, and with its picture. Home has 8 ms for both, and 1 for the first.
static void StrollGoesOn(benchmark::State& state, bool isDrawn)
{
    GameStage stage;
    auto& user = gv::Instance().CurrentUser;
    user.HomeStage.SelectedStageID = "HST1000001";
    std::vector<std::string> party;
    for (const auto* id : {"CHR1008001", "CHR1073002", "CHR1071003"}) {
        user.Characters.push_back(std::make_shared<UserCharacter>(MasterLoader::GetMaster<Models::Character>(id)));
        party.emplace_back(id);
    }
    gv::Instance().Parties = {{.Name = "", .IDs = party}};
    engine::LoadSceneFile(HomeCourseEditor::SceneName);
    stage.Run(HomeCourseEditor::LoadAnew());
    const auto screen = engine::Screen::InMemory(750, 1334);
    const auto draw = [&] {
        engine::Display::Current().DrawTo(screen->Begin(engine::Color::Black));
        screen->End();
    };
    for (int i = 0; i < 120; ++i) stage.Frame(), draw();
    for (auto _ : state) {
        stage.Frame();
        if (isDrawn) draw();
    }
}
BENCHMARK_CAPTURE(StrollGoesOn, WithoutPicture, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StrollGoesOn, WithPicture, true)->Unit(benchmark::kMillisecond);
