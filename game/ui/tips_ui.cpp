#include "game/ui/tips_ui.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/models/tips.h"
#include "game/ui/tips_details_ui.h"

namespace Orvane {

FIELDS(TipsUI, TipsDetail, CloseButton)
FIELDS(TipsButton, SceneID, Button)

Stream<Unit> TipsUI::ShowTips(Models::TipsSceneID sceneID)
{
    return Models::Tips::GetModel().FlatMap([sceneID](const std::shared_ptr<const Models::Tips>& tips) {
        const auto tip = std::ranges::find(tips->Tip, sceneID, &Models::TipsData::TargetScene);
        if (tip == tips->Tip.end()) throw KeyNotFoundException("there is no tip for " + Name(sceneID));
        return TemplateFactory::CloneAsync("Templates/UI/Tips").Map([tip = *tip](const Ref<Entity>& made) {
            made->GetInChildren<TipsUI>()->TipsDetail->UpdateContent(tip);
        });
    });
}

Stream<Unit> TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID sceneID)
{
    return engine::Defer([sceneID] {
        const auto key = Name(sceneID);
        if (PlayerPrefsStaticInstance::HasKey(key)) return ReturnUnit();
        PlayerPrefsStaticInstance::SetInt(key, 0);
        return ShowTips(sceneID);
    });
}

void TipsUI::OnStart()
{
    Bind(CloseButton, MenuButtonType::CloseWindow, [this] { Self().Root().Destroy(); });
}

void TipsButton::OnCreate()
{
    Bind(Button, MenuButtonType::OpenWindow, [this] { return TipsUI::ShowTips(SceneID); });
}

}
