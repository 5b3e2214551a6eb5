/*
 * Takes a new player through account login, server login and one further call, against services in
 * another process. One test goes over plain http, the other over https with a certificate made for
 * the occasion. Each step starts only when the one before has answered, so a nonce at the end
 * proves the whole chain.
 */
#include <gtest/gtest.h>

#include "game/server/backend_api.h"
#include "game/server/orvane_authenticator.h"
#include "game/server/server_api.h"
#include "game/server/server_settings.h"
#include "tests/support/certificate.h"
#include "tests/support/services_elsewhere.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

// The nonce of a new player who has logged in there and made a call.
std::string Play(const ServicesElsewhere& there, const std::string& scheme, const std::string& authority)
{
    TestStage stage;
    auto& settings = Own<ServerSettings>();
    settings.Address = scheme + there.Address();
    settings.Authority = authority;
    BackendAPI::Current().TitleID = Accounts::TitleID;

    std::string nonce;
    Own<OrvaneAuthenticator>()
        .Authenticate(BackendAuthService::DefaultInfoRequestParams)
        .FlatMap([](const LoginResult& login) { return ServerAPI::LoginAsObservable({login.SessionTicket}); })
        .FlatMap([](const Server::LoginResponse&) { return ServerAPI::GetInformationListAsObservable({}); })
        .Subscribe([&](const auto&) { nonce = ServerAPI::Nonce(); })
        .AddTo(stage);
    // These services answer in real time, so each frame of a millisecond is matched by a sleep as
    // long. 10,000 turns give them at least ten seconds, after which the nonce is returned empty.
    for (int i = 0; i < 10'000 && nonce.empty(); ++i) {
        stage.Frame(0.001);
        std::this_thread::sleep_for(1ms);
    }
    return nonce;
}

}

// The temporary lives until the whole expression is done, so the services run throughout Play.
TEST(ServerAPI, PlaysWithServicesOfAnotherProcess) { EXPECT_NE(Play(ServicesElsewhere(), "http://", ""), ""); }

TEST(ServerAPI, PlaysWithServicesOfAnotherDevice)
{
    // The services present this certificate and the client is given the same one as its authority.
    const Certificate made;
    EXPECT_NE(Play(ServicesElsewhere({made.certificate, made.key, ""}), "https://", made.certificate), "");
}
