/*
 * Plays hosts and guests against the team and party functions of the services, and checks the
 * refusals and lists that come back. A device packs a request, sends it and keeps the refusal of
 * its last call, which is 0 if the call went through. No test waits for real time: they move
 * testTime forward by hand, often to the last moment of a limit and then one second past it.
 */
#include <gmock/gmock.h>

#include "game/data/server/follow.h"
#include "game/data/server/growth.h"
#include "game/data/server/invite.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The host has opened team ABCDEFG before each test and holds its key. The services are declared
// first because both devices are built on them.
struct Teams : testing::Test {
    service::Services services{TestSettings()};
    Device host{services};
    Device guest{services};
    std::string key;

    void SetUp() override
    {
        host.Start("host");
        guest.Start("guest");
        key = Invite<Server::CreateResponse>(host, "Create", Server::CreateRequest{host.player, "ABCDEFG"}).Key;
    }

    template<class Answer, class Asked> Answer Invite(Device& device, const std::string& function, const Asked& asked)
    {
        return device.Send<Answer>(device.Pack("/Invite/api/" + function, asked));
    }
    // The guest is the one who asks, so this replaces guest.refusal. Check an earlier refusal of
    // his before calling it.
    Server::GetResponse Get() { return Invite<Server::GetResponse>(guest, "Get", Server::GetRequest{"ABCDEFG"}); }
};

}

// Follows one request through its states: asked, sent away, asked again, let in, and asked once
// more. The refusals for wrong keys, codes and players come after that.
TEST_F(Teams, LetInWhoAskedWhenTheHostSaysSo)
{
    const auto ask = [&] {
        Invite<Server::RequestResponse>(guest, "Request", Server::RequestRequest{guest.player, "ABCDEFG"});
    };
    ask();
    EXPECT_THAT(Get().Request, ElementsAre(guest.player));
    // The key is the right one here and only the caller is wrong. Further down it is the other way
    // round, and the refusal is the same.
    Invite<Server::AcceptResponse>(guest, "Accept", Server::AcceptRequest{"ABCDEFG", guest.player, key});
    EXPECT_EQ(guest.refusal, 14022);  // he can't let himself in
    Invite<Server::RejectResponse>(host, "Reject", Server::RejectRequest{"ABCDEFG", guest.player, key});
    EXPECT_THAT(Get().Request, IsEmpty());
    EXPECT_THAT(Get().Accept, IsEmpty());
    // Who was sent away must wait a minute before he may ask again. Without this step the next
    // request would be refused with 18012.
    testTime = testTime.AddMinutes(1);
    ask();
    Invite<Server::AcceptResponse>(host, "Accept", Server::AcceptRequest{"ABCDEFG", guest.player, key});
    EXPECT_THAT(Get().Accept, ElementsAre(guest.player));
    // A new request takes him off the list of those let in, so the host has to accept him a second
    // time.
    ask();  // after he has left it
    EXPECT_THAT(Get().Accept, IsEmpty()) << "the host lets him in anew";
    Invite<Server::AcceptResponse>(host, "Accept", Server::AcceptRequest{"ABCDEFG", guest.player, "another's key"});
    EXPECT_EQ(host.refusal, 14022);

    // Three different refusals: 18001 for a code that no team has, 11002 for asking in another
    // player's name, and 18000 for creating a team under a code that is taken.
    Invite<Server::RequestResponse>(guest, "Request", Server::RequestRequest{guest.player, "ZZZZZZZ"});
    EXPECT_EQ(guest.refusal, 18001);
    Invite<Server::RequestResponse>(guest, "Request", Server::RequestRequest{host.player, "ABCDEFG"});
    EXPECT_EQ(guest.refusal, 11002);
    Invite<Server::CreateResponse>(guest, "Create", Server::CreateRequest{guest.player, "ABCDEFG"});
    EXPECT_EQ(guest.refusal, 18000);

    // The host's second team replaces his first, so the old code is no longer found.
    Invite<Server::CreateResponse>(host, "Create", Server::CreateRequest{host.player, "BBBBBBB"});
    Invite<Server::RequestResponse>(guest, "Request", Server::RequestRequest{guest.player, "ABCDEFG"});
    EXPECT_EQ(guest.refusal, 18001) << "a host has one team at a time";
}

// A request stands for 30 seconds unless it is renewed: it is still listed at second 30 and gone
// at second 31.
TEST_F(Teams, ForgetWhoHasGivenUpAsking)
{
    Invite<Server::RequestResponse>(guest, "Request", Server::RequestRequest{guest.player, "ABCDEFG"});
    testTime = testTime.AddSeconds(30);
    EXPECT_THAT(Get().Request, ElementsAre(guest.player));
    testTime = testTime.AddSeconds(1);
    EXPECT_THAT(Get().Request, IsEmpty());
    Invite<Server::AcceptResponse>(host, "Accept", Server::AcceptRequest{"ABCDEFG", guest.player, key});
    EXPECT_EQ(host.refusal, 26002);  // and the host reads so
}

