/*
 * Shows a quest as a selectable entry: a tap colours the entry and hands its quest to whoever
 * listens to the stream.
 */
#include "tools/scenes/quest_select_node.h"

namespace Orvane {

FIELDS(QuestSelectNode, SelectButton, BackImage, QuestID, SelectedColor, DefaultColor)

void QuestSelectNode::SetQuest(Models::QuestPtr quest)
{
    _quest = std::move(quest);
    QuestID->SetText(_quest->Name);
}

Stream<Models::QuestPtr> QuestSelectNode::OnClickAsObservable()
{
    // Reads _quest at the moment of the tap, so a quest set after subscribing is the one that
    // comes out.
    return SelectButton->OnClick().Map([this](Unit) { return _quest; });
}

void QuestSelectNode::OnStart()
{
    SelectButton->OnClick().Subscribe([this](Unit) { Select(); }).AddTo(this);
}

}
