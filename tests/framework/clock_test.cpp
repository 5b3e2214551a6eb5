/*
 * Checks the clocks that take their time from a service: when they ask, how they run on between
 * answers, and how a time server's reply is read. Most tests hand in a function or source that
 * counts its questions and then move engine time by frames, so hours pass at once. Only the NTP
 * test uses a real socket, with a small server on its own thread that must be asked once before it
 * can be destroyed.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "framework/clock/backend_chrono.h"
#include "framework/clock/ntp_date_time.h"
#include "tests/support/test_stage.h"

using namespace Brindle;

namespace {

const DateTime noon(2024, 5, 2, 12, 0, 0, DateTimeKind::Utc);

// A time server that gives one answer.
class TimeServer {
public:
    explicit TimeServer(Bytes answer) : _answer(std::move(answer))
    {
        // The port stays zero, so the system picks a free one; getsockname then tells which, and
        // it must be known before the client is made.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        _thread = std::thread([this] {
            sockaddr_in from{};
            socklen_t fromSize = sizeof from;
            recvfrom(_socket, asked.data(), asked.size(), 0, reinterpret_cast<sockaddr*>(&from), &fromSize);
            sendto(_socket, _answer.data(), _answer.size(), 0, reinterpret_cast<sockaddr*>(&from), fromSize);
        });
    }
    ~TimeServer()
    {
        // Joining waits until the one question has been received and answered. The socket may be
        // closed only after that, since the thread still uses it.
        _thread.join();
        close(_socket);
    }

    std::uint16_t port = 0;
    Bytes asked = Bytes(100);

private:
    int _socket = socket(AF_INET, SOCK_DGRAM, 0);
    Bytes _answer;
    std::thread _thread;
};

}

TEST(BackendChrono, GoesOnFromTheServicesAnswers)
{
    TestStage stage;
    Subject<Unit> login;
    int asked = 0, failures = 3;
    BackendChrono::Start({[&]() -> Stream<Unit> { return login; },
                          [&] {
                              ++asked;
                              // Counting down from three gives 2, 1 and 0 for the first three
                              // questions, which fail; the fourth gets noon.
                              return --failures >= 0 ? Throw<DateTime>(TimeoutException()) : Return(noon);
                          }});
    stage.Pass(10s);
    EXPECT_EQ(asked, 0);
    // Before the login nothing is asked, and the clock still shows the year 1.
    EXPECT_EQ(BackendChrono::UtcNow().Year(), 1);

    login.OnNext();
    stage.Pass(5s);
    EXPECT_GE(BackendChrono::UtcNow(), noon);
    EXPECT_LE(BackendChrono::UtcNow(), noon.AddSeconds(6));

    const auto then = BackendChrono::UtcNow();
    // No new answer is needed for this: the clock adds the engine time that has passed since the
    // last one.
    stage.Frame(100);
    EXPECT_NEAR((BackendChrono::UtcNow() - then).TotalSeconds(), 100, 0.01);
}

TEST(BackendChrono, MeasuresHowLongTheServiceTakes)
{
    TestStage stage;
    // Ties the device's clock to engine time, so that both move on together.
    SetUtcClock([] { return noon.AddSeconds(Time().real); });
    std::string asked;
    float answerTime = 0.1f;
    BackendChrono::Start({&ReturnUnit, [&] {
                              asked += Format("{0:F0} ", Time().real);
                              return Timer(answerTime, Clock::Real).To(noon);
                          }});
    for (int i = 0; i < 9; ++i) stage.Frame(0.1);  // the clock's own question and the first measurement
    EXPECT_NEAR(BackendChrono::RTT().TotalMilliseconds(), 50, 1e-3);
    answerTime = 0.06f;
    // The last frame is as long as the answer takes, so 60 ms are measured and not a full frame of
    // 100. The expected values fit halving with the value before: (0 + 100) / 2 = 50, then (50 +
    // 60) / 2 = 55.
    for (const double seconds : {0.1, 0.1, 0.06}) stage.Frame(seconds);
    EXPECT_NEAR(BackendChrono::RTT().TotalMilliseconds(), 55, 1e-3);
    for (int i = 0; i < 1250; ++i) stage.Frame(0.1);
    SetUtcClock(nullptr);
    // The first two entries are the clock's own question and the first measurement, both at the
    // start. The rest are measurements with growing gaps, in rounded seconds; 1250 frames of 0.1 s
    // reach just past the one at 120.
    EXPECT_EQ(asked, "0 0 1 3 6 10 60 120 ");
}

TEST(BackendChrono, AsksNoCrowdOfQuestionsWhileTheServiceIsAway)
{
    int open = 0, asked = 0;  // questions may end with the stage
    TestStage stage;
    BackendChrono::Start({&ReturnUnit, [&] {
                              ++open, ++asked;
                              return Timer(300, Clock::Real)
                                  .FlatMap([](auto) { return Throw<DateTime>(TimeoutException()); })
                                  .Finally([&] { --open; });
                          }});
    for (int second = 0; second < 7200; ++second) {
        stage.Frame(1);
        ASSERT_LE(open, 2);  // the clock's own and a measurement
    }
    // Each question stays open for 300 s, so two hours hold 24 rounds. Two askers make 48, and 2
    // are added for the questions at the edges.
    EXPECT_LE(asked, 2 * 7200 / 300 + 2);
}

TEST(BackendChrono, IsSetAgainEachHourAndAfterAPause)
{
    struct Source : IAsyncDateTime {
        int asked = 0;
        Stream<DateTime> UtcNow() override
        {
            // The second question fails. Since each answer is a different hour, the time shown
            // tells which answer the clock is running on.
            return ++asked == 2 ? Throw<DateTime>(TimeoutException()) : Return(noon.AddHours(asked));
        }
    };
    TestStage stage;
    const auto source = std::make_shared<Source>();
    Chrono chrono(source, 3600);
    for (int minute = 0; minute < 125; ++minute) stage.Frame(60);
    // Asked at the start and after one and two hours. The failure in between is not repeated
    // before the next full hour.
    EXPECT_EQ(source->asked, 3);
    EXPECT_NEAR((chrono.UtcNow() - noon.AddHours(3)).TotalMinutes(), 4, 1.1);

    stage.Engine().pauseChanged.OnNext(true);
    // Coming back from the pause asks at once, and the fourth answer applies without a frame
    // passing.
    stage.Engine().pauseChanged.OnNext(false);
    EXPECT_EQ(chrono.UtcNow(), noon.AddHours(4));

    // A device that slept has moved on without the engine.
    SetUtcClock([] { return noon.AddMonths(120); });
    stage.Frame(0.1);
    stage.Frame(0.1);
    SetUtcClock(nullptr);
    EXPECT_EQ(source->asked, 5);
}

TEST(NTPDateTime, ReadsTheTimeOfAReply)
{
    TestStage stage;
    Bytes reply(44);
    // The seconds since 1900 stand in bytes 40 to 43, highest first: 0xE8 followed by three zeros
    // is 232 * 16777216 = 3892314112. A reply must reach to byte 43, so 44 bytes are the shortest
    // that can be read.
    reply[40] = 0xE8;
    EXPECT_EQ(NTPDateTime::Parse(reply), 3'892'314'112);

    const auto ask = [&](const Bytes& answer) {
        TimeServer server(answer);
        std::string got;
        NTPDateTime("127.0.0.1", server.port)
            .UtcNow()
            .Subscribe([&](const DateTime& time) { got = time.ToIso(); },
                       [&](const std::exception_ptr& error) { got = MessageOf(error); })
            .AddTo(stage);
        // The answer comes over a real socket, so real time has to pass as well as frames. Both a
        // time and an error fill got and end the loop early.
        for (int i = 0; i < 5000 && got.empty(); ++i) {
            std::this_thread::sleep_for(1ms);
            stage.Frame();
        }
        // In NTP this first byte means version 1, mode 3, a client's question.
        EXPECT_EQ(server.asked[0], 0x0B);
        return got;
    };
    EXPECT_EQ(ask(reply), "2023-05-05T22:21:52Z");
    reply.pop_back();
    EXPECT_EQ(ask(reply), "the time server's reply is too short");
    EXPECT_THROW(stage.Run(NTPDateTime().Now()), InvalidOperationException);  // none is set
}
