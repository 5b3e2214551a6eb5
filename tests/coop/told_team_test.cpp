/*
 * Plays three ways of forming a team and records how each player's view changes. Begin gathers the
 * players and hooks Look into afterFrame; from then on Look takes a snapshot of every active
 * player at each sixth frame, compares it with his last one and writes the differences with the
 * time since the last Tell. Headings and taps go into the same record, so an act stands before its
 * effects. Begin has to come first, since Tell, Tap and Look write through _record.
 */
#include "engine/ui/input_field.h"
#include "game/state/gv.h"
#include "tests/coop/a_team.h"
#include "tests/coop/seen_room.h"
#include "tests/coop/seen_screen.h"
#include "tests/support/chorus.h"
#include "tests/support/record.h"
#include "tests/support/shown.h"

using namespace Orvane;
using engine::Json;
using tools::Hand;

namespace {

// What each of them has before him while they find each other, get ready and run. The record tells each change.
class ToldTeam : public ATeam {
protected:
    // Look is hooked in last, once the record and one snapshot per player exist. What happens
    // during Gather is therefore not recorded.
    void Begin(const std::string& name, int count)
    {
        Gather(count);
        _record = std::make_unique<Record>(name);
        _seen.resize(players.size());
        afterFrame = [this] { Look(); };
    }
    // The hook captures this, and _record and _seen are destroyed before the ATeam part, so it
    // must be gone by then.
    ~ToldTeam() override { afterFrame = nullptr; }

    void Tell(const std::string& what)
    {
        _record->Says("# " + what);
        // Times count from the heading they stand under, and the first look after it falls on its
        // sixth frame.
        _time = 0;
        _frame = 0;
    }
    void TypeCode(std::size_t who, const std::string& code)
    {
        As(who, [&](Hand& hand) {
            // Empties the field first, so that nothing of an earlier try stands beside the new
            // code. With an empty code it stays empty.
            hand.WaitFor("InputCodeField").GetInChildren<engine::InputField>()->SetText("");
            hand.Type(code, "InputCodeField");
        });
    }
    // Others tell how runs go, and how long the way there and back is.
    template<class F> void Unseen(F act)
    {
        // While the hook is off, neither changes nor time are counted. _seen keeps the snapshots
        // from before, so the next look tells only the sum of what has changed.
        afterFrame = nullptr;
        act();
        Pass(1);
        afterFrame = [this] { Look(); };
    }
    void Tap(std::size_t who, const char* button, double patience = 5)
    {
        // Written before the tap itself, so that the changes it causes follow it in the record.
        _record->Says(engine::Format("{0} taps {1}", names[who], button));
        As(who, [&](Hand& hand) { hand.Tap(button, patience); });
        Pass(1);
    }

private:
    void Look()
    {
        _time += frame;
        // Time grows with each frame, but only frames 6, 12, 18 and so on are compared. What comes
        // and goes between two looks leaves no line.
        if (++_frame % 6 != 0) return;
        for (std::size_t who = 0; who < players.size(); ++who) {
            // Whoever is skipped keeps his old snapshot, and what changed meanwhile is told when
            // he is next looked at.
            if (!players[who] || players[who]->isFrozen) continue;
            As(who, [&](Hand&) {
                // Returns from this player's lambda only: the loop goes on, and his last snapshot
                // stays as the one to compare with.
                if (engine::World::Current().FindByName("RaycastBlock")) return;  // between two screens
                auto now = Sees();
                Compare("", _seen[who], now, [&](const std::string& line) {
                    _changes.Add(names[who], line.substr(line.find_first_not_of(". ")));
                });
                _seen[who] = std::move(now);
            });
        }
        // Handed over after the loop, so that the changes of all players in one look share one
        // time, written to a tenth of a second.
        _changes.Tell(*_record, engine::Format("  {0:F1} ", _time));
    }

    // Reads the state and screens of the player whom As has made current, so it has to be called
    // from within As.
    static Json Sees()
    {
        const auto& state = gv::Instance();
        Json sees;
        sees.Set("quest", Json(state.SelectedQuest ? state.SelectedQuest->ID : ""));
        sees.Set("team quest", Json(state.SelectedTeamQuest ? state.SelectedTeamQuest->ID : ""));
        sees.Set("plays in a team", Json(state.IsTeamPlay));
        sees.Set("searches", Json(state.MatchmakeSettings.Value().IsMatching));
        // Notes only whether there is a code, so that the record doesn't depend on the code
        // itself.
        sees.Set("has a code", Json(!state.TeamCode().empty()));
        sees.Set("friends in the last run", Json(state.LastGameFriendCount));
        sees.Set("is on the way", Json(state.NoCheckLeaveHome));
        sees.Set("room", SeenRoom());
        sees.Set("team", SeenScreen("Menu_TeamDetailInformation"));
        sees.Set("quests", SeenScreen("Menu_TeamQuest"));
        // Relies on "team" being set above.
        if (sees["team"].IsNull()) sees.Set("search", SeenScreen("MatchingWindow"));  // else it is a part of that
        sees.Set("lobby", SeenScreen("InvitationDialogLobby"));
        sees.Set("friends", SeenScreen("InvitationDialog"));
        sees.Set("message", SeenScreen("MessageBox"));
        return sees;
    }

