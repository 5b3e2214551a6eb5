#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <thread>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/ui/button.h"
#include "engine/web/http.h"
#include "game/server/backend_api.h"
#include "game/server/server_api.h"
#include "game/server/server_settings.h"
#include "game/shop/purchase/host_iap_manager.h"
#include "game/shop/purchase/local_store.h"
#include "game/shop/purchase/purchase_manager.h"
#include "game/shop/season_pass_data.h"
#include "service/game/player.h"
#include "service/web/serve.h"
#include "tests/support/changed_content.h"
#include "tests/support/game_stage.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

// A player with two devices buys orbs and passes for money and fruits for points, without a pause. At random moments a
// game is killed, or the services, or both, and he goes on with whichever device is at hand. In the end he owns what he
// has paid for, and nothing else; where he has paid twice for a pass, orbs have come for one of the payments.
namespace {

constexpr int orbsEach = 60;
constexpr int pointsEach = 10;
constexpr int pointsAtFirst = 1'000'000;
constexpr const char* devices[] = {"phone", "tablet"};

// The game, as it is from its start on.
class Game {
public:
    Game(const std::string& folder, const std::string& address, StoreMood mood)
        : _stage(engine::EngineSettings{.data = folder})
    {
        net::SetReachable([] { return true; });
        Own<ServerSettings>().Address = address;
        BackendAPI::Current().TitleID = Accounts::TitleID;
        auto store = std::make_unique<LocalStore>();
        store->Ask = [](const HostIAPProduct&) { return Return(true); };
        store->Settings.Mood = mood;
        HostIAPManager::Instance().Store = std::move(store);
    }

    bool ComeHome()
    {
        const auto login =
            BackendAPI::LoginWithCustomID({.CustomID = "key of both devices", .CreateAccount = true})
                .FlatMap([](const auto& account) { return ServerAPI::LoginAsObservable({account.SessionTicket}); })
                .FlatMap([](const auto& reply) { return gv::Instance().Store(reply); });
        if (!Finish(login)) return false;
        Finish(PurchaseManager::Initialize());
        Finish(Frames(3));
        Finish(PurchaseManager::ProcessPendingOrder());
        return true;
    }
    bool Buy(const char* shopID, const char* itemID)
    {
        const auto shops = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue");
        return Finish(
            PurchaseManager::BuyShopItem(shopID, Models::GetShopDetail(*shops, shopID).ShopItems.Find(itemID), 1));
    }
    bool HasPass()
    {
        const auto pass = gv::Instance().GetSeasonPassByType(Models::SeasonPassType::Normal);
        return pass && pass->UserSeasonPass.Rank != PassRank::Normal;
    }

private:
    // False if nothing comes of it: then the player starts the game anew.
    template<class T> bool Finish(const Stream<T>& stream)
    {
        bool hasValue = false, hasEnded = false;
        stream
            .Subscribe([&](const T&) { hasValue = true; }, [&](const std::exception_ptr&) { hasEnded = true; },
                       [&] { hasEnded = true; })
            .AddTo(_stage);
        for (int frame = 0; !hasEnded && frame < 5000; ++frame) {
            _stage.Frame(0.01);
            if (const auto ok = _stage.World().FindByName("OK")) ok->Get<Button>()->Click();
            std::this_thread::sleep_for(500us);
        }
        return hasValue;
    }

    GameStage _stage;
};

class Process {
public:
    template<class Run> explicit Process(Run run) : _id(fork())
    {
        if (_id != 0) return;
        prctl(PR_SET_PDEATHSIG, SIGKILL);  // or it would outlive a test that dies
        engine::SetLogSink([](engine::LogLevel, std::string_view) {});
        [&]() noexcept { run(); }();  // whatever it throws, the test doesn't go on in two processes
        _exit(0);
    }
    Process(Process&& other) noexcept : _id(std::exchange(other._id, 0)) {}
    Process& operator=(Process&& other) noexcept
    {
        std::swap(_id, other._id);
        return *this;
    }
    ~Process() { Kill(); }

    void Kill()
    {
        if (HasEnded()) return;
        kill(_id, SIGKILL);
        waitpid(std::exchange(_id, 0), nullptr, 0);
    }
    bool HasEnded()
    {
        if (_id > 0 && waitpid(_id, nullptr, WNOHANG) == _id) _id = 0;
        return _id <= 0;
    }

private:
    pid_t _id;
};

class Purchases : public testing::Test {
protected:
    Purchases()
    {
        auto settings = engine::ReadFile("content/settings/Services/GameServer.json");
        const std::string no = "\"TakesLocalReceipts\": false";
        settings.replace(settings.find(no), no.size(), "\"TakesLocalReceipts\": true");
        content = ContentWith(folder.path, "settings/Services/GameServer.json", settings);
    }

