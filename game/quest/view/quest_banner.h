#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/cell_view.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroller.h"
#include "framework/app/behaviour.h"
#include "game/quest/shown_quest.h"

namespace Orvane::Quest::View {

struct Context {
    int SelectedIndex = -1;
    Function<void(int)> Tapped;
};

// One quest of the carousel: its picture, a star for each mission done, and why it can't be started yet. Its place
// along the view moves it through its motion "scroll". Other screens show it standing still.
class QuestBannerCell : public Cell<Models::QuestPtr, Context> {
public:
    void UpdateContent(const Models::QuestPtr& quest) override;
    void UpdatePosition(float position) override;

protected:
    void OnEnable() override { UpdatePosition(_position); }
    void OnStart() override;

private:
    Ref<engine::Animator> Animator;
    Ref<engine::Image> Image;
    Ref<Entity> Arrow;  // while it stands in the centre
    Ref<Label> RemainingTime;
    Ref<Entity> RemainingLabel;
    std::vector<Ref<Entity>> MissionClearObjects;  // a slot for each mission, with its star inside
    Ref<Entity> MultiObject;
    Ref<Entity> LockObject, NewMark;
    Ref<engine::Button> Button;

    float _position = 0.5f;
};

class QuestBannerScrollView : public CellView<Models::QuestPtr, Context> {
public:
    void UpdateData(std::vector<Models::QuestPtr> quests);
    void UpdateSelection(int index);
    void JumpToCell(int index);  // selects it in any case
    void SelectCell(int index);  // and runs there
    float GetScrollPosition() const { return Scroller->Position(); }

    Function<void(int)> SelectAction;

protected:
    Ref<Entity> CellTemplate() override { return OriginalTemplate; }
    void Initialize() override;
    void OnLateUpdate() override;

private:
    bool IsThere(int index) const { return index >= 0 && index < static_cast<int>(Items().size()); }

    Ref<engine::Scroller> Scroller;
    Ref<Entity> OriginalTemplate;
};

// Tells which quest stands in the middle.
class QuestBannerController : public BrindleBehaviour {
public:
    Stream<Models::QuestPtr> OnSelectedQuest() const { return _selected; }
    Stream<Unit> OnSelectedError() const { return _nothing; }  // there is none to select

    void Initialize(std::vector<Models::QuestPtr> quests, int cellIndex);
    void Select(int index);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Ref<QuestBannerScrollView> ScrollView;
    Ref<Entity> CircleImage;  // turns with the banners
    float CircleSpeed = 10;   // degrees for each
    std::vector<Models::QuestPtr> _quests;
    Subject<Models::QuestPtr> _selected;
    Subject<Unit> _nothing;
};

}
