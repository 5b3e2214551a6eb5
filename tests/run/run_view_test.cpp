#include "game/run/run_view.h"

#include <gtest/gtest.h>

#include "engine/render/canvas.h"
#include "engine/render/painter.h"
#include "engine/ui/display.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace engine;

// Each place, drawn once in the middle of a run: sky above, its ground below, and nothing that is missing.
TEST(RunView, ShowsEveryPlaceInASinglePicture)
{
    for (const char* place : {"prairie", "glacier", "volcano", "temple", "worldtree", "sky", "boss"}) {
        TestStage stage;
        const LogLines log;
        Instantiate(std::string("Samples/Scenery/") + place);
        stage.Frames(30);
        const auto canvas = Canvas::InMemory(750, 1334);
        Painter painter(*canvas, 1);
        canvas->Begin(Color::Black);
        Display::Current().DrawTo(painter);
        const Bitmap& frame = canvas->Read();
        EXPECT_NE(frame.Row(1100)[320], frame.Row(1100)[440]) << place;  // two lanes
        EXPECT_EQ(log.Text(), "") << place;
    }
}
