/*
 * Drives the deck screen by taps and compares what its nodes and labels show with the game state
 * behind them. The fixture opens that screen from a chosen quest, and both screen tests begin with
 * it. The first swaps members and watches the live ID list; the second compares the shown values
 * and costs with what the state computes, then picks and drops an assist. The last test needs no
 * stage and asks for the description text directly.
 */
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/characters/party/deck_member.h"
#include "game/data/models/character.h"
#include "game/data/models/skill.h"
#include "game/data/skill_effect_types.h"
#include "game/ui/character_node.h"
#include "tests/ingame/on_the_road.h"

using namespace Orvane;

namespace {

class EditingTheParty : public OnTheRoad {
protected:
    // The second test dereferences SelectedQuest, so a quest has to be selected on the way here.
    void OpenParty()
    {
        QuestHelper::SelectQuest(State().GetQuestByID("QST1001001"));
        stage->hand.Tap("OpenToQuestChoice");
        stage->hand.Tap("Tips/CloseButton");
        stage->hand.Tap("OpenToDeckSelect");
        stage->Pass(0.6s);
    }
};

}

// Left, centre, right: places 1, 0 and 2 of the party.
TEST_F(EditingTheParty, MembersChangePlacesAndTheLeadersIsNeverFree)
{
    auto& hand = stage->hand;
    OpenParty();

    // A reference to the live list, so each comparison sees the latest edit; before, further down,
    // is a copy that keeps the first order.
    const auto& ids = State().Parties[0].IDs;
    const auto choose = [&](const std::string& id) {
        for (const auto& node : stage->World().FindByName("PartyEdit/Characters")->GetAllInChildren<CharacterNode>()) {
            if (node->ID == id) return node->Self().Get<engine::Button>()->Click();
        }
        // Reached only when no node carries the ID. FAIL leaves just this lambda, so the test
        // itself goes on to the OK button.
        FAIL() << id;
    };
    const auto edit = [&](const char* place, const std::string& id) {
        hand.Tap(std::string("PartyMemberNodes/") + place + "/EditButton");
        hand.WaitFor("PartyEdit");
        stage->Pass(0.6s);
        choose(id);
        hand.Tap("PartyEdit/OkButton");
        stage->Pass(0.6s);
    };
    const auto before = ids;
    // The leader is picked for place 1, so he and its holder trade places: {a, b, c} becomes {b,
    // a, c}.
    edit("Left", before[0]);
    EXPECT_EQ(ids, (std::vector{before[1], before[0], before[2]}));

    // With place 2 free, picking the member of place 1 for the centre swaps the first two back and
    // leaves the free place alone.
    State().Parties[0].IDs[2] = "";
    edit("Center", ids[1]);
    EXPECT_EQ(ids, (std::vector{before[0], before[1], std::string()}));

    // Whoever comes from a free place leaves none to the leader.
    edit("Right", ids[0]);
    // A swap would turn {a, b, free} into {free, b, a}, so the message appears and the list stays
    // as it was.
    Read("同じキャラクターが編成中のため選択できません");
    EXPECT_EQ(ids, (std::vector{before[0], before[1], std::string()}));

    hand.Tap("PartyEdit/BackButton");
    hand.Tap("Menu_DeckSelect/HomeButton");
    hand.WaitFor("Menu_Home");
    EXPECT_EQ(State().CurrentUser.Parties.Groups[0].CharacterIDs[0], before[0]);
}

