#pragma once

#include <map>
#include <set>

#include "engine/net/remote_call.h"
#include "engine/net/room.h"
#include "engine/object/entity.h"

// Objects that all members of a room have: made together, moved by their owner, called by anybody who may. Without a
// room the same code runs alone: everything is one's own and happens at once.
namespace engine::net {

class Netplay;
class NetplayBehaviour;
class RoomClient;

enum class To : std::uint8_t {
    All,        // here at once; the others hear this member's calls in its order
    AllInTurn,  // here too only when it comes back: everybody in one order
    Host,
};

// The mark of a shared object.
class NetplayView final : public Component {
public:
    std::int32_t ID() const { return _id; }        // the same for everybody, never used twice in a room; 0: none yet
    std::int32_t Owner() const { return _owner; }  // the number of the member that made it
    std::shared_ptr<Player> OwningPlayer() const;  // none without a room, or once it has left
    bool IsMine() const { return _isMine; }
    const List& Data() const { return _data; }          // what it was made with
    net::Netplay* Netplay() const { return _netplay; }  // none once the object or the run has ended
    void Destroy();                                     // for everybody; may come twice

private:
    friend class Netplay;
    void OnDestroy() override;
    // Its own, not those of shared objects that it carries. A copy: what they are told may change them.
    std::vector<Ref<NetplayBehaviour>> Behaviours() const;

    mutable std::vector<Ref<NetplayBehaviour>> _behaviours;
    mutable std::optional<std::uint32_t> _searched;  // at which change of its object
    net::Netplay* _netplay = nullptr;
    std::int32_t _id = 0;
    std::int32_t _owner = 0;
    bool _isMine = true;
    List _data;
};

// What the owner tells of an object ten times a second. One line serves both directions:
//
//     stream.Exchange(distance, position, velocity);
//     if (stream.IsWriting()) return;
//
// A class chain shares one stream: each calls its base first.
class NetplayStream {
public:
    explicit NetplayStream(Writer& writer) : _writer(&writer) {}
    NetplayStream(Reader& reader, const Sender& sender, float lag) : _reader(&reader), _sender(sender), _lag(lag) {}

    bool IsWriting() const { return _writer; }
    float Lag() const { return _lag; }                    // seconds since it was sent, at most one
    std::int64_t SentAt() const { return _sender.time; }  // on the room's clock

    template<class... T> void Exchange(T&... values)  // all of them or, if one is damaged, none
    {
        if (_writer) {
            (Write(*_writer, values), ...);
            return;
        }
        std::tuple<T...> read;
        std::apply([&](auto&... value) { (Read(*_reader, value), ...); }, read);
        std::tie(values...) = std::move(read);
    }

private:
    Writer* _writer = nullptr;
    Reader* _reader = nullptr;
    Sender _sender;
    float _lag = 0;
};

// The base of the components of shared objects.
class NetplayBehaviour : public Component {
public:
    NetplayView& View() const;  // the nearest, here or above
    bool IsRemote() const { return !View().IsMine(); }

    // On every member, when the object has been made and its creation hooks have run.
    virtual void OnNetplayInstantiate(const Sender&) {}
    virtual void OnNetplayStream(NetplayStream&) {}

protected:
    // Call<&PlayerController::Jump>(To::All, characterIndex);
    template<auto M, class... A> void Call(To to, const A&... arguments)
    {
        Call(CallOf(Operation<M>{}), to, M, arguments...);
    }

private:
    template<class C, class... P, class... A>
    void Call(const RemoteCall& call, To to, void (C::*operation)(P...), const A&... arguments)
    {
        const Sender own = Caller(call);
        const auto here = [&](const std::remove_cvref_t<P>&... values) {  // as the operation wants them
            if (IsShared()) {
                Writer writer;
                BeginCall(writer, call, own);
                (Put(writer, values), ...);
                if (!SendCall(to, writer)) return;
            }
            (static_cast<C*>(this)->*operation)(values...);
        };
        if constexpr (sizeof...(P) > sizeof...(A)) {
            here(arguments..., own);
        } else {
            here(arguments...);
        }
    }
    template<class T> static void Put(Writer& writer, const T& value)
    {
        if constexpr (!std::is_same_v<T, Sender>) Write(writer, value);
    }
    bool IsShared() const;                        // others have to hear of it
    Sender Caller(const RemoteCall& call) const;  // an exception if it may not call that
    void BeginCall(Writer& writer, const RemoteCall& call, const Sender& own) const;
    bool SendCall(To to, Writer& writer) const;  // true: and here at once

