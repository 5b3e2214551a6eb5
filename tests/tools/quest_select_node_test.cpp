/*
 * Taps a node cloned from its template and checks that the tap hands out its quest and changes the
 * picture's colour until Deselect.
 */
#include "tools/scenes/quest_select_node.h"

#include <gtest/gtest.h>

#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(QuestSelectNode, ATapSelectsAndTellsTheQuest)
{
    TestStage stage;
    const auto node = stage.Clone<QuestSelectNode>("Templates/Developer/QuestSelectNode");
    node->SetQuest(std::make_shared<Models::Quest>(Models::Quest{.ID = "QST1", .Name = "はじめの空"}));
    Models::QuestPtr tapped;
    node->OnClickAsObservable().Subscribe([&](const auto& quest) { tapped = quest; }).AddTo(stage);
    stage.Frame();
    // Taken before the click, so it is the unselected colour that both later checks compare with.
    const auto plain = node->GetInChildren<Image>()->Color();

    node->GetInChildren<Button>()->Click();

    ASSERT_TRUE(tapped);
    EXPECT_EQ(node->GetInChildren<Label>()->Text(), tapped->Name);
    EXPECT_NE(node->GetInChildren<Image>()->Color(), plain);
    node->Deselect();
    EXPECT_EQ(node->GetInChildren<Image>()->Color(), plain);
}
