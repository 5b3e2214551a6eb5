/*
 * Leads three players from home into a team and out of it again, and after the steps records what
 * each of them sees. LookAll keeps one Walker per player, at the player's index; Tap uses these,
 * so LookAll must have run first. The steps build on one another and can't be reordered.
 */
#include "tests/coop/a_team.h"
#include "tests/menus/walker.h"

using namespace Orvane;
using tools::Hand;

namespace {

// What each member sees of the others.
class ToldFriends : public ATeam {
protected:
    void LookAll(const char* step)
    {
        // Adds one walker and calls itself again until there is one for each player. It is made
        // within As so that it gets that player's hand.
        if (_walkers.size() < players.size()) {
            As(_walkers.size(), [&](Hand& hand) {
                _walkers.push_back(
                    std::make_unique<Walker>(hand, "menus/team_member_" + std::to_string(_walkers.size())));
            });
            return LookAll(step);
        }
        for (std::size_t who = 0; who < players.size(); ++who) {
            As(who, [&](Hand&) { _walkers[who]->Look(step); });
        }
    }
    void Tap(std::size_t who, const char* name)
    {
        As(who, [&](Hand&) { _walkers[who]->Tap(name); });
    }

private:
    std::vector<std::unique_ptr<Walker>> _walkers;
};

}

TEST_F(ToldFriends, IsSeenAsBefore)
{
    Gather(3);
    As(2, [](Hand&) {  // he alone has grown
        for (auto& owned : gv::Instance().CurrentUser.Characters) {
            // The characters are shared and const, so a changed copy takes the place of the old
            // one.
            auto stronger = *owned;
            stronger.BonusHP += 1000;
            owned = std::make_shared<const UserCharacter>(std::move(stronger));
        }
    });
    LookAll("home");
    Make();
    LookAll("somebody makes a team");
    Ask(1);
    Pass(11);  // devices ask every ten seconds
    LookAll("somebody asks to join");
    // The bare hand leaves no record of its own; the next LookAll tells what came of it.
    As(0, [](Hand& hand) { hand.Tap("AcceptParty", 12); });
    As(1, [](Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 12); });
    LookAll("he was let in");
    Choose();
    LookAll("the host has chosen a quest");
    Tap(2, "InviteButton");
    Tap(2, "RoomCell/JoinButton");
    LookAll("the third joins in the lobby");
    Tap(1, "Menu_TeamDetailInformation/MatchmakingStart");
    LookAll("the second is ready");
    Tap(0, "Menu_TeamDetailInformation/MatchmakingStart");
    Tap(2, "Menu_TeamDetailInformation/LeaveSessionButton");
    Tap(2, "MessageBox/Yes");
    Pass(3);  // until the bell has rung for those who are left
    LookAll("the third has left");
}
