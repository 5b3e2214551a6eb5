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
#include "game/server/orvane_authenticator.h"
#include "game/server/server_api.h"
#include "game/server/server_settings.h"
#include "game/shop/purchase/host_iap_manager.h"
#include "game/shop/purchase/local_store.h"
#include "game/shop/purchase/purchase_manager.h"
#include "service/game/player.h"
#include "service/web/serve.h"
#include "tests/support/changed_content.h"
#include "tests/support/game_stage.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

// A player buys orbs for money and fruits for points, without a pause. At random moments his game is killed, or the
// services, or both. Whenever he comes back he owns what he has paid for, and nothing else.
namespace {

constexpr int orbsEach = 60;
constexpr int pointsEach = 10;
constexpr int pointsAtFirst = 1'000'000;

// The game, as it is from its start on.
class Game {
public:
    Game(const std::string& folder, const std::string& address) : _stage(engine::EngineSettings{.data = folder})
    {
        net::SetReachable([] { return true; });
        Own<ServerSettings>().Address = address;
        BackendAPI::Current().TitleID = Accounts::TitleID;
        auto store = std::make_unique<LocalStore>();
        store->Ask = [](const HostIAPProduct&) { return Return(true); };
        HostIAPManager::Instance().Store = std::move(store);
    }

    bool ComeHome()
    {
        const auto login = Own<OrvaneAuthenticator>()
                               .Authenticate(BackendAuthService::DefaultInfoRequestParams)
                               .FlatMap([](const LoginResult& account) {
                                   return ServerAPI::LoginAsObservable({account.SessionTicket});
                               })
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
            _stage.Frame(0.002);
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
        run();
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
    Process Play(bool buys)
    {
        return Process([this, buys] {
            Game game(folder.path + "/game", "http://127.0.0.1:" + std::to_string(port));
            if (!game.ComeHome()) return;
            engine::WriteFile(folder.path + "/player", BackendAPI::Current().PlayerID);
            while (buys && game.Buy("SHP01", "SPT0100001") && game.Buy("SHP13", "SPT1300003")) {
            }
        });
    }
    void Look(const std::function<void(service::Player&)>& look)
    {
        service::Database database(folder.path + "/services/services.sqlite");
        service::PlayerStore players(database);
        auto player = players.Load(engine::ReadFile(folder.path + "/player"));
        look(*player);
        players.Save(*player);
    }
    Process PlayAnew()
    {
        engine::RemoveFile(folder.path + "/player");
        return Play(true);
    }
    void WaitUntilHome(Process& game) const
    {
        while (!engine::FileExists(folder.path + "/player") && !game.HasEnded()) std::this_thread::sleep_for(1ms);
    }
    void ComeHome()  // and go, as often as it takes until the services are there
    {
        engine::RemoveFile(folder.path + "/player");
        while (!engine::FileExists(folder.path + "/player")) {
            for (auto game = Play(false); !game.HasEnded();) std::this_thread::sleep_for(1ms);
        }
    }

    TemporaryFolder folder;
    std::string content;
    std::uint16_t port = service::WebServer({}).Port();  // nobody else's: each start of the services has the same
};

}

TEST_F(Purchases, ArriveOnceWhoeverIsKilledAndWhen)
{
    constexpr int kills = 12;
    engine::RandomSource random(static_cast<std::uint64_t>(getpid()));
    auto services = Serve();
    ComeHome();
    Look([](auto& player) {
        player.Gacha.LimitPoint["GAH002"] = pointsAtFirst;
        player.Status.Age = AgeZone::O20;
    });
    auto game = PlayAnew();
    for (int time = 0; time < kills; ++time) {
        if (time % 4 != 0) WaitUntilHome(game);  // else it may be on its way there
        std::this_thread::sleep_for(std::chrono::microseconds(random.Range(0, 300'000)));
        if (time % 3 != 0) game.Kill();
        if (time % 3 != 1) {
            services.Kill();
            services = Serve();
        }
        if (game.HasEnded()) game = PlayAnew();
    }
    game.Kill();
    ComeHome();

    const auto store = engine::FromJson<LocalStore::Ledger>(engine::ReadFile(folder.path + "/game/store.json"));
    EXPECT_TRUE(store.Open.empty());
    EXPECT_GT(store.Transactions, 0);
    Look([&](auto& player) {
        EXPECT_EQ(player.Orb.Paid, orbsEach * store.Transactions);
        const auto* fruits = player.GetMaterial("ITM2000003");
        const int exchanges = fruits ? fruits->Count : 0;
        EXPECT_EQ(player.Gacha.LimitPoint["GAH002"], pointsAtFirst - pointsEach * exchanges);
    });
}
