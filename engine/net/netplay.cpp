#include "engine/net/netplay.h"

#include <algorithm>
#include <limits>

#include "engine/core/log.h"
#include "engine/net/room_client.h"

namespace engine::net {

FIELDS(NetplayView)

namespace {

constexpr double betweenStreams = 0.1;
constexpr std::int32_t idsOfOne = 1'000'000;  // of one member in a room
constexpr std::ptrdiff_t mostOfOne = 1000;    // of them at once: far more than a run has
constexpr std::int64_t longestLag = 1000;     // milliseconds; nobody is believed to have spoken longer ago, or later

void Need(bool isAllowed, const std::string& otherwise)
{
    if (!isAllowed) throw InvalidOperationException(otherwise);
}

}

// ---- The mark

std::shared_ptr<Player> NetplayView::OwningPlayer() const { return _netplay ? _netplay->FindPlayer(_owner) : nullptr; }

void NetplayView::Destroy()
{
    if (_netplay) _netplay->Destroy(*this);
}

void NetplayView::OnDestroy()  // also of one that nobody has ended
{
    if (_netplay) std::exchange(_netplay, nullptr)->_views.erase(_id);
}

// Each word that arrives asks for them.
std::vector<Ref<NetplayBehaviour>> NetplayView::Behaviours() const
{
    if (_searched != Self().Change()) {
        _behaviours = Self().GetAllInChildren<NetplayBehaviour>();
        std::erase_if(_behaviours, [this](const auto& one) { return one && &one->View() != this; });
        _searched = Self().Change();
    }
    std::erase_if(_behaviours, [](const auto& one) { return !one; });
    return _behaviours;
}

// ---- Calls

NetplayView& NetplayBehaviour::View() const
{
    if (!_view) _view = GetInParent<NetplayView>();
    return *_view;
}

bool NetplayBehaviour::IsShared() const
{
    const auto* netplay = View().Netplay();
    return netplay && netplay->Room();
}

Sender NetplayBehaviour::Caller(const RemoteCall& call) const
{
    if (!IsShared()) return {View().Owner(), 0};
    const auto& netplay = *View().Netplay();
    Need(netplay.MayCall(netplay.Self(), call, View()), call.name + " isn't this member's to call");
    return {netplay.Self(), netplay.Room()->ServerTime()};
}

void NetplayBehaviour::BeginCall(Writer& writer, const RemoteCall& call, const Sender& own) const
{
    View().Netplay()->Begin(writer, Netplay::Kind::Call, own.time);
    writer.Int32(View().ID());
    writer.Int16(NumberOf(call));
}

bool NetplayBehaviour::SendCall(To to, Writer& writer) const
{
    const auto& netplay = *View().Netplay();
    if (to == To::Host && netplay.IsHost()) return true;
    netplay.Send(to == To::All ? Receivers::Others : to == To::Host ? Receivers::Host : Receivers::All, writer);
    return to == To::All;
}

bool Netplay::MayCall(std::int32_t number, const RemoteCall& call, const NetplayView& view) const
{
    return call.rights == Rights::Anybody || (call.rights == Rights::Owner ? number == view._owner : IsHost(number));
}

// ---- Who is there

Netplay::Netplay(NetplayPool& pool, RoomClient* room) : _pool(pool), _room(room)
{
    if (!_room) return;
    Need(_room->CurrentRoom() != nullptr, "no run together outside a room");
    _self = _room->LocalPlayer()->Number;
    Need(_self < std::numeric_limits<std::int32_t>::max() / idsOfOne, "the room has seen too many members");
    _room->Add(*this);
}

Netplay::~Netplay()
{
    if (_room) _room->Remove(*this);
    for (const auto& [id, view] : _views) {
        if (view) view->_netplay = nullptr;
    }
}

void Netplay::OnRoomLeft()
{
    _isCutOff = true;
    _room->Remove(*this);  // it may enter another one, whose members don't know these objects
}

bool Netplay::IsHost() const { return !_room || (!_isCutOff && _room->LocalPlayer()->IsHost); }

std::shared_ptr<Player> Netplay::FindPlayer(std::int32_t number) const
{
    return _room && !_isCutOff ? _room->CurrentRoom()->Find(number) : nullptr;
}

bool Netplay::IsHost(std::int32_t number) const
{
    if (!_room) return true;
    const auto player = FindPlayer(number);
    return player && player->IsHost;
}

void Netplay::Begin(Writer& writer, Kind kind, std::int64_t time) const
{
    writer.Byte(static_cast<std::uint8_t>(kind));
    writer.Int64(time);
}

void Netplay::Send(Receivers to, Writer& writer) const
{
    if (!_isCutOff) _room->Share(to, writer.Take());
}

// ---- Objects

NetplayView* Netplay::Find(std::int32_t id) const
{
    const auto found = _views.find(id);
    return found == _views.end() ? nullptr : found->second.Get();
}

Entity* Netplay::FindShared(std::int32_t id) const
{
    const auto* view = Find(id);
    return view ? &view->Self() : nullptr;
}

std::int32_t Netplay::NewID()
{
    std::int32_t id;
    do {
        id = _self * idsOfOne + (_room ? _room->NewObject() : ++_last);
    } while (_views.contains(id));  // one was adopted
    return id;
}

Entity& Netplay::Take(const std::string& address)
{
    auto* entity = _pool.Instantiate(address);
    Need(entity, "nobody may ask for \"" + address + "\"");
    return *entity;
}

NetplayView& Netplay::Make(Entity& entity, std::int32_t id, List data, const Sender& sender)
{
    const auto view = entity.GetOrAdd<NetplayView>();
    view->_netplay = this;
    view->_id = id;
    view->_owner = sender.number;
    view->_isMine = sender.number == _self;
    view->_data = std::move(data);
    _views[id] = view;
    entity.SetActive(true);
    try {
        for (const auto& behaviour : view->Behaviours()) {
            if (behaviour) behaviour->OnNetplayInstantiate(sender);
        }
    } catch (...) {  // half made, it is no use to anybody
        if (view && view->_isMine) view->Destroy();
        if (view && view->_netplay) End(*view);
        throw;
    }
    return *view;
}

NetplayView& Netplay::Instantiate(const std::string& address, const Vector3& position, const Quaternion& rotation,
                                  List data)
{
    auto& entity = Take(address);
    entity.place.SetWorldPosition(position);
    entity.place.SetWorldRotation(rotation);
    const std::int32_t id = NewID();
    const Sender sender{_self, _room ? _room->ServerTime() : 0};
    if (_room) {  // before its hooks, which may call it
        Writer writer;
        Begin(writer, Kind::Make, sender.time);
        writer.Int32(id);
        writer.String(address);
        net::Write(writer, position);
        net::Write(writer, rotation);
        net::Write(writer, data);
        Send(Receivers::Others, writer);
    }
    return Make(entity, id, std::move(data), sender);
}

void Netplay::Adopt(NetplayView& view, std::int32_t id)
{
    Need(!_room, "others wouldn't know the object");
    Need(id > 0 && !_views.contains(id), "no number for an object: " + std::to_string(id));
    if (view._netplay) _views.erase(view._id);
    view._netplay = this;
    view._id = id;
    view._owner = _self;
    _views[id] = &view;
}

void Netplay::Destroy(NetplayView& view)
{
    if (view._netplay != this) return;
    Need(view._isMine || IsHost(), "only its owner and the host end an object");
    if (_room) {
        Writer writer;
        Begin(writer, Kind::End, 0);
        writer.Int32(view._id);
        Send(Receivers::Others, writer);
    }
    End(view);
}

// Each ends its own, so none that is just being made is left over anywhere.
void Netplay::DestroyAll()
{
    Need(IsHost(), "only the host ends all objects");
    if (_room) {
        Writer writer;
        Begin(writer, Kind::EndAll, 0);
        Send(Receivers::Others, writer);
    }
    EndAllOf(_self);
}

void Netplay::End(NetplayView& view)
{
    _views.erase(view._id);
    view._netplay = nullptr;
    _pool.Destroy(view.Self());
}

// A member's objects go with it.
void Netplay::EndAllOf(std::int32_t owner)
{
    const auto views = _views;  // hooks may end others
    for (const auto& [id, view] : views) {
        if (!view || view->_owner != owner || view->_netplay != this) continue;
        if (view->_isMine) {
            Destroy(*view);
        } else {
            End(*view);
        }
    }
}

// ---- What others say

void Netplay::OnShared(std::int32_t number, ByteView bytes)
{
    const auto pass = _life.Token();
    try {
        Reader reader(bytes, this);
        const auto kind = static_cast<Kind>(reader.Byte());
        const auto now = _room->ServerTime();
        Hear(kind, {number, std::clamp(reader.Int64(), now - longestLag, now)}, reader);
    } catch (...) {
        if (pass->life) Doubt(number);
    }
}

void Netplay::Doubt(std::int32_t number)
{
    // One line for each member: a hostile one could say thousands of such things.
    if (!_doubted.insert(number).second) return;
    LogWarning("message of member " + std::to_string(number) +
               " dropped, and any later one like it: " + Describe(std::current_exception()));
}

void Netplay::Hear(Kind kind, const Sender& sender, Reader& reader)
{
    switch (kind) {
        case Kind::Make:
            return HearMake(sender, reader);
        case Kind::End:
            return HearEnd(sender, reader);
        case Kind::EndAll:
            Need(IsHost(sender.number), "only the host ends all objects");
            reader.End();
            return EndAllOf(_self);
        case Kind::Call:
            return HearCall(sender, reader);
        case Kind::Streams:
            return HearStreams(sender, reader);
    }
    throw FormatException("no kind of message");
}

void Netplay::HearMake(const Sender& sender, Reader& reader)
{
    const auto id = reader.Int32();
    Need(id > 0 && id / idsOfOne == sender.number && !_views.contains(id),
         "an object's number that isn't the sender's");
    const auto address = reader.String();
    Need(IsHost(sender.number) || _pool.IsAnybodys(address), "an object that only the host makes");
    Need(std::ranges::count_if(_views, [&](const auto& one) { return one.first / idsOfOne == sender.number; }) <
             mostOfOne,
         "too many objects of one member");
    Vector3 position;
    Quaternion rotation;
    List data;
    net::Read(reader, position);
    net::Read(reader, rotation);
    net::Read(reader, data);
    reader.End();
    auto& entity = Take(address);
    entity.place.SetWorldPosition(position);
    entity.place.SetWorldRotation(rotation);
    Make(entity, id, std::move(data), sender);
}

void Netplay::HearEnd(const Sender& sender, Reader& reader)
{
    auto* view = Find(reader.Int32());
    reader.End();
    if (!view) return;  // the host and its owner both have ended it
    Need(view->_owner == sender.number || IsHost(sender.number), "only its owner and the host end an object");
    End(*view);
}

void Netplay::HearCall(const Sender& sender, Reader& reader)
{
    auto* view = Find(reader.Int32());
    const auto& call = CallWith(reader.Int16());
    if (!view) return;  // it has just ended here
    Need(MayCall(sender.number, call, *view), call.name + " isn't the sender's to call");
    for (const auto& behaviour : view->Behaviours()) {
        if (call.run(*behaviour, reader, sender)) return;
    }
    throw InvalidOperationException("the object has no " + call.name);
}

void Netplay::HearStreams(const Sender& sender, Reader& reader)
{
    const auto pass = _life.Token();
    const float lag = static_cast<float>(_room->ServerTime() - sender.time) / 1000;
    while (!reader.AtEnd()) {
        const auto* view = Find(reader.Int32());
        Reader own(reader.Part(), this);
        if (!view) continue;
        try {  // the others are told of all the same
            Need(view->_owner == sender.number, "an object that isn't the sender's");
            NetplayStream stream(own, sender, lag);
            for (const auto& behaviour : view->Behaviours()) {
                if (behaviour) behaviour->OnNetplayStream(stream);
            }
            own.End();
        } catch (...) {
            if (pass->life) Doubt(sender.number);
        }
        if (!pass->life) return;
    }
}

// ---- What this member says

void Netplay::Raise(std::uint8_t code, Value content, Receivers to)
{
    if (_room) {
        if (!_isCutOff) _room->Raise(code, std::move(content), to);
    } else if (to != Receivers::Others) {
        _events.OnNext({code, _self, std::move(content)});
    }
}

Subscription Netplay::Handle(std::uint8_t code, Rights rights, Function<void(const EventRaised&)> handle)
{
    return _events.Subscribe([=, this, pass = _life.Token()](const EventRaised& event) {
        if (event.Code != code) return;
        try {
            Need(rights == Rights::Anybody || IsFromHost(event), "an event that only the host may raise");
            handle(event);
        } catch (...) {
            if (pass->life) Doubt(event.Sender);
        }
    });
}

void Netplay::Tick(double seconds)
{
    // Streams are due from the first object on, so that their moments don't depend on how long things loaded.
    if (!_room || _isCutOff || _views.empty()) return;
    _untilStreams -= seconds;
    if (_untilStreams > 1e-6) return;
    _untilStreams = std::max(_untilStreams + betweenStreams, 0.0);
    if (_room->CurrentRoom()->Players.size() > 1) SendStreams();
}

void Netplay::SendStreams()
{
    Writer all;
    Begin(all, Kind::Streams, _room->ServerTime());
    const auto empty = all.Written().size();
    for (const auto& [id, view] : _views) {
        if (!view || !view->_isMine) continue;
        Writer one;
        NetplayStream stream(one);
        try {  // the others are told of all the same
            for (const auto& behaviour : view->Behaviours()) behaviour->OnNetplayStream(stream);
        } catch (...) {
            LogOnce(LogLevel::Error,
                    "nobody hears of " + view->Self().Name() + ": " + Describe(std::current_exception()));
            continue;
        }
        if (one.Written().empty()) continue;
        all.Int32(id);
        all.String(TextOf(one.Written()));
    }
    if (all.Written().size() > empty) Send(Receivers::Others, all);
}

}
