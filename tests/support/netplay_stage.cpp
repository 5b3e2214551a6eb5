/*
 * Carries out what the shared kites are told and notes it down as text or numbers that tests can
 * compare. KitePool makes the entities, and Flyers brings several members into one room and moves
 * their time on. Members are made, the first creates the room, the others join, and only then does
 * each begin its Netplay.
 */
#include "tests/support/netplay_stage.h"

namespace sample {

FIELDS(Knot, Place, Colour, Strength, Twists)
FIELDS(Kite)
FIELDS(Fighter)

CALLS(Owner, Kite, Down)
CALLS(Anybody, Kite, Pull, Tie)
CALLS(Anybody, Fighter, Blow, Ask)
CALLS(Host, Fighter, End)

void Kite::OnNetplayInstantiate(const Sender& sender) { told.push_back("by " + std::to_string(sender.number)); }

// Keeps sender and pull in one number: pull 3 from sender 2 becomes 203.
void Kite::Pull(int pull, const Sender& sender) { pulls.push_back(pull + 100 * sender.number); }

void Kite::Down()
{
    if (atLanding) return atLanding();
    View().Destroy();
}

void Fighter::OnNetplayStream(NetplayStream& stream)
{
    Kite::OnNetplayStream(stream);
    stream.Exchange(place, turn, rival);
    // Writes a value that no reader takes out, so the two sides disagree about the length.
    if (stream.IsWriting() && breaksTheStream) stream.Exchange(breaksTheStream);
    if (stream.IsWriting()) return;
    ++streamed;
    lag = stream.Lag();
}

void Fighter::Blow(const Ref<Kite>& other, float force, bool isHard)
{
    // No kite is told as 0, and the force loses its fraction: 2.9 becomes 2.
    blows.push_back(std::to_string(other ? other->View().ID() : 0) + (isHard ? " hard " : " soft ") +
                    std::to_string(static_cast<int>(force)));
}

void Fighter::Ask(std::uint8_t what, const std::vector<int>& numbers, const Vector3& where, const Sender& sender)
{
    blows.push_back(std::to_string(sender.number) + " asks " + std::to_string(what) + " " +
                    std::to_string(numbers.size()) + " " + std::to_string(static_cast<int>(where.y)));
}

Entity* KitePool::Instantiate(const std::string& address)
{
    if (address != "Kite") return nullptr;
    auto& entity = World::Current().NewEntity(address);
    entity.SetActive(false);
    entity.Add<Fighter>();
    return &entity;
}

Flyers::Flyers(int count)
{
    for (int i = 0; i < count; ++i) all.push_back(std::make_unique<Flyer>(*this, "P" + std::to_string(i + 1)));
    RoomStage::Pass(0.2);
    all[0]->member.client.Create({.Name = "Meadow"});
    RoomStage::Pass(0.1);
    for (int i = 1; i < count; ++i) {
        all[i]->member.client.Join("Meadow");
        RoomStage::Pass(0.1);
    }
    for (const auto& flyer : all) flyer->Begin();
}

void Flyers::Pass(double seconds)
{
    for (double passed = 0; passed < seconds; passed += frame) {
        // Rooms go first, then each Netplay, in whole frames; a remainder costs one more frame.
        RoomStage::Pass(frame);
        for (const auto& flyer : all) {
            if (flyer->netplay) flyer->netplay->Tick(frame);
        }
    }
}

}
