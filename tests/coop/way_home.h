#pragma once

#include <functional>
#include <vector>

#include "game/server/backend_api.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "tests/title/way_in.h"

// From the start of a game to its home, where the player has a name and has read what there was to read. Several who
// go step by step come home at the same time.
inline std::vector<std::function<void(tools::Hand&)>> StepsHome(double patience = 20)
{
    using namespace Orvane;
    using tools::Hand;
    const auto tap = [patience](const char* name) { return [=](Hand& hand) { hand.Tap(name, patience); }; };
    return {
        [](Hand&) {
            UserConfig::AgreeTermsOfService();
            OthersDataVersions::UpdateTermOfService(testTime);
            for (const char* read : {"Prologue", "QuestSelect", "MultiMatchingDialog"})
                PlayerPrefsStaticInstance::SetInt(read, 0);
            engine::LoadSceneFile("Startup");
        },
        tap("TapToStart"),
        [=](Hand& hand) {
            hand.WaitFor("Menu_Home", patience);
            hand.WaitUntilGone("RaycastBlock", patience);
        },
        tap("CloseGetRewardDialog"),
        tap("LoginBonusDialog/CloseButton"),
        tap("CloseGetRewardDialog"),
        tap("LoginBonusDialog/CloseButton"),
        tap("WindowButton"),
        tap("WindowButton"),
        [=](Hand& hand) { hand.WaitFor("NoticeListDialog", patience); },
        [=](Hand& hand) {
            while (engine::World::Current().FindByName("NoticeListDialog")) {  // more of them arrive, and block a tap
                hand.Tap("NoticeListDialog/CloseButton", patience);
                hand.Wait(1);
            }
        },
    };
}
inline void ComeHome(tools::Hand& hand, const std::string& name, double patience = 20)
{
    using namespace Orvane;
    for (const auto& step : StepsHome(patience)) step(hand);
    UserConfig::UpdateDisplayName(gv::Instance().CurrentUser.UserID(), name).Subscribe().Detach();
    hand.Wait(3);
}

// Through the pages of a result, up to the last or to a message.
inline void TurnPages(tools::Hand& hand)
{
    const auto shows = [](const char* name) { return bool(engine::World::Current().FindByName(name)); };
    for (int page = 0; page < 8 && shows("ResultMenu") && !shows("MessageBox"); ++page) {
        hand.Wait(2);
        hand.Tap(shows("Tips") ? "Tips/CloseButton" : "ResultMenu/NextButton");  // either goes on
        hand.Wait(2);
    }
}
