#include <gmock/gmock.h>

#include "engine/core/files.h"
#include "service/game/player.h"

namespace {

void FindLost(const std::string& where, const engine::Json& before, const engine::Json& now,
              std::vector<std::string>& lost)
{
    if (before.IsObject()) {
        for (const auto& [name, value] : before.Members()) FindLost(where + "." + name, value, now[name], lost);
    } else if (before.IsList()) {
        const auto& items = now.Items();
        for (std::size_t i = 0; i < before.Items().size(); ++i) {
            FindLost(where + "[" + std::to_string(i) + "]", before.Items()[i],
                     i < items.size() ? items[i] : engine::Json(), lost);
        }
    } else if (before.Text() != now.Text()) {
        lost.push_back(where + ": " + before.Text());
    }
}

}

// One of each that the version of December 2026 kept of a player. Whoever takes a field away, or names it anew, has to
// read it on.
TEST(FormerPlayer, FindsAllThatHeHad)
{
    const auto before = engine::ReadFile("tests/service/player_of_2026.json");
    const auto now = engine::ToJson(engine::FromJson<service::Player>(before));
    std::vector<std::string> lost;
    FindLost("", engine::Json::Parse(before), engine::Json::Parse(now), lost);
    EXPECT_THAT(lost, testing::IsEmpty());
}
