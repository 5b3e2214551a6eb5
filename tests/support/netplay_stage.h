/*
 * Declares kites whose calls and streams the netplay tests send between several members in one
 * world. Public methods such as Steer pass a request to Call with a target, and the method named
 * there does the work and keeps a trace. A Flyer joins one member, its pool and its Netplay;
 * Flyers holds them on top of the room stage.
 */
#pragma once

#include <array>

#include "engine/net/netplay.h"
#include "engine/object/world.h"
#include "tests/rooms/room_stage.h"

// What shared objects are in these tests: kites. "Kite" can be asked for, nothing else.
namespace sample {

using namespace engine;
using namespace engine::net;

ENUM(Wind, Calm, Breeze, Storm = 7)

struct Knot {
    std::int16_t Place = 0;
    std::string Colour;
    Wind Strength = Wind::Calm;
    std::vector<std::uint8_t> Twists;
    bool operator==(const Knot&) const = default;
};

struct Tail {  // its bytes are laid down: metres in half a byte each
    int Metres = 0;
    int Ribbons = 0;
    bool operator==(const Tail&) const = default;
};
inline void Write(Writer& writer, const Tail& tail)
{
    // Metres take the upper four bits and ribbons the lower, so both must be 0 to 15: 3 and 5
    // become 53, which Read splits into 3 and 5 again.
    writer.Byte(static_cast<std::uint8_t>(tail.Metres << 4 | tail.Ribbons));
}
inline void Read(Reader& reader, Tail& tail)
{
    const auto byte = reader.Byte();
    tail = {byte >> 4, byte & 15};
}

class Kite : public NetplayBehaviour {
public:
    std::vector<std::string> told;
    float height = 0;
    std::vector<int> pulls;

    void OnNetplayInstantiate(const Sender& sender) override;
    void OnNetplayStream(NetplayStream& stream) override { stream.Exchange(height); }

    // If set, it runs in place of the destruction in Down.
    Function<void()> atLanding;

    void Steer(To to, int pull) { Call<&Kite::Pull>(to, pull); }
    void Decorate(const std::vector<Knot>& knots, const Tail& tail) { Call<&Kite::Tie>(To::All, knots, tail); }
    void Land() { Call<&Kite::Down>(To::AllInTurn); }

    std::vector<Knot> knots;
    Tail tail;

private:
    void OnCreate() override { told.emplace_back("made"); }
    void Pull(int pull, const Sender& sender);
    void Tie(const std::vector<Knot>& some, const Tail& one) { knots = some, tail = one; }
    void Down();
};

// Goes one further in the chain, and meets others.
class Fighter : public Kite {
public:
    Vector3 place;
    Quaternion turn;
    Ref<Kite> rival;
    std::vector<std::string> blows;
    int streamed = 0;
    float lag = 0;
    bool breaksTheStream = false;

    // Begins with what Kite streams; reading and writing share one order, so a new field belongs
    // in the same Exchange for both.
    void OnNetplayStream(NetplayStream& stream) override;

    void Attack(const Ref<Kite>& other, float force) { Call<&Fighter::Blow>(To::All, other, force, true); }
    void AskHost(std::uint8_t what) { Call<&Fighter::Ask>(To::Host, what, std::vector<int>{1, 2}, place); }
    void Whistle(const std::string& tune) { Call<&Fighter::End>(To::All, tune); }

    void Blow(const Ref<Kite>& other, float force, bool isHard);
    void Ask(std::uint8_t what, const std::vector<int>& numbers, const Vector3& where, const Sender& sender);
    void End(const std::string& tune) { blows.push_back(tune); }
};

// Hands out what it makes, and takes it back.
class KitePool : public NetplayPool {
public:
    Entity* Instantiate(const std::string& address) override;
};

// One member with its share of the run. All of them live in one world here.
struct Flyer {
    Flyer(RoomStage& rooms, const std::string& name) : member(rooms.Join(name)) {}

    void Begin() { netplay = std::make_unique<Netplay>(pool, &member.client); }
    // The id has to exist already. Asking for a Fighter fits because KitePool puts one on whatever
    // it makes.
    Fighter& Kite(std::int32_t id) { return *netplay->Find(id)->Get<Fighter>(); }

    BareMember& member;
    // Declared before netplay, which is built with it and so is destroyed first.
    KitePool pool;
    std::unique_ptr<Netplay> netplay;
};

struct Flyers : RoomStage {
    explicit Flyers(int count);
    // Hides RoomStage::Pass and calls it for each frame.
    void Pass(double seconds);
    Flyer& operator[](std::size_t index) { return *all[index]; }

    std::vector<std::unique_ptr<Flyer>> all;
};

}
