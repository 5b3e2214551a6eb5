/*
 * Checks how a character is levelled up, skilled, sorted and put into parties, first by hand
 * through the screens and then in the rules beneath. The Growing tests start from home, tap from
 * window to window and compare the whole text of each with what is expected, so every number
 * follows from the purse and the steps before it. The Boards tests need no home screen: they set
 * coins and materials in the global user and ask filter, sorting and growth board directly. One
 * plain test asks the calculator behind automatic selection, with no fixture at all.
 */
#include <gmock/gmock.h>

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/characters/character_filter.h"
#include "game/characters/character_sort_bar.h"
#include "game/characters/growth/growth_bulk_release_data.h"
#include "game/characters/growth/strengthen_calculator.h"
#include "game/data/models/character.h"
#include "game/ui/character_node.h"
#include "tests/home/at_home.h"
#include "tests/service/change_player.h"
#include "tests/support/game_stage.h"

using namespace Orvane;
using testing::ElementsAre;

namespace {

constexpr auto chiriri = "CHR1008001";

// A player at home who has run enough to let somebody grow.
struct Growing : AtHome {
    Growing() : AtHome(true)
    {
        const std::vector<UserMaterial> bag = {{"ITM2000001", 90}, {"ITM3021001", 50}, {"ITM3010001", 50}};
        // The saved player and the user in memory get the same bag and the same 20,000 coins, so
        // neither contradicts the other when a purchase is made. Later tests that touch only
        // State() change just the copy in memory.
        ChangePlayer(folder, State().CurrentUser.UserID(), [&](service::Player& player) {
            player.Materials = State().CurrentUser.Materials = bag;
            player.Status.G = State().CurrentUser.Status.G = 20000;
        });
    }

    // Some screens show tips the first time they are opened. Call this on the first visit only: on
    // later visits the tests go straight on. It waits until the tips are gone, so that the next
    // tap doesn't land on them.
    void CloseTips()
    {
        stage->hand.Tap("Tips/CloseButton");
        stage->hand.WaitUntilGone("Tips");
    }
    OwnedCharacter Chiriri() { return State().GetUserCharacter(chiriri); }
};

// A stage with a single owned character, of whose board one panel is already released. That gives
// the tests both panels within reach and panels that still wait for another.
struct Boards : testing::Test {
    GameStage stage;

    Boards()
    {
        auto character = UserCharacter(MasterLoader::GetMaster<Models::Character>(chiriri));
        character.ReleasedPanelIDs = {"CGB100800103"};
        auto& user = gv::Instance().CurrentUser;
        user.Characters = {std::make_shared<UserCharacter>(character)};
        // Comes last, when the character and his released panel are in place, since the boards are
        // made from what the user owns.
        user.UpdateGrowthBoards();
    }
    // Replaces the whole purse rather than adding to it: an empty list means no materials at all,
    // and nothing is left over from an earlier call in the same test.
    static void Have(int coins, std::vector<UserMaterial> materials)
    {
        gv::Instance().CurrentUser.Status.G = coins;
        gv::Instance().CurrentUser.Materials = std::move(materials);
    }
    // Looks the board up anew on each call, so the answer fits the purse of the latest Have. The
    // condition is returned as a copy and doesn't depend on the board that it came from.
    static GrowthDetailCondition ConditionOf(const char* panel)
    {
        return GrowthBoradData::Of(chiriri).Find(panel)->Condition;
    }
};

}