    std::unique_ptr<Record> _record;
    Chorus _changes;
    // The last snapshot of each player, by his index in players.
    std::vector<Json> _seen;
    // Seconds since the last Tell.
    double _time = 0;
    int _frame = 0;
};

}

TEST_F(ToldTeam, GathersGetsReadyAndComesBack)
{
    Begin("team_by_code", 3);
    Tell(
        "She makes a team. One who asks is refused, asks again too soon, then later, and may come; the other is let in "
        "at once.");
    Make();
    As(1, [](Hand& hand) {
        hand.Tap("InviteButton");
        hand.Tap("JoinByCodeOpenButton");
    });
    // An empty code and an unknown one are both answered by a message, which is closed before the
    // next try.
    for (const char* code : {"", "NOBODYS"}) {
        TypeCode(1, code);
        Tap(1, "JoinByCodeButton");
        Tap(1, "MessageBox/OK");
    }
    TypeCode(1, teamCode);
    Tap(1, "JoinByCodeButton");
    Tap(0, "RejectParty", 12);
    Tap(1, "MessageBox/OK", 12);
    // Asking again straight after the refusal ends in a message. Only after the 60 seconds below
    // does a request reach her again.
    Tap(1, "JoinByCodeButton");
    Tap(1, "MessageBox/OK");
    Pass(60);
    Tap(1, "JoinByCodeButton");
    Tap(0, "AcceptParty", 12);
    As(1, [](Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 12); });
    EnterByCode(2);

    Tell("A quest is chosen. Who is ready may think better of it until all are.");
    Choose();
    constexpr const char* ready = "Menu_TeamDetailInformation/MatchmakingStart";
    // Each tap turns readiness over, so three of them leave this player ready. The last of the
    // three players to tap completes the team.
    Tap(1, ready);
    Tap(1, ready);
    Tap(1, ready);
    Tap(2, ready);
    Tap(0, ready);
    Pass(0.5);
    Unseen([this] {
        Run();
        ComeBack();
    });
    Tell("They are back together");
    Pass(0.5);
    Tell("One leaves, then she who leads");
    Quit(2);
    Pass(12);
    Quit(0);
    Pass(12);
}

TEST_F(ToldTeam, GathersByInvitationAndFromTheLobby)
{
    Begin("team_by_invitation", 3);
    Tell("She is stronger than the others, and invites a friend twice");
    As(0, [](Hand&) {
        // The characters are shared as const and can't be changed in place, so a stronger copy
        // takes the place of each.
        for (auto& owned : gv::Instance().CurrentUser.Characters) {
            auto stronger = *owned;
            stronger.BonusHP += 1000;
            owned = std::make_shared<const UserCharacter>(std::move(stronger));
        }
    });
    Invite(1);
    Tap(1, "RejectFriend", 11);
    Tap(0, "InvitationNode/InviteButton");
    Tap(0, "MessageBox/OK");
    Tap(1, "AcceptFriend", 11);
    Tap(0, "InvitationNode/InviteButton");
    Tap(0, "MessageBox/OK");
    Tap(0, "InvitationDialog/CloseButton");

    Tell("Somebody looks into the lobby, where a team shows once its quest is known, and as long as it likes");
    Tap(2, "InviteButton");
    Choose();
    Pass(11);
    // Two taps bring the toggle back to where it stood, so the room can be joined from the lobby
    // below. The pauses let the lobby follow each change.
    Tap(0, "VisibleToggle");
    Pass(11);
    Tap(0, "VisibleToggle");
    Tap(2, "RoomCell/JoinButton", 12);
    Tell("Who helps weaker ones has more of it");
    GetReady();
    Pass(0.7);
}

TEST_F(ToldTeam, StrangersWaitHalfAMinuteForAFourth)
{
    Begin("team_of_strangers", 3);
    SearchFor("QST6001001");
    Pass(5);
    Tell("Who has opened the room gives up, and thinks better of it");
    Tap(0, "MatchingWindow/CloseButton");
    Tap(0, "MatchmakingStart");
    // With the second that each of the two taps lets pass, this part lasts at least 31.2 seconds,
    // just over the half minute.
    Pass(29.2);
}
