#pragma once

#include <string>
#include <utility>

#include "engine/rx/stream.h"
#include "game/data/scene_type.h"

namespace Orvane {

ENUM(CharacterSceneEnum, None = 0, TeamEdit = 1, CharacterList = 2)
ENUM(HomeSceneEnum, None = 0, Top = 1, Invitation = 2, Mail = 3)
ENUM(MissionSceneEnum, None = -1, Daily = 1, Weekly = 2, Achievement = 3, Event = 4, Campaign = 5, LimitedCampaign = 6,
     ChallengeEvent = 7, BossBattleEvent = 8)

// Where banners, notices and missions lead: gv's SceneParameter. What is passed to the menu waits here until that reads
// it, once.
class SceneParameter {
public:
    static constexpr const char* Option_Account = "Account";
    static constexpr const char* Option_Enviroment = "Enviroment";
    static constexpr const char* Option_Data = "Data";

    // Opens the menu with all that it loads first. One at a time: while one is on its way, others do nothing.
    static Stream<Unit> ChangeTargetScene(SceneType transitionScene, const std::string& transitionParam);
    void SetTransitionData(SceneType type, const std::string& param);

    CharacterSceneEnum GetCharacterSceneParameter() { return std::exchange(CharacterSceneParameter, {}); }
    std::string GetQuestID() { return std::exchange(QuestID, {}); }
    std::string GetShopCategoryID() { return std::exchange(ShopCategoryID, {}); }
    std::string GetGachaID() { return std::exchange(GachaID, {}); }
    HomeSceneEnum GetHomeSceneParameter() { return std::exchange(HomeSceneParameter, {}); }
    MissionSceneEnum GetMissionSceneParameter() { return std::exchange(MissionSceneParameter, MissionSceneEnum::None); }
    std::string GetOptionParameter() { return std::exchange(OptionParameter, {}); }

    bool IsCharacterSceneParameterAvailable() const { return CharacterSceneParameter != CharacterSceneEnum::None; }
    bool IsShopCategoryIDAvailable() const { return !ShopCategoryID.empty(); }
    bool IsGachaIDAvailable() const { return !GachaID.empty(); }
    bool IsHomeSceneParameterAvailable() const { return HomeSceneParameter != HomeSceneEnum::None; }
    bool IsMissionSceneParameterAvailable() const { return MissionSceneParameter != MissionSceneEnum::None; }
    bool IsOptionParameterAvailable() const { return !OptionParameter.empty(); }

    CharacterSceneEnum CharacterSceneParameter = CharacterSceneEnum::None;
    std::string QuestID;
    std::string ShopCategoryID;
    std::string GachaID;
    std::string SelectedEventID;  // as last chosen in an event menu; stays
    HomeSceneEnum HomeSceneParameter = HomeSceneEnum::None;
    MissionSceneEnum MissionSceneParameter = MissionSceneEnum::None;
    std::string OptionParameter;

private:
    bool _isTransition = false;
};

}