TEST_F(Growing, FromHomeToAStrongerCharacterAndBack)
{
    auto& hand = stage->hand;
    hand.Tap("ToCharacterList");
    hand.WaitFor("Menu_Character");
    hand.WaitUntilGone("RaycastBlock");
    Shoot("character-list");
    EXPECT_EQ(Says("Menu_Character"), "キャラ 20,000 ……あと8時間だけ。 Lv 1 Lv 1 Lv 1 レベル レア度 降順 しぼる");
    hand.Tap("CharacterCell/CharacterListIcon");
    CloseTips();
    Shoot("character-detail");
    EXPECT_EQ(Says("CharacterUIDetailWindow"),
              "チリリ 0 / 53 レベル 1 / 10 経験値 0 ・つぎは 50 戦力 1,090 HP 800 攻撃力 100 防御力 50 交代の秒数 4 "
              "はやがね速達便 "
              "18秒 Lv 1 赤い鈴を鳴らして突きぬける。1レーンの敵に攻撃力の377％の火ダメージ。 大鐘にも一礼 Lv 1 "
              "ボスと向きあう間、パーティーの攻撃力+8％ 寄り道ぐせ Lv 1 "
              "レーンを変えると、30％の確率で3秒間、攻撃力が12％上がる。 お茶のお礼 Lv 1 限界突破1で習得 再配達の意地 "
              "Lv 1 限界突破2で習得 強化する");

    hand.Tap("LevelUpButton");
    hand.WaitFor("CharacterStrengthenDialog");
    hand.Tap("M1/Increment");
    hand.Expect("1", "M1/ConsumeCountText");
    // Too little for level 10, to see the automatic choice stop at what can be paid. Six items of
    // 100 points make 600, at half a coin a point exactly 300 coins. That is level 4, and 380
    // short of the 980 for level 5.
    State().CurrentUser.Status.G = 300;
    hand.Tap("AutoSelectButton");
    stage->Pass(0.3s);
    EXPECT_EQ(Says("CharacterStrengthenDialog"),
              "チリリ 300 レベル 1 4 レベル5まで、あと380 累計 600/980 HP 800 884 攻撃 100 111 防御 50 55 手もち90 6 "
              "手もち0 手もち0 手もち0 "
              "もどす おまかせ のこるゴールド 0 強化する 300");
    // A price equal to the purse can still be paid, even with 0 coins left.
    EXPECT_TRUE(stage->World().FindByName("OkButton")->Get<engine::Button>()->IsInteractable()) << "for his few coins";
    // Back to the saved amount before anything is bought. Now the level limit decides: 56 items
    // would give 5,600 points, 30 too few, so 57 are taken. Only the 5,630 that count are charged,
    // hence 2,815 coins and not 2,850.
    State().CurrentUser.Status.G = 20000;
    hand.Tap("AutoSelectButton");
    Shoot("character-strengthen");
    EXPECT_EQ(Says("CharacterStrengthenDialog"),
              "チリリ 20,000 レベル 1 10 いまは、ここまで。 累計 5,630/5,630 HP 800 1,069 攻撃 100 134 防御 50 67 "
              "手もち90 57 手もち0 手もち0 "
              "手もち0 もどす おまかせ のこるゴールド 17,185 強化する 2,815");
    const auto before = State().CurrentUser.Status.G;
    hand.Tap("CharacterStrengthenDialog/OkButton");
    hand.WaitFor("LevelMaxEffect");
    Shoot("character-level-max");
    // The dialog stays open beneath the effect and is read again afterwards. It must then show the
    // new stock, 90 - 57 = 33, and the strengthen button in brackets, as there is nothing left to
    // buy.
    hand.WaitUntilGone("LevelMaxEffect");
    EXPECT_EQ(Chiriri()->LV, 10);
    stage->Pass(1s);
    EXPECT_EQ(Says("CharacterStrengthenDialog"),
              "チリリ 17,185 レベル 10 いまは、ここまで。 累計 5,630/5,630 HP 1,069 攻撃 134 防御 67 手もち33 手もち0 "
              "手もち0 手もち0 もどす "
              "おまかせ のこるゴールド 17,185 (強化する) (0)");
    EXPECT_LT(State().CurrentUser.Status.G, before);
    hand.Tap("CharacterStrengthenDialog/CloseButton");
    hand.WaitUntilGone("CharacterStrengthenDialog");
    EXPECT_EQ(
        Says("CharacterUIDetailWindow"),
        "チリリ ! 0 / 53 レベル 10 / 10 経験値 5,630 ・つぎは 5,630 戦力 1,433 HP 1,069 攻撃力 134 防御力 67 "
        "交代の秒数 4 "
        "はやがね速達便 18秒 Lv 1 赤い鈴を鳴らして突きぬける。1レーンの敵に攻撃力の377％の火ダメージ。 大鐘にも一礼 "
        "Lv 1 ボスと向きあう間、パーティーの攻撃力+8％ 寄り道ぐせ Lv 1 "
        "レーンを変えると、30％の確率で3秒間、攻撃力が12％上がる。 お茶のお礼 Lv 1 限界突破1で習得 再配達の意地 "
        "Lv 1 限界突破2で習得 強化する");
    // At the limit the same button gives only a message and opens no dialog, so nothing has to be
    // closed before the growth board.
    hand.Tap("LevelUpButton");
    Read("上限に達しています");

    hand.Tap("GrowthBoardButton");
    CloseTips();
    Shoot("growth-board");
    // A single panel first: 200 coins and two of one material. This is why the bulk dialog further
    // on starts from 16,985 coins and 48 of that material instead of 17,185 and 50.
    hand.Tap("CGB100800106");
    Shoot("growth-panel");
    EXPECT_EQ(Says("PanelDetailDialog"), "パネル HP+40 HPアップ・小 x200 17,185 x2 50 解放する");
    hand.Tap("PanelDetailDialog/ReleaseButton");
    hand.WaitUntilGone("PanelDetailDialog");
    EXPECT_EQ(Chiriri()->BonusHP, 40);
    // A released panel can still be opened, but names neither price nor button, so it can't be
    // paid for twice.
    hand.Tap("CGB100800106");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("PanelDetailDialog"), "パネル HP+40 HPアップ・小 解放済み");
    hand.Tap("PanelDetailDialog/CloseButton");
    hand.WaitUntilGone("PanelDetailDialog");
    hand.Tap("BulkReleaseButton");
    Shoot("growth-bulk");
    EXPECT_EQ(Says("BulkReleaseConfirmDialog"),
              "まとめて解放 10枚のパネルを解放します。 x2900 16,985 x7 50 x18 48 解放する");
    // Ten panels for 2,900 coins leave 14,085, and the count goes from 1 to 11 of 53. Two more of
    // them are HP+40, which with the first makes 1,069 + 120 = 1,189 HP.
    hand.Tap("BulkReleaseConfirmDialog/ReleaseButton");
    hand.WaitUntilGone("BulkReleaseConfirmDialog");
    Shoot("growth-released");
    EXPECT_EQ(
        Says("CharacterGrowWindow"),
        "育成ボード 14,085 Lv 10 戦力 1,675 HP 1,189 攻撃 149 防御 73 交代 4 秒 スキル 18 秒 11 / 53 はじまり HP+40 "
        "特技1+ HP+40 防御+3 攻撃+5 特技1+ スキル+ 交代-0.3秒 スキル+ 攻撃+5 防御+3 HP+40 攻撃+5 ボス+ 防御+3 限界突破 "
        "特技1+ HP+80 特技1+ 攻撃+10 防御+6 攻撃+10 スキル+ スキル-1秒 スキル+ 特技2+ 特技2+ 特技2+ HP+80 HP+80 防御+6 "
        "限界突破 特技1+ 特技2+ 特技1+ HP+160 特技2+ 攻撃+20 特技2+ HP+160 スキル+ 交代-0.3秒 スキル+ スキル-1秒 "
        "特技3+ 特技3+ 特技3+ 防御+12 特技3+ 特技3+ 特技3+ ボス+ ボイス まとめて解放");
    EXPECT_GT(Chiriri()->ReleasedPanelIDs.size(), 5u);
    // With nothing left to release the same dialog takes another form, which has its own close
    // button, CloseNoneButton.
    hand.Tap("BulkReleaseButton");
    stage->Pass(0.6s);
    EXPECT_EQ(Says("BulkReleaseConfirmDialog"), "確認 いま解放できるパネルはありません。 閉じる");
    hand.Tap("BulkReleaseConfirmDialog/CloseNoneButton");
    hand.WaitUntilGone("BulkReleaseConfirmDialog");
    hand.Tap("CharacterGrowWindow/HomeButton");
    hand.WaitFor("Menu_Home");
}

