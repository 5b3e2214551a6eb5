#include "tests/ingame/liar.h"

#include "engine/core/process.h"
#include "engine/core/text.h"
#include "game/result/quest_result_params.h"
#include "game/run/pace_maker.h"
#include "tests/ingame/four_games.h"

using namespace Orvane;
using tools::Hand;

namespace {

bool IsAtResult() { return bool(World::Current().FindByName("ResultMenu")); }
bool IsAtHome()
{
    return World::Current().ActiveScene().Name() == "Home" && !World::Current().FindByName("MessageBox") &&
           !SessionManager::Instance().CurrentSession().Value();
}

// One of four lies from the moment they load.
class ALiar : public FourGames {
public:
    ~ALiar() override { QuitAll(); }
    void TestBody() override {}

    void Play(int seed)
    {
        const bool isHost = seed % 2;
        SetOffWithALiar(seed, isHost);
        PlayToTheEnd();
        for (std::size_t who = 0; who < players.size(); ++who) {
            if (who != liar) As(who, [&](Hand&) { ExpectWhatIsHis(isHost); });
        }
    }

private:
    // Who felled the boss with a liar has won all the same; a host who lies may end the run, but not keep the others'
    // part of it.
    static void ExpectWhatIsHis(bool isHost)
    {
        const auto& result = gv::Instance().QuestResultParam;
        EXPECT_TRUE(result);
        if (!isHost && result) EXPECT_TRUE(result->IsClear);
    }

    void SetOffWithALiar(int seed, bool isHost)
    {
        std::vector<std::shared_ptr<bool>> lies;
        AsAll([&](Hand&) {
            lies.push_back(std::make_shared<bool>(false));
            const auto way = [this, seed, isLying = lies.back()] {
                return std::make_unique<LyingLink>(rooms.Connect(), static_cast<std::uint64_t>(seed), isLying);
            };
            SessionManager::SetAccess({way, [] { return BackendAPI::Current().SessionTicket; }, "another way"});
        });
        SearchFor("QST6003001");  // a treasure hunt has every kind of act
        Await(&IsThere);
        liar = Find(isHost);
        *lies[liar] = true;
    }

    // Until the three others have read how it ended, whatever he says. Nothing of it may make their games grow.
    void PlayToTheEnd()
    {
        constexpr double patience = 400;
        int frames = 0;
        for (double left = patience; left > 0; left -= frame, Frame()) {
            bool isOver = true;
            const bool isTimeToRead = ++frames % 60 == 0;
            for (std::size_t who = 0; who < players.size(); ++who) {
                As(who, [&](Hand& hand) {
                    Win();
                    if (who == liar) return;
                    isOver = (IsAtResult() || IsAtHome()) && isOver;
                    if (isTimeToRead) hand.TryTap("MessageBox/OK");
                    if (isTimeToRead) ExpectItToBeSmall();
                });
            }
            if (isOver) return;
        }
        FAIL() << "somebody still waits";
    }
    static void ExpectItToBeSmall()
    {
        constexpr float ahead = 600;
        if (!IsRunning()) return;
        EXPECT_LT(Coordinator().Stage().ConnectedBlockTotalDistance(), Coordinator().BasePosition() + ahead);
        EXPECT_LT(World::Current().EntityCount(), 30'000u);
    }

    std::size_t liar = 0;
};

}

TEST(Liar, TakesNothingFromTheOthers)
{
    for (const int seed : {0, 1, 2, 33, 142}) {  // the last one says that the boss has fallen before they meet him
        SCOPED_TRACE(seed);
        ALiar().Play(seed);
    }
}

// It takes half an hour. LIARS=81-85 plays those seeds alone.
TEST(Liar, DISABLED_TakesNothingInTwoHundredGames)
{
    int first = 0, last = 199;
    const auto chosen = Split(GetVariable("LIARS").value_or(""), "-");
    if (chosen.size() == 2) first = ParseNumber<int>(chosen[0]), last = ParseNumber<int>(chosen[1]);
    for (int seed = first; seed <= last; ++seed) {
        SCOPED_TRACE(seed);
        std::printf("seed %d\n", seed);
        std::fflush(stdout);
        ALiar().Play(seed);
    }
}
