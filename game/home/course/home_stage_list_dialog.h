#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

namespace Models {
struct HomeStageData;
struct Quest;
}

// A place for the stroll behind home.
class HomeStageListContent : public ScreenPart {
public:
    void Initialize(const Models::Quest& quest, const Models::HomeStageData& stage);
    Stream<std::string> OnChoose() const { return _chosen; }  // with its id

protected:
    void OnCreate() override;

private:
    Ref<Button> StageButton;
    Ref<Image> Thumb;
    Ref<Label> StageName, Description;
    Ref<Entity> Selected, Lock;

    std::string _stageID;
    int _releaseLevel = 0;  // of the player
    Subject<std::string> _chosen;
};

// All places. One that opens later says when.
class HomeStageListDialog : public DialogBase {
public:
    Stream<Unit> Open() override;
    Stream<std::string> OnChange() const { return _change; }  // to that stage, which isn't the present one

protected:
    void OnCreate() override;

private:
    Flow<Unit> Choose(std::string stageID);

    Ref<Button> CloseButton;
    Ref<ListView> Stages;
    Subject<std::string> _change;
    Life _rows;
};

}