TEST_F(Growing, APartyIsNamedAndKept)
{
    auto& hand = stage->hand;
    hand.Tap("ToCharacterEdit");
    hand.WaitFor("Menu_Character");
    CloseTips();
    Shoot("character-team");
    EXPECT_EQ(Says("Menu_Character"),
              "編成 20,000 編成1 編成2 編成3 編成4 編成5 Lv 1 シトト ボスと向きあう間、パーティーの防御力+10％ かえる "
              "895 90 55 Lv 1 チリリ ボスと向きあう間、パーティーの攻撃力+8％ かえる 800 100 50 リーダー Lv 1 コケモ "
              "ボスと向きあう間、パーティーの攻撃力+7％ かえる 800 100 50 三人なら、昼寝も三倍。 みんなのHP 2,495 "
              "みんなの戦力 3,351 名前をかえる");
    hand.Tap("ChangeNameButton");
    Shoot("party-name");
    hand.Type("もりの子", "PartyNameDialog/NameField");
    hand.Press("return");
    hand.Tap("PartyNameDialog/OkButton");
    hand.WaitUntilGone("PartyNameDialog");
    hand.Expect("もりの子", "SelectPartyButtons/P1");
    // Choosing the second party must not disturb the name just given to the first. Both are
    // counted from zero below: Selected is 1, and the name belongs to Groups[0].
    hand.Tap("SelectPartyButtons/P2");
    hand.Tap("Menu_Character/HomeButton");
    hand.WaitFor("Menu_Home");
    EXPECT_EQ(State().CurrentUser.Parties.Selected, 1);
    EXPECT_EQ(State().CurrentUser.Parties.Groups[0].Name, "もりの子");
}

