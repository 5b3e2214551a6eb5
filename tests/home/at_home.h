#pragma once

#include "engine/ui/label.h"
#include "engine/ui/selectable.h"
#include "game/state/gv.h"
#include "tests/title/way_in.h"

// A new player who has come home and has read what there was to read.
class AtHome : public WayIn {
protected:
    AtHome() : AtHome(false) {}
    explicit AtHome(bool areServicesKept)  // in the test's folder, where it can change what they know
    {
        serviceFolder = areServicesKept ? folder.path : "";
        Start();
        ComeHome();
        auto& hand = stage->hand;
        for (int campaign = 0; campaign < 2; ++campaign) {
            hand.Tap("CloseGetRewardDialog");
            hand.Tap("LoginBonusDialog/CloseButton");
        }
        for (int picture = 0; picture < 2; ++picture) hand.Tap("WindowButton");
        hand.Tap("NoticeListDialog/CloseButton");
        hand.WaitUntilGone("NoticeListDialog");
        stage->Pass(4s);
    }

    // What a player reads there from top to bottom; what he can't press now stands in brackets.
    std::string Says(const char* name)
    {
        std::string all;
        for (const auto& label : stage->hand.WaitFor(name).GetAllInChildren<engine::Label>(false)) {
            if (label->Text().empty()) continue;
            const auto button = label->GetInParent<engine::Selectable>();
            const bool isOff = button && !button->CanBeUsed();
            all += (all.empty() ? "" : " ") + (isOff ? "(" + label->Text() + ")" : label->Text());
        }
        return all;
    }
    bool Shows(const char* name) { return bool(stage->World().FindByName(name)); }
    void GoAndComeBack()
    {
        stage->hand.Tap("ToPlayer");
        stage->hand.WaitFor("Menu_Profile");
        stage->hand.WaitUntilGone("RaycastBlock");
        stage->hand.Tap("Menu_Profile/HomeButton");
        stage->hand.WaitFor("Menu_Home");
    }
    void Shoot(const char* name)
    {
        stage->Pass(0.6s);
        stage->hand.Shoot(std::string("build/") + name + ".png");
    }

    static Orvane::gv& State() { return Orvane::gv::Instance(); }
};
