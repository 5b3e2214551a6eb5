#include "game/home/home_scene_initializer.h"

#include "game/coop/session_manager.h"
#include "game/coop/solo_matching.h"
#include "game/data/gv.h"
#include "game/data/models/quest.h"
#include "game/home/coming_later.h"
#include "game/home/recover_token_confirm_dialog.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(HomeSceneInitializer, RecoverTokenConfirmDialog, SoloMatching)

void HomeSceneInitializer::OnCreate()
{
    gv::Instance().SelectAssistData.Clear();
    ComingLater::AddMenus();
    _matching = std::make_shared<Matching>(RecoverTokenConfirmDialog);
    SoloMatching->Initialize(_matching);
}

void HomeSceneInitializer::OnStart()
{
    MenuTransitionController::Instance().Transition(FirstMenu()).Subscribe().AddTo(this);
}

std::string HomeSceneInitializer::FirstMenu()
{
    auto& state = gv::Instance();
    if (SessionManager::Instance().CurrentSession().Value()) return "TeamDetailInformation";
    if (!std::exchange(state.IsPrevSceneInGame, false) || !state.SelectedQuest) return "Home";
    switch (state.SelectedQuest->Type) {
        case Models::QuestType::TreasureHunter:
            return "TreasureHunter";
        case Models::QuestType::TrialTower:
            return "TrialTower";
        default:
            return "Quest";
    }
}

}
