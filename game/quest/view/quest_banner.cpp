/*
 * Runs a carousel of quests. The scroller reports positions and selections to the view, while a
 * tap goes from the cell through the shared context to the view, which selects the quest and
 * scrolls there. Each change of selection reaches the controller through SelectAction, and the
 * controller emits the quest. The selected index lives in the context that the cells share.
 */
#include "game/quest/view/quest_banner.h"

#include <algorithm>
#include <cmath>

#include "game/quest/quest_asset_loader.h"

namespace Orvane::Quest::View {

FIELDS(QuestBannerCell, Animator, Image, Arrow, RemainingTime, RemainingLabel, MissionClearObjects, MultiObject,
       LockObject, NewMark, Button)
FIELDS(QuestBannerScrollView, BASE(CellViewBase), Scroller, OriginalTemplate)
FIELDS(QuestBannerController, ScrollView, CircleImage, CircleSpeed)

void QuestBannerCell::OnStart()
{
    // A cell without a button only shows its quest.
    if (!Button) return;
    Button->OnClick()
        .Subscribe([this](Unit) {
            if (SharedContext() && SharedContext()->Tapped) SharedContext()->Tapped(Index());
        })
        .AddTo(this);
}

void QuestBannerCell::UpdateContent(const Models::QuestPtr& quest)
{
    const auto& banner = quest->Banner;
    QuestAssetLoader::LoadThumb(banner.ImageName, Image);
    MultiObject->SetActive(banner.IsMulti);
    LockObject->SetActive(banner.IsLock);
    NewMark->SetActive(banner.IsNew);
    RemainingLabel->SetActive(banner.IsLimitedTime());
    RemainingTime->SetText(banner.IsLimitedTime() ? banner.RemainingTime : "");
    for (std::size_t i = 0; i < MissionClearObjects.size(); ++i) {
        // With three slots and two missions the third slot is hidden, and IsClears isn't read past
        // its end.
        const bool isThere = i < banner.IsClears.size();
        MissionClearObjects[i]->SetActive(isThere);
        MissionClearObjects[i]->Find("Star")->SetActive(isThere && banner.IsClears[i]);
    }
}

void QuestBannerCell::UpdatePosition(float position)
{
    constexpr float centre = 0.5f;
    constexpr float halfBand = 0.002f;
    // Kept even if the animator can't play now, because OnEnable repeats it.
    _position = position;
    // At 0.499 the arrow is shown, at 0.497 it isn't.
    if (Arrow) Arrow->SetActive(std::abs(position - centre) <= halfBand);
    if (!Animator || !Animator->IsActiveAndEnabled()) return;
    Animator->Play("scroll", -1, position);
    // The motion mustn't run on by itself; only scrolling moves it.
    Animator->SetSpeed(0);
    Animator->Refresh();
}

void QuestBannerScrollView::Initialize()
{
    SharedContext().Tapped = [this](int index) { SelectCell(index); };
    Scroller->OnPositionChanged().Subscribe([this](float position) { UpdatePosition(position); }).AddTo(this);
    Scroller->OnSelectionChanged().Subscribe([this](int index) { UpdateSelection(index); }).AddTo(this);
}

void QuestBannerScrollView::UpdateData(std::vector<Models::QuestPtr> quests)
{
    UpdateContents(std::move(quests));
    Scroller->SetItemCount(static_cast<int>(Items().size()));
}

void QuestBannerScrollView::UpdateSelection(int index)
{
    int& selected = SharedContext().SelectedIndex;
    // Taps, jumps and the scroller all come through here, and this keeps one selection from being
    // told twice.
    if (index == selected) return;
    selected = index;
    if (SelectAction) SelectAction(index);
    Refresh();
}

void QuestBannerScrollView::JumpToCell(int index)
{
    if (!IsThere(index)) return;
    // Forgets the old selection, since new data may have put another quest at the same index,
    // which would otherwise go untold.
    SharedContext().SelectedIndex = -1;
    UpdateSelection(index);
    Scroller->JumpTo(index);
}

void QuestBannerScrollView::SelectCell(int index)
{
    if (!IsThere(index) || index == SharedContext().SelectedIndex) return;
    // Selects before it scrolls, so that the scroller's later report of the same index changes
    // nothing.
    UpdateSelection(index);
    Scroller->ScrollTo(index, 0.35f);
}

// The one nearest to the middle lies above its neighbours.
void QuestBannerScrollView::OnLateUpdate()
{
    if (Items().empty()) return;
    const auto count = static_cast<int>(Items().size());
    // Rounds to a place and wraps around: among five items 4.6 becomes 5 and then 0.
    const auto nearest = static_cast<int>(std::nearbyint(Scroller->CircularPosition())) % count;
    const auto cell = FindCell(nearest);
    if (!cell) return;
    auto& self = cell->Self();
    const auto last = self.Parent()->Children().size() - 1;
    if (self.SiblingIndex() != last) self.SetSiblingIndex(last);
}

void QuestBannerController::OnCreate()
{
    // Has to be set before Initialize, whose jump tells the first quest through it.
    ScrollView->SelectAction = [this](int index) { Select(index); };
}

void QuestBannerController::Initialize(std::vector<Models::QuestPtr> quests, int cellIndex)
{
    // Stored before the jump, which leads back to Select, and that reads it.
    _quests = std::move(quests);
    ScrollView->UpdateData(_quests);
    // Among four quests a cellIndex of 9 becomes 3. With no quests it becomes 0, which JumpToCell
    // ignores, so _nothing tells the listeners instead.
    ScrollView->JumpToCell(std::clamp(cellIndex, 0, std::max(static_cast<int>(_quests.size()) - 1, 0)));
    if (_quests.empty()) _nothing.OnNext();
}

void QuestBannerController::OnLateUpdate()
{
    CircleImage->place.rotation = Quaternion::Euler(0, 0, ScrollView->GetScrollPosition() * CircleSpeed);
}

void QuestBannerController::Select(int index)
{
    if (!_quests.empty()) _selected.OnNext(_quests[static_cast<std::size_t>(index) % _quests.size()]);
}

}
