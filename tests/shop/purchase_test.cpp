/*
 * Buys for money through the shop's own dialogs, against a local store whose mood decides whether
 * a payment goes through, is declined, comes late or is left without an answer. The fixture sets
 * the player's age, so that a tap on a banner leads straight to the confirmation. The tests then
 * follow the messages, the paid orbs in the client's state and whether CanPurchase is true again.
 * A late payment stays open until the player comes home or ProcessPendingOrder runs.
 */
#include "game/shop/purchase/host_iap_manager.h"
#include "game/shop/purchase/local_store.h"
#include "game/shop/purchase/purchase_manager.h"
#include "tests/shop/at_the_shop.h"

using namespace Orvane;

namespace {

// Somebody who pays, and a store with moods.
class Customer : public AtTheShop {
protected:
    Customer()
    {
        // Without an age, the first purchase for money would stop at the age dialog, and Pay would
        // wait in vain for its confirmation.
        Change([](auto& player) {
            player.Status.Age = AgeZone::O20;
            player.Status.CanBeSettingDateTime = DateTime(2099, 1, 1);
        });
    }
    // The cast is unchecked and holds only while the stage's store is a LocalStore. A mood stays
    // until the next call, so a test that goes on after Declines has to return to Sells itself.
    void SetMood(StoreMood mood) { static_cast<LocalStore&>(*HostIAPManager::Instance().Store).Settings.Mood = mood; }
    // Opens the shop only if it isn't on the screen, so one test can call it repeatedly. The
    // answer names a button in the store's box, Yes or No; after Yes the mood still decides what
    // comes of it.
    void Pay(const char* answer)
    {
        auto& hand = stage->hand;
        if (!Shows("Menu_Shop")) Open();
        hand.Tap("ShopItemBannerNode");
        hand.Tap("PurchaseConfirmDialog/OKButton");
        hand.Tap(std::string("MessageBox/") + answer);
    }
    static int PaidOrbs() { return State().CurrentUser.Orb.Paid; }
};

}

// Closing the dialog, saying No and being declined must each leave no order open, or the last
// attempt could not bring the 180 orbs.
TEST_F(Customer, WhoDoesNotPayGetsNothingAndMayTryAgain)
{
    Open();
    stage->hand.Tap("ShopItemBannerNode");
    stage->hand.Expect("有償オーブ x180", "ProductTextParent/ItemText");
    stage->hand.Tap("PurchaseConfirmDialog/CloseButton");
    stage->hand.WaitUntilGone("PurchaseConfirmDialog");
    Pay("No");
    Read("購入をキャンセルしました");
    SetMood(StoreMood::Declines);
    Pay("Yes");
    Read("予期せぬエラーが発生しました");
    EXPECT_EQ(PaidOrbs(), 0);
    SetMood(StoreMood::Sells);
    Pay("Yes");
    stage->hand.WaitFor("PurchaseResultDialog");
    EXPECT_EQ(PaidOrbs(), 180);
}

TEST_F(Customer, WhoPaysLaterGetsItWhenHeComesHome)
{
    SetMood(StoreMood::TakesItsTime);
    Pay("Yes");
    Read("決済の準備ができました");
    stage->hand.WaitUntilGone("PurchaseConfirmDialog");
    EXPECT_EQ(PaidOrbs(), 0);
    stage->hand.Tap("ShopItemBannerNode");
    stage->hand.Tap("PurchaseConfirmDialog/OKButton");
    Read("前回の決済処理が完了していません");  // nobody pays twice for it

    ComeHome();
    Read("前回の購入処理が正常に終了しませんでした");
    Read("購入が完了しました");
    EXPECT_EQ(PaidOrbs(), 180);
    EXPECT_TRUE(HostIAPManager::Instance().CanPurchase());
}

TEST_F(Customer, AnAnswerThatTheStoreForgetsIsAskedFor)
{
    SetMood(StoreMood::ForgetsToAnswer);
    Pay("Yes");
    // Nine seconds bring no orbs. The result then appears without another tap, so the player
    // doesn't have to ask for it himself.
    stage->Pass(9s);
    EXPECT_EQ(PaidOrbs(), 0);
    stage->hand.WaitFor("PurchaseResultDialog");
    EXPECT_EQ(PaidOrbs(), 180);
}

