#include <gmock/gmock.h>

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/characters/character_filter.h"
#include "game/characters/character_sort_bar.h"
#include "game/characters/growth/growth_bulk_release_data.h"
#include "game/characters/growth/strengthen_calculator.h"
#include "game/data/models/character.h"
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
        ChangePlayer(folder, State().CurrentUser.UserID(), [&](service::Player& player) {
            player.Materials = State().CurrentUser.Materials = bag;
            player.Status.G = State().CurrentUser.Status.G = 20000;
        });
    }

    void CloseTips()
    {
        stage->hand.Tap("Tips/CloseButton");
        stage->hand.WaitUntilGone("Tips");
    }
    OwnedCharacter Chiriri() { return State().GetUserCharacter(chiriri); }
};

struct Boards : testing::Test {
    GameStage stage;

    Boards()
    {
        auto character = UserCharacter(MasterLoader::GetMaster<Models::Character>(chiriri));
        character.ReleasedPanelIDs = {"CGB100800103"};
        auto& user = gv::Instance().CurrentUser;
        user.Characters = {std::make_shared<UserCharacter>(character)};
        user.UpdateGrowthBoards();
    }
    static void Have(int coins, std::vector<UserMaterial> materials)
    {
        gv::Instance().CurrentUser.Status.G = coins;
        gv::Instance().CurrentUser.Materials = std::move(materials);
    }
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

    hand.Tap("LevelUpButton");
    hand.WaitFor("CharacterStrengthenDialog");
    hand.Tap("M1/Increment");
    hand.Expect("1", "M1/ConsumeCountText");
    State().CurrentUser.Status.G = 300;
    hand.Tap("AutoSelectButton");
    stage->Pass(0.3s);
    EXPECT_TRUE(stage->World().FindByName("OkButton")->Get<engine::Button>()->IsInteractable()) << "for his few coins";
    State().CurrentUser.Status.G = 20000;
    hand.Tap("AutoSelectButton");
    Shoot("character-strengthen");
    const auto before = State().CurrentUser.Status.G;
    hand.Tap("CharacterStrengthenDialog/OkButton");
    hand.WaitFor("LevelMaxEffect");
    Shoot("character-level-max");
    hand.WaitUntilGone("LevelMaxEffect");
    EXPECT_EQ(Chiriri()->LV, 10);
    EXPECT_LT(State().CurrentUser.Status.G, before);
    hand.Tap("CharacterStrengthenDialog/CloseButton");
    hand.WaitUntilGone("CharacterStrengthenDialog");

    hand.Tap("GrowthBoardButton");
    CloseTips();
    Shoot("growth-board");
    hand.Tap("CGB100800106");
    Shoot("growth-panel");
    EXPECT_EQ(Says("PanelDetailDialog"), "パネル HP+40 HPアップ・小 x200 17,185 x2 50 解放する");
    hand.Tap("PanelDetailDialog/ReleaseButton");
    hand.WaitUntilGone("PanelDetailDialog");
    EXPECT_EQ(Chiriri()->BonusHP, 40);
    hand.Tap("BulkReleaseButton");
    Shoot("growth-bulk");
    EXPECT_EQ(Says("BulkReleaseConfirmDialog"),
              "まとめて解放 10枚のパネルを解放します。 x2900 16,985 x7 50 x18 48 解放する");
    hand.Tap("BulkReleaseConfirmDialog/ReleaseButton");
    hand.WaitUntilGone("BulkReleaseConfirmDialog");
    Shoot("growth-released");
    EXPECT_GT(Chiriri()->ReleasedPanelIDs.size(), 5u);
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
    hand.Tap("SelectPartyButtons/P2");
    hand.Tap("Menu_Character/HomeButton");
    hand.WaitFor("Menu_Home");
    EXPECT_EQ(State().CurrentUser.Parties.Selected, 1);
    EXPECT_EQ(State().CurrentUser.Parties.Groups[0].Name, "もりの子");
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
    hand.Tap("CharacterSkillReinforcementDialog/OKButton");
    hand.WaitFor("SkillEnhanceEffect");
    Shoot("skill-up");
    hand.Tap("SkillEnhanceEffect/SkipButton");
    EXPECT_FALSE(Shows("SkillEnhanceEffect"));
    hand.Expect("2", "AfterSkill/LevelText");  // what has become of it, before the next level is offered
    Shoot("skill-result");
    hand.Tap("CharacterSkillReinforcementDialog/ConfirmButton");
    hand.Expect("3", "AfterSkill/LevelText");
    EXPECT_EQ(Chiriri()->ActionLV, 2);
    hand.Tap("CharacterSkillReinforcementDialog/CancelButton");
    hand.WaitUntilGone("CharacterSkillReinforcementDialog");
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
        filter.Reset();
        filter.RarityToggle[static_cast<std::size_t>(rarity) - 1]->SetIsOn(true);
        EXPECT_EQ(filter.IsSelectedCharacter(character), rarity == character.Character()->Rarity) << rarity;
    }
}

TEST_F(Boards, AListBeginsWithTheHighestOrTheLowest)
{
    auto higher = *gv::Instance().CurrentUser.Characters[0];
    higher.LV = 7;
    const std::vector<OwnedCharacter> both = {gv::Instance().CurrentUser.Characters[0],
                                              std::make_shared<UserCharacter>(higher)};
    const auto first = [&](SortOrder order) {
        return Sorted(both, CharacterListRule::Edit, order, GameConfig::SortType::LV).front()->LV;
    };
    EXPECT_EQ(first(SortOrder::Descending), 7);
    EXPECT_EQ(first(SortOrder::Ascending), 1);
}

TEST_F(Boards, APanelTellsWhatItWaitsFor)
{
    Have(10000, {{"ITM3021001", 99}, {"ITM3010001", 99}});
    EXPECT_TRUE(ConditionOf("CGB100800106").CanRelease);
    EXPECT_EQ(ConditionOf("CGB100800111").GetReasonText(), "前のパネルを解放してください");
    Have(0, {});
    EXPECT_EQ(ConditionOf("CGB100800106").GetReasonText(), "ゴールドが足りません 素材が足りません");
}

TEST_F(Boards, TogetherPanelsCostNoMoreThanThereIs)
{
    Have(500, {{"ITM3021001", 99}});
    const GrowthBulkReleaseData both(GrowthBoradData::Of(chiriri));
    EXPECT_EQ(both.NeedCoin, 400);
    EXPECT_EQ(both.CanReleasePanel.size(), 2u);
    Have(10000, {{"ITM3021001", 3}});
    EXPECT_EQ(GrowthBulkReleaseData(GrowthBoradData::Of(chiriri)).CanReleasePanel.size(), 1u);
    Have(0, {});
    EXPECT_FALSE(GrowthBulkReleaseData(GrowthBoradData::Of(chiriri)).CanBulkRelease());
}