TEST_F(Growing, WhoeverIsHeldWhileMembersAreExchangedTellsAboutHimself)
{
    // Others to exchange him for, enough of them that the list can be scrolled. They are added in
    // memory only.
    for (const char* id : {"CHR1073002", "CHR2067005", "CHR2069001", "CHR2070003", "CHR3043005", "CHR3064004",
                           "CHR3065003", "CHR3066002"}) {
        const auto master = MasterLoader::GetMaster<Models::Character>(id);
        State().CurrentUser.Characters.push_back(std::make_shared<UserCharacter>(master));
    }
    auto& hand = stage->hand;
    hand.Tap("ToCharacterEdit");
    CloseTips();
    hand.Tap("PartyMemberNodes/Center/EditButton");
    stage->Pass(0.6s);
    // Holding opens the details, where a tap would choose. The tips come with this first visit
    // alone; the second hold below has none to close.
    hand.Hold("BeforeEditCharacter", 1.2);
    CloseTips();
    hand.Expect("チリリ", "CharacterUIDetailWindow/NameText");
    hand.Tap("CharacterUIDetailWindow/BackButton");
    hand.Hold("AfterEditCharacterButton", 1.2);  // nobody stands there
    EXPECT_FALSE(Shows("CharacterUIDetailWindow"));

    const auto list = stage->World().FindByName("PartyEdit/Characters/Scroll")->Get<engine::ScrollView>();
    // Moved away from its start on purpose: a new sort order has to bring the list back to
    // position 1, which couldn't be seen if it stood there already.
    list->SetVerticalPosition(0);
    stage->Pass(0.1s);
    hand.Tap("PartyEdit/SortBar/Rarity");
    stage->Pass(0.1s);
    EXPECT_EQ(list->VerticalPosition(), 1);
    hand.Tap("PartyEdit/Characters/CharacterNode");
    const auto chosen = stage->World().FindByName("AfterEditCharacter")->Get<CharacterNode>()->ID;
    // If the same character were chosen again, the name expected below would be that of the
    // earlier visit and would prove nothing.
    ASSERT_NE(chosen, chiriri);
    hand.Hold("AfterEditCharacterButton", 1.2);
    hand.Expect(State().GetUserCharacter(chosen)->Character()->Name, "CharacterUIDetailWindow/NameText");

    // Who goes home from there finds the menu as he asks for it next time.
    hand.Tap("CharacterUIDetailWindow/HomeButton");
    hand.WaitFor("Menu_Home");
    hand.Tap("ToCharacterList");
    hand.WaitFor("CharacterCell");
    // Home was reached from the middle of an exchange. The exchange must not still be open when
    // the menu is entered by the character list.
    EXPECT_FALSE(Shows("PartyEdit"));
}