TEST_F(EditingTheParty, ThePartyIsShownForWhatItIsWorth)
{
    auto& hand = stage->hand;
    OpenParty();

    const auto shows = [&](const std::string& cell, const std::string& id) {
        SCOPED_TRACE(cell);
        const auto one = State().GetUserCharacter(id);
        const auto in = "PartyMemberNodes/" + cell;
        hand.Expect(one->Character()->Name, in + "/CharacterName");
        std::string values;  // which the characters' own menu shows
        const auto shown = stage->World().FindByName(in)->Find("Values");
        for (const auto& label : shown->GetAllInChildren<engine::Label>(true)) values += label->Text() + " ";
        EXPECT_EQ(values, engine::Format("{0} {1} {2} ", one->ModifiedTotalHP(), one->ModifiedTotalATK(),
                                         one->ModifiedTotalDEF()));
    };
    const auto ids = State().Parties[0].IDs;
    // The second party has two of the same members in other places and nobody in place 1, so it is
    // worth less than the first.
    State().Parties[1].IDs = {ids[2], "", ids[0]};
    shows("Left", ids[1]);
    shows("Center", ids[0]);
    shows("Right", ids[2]);

    auto quest = *State().SelectedQuest;
    // The need is set to exactly what the first party is worth, which shows that an equal sum is
    // already enough.
    quest.NeedCP = State().Parties[0].TotalCP();
    State().SelectedQuest = std::make_shared<const Models::Quest>(quest);
    hand.Tap("SelectPartyButtons/P2");
    shows("Center", ids[2]);
    shows("Right", ids[0]);
    hand.Expect(engine::FormatNumber(State().Parties[1].TotalCP(), "N0"), "SelfCPText");
    hand.WaitUntilGone("EnoughSign");
    hand.Tap("SelectPartyButtons/P1");
    const auto own = engine::FormatNumber(quest.NeedCP, "N0");
    hand.Expect(own, "SelfCPText");
    hand.Expect(own, "NeedCPText");
    hand.WaitFor("EnoughSign");

    hand.Tap("PartyMemberNodes/Right/EditButton");
    hand.Expect(engine::FormatNumber(State().GetUserCharacter(ids[2])->CP(), "N0"), "BeforeCPText");
    hand.Expect("ー", "AfterCPText");
    stage->Pass(0.6s);
    const auto nodes = stage->World().FindByName("PartyEdit/Characters")->GetAllInChildren<CharacterNode>(false);
    const auto other = std::ranges::find(nodes, ids[0], [](const auto& node) { return node->ID; });
    ASSERT_NE(other, nodes.end());
    for (const auto& worth : {engine::FormatNumber(State().GetUserCharacter(ids[0])->CP(), "N0"), std::string("ー")}) {
        (*other)->Self().Get<engine::Button>()->Click();  // the second time takes it back
        hand.Expect(worth, "AfterCPText");
    }
    hand.Tap("PartyEdit/BackButton");
    stage->Pass(0.6s);

    // The second pass confirms the list without tapping a cell, and that leaves no assist although
    // the first pass had set one.
    for (const bool isChosen : {true, false}) {
        hand.Tap("AssistCell/CharacterButton");
        hand.WaitFor("AssistListCell");
        stage->Pass(0.6s);
        if (isChosen) hand.Tap("AssistListCell");
        hand.Tap("Menu_AssistSelect/OKButton");
        hand.WaitFor("Menu_DeckSelect");
        stage->Pass(0.6s);
        ASSERT_EQ(State().AssistCharacter() != nullptr, isChosen);
        if (isChosen) hand.Expect(State().AssistCharacter()->Character()->Name, "AssistCell/CharacterName");
    }

    hand.Tap("SelectPartyButtons/P2");
    hand.Tap("Menu_DeckSelect/HomeButton");
    hand.WaitFor("Menu_Home");
    // Selected counts from 0, so P2 is kept as 1.
    EXPECT_EQ(State().CurrentUser.Parties.Selected, 1);
}

TEST(DeckMember, SaysWhatItsSkillDoes)
{
    using enum SkillEffectFactory::EffectType;
    // In the buff and damage rows the third value is in ten-thousandths, so 1500 reads as 15%;
    // where it is left out, as in the last row, the text says 0%.
    const std::tuple<SkillEffectFactory::EffectType, std::vector<std::string>, const char*> cases[] = {
        {State_Buff_Normal, {"0", "2", "1500"}, "パーティーの攻撃力を15%UP"},
        {State_GoodStatus_GuardSpecialAttack, {"0", "0", "3"}, "必殺技バリア発動　［3/3]"},
        {State_GoodStatus_BossDamageUp, {"0", "1", "2000"}, "水属性のダメージを20％UP"},
        {State_GoodStatus_BossDamageUp, {"0", "1"}, "水属性のダメージを0％UP"},
    };
    for (const auto& [effect, values, text] : cases) {
        Models::SkillData skill;
        skill.SkillEffects = {{.EffectType = effect, .EffectValues = values}};
        EXPECT_EQ(DeckMember::GetEffectiveSkillDescription(std::make_shared<Models::SkillData>(skill)), text);
    }
    EXPECT_EQ(DeckMember::GetEffectiveSkillDescription(nullptr), "");
}