    Process Serve()
    {
        return Process([this] {
            service::WebServer({.Services = {.Folder = folder.path + "/services", .Content = content}, .Port = port})
                .Run();
        });
    }
    Process Play(const std::string& device, bool buys, StoreMood mood = StoreMood::Sells)
    {
        engine::RemoveFile(HomeOf(device));
        return Process([this, device, buys, mood] {
            Game game(folder.path + "/" + device, "http://127.0.0.1:" + std::to_string(port), mood);
            if (!game.ComeHome()) return;
            engine::WriteFile(HomeOf(device), BackendAPI::Current().PlayerID);
            while (buys && (game.HasPass() || game.Buy("SHP02", "SPT0200001")) && game.Buy("SHP01", "SPT0100001") &&
                   game.Buy("SHP13", "SPT1300003")) {
            }
        });
    }
    void WaitUntilHome(const std::string& device, Process& game) const
    {
        while (!engine::FileExists(HomeOf(device)) && !game.HasEnded()) std::this_thread::sleep_for(1ms);
    }
    void ComeHome(const std::string& device)  // and go, as often as it takes until the services are there
    {
        do {
            for (auto game = Play(device, false); !game.HasEnded();) std::this_thread::sleep_for(1ms);
        } while (!engine::FileExists(HomeOf(device)));
        id = engine::ReadFile(HomeOf(device));
    }
    std::string HomeOf(const std::string& device) const { return folder.path + "/" + device + " is home"; }

    // Below those that clients get: a game that calls while the services are away could get theirs.
    static std::uint16_t FreePort()
    {
        for (int port = 20000 + getpid() * 2 % 10000;; port += 2) {
            try {
                return service::WebServer({.Port = static_cast<std::uint16_t>(port)}).Port();
            } catch (const engine::IOException&) {  // it is somebody's
            }
        }
    }

    // While nothing else is at work there.
    void Look(const std::function<void(service::Player&, service::Database&)>& look)
    {
        service::Database database(folder.path + "/services/services.sqlite");
        service::PlayerStore players(database);
        auto player = players.Load(id);
        look(*player, database);
        players.Save(*player);
    }
    static int Count(service::Database& database, std::string_view sql)
    {
        auto found = database.Ask(sql);
        found.Next();
        return static_cast<int>(found.Int(0));
    }
    // The payments for a pass have brought it once and orbs otherwise. Then it is taken from him, so that he buys
    // again.
    void JudgePass()
    {
        Look([this](auto& player, auto& database) {
            auto& rank = player.Passes.at(0).Rank;
            if (std::exchange(rank, PassRank::Normal) != PassRank::Normal) ++passes;
            const int paid = Count(database, "SELECT count(*) FROM deliveries WHERE product LIKE '%pass.gold'");
            const int madeGood = Count(database, "SELECT count(*) FROM compensations");
            EXPECT_EQ(passes, paid - madeGood);
            EXPECT_EQ(std::ranges::count(player.Mails, "お支払い分のオーブ", &UserMail::Subject), madeGood);
        });
    }

    TemporaryFolder folder;
    std::string content;
    std::uint16_t port = FreePort();  // each start of the services has the same
    std::string id;                   // the player's
    int passes = 0;                   // that he has had
};

}

TEST_F(Purchases, ArriveOnceWhoeverIsKilledAndWhen)
{
    constexpr int kills = 12;
    engine::RandomSource random(static_cast<std::uint64_t>(getpid()));
    auto services = Serve();
    ComeHome(devices[0]);
    Look([](auto& player, auto&) {
        player.Gacha.LimitPoint["GAH002"] = pointsAtFirst;
        player.Status.Age = AgeZone::O20;
    });
    const auto* device = devices[0];
    auto game = Play(device, true);
    for (int time = 0; time < kills; ++time) {
        if (time % 4 != 0) WaitUntilHome(device, game);  // else it may be on its way there
        std::this_thread::sleep_for(std::chrono::microseconds(random.Range(0, 300'000)));
        if (time % 3 != 0) game.Kill();
        if (time % 3 != 1) {
            services.Kill();
            if (time % 4 == 3) {
                game.Kill();
                JudgePass();
            }
            services = Serve();
        }
        if (!game.HasEnded()) continue;
        device = devices[random.Range(0, 2)];
        // Who pays later has the goods when this device is at home anew, and may be buying on the other one until then.
        game = Play(device, true, random.Range(0, 3) == 0 ? StoreMood::TakesItsTime : StoreMood::Sells);
    }
    game.Kill();

    int payments = 0;
    for (const auto* each : devices) {
        ComeHome(each);
        const auto path = folder.path + "/" + each + "/store.json";
        const auto store = engine::FromJson<LocalStore::Ledger>(engine::ReadFile(path));
        EXPECT_TRUE(store.Open.empty());
        payments += store.Transactions;
    }
    JudgePass();
    Look([&](auto& player, auto& database) {
        EXPECT_GT(payments, 0);
        EXPECT_EQ(Count(database, "SELECT count(*) FROM deliveries"), payments);
        const int orbs = Count(database, "SELECT count(*) FROM deliveries WHERE product LIKE '%orb60'");
        EXPECT_EQ(player.Orb.Paid, orbsEach * orbs);
        const auto* fruits = player.GetMaterial("ITM2000003");
        const int exchanges = fruits ? fruits->Count : 0;
        EXPECT_EQ(player.Gacha.LimitPoint["GAH002"], pointsAtFirst - pointsEach * exchanges);
    });
}
