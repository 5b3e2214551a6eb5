/*
 * Checks TCP links over the loopback address with real sockets, plain and sealed. Nothing here
 * blocks: links move only when they are polled, so the tests ask again and again through Until,
 * and Ends holds a listener with both ends of one connection. Failure to connect or to agree shows
 * as a closed link, while a listener that can't be set up throws.
 */
#include "engine/net/tcp.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/core/exception.h"
#include "tests/support/certificate.h"

using namespace engine;
using namespace engine::net;

namespace {

TcpSettings ServerWith(const Certificate& made, bool isAlwaysSealed)
{
    return {{made.certificate, made.key, ""}, isAlwaysSealed};
}
// The counterpart of ServerWith: it has no certificate or key to show and only names the one it
// accepts from the server.
TcpSettings MemberWith(const Certificate& made, bool isAlwaysSealed)
{
    return {{"", "", made.certificate}, isAlwaysSealed};
}

// Polls both ends until the question is answered, for at most five seconds.
template<class Question> bool Until(Question question)
{
    // The question does the polling itself, so it is asked again after each pause of a millisecond
    // and may change what it captures.
    for (int i = 0; i < 5000; ++i) {
        if (question()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}

struct Ends {
    // Port 0 lets the system choose a free one, which is then asked for. If nobody arrives in
    // time, `there` stays null.
    Ends(const TcpSettings& served, const TcpSettings& asked) : listener(0, served)
    {
        here = ConnectTcp("127.0.0.1", listener.Port(), asked);
        Until([&] { return (there = listener.Accept()) != nullptr; });
    }

    // What `to` receives of it.
    static Bytes Through(net::Link& from, net::Link& to, const Bytes& message)
    {
        // Gives empty bytes if `to` closes or time runs out; the tests below read that as nothing
        // having come through.
        from.Send(message);
        std::optional<Bytes> got;
        Until([&] {
            from.Receive();  // a poll also sends what is left
            got = to.Receive();
            return got || to.IsClosed();
        });
        return got.value_or(Bytes{});
    }

    TcpListener listener;
    std::unique_ptr<net::Link> here, there;
};

}

TEST(Tcp, CarriesWholeMessagesPlainAndSealed)
{
    const Certificate certificate;
    for (const bool isSealed : {false, true}) {
        Ends ends(ServerWith(certificate, isSealed), MemberWith(certificate, isSealed));
        // Long enough to travel in many pieces. Since 7 is odd, the pattern runs through all 256
        // byte values before it repeats, so lost or swapped pieces show.
        Bytes large(700'000);
        for (std::size_t i = 0; i < large.size(); ++i) large[i] = static_cast<std::uint8_t>(i * 7);
        EXPECT_EQ(Ends::Through(*ends.here, *ends.there, {1, 2, 3}), (Bytes{1, 2, 3}));
        EXPECT_EQ(Ends::Through(*ends.there, *ends.here, large), large);
        // Sent right before the link is destroyed: the message must still arrive, and the other
        // end may not count as closed until it has been taken.
        ends.here->Send(Bytes{4});
        ends.here.reset();
        EXPECT_FALSE(ends.there->IsClosed());
        std::optional<Bytes> last;
        EXPECT_TRUE(Until([&] { return (last = ends.there->Receive()).has_value(); }));
        EXPECT_TRUE(Until([&] { return ends.there->Receive() || ends.there->IsClosed(); }));
    }
}

// What nobody takes in stays with its sender, who ends up with too much of it, also while he gets answers.
TEST(Tcp, KeepsNoFloodThatNobodyReads)
{
    Ends ends({}, {});
    const Bytes message(256 * 1024);
    // Offers at most 50 MiB. `there` never calls Receive, so the data piles up at `here`, while
    // the small answers keep `here` busy reading.
    for (int i = 0; i < 200 && !ends.here->IsClosed(); ++i) {
        ends.here->Send(message);
        ends.there->Send(Bytes{1});
        while (ends.here->Receive()) {
        }
    }
    EXPECT_TRUE(ends.here->IsClosed());
}

TEST(Tcp, TrustsNoStrangersCertificate)
{
    const Certificate certificate;
    // The member insists on sealing but names no certificate, so it must refuse the server's
    // before any message passes.
    Ends ends(ServerWith(certificate, true), {{}, true});
    EXPECT_EQ(Ends::Through(*ends.here, *ends.there, {1}), Bytes{});
    EXPECT_TRUE(Until([&] { return !ends.here->Receive() && ends.here->IsClosed(); }));
    // Missing files, or sealing without a certificate, show when the listener is made and not at
    // the first connection.
    EXPECT_THROW(TcpListener(0, {{"nowhere.pem", "nowhere.pem", ""}, false}), IOException);
    EXPECT_THROW(TcpListener(0, {{}, true}), IOException);
}

TEST(Tcp, AnAbsentOrSenselessOtherEndShowsAsClosed)
{
    // Takes a port that was free a moment ago and is released again, so that most likely nobody
    // listens there when the connection is tried.
    std::uint16_t freed = 0;
    {
        const TcpListener listener(0);
        freed = listener.Port();
        EXPECT_THROW(TcpListener{freed}, IOException);
    }
    const auto nobody = ConnectTcp("127.0.0.1", freed);
    EXPECT_TRUE(Until([&] { return !nobody->Receive() && nobody->IsClosed(); }));

    // A sealed end speaks to a plain one: the first bytes read as an absurd length.
    const Certificate certificate;
    Ends ends(ServerWith(certificate, false), MemberWith(certificate, true));
    EXPECT_EQ(Ends::Through(*ends.here, *ends.there, {1}), Bytes{});
    EXPECT_TRUE(ends.there->IsClosed());
}
