/*
 * Measures how long the character screens take to open, and to scroll, for a player with many
 * characters. Each benchmark builds an Owner, shows his menu and runs frames of the stage. Those
 * that open something build a new Owner in each iteration while the clock is paused, since a
 * screen opens for the first time only once; scrolling keeps the same one throughout.
 */
#include <benchmark/benchmark.h>

#include "engine/render/screen.h"
#include "engine/ui/display.h"
#include "engine/ui/scroll_view.h"
#include "game/characters/growth/character_grow_window.h"
#include "game/characters/menu/character_list_window.h"
#include "game/characters/menu/character_menu.h"
#include "game/characters/party/party_edit.h"
#include "game/data/models/character.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

// The menu of a player who owns 200 characters.
struct Owner {
    // Stands before the menu, which is cloned through it, and so outlives it.
    GameStage stage;
    Ref<CharacterMenu> menu;

    Owner()
    {
        std::vector<OwnedCharacter> all;
        for (const auto* id : {"CHR1008001", "CHR1073002", "CHR1071003", "CHR2067005", "CHR3064004"}) {
            const auto master = MasterLoader::GetMaster<Models::Character>(id);
            // Five masters with 40 characters each make the 200.
            for (int i = 0; i < 40; ++i) all.push_back(std::make_shared<UserCharacter>(master));
        }
        gv::Instance().CurrentUser.Characters = std::move(all);
        gv::Instance().CurrentUser.UpdateGrowthBoards();
        engine::Instantiate("Character/EventBonusDialog");
        engine::Instantiate("Character/CharacterFilterDialog");
        menu = stage.Clone<CharacterMenu>("Character/CharacterMenu");
        // The first frame after cloning is spent here, so that no benchmark counts it as part of
        // opening.
        stage.Frame();
    }
};

}

// A frame has 16 ms.
static void CharacterListOpens(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        Owner owner;
        state.ResumeTiming();
        owner.menu->SetActive(true);
        owner.stage.Frame();
    }
}
// The count is fixed because the library would otherwise repeat until the timed part is long
// enough, and pay for the untimed setup each time.
BENCHMARK(CharacterListOpens)->Unit(benchmark::kMillisecond)->Iterations(5);

// A swipe through all of them, a third of a face in each frame: the frame's own work, and its picture.
static void CharacterListScrolls(benchmark::State& state, bool isDrawn)
{
    Owner owner;
    const auto screen = engine::Screen::InMemory(750, 1334);
    owner.menu->SetActive(true);
    owner.stage.Frame();
    const auto list = owner.menu->GetInChildren<CharacterListWindow>()->GetInChildren<engine::ScrollView>();
    float way = 0;
    for (auto _ : state) {
        // One swipe takes about 200 frames of 0.005 each. Then way falls back to 0, and the list
        // jumps from its one end to the other.
        way = way < 1 ? way + 0.005f : 0;
        list->SetVerticalPosition(1 - way);
        owner.stage.Frame();
        // The difference between the two captures is what the picture costs.
        if (!isDrawn) continue;
        engine::Display::Current().DrawTo(screen->Begin(engine::Color::Black));
        screen->End();
    }
}
BENCHMARK_CAPTURE(CharacterListScrolls, WithoutPicture, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CharacterListScrolls, WithPicture, true)->Unit(benchmark::kMillisecond);

static void PartyEditOpens(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        Owner owner;
        gv::Instance().Parties = {{.Name = "", .IDs = {"CHR1008001", "CHR1073002", "CHR1071003"}}};
        owner.menu->SetActive(true);
        owner.stage.Frame();
        const auto edit = owner.menu->GetInChildren<PartyEdit>();
        state.ResumeTiming();
        // The menu is already open and has had its frame, so only the party's editor is timed.
        edit->SetVisible(true);
        owner.stage.Frame();
    }
}
BENCHMARK(PartyEditOpens)->Unit(benchmark::kMillisecond)->Iterations(5);

static void GrowthBoardOpens(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        Owner owner;
        owner.menu->SetActive(true);
        owner.stage.Frame();
        const auto window = owner.menu->GetInChildren<CharacterGrowWindow>();
        state.ResumeTiming();
        // Nobody waits for the flow to end: the call and one frame are measured, not what may
        // follow in later frames.
        window->Open("CHR1008001").Subscribe().Detach();
        owner.stage.Frame();
    }
}
BENCHMARK(GrowthBoardOpens)->Unit(benchmark::kMillisecond)->Iterations(5);
