/*
 * Picks a tip for a scene and shows it in a dialog cloned from a template. ShowTips and
 * ShowTipsAtFirstVisit both end in ShowAdvice, which gets the tips, lets Choose find one and
 * yields the window once its content is set. A first visit is remembered by a preference named
 * after the scene, of which only the presence counts.
 */
#include "game/ui/tips_ui.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/models/tips.h"
#include "game/ui/tips_details_ui.h"

namespace Orvane {

FIELDS(TipsUI, BASE(DialogBase), TipsDetail, CloseButton)
FIELDS(TipsButton, SceneID, Button)

namespace {

// About the first subject that the scene has a tip for; else the scene's first that is about nothing in particular.
const Models::TipsData& Choose(const Models::Tips& tips, Models::TipsSceneID scene,
                               const std::vector<std::string>& subjects)
{
    for (const auto& subject : subjects) {
        const auto tip = std::ranges::find_if(tips.Tip, [&](const Models::TipsData& one) {
            // About is a prefix: "boss" fits the subject "boss_fire". An empty one would fit every
            // subject, so those tips wait for the search below.
            return one.TargetScene == scene && !one.About.empty() && subject.starts_with(one.About);
        });
        if (tip != tips.Tip.end()) return *tip;
    }
    const auto tip = std::ranges::find_if(
        tips.Tip, [&](const Models::TipsData& one) { return one.TargetScene == scene && one.About.empty(); });
    if (tip == tips.Tip.end()) throw KeyNotFoundException("there is no tip for " + Name(scene));
    return *tip;
}

}

Stream<Unit> TipsUI::ShowTips(Models::TipsSceneID sceneID) { return ShowAdvice(sceneID, {}).ToUnit(); }

Stream<Ref<TipsUI>> TipsUI::ShowAdvice(Models::TipsSceneID sceneID, const std::vector<std::string>& subjects)
{
    return Models::Tips::GetModel().FlatMap([=](const std::shared_ptr<const Models::Tips>& tips) {
        // The capture copies the chosen tip, so it doesn't depend on how long `tips` lives while
        // the template loads.
        return TemplateFactory::CloneAsync("Templates/UI/Tips")
            .Map([tip = Choose(*tips, sceneID, subjects)](const Ref<Entity>& made) {
                const auto window = made->GetInChildren<TipsUI>();
                window->TipsDetail->UpdateContent(tip);
                return window;
            });
    });
}

Stream<Unit> TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID sceneID)
{
    // Deferred, so that the visit is checked and marked when somebody subscribes and not when the
    // stream is made.
    return engine::Defer([sceneID] {
        if (!IsFirstVisit(sceneID)) return ReturnUnit();
        PlayerPrefsStaticInstance::SetInt(Name(sceneID), 0);
        return ShowTips(sceneID);
    });
}

bool TipsUI::IsFirstVisit(Models::TipsSceneID sceneID) { return !PlayerPrefsStaticInstance::HasKey(Name(sceneID)); }

void TipsUI::OnStart()
{
    BindClose(CloseButton);
    OnClose().Subscribe([this](Cause) { Destroy(); }).AddTo(this);
}

void TipsButton::OnCreate()
{
    Bind(Button, MenuButtonType::OpenWindow, [this] { return TipsUI::ShowTips(SceneID); });
}

}
