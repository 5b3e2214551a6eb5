#pragma once

#include <string>
#include <vector>

#include "game/data/models/gacha.h"

// How a draw is staged. It doesn't always tell the truth at first: some who came are shown as less rare than they are,
// and that comes out later.
namespace Orvane {

ENUM(DoorStatus, Bronze = 0, Silver = 1, Gold = 2)
ENUM(DashStatus, Koke = 0, R = 1, SR = 2, SSR = 3, Syokaku = 4, Rocket = 5)

// One who was drawn, as the staging shows him.
struct GachaResultHide {
    bool IsHide = false;
    Rarity RealRarity = Rarity::R;
    Rarity HidedRarity = Rarity::R;  // that shows until it comes out
};
using GachaResults = std::vector<GachaResultHide>;  // in the order of the draw

struct GachaEffect {
    DoorStatus Door = DoorStatus::Bronze;
    DashStatus Dash = DashStatus::R;
    GachaResults Results;
};

// The first digit of an id is the rarity: CHR3042001 is an SSR.
Rarity GetCurrentIDRarity(const std::string& characterID);

// The better the draw, the more promising is its staging. Draws from the game's chance.
GachaEffect CalculateEffect(const std::vector<std::string>& drawn, const Models::GachaDetail& gacha);

// Settings of content/settings/Configurations.

struct DashWeight {
    int Gacha_Dash_Koke = 0;
    int Gacha_Dash_R = 0;
    int Gacha_Dash_SR = 0;
    int Gacha_Dash_SSR = 0;
    int Gacha_Dash_Rocket = 0;
    int Gacha_Dash_Syoukaku = 0;  // only when there is an SSR to promote
};

// The weights of one kind of staging. Which of the dashes' count depends on what shows.
struct StagingWeights {
    int BronzeDoor = 0;
    int SilverDoor = 0;
    int GoldDoor = 0;
    DashWeight OnlyRDashWeight;
    DashWeight OnlyRAndSRDashWeight;
    DashWeight AllDashWeight;
};

struct GachaEffectData {
    static constexpr int Max_Rate = 10000;

    int SSRPromoteChance = 0;  // of Max_Rate: it is hidden
    int SRPromoteChance = 0;
    int SSRareToSRareWeight = 0;  // as what a hidden one shows
    int SSRareToRareWeight = 0;
    StagingWeights NormalResultWeights;
    StagingWeights SSRareResultWeights;
    StagingWeights PickUpResultWeights;  // one who comes more easily at present, or several SSR
    float ResultCellWaitTime = 0;        // between two who are shown

    static const GachaEffectData& Instance();
};

}
