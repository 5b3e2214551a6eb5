/*
 * Walks through the shop as a player would and compares the whole text of its screens and dialogs,
 * so a changed price, name or badge shows up as a changed string. Change sets up the player, the
 * hand taps through a purchase or an exchange, and the state is checked afterwards. The steps of a
 * journey build on each other: each balance comes from the purchases before it, so a step can't be
 * moved or dropped without new numbers further down. One smaller test reckons the largest possible
 * exchange without any screen.
 */
#include "game/rules/shop.h"
#include "game/shop/exchange_cost.h"
#include "game/shop/purchase/host_iap_manager.h"
#include "game/shop/shop_item_node.h"
#include "tests/shop/at_the_shop.h"
#include "tests/support/game_stage.h"

using namespace Orvane;

namespace {

// An item that the player has none of may be missing from the list, and counts as 0.
int CountOf(const std::vector<UserCount>& counts, const std::string& id)
{
    const auto found = std::ranges::find(counts, id, &UserCount::ID);
    return found == counts.end() ? 0 : found->Count;
}

}

TEST_F(AtTheShop, PacksAreBoughtForMoneyAndOrbs)
{
    auto& hand = stage->hand;
    // The 60 free orbs matter later: with the 180 paid ones from the first pack they make the 240
    // that the orb purchase starts from.
    Change([](auto& player) { player.Orb = {.Paid = 0, .Bonus = 0, .Free = 60}; });
    Open();
    Shoot("shots/shop_packs");
    EXPECT_EQ(Says("Menu_Shop"),
              "ショップ 0 60 おひとつ、どうぞ。……あ、最後だ。 おすすめ オーブ ! パス ! 1回だけ ¥480 今週あと1つ 50 "
              "今日あと3つ 25 パック ! 交換 ! 購入のきまり");
    Choose<ShopItemBannerNode>("¥480");
    // The first purchase for money asks for the age. This choice brings the monthly limit of
    // ¥5,000, which the last purchase of the test runs into.
    hand.Tap("U15");
    Shoot("shots/shop_age_limit");
    EXPECT_EQ(Says("ConfirmDialog"),
              "20歳未満の方へ 月ごとに、使える金額が決まっています。\n保護者の方の同意を、もらいましたか？ "
              "ひと月の上限 ¥5,000 今月のお買いもの ¥0 いいえ もらいました");
    hand.Tap("AgreeButton");
    Read("年齢設定が完了しました");
    hand.WaitFor("PurchaseConfirmDialog");
    Shoot("shots/shop_confirm_money");
    EXPECT_EQ(Says("PurchaseConfirmDialog"),
              "購入の確認 旅じたくパック x180 x1 x5 x10000 有償オーブ x180 風の便り・十枚つづり x1 大がねの実 x5 "
              "ゴールド x10000 お支払い ¥480 やめる 購入する");
    hand.Tap("PurchaseConfirmDialog/OKButton");
    Shoot("shots/shop_local_store");
    hand.Tap("MessageBox/Yes");
    hand.WaitFor("PurchaseResultDialog");
    Shoot("shots/shop_bought");
    EXPECT_EQ(Says("PurchaseResultDialog"), "受け取った！ x180 x1 x5 x10000 OK");
    TakeGoods();
    EXPECT_EQ(State().CurrentUser.Orb.Paid, 180);
    // What was charged counts towards the month's limit, in yen: 480 of 5,000 are used up from
    // here on.
    EXPECT_EQ(State().CurrentUser.Status.AmountCharged, 480);
    EXPECT_TRUE(HostIAPManager::Instance().CanPurchase());

    Choose<ShopItemBannerNode>("50");  // the age is known by now, and orbs don't ask for it
    hand.Expect("240", "PurchaseConfirmDialog/Before");
    hand.Expect("190", "PurchaseConfirmDialog/After");
    Shoot("shots/shop_confirm_orbs");
    EXPECT_EQ(Says("PurchaseConfirmDialog"),
              "購入の確認 週のはじめの差し入れ x3 x3 x5000 大がねの実 x3 時のぜんまい x3 ゴールド x5000 オーブ 240 190 "
              "やめる 購入する");
    hand.Tap("PurchaseConfirmDialog/OKButton");
    TakeGoods();
    // Free orbs go first: the 50 come out of the 60 free ones, which leaves 10 free and 180 paid.
    // The next dialog, for an item that takes paid orbs only, therefore still starts from 180.
    EXPECT_EQ(State().CurrentUser.Orb.Total(), 190);
    hand.Expect("再入荷", "PurchasedText");
    Shoot("shots/shop_sold_out");
    // The gold is 10,000 from the first pack and 5,000 from the second. The pack for ¥480 and the
    // one for 50 orbs are gone from the top, and the latter stands at the end with the time until
    // it is back.
    EXPECT_EQ(Says("Menu_Shop"),
              "ショップ 15,000 190 おひとつ、どうぞ。……あ、最後だ。 おすすめ オーブ ! パス ! 今日あと3つ 25 "
              "今月あと2つ 有償 100 (再入荷\n3日15時間後) パック ! 交換 ! 購入のきまり");

    Choose<ShopItemBannerNode>("100");
    stage->Pass(0.6s);
    EXPECT_EQ(
        Says("PurchaseConfirmDialog"),
        "購入の確認 大がね弁当 x2 x5 x3 空いっぱいの実 x2 とどろき石 x5 風の便り x3 有償オーブ 180 80 やめる 購入する");
    hand.Tap("PurchaseConfirmDialog/CloseButton");
    hand.WaitUntilGone("PurchaseConfirmDialog");
    // Written straight into the client's state to try the edge of a price of 25: 24 leaves -1, and
    // the purchase button appears in parentheses; 25 leaves 0 and is enough. Both dialogs are
    // closed without buying, since these balances exist only here.
    State().CurrentUser.Orb = {.Free = 24};
    Choose<ShopItemBannerNode>("25");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("PurchaseConfirmDialog"),
              "購入の確認 そよ風ソーダ3本 x3 そよ風ソーダ x3 オーブ 24 -1 オーブが足りません。ショップで見る やめる "
              "(購入する)");
    hand.Tap("PurchaseConfirmDialog/CloseButton");
    hand.WaitUntilGone("PurchaseConfirmDialog");
    State().CurrentUser.Orb = {.Free = 25};
    Choose<ShopItemBannerNode>("25");
    stage->Pass(0.6s);
    EXPECT_TRUE(Says("PurchaseConfirmDialog").ends_with(" オーブ 25 0 やめる 購入する"));
    hand.Tap("PurchaseConfirmDialog/CloseButton");
    hand.WaitUntilGone("PurchaseConfirmDialog");
    // Puts back what the purchases really left, 180 paid and 10 free, so that the header shows 190
    // again.
    State().CurrentUser.Orb = {.Paid = 180, .Free = 10};

    ChooseShop("オーブ");
    Shoot("shots/shop_orbs");
    EXPECT_EQ(Says("Menu_Shop"),
              "ショップ 15,000 190 おひとつ、どうぞ。……あ、最後だ。 おすすめ オーブ パス ! 有償オーブ60個 ¥160 "
              "有償180個＋おまけ15個 ¥480 有償380個＋おまけ45個 ¥980 パック ! 交換 ! 購入のきまり");
    // The dearest orb pack lies further down the list and has to be scrolled into view before it
    // can be chosen.
    hand.Swipe("up", "BannerProductScroll");
    stage->Pass(1s);
    Choose<ShopItemBannerNode>("¥9,800");  // more than a month's limit at that age
    hand.Tap("PurchaseConfirmDialog/OKButton");
    Read("今月の課金上限に達しました");
    hand.WaitUntilGone("PurchaseConfirmDialog");
    // A purchase refused for the limit must not leave an order open, or it would block the next
    // one.
    EXPECT_TRUE(HostIAPManager::Instance().CanPurchase());
}

