/*
 * Checks the item list tab by tab, then the dialog that offers to refill tokens before a quest.
 * Both tests write amounts straight into the player's state and read the screen's labels. The
 * services aren't told of these amounts, which is why the last refill ends in a message.
 */
#include "engine/ui/button.h"
#include "game/data/models/quest.h"
#include "game/home/recover_token_confirm_dialog.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/item_list.h"
#include "game/ui/menu_transition_controller.h"
#include "tests/home/at_home.h"

using namespace Orvane;

namespace {

struct Bags : AtHome {
    // The amounts in the list, in their order.
    std::string Listed()
    {
        // Gives the list time to change its cells after a tab was clicked.
        stage->Frames(2);
        std::string all;
        for (const auto& cell : stage->World().FindByName("ListScrollRect")->GetAllInChildren<CommonItemIcon>(false)) {
            all += cell->Self().Find("Amount")->Get<Label>()->Text();
        }
        // The word is added to the amounts and doesn't replace them, so cells left over beside the
        // empty notice would show up, as in "x5none".
        return Shows("NonItemText") ? all + "none" : all;
    }
};

}

TEST_F(Bags, ShowEachKindUnderItsTab)
{
    auto& player = State().CurrentUser;
    player.Materials = {{"ITM2000002", 2}, {"ITM3000001", 9}, {"ITM40901001", 4}, {"ITM2000001", 1}};
    player.GachaTickets = {{"ITM5000002", 6}, {"ITM5000001", 5}};
    player.ScoutTickets = {{"ITM5100001", 7}};
    player.TokenRecover = {.Paid = 2, .Free = 3};
    stage->Run(MenuTransitionController::Instance().Transition("ItemList"));
    // The order is that of the ids, not of the amounts given above; ITM40901001 with its 4 belongs
    // to the second tab.
    EXPECT_EQ(Listed(), "x1x2x9");
    Shoot("item_list");
    EXPECT_EQ(Says("Menu_ItemList"), "持ち物 育成 覚醒石 チケット トークン x1 x2 x9");
    const auto tap = [this](int tab) {
        stage->World().FindByName("CategoryContent")->Child(static_cast<std::size_t>(tab)).Get<Button>()->Click();
        return Listed();
    };
    EXPECT_EQ(tap(1), "x4");
    EXPECT_EQ(tap(2), "x5x6x7");
    // Paid and free ones are shown as one sum, 2 + 3.
    EXPECT_EQ(tap(3), "x5");
    player.TokenRecover = {};
    player.Materials.clear();
    EXPECT_EQ(tap(3), "x5");  // this tab shows already
    EXPECT_EQ(tap(0), "none");
    EXPECT_EQ(tap(3), "none");
}

TEST_F(Bags, FillUpTheTokensBeforeAQuest)
{
    const auto dialog = stage->World().Find<RecoverTokenConfirmDialog>();
    int starts = 0;
    const auto open = [&](int orbs, int items) {
        State().CurrentUser.Orb = {.Free = orbs};
        State().CurrentUser.TokenRecover = {.Free = items};
        // The comma counts the start first and then returns the stream that the dialog gets from
        // its callback.
        stage->Run(dialog->Open([&] { return ++starts, ReturnUnit(); }));
        stage->Pass(0.5s);
    };
    const auto canHeal = [this] { return stage->World().FindByName("HealButton")->Get<Button>()->IsInteractable(); };

    // Changes a copy, since the selected quest is shared and other holders would see the new type
    // too.
    const auto quest = std::make_shared<Models::Quest>(*State().SelectedQuest);
    quest->Type = Models::QuestType::Boss;
    State().SelectedQuest = quest;
    open(9, 2);
    Shoot("recover_token");
    EXPECT_EQ(
        Says("RecoverTokenConfirmDialog"),
        "トークンが足りません どちらかを使うと、\nトークンが200回復します。 x9 オーブ x2 そよ風ソーダ 必要な数 10 "
        "トークンなしでも挑戦できますが、\nごほうびは受け取れません。 (回復する) ごほうびなしで出発 法律に基づく表記");
    EXPECT_TRUE(Shows("BossQuestCaution"));
    EXPECT_FALSE(Shows("ScoreCaution"));
    // Orbs are the choice at first, and 9 of the needed 10 aren't enough. The item asks for 1, and
    // there are 2.
    EXPECT_FALSE(canHeal());
    stage->hand.Tap("TokenRecoverItemIcon/SelectButton");
    stage->hand.Expect("1", "NeededOrb");
    EXPECT_TRUE(canHeal());
    // This button sets out without a reward, so it counts as a start, and a second click during
    // the closing must not count again. CloseButton, further down, starts nothing.
    stage->hand.Tap("CancelButton");
    stage->World().FindByName("CancelButton")->Get<Button>()->Click();  // while it closes
    stage->hand.WaitUntilGone("RecoverTokenConfirmDialog");
    EXPECT_EQ(starts, 1);

    open(10, 0);
    stage->hand.Tap("RecoverTokenConfirmDialog/CloseButton");
    stage->hand.WaitUntilGone("RecoverTokenConfirmDialog");
    EXPECT_EQ(starts, 1);

    // The services know that this player has no orbs: he reads so, and doesn't start.
    open(10, 0);
    stage->hand.Tap("HealButton");
    stage->hand.WaitFor("MessageBox");
    EXPECT_EQ(starts, 1);
}