TEST_F(Customer, WhoHasThePassBeforeHePaysGetsOrbsAndReadsWhy)
{
    auto& hand = stage->hand;
    Open();
    ChooseShop("パス");
    Choose<ShopItemBannerNode>("¥980");
    EXPECT_EQ(Says("SeasonPassPurchaseConfirmDialog"),  // all of its own track
              "パスの購入 x6 x12 x120 x18 x5 x1 最後の段までの、ごほうびの合計です。 ¥980 やめる 購入する");
    hand.Tap("SeasonPassPurchaseConfirmDialog/OKButton");
    // The store's box has to be up before the rank changes: the purchase must begin while the pass
    // is still missing, or it would not be paid for at all.
    hand.WaitFor("MessageBox/Yes");
    Change([](auto& player) { player.Passes.front().Rank = PassRank::Gold; });  // bought on another device meanwhile
    hand.Tap("MessageBox/Yes");
    hand.Expect("すでにお持ちでした", "MessageBox/Message");
    Shoot("shots/shop_made_good");
    Read("¥980");
    hand.WaitUntilGone("SeasonPassPurchaseConfirmDialog");
    Shoot("shots/shop_pass_owned");
    EXPECT_FALSE(Shows("PurchaseResultDialog"));
    EXPECT_TRUE(HostIAPManager::Instance().CanPurchase());

    hand.Tap("Menu_Shop/HomeButton");
    hand.WaitFor("Menu_Home");
    hand.Tap("ToMail");
    hand.WaitFor("Menu_Mail");
    Shoot("shots/shop_made_good_mail");
    hand.Tap("AllOpenButton");
    hand.Tap("RewardDialog/OKButton");
    // The mail holds 380 paid orbs, as many as the orb pack for the same ¥980.
    EXPECT_EQ(PaidOrbs(), 380);
}

TEST_F(Customer, HomeMarksTheMailThatALatePaymentBrings)
{
    SetMood(StoreMood::TakesItsTime);
    Open();
    ChooseShop("パス");
    const auto buy = [this] {
        Choose<ShopItemBannerNode>("¥980");
        stage->hand.Tap("SeasonPassPurchaseConfirmDialog/OKButton");
    };
    buy();
    stage->hand.Tap("MessageBox/Yes");
    Read("決済の準備ができました");
    stage->hand.WaitUntilGone("SeasonPassPurchaseConfirmDialog");
    buy();
    Read("前回の決済処理が完了していません");

    Change([](auto& player) {
        player.Passes.front().Rank = PassRank::Gold;
        // With the mailbox emptied the badge is down at first, so that only the mail for the late
        // payment can raise it.
        player.Mails.clear();
    });
    ComeHome();
    EXPECT_FALSE(Shows("MailBadge"));
    Read("前回の購入処理が正常に終了しませんでした");
    Read("すでにお持ちでした");
    stage->Pass(1s);
    EXPECT_TRUE(Shows("MailBadge"));
}

TEST_F(Customer, WhatSomebodyPaidHereBeforeHeMovedAwayReachesHim)
{
    Device moved{*services};
    moved.Start("his new device");
    auto& store = HostIAPManager::Instance();
    // Pays straight at the store in the other player's name, while this device stays logged in as
    // its own player.
    store.Store->Purchase("com.nimbra.skyvault.orb180", moved.player);
    stage->hand.Tap("MessageBox/Yes");
    stage->Pass(1s);
    EXPECT_TRUE(store.CanPurchase());  // it keeps nobody else from buying
    stage->Run(PurchaseManager::ProcessPendingOrder());
    EXPECT_FALSE(store.DeferredPurchase());
    // The order goes to the player it was paid for: a new login shows his 180, and the one who
    // processed it still has 0.
    EXPECT_EQ(moved.LogIn().Data->Orb.Paid, 180);
    EXPECT_EQ(PaidOrbs(), 0);
}