TEST_F(AtTheShop, ExchangesTakeAsManyAsOneLikes)
{
    auto& hand = stage->hand;
    Change([](auto& player) {
        // These amounts decide every number below: 64 points buy six fruits at 10 but not a
        // companion at 200, and the 75 shards become enough for a tuned bell at 70 with one to
        // spare for the bell that is exchanged first.
        player.Gacha.LimitPoint["GAH002"] = 64;
        player.Status.G = 50000;
        player.Materials = {{"ITM40901001", 75}, {"ITM41008001", 3}, {"ITM42067005", 1}, {"ITM42901001", 1}};
        player.TreHun = {{"ITM6000001", 64}};
    });
    Open();
    hand.Tap("ShopExchangeView/MainCategoryNode");
    hand.Expect("64", "CostItemCount");
    hand.Tap("ShopItemNode/Content");  // the picture is part of the row
    hand.Expect("カリヨ", "ExchangeConfirmDialog/ProductNameText");
    // 64 points less the price of 200. The count stays at 1 even though not one can be paid for,
    // and only the exchange button is barred.
    hand.Expect("-136", "ExchangeConfirmDialog/After");
    Shoot("shots/shop_exchange_short");
    EXPECT_EQ(Says("ExchangeConfirmDialog"),
              "交換の確認 カリヨ Lv 1 鐘の音ポイントが足りません 鐘の音ポイント 64 -136 (最小) 1 (最大) あと1回 やめる "
              "(交換する)");
    hand.Tap("ExchangeConfirmDialog/CancelButton");
    hand.WaitUntilGone("ExchangeConfirmDialog");

    Choose<ShopItemNode>("大がねの実");
    hand.Tap("ExchangeConfirmDialog/IncrementButton");
    EXPECT_NE(Says("ExchangeConfirmDialog").find(" 最小 2 最大 "), std::string::npos);
    // The largest count is 6, as 64 points pay for six at 10. One step back gives 5, which costs
    // 50 and leaves 14.
    hand.Tap("MaxIncrementButton");
    hand.Tap("ExchangeConfirmDialog/DecrementButton");
    hand.Expect("14", "ExchangeConfirmDialog/After");
    Shoot("shots/shop_exchange_many");
    EXPECT_EQ(Says("ExchangeConfirmDialog"),
              "交換の確認 大がねの実 x1 以下のアイテムを消費して入手することができます 鐘の音ポイント 64 14 最小 5 "
              "最大 やめる 交換する");
    hand.Tap("ExchangeConfirmDialog/OKButton");
    TakeGoods();
    EXPECT_EQ(CountOf(State().CurrentUser.Materials, "ITM2000003"), 5);
    hand.Expect("14", "CostItemCount");

    ChooseShop("仲間の鈴");
    EXPECT_EQ(stage->World().FindAll<ShopMaterialIcon>().size(), 2u);
    Shoot("shots/shop_bells");
    hand.Tap("ShopMaterialIcon");
    hand.Tap("ExchangeConfirmDialog/OKButton");
    TakeGoods();
    // The bell brought one shard: 75 before, 76 now.
    hand.Expect("76", "CostItemCount");

    ChooseShop("しらべ鈴");
    hand.Tap("Tips/CloseButton");
    hand.WaitUntilGone("Tips");
    Shoot("shots/shop_tuned_bells");
    Choose<ShopItemNode>("金のしらべ鈴");
    Shoot("shots/shop_exchange_three_costs");
    // Three prices at once: 76 - 70 shards, 1 - 1 silver bells and 50,000 - 10,000 gold. Five
    // exchanges are left this month, but the single silver bell holds the count at 1, so both ends
    // of the counter are barred.
    EXPECT_EQ(Says("ExchangeConfirmDialog"),
              "交換の確認 金のしらべ鈴 x1 かけらを、レア度ごとの鈴に替えます 鐘のかけら 76 6 銀のしらべ鈴 1 0 ゴールド "
              "50,000 40,000 (最小) 1 (最大) あと5回 やめる 交換する");
    hand.Tap("ExchangeConfirmDialog/OKButton");
    TakeGoods();
    EXPECT_EQ(State().CurrentUser.Status.G, 40000);
    stage->Pass(1s);  // the purse counts
    EXPECT_EQ(Says("Menu_Shop"),
              "ショップ 40,000 0 おひとつ、どうぞ。……あ、最後だ。 パック ! 鐘の音 ! 仲間の鈴 しらべ鈴 石と羽 ! 推薦状 "
              "! 歯車屋 ! 夜店 ! 潮だまり ! 持っている数 6 x1 銅のしらべ鈴 今月あと5つ 10 x1 銀のしらべ鈴 今月あと5つ "
              "25 3,000 x1 金のしらべ鈴 今月あと4つ 70 1 10,000 交換 ! 購入のきまり");
    Choose<ShopItemNode>("金のしらべ鈴");
    stage->Pass(0.6s);
    // Shards and silver bells are both short now, 6 - 70 and 0 - 1, but the message names only the
    // first of them. The gold would still do.
    EXPECT_EQ(Says("ExchangeConfirmDialog"),
              "交換の確認 金のしらべ鈴 x1 鐘のかけらが足りません 鐘のかけら 6 -64 銀のしらべ鈴 0 -1 ゴールド 40,000 "
              "30,000 (最小) 1 (最大) あと4回 やめる (交換する)");
    hand.Tap("ExchangeConfirmDialog/CancelButton");
    hand.WaitUntilGone("ExchangeConfirmDialog");
    EXPECT_EQ(CountOf(State().CurrentUser.Materials, "ITM43901001"), 1);

    ChooseShop("潮だまり");
    Choose<ShopItemNode>("かねの実");
    hand.Tap("ExchangeConfirmDialog/OKButton");
    TakeGoods();
    // One exchange took 3 of the 64. These come from TreHun, a list apart from Materials, so this
    // also covers paying from there.
    EXPECT_EQ(CountOf(State().CurrentUser.TreHun, "ITM6000001"), 61);
}