TEST_F(Growing, ASkillRisesLevelByLevelWhileItCanBePaid)
{
    auto& hand = stage->hand;
    hand.Tap("ToCharacterList");
    hand.Tap("CharacterCell/CharacterListIcon");
    CloseTips();
    hand.Tap("ActionSkillInformation");
    CloseTips();
    Shoot("skill-reinforcement");
    EXPECT_EQ(
        Says("CharacterSkillReinforcementDialog"),
        "スキル強化 はやがね速達便 18秒 Lv 1 赤い鈴を鳴らして突きぬける。1レーンの敵に攻撃力の377％の火ダメージ。 "
        "はやがね速達便 18秒 Lv 2 赤い鈴を鳴らして突きぬける。1レーンの敵に攻撃力の413％の火ダメージ。 x300 20,000 "
        "x4 50 やめる 強化する");
    hand.Tap("CharacterSkillReinforcementDialog/OKButton");
    hand.WaitFor("SkillEnhanceEffect");
    Shoot("skill-up");
    // Skipping ends the effect at once, which is why the next line checks without waiting.
    hand.Tap("SkillEnhanceEffect/SkipButton");
    EXPECT_FALSE(Shows("SkillEnhanceEffect"));
    hand.Expect("2", "AfterSkill/LevelText");  // what has become of it, before the next level is offered
    Shoot("skill-result");
    EXPECT_EQ(
        Says("CharacterSkillReinforcementDialog"),
        "スキル強化 はやがね速達便 18秒 Lv 1 赤い鈴を鳴らして突きぬける。1レーンの敵に攻撃力の377％の火ダメージ。 "
        "はやがね速達便 18秒 Lv 2 赤い鈴を鳴らして突きぬける。1レーンの敵に攻撃力の413％の火ダメージ。 "
        "スキルが上がりました！ OK");
    // Closes the result and turns the dialog to the next offer. Level 3 is only a preview here:
    // the character himself is at 2, and one level has been paid, 300 coins and four materials,
    // leaving 19,700 and 46.
    hand.Tap("CharacterSkillReinforcementDialog/ConfirmButton");
    hand.Expect("3", "AfterSkill/LevelText");
    EXPECT_EQ(Chiriri()->ActionLV, 2);
    EXPECT_EQ(
        Says("CharacterSkillReinforcementDialog"),
        "スキル強化 はやがね速達便 18秒 Lv 2 赤い鈴を鳴らして突きぬける。1レーンの敵に攻撃力の413％の火ダメージ。 "
        "はやがね速達便 18秒 Lv 3 赤い鈴を鳴らして突きぬける。1レーンの敵に攻撃力の450％の火ダメージ。 x600 19,700 "
        "x5 46 やめる 強化する");
    hand.Tap("CharacterSkillReinforcementDialog/CancelButton");
    hand.WaitUntilGone("CharacterSkillReinforcementDialog");
    // The next level costs 600 coins and five materials. One purse has exactly that, and each of
    // the others lacks a single coin or a single material, so both limits are tried at their edge.
    const struct {
        int coins, materials;
        bool isEnough;
    } purses[] = {{600, 5, true}, {599, 5, false}, {600, 4, false}};
    for (const auto& [coins, materials, isEnough] : purses) {
        State().CurrentUser.Status.G = coins;
        // Every kind gets the same count, so it doesn't matter which of them the skill asks for.
        for (auto& material : State().CurrentUser.Materials) material.Count = materials;
        hand.Tap("ActionSkillInformation");
        stage->Pass(0.6s);
        // A button that can't be pressed is read in brackets, as 強化する was at the level limit. The
        // text then no longer ends with the bare word.
        EXPECT_EQ(Says("CharacterSkillReinforcementDialog").ends_with(" やめる 強化する"), isEnough) << coins;
        hand.Tap("CharacterSkillReinforcementDialog/CancelButton");
        hand.WaitUntilGone("CharacterSkillReinforcementDialog");
    }
    // These two are learned only by breaking the limit once and twice, which this character hasn't
    // done. Pressing them gives a message instead of a dialog.
    for (const char* learnedLater : {"Second", "Third"}) {
        stage->World().FindByName("PassiveSkillInformation")->Find(learnedLater)->Get<engine::Button>()->Click();
        Read("未習得のスキルです");
    }
}

