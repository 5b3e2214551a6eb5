#include "engine/ui/label.h"
#include "game/data/gv.h"
#include "tests/coop/a_team.h"
#include "tests/coop/seen_room.h"
#include "tests/support/record.h"
#include "tests/support/shown.h"

using namespace Orvane;
using engine::Json;
using tools::Hand;

namespace {

// What each of them has before him while they find each other, get ready and run. The record tells each change.
class ToldTeam : public ATeam {
protected:
    void Begin(const std::string& name, int count)
    {
        Gather(count);
        _record = std::make_unique<Record>(name);
        _seen.resize(players.size());
        afterFrame = [this] { Look(); };
    }
    ~ToldTeam() override { afterFrame = nullptr; }

    void Tell(const std::string& what)
    {
        _record->Says("# " + what);
        _time = 0;
        _frame = 0;
    }
    void RunUnseen()  // others tell how runs go, and how long they are
    {
        AsAll([](Hand& hand) { hand.WaitFor("Display/Clock", 60); });
        afterFrame = nullptr;
        Run();
        afterFrame = [this] { Look(); };
    }
    void Tap(std::size_t who, const char* button, double patience = 5)
    {
        _record->Says(engine::Format("{0} taps {1}", names[who], button));
        As(who, [&](Hand& hand) { hand.Tap(button, patience); });
        Pass(1);
    }

private:
    void Look()
    {
        _time += frame;
        if (++_frame % 6 != 0) return;
        for (std::size_t who = 0; who < players.size(); ++who) {
            if (!players[who] || players[who]->isFrozen) continue;
            As(who, [&](Hand&) {
                auto now = Sees();
                Compare(names[who], _seen[who], now,
                        [&](const std::string& line) { _record->Says(engine::Format("  {0:F1} {1}", _time, line)); });
                _seen[who] = std::move(now);
            });
        }
    }

    static Json Sees()
    {
        const auto& state = gv::Instance();
        Json sees;
        sees.Set("quest", Json(state.SelectedQuest ? state.SelectedQuest->ID : ""));
        sees.Set("team quest", Json(state.SelectedTeamQuest ? state.SelectedTeamQuest->ID : ""));
        sees.Set("plays in a team", Json(state.IsTeamPlay));
        sees.Set("searches", Json(state.MatchmakeSettings.Value().IsMatching));
        sees.Set("has a code", Json(!state.TeamCode().empty()));
        sees.Set("friends in the last run", Json(state.LastGameFriendCount));
        sees.Set("room", SeenRoom());
        for (const char* name : {"MessageBox/Message", "MatchingWindow/Message", "MatchingWindow/RemainingTime",
                                 "MatchingWindow/BonusText", "HintWords", "ReadyText"}) {
            sees.Set(name, Json(TextOf(name)));
        }
        return sees;
    }
    static std::string TextOf(const char* name)
    {
        const auto found = engine::World::Current().FindByName(name);
        if (!found) return "";
        const auto label = found->GetInChildren<engine::Label>(false);
        return label ? engine::Replace(label->Text(), "\n", " ") : "";
    }

    std::unique_ptr<Record> _record;
    std::vector<Json> _seen;
    double _time = 0;
    int _frame = 0;
};

}

TEST_F(ToldTeam, GathersGetsReadyAndComesBack)
{
    Begin("team_by_code", 3);
    Tell("She makes a team. One who asks is refused, asks again and may come; the other is let in at once.");
    Make();
    Ask(1);
    Tap(0, "RejectParty", 12);
    Tap(1, "MessageBox/OK", 12);
    Tap(1, "JoinByCodeButton");
    Tap(0, "AcceptParty", 12);
    As(1, [](Hand& hand) { hand.WaitFor("Menu_TeamDetailInformation", 12); });
    EnterByCode(2);

    Tell("A quest is chosen. Who is ready may think better of it until all are.");
    Choose();
    constexpr const char* ready = "Menu_TeamDetailInformation/MatchmakingStart";
    Tap(1, ready);
    Tap(1, ready);
    Tap(1, ready);
    Tap(2, ready);
    Tap(0, ready);
    RunUnseen();
    Tell("They come back together");
    ComeBack();
    Pass(1);
    Tell("One leaves, then she who leads");
    Quit(2);
    Pass(12);
    Quit(0);
    Pass(12);
}

TEST_F(ToldTeam, StrangersWaitHalfAMinuteForAFourth)
{
    Begin("team_of_strangers", 3);
    SearchFor("QST6001001");
    Pass(5);
    Tell("Who has opened the room gives up, and thinks better of it");
    Tap(0, "MatchingWindow/CloseButton");
    Tap(0, "MatchmakingStart");
    RunUnseen();
    Tell("They have run together");
    Pass(0.5);
}