// The count is the smallest of what each price allows, rounded down, and the item's limit. With 9
// of ITM1 at 3 each, the material allows 3: 100 gold would do for 10, so the answer is 3; 29 gold
// do for 2; a limit of 1 beats both.
TEST(Exchange, GoesAsFarAsTheScarcestPriceAndTheLimit)
{
    GameStage stage;
    auto& user = gv::Instance().CurrentUser;
    user.Materials = {{"ITM1", 9}};
    Models::ShopItem item;
    item.ShopItemCost.Parameters = {{.ItemType = ItemType::G, .Count = 10},
                                    {.ID = "ITM1", .ItemType = ItemType::MaterialItem, .Count = 3}};
    const auto most = [&](int gold, int limit) {
        user.Status.G = gold;
        item.LimitCount = limit;
        return ExchangeCost::MaxExchangeCount(item);
    };
    EXPECT_EQ(most(100, Rules::NoLimit), 3);
    EXPECT_EQ(most(29, Rules::NoLimit), 2);
    EXPECT_EQ(most(100, 1), 1);
}

TEST_F(AtTheShop, HomeMarksItUntilEverythingNewWasSeen)
{
    EXPECT_TRUE(Shows("ShopBadge"));
    Open();
    // Opening the shop shows its first page, so the loops visit only the others. Leaving out a
    // shop that has something new would keep the badge up.
    for (const char* shop : {"オーブ", "パス"}) ChooseShop(shop);
    stage->hand.Tap("ShopExchangeView/MainCategoryNode");
    stage->Pass(0.3s);
    for (const char* shop : {"推薦状", "歯車屋", "夜店", "潮だまり", "石と羽"}) ChooseShop(shop);
    stage->hand.Tap("Menu_Shop/HomeButton");
    stage->hand.WaitFor("Menu_Home");
    EXPECT_FALSE(Shows("ShopBadge"));

    Change([](auto& player) { player.Gacha.LimitPoint["GAH002"] = 10; });  // enough for a fruit
    GoAndComeBack();
    // Having seen everything doesn't silence the badge for good: it returns once the points reach
    // the price of something.
    EXPECT_TRUE(Shows("ShopBadge"));
}