// Each rejection makes the wait a minute longer. After the first one the guest is refused at
// second 59 and heard at second 60, after the second at 119 and 120, after the third at 179 and
// 180.
TEST_F(Teams, AreAskedAgainOnlyAfterAWhileByWhomTheyHaveSentAway)
{
    const auto refuse = [&] {
        Invite<Server::RequestResponse>(guest, "Request", Server::RequestRequest{guest.player, "ABCDEFG"});
        const int refusal = guest.refusal;
        // The host also rejects when the request was itself refused. That must not lengthen the
        // wait, or the call one second later would fail too.
        Invite<Server::RejectResponse>(host, "Reject", Server::RejectRequest{"ABCDEFG", guest.player, key});
        return refusal;
    };
    for (const int minutes : {1, 2, 3}) {
        EXPECT_EQ(refuse(), 0);
        testTime = testTime.AddSeconds(minutes * 60 - 1);
        EXPECT_EQ(refuse(), 18012) << minutes;
        testTime = testTime.AddSeconds(1);
    }
    // It is the host who has to follow the guest. The wait has just run out, so the first request
    // would pass anyway; the second and third show that rejections no longer count.
    host.Call<Server::FollowResponse>("Follow", Server::FollowRequest{guest.player});
    for (int i = 0; i < 3; ++i) EXPECT_EQ(refuse(), 0) << "a friend";
}

TEST_F(Teams, InviteFriendsUntilTheyAnswer)
{
    const auto invite = Server::RequestInviteTeamRequest{host.player, guest.player, "ABCDEFG"};
    const auto seen = [&] {
        return Invite<Server::GetInviteTeamResponse>(guest, "GetInviteTeam", Server::GetInviteTeamRequest{guest.player})
            .TeamCodes;
    };
    Invite<Server::RequestInviteTeamResponse>(host, "RequestInviteTeam", invite);
    // Sent twice on purpose: the same invitation is listed only once.
    Invite<Server::RequestInviteTeamResponse>(host, "RequestInviteTeam", invite);
    EXPECT_THAT(seen(), ElementsAre(std::pair(std::string("ABCDEFG"), host.player)));
    Invite<Server::RejectInviteTeamResponse>(guest, "RejectInviteTeam", Server::RejectInviteTeamRequest{"ABCDEFG"});
    EXPECT_THAT(seen(), IsEmpty());
    // The first invitation is 15 minutes old after this loop and the second one 10. An invitation
    // lasts 10 minutes, so the team is still seen at this moment only because the second renewed
    // it.
    for (const int minutes : {5, 10}) {  // the last invitation counts
        Invite<Server::RequestInviteTeamResponse>(host, "RequestInviteTeam", invite);
        testTime = testTime.AddMinutes(minutes);
    }
    Device other{services};
    other.Start("other");
    // This code sorts before ABCDEFG, so the order expected below can't come from sorting by code.
    Invite<Server::CreateResponse>(other, "Create", Server::CreateRequest{other.player, "AAAAAAA"});
    Invite<Server::RequestInviteTeamResponse>(other, "RequestInviteTeam",
                                              Server::RequestInviteTeamRequest{other.player, guest.player, "AAAAAAA"});
    EXPECT_THAT(seen(), ElementsAre(std::pair(std::string("ABCDEFG"), host.player),
                                    std::pair(std::string("AAAAAAA"), other.player)));  // the first stands on top
    testTime = testTime.AddSeconds(1);
    EXPECT_THAT(seen(), ElementsAre(std::pair(std::string("AAAAAAA"), other.player)));
    Invite<Server::RejectInviteTeamResponse>(guest, "RejectInviteTeam", Server::RejectInviteTeamRequest{"ABCDEFG"});
    EXPECT_EQ(seen().size(), 1u) << "that was the other one";
}

