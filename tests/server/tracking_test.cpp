/*
 * Feeds the tracking manager two services that write down whatever they are told, then compares
 * the whole transcript. Both write into one string, so the expected text fixes the order in which
 * the two hear of an event as well as the words and keys that each gets.
 */
#include <gtest/gtest.h>

#include "game/server/tracking_manager.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct Heard : TrackingService {
    Heard(std::string& log, std::string name, bool isUsable = true)
        : log(log), name(std::move(name)), isUsable(isUsable)
    {
    }
    // The comma operator logs the start first and then yields the stream that says whether the
    // service can be used.
    Stream<bool> Start() override { return log += name + " starts\n", Return(isUsable); }
    void SetCollecting(bool isAllowed) override { log += name + (isAllowed ? " collects\n" : " rests\n"); }
    void SetUserID(const std::string& id) override { log += name + " knows " + id + "\n"; }
    void Send(const std::string& event, const Values& values) override
    {
        log += name + " " + event;
        for (const auto& [key, value] : values) log += " " + key + "=" + value;
        log += "\n";
    }
    std::string& log;
    std::string name;
    bool isUsable;
};

}

TEST(TrackingManager, TellsBothServicesInTheirWords)
{
    TestStage stage;
    std::string log;
    auto& tracking = TrackingManager::Instance();
    // This one starts with false, so the transcript has "A starts" without "A collects" until a
    // usable one replaces it and the manager is initialized again.
    tracking.Analytics = std::make_unique<Heard>(log, "A", false);
    tracking.Attribution = std::make_unique<Heard>(log, "B");
    stage.Run(tracking.InitializeAsync());
    tracking.Analytics = std::make_unique<Heard>(log, "A");
    stage.Run(tracking.InitializeAsync());
    tracking.Login("P1");
    tracking.TutorialComplete();
    tracking.Purchase("orb", "Consumable", "480");
    EXPECT_EQ(
        log,
        "A starts\nB starts\n"
        "A starts\nA collects\nB starts\n"
        "B knows P1\nA knows P1\nA login\n"
        "B af_tutorial_completion af_content_id=Finish af_success=true\nA tutorial_complete\n"
        "B af_purchase af_content_id=orb af_content_type=Consumable af_currency=JPY af_quantity=1 af_revenue=480\n"
        "A purchase price=480 product_id=orb product_type=Consumable\n");
}
