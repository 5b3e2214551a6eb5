/*
 * Changes the members of a party through its editing screen and reads the result from the game's
 * state. A member chosen for another place swaps with whoever stands there, but the leader may not
 * move to a free place, as his own would then be empty.
 */
#include "engine/ui/button.h"
#include "game/ui/character_node.h"
#include "tests/ingame/on_the_road.h"

using namespace Orvane;

// Left, centre, right: places 1, 0 and 2 of the party.
TEST_F(OnTheRoad, MembersChangePlacesAndTheLeadersIsNeverFree)
{
    auto& hand = stage->hand;
    QuestHelper::SelectQuest(State().GetQuestByID("QST1001001"));
    hand.Tap("OpenToQuestChoice");
    hand.Tap("Tips/CloseButton");
    hand.Tap("OpenToDeckSelect");
    stage->Pass(0.6s);

    // A reference that follows each edit, while before is a copy of the order at the start.
    const auto& ids = State().Parties[0].IDs;
    const auto choose = [&](const std::string& id) {
        for (const auto& node : stage->World().FindByName("PartyEdit/Characters")->GetAllInChildren<CharacterNode>()) {
            if (node->ID == id) return node->Self().Get<engine::Button>()->Click();
        }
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
    edit("Left", before[0]);
    // With A, B, C at first, choosing A for place 1 exchanges the two and gives B, A, C.
    EXPECT_EQ(ids, (std::vector{before[1], before[0], before[2]}));

    State().Parties[0].IDs[2] = "";
    edit("Center", ids[1]);
    EXPECT_EQ(ids, (std::vector{before[0], before[1], std::string()}));

    // Whoever comes from a free place leaves none to the leader.
    edit("Right", ids[0]);
    Read("同じキャラクターが編成中のため選択できません");
    EXPECT_EQ(ids, (std::vector{before[0], before[1], std::string()}));

    hand.Tap("PartyEdit/BackButton");
    hand.Tap("Menu_DeckSelect/HomeButton");
    hand.WaitFor("Menu_Home");
    // The saved party must have the leader too, not only the one on the screen.
    EXPECT_EQ(State().CurrentUser.Parties.Groups[0].CharacterIDs[0], before[0]);
}
