/*
 * Opens the details of items and characters on a stage and checks what they show, how they close
 * and that they refuse unknown IDs. Characters are built from master data with a chosen level and
 * evolution. They are either handed straight to a node or put into the global current user, where
 * the dialog and the window look them up by ID. A double for the surrounding menu records what a
 * node asks to open and lets the test report a change by hand.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "game/characters/character_detail_window.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/models/character.h"
#include "game/data/models/event.h"
#include "game/ui/character_detail_dialog.h"
#include "game/ui/character_node.h"
#include "game/ui/character_opener.h"
#include "game/ui/item_detail_dialog.h"
#include "tests/support/game_stage.h"
#include "tests/support/log_lines.h"

using namespace Orvane;

namespace {

constexpr const char* Aria = "CHR3064004";

// Takes the place of the menu around a node. The stream it returns is fed by the test through
// `changed`, so growth can be reported at a chosen moment.
class CharacterMenuDouble : public Component, public ICharacterOpener {
public:
    Stream<std::string> OpenDetail(const std::string& ID) override
    {
        // Appended, not assigned, so that a second opening by the same tap would show up in the
        // text.
        opened += ID;
        return changed;
    }
    std::string opened;
    Subject<std::string> changed;
};
FIELDS(CharacterMenuDouble)

struct Details : testing::Test {
    GameStage stage;

    std::shared_ptr<const Models::Character> MasterOf(const std::string& ID)
    {
        return MasterLoader::GetMaster<Models::Character>(ID);
    }
    // Sets the level and evolution alone and doesn't hand the character to the player. Tests that
    // need it owned must put it into CurrentUser.Characters themselves.
    OwnedCharacter Owned(const std::string& ID, int level, int evolution)
    {
        UserCharacter character(MasterOf(ID));
        character.LV = level;
        character.Evolution = evolution;
        return std::make_shared<UserCharacter>(character);
    }
    bool IsThere(const char* name) { return bool(stage.World().FindByName(name)); }
};

}

TEST_F(Details, AnItemIsExplainedUntilThePlayerClosesIt)
{
    // The dialog is opened afresh for each of the two buttons, since either must close it alone.
    for (const char* way : {"CloseButton", "Close"}) {
        stage.Run(ItemDetailDialog::ShowItem("ITM6000011", ItemType::GachaTicket));
        stage.Pass(0.6s);
        stage.hand.Shoot("build/shots/item_details.png");
        // A long press on an item icon can open its explanation, but here the icon already sits in
        // that explanation. The count below proves that no second dialog is stacked on the first.
        stage.hand.Hold("Window/ItemIcon", 1.2);
        EXPECT_EQ(stage.World().FindAll<ItemDetailDialog>().size(), 1u);
        stage.World().FindByName(way)->Get<Button>()->Click();
        stage.Frame();
        EXPECT_FALSE(IsThere("ItemDetails"));
    }
    // The ID names no item. For paid orbs the type is enough to find the name.
    stage.Run(ItemDetailDialog::ShowItem("anything", ItemType::PaidOrb));
    stage.hand.Expect("オーブ", "ItemName");
}

TEST_F(Details, ACharacterIsShownNewFullyGrownOrAsThePlayerHasIt)
{
    const auto master = MasterOf(Aria);
    const auto fresh = CharacterInStatus(master, CharacterDetailStatus::Lv1);
    // Growth[0] belongs to level 1, so even a new character has one step of growth on top of the
    // base HP.
    EXPECT_EQ(fresh.ModifiedTotalHP(), master->HP + master->Growth[0].HP);
    EXPECT_EQ(fresh.SpecialSkill(), master->effectiveSkillData[0].Skills.front());

    const auto grown = CharacterInStatus(master, CharacterDetailStatus::Max);
    // Growth[29] belongs to level 30, by the same count from zero. The total must exceed even
    // that.
    EXPECT_GT(grown.ModifiedTotalHP(), master->HP + master->Growth[29].HP);  // with its whole board
    EXPECT_EQ(grown.SkillAction()->LV, 7);
    // The special skill moves from the first entry of the list for a new character to the last for
    // a grown one.
    EXPECT_EQ(grown.SpecialSkill(), master->effectiveSkillData[0].Skills.back());
    EXPECT_LT(grown.ActionSkillCT, master->ActionCT);

    // HasCharacter takes its level from the player's own characters, so the list has to be filled
    // before the status is asked for.
    gv::Instance().CurrentUser.Characters = {Owned(Aria, 12, 1)};
    EXPECT_EQ(CharacterInStatus(master, CharacterDetailStatus::HasCharacter).LV, 12);
}

TEST_F(Details, ACharacterIsShownWithItsFigureUntilThePlayerClosesIt)
{
    stage.Run(CharacterDetailDialog::ShowCharacter(Aria, CharacterDetailStatus::Max));
    stage.Pass(1s);
    stage.hand.Shoot("build/shots/character_details.png");
    stage.hand.Expect("カリヨ", "CharacterNameText");
    EXPECT_TRUE(IsThere("MaxStatusText"));
    // The second tap follows without a pause, so the button must also cope with an animation that
    // has just begun.
    stage.hand.Tap("AnimationButton");
    stage.hand.Tap("AnimationButton");
    stage.Pass(0.3s);
    stage.hand.Shoot("build/shots/character_wins.png");
    stage.hand.Tap("Close");
    stage.Frame();
    EXPECT_FALSE(IsThere("CharacterDetails"));
}

TEST_F(Details, AnOwnedCharacterIsShownWithAllThatItCanDo)
{
    auto& state = gv::Instance();
    state.CurrentUser.Characters = {Owned(Aria, 12, 1)};
    const auto window = stage.Clone<CharacterUIDetailWindow>("Character/CharacterDetailWindow");
    stage.Run(window->Open(Aria));
    stage.Pass(0.5s);
    // Tips may lie over the window. They are closed when present so that the picture and later
    // taps meet the window itself.
    if (IsThere("Tips")) stage.hand.Tap("Tips/CloseButton");
    stage.Pass(1s);
    stage.hand.Shoot("build/shots/character_window.png");
    stage.hand.Expect("12", "LevelText");
    // With evolution 1 the level can rise to 20, so level 12 is still short of it.
    stage.hand.Expect("20", "MaxLevelText");
    // Evolution 1 has opened the second passive skill, while the third still tells that it is
    // learnt at limit break 2.
    EXPECT_FALSE(IsThere("PassiveSkillInformation/Second/LockMark"));
    stage.hand.Expect("限界突破2で習得", "PassiveSkillInformation/Third/Description");

    // The list gets a new object, so the window can't go on using the character it opened with:
    // UpdateUI must look it up again by ID. Level 20 is the highest for evolution 1, which fills
    // the experience slider to 1.
    state.CurrentUser.Characters = {Owned(Aria, 20, 1)};
    window->UpdateUI(Aria);
    EXPECT_EQ(stage.World().FindByName("EXPSlider")->Get<Slider>()->Value(), 1);
    bool isBack = false;
    // Back has to do two things: tell the subscriber and take the window away.
    window->BackEvent().Subscribe([&](Unit) { isBack = true; }).AddTo(stage);
    stage.hand.Tap("BackButton");
    EXPECT_TRUE(isBack);
    EXPECT_FALSE(IsThere("CharacterUIDetailWindow"));
}

TEST_F(Details, WhoIsUnknownOrNotOwnedOpensNoDialog)
{
    // Lives to the end of the test, so that it covers the log lines of all three failures.
    const LogLines expected;
    EXPECT_THROW(stage.Run(CharacterDetailDialog::ShowCharacter("CHR0", CharacterDetailStatus::Max)), Exception);
    // Aria exists in the master data, but HasCharacter needs one that the player owns, and none is
    // given here. With the status Max the same ID opens a dialog.
    EXPECT_THROW(stage.Run(CharacterDetailDialog::ShowCharacter(Aria, CharacterDetailStatus::HasCharacter)), Exception);
    EXPECT_THROW(stage.Run(ItemDetailDialog::ShowItem("ITM0", ItemType::MaterialItem)), Exception);
    EXPECT_FALSE(IsThere("CharacterDetails") || IsThere("ItemDetails"));
}

TEST_F(Details, ANodeShowsOneCharacterAfterAnother)
{
    const auto node = stage.Clone<CharacterNode>("Templates/UI/CharacterNode");
    Property<GameConfig::SortType> sort(GameConfig::SortType::CP);
    node->Initialize(Owned(Aria, 12, 2));
    node->ShowSortText(sort);
    stage.hand.Expect("戦力", "SortTitle");
    EXPECT_TRUE(IsThere("EvolveStar/Second"));
    // Changing the property must reach the node without another ShowSortText. Sorting by level
    // needs no extra text, because the level is on the node anyway.
    sort.Set(GameConfig::SortType::LV);
    EXPECT_FALSE(IsThere("SortTextParent"));
    stage.hand.Expect("12", "LevelText");

    // The same node takes a second character. Evolution 0 must clear the stars left by evolution
    // 2, and the new picture needs a few frames to load.
    node->Initialize(Owned("CHR1008001", 3, 0));
    stage.Frames(3);
    EXPECT_FALSE(IsThere("EvolveStar/First"));
    EXPECT_EQ(node->Self().Find("Character")->Get<Image>()->Picture().address, "CHR1008001_select_square.png");
}

TEST_F(Details, ANodeInAMenuOpensItsCharacterThereAndFollowsItsGrowth)
{
    const auto menu = stage.World().NewEntity("menu").Add<CharacterMenuDouble>();
    const auto node = stage.Clone<CharacterNode>("Templates/UI/CharacterNode");
    // Initialized twice on purpose. If the first call's tap handler stayed, the tap would open
    // CHR1008001 too and `opened` would hold both IDs.
    node->Initialize(Owned("CHR1008001", 3, 0), menu);
    node->Initialize(Owned(Aria, 3, 0), menu);
    stage.hand.Tap("CharacterNode");
    EXPECT_EQ(menu->opened, Aria);
    // The notice carries only an ID, so the grown character must be in the player's list before
    // OnNext. The other way round, the node would find no level 25 to show.
    gv::Instance().CurrentUser.Characters = {Owned(Aria, 25, 1)};
    menu->changed.OnNext(Aria);
    stage.hand.Expect("25", "LevelText");
}

TEST_F(Details, AnEventBonusShowsWhileItCanBeEarned)
{
    const auto node = stage.Clone<CharacterNode>("Templates/UI/CharacterNode");
    node->Initialize(Owned(Aria, 3, 0));
    const auto event = std::make_shared<Models::GameEvent>();
    event->EventBonusCharacterList = {{.ID = Aria, .EventBonusRate = 120}};
    // The global state shares this object, so the changes made to `event` in the loop need no new
    // assignment.
    gv::Instance().CurrentEvent = event;
    const struct {
        Models::GameEventType type;
        int days;  // until it ends
        bool set, isShown;
    } cases[] = {{Models::GameEventType::BossBattle, 1, true, true},
                 {Models::GameEventType::BossBattle, -1, true, false},
                 {Models::GameEventType::Challenge, -1, true, true},
                 {Models::GameEventType::Challenge, 1, false, false}};
    for (const auto& c : cases) {
        event->EventType = c.type;
        event->AchievableEndDate = OrvaneDateTime::Now() + TimeSpan(c.days, 0, 0, 0);
        node->SwitchEventBonusIcon(c.set);
        EXPECT_EQ(IsThere("EventBonusText"), c.isShown);
    }
    // The last case left the switch off, so the bonus is switched on again before its text is
    // read.
    node->SwitchEventBonusIcon(true);
    stage.hand.Expect("120%", "EventBonusText");
}
