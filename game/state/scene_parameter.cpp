/*
 * Leads the player to a menu and leaves behind what that menu should show first. ChangeTargetScene
 * takes the transition flag, stores the parameter through SetTransitionData and only then opens
 * the menu, which finds the value by the getters that empty it. The flag lives in gv's
 * SceneParameter and is given back when the opening ends, whether it succeeds or fails.
 */
#include "game/state/scene_parameter.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/shop/gacha_helper.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

namespace {

// With the gachas that are offered now, the most important first.
Stream<Unit> OpenGacha()
{
    // The sort has to wait for the refresh, which it follows in the stream. Smaller Priority
    // numbers come first here, and equal ones keep their order.
    return GachaHelper::RefreshGacha().FlatMap([](Unit) {
        std::ranges::stable_sort(gv::Instance().GachaDatas, {},
                                 [](const auto& gacha) { return gacha->GachaMaster->Priority; });
        return MenuTransitionController::Instance().Open("Gacha");
    });
}

Stream<Unit> Open(SceneType type)
{
    // Where loads is true the menu goes through Open, otherwise through Transition. Two scene
    // types may share a menu; for "Character" the stored CharacterSceneParameter tells them apart.
    static constexpr struct {
        SceneType type;
        const char* menu;
        bool loads;
    } menus[] = {
        {SceneType::Quest, "Quest", true},
        {SceneType::CharacterList, "Character", true},
        {SceneType::CharacterEdit, "Character", true},
        {SceneType::Shop, "Shop", true},
        {SceneType::EventShop, "Shop", true},
        {SceneType::Mission, "Mission", true},
        {SceneType::Friend, "Friend", true},
        {SceneType::Option, "Option", false},
        {SceneType::BossBattleEvent, "BossBattle", true},
        {SceneType::ChallengeEvent, "Challenge", true},
        {SceneType::TreasureHunterEvent, "TreasureHunter", true},
        {SceneType::TrialTowerEvent, "TrialTower", true},
        {SceneType::Profile, "Profile", false},
    };
    if (type == SceneType::Gacha) return OpenGacha();
    auto& controller = MenuTransitionController::Instance();
    for (const auto& [known, menu, loads] : menus) {
        if (known == type) return loads ? controller.Open(menu) : controller.Transition(menu);
    }
    // Types without a row end here, such as Invitation, whose target is then found in
    // HomeSceneParameter.
    return controller.Transition("Home");
}

}

Stream<Unit> SceneParameter::ChangeTargetScene(SceneType transitionScene, const std::string& transitionParam)
{
    // Deferred, so the flag is tested and taken when somebody subscribes, not when the stream is
    // made.
    return Defer([transitionScene, transitionParam] {
        auto& self = gv::Instance().SceneParameter;
        // Reads and sets the flag in one step. A refused request completes at once and leaves the
        // stored parameters as they were.
        if (std::exchange(self._isTransition, true)) return ReturnUnit();
        self.SetTransitionData(transitionScene, transitionParam);
        return Open(transitionScene).Finally([] {
            // The game state may be gone by the time the stream ends, so it is looked up again and
            // not captured.
            if (const auto state = gv::TryInstance()) state->SceneParameter._isTransition = false;
        });
    });
}

void SceneParameter::SetTransitionData(SceneType type, const std::string& param)
{
    // These two need no text, so they are set before an empty param ends the method.
    if (type == SceneType::CharacterList) CharacterSceneParameter = CharacterSceneEnum::CharacterList;
    if (type == SceneType::CharacterEdit) CharacterSceneParameter = CharacterSceneEnum::TeamEdit;
    if (param.empty()) return;
    switch (type) {
        case SceneType::Quest:
            QuestID = param;
            break;
        case SceneType::Shop:
        case SceneType::EventShop:
            ShopCategoryID = param;
            break;
        case SceneType::Gacha:
            GachaID = param;
            break;
        case SceneType::Invitation:
            HomeSceneParameter = HomeSceneEnum::Invitation;
            break;
        case SceneType::Mission: {
            // Daily is the starting value, and the parsed number takes its place: "4" leads to
            // Event.
            auto tab = static_cast<std::int32_t>(MissionSceneEnum::Daily);
            TryParseNumber(param, tab);
            MissionSceneParameter = MissionSceneEnum{tab};
            break;
        }
        case SceneType::Option:
            OptionParameter = param;
            break;
        default:
            break;
    }
}

}
