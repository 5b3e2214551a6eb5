#include "engine/net/local_network.h"

#include <deque>

namespace engine::net {

struct LocalNetwork::Clock {
    double now = 0;
    double delay = 0;
    std::uint64_t tick = 0;
};

struct LocalNetwork::Wire {
    struct Parcel {
        Bytes message;
        double due;
        std::uint64_t sentIn;  // which tick: it arrives with a later one
    };
    std::deque<Parcel> to[2];  // the member, the hub
    bool isClosed = false;
    bool isCut = false;
};

class LocalNetwork::End : public Link {
public:
    End(std::shared_ptr<Clock> clock, std::shared_ptr<Wire> wire, int side)
        : _clock(std::move(clock)), _wire(std::move(wire)), _side(side)
    {
    }
    ~End() override { _wire->isClosed = true; }

    void Send(ByteView message) override
    {
        if (_wire->isClosed || _wire->isCut) return;
        _wire->to[1 - _side].push_back({{message.begin(), message.end()}, _clock->now + _clock->delay, _clock->tick});
    }

    std::optional<Bytes> Receive() override
    {
        auto& waiting = _wire->to[_side];
        if (_wire->isCut || waiting.empty()) return {};
        auto& first = waiting.front();
        if (first.sentIn == _clock->tick || first.due > _clock->now) return {};
        auto message = std::move(first.message);
        waiting.pop_front();
        return message;
    }

    bool IsClosed() const override { return _wire->isClosed && !_wire->isCut && _wire->to[_side].empty(); }

private:
    std::shared_ptr<Clock> _clock;
    std::shared_ptr<Wire> _wire;
    int _side;
};

LocalNetwork::LocalNetwork() : _clock(std::make_shared<Clock>()) {}
LocalNetwork::~LocalNetwork() = default;

std::unique_ptr<Link> LocalNetwork::Connect()
{
    auto wire = std::make_shared<Wire>();
    _wires.push_back(wire);
    return std::make_unique<End>(_clock, std::move(wire), 0);
}

std::unique_ptr<Link> LocalNetwork::Accept()
{
    while (_accepted < _wires.size()) {
        if (auto wire = _wires[_accepted++].lock()) return std::make_unique<End>(_clock, std::move(wire), 1);
    }
    return nullptr;
}

void LocalNetwork::Tick(double seconds)
{
    _clock->now += seconds;
    ++_clock->tick;
}

void LocalNetwork::SetDelay(double seconds) { _clock->delay = seconds; }

void LocalNetwork::Cut(std::size_t connection)
{
    if (const auto wire = _wires.at(connection).lock()) wire->isCut = true;
}

}