TEST(Strengthening, ChoosesFewItemsThatReachTheLevel)
{
    using namespace CharacterStrengthCalculator;
    const auto item = [](const char* id, int value) {
        auto made = std::make_shared<Models::MaterialItemData>();
        made->ID = id;
        made->Value = value;
        return made;
    };
    const MaterialMasters masters = {item("large", 1000), item("middle", 300), item("small", 100)};
    // Waste is avoided before the number of items is: 900 takes three middle ones, not one large.
    // For 1,200 a large and two small fit exactly. With only one small, a large and a small reach
    // just 1,100, so two large are taken and the small one is left out. A need of 0 takes nothing,
    // and one beyond the stock takes all there is.
    const struct {
        std::vector<UserMaterial> owned;
        int need;
        int large, middle, small;
    } cases[] = {
        {{{"large", 5}, {"middle", 5}, {"small", 10}}, 1200, 1, 0, 2},
        {{{"large", 5}, {"middle", 5}, {"small", 10}}, 900, 0, 3, 0},
        {{{"large", 5}, {"small", 1}}, 1200, 2, 0, 0},
        {{{"large", 5}}, 0, 0, 0, 0},
        {{{"small", 3}}, 5000, 0, 0, 3},
    };
    for (const auto& one : cases) {
        // Every kind in the masters is expected in the result, with 0 where none is used or owned.
        const auto counts = CalcAutoConsumeItems(masters, one.owned, one.need);
        EXPECT_EQ(counts, (ConsumeCounts{{"large", one.large}, {"middle", one.middle}, {"small", one.small}}))
            << one.need;
    }
}

TEST_F(Boards, AFilterShowsWhoHasWhatWasChosen)
{
    CharacterFilter filter;
    for (int i = 0; i < 3; ++i) filter.RarityToggle.push_back(stage.World().NewEntity("Toggle").Add<engine::Toggle>());
    const auto& character = *gv::Instance().CurrentUser.Characters[0];
    for (int rarity = 1; rarity <= 3; ++rarity) {
        // Clears the toggle of the round before. Otherwise the choices would add up, and his own
        // rarity would go on matching in later rounds.
        filter.Reset();
        filter.RarityToggle[static_cast<std::size_t>(rarity) - 1]->SetIsOn(true);
        EXPECT_EQ(filter.IsSelectedCharacter(character), rarity == character.Character()->Rarity) << rarity;
    }

    // Of one group any will do, of two groups each has its say.
    for (const auto& toggle : filter.RarityToggle) toggle->SetIsOn(true);
    EXPECT_TRUE(filter.IsSelectedCharacter(character));
    // This group joins only now: until here it was empty, and an empty group excludes nobody. Its
    // second toggle stands for Evolution 1, so the character as he is drops out although his
    // rarity is still chosen.
    for (int i = 0; i < 3; ++i)
        filter.EvolutionToggle.push_back(stage.World().NewEntity("Toggle").Add<engine::Toggle>());
    filter.EvolutionToggle[1]->SetIsOn(true);
    EXPECT_FALSE(filter.IsSelectedCharacter(character));
    // A copy, so the user's own character keeps his evolution.
    auto evolved = character;
    evolved.Evolution = 1;
    EXPECT_TRUE(filter.IsSelectedCharacter(evolved));
    EXPECT_TRUE(filter.IsSelectedFilter());
    filter.Reset();
    EXPECT_FALSE(filter.IsSelectedFilter());
}