TEST_F(Teams, CantCallAStrangerWithoutEnd)
{
    // One round: the host invites and the guest answers at once. The result is the host's refusal,
    // which the guest's answer leaves alone.
    const auto call = [&](bool isAccepted = false) {
        Invite<Server::RequestInviteTeamResponse>(
            host, "RequestInviteTeam", Server::RequestInviteTeamRequest{host.player, guest.player, "ABCDEFG"});
        Invite<Server::RejectInviteTeamResponse>(guest, "RejectInviteTeam",
                                                 Server::RejectInviteTeamRequest{"ABCDEFG", isAccepted});
        return host.refusal;
    };
    for (int i = 0; i < 9; ++i) EXPECT_EQ(call(true), 0) << "he comes each time";
    // Five invitations that are turned down go through and the sixth is refused. The nine accepted
    // ones before them use up none of the five.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(call(), 0);
    EXPECT_EQ(call(), 18012);
    testTime = testTime.AddMinutes(10).AddSeconds(1);
    EXPECT_EQ(call(), 0);
    // Here the guest follows the host. As with requests, the one who is called upon decides who
    // may call freely.
    guest.Call<Server::FollowResponse>("Follow", Server::FollowRequest{host.player});
    for (int i = 0; i < 20; ++i) EXPECT_EQ(call(), 0) << "a friend";
}

// The team is found at exactly three hours and lost one second later. The request that succeeds in
// between does not prolong its life.
TEST_F(Teams, AreFoundForThreeHours)
{
    testTime = testTime.AddHours(3);
    for (const int refusal : {0, 18001}) {
        Invite<Server::RequestResponse>(guest, "Request", Server::RequestRequest{guest.player, "ABCDEFG"});
        EXPECT_EQ(guest.refusal, refusal);
        testTime = testTime.AddSeconds(1);
    }
}

// Two services share one folder, and each device talks to its own. What one of them stores, the
// other must know.
TEST(SideBySide, ServicesThatShareTheirPlayersAnswerAsOne)
{
    const TemporaryFolder folder;
    service::Services first(TestSettings(folder.path));
    service::Services second(TestSettings(folder.path));
    Device host{first};
    Device guest{second};
    host.Start("host");
    guest.Start("guest");
    // Packed only once, since both services must get the very same call. The second has to give
    // the first one's reply again instead of refusing the code as taken.
    const auto create = host.Pack("/Invite/api/Create", Server::CreateRequest{host.player, "ABCDEFG"});
    const auto reply = first.Answer(create);
    EXPECT_EQ(reply.Status, 200);
    EXPECT_EQ(second.Answer(create).Body, reply.Body);
    guest.Send<Server::RequestResponse>(
        guest.Pack("/Invite/api/Request", Server::RequestRequest{guest.player, "ABCDEFG"}));
    const auto seen = host.Send<Server::GetResponse>(host.Pack("/Invite/api/Get", Server::GetRequest{"ABCDEFG"}));
    EXPECT_THAT(seen.Request, ElementsAre(guest.player));
}

TEST(Parties, AreKeptWhenTheyCanRun)
{
    service::Services services(TestSettings());
    Device device{services};
    const auto parties = device.Start("device").Data->Parties;
    // Each edit starts from a fresh copy of the parties told at login, so a refused change can't
    // spoil the next one.
    const auto edit = [&](auto change) {
        auto wanted = parties;
        change(wanted);
        device.Call<Server::EditResponse>("Edit", Server::EditRequest{wanted});
        return device.refusal;
    };
    // A party of the wrong shape gives 11002, here a selection that doesn't exist and a group too
    // few. Wrong contents give 14022 or 14018.
    EXPECT_EQ(edit([](UserParty& party) { party.Selected = 5; }), 11002);
    EXPECT_EQ(edit([](UserParty& party) { party.Groups.pop_back(); }), 11002);
    EXPECT_EQ(edit([](UserParty& party) { party.Groups[0].CharacterIDs[0] = "CHR3064004"; }), 14022);
    EXPECT_EQ(edit([](UserParty& party) { party.Groups[0].CharacterIDs[1] = "CHR1008001"; }), 14022);
    // The first place of a group may not be empty. The third may, as the edit that is accepted
    // below shows.
    EXPECT_EQ(edit([](UserParty& party) { party.Groups[0].CharacterIDs[0] = ""; }), 14022);
    // Eleven characters are too many and have a refusal of their own.
    EXPECT_EQ(edit([](UserParty& party) { party.Groups[0].Name = "とてもながいなまえです"; }), 14018);
    // Written in full-width letters, which must not get it past the check of words.
    EXPECT_EQ(edit([](UserParty& party) { party.Groups[0].Name = "Ｓｈｉｔ"; }), 14022);
    EXPECT_EQ(edit([](UserParty& party) {
                  party.Selected = 2;
                  party.Groups[2] = {"もりの子", {"CHR1073002", "CHR1008001", ""}};
              }),
              0);
    // Logs in anew, so that the parties come from what the services kept and not from the answer
    // to the edit.
    const auto kept = device.LogIn().Data->Parties;
    EXPECT_EQ(kept.Selected, 2);
    EXPECT_EQ(kept.Groups[2].Name, "もりの子");
}
