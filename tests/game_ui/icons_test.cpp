/*
 * Checks how images, item icons and reward nodes load their pictures and answer a finger. Loads
 * take frames, so a test starts them, lets the stage run and then compares the picture's address
 * or sprite. Images and icons are reused on purpose, because remains of an earlier load or handler
 * are what would go wrong. Whether an item was explained is read from the dialog that a tap or
 * press leaves on the stage.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/common_sprite.h"
#include "game/ui/enemy_asset_loader.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/reward_nodes.h"
#include "tests/support/game_stage.h"
#include "tests/support/log_lines.h"

using namespace Orvane;

namespace {

struct Icons : testing::Test {
    GameStage stage;

    Ref<Image> NewImage() { return stage.World().NewEntity("image").Add<Image>(); }
    Ref<Image> ImageIn(const Component& node, const char* name) { return node.Self().Find(name)->Get<Image>(); }
    // More than a question: a dialog that is found is also destroyed, so a second call in a row
    // answers false. The next tap or press thus starts on a clear stage.
    bool IsExplained()
    {
        // The dialog doesn't appear within the tap itself, so it gets a few frames to come up.
        stage.Frames(3);
        const auto dialog = stage.World().FindByName("ItemDetails");
        if (!dialog) return false;
        dialog->DestroyNow();
        return true;
    }
};

constexpr const char* First = "ITM2000001_icon.png";
constexpr const char* Second = "ITM2000002_icon.png";

}

TEST_F(Icons, AnImageShowsWhatItWasToldLast)
{
    const auto image = NewImage(), gone = NewImage();
    ImageAsset::LoadAndSet(image, First, LoadingSizeRate::Small);
    // While its picture is loading the image is disabled, so it shows nothing unfinished.
    EXPECT_FALSE(image->IsEnabled());
    // Asked for before the first load has ended. The later request must win, whichever load
    // finishes first.
    ImageAsset::LoadAndSet(image, Second, LoadingSizeRate::Small);
    ImageAsset::LoadAndSet(gone, First, LoadingSizeRate::Small);
    // Destroyed with its load still under way: the result then arrives for an image that no longer
    // exists and must be dropped.
    gone->Self().DestroyNow();
    stage.Frames(3);
    EXPECT_EQ(image->Picture().address, Second);
    EXPECT_TRUE(image->IsEnabled());

    // The load is still running when Set gives the gold icon. Set must put an end to it, or the
    // loaded picture would replace the icon some frames later.
    ImageAsset::LoadAndSet(image, "ITM2000003_icon.png", LoadingSizeRate::Small);
    ImageAsset::Set(image, CommonSprite::GetGoldIcon());
    stage.Frames(3);
    EXPECT_EQ(image->Picture(), CommonSprite::GetGoldIcon());

    ImageAsset::LoadAndSet(image, Second, LoadingSizeRate::Small);  // held since then: no blink
    EXPECT_EQ(image->Picture().address, Second);
}

TEST_F(Icons, AMissingPictureLeavesNoSpinner)
{
    const LogLines expected;
    const auto image = NewImage();
    image->SetEnabled(false);
    // The spinner is put there by hand first, so that the check below has something to lose. The
    // failed load must remove it although it was there beforehand.
    stage.Run(LoadingIconCreator::Create(image, LoadingSizeRate::Small));
    EXPECT_TRUE(LoadingIconCreator::SearchLoadingUI(image));
    ImageAsset::LoadAndSet(image, "nowhere.png", LoadingSizeRate::Small);
    stage.Frames(3);
    EXPECT_FALSE(LoadingIconCreator::SearchLoadingUI(image));
    EXPECT_EQ(image->Picture(), CommonSprite::GetErrorIcon());
}

TEST_F(Icons, KnowTheNamesOfTheirPictures)
{
    const CharacterIconSettings small("CHR1001001", CharacterAssetType::SmallSquareIcon);
    EXPECT_EQ(small.SpriteName, "CHR1001001_select_square_s.png");
    EXPECT_EQ(small.LoadingSizeRate, LoadingSizeRate::VerySmall);
    // The cast makes a type without a picture name, which the constructor refuses instead of
    // building a wrong address.
    EXPECT_THROW(CharacterIconSettings("CHR1001001", CharacterAssetType(3)), ArgumentException);
    // The name takes the seven digits after EMY, and a leading 8 becomes 7: 80123456 is cut to
    // 8012345 and turns into 7012345.
    EXPECT_EQ(EnemyAssetLoader::IconName("EMY80123456"), "enemy_icon_7012345.png");
    // EMY12 has too few digits and is passed over, so the second ID gives the name. Without an EMY
    // there is no name at all, as the next check shows.
    EXPECT_EQ(EnemyAssetLoader::IconName("EMY12 EMY1012345"), "enemy_icon_1012345.png");
    EXPECT_EQ(EnemyAssetLoader::IconName("CHR1001001"), "");
    EXPECT_EQ(CommonSprite::GetCharacterEffectBG(Rarity::SSR, Models::Attributes::Water),
              CommonSprite::Instance().CharacterEffectBG[6]);
    // Rarity R has no effect background, so callers must be ready for an empty sprite.
    EXPECT_FALSE(CommonSprite::GetCharacterEffectBG(Rarity::R, Models::Attributes::Water));
}

TEST_F(Icons, AnItemIsExplainedByATapOrALongPress)
{
    const auto icon = stage.Clone<CommonItemIcon>("Templates/UI/CommonItemIcon");
    const struct {
        ItemType type;
        bool canShowDialog, canLongTap;
        // What has to happen, in contrast to the two switches above. With long taps allowed, a tap
        // alone explains nothing. Without canShowDialog neither gesture does, and limit points
        // have no explanation either way.
        bool byTap, byPress;
    } cases[] = {
        {ItemType::MaterialItem, true, false, true, true},  // a long press ends as a tap
        {ItemType::MaterialItem, true, true, false, true},
        {ItemType::MaterialItem, false, true, false, false},
        {ItemType::G, true, true, false, true},
        {ItemType::LimitPoint, true, true, false, false},
        {ItemType::LimitPoint, true, false, false, false},
    };
    for (const auto& c : cases) {
        // One icon serves all cases, so each call must also undo the last one. In the second case,
        // a tap handler kept from the first would open a dialog where none is expected.
        icon->Initialize("ITM2000002", c.type, 5, c.canShowDialog, c.canLongTap);
        stage.hand.Tap("CommonItemIcon");
        EXPECT_EQ(IsExplained(), c.byTap) << Name(c.type);
        stage.hand.Hold("CommonItemIcon", 1.1);
        EXPECT_EQ(IsExplained(), c.byPress) << Name(c.type);
    }
}

TEST_F(Icons, AReusedIconShowsTheNewItem)
{
    const auto icon = stage.Clone<CommonItemIcon>("Templates/UI/CommonItemIcon");
    const auto picture = ImageIn(*icon, "ItemIcon");
    icon->Initialize("ITM2000002", ItemType::MaterialItem, 5, true, false);
    stage.hand.Expect("x5", "Amount");
    stage.Frames(3);
    EXPECT_EQ(picture->Picture().address, Second);
    // The pass takes its picture from the common sprites, so it is there at once, without frames
    // in between.
    icon->Initialize("", ItemType::PassBlack, CommonItemIcon::NoAmount, true, false);
    EXPECT_EQ(picture->Picture(), CommonSprite::BlackAndGoldRankPassSprite());
    // This call leaves the picture as the one before it set it.
    icon->Initialize("", ItemType::Character, 1, true, false);
    EXPECT_EQ(picture->Picture(), CommonSprite::BlackAndGoldRankPassSprite());
}

TEST_F(Icons, ARewardAnswersTapsOnlyOutsideTheRewardDialog)
{
    const auto node = stage.Clone<RewardItemNode>("Templates/UI/RewardItemNode");
    std::string tapped;
    // Subscribed once, before the first Initialize. The subscription has to last through both
    // calls, while the node decides whether a tap is passed on.
    node->OnTap().Subscribe([&](const std::string& id) { tapped += id; }).AddTo(stage);
    node->Initialize("ITM2000002", ItemType::MaterialItem, 3, false);
    stage.hand.Tap("RewardItemNode");
    EXPECT_EQ(tapped, "ITM2000002");
    // The last argument says that the node sits in the reward dialog. A tap passed on there would
    // add ITM2000001 to `tapped`. A long press still explains the item.
    node->Initialize("ITM2000001", ItemType::MaterialItem, 3, true);
    stage.hand.Tap("RewardItemNode");
    EXPECT_EQ(tapped, "ITM2000002");
    stage.hand.Hold("RewardItemNode", 1.1);
    EXPECT_TRUE(IsExplained());
}