TEST_F(Boards, AListBeginsWithTheHighestOrTheLowest)
{
    using enum GameConfig::SortType;
    std::vector<OwnedCharacter> all;
    const auto add = [&](const char* id, int rarity, Models::Attributes attribute, int level, int hp, int atk,
                         int def) {
        // All four are copies of one master, so they differ only in what is set here, and the
        // shared master stays as it is.
        auto master = *gv::Instance().CurrentUser.Characters[0]->Character();
        master.ID = id;
        master.Rarity = rarity;
        master.Attributes = attribute;
        UserCharacter one(std::make_shared<Models::Character>(master));
        one.LV = level;
        one.BonusHP = hp;
        one.BonusATK = atk;
        one.BonusDEF = def;
        all.push_back(std::make_shared<UserCharacter>(one));
    };
    add("A", 3, Models::Attributes::Water, 5, 0, 2000, 3000);
    add("B", 3, Models::Attributes::Fire, 5, 3000, 1000, 0);
    add("C", 1, Models::Attributes::Fire, 5, 2000, 0, 1000);
    add("D", 1, Models::Attributes::Fire, 7, 1000, 3000, 2000);
    // By level in the list, D leads with 7. The rest tie at 5: B and A have rarity 3 and precede
    // C, and Fire precedes Water, giving DBAC. Upwards level and rarity turn round but Fire stays
    // first, giving CBAD. Edit breaks the same tie as C, B, A. Burst leaves the order in which
    // they were added, in both directions.
    const struct {
        GameConfig::SortType type;
        const char *list, *listUpwards, *edit;
    } cases[] = {{LV, "DBAC", "CBAD", "DCBA"},  {Rarity, "BACD", "CDBA", "BADC"}, {HP, "BCDA", "ADCB", "BCDA"},
                 {ATK, "DABC", "CBAD", "DABC"}, {DEF, "ADCB", "BCDA", "ADCB"},    {Burst, "ABCD", "ABCD", "ABCD"}};
    for (const auto& [type, list, listUpwards, edit] : cases) {
        const auto order = [&](CharacterListRule rule, SortOrder direction) {
            std::string ids;
            for (const auto& one : Sorted(all, rule, direction, type)) ids += one->ID;
            return ids;
        };
        EXPECT_EQ(order(CharacterListRule::List, SortOrder::Descending), list) << Name(type);
        EXPECT_EQ(order(CharacterListRule::List, SortOrder::Ascending), listUpwards) << Name(type);
        EXPECT_EQ(order(CharacterListRule::Edit, SortOrder::Descending), edit) << Name(type);
    }
}

TEST_F(Boards, APanelTellsWhatItWaitsFor)
{
    // Plenty of everything, so that the only reason left for the second panel is the one before
    // it.
    Have(10000, {{"ITM3021001", 99}, {"ITM3010001", 99}});
    EXPECT_TRUE(ConditionOf("CGB100800106").CanRelease);
    EXPECT_EQ(ConditionOf("CGB100800111").GetReasonText(), "前のパネルを解放してください");
    Have(0, {});
    // Both reasons are given together, coins first, with a space between them.
    EXPECT_EQ(ConditionOf("CGB100800106").GetReasonText(), "ゴールドが足りません 素材が足りません");
    Have(200, {{"ITM3021001", 2}});
    EXPECT_TRUE(ConditionOf("CGB100800106").CanRelease);  // just enough
    // From the exact price of 200 coins and two materials, one coin is taken away here and one
    // material further down. Each time only the reason that applies may be named.
    Have(199, {{"ITM3021001", 2}});
    EXPECT_EQ(ConditionOf("CGB100800106").GetReasonText(), "ゴールドが足りません");
    Have(200, {{"ITM3021001", 1}});
    EXPECT_EQ(ConditionOf("CGB100800106").GetReasonText(), "素材が足りません");
}

TEST_F(Boards, TogetherPanelsCostNoMoreThanThereIs)
{
    // Coins for two panels at 200 each, but not for a third. The bulk data is worked out from the
    // purse of the moment, so Have must come before it is built, and it is built anew for each
    // purse.
    Have(500, {{"ITM3021001", 99}});
    const GrowthBulkReleaseData both(GrowthBoradData::Of(chiriri));
    EXPECT_EQ(both.NeedCoin, 400);
    EXPECT_EQ(both.CanReleasePanel.size(), 2u);
    // Now coins are no hindrance, but three of the material don't do for both panels together. One
    // is still offered: a purse too small for all doesn't refuse all.
    Have(10000, {{"ITM3021001", 3}});
    EXPECT_EQ(GrowthBulkReleaseData(GrowthBoradData::Of(chiriri)).CanReleasePanel.size(), 1u);
    Have(0, {});
    EXPECT_FALSE(GrowthBulkReleaseData(GrowthBoradData::Of(chiriri)).CanBulkRelease());
}
