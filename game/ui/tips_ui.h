#pragma once

#include "game/data/master_types.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class TipsDetailsUI;

// Explains a screen with a picture and a few words, until the player closes it.
class TipsUI : public DialogBase {
public:
    static Stream<Unit> ShowTips(Models::TipsSceneID sceneID);              // yields when it is there
    static Stream<Unit> ShowTipsAtFirstVisit(Models::TipsSceneID sceneID);  // once on this device
    static bool IsFirstVisit(Models::TipsSceneID sceneID);                  // is still to come
    // The tip that is about the first of the subjects for which the scene has one.
    static Stream<Ref<TipsUI>> ShowAdvice(Models::TipsSceneID sceneID, const std::vector<std::string>& subjects);

protected:
    void OnStart() override;

private:
    Ref<TipsDetailsUI> TipsDetail;
    Ref<Button> CloseButton;
};

// The button with which a screen explains itself.
class TipsButton : public ExclusiveButtonBlockUI {
protected:
    void OnCreate() override;

private:
    Models::TipsSceneID SceneID = Models::TipsSceneID::None;
    Ref<engine::Button> Button;
};

}