    mutable Ref<NetplayView> _view;
};

// Where shared objects come from and go.
class NetplayPool {
public:
    virtual ~NetplayPool() = default;
    virtual Entity* Instantiate(const std::string& address) = 0;  // inactive; none: nobody may ask for that
    virtual void Destroy(Entity& entity) { entity.Destroy(); }
    virtual bool IsAnybodys(const std::string&) const { return true; }  // else only the host may make one
};

// The shared objects of one run. The pool and the room outlive it: end it in an OnDestroy.
//
// Everything that other members say is read here. What is damaged or not theirs to say is dropped, and logged once for
// each of them.
class Netplay : private RoomReports, private SharedObjects {
public:
    Netplay(NetplayPool& pool, RoomClient* room);  // none: alone
    ~Netplay() override;

    RoomClient* Room() const { return _room; }
    bool IsHost() const;                                            // also alone
    std::int32_t Self() const { return _self; }                     // alone: 1
    std::shared_ptr<Player> FindPlayer(std::int32_t number) const;  // alone: none

    NetplayView& Instantiate(const std::string& address, const Vector3& position, const Quaternion& rotation = {},
                             List data = {});
    void Adopt(NetplayView& view, std::int32_t id);  // one that stands here already; only without a room
    void Destroy(NetplayView& view);                 // one's own; the host ends any
    void DestroyAll();                               // the host's: everybody's
    NetplayView* Find(std::int32_t id) const;

    // Numbered events. Everybody hears them in one order; alone they come at once, unless they are for others.
    void Raise(std::uint8_t code, Value content, Receivers to);
    const Stream<EventRaised>& Events() const { return _events; }
    bool IsFromHost(const EventRaised& event) const { return IsHost(event.Sender); }
    // Those of one code, from anybody or from the host alone. What the function throws drops the event.
    Subscription Handle(std::uint8_t code, Rights rights, Function<void(const EventRaised&)> handle);

    void Tick(double seconds);  // each frame

private:
    friend class NetplayBehaviour;
    friend class NetplayView;
    enum class Kind : std::uint8_t { Make, End, EndAll, Call, Streams };

    bool IsHost(std::int32_t number) const;
    bool MayCall(std::int32_t number, const RemoteCall& call, const NetplayView& view) const;
    Entity* FindShared(std::int32_t id) const override;
    std::int32_t NewID();
    void Begin(Writer& writer, Kind kind, std::int64_t time) const;
    void Send(Receivers to, Writer& writer) const;

    Entity& Take(const std::string& address);
    NetplayView& Make(Entity& entity, std::int32_t id, List data, const Sender& sender);
    void End(NetplayView& view);
    void EndAllOf(std::int32_t owner);
    void SendStreams();

    void OnShared(std::int32_t number, ByteView bytes) override;
    void OnEvent(const EventRaised& event) override { _events.OnNext(event); }
    void OnPlayerLeft(const std::shared_ptr<Player>& player) override { EndAllOf(player->Number); }
    void OnRoomLeft() override;
    void Hear(Kind kind, const Sender& sender, Reader& reader);
    void HearMake(const Sender& sender, Reader& reader);
    void HearEnd(const Sender& sender, Reader& reader);
    void HearCall(const Sender& sender, Reader& reader);
    void HearStreams(const Sender& sender, Reader& reader);
    void Doubt(std::int32_t number);  // inside a catch

    NetplayPool& _pool;
    RoomClient* _room;
    std::int32_t _self = 1;
    bool _isCutOff = false;  // the room has been left or lost: this waits for its end
    std::int32_t _last = 0;  // alone
    std::map<std::int32_t, Ref<NetplayView>> _views;
    std::set<std::int32_t> _doubted;
    Subject<EventRaised> _events;
    double _untilStreams = 0;
    Life _life;  // what a member says may end the run
};

}
