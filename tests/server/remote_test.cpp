#include <gtest/gtest.h>

#include "game/server/backend_api.h"
#include "game/server/orvane_authenticator.h"
#include "game/server/server_api.h"
#include "game/server/server_settings.h"
#include "tests/support/services_elsewhere.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(ServerAPI, PlaysWithServicesOfAnotherProcess)
{
    const ServicesElsewhere there;
    TestStage stage;
    Own<ServerSettings>().Address = "http://" + there.Address();
    BackendAPI::Current().TitleID = Accounts::TitleID;

    std::string nonce;
    Own<OrvaneAuthenticator>()
        .Authenticate(BackendAuthService::DefaultInfoRequestParams)
        .FlatMap([](const LoginResult& login) { return ServerAPI::LoginAsObservable({login.SessionTicket}); })
        .FlatMap([](const Server::LoginResponse&) { return ServerAPI::GetInformationListAsObservable({}); })
        .Subscribe([&](const auto&) { nonce = ServerAPI::Nonce(); })
        .AddTo(stage);
    for (int i = 0; i < 10'000 && nonce.empty(); ++i) {
        stage.Frame(0.001);
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_NE(nonce, "");
}
